/*
 * Gives the info area's sub-panels shared access to their controller, the board data, the player's
 * save and the balance values. Initialize must run before ShowForItem reads BoardData.
 */
namespace RibbonRoom;

public abstract class InfoAreaPanel : GameComponent
{
    protected InfoAreaController InfoAreaController { get; private set; } = null!;
    protected BoardData BoardData { get; private set; } = null!;

    protected static PlayerSave PlayerSave => CurrentGame.Player!;
    protected static BalanceValues BalanceValues => CurrentGame.Balance;

    public void Initialize(InfoAreaController controller, BoardData boardData)
    {
        InfoAreaController = controller;
        BoardData = boardData;
    }

    public abstract void ShowForItem(ItemController item);
}
