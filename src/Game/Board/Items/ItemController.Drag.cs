using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Adds the inventory and the restrictions of tutorials to the dragging of items.
public partial class ItemController
{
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
        var hasMergePartner = ItemParticleController.TryHighlightMergePartner();
        if (hasMergePartner)
        {
            Board.HighlightDropTarget(null);
            return;
        }
        ItemParticleController.UpdateInventoryRing(DraggableItem.FindNearestTouchedComponent<Button>());
        Board.HighlightDropTarget(FindCellBelow());
    }

    protected override bool TryDrop()
    {
        if (
            Board.IsTutorialStepActive(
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
            )
        )
            return false;
        var button = DraggableItem.FindNearestTouchedComponent<Button>();
        if (button == null || !BoardTags.IsInventoryButton(button.Node))
            return base.TryDrop();
        if (IsSceneInTutorialState())
            return false;
        return TryFlyToInventory(button);
    }
}
