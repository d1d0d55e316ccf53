namespace RibbonRoom;

/// <summary>A part of the info area for one kind of item, such as chests.</summary>
public abstract class SelectedItemPanelBase : GameComponent
{
    protected static BoardController Board => CurrentGame.ShownBoard!;
    protected static BoardData BoardData => Board.BoardData;

    public abstract void ShowForItem(ItemController item);
}
