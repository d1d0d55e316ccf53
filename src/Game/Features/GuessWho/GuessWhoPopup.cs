namespace RibbonRoom;

/// <summary>The popups of the event besides the main popup.</summary>
public sealed class GuessWhoPopup : EnergyEventPopup
{
    protected override string GetLockedText() => Handler.GetEventText("key_unlocksatlevel");

    protected override (string Heading, string Won, string Over) EndPopupTextKeys =>
        ("key_event_finishedreward", "key_finish_completed_sentence", "key_finish_sentence");
}
