namespace RibbonRoom;

/// <summary>The popup of an event in which the player's points travel as it opens. When the turn is over it becomes the farewell.</summary>
public abstract class TravelPopup : RecurringEventGamePopup
{
    public Button PlayButton = null!;
    public Label PlayText = null!;

    /// <summary>Before somebody sets out, and when she has arrived.</summary>
    public float PauseSeconds = 0.65f;

    protected override void OnDestroy()
    {
        // Whichever way the popup goes, the event must not wait for its show.
        Handler?.SetAnimationPlaying(false);
        base.OnDestroy();
    }

    /// <summary>Shows the way and what it has paid. When time has run out meanwhile, the farewell follows.</summary>
    protected async Task ShowJourney(Journey journey, RewardsShowOptions options)
    {
        Handler.SetAnimationPlaying(true);
        // After the last way comes the farewell, and nothing more to play.
        if (Handler.EventState == EventState.Finished)
            PlayText.Text = Localizer.GetText("key_ok");
        while (journey.ChangesPosition)
        {
            using (ScreenInput.Block(this))
            {
                await Async.Delay(PauseSeconds, DestroyToken);
                await AnimateJourney(journey);
                await Async.Delay(PauseSeconds, DestroyToken);
            }

            // The show needs taps.
            await ShowAndQueueRewards(journey.GrantedRewards, options);
            journey = Handler.EventState == EventState.Finished ? GetJourneyAtEventEnd() : Handler.CreateEmptyJourney();
        }
        Handler.SetAnimationPlaying(false);
        if (Handler.EventState == EventState.Finished)
            TurnIntoEndPopup();
    }

    protected abstract Task AnimateJourney(Journey journey);

    /// <summary>What the end of the turn adds to the way.</summary>
    protected virtual Journey GetJourneyAtEventEnd() => Handler.CreateEmptyJourney();

    /// <summary>With it the turn is over for good.</summary>
    protected void TurnIntoEndPopup()
    {
        if (State != EventState.Finished)
        {
            ReportClosed();
            State = EventState.Finished;
            UpdateReportName();
            ReportOpened();
        }
        Countdown.Node.SetActive(false);
        InfoButton.Node.SetActive(false);
        PlayText.Text = Localizer.GetText("key_ok");
        ShowEndText(Handler.GetText(Handler.AreAllRewardsClaimed() ? "key_finish_max_reached" : "key_finish_timeout"));
        Handler.OnEndPopupShown();
    }

    protected abstract void ShowEndText(string text);
}
