/*
 * Fills the popup according to the state of its event. ShowContentForState first puts the shared
 * parts back to a neutral look, then hands over to one content method for the state, which
 * switches on only what it needs. Those methods are built from small helpers for the text, the top
 * reward, the step track and the button. Subclasses change single pieces by overriding the virtual
 * members, so the reset has to stay ahead of them.
 */
namespace RibbonRoom;

public partial class RecurringEventPopup
{
    private void ShowLockedContent()
    {
        // A minimum level of 12 turns "[0]" into "12". A text without the placeholder stays as it
        // is.
        ShowInformationText(GetLevelTooLowText().Replace("[0]", $"{Handler.Config.MinimumLevel}"));
        ShowTopReward();
        ShowTeaserText();
        SetPlayButtonText("key_great");
    }

    private void ShowTeaserContent()
    {
        ShowInformationText(Handler.GetEventText("key_comingsoon"));
        ShowTopReward();
        ShowTeaserText();
        SetPlayButtonText("key_great");
    }

    protected virtual void ShowStartContent()
    {
        ShowInformationText(Handler.GetEventText("key_start_sentence"));
        ShowTopReward();
        SetPlayButtonText("key_play");
    }

    protected virtual void ShowMainContent()
    {
        ShowStepTrack();
        // If another event popup will follow, the button only confirms this one, so it does not
        // promise play.
        SetPlayButtonText(WillAnotherEventPopupOpen() ? "key_ok" : "key_play");
        // Overwrites the label just set, and only if no other popup follows. The text comes from
        // the event, not from the common texts.
        if (Handler.Progress.IsCurrentStepClaimable && !WillAnotherEventPopupOpen())
            PlayButtonText.Text = Handler.GetEventText("key_reward_get");
    }

    protected virtual void ShowEndContent()
    {
        // Has to come before MakeRoomForEndText, which looks at whether the track's parent was
        // switched on here.
        ShowStepTrack();
        // ShowStepTrack has just filled the bar, but an ended event has no progress left to show.
        CurrentStepProgressBar.Node.SetActive(false);
        SetPlayButtonText("key_ok");
        MakeRoomForEndText();
        var (headingKey, wonKey, notWonKey) = EndPopupTextKeys;
        // Completing all steps picks the won text; a single open step is enough for the other one.
        var textKey = Handler.Progress.AreAllStepsCompleted ? wonKey : notWonKey;
        ShowInformationText(Handler.GetEventText(textKey), Handler.GetEventText(headingKey));
        Countdown.Node.SetActive(false);
        InfoButton.Node.SetActive(false);
    }

    private void MakeRoomForEndText()
    {
        // The offset is subtracted from the current position, so a positive value moves the text
        // down.
        InformationText.Node.Position -= new Vector2(0, EndPopupTextOffset);
        // The popup grows only if the track is visible. An override of ShowStepTrack that does
        // nothing leaves the parent inactive, and the size then stays unchanged.
        if (MainContentParent.Active)
            Node.Size += new Vector2(0, EndPopupExtraHeight);
    }

    /// <summary>Shows the track of steps, and the progress of the current step.</summary>
    protected virtual void ShowStepTrack()
    {
        MainContentParent.SetActive(true);
        StepTrack?.ShowSteps(Handler);
        // Zero stands for both "all steps completed" and "no current step". The shown points are
        // capped by it: 35 points in a step of 20 appear as 20 of 20, and after the last step the
        // bar gets 0 of 0.
        var neededPoints = Handler.Progress.AreAllStepsCompleted ? 0 : Handler.Progress.CurrentStep?.NeededPoint ?? 0;
        var shownPoints = Math.Min(neededPoints, Handler.Progress.PointsInCurrentStep);
        CurrentStepProgressBar.Initialize(neededPoints, shownPoints);
        CurrentStepProgressBar.UpdateProgressText(shownPoints, neededPoints);
    }

    protected virtual string TopRewardTitleKey => "key_event_prize";

    /// <summary>The step whose rewards are shown as the event's main reward.</summary>
    protected virtual RecurringEventStepData? StepWithTopReward => Handler.Progress.Steps.LastOrDefault();

    protected void ShowTopReward()
    {
        // Leaves the panel untouched if the prefab lacks these parts or the event has no steps, as
        // StepWithTopReward is then null.
        if (TopRewardPanel == null || TopRewardLayout == null || StepWithTopReward is not { } prize)
            return;
        TopRewardPanel.SetActive(true);
        TopRewardTitleText?.Text = Localizer.GetText(TopRewardTitleKey);
        prize.GetValidRewards().CreateRewardViews(TopRewardLayout.Node);
    }

    /// <summary>Returns the text for players whose level is too low. "[0]" is replaced by the required level.</summary>
    protected virtual string GetLevelTooLowText() => Localizer.GetText("key_event_reach");

    /// <summary>
    /// The keys of the end popup's heading, of the text for players who have claimed everything, and of the text for all others.
    /// </summary>
    protected virtual (string Heading, string Won, string NotWon) EndPopupTextKeys =>
        ("key_event_ended", "key_finish_max_reached", "key_finish_timeout");

    /// <summary>
    /// Leaving out the heading clears it, so a heading from an earlier state cannot remain.
    /// </summary>
    protected void ShowInformationText(string text, string heading = "")
    {
        InformationText.Text = text;
        HeadingText.Text = heading;
        InformationText.Node.SetActive(true);
    }

    protected void ShowTeaserText()
    {
        // The teaser can also be seen by locked players while the event runs, so the countdown may
        // refer to its end as well as its start.
        TeaserText.Text = Localizer.GetText(
            Handler.CurrentRun.Schedule.HasStarted ? "key_event_teaser_finishes" : "key_event_teaser_starts"
        );
        SetTeaserBackgroundVisible(true);
    }

    protected void SetPlayButtonText(string textKey) => PlayButtonText.Text = Localizer.GetText(textKey);

    /// <summary>Shows or hides the common background of the teaser text and the countdown.</summary>
    private void SetTeaserBackgroundVisible(bool isVisible)
    {
        TeaserBackground.SetActive(isVisible);
        // The countdown's own background becomes transparent while the common one is visible, so
        // the two are not drawn together.
        Countdown.Node.GetComponent<Picture>()!.Alpha = isVisible ? 0 : 1;
        // Sets a fixed height instead of adding to it, so hiding the background returns the clock
        // to 0.
        if (Countdown.ClockIconAnimation?.Node is { } clock)
            clock.AnchoredPosition = clock.AnchoredPosition.WithY(isVisible ? TeaserCountdownOffset : 0);
    }

    protected override void ShowContentForState()
    {
        ShowTheme();
        // These parts start hidden because content methods mostly switch parts on. What a state
        // does not need would otherwise stay visible from the state before.
        MainContentParent.SetActive(false);
        InformationText.Node.SetActive(false);
        SetTeaserBackgroundVisible(false);
        InfoButton.Node.SetActive(ShownEventState == RecurringEventState.Active);
        Countdown.ShowCountdownOrFinishedText(MsUntilNextStartOrEnd);
        switch (ShownEventState)
        {
            case RecurringEventState.EligibleOnlyTeaser:
                ShowLockedContent();
                break;
            case RecurringEventState.Teaser:
                ShowTeaserContent();
                break;
            case RecurringEventState.StartTime:
                ShowStartContent();
                break;
            case RecurringEventState.Finished:
                ShowEndContent();
                break;
            // Takes the active event and any state without a case of its own.
            default:
                ShowMainContent();
                break;
        }
    }
}
