namespace RibbonRoom;

/// <summary>The popups of the event besides the main popup. Each round after the first has its own start popup.</summary>
public sealed class HatTrickPopup : EnergyEventPopup
{
    private bool IsStartAfterFirstCycle => ShownEventState == EventState.StartTime && !((HatTrickHandler)Handler).IsFirstCycle();

    protected override string ReportNameOfShownState => IsStartAfterFirstCycle ? "start_cycle" : base.ReportNameOfShownState;

    protected override void ShowStartContent()
    {
        base.ShowStartContent();
        if (!IsStartAfterFirstCycle)
            return;
        TitleText?.Text = Handler.GetEventText("key_start_sentence_loop");
        ShowInformationText(Handler.GetEventText("key_start_sentence_loop_info"));
    }
}
