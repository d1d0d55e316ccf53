namespace VevazAzovaz.RecurringEvents;

/// <summary>The icon of an event whose popup pays as it opens: a claim only leads there.</summary>
public abstract class TravelIcon : RecurringEventIcon, IEventReceiver<RecurringEvent.RewardClaimed>
{
    public void OnEvent(RecurringEvent.RewardClaimed e)
    {
        if (e.RecurringEventId == Handler.ID)
            UpdateUI();
    }

    protected override void ClaimReward()
    {
        if (Handler.IsGoingToMaxOut())
            OpenFinishedPopupOnLastRewardClaim();
        else
            Handler.ShowGenericPopup(false, false);
    }
}
