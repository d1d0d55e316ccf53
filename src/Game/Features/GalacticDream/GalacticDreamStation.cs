namespace RibbonRoom;

/// <summary>A station of the dream: a button to press in passing, and a capsule with a present.</summary>
public sealed class GalacticDreamStation : Component
{
    private const string Press = "animation";

    public Figure Button = null!;
    public Label StepText = null!;
    public Label NameText = null!;
    public Node Capsule = null!;

    /// <summary>The capsule lit from within, over the dark one.</summary>
    public Picture UnlockedLight = null!;
    public Layout Rewards = null!;
    public Node Tick = null!;

    /// <summary>The counter, which only the next station shows.</summary>
    public Node ProgressArea = null!;
    public ProgressBar ProgressBar = null!;
    public Picture CurrencyImage = null!;

    public float ButtonAnimationDelay = 0.12f;

    private int _needed;
    private bool _isDone;

    /// <summary>How far it has come.</summary>
    public enum StepState
    {
        Default,
        Current,
        Done,
    }

    public void Show(RecurringRewardData step, int number, string name, Sprite? currency, StepState state)
    {
        (_needed, _isDone) = (step.NeededPoint, state == StepState.Done);
        (StepText.Text, NameText.Text, CurrencyImage.Sprite) = ($"{number}", name, currency);
        step.Read().ShowIn(Rewards.Node);
        ProgressBar.Initialize(_needed, 0);
        ProgressBar.SetText(0, _needed);
        ProgressArea.SetActive(state == StepState.Current);
        UnlockedLight.Node.SetActive(_isDone);
        Rewards.Node.SetActive(!_isDone);
        Tick.SetActive(_isDone);
        if (!_isDone)
            return;
        var pressed = Button.Play(Press);
        (pressed.Speed, pressed.Time) = (0, pressed.Duration);
    }

    /// <summary>The heroine is on her way here.</summary>
    public void SetShare(float share)
    {
        if (_isDone)
            return;
        if (!ProgressArea.Active)
            Appear(ProgressArea);
        ProgressBar.Initialize(_needed, (int)MathF.Round(share * _needed));
        ProgressBar.SetText((int)MathF.Round(share * _needed), _needed);
    }

    /// <summary>She presses the button: the capsule lights up, and its present is hers.</summary>
    public async Task Complete()
    {
        _isDone = true;
        Button.Play(Press);
        SoundRaiser.Raise(SoundController.Sounds.BoardItemBubblePop);
        await Async.Delay(ButtonAnimationDelay, Life);
        Effects.Play("DreamBurst", Capsule.WorldPosition, Node);
        _ = AnimationLoop.Named("Punch").StartAnim(Capsule);
        ProgressArea.SetActive(false);
        UnlockedLight.Node.SetActive(true);
        UnlockedLight.Alpha = 0;
        await Tween.Value(0, 1, 0.25f, alpha => UnlockedLight.Alpha = alpha, Node).Wait(Life);
        await Rewards.Node.ScaleTo(0, 0.22f).With(Ease.InBack).Wait(Life);
        Rewards.Node.SetActive(false);
        Appear(Tick);
    }

    private static void Appear(Node part)
    {
        part.SetActive(true);
        part.SetScale(0);
        _ = part.ScaleTo(1, 0.3f).With(Ease.OutBack);
    }
}
