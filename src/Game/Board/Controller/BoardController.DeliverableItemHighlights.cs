/*
 * Decides for the cells on the board whether their item is shown as deliverable, after a placement
 * finishes or when other code of the controller asks. The task controller judges the items, while
 * HighlightItemsForTask checks them against a single card. Both skip items that are dragged or
 * enclosed.
 */
namespace RibbonRoom;

// Highlights the cells of items that the player can deliver to a task.
public partial class BoardController : IEventReceiver<BoardEvents.ItemPlacementFinished>
{
    public void OnEvent(BoardEvents.ItemPlacementFinished e) => HighlightDeliverableItems();

    public void HighlightDeliverableItems()
    {
        if (!IsInitialized)
            return;
        var tasks = GetCustomerTaskController();
        foreach (var position in _positions)
        {
            // During a level-up, items count as missing, so the loop switches the highlights off
            // instead of leaving old ones visible.
            var item = _isLevelUpInProgress ? null : FindHighlightableItem(position);
            var isDeliverable = item != null && tasks?.IsItemDeliverable(item) == true;
            position.Cell.SetDeliverableItemHighlightShown(isDeliverable);
        }
    }

    /// <summary>
    /// This only adds highlights. Those that are already shown for other tasks stay.
    /// </summary>
    public void HighlightItemsForTask(TaskCardController taskCard)
    {
        foreach (var position in _positions)
        {
            var item = FindHighlightableItem(position);
            if (item != null && taskCard.CustomerTask.RequiresItem(item))
                position.Cell.ShowDeliverableItemHighlight();
        }
    }

    private static ItemEntity? FindHighlightableItem(BoardPosition position)
    {
        // The saved item is used, so an item whose view is missing can still be highlighted; it
        // counts as not dragged.
        var item = position.SavedPosition.Item;
        if (item == null || item.IsInJellyOrBubbleOrBox())
            return null;
        var isDragged = position.Item?.ItemRuntimeData.DragLock == true;
        return isDragged ? null : item;
    }
}
