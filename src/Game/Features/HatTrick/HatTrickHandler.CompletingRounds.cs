namespace RibbonRoom;

// Completes a round when the player has found the bunny of its last level. If there is another round, the player keeps the remaining sticks
// for it.
public partial class HatTrickHandler
{
    /// <summary>True if the grand prize was won, and the popup has not shown its rewards yet.</summary>
    public bool IsRoundOfAllLevelsCompleted { get; private set; }

    public int CountCompletedRoundsOfAllLevels() => SavedHatTrick.CycleCount;

    public bool IsFirstRoundOfAllLevels() => CountCompletedRoundsOfAllLevels() < 1;

    public bool HasNextRoundOfAllLevels() => CountCompletedRoundsOfAllLevels() < extraConfig.MaxCycle;

    /// <summary>
    /// A player who has completed a round has taken part, and sees the end popup, even without having started the next round.
    /// </summary>
    protected override bool HasPlayerTakenPart(RecurringEventEntity savedEvent) =>
        base.HasPlayerTakenPart(savedEvent) || !IsFirstRoundOfAllLevels();

    private void CompleteEventLevel()
    {
        IncreaseStepNumber(1);
        SavedHatTrick.ClearOpenedHatsAndFoundRewards();
        if (AreAllRewardsClaimed())
            CompleteRoundOfAllLevels();
    }

    private void CompleteRoundOfAllLevels()
    {
        SaveChanges.RunWhenComplete(() => IsRoundOfAllLevelsCompleted = true);
        var grandPrize = StepWithTopReward;
        if (grandPrize != null)
            AddWonRewardsAndGrantSticks(grandPrize.GrantReward(GetStepRewardReasonForAnalytics()), grandPrize.EventCurrencyReward);
        SavedHatTrick.EndRoundOfAllLevels();
        if (HasNextRoundOfAllLevels())
        {
            SavedEvent.Progress = 0;
            SavedEvent.Step = 1;
            AnnounceEventAgain();
        }
        else if (EventState != RecurringEventState.Finished)
            FinishEvent(EventEndReason.MaxReached);
    }
}
