namespace RibbonRoom;

public abstract class SelectedItemPanelBase : GameComponent
{
    protected SelectedItemInfoController SelectedItemInfoController { get; private set; } = null!;
    protected BoardData BoardData { get; private set; } = null!;

    protected static PlayerSave PlayerSave => CurrentGame.Player!;
    protected static BalanceValues BalanceValues => CurrentGame.Balance;

    public void Initialize(SelectedItemInfoController controller, BoardData boardData)
    {
        SelectedItemInfoController = controller;
        BoardData = boardData;
    }

    public abstract void ShowForItem(ItemController item);
}
