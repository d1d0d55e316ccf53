namespace RibbonRoom;

/// <summary>
/// The main popup of the event. The heroine flies on from where the player last saw her, and the player gets the rewards of the passed
/// stations.
/// </summary>
public sealed partial class GalacticDreamMainPopup : TravelingFigurePopup
{
    /// <summary>The visible part of the sky: first a bubble over the bed, later the whole screen.</summary>
    public Node DreamBubble = null!;
    public Clip DreamBubbleMask = null!;
    public Node DreamBubbleRim = null!;
    public Node SkyAndBackdropLayer = null!;

    /// <summary>The background, which scrolls more slowly than the stations.</summary>
    public Node Backdrop = null!;
    public ScrollView SkyScrollView = null!;
    public GalacticDreamSky Sky = null!;

    public Node SpeechBubble = null!;
    public Label InformationText = null!;

    private bool _isIntroductionPlaying;

    private GalacticDreamHandler GalacticDreamHandler => (GalacticDreamHandler)Handler;

    /// <summary>The player starts the introduction with the play button. The other steps follow when the stations are visible.</summary>
    protected override Node? FindTutorialTarget(TutorialStepId step)
    {
        if (ShownEventState != RecurringEventState.Active)
            return null;
        return step switch
        {
            TutorialStepId.FeaturePurpose => SpeechBubble,
            TutorialStepId.FeaturePopupPart => PlayButton.Node,
            _ when _isIntroductionPlaying => null,
            TutorialStepId.FeaturePlayButton => PlayButton.Node,
            _ => base.FindTutorialTarget(step),
        };
    }

    protected override void ShowContentForState()
    {
        // The introduction is skipped if there is already progress to show.
        _isIntroductionPlaying = ShownEventState == RecurringEventState.Active && GalacticDreamHandler.ShouldPlayIntroduction;
        // The text key is read before the flight, because the flight may end the event.
        var informationTextKeyBeforeFlight = GetInformationTextKey();

        var canFly = ShownEventState == RecurringEventState.Active && !IsOpenedForTutorial;
        var flight = canFly ? GalacticDreamHandler.FlyHeroineAndGrantRewards() : GalacticDreamHandler.CreateEmptyJourney();
        ShowSky(flight.From);

        InformationText.Text = Handler.GetEventText(informationTextKeyBeforeFlight);
        if (ShownEventState == RecurringEventState.Finished)
        {
            ShowEndPopupContent();
            return;
        }
        UpdatePlayButtonText();
        if (_isIntroductionPlaying)
            ShowIntroduction();
        else if (flight.HasChangedPosition)
            RunOrClose(ShowJourneyAndRewards(flight, new() { RibbonColor = RibbonColor.Red, TitleKey = "key_galactic_dream_presents" }));
    }

    private void ShowSky(TravelingFigurePosition heroinePosition)
    {
        SkyScrollView.Scrolled += scrollPosition => ScrollBackdropToHeightFraction(scrollPosition.Y);
        Sky.ShowStationsAndHeroine(GalacticDreamHandler, heroinePosition);
        SkyScrollView.JumpToNode(Sky.SleepingHeroine.Node);
        ScrollBackdropToHeightFraction(SkyScrollView.NormalizedVerticalPosition);
    }

    private string GetInformationTextKey()
    {
        if (_isIntroductionPlaying)
            return "key_good_night";
        var isTimeOver = Handler.EventState == RecurringEventState.Finished && !Handler.Progress.AreAllRemainingStepsClaimable;
        return isTimeOver ? "key_finish_timeout" : "key_main_popup_sentence";
    }

    protected override void OnPlayClickedDuringEvent()
    {
        Tutorials.NotifyOfStepActionDone(TutorialStepId.FeaturePopupPart);
        if (_isIntroductionPlaying)
            RunOrClose(PlayIntroductionAnimation());
        else
            base.OnPlayClickedDuringEvent();
    }

    protected override void OnPlayClickedDuringTutorial()
    {
        base.OnPlayClickedDuringTutorial();
        GalacticDreamHandler.MarkIntroductionAsSeen();
    }

    /// <summary>
    /// Always false during the introduction, because the play button then continues the introduction instead of closing the popup.
    /// </summary>
    protected override bool WillAnotherEventPopupOpen() => !_isIntroductionPlaying && base.WillAnotherEventPopupOpen();

    private void UpdatePlayButtonText() =>
        PlayButtonText.Text = Localizer.GetText(
            _isIntroductionPlaying ? "key_continue"
            : WillAnotherEventPopupOpen() ? "key_ok"
            : "key_play"
        );

    private void ScrollBackdropToHeightFraction(float skyFraction) =>
        Backdrop.AnchoredPosition = new(0, -skyFraction * (Backdrop.Size.Y - SkyAndBackdropLayer.Size.Y));

    protected override Task PlayJourneyAnimation(TravelingFigureJourney flight) =>
        Sky.FlyHeroine(GalacticDreamHandler, flight, () => SkyScrollView.JumpToNode(Sky.SleepingHeroine.Node));

    /// <summary>Stars that the player has not tapped yet are also exchanged for points.</summary>
    protected override TravelingFigureJourney CreateJourneyWithItemsLeftAtEventEnd() => GalacticDreamHandler.CollectStarsAndFlyHeroine();

    protected override void ShowEndText(string text)
    {
        InformationText.Text = text;
        if (Handler.Progress.AreAllStepsCompleted)
            Sky.SleepingHeroine.ShowWonGown();
        _ = AnimationPreset.GetByName("Punch").StartAnimation(SpeechBubble);
    }
}
