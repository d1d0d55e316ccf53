namespace RibbonRoom;

/// <summary>The popup in which an event is played. It fills the screen, and stays when time runs out, for whoever is in the middle of it.</summary>
public abstract class RecurringEventGamePopup : RecurringEventPopupBase
{
    public override bool FillsScreen => true;
}
