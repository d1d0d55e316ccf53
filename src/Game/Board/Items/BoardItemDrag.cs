/*
 * Decides what lies under a dragged item and what happens when it is dropped. While dragging, a
 * merge partner takes precedence over the inventory button and the cell. On a drop, the inventory
 * button is checked first, and everything else is left to the base class.
 */
namespace RibbonRoom;

/// <summary>A drag on the main board or an event board, where items can also be stored in the inventory or charge a machine.</summary>
public sealed class BoardItemDrag(ItemController item, OverlapTrigger overlapTrigger) : ItemDrag(item, overlapTrigger)
{
    protected override TutorialStepBase? TutorialStep => item.Board.Tutorial.ActiveStep;

    protected override void UpdateDropHighlights()
    {
        var hasMergePartner = TryHighlightMergePartner();
        if (hasMergePartner)
        {
            // Clears the cell highlight, so that the merge partner and a cell are not marked
            // together.
            item.Board.HighlightDropTarget(null);
            return;
        }
        UpdateInventoryButtonHighlight();
        item.Board.HighlightDropTarget(FindCellUnderItem());
    }

    protected override bool TryDrop()
    {
        if (TutorialStep is { MustReturnToOwnCell: true })
            return false;
        // Over the inventory button, the drop either starts storing or fails; it does not fall
        // back to a merge or a move.
        if (FindInventoryButtonUnderItem() is not { } button)
            return base.TryDrop();
        return !item.Board.Tutorial.IsGamePaused && new InventoryDrop(item, button).TryStart();
    }

    /// <summary>
    /// The cast requires the machine to be an ItemController and throws for another kind of
    /// controller.
    /// </summary>
    protected override void ChargeMachine(ItemControllerBase machine) => new MachineCharging(item, (ItemController)machine).Start();

    private void UpdateInventoryButtonHighlight()
    {
        var isDragged = item.PointerInput.CurrentDragStatus == ItemPointerInput.DragStatus.DRAGGING;
        // During a tutorial, or when the item is not being dragged, the button keeps its present
        // highlight state.
        if (!isDragged || BoardSceneController.Instance?.CurrentState == BoardSceneController.State.TUTORIAL)
            return;
        BoardSceneController.Instance?.BoardScreenView.InventoryButton.SetDropHighlightShown(FindInventoryButtonUnderItem() != null);
    }

    /// <summary>Returns null if another button is nearer to the item.</summary>
    private InventoryButton? FindInventoryButtonUnderItem() =>
        item.PointerInput.FindNearestComponentUnderItem<Button>()?.Node.GetComponent<InventoryButton>();
}
