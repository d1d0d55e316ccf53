/*
 * Runs the makeover chest through a fixed row of states: hidden, jumping in, idle, open, finished.
 * Initialize shows it and starts WaitForTap, which makes it idle after landing and repeats the hop
 * until the state changes. Taps arrive at ClickActionChest, where the state decides whether they
 * open the chest, finish it or do nothing.
 */
namespace RibbonRoom;

/// <summary>The chest of a finished makeover. It jumps in and hops about; one tap opens it, the next sends its rewards flying.</summary>
public sealed class AutoOpeningChest : Component
{
    private const float JumpSoundLead = 0.2f;

    private enum State
    {
        Hidden,
        Jumping,
        Idle,
        Open,
        Finished,
    }

    public Figure EpisodeChest = null!;
    public Button ChestBackground = null!;
    public Label TapText = null!;
    public RibbonView RibbonView = null!;
    public ConfettiView ConfettiView = null!;

    private State _state;
    private Action? _entityAction,
        _finishAction;

    /// <summary>
    /// The button stays dead until WaitForTap enables it after the landing, and the prompt is set
    /// here because opening the chest replaces its text.
    /// </summary>
    public void SetupAndDisable()
    {
        TapText.Text = Localizer.Text("key_tap_to_open");
        ChestBackground.Interactable = false;
        Node.SetActive(false);
    }

    /// <param name="finishAction">Runs on the second tap.</param>
    /// <param name="entityAction">Runs when the chest opens.</param>
    /// <param name="metaTaskPopup">The popup the chest appears over.</param>
    /// <returns>The seconds until the chest has landed.</returns>
    public float Initialize(Action? finishAction, Action? entityAction, Node metaTaskPopup)
    {
        (_finishAction, _entityAction, _state) = (finishAction, entityAction, State.Jumping);
        Node.SetParent(metaTaskPopup);
        Node.SetActive(true);
        SoundRaiser.Raise(SoundController.Sounds.ChestAppearance);
        RibbonView.Initialize(Localizer.Text("key_yourreward"));
        RibbonView.PlayAnimationImmediate();
        ConfettiView.PlayConfetti();
        var entry = EpisodeChest.Play("UP");
        entry.Signalled += _ => SoundRaiser.Raise(SoundController.Sounds.ChestPlace);
        WaitForTap(entry.Duration).Forget();
        return entry.Duration;
    }

    /// <summary>
    /// Taps while the chest jumps in, or after it has finished, match no branch, so each callback
    /// runs once per showing.
    /// </summary>
    public void ClickActionChest()
    {
        if (_state == State.Idle)
            OpenChest();
        else if (_state == State.Open)
            Finish();
    }

    protected override void OnCreate() => ChestBackground.Clicked += ClickActionChest;

    protected override void OnDestroy()
    {
        // A chest that was never shown leaves the sound alone.
        if (_state != State.Hidden)
            CurrentGame.Sound?.StopJingle();
    }

    private async Task WaitForTap(float entry)
    {
        // The hold outlasts the landing by the half second in which the prompt grows, and is
        // released only when that tween completes.
        var hold = ScreenInput.Hold(this);
        await Async.Delay(entry, Life);
        _state = State.Idle;
        ChestBackground.Interactable = true;
        _ = TapText
            .Node.ScaleTo(1, 0.5f)
            .OnComplete(() =>
            {
                hold.Dispose();
                AnimationLoop.Named(nameof(AnimationLoopLabel.ScaleLoop)).StartAnim(TapText.Node);
            });

        while (_state == State.Idle)
        {
            // The hop sound comes 0.2 seconds before the clip ends: for a clip of 1.2 seconds, the
            // wait is 1.0, then the sound, then 0.2.
            await Async.Delay(EpisodeChest.Play("IDLE").Duration - JumpSoundLead, Life);
            // A tap may have opened the chest during the wait. The sound is then skipped, and the
            // loop ends without playing IDLE over OPEN.
            if (_state == State.Idle)
                SoundRaiser.Raise(SoundController.Sounds.ChestJump);
            await Async.Delay(JumpSoundLead, Life);
        }
    }

    private void OpenChest()
    {
        _state = State.Open;
        SoundRaiser.Raise(SoundController.Sounds.ChestOpen);
        EpisodeChest.Play("OPEN");
        _entityAction?.Invoke();
        TapText.Text = Localizer.Text("key_taptocontinue");
        ConfettiView.PlayGlow();
        Effects.Play("ChestLight", EpisodeChest.Node.WorldPosition, Node);
    }

    private void Finish()
    {
        // Set first, so that a further tap cannot send the rewards again.
        _state = State.Finished;
        CurrentGame.Sound?.StopJingle();
        CurrentGame.Sound?.PlayMusic(SoundController.Sounds.Meta);
        // Ends the endless pulse on the prompt before it is hidden.
        TapText.Node.KillTweens();
        TapText.Node.SetActive(false);
        // The caller's action runs before the flights start.
        _finishAction?.Invoke();
        MasterController.Instance.Flights.SendMetaRewardsAway();
        MasterController.Instance?.Flights.FlyMakeoverPrizes();
    }
}
