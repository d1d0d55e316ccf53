using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// What else a dragged item can meet on the main board: the bag, the sell button, and lessons that allow only some drops.
public partial class ItemController
{
    protected override bool CanBeLaidDown =>
        !Board.IsStepActive(
            FeedSewingMachine,
            FeedSewingMachineAgain,
            FeedSewingMachineLast,
            InsertToken,
            MergeTokens,
            TopUpVendingMachine,
            MergeTotes
        );

    protected override bool CanChangePlacesWith(ItemControllerBase candidate) =>
        !Board.IsStepActive(FirstSpawner, SpawnHairThings) || !((ItemController)candidate).Entity.IsInTutorialState();

    protected override void ArrangeDragFeedback()
    {
        var merges = ItemParticleController.MarkPartner();
        if (!merges)
            ItemParticleController.ArrangeInventoryParticles(Movable.GetNearestTouched<Button>());
        Board.ShowDropTarget(merges ? null : FindTargetCell());
    }

    protected override bool TryDrop()
    {
        if (
            Board.IsStepActive(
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
        if (Movable.GetNearestTouched<Button>() is { } button && BoardTags.IsInventoryButton(button.Node))
            return !IsTutorialState() && TryFlyToInventory(button);
        return base.TryDrop();
    }
}
