namespace RibbonRoom;

/// <summary>The icon of an event that shows in a popup of its own what a claim has paid: it follows at once.</summary>
public abstract class PopupPaidIcon : RecurringEventIcon, IEventReceiver<RecurringEvent.RewardClaimed>
{
    public void OnEvent(RecurringEvent.RewardClaimed e)
    {
        if (e.RecurringEventId == Handler.ID)
            UpdateUI();
    }
}
