using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Tutorials restrict where items can be dropped. When the board screen opens, items can be dragged again. Pooled objects receive events
// too, so the handler checks whether the item is on the board.
public partial class ItemController : IEventReceiver<ScreenEvents.BoardScreenOpening>
{
    protected override bool CanDropWithoutMerge =>
        !Board.Tutorial.IsStepActive(
            FeedSewingMachine,
            FeedSewingMachineAgain,
            FeedSewingMachineLast,
            InsertToken,
            MergeTokens,
            TopUpVendingMachine,
            MergeTotes
        );

    protected override bool CanChargeMachines => !Board.Tutorial.IsStepActive(MergeTokens);

    private bool MustReturnToOwnCell =>
        Board.Tutorial.IsStepActive(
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

    protected override bool CanSwapWith(ItemControllerBase candidate) =>
        !Board.Tutorial.IsStepActive(FirstSpawner, SpawnHairThings) || !((ItemController)candidate).Entity.SpawnsTutorialItems();

    public void OnEvent(ScreenEvents.BoardScreenOpening e)
    {
        if (IsOnBoard)
            ResetDragStatus();
    }
}
