namespace RibbonRoom;

/// <summary>
/// The popup of an event whose figure travels when the popup opens. When the event has ended, it turns into the end popup.
/// </summary>
public abstract class TravelingFigurePopup : RecurringEventFullScreenPopup
{
    public Button PlayButton = null!;
    public Label PlayButtonText = null!;

    /// <summary>The pause before the figure starts, and again after it has arrived.</summary>
    public float PauseSecondsBeforeAndAfterJourney = 0.65f;

    /// <summary>Shows the journey and its rewards, and the end popup if the event has ended.</summary>
    protected async Task ShowJourneyAndRewards(TravelingFigureJourney journey, RewardPresentationOptions options)
    {
        IsEventAnimationPlaying = true;
        // After the event, the text of the play button is only "OK".
        if (Handler.EventState == RecurringEventState.Finished)
            PlayButtonText.Text = Localizer.GetText("key_ok");
        await PlayAllJourneysAndShowRewards(journey, options);
        IsEventAnimationPlaying = false;
        if (Handler.EventState == RecurringEventState.Finished)
            ShowEndPopupContent();
    }

    private async Task PlayAllJourneysAndShowRewards(TravelingFigureJourney journey, RewardPresentationOptions options)
    {
        while (journey.HasChangedPosition)
        {
            await PlayJourneyWithPauses(journey);
            // The input is not blocked here, because the reward screen needs taps.
            await ShowRewardsAndQueueTheirFlight(journey.GrantedRewards, options);
            var hasEventEnded = Handler.EventState == RecurringEventState.Finished;
            if (!hasEventEnded)
                return;
            journey = CreateJourneyWithItemsLeftAtEventEnd();
        }
    }

    private async Task PlayJourneyWithPauses(TravelingFigureJourney journey)
    {
        using var inputBlock = InputBlocker.Block(this);
        await Async.Delay(PauseSecondsBeforeAndAfterJourney, DestroyToken);
        await PlayJourneyAnimation(journey);
        await Async.Delay(PauseSecondsBeforeAndAfterJourney, DestroyToken);
    }

    protected abstract Task PlayJourneyAnimation(TravelingFigureJourney journey);

    /// <summary>If the event has ended while the figure traveled, returns a second journey for the items that were still left.</summary>
    protected virtual TravelingFigureJourney CreateJourneyWithItemsLeftAtEventEnd() => Handler.CreateEmptyJourney();

    /// <summary>Turns the popup into the end popup, which closes the event run.</summary>
    protected void ShowEndPopupContent()
    {
        if (ShownEventState != RecurringEventState.Finished)
            SwitchToEndPopupAndReportIt();
        Countdown.Node.SetActive(false);
        InfoButton.Node.SetActive(false);
        PlayButtonText.Text = Localizer.GetText("key_ok");
        ShowEndText(Handler.GetEventText(Handler.Progress.AreAllStepsCompleted ? "key_finish_max_reached" : "key_finish_timeout"));
        Handler.OnEndPopupShown();
    }

    private void SwitchToEndPopupAndReportIt()
    {
        ReportClosed();
        ShownEventState = RecurringEventState.Finished;
        UpdateNameForAnalytics();
        ReportOpened();
    }

    protected abstract void ShowEndText(string text);
}
