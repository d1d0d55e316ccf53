namespace RibbonRoom;

// The bunny of the last level completes the round. If there is another round, the player keeps the remaining sticks for it.
public partial class HatTrickHandler
{
    /// <summary>True if the grand prize was won, and the popup has not shown its rewards yet.</summary>
    public bool IsCycleCompleted { get; private set; }

    public int GetCompletedCycleCount() => SavedHatTrick.CycleCount;

    public bool IsFirstCycle() => GetCompletedCycleCount() < 1;

    public bool HasNextCycle() => GetCompletedCycleCount() < extraConfig.MaxCycle;

    /// <summary>A player who has completed a round sees the end popup, even without starting the next round.</summary>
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
            AddWonRewards(grandPrize.GrantReward(GetStepRewardReportReason()), grandPrize.EventCurrencyReward);
        SavedHatTrick.MoveToNextCycle();
        if (HasNextCycle())
        {
            SavedEvent.Progress = 0;
            SavedEvent.Step = 1;
            StartNextEventRunOfWeek();
        }
        else if (EventState != EventState.Finished)
            FinishEvent(FeatureEndType.MaxReached);
    }
}
