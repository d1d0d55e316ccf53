namespace RibbonRoom;

// The last level's bunny completes the round. Sticks are kept for the next one, if there is one.
public partial class HatTrickHandler
{
    /// <summary>The grand prize was won since the popup's prizes were last shown.</summary>
    public bool IsCycleCompleted { get; private set; }

    public int GetCycleCount() => HatTrickExtraEntity.CycleCount;

    public bool IsFirstCycle() => GetCycleCount() < 1;

    public bool HasNextCycle() => GetCycleCount() < extraConfig.MaxCycle;

    /// <summary>The start of the next round is only an invitation: what the player has left is hers all the same.</summary>
    protected override bool ShouldShowEndPopup(RecurringEventEntity savedEvent) => base.ShouldShowEndPopup(savedEvent) || !IsFirstCycle();

    private void CompleteLevel()
    {
        IncrementStep(1);
        HatTrickExtraEntity.ClearPickedHats();
        if (AreAllRewardsClaimed())
            CompleteCycle();
    }

    private void CompleteCycle()
    {
        IsCycleCompleted = true;
        var grandPrize = TopReward;
        if (grandPrize != null)
            AddWonRewards(grandPrize.GrantReward(GetStepRewardReason()), grandPrize.EventCurrencyReward);
        HatTrickExtraEntity.MoveToNextCycle();
        if (HasNextCycle())
        {
            RecurringEventEntity.Progress = 0;
            RecurringEventEntity.Step = 1;
            StartNextCycle();
        }
        else if (EventState != EventState.Finished)
            FinishEvent(FeatureEndType.MaxReached);
    }
}
