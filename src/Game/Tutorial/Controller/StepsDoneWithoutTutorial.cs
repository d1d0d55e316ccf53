using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>Marks steps as completed whose actions the player has done without the tutorial.</summary>
public sealed class StepsDoneWithoutTutorial(TutorialStepCollection steps)
    : IEventReceiver<BoardEvents.SpawnStarted>,
        IEventReceiver<BoardEvents.ItemRemovalStarted>
{
    public void OnEvent(BoardEvents.SpawnStarted e)
    {
        if (e.Spawner.Data is { SetID: ItemSetIDs.EnergyBox or ItemSetIDs.BigEnergyBox, Level: 1 })
            steps.MarkCompleted(EnergyBoxHint);
    }

    public void OnEvent(BoardEvents.ItemRemovalStarted e)
    {
        if (!e.IsStoredInInventory)
            SkipHintsForOpenedBox(e.Item);
    }

    private void SkipHintsForOpenedBox(ItemController box)
    {
        foreach (var step in steps.All)
        {
            if (step is not BoxHintTutorialStep { SavesCompletion: true } hint || !hint.IsBoxForThisHint(box))
                continue;
            hint.MarkCompleted();
            // The booster tutorials only start when the step ChestEmptied is completed. A player who opens boxes before any hint appears
            // would never complete it, so it is marked as completed here.
            if (CurrentGame.ShownBoard!.BoardData.DiscoveryBoxIdList.Contains(box.Entity.SetID))
                steps.MarkCompleted(ChestEmptied);
        }
    }

    /// <summary>Skips the steps that explain how to feed this machine, because the player has already done it.</summary>
    public void SkipMachineFeedingSteps(BoardItemData machine)
    {
        if (machine.SetID == ItemSetIDs.SewingMachine)
        {
            if (machine.Level >= 2)
                steps.MarkCompleted(SewingThread, AskSewingMachine, FeedSewingMachine);
            if (machine.Level >= 3)
                steps.MarkCompleted(AskSewingMachineAgain, SewingBead, FeedSewingMachineAgain);
            if (machine.Level >= 4)
                steps.MarkCompleted(AskSewingMachineLast, SewingLastPiece, FeedSewingMachineLast);
        }
        else if (machine is { SetID: ItemSetIDs.VendingMachine, Level: 2 })
        {
            steps.MarkCompleted(GetToken, SelectToken, InsertToken);
        }
    }
}
