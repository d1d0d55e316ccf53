namespace RibbonRoom;

/// <summary>
/// The event's popups other than the main popup, for example those at its start and end. Each round after the first has its own start
/// popup.
/// </summary>
public sealed class HatTrickPopup : OwnCurrencyEventStartAndEndPopup
{
    private bool StartsAnotherCycleOfLevels =>
        ShownEventState == RecurringEventState.StartTime && !((HatTrickHandler)Handler).IsFirstRoundOfAllLevels();

    protected override string ShownStateNameForAnalytics => StartsAnotherCycleOfLevels ? "start_cycle" : base.ShownStateNameForAnalytics;

    protected override RecurringEventStepData? StepWithTopReward => ((HatTrickHandler)Handler).GrandPrize;

    protected override void ShowStartContent()
    {
        base.ShowStartContent();
        if (!StartsAnotherCycleOfLevels)
            return;
        TitleText?.Text = Handler.GetEventText("key_start_sentence_loop");
        ShowInformationText(Handler.GetEventText("key_start_sentence_loop_info"));
    }
}
