/*
 * Keeps the one selected cell of the board, moves the selection frame along with it and shows a
 * selected item in the item info. SelectPosition does this for a new cell. ClearSelection drops
 * only the frame and the position, while ClearSelectionAndItemInfo also empties the info and
 * raises SelectedItemChanged.
 */
namespace RibbonRoom;

/// <summary>The cell that the player has selected.</summary>
public sealed class ItemSelection(LastSale lastSale, BoardScreenParts screenParts)
{
    public ItemController? SelectedItem => SelectedPosition?.Item;

    public BoardPosition? SelectedPosition { get; private set; }

    /// <param name="showsSelectionFrame">False for an item that is being dragged.</param>
    public void SelectPosition(BoardPosition? position, bool showsSelectionFrame = true)
    {
        // Null leaves the present selection in place; removing it takes ClearSelection.
        if (position == null)
            return;
        var previousItem = SelectedPosition?.Item;
        // Selecting the same item again leaves its speech bubble alone.
        if (previousItem != null && previousItem != position.Item)
            previousItem.Parts.Hide<ItemSpeechBubbleView>();
        SelectedPosition?.Cell.Deselect();
        SelectedPosition = position;
        if (showsSelectionFrame)
            ShowSelectionFrame(position);
        // An empty cell does become the selection, but the undo period goes on and the item info
        // is not updated.
        if (position.Item == null)
            return;
        lastSale.EndUndoPeriod();
        ShowInfoAndRaiseEvent(position.Item);
    }

    private static void ShowSelectionFrame(BoardPosition position)
    {
        // For an empty cell this compares null with false, which is not true, so the cell gets the
        // animated frame.
        if (position.Item?.CanPlayClickAnimation() == false)
            position.Cell.Select();
        else
            position.Cell.SelectWithAnimation();
    }

    public void ClearSelection()
    {
        if (SelectedPosition is not { } selected)
            return;
        selected.Cell.SetSelectionFrameShown(false);
        SelectedPosition = null;
    }

    public void ClearSelectionAndItemInfo()
    {
        ClearSelection();
        ShowInfoAndRaiseEvent(null);
    }

    private void ShowInfoAndRaiseEvent(ItemController? item)
    {
        screenParts.SelectedItemInfoController?.ShowItem(item);
        EventBus<BoardEvents.SelectedItemChanged>.Raise(new());
    }

    /// <summary>Selects an item that has just landed on its cell, unless the player is already dragging another item.</summary>
    public void SelectPositionUnlessPlayerDragsItem(BoardPosition? position)
    {
        if (SelectedPosition?.Item?.Locks.IsDragged != true)
            SelectPosition(position);
    }

    public void SelectItemWithoutFrame(ItemControllerBase item) =>
        SelectPosition(((ItemController)item).GetBoardPosition(), showsSelectionFrame: false);
}
