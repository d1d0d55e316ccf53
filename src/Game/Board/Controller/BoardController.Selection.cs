/*
 * Tracks the selected board cell and turns item clicks into selections. Clicks arrive as events,
 * run the item's own click reaction, and reach SelectPosition only if that reaction leaves the
 * item selectable. The selection is a cell, not an item, so SelectedItem changes with whatever
 * lies on that cell and is null when it is empty.
 */
namespace RibbonRoom;

public partial class BoardController : IEventReceiver<ItemClicked>, IEventReceiver<LockedItemClicked>
{
    public override ItemControllerBase? SelectedItem => SelectedPosition?.Item;

    public BoardPosition? SelectedPosition { get; private set; }

    /// <param name="showsSelectionFrame">False for an item that is being dragged.</param>
    public void SelectPosition(BoardPosition? position, bool showsSelectionFrame = true)
    {
        // A null position is ignored and the old selection stays; ClearSelection is the way to
        // empty it.
        if (position == null)
            return;
        var previousItem = SelectedPosition?.Item;
        if (previousItem != null && previousItem != position.Item)
            previousItem.HideSpeechBubble();
        SelectedPosition?.Cell.Deselect();
        SelectedPosition = position;
        if (showsSelectionFrame)
            ShowSelectionFrame(position);
        if (position.Item != null)
            SellButtonController?.HideUndoButton();
        UnblockAutoSpawners();
        if (position.Item != null)
            SelectedItemInfoController?.SelectItemAndRaiseEvent(position.Item);
    }

    private static void ShowSelectionFrame(BoardPosition position)
    {
        // An empty cell makes the left side null, which is not false, so it gets the animated
        // frame too.
        if (position.Item?.CanPlayClickAnimation() == false)
            position.Cell.Select();
        else
            position.Cell.SelectWithAnimation();
    }

    private void ClearSelection()
    {
        if (SelectedPosition is not { } selected)
            return;
        selected.Cell.SetSelectionFrameShown(false);
        SelectedPosition = null;
    }

    public void OnEvent(ItemClicked e) => ClickItem(e.PointerInput);

    public void OnEvent(LockedItemClicked e) => ClickLockedItem(e.PointerInput);

    private void ClickItem(ItemPointerInput pointerInput)
    {
        if (pointerInput.Node.GetComponent<ItemController>() is not { IsOnBoard: true } item)
            return;
        var data = item.ItemRuntimeData;
        item.OnItemClicked();
        // The click reaction may have replaced the item, so the data read before it is checked
        // before the cell is selected.
        if (item.IsStillSameItem(data))
            SelectPosition(item.GetBoardPosition());
    }

    private void ClickLockedItem(ItemPointerInput pointerInput)
    {
        if (pointerInput.Node.GetComponent<ItemController>() is not { IsOnBoard: true } item)
            return;
        var shouldSelect = item.OnLockedItemClicked();
        if (shouldSelect)
            SelectPosition(item.GetBoardPosition());
    }

    /// <summary>Selects an item that has just landed on its cell, unless the player is already dragging another item.</summary>
    private void SelectPositionUnlessPlayerDragsItem(BoardPosition? position)
    {
        // With no selection or an empty selected cell the left side is null, so the new position
        // is selected.
        if (SelectedPosition?.Item?.ItemRuntimeData.DragLock != true)
            SelectPosition(position);
    }

    public override void SelectItemWithoutFrame(ItemControllerBase item) =>
        SelectPosition(((ItemController)item).GetBoardPosition(), showsSelectionFrame: false);
}
