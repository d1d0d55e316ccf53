namespace RibbonRoom;

// Completes a round when the player has found the bunny of its last level. If there is another round, the player keeps the remaining sticks
// for it.
public partial class HatTrickHandler
{
    /// <summary>True if the grand prize was won, and the popup has not shown its rewards yet.</summary>
    public bool IsCycleCompleted { get; private set; }

    public int GetCompletedCycleCount() => SavedHatTrick.CycleCount;

    public bool IsFirstCycle() => GetCompletedCycleCount() < 1;

    public bool HasNextCycle() => GetCompletedCycleCount() < extraConfig.MaxCycle;

    /// <summary>
    /// A player who has completed a round sees the end popup when the event ends, even without having started the next round.
    /// </summary>
    protected override bool ShouldShowEndPopup(RecurringEventEntity savedEvent) => base.ShouldShowEndPopup(savedEvent) || !IsFirstCycle();

    private void CompleteLevel()
    {
        AdvanceByCompletedSteps(1);
        SavedHatTrick.ClearPickedHats();
        if (AreAllRewardsClaimed())
            CompleteCycle();
    }

    private void CompleteCycle()
    {
        IsCycleCompleted = true;
        var grandPrize = TopReward;
        if (grandPrize != null)
            AddWonRewards(grandPrize.GrantReward(GetReasonForStepReward()), grandPrize.EventCurrencyReward);
        SavedHatTrick.MoveToNextCycle();
        if (HasNextCycle())
        {
            SavedEvent.Progress = 0;
            SavedEvent.Step = 1;
            StartNextEventRunOfWeek();
        }
        else if (EventState != EventState.Finished)
            FinishEvent(EventEndReason.MaxReached);
    }
}
