namespace RibbonRoom;

/// <summary>A title ribbon that unrolls, after which its text comes in.</summary>
public sealed class RibbonView : Component
{
    public Node Ribbon = null!;
    public Label TitleText = null!;
    public AnimationLoop UnrollLoop = null!;

    private Sequence? _unrolling,
        _titleLoopSequence;

    public void Initialize(string text, HeaderAnimationType color = HeaderAnimationType.Pink)
    {
        var (sprite, rim) = LookOf(color);
        Ribbon.Get<Picture>()!.Sprite = Sprite.Get(sprite);
        TitleText.Outline = Color.Parse(rim);
        TitleText.Text = text;
        TitleText.Alpha = 0;
    }

    public void PlayAnimationImmediate()
    {
        Node.SetActive(true);
        Ribbon.Scale = new(0, 1);
        _unrolling = UnrollLoop.StartAnim(Ribbon);
        _titleLoopSequence?.Kill();
        _titleLoopSequence = AnimationLoop.Named(nameof(AnimationLoopLabel.RewardShowAreaRibbon)).StartAnim(TitleText.Node, TitleText);
    }

    public void ForceComplete()
    {
        _unrolling?.Complete();
        _titleLoopSequence?.Complete();
    }

    /// <summary>The art, and the rim of the letters that goes with it.</summary>
    private static (string Sprite, string Rim) LookOf(HeaderAnimationType color) =>
        color switch
        {
            HeaderAnimationType.Blue => ("ribbon-blue", "#154777"),
            HeaderAnimationType.Red => ("ribbon-red", "#711112"),
            HeaderAnimationType.Green => ("ribbon-green", "#1C4C1F"),
            HeaderAnimationType.Purple => ("ribbon-purple", "#471C7B"),
            HeaderAnimationType.Turquoise => ("ribbon-turquoise", "#144F4C"),
            HeaderAnimationType.Red2 => ("ribbon-crimson", "#3C0E1D"),
            _ => ("ribbon", "#7A1240"),
        };

    protected override void OnDisable()
    {
        _unrolling?.Kill();
        _titleLoopSequence?.Kill();
        TitleText.Node.SetScale(1);
    }
}

/// <summary>The colour of a title ribbon.</summary>
public enum HeaderAnimationType
{
    None,
    Blue,
    Red,
    Green,
    Pink,
    Purple,
    Turquoise,
    Red2,
}
