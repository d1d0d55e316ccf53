namespace RibbonRoom;

/// <summary>
/// The popup in which an event is played. It fills the screen, and stays open when time runs out, so that it doesn't interrupt the player.
/// </summary>
public abstract class RecurringEventGamePopup : RecurringEventPopupBase
{
    public override bool FillsScreen => true;
}
