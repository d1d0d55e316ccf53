namespace RibbonRoom;

/// <summary>The dream itself. It opens where the heroine last floated, she flies on, and the presents that she passes are the player's.</summary>
public sealed partial class GalacticDreamMainPopup : TravelPopup
{
    /// <summary>The window onto the sky: a bubble over her bed at first, and then all of the screen.</summary>
    public Node Bubble = null!;
    public Clip BubbleMask = null!;
    public Node BubbleRim = null!;
    public Node Space = null!;

    /// <summary>Lies far behind the stations and moves less than they do.</summary>
    public Node Backdrop = null!;
    public ScrollView Scroll = null!;
    public GalacticDreamSky Sky = null!;

    public Node Speech = null!;
    public Label InformationText = null!;

    private bool _isAsleep;

    private GalacticDreamHandler Dream => (GalacticDreamHandler)Handler;

    /// <summary>She is sent to sleep by the player's own hand. The rest is told when the stations are in view.</summary>
    protected override Node? TargetOf(TutorialIndex step) =>
        State != EventState.Active
            ? null
            : step switch
            {
                TutorialIndex.FeaturePurpose => Speech,
                TutorialIndex.FeaturePopupPart => PlayButton.Node,
                _ when _isAsleep => null,
                TutorialIndex.FeaturePlayButton => PlayButton.Node,
                _ => base.TargetOf(step),
            };

    /// <summary>A lesson that is broken off by a crash begins anew, and with it the night. Whoever leaves has seen her fall asleep.</summary>
    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        if (IsTutorial && !_isAsleep)
            Dream.FirstSessionCycleComplete();
    }

    protected override void ShowForm()
    {
        // The first visit gives way as soon as there is something to fly with.
        _isAsleep = State == EventState.Active && Dream.FirstSessionCycle;
        var isTimeOver = Handler.EventState == EventState.Finished && !Handler.IsGoingToMaxOut();
        var flight = State == EventState.Active && !IsTutorial ? Dream.Fly() : Dream.Stay();
        Scroll.Changed += place => MoveBackdrop(place.Y);
        Sky.Show(Dream, flight.From);
        Scroll.FocusOnItem(Sky.Sleeper.Node);
        MoveBackdrop(Scroll.VerticalPosition);
        InformationText.Text = Handler.Text(
            _isAsleep ? "key_good_night"
            : isTimeOver ? "key_finish_timeout"
            : "key_main_popup_sentence"
        );
        if (State == EventState.Finished)
        {
            SayFarewell();
            return;
        }
        SetPlayText();
        if (_isAsleep)
            ShowBedroom();
        if (_isAsleep && !IsTutorial)
            FirstSessionAnimation().Forget();
        else if (flight.IsMoving)
            Travel(flight, new() { Ribbon = HeaderAnimationType.Red, Title = "key_galactic_dream_presents" }).Forget();
    }

    protected override void DefaultOnPlayButton()
    {
        Lessons.Finish(TutorialIndex.FeaturePopupPart);
        if (_isAsleep)
            FirstSessionAnimation().Forget();
        else
            base.DefaultOnPlayButton();
    }

    /// <summary>The lesson's button belongs to her, whoever else has something to say.</summary>
    protected override bool IsRecurringEventAutoPopupWaiting() => !_isAsleep && base.IsRecurringEventAutoPopupWaiting();

    private void SetPlayText() =>
        PlayText.Text = Localizer.Text(
            _isAsleep ? "key_continue"
            : IsRecurringEventAutoPopupWaiting() ? "key_ok"
            : "key_play"
        );

    private void MoveBackdrop(float height) => Backdrop.AnchoredPosition = new(0, -height * (Backdrop.Size.Y - Space.Size.Y));
}
