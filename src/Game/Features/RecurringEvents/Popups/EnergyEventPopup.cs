namespace RibbonRoom;

/// <summary>All that is said around an event that is played in a popup of its own: when it comes, its invitation, and the farewell.</summary>
public class EnergyEventPopup : RecurringEventPopup
{
    protected override string GetLockedText() => Handler.GetText("key_lock_popup_info");

    /// <summary>There is no track of steps.</summary>
    protected override void ShowSteps() { }

    protected override bool ClosesWhenEventEnds(FeatureEndType featureEndType) => State == EventState.StartTime;
}
