namespace RibbonRoom;

// The last level's bunny completes the round. Sticks are kept for the next one, if there is one.
public partial class HatTrickHandler
{
    /// <summary>The grand prize was won since the popup's prizes were last shown.</summary>
    public bool IsCycleCompleted { get; private set; }

    public int GetCycleCount() => HatTrickExtraEntity.CycleCount;

    public bool IsFirstCycle() => GetCycleCount() < 1;

    public bool IsCycleAvailable() => GetCycleCount() < extraConfig.MaxCycle;

    /// <summary>The start of the next round is only an invitation: what the player has left is hers all the same.</summary>
    protected override bool IsOwedFarewell(RecurringEventEntity record) => base.IsOwedFarewell(record) || !IsFirstCycle();

    private void IncreaseHatLevel()
    {
        IncrementStep(1);
        HatTrickExtraEntity.OnStepIncreased();
        if (IsAllRewardsClaimed())
            CompleteCycle();
    }

    private void CompleteCycle()
    {
        IsCycleCompleted = true;
        if (TopPrize is { } grand)
            Win(grand.Pay(GetMainRewardTrigger()), grand.EventCurrencyReward);
        HatTrickExtraEntity.OnEventCycleCompleted();
        if (IsCycleAvailable())
        {
            (RecurringEventEntity.Progress, RecurringEventEntity.Step) = (0, 1);
            CycleCompleted();
        }
        else if (EventState != EventState.Finished)
            FinishEvent(FeatureEndType.MaxReached);
    }
}
