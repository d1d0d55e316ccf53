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
    protected override bool HasPlayerTakenPart => base.HasPlayerTakenPart || !IsFirstRoundOfAllLevels();

    private void CompleteEventLevel()
    {
        Progress.CompleteCurrentStep();
        SavedHatTrick.ClearOpenedHatsAndFoundRewards();
        if (Progress.AreAllStepsCompleted)
            CompleteRoundOfAllLevels();
    }

    private void CompleteRoundOfAllLevels()
    {
        SaveChanges.RunWhenComplete(() => IsRoundOfAllLevelsCompleted = true);
        if (GrandPrize is { } grandPrize)
            AddWonRewardsAndGrantSticks(grandPrize.GrantReward(GetRewardReasonForAnalytics()), grandPrize.EventCurrencyReward);
        SavedHatTrick.EndRoundOfAllLevels();
        if (HasNextRoundOfAllLevels())
        {
            Progress.JumpToStep(1, points: 0);
            AnnounceNextRound();
        }
        else if (EventState != RecurringEventState.Finished)
            FinishEvent(EventEndReason.MaxReached);
    }

    /// <summary>Makes the start popup due again. The player must start each round.</summary>
    private void AnnounceNextRound()
    {
        LogManager.LogAlways($"Recurring Event CycleEvent started {ID}");
        Invitation.Repeat();
        CurrentRun.SavedEvent.IsStarted = false;
        UpdateEventState();
        var canBeAnnounced = EventState is RecurringEventState.Teaser or RecurringEventState.StartTime;
        if (!canBeAnnounced)
            return;
        LogManager.LogAlways($"Recurring Event  CycleEvent finished {ID}");
        UpdateFeature();
        OnInitialized();
    }
}
