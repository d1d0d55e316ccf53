namespace RibbonRoom;

/// <summary>The event's popups other than the main popup, for example those at its start and end.</summary>
public sealed class GuessWhoPopup : OwnCurrencyEventStartAndEndPopup
{
    protected override string GetLevelTooLowText() => Handler.GetEventText("key_unlocksatlevel");

    protected override (string Heading, string Won, string NotWon) EndPopupTextKeys =>
        ("key_event_finishedreward", "key_finish_completed_sentence", "key_finish_sentence");
}
