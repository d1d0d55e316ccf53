namespace RibbonRoom;

/// <summary>
/// The event's popups other than the main popup, for example those at its start and end. Each round after the first has its own start
/// popup.
/// </summary>
public sealed class HatTrickPopup : OwnCurrencyEventPopup
{
    private bool IsLaterCycleStartPopup => ShownEventState == EventState.StartTime && !((HatTrickHandler)Handler).IsFirstCycle();

    protected override string ReportNameOfShownState => IsLaterCycleStartPopup ? "start_cycle" : base.ReportNameOfShownState;

    protected override void ShowStartContent()
    {
        base.ShowStartContent();
        if (!IsLaterCycleStartPopup)
            return;
        TitleText?.Text = Handler.GetEventText("key_start_sentence_loop");
        ShowInformationText(Handler.GetEventText("key_start_sentence_loop_info"));
    }
}
