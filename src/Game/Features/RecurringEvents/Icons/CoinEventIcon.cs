namespace VevazAzovaz.RecurringEvents;

/// <summary>The icon of an event that counts coins, and shows what a claim has paid in a popup of its own.</summary>
public abstract class CoinEventIcon
    : RecurringEventIcon,
        IEventReceiver<RecurringEvent.RewardClaimed>,
        IEventReceiver<SpecialTaskEvents.SpecialTaskAnimationStatusChange>
{
    /// <summary>What comes in during a story task's show is counted when that has closed.</summary>
    protected bool IsCovered { get; private set; }

    public void OnEvent(RecurringEvent.RewardClaimed e)
    {
        if (e.RecurringEventId == Handler.ID)
            UpdateUI();
    }

    public void OnEvent(SpecialTaskEvents.SpecialTaskAnimationStatusChange e) => IsCovered = e.IsActive;

    protected override void CurrencyHitIconAnimationFirstItemHit(int updateText, int impactLevel)
    {
        if (!IsCovered)
            base.CurrencyHitIconAnimationFirstItemHit(updateText, impactLevel);
    }
}
