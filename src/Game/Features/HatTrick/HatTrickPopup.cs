namespace RibbonRoom;

/// <summary>The popups of the event besides the main popup. Each round after the first has its own start popup.</summary>
public sealed class HatTrickPopup : EnergyEventPopup
{
    private bool IsStartOfLaterCycle => ShownEventState == EventState.StartTime && !((HatTrickHandler)Handler).IsFirstCycle();

    protected override string StateReportName => IsStartOfLaterCycle ? "start_cycle" : base.StateReportName;

    protected override void ShowStartContent()
    {
        base.ShowStartContent();
        if (!IsStartOfLaterCycle)
            return;
        TitleText?.Text = Handler.GetText("key_start_sentence_loop");
        ShowInformation(Handler.GetText("key_start_sentence_loop_info"));
    }
}
