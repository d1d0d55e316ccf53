namespace RibbonRoom;

public partial class BoardController : IEventReceiver<ItemClick>, IEventReceiver<NonMovableItemClick>
{
    public BoardPosition? SelectedPosition { get; private set; }

    /// <param name="showsFrame">False for the item in the player's hand.</param>
    public void Select(BoardPosition? position, bool showsFrame = true)
    {
        if (position == null)
            return;
        if (SelectedPosition?.Item is { } previous && previous != position.Item)
            previous.DestroyItemDialogue();
        SelectedPosition?.Cell.Deselect();
        SelectedPosition = position;
        if (showsFrame && position.Item?.CanClickAnimation() == false)
            position.Cell.Select();
        else if (showsFrame)
            position.Cell.SelectWithAnimation();
        if (position.Item != null)
            SellButtonController?.WithdrawUndo();
        ReleaseAutoSpawners();
        if (position.Item != null)
            InfoAreaController?.Select(position.Item);
    }

    private void ForgetSelection()
    {
        if (SelectedPosition is not { } selected)
            return;
        selected.Cell.ShowFrame(false);
        SelectedPosition = null;
    }

    public void OnEvent(ItemClick e)
    {
        if (e.Moving.Node.Get<ItemController>() is not { IsOnBoard: true } item)
            return;
        var data = item.ItemRuntimeData;
        item.ProcessItemClick();
        if (item.Holds(data))
            Select(item.GetPosition());
    }

    public void OnEvent(NonMovableItemClick e)
    {
        if (e.Moving.Node.Get<ItemController>() is { IsOnBoard: true } item && item.ProcessNonMovableItemClick())
            Select(item.GetPosition());
    }

    /// <summary>An item that lands while the player already holds the next one leaves the selection alone.</summary>
    private void SelectAfterLanding(BoardPosition? position)
    {
        if (SelectedPosition?.Item?.ItemRuntimeData.DragLock != true)
            Select(position);
    }
}
