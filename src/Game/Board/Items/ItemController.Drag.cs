/*
 * Governs where a dragged item may land, with the active tutorial step able to refuse a drop or a
 * swap. While the drag lasts, UpdateDropHighlights marks the likely target; TryDropItem then
 * settles the drop and returns false to refuse it. A drop on the inventory button goes on to
 * TryFlyToInventory, and one anywhere else goes to the base class.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Lets items be dropped on the inventory, and lets tutorials restrict dragging. Pooled objects receive events too, so the handler
// checks whether the item is on the board.
public partial class ItemController : IEventReceiver<ScreenEvents.BoardScreenOpening>
{
    /// <summary>
    /// A step that is not named here leaves plain drops allowed, so a new step that must forbid
    /// them has to be added to this list.
    /// </summary>
    protected override bool CanDropWithoutMerge =>
        !Board.IsTutorialStepActive(
            FeedSewingMachine,
            FeedSewingMachineAgain,
            FeedSewingMachineLast,
            InsertToken,
            MergeTokens,
            TopUpVendingMachine,
            MergeTotes
        );

    protected override bool CanSwapWith(ItemControllerBase candidate) =>
        !Board.IsTutorialStepActive(FirstSpawner, SpawnHairThings) || !((ItemController)candidate).Entity.SpawnsTutorialItems();

    protected override void UpdateDropHighlights()
    {
        var hasMergePartner = ItemEffectsController.TryHighlightMergePartnerDuringDrag();
        if (hasMergePartner)
        {
            // A merge partner takes precedence: no cell is passed as target, and the inventory
            // button is not looked up.
            Board.HighlightDropTarget(null);
            return;
        }
        ItemEffectsController.UpdateInventoryButtonHighlightDuringDrag(PointerInput.FindNearestComponentUnderItem<Button>());
        Board.HighlightDropTarget(FindCellUnderDraggedItem());
    }

    protected override bool TryDropItem()
    {
        var mustItemsStayOnCell = Board.IsTutorialStepActive(
            SewingThread,
            AskSewingMachine,
            AskSewingMachineAgain,
            SewingBead,
            AskSewingMachineLast,
            SewingLastPiece,
            UseSewingMachine,
            SewingMachineStartsOver,
            GetToken,
            SelectToken,
            UseVendingMachine
        );
        // Tested before the button lookup, so these steps block the inventory as well as the
        // board.
        if (mustItemsStayOnCell)
            return false;
        var button = PointerInput.FindNearestComponentUnderItem<Button>();
        if (button == null || !NodeTagsAndPoolKeys.IsInventoryButton(button.Node))
            return base.TryDropItem();
        if (IsSceneInTutorialState())
            return false;
        return TryFlyToInventory(button);
    }

    public void OnEvent(ScreenEvents.BoardScreenOpening e)
    {
        if (IsOnBoard)
            ResetDragStatus();
    }
}
