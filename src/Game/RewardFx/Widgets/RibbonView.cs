namespace VevazAzovaz.RewardFx;

/// <summary>A title ribbon that unrolls, after which its text comes in.</summary>
public sealed class RibbonView : Component
{
    private const float INITIAL_DELAY = 0.8f;

    public Node Ribbon = null!;
    public Label TitleText = null!;
    public AnimationLoop UnrollLoop = null!;

    private Sequence? _unrolling,
        _titleLoopSequence;

    public void Initialize(string text, HeaderAnimationType color = HeaderAnimationType.Red)
    {
        Color = color;
        TitleText.Text = text;
        TitleText.Alpha = 0;
    }

    public HeaderAnimationType Color { get; private set; }

    public async Task PlayAnimation(float delay = INITIAL_DELAY)
    {
        Node.SetActive(true);
        Ribbon.Scale = new(0, 1);
        _unrolling = UnrollLoop.StartAnim(Ribbon);
        if (delay > 0)
            await Async.Delay(delay, Life);
        _titleLoopSequence?.Kill();
        _titleLoopSequence = AnimationLoop.Named(nameof(AnimationLoopLabel.RewardShowAreaRibbon)).StartAnim(TitleText.Node, TitleText);
    }

    public void PlayAnimationImmediate() => PlayAnimation(0).Forget();

    public void ForceComplete()
    {
        _unrolling?.Complete();
        _titleLoopSequence?.Complete();
    }

    public void Hide() => Node.SetActive(false);

    protected override void OnDisable()
    {
        _unrolling?.Kill();
        _titleLoopSequence?.Kill();
        TitleText.Node.SetScale(1);
    }
}
