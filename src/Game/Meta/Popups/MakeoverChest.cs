/*
 * Runs the chest from its entrance to the collection of its rewards as a small state machine.
 * InitializeHidden prepares it, ShowAndGetEntranceSeconds stores the callbacks and starts the
 * entrance, and JumpUntilTapped moves it to Idle once it has landed. From then on OnChestClicked
 * drives it: the first tap leads to OpenChest, the next to CollectAndFlyRewards, and each of these
 * invokes one of the stored callbacks.
 */
namespace RibbonRoom;

/// <summary>The chest of a finished makeover. The first tap opens it, and the second one collects its rewards.</summary>
public sealed class MakeoverChest : Component
{
    private const float SecondsFromJumpSoundToJump = 0.2f;

    /// <summary>
    /// Taps count in Idle and Open and are ignored in the other states. Hidden is the default
    /// value, by which OnDestroy recognizes a chest that was not shown.
    /// </summary>
    private enum State
    {
        Hidden,
        Jumping,
        Idle,
        Open,
        Finished,
    }

    public Figure ChestFigure = null!;
    public Button TapArea = null!;
    public Label TapText = null!;
    public RibbonView RibbonView = null!;
    public ConfettiView ConfettiView = null!;

    private State _state;
    private Action? _onChestOpened,
        _onRewardsCollected;

    public void InitializeHidden()
    {
        TapText.Text = Localizer.GetText("key_tap_to_open");
        TapArea.Interactable = false;
        Node.SetActive(false);
    }

    /// <param name="onRewardsCollected">Called on the second tap.</param>
    /// <param name="onChestOpened">Called when the chest opens.</param>
    /// <param name="popupNode">The popup over which the chest appears.</param>
    /// <returns>The seconds until the chest has landed.</returns>
    public float ShowAndGetEntranceSeconds(Action? onRewardsCollected, Action? onChestOpened, Node popupNode)
    {
        _onRewardsCollected = onRewardsCollected;
        _onChestOpened = onChestOpened;
        _state = State.Jumping;
        Node.SetParent(popupNode);
        Node.SetActive(true);
        SoundEffects.Play(SoundController.Sounds.ChestAppearance);
        RibbonView.Initialize(Localizer.GetText("key_yourreward"));
        RibbonView.PlayUnrollAnimation();
        ConfettiView.PlayConfetti();
        var entranceClip = ChestFigure.PlayClip("UP");
        entranceClip.ClipEventRaised += _ => SoundEffects.Play(SoundController.Sounds.ChestPlace);
        JumpUntilTapped(entranceClip.ClipDuration).FireAndForget();
        return entranceClip.ClipDuration;
    }

    public void OnChestClicked()
    {
        if (_state == State.Idle)
            OpenChest();
        else if (_state == State.Open)
            CollectAndFlyRewards();
    }

    protected override void OnCreate() => TapArea.Clicked += OnChestClicked;

    protected override void OnDestroy()
    {
        if (_state != State.Hidden)
            CurrentGame.SoundController?.StopJingle();
    }

    private async Task JumpUntilTapped(float entranceSeconds)
    {
        // The block is handed on to the tween's callback, so input returns when the tap text has
        // reached full size, half a second after landing.
        var inputBlock = InputBlocker.Block(this);
        await Async.Delay(entranceSeconds, DestroyToken);
        _state = State.Idle;
        TapArea.Interactable = true;
        ShowTapTextAndUnblockInput(inputBlock);
        while (_state == State.Idle)
        {
            // The jump sound leads the end of the clip by 0.2 s: a clip of 1.5 s waits 1.3 s,
            // plays the sound, then waits 0.2 s.
            await Async.Delay(ChestFigure.PlayClip("IDLE").ClipDuration - SecondsFromJumpSoundToJump, DestroyToken);
            // A tap during the wait may have opened the chest, and then the jump sound has to stay
            // silent.
            if (_state == State.Idle)
                SoundEffects.Play(SoundController.Sounds.ChestJump);
            await Async.Delay(SecondsFromJumpSoundToJump, DestroyToken);
        }
    }

    private void ShowTapTextAndUnblockInput(InputBlock inputBlock) =>
        TapText
            .Node.ScaleTo(1, 0.5f)
            .OnComplete(() =>
            {
                inputBlock.Dispose();
                AnimationPreset.GetByName(nameof(SharedAnimationPresetName.ScaleLoop)).StartAnimation(TapText.Node);
            });

    private void OpenChest()
    {
        // The new state ends the idle loop, which would otherwise play IDLE over the OPEN clip.
        _state = State.Open;
        SoundEffects.Play(SoundController.Sounds.ChestOpen);
        ChestFigure.PlayClip("OPEN");
        _onChestOpened?.Invoke();
        TapText.Text = Localizer.GetText("key_taptocontinue");
        ConfettiView.ShowGlow();
        VisualEffects.Play("ChestLight", ChestFigure.Node.WorldPosition, Node);
    }

    private void CollectAndFlyRewards()
    {
        // Set before the callback runs, so that another tap can't collect the rewards twice.
        _state = State.Finished;
        CurrentGame.SoundController?.StopJingle();
        CurrentGame.SoundController?.PlayMusic(SoundController.Sounds.Meta);
        TapText.Node.KillTweens();
        TapText.Node.SetActive(false);
        _onRewardsCollected?.Invoke();
    }
}
