namespace RibbonRoom;

/// <summary>
/// The event's popups other than the main popup, for example those at its start and end. Each round after the first has its own start
/// popup.
/// </summary>
public sealed class HatTrickPopup : OwnCurrencyEventPopup
{
    private bool IsStartPopupOfLaterCycle => ShownEventState == EventState.StartTime && !((HatTrickHandler)Handler).IsFirstCycle();

    protected override string ReportedNameOfShownState => IsStartPopupOfLaterCycle ? "start_cycle" : base.ReportedNameOfShownState;

    protected override void ShowStartContent()
    {
        base.ShowStartContent();
        if (!IsStartPopupOfLaterCycle)
            return;
        TitleText?.Text = Handler.GetEventText("key_start_sentence_loop");
        ShowInformationText(Handler.GetEventText("key_start_sentence_loop_info"));
    }
}
