namespace RibbonRoom;

/// <summary>The teaser, start and end popup of an event that is played in a popup of its own.</summary>
public class OwnCurrencyEventStartAndEndPopup : RecurringEventPopup
{
    protected override string GetLevelTooLowText() => Handler.GetEventText("key_lock_popup_info");

    /// <summary>Shows nothing, because these events have no track of steps.</summary>
    protected override void ShowStepTrack() { }

    protected override bool ShouldCloseWhenEventEnds(EventEndReason endReason) => ShownEventState == RecurringEventState.StartTime;
}
