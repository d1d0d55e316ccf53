namespace RibbonRoom;

/// <summary>A part of the info area for one kind of item, such as chests.</summary>
public abstract class SelectedItemPanelBase : GameComponent
{
    public abstract void ShowForItem(ItemController item);
}
