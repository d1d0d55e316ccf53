namespace RibbonRoom;

/// <summary>
/// The popup in which an event is played. It fills the screen. It stays open when the event ends, so that the player is not interrupted.
/// </summary>
public abstract class RecurringEventGamePopup : RecurringEventPopupBase
{
    public override bool FillsScreen => true;
}
