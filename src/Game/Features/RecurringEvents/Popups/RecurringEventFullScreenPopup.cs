namespace RibbonRoom;

/// <summary>The full-screen popup in which an event is played. It stays open when the event ends.</summary>
public abstract class RecurringEventFullScreenPopup : RecurringEventPopupBase
{
    public override bool FillsScreen => true;
}
