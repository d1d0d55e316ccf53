namespace RibbonRoom;

/// <summary>The dream itself. It opens where the heroine last floated, she flies on, and the presents that she passes are the player's.</summary>
public sealed partial class GalacticDreamMainPopup : TravelPopup
{
    /// <summary>The window onto the sky: a bubble over her bed at first, and then all of the screen.</summary>
    public Node DreamBubble = null!;
    public Clip BubbleMask = null!;
    public Node BubbleRim = null!;
    public Node SpaceLayer = null!;

    /// <summary>Lies far behind the stations and moves less than they do.</summary>
    public Node Backdrop = null!;
    public ScrollView SkyScrollView = null!;
    public GalacticDreamSky Sky = null!;

    public Node SpeechBubble = null!;
    public Label InformationText = null!;

    private bool _isIntroduction;

    private GalacticDreamHandler GalacticDreamHandler => (GalacticDreamHandler)Handler;

    /// <summary>She is sent to sleep by the player's own hand. The rest is told when the stations are in view.</summary>
    protected override Node? FindTutorialTarget(TutorialStepId step)
    {
        if (State != EventState.Active)
            return null;
        return step switch
        {
            TutorialStepId.FeaturePurpose => SpeechBubble,
            TutorialStepId.FeaturePopupPart => PlayButton.Node,
            _ when _isIntroduction => null,
            TutorialStepId.FeaturePlayButton => PlayButton.Node,
            _ => base.FindTutorialTarget(step),
        };
    }

    /// <summary>A lesson that is broken off by a crash begins anew, and with it the night. Whoever leaves has seen her fall asleep.</summary>
    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        if (IsTutorial && !_isIntroduction)
            GalacticDreamHandler.MarkIntroductionSeen();
    }

    protected override void ShowContentForState()
    {
        // The first visit gives way as soon as there is something to fly with.
        _isIntroduction = State == EventState.Active && GalacticDreamHandler.ShouldPlayIntroduction;
        var isTimeOver = Handler.EventState == EventState.Finished && !Handler.CanClaimAllRemainingSteps();
        var flight =
            State == EventState.Active && !IsTutorial
                ? GalacticDreamHandler.FlyAndGrantRewards()
                : GalacticDreamHandler.CreateEmptyJourney();
        SkyScrollView.Scrolled += place => MoveBackdrop(place.Y);
        Sky.Show(GalacticDreamHandler, flight.From);
        SkyScrollView.JumpToItem(Sky.SleepingHeroine.Node);
        MoveBackdrop(SkyScrollView.VerticalPosition);
        InformationText.Text = Handler.GetText(
            _isIntroduction ? "key_good_night"
            : isTimeOver ? "key_finish_timeout"
            : "key_main_popup_sentence"
        );
        if (State == EventState.Finished)
        {
            TurnIntoEndPopup();
            return;
        }
        UpdatePlayButtonText();
        if (_isIntroduction)
            ShowBedroom();
        // In the tutorial, the player starts the introduction with the play button.
        if (_isIntroduction && !IsTutorial)
            PlayIntroduction().FireAndForget();
        else if (flight.ChangesPosition)
            ShowJourney(flight, new() { RibbonColor = RibbonColor.Red, TitleKey = "key_galactic_dream_presents" }).FireAndForget();
    }

    protected override void OnPlayClickedWhileActive()
    {
        Lessons.NotifyStepDone(TutorialStepId.FeaturePopupPart);
        if (_isIntroduction)
            PlayIntroduction().FireAndForget();
        else
            base.OnPlayClickedWhileActive();
    }

    /// <summary>The lesson's button belongs to her, whoever else has something to say.</summary>
    protected override bool WillAnotherEventPopupOpen() => !_isIntroduction && base.WillAnotherEventPopupOpen();

    private void UpdatePlayButtonText() =>
        PlayText.Text = Localizer.GetText(
            _isIntroduction ? "key_continue"
            : WillAnotherEventPopupOpen() ? "key_ok"
            : "key_play"
        );

    private void MoveBackdrop(float height) => Backdrop.AnchoredPosition = new(0, -height * (Backdrop.Size.Y - SpaceLayer.Size.Y));
}
