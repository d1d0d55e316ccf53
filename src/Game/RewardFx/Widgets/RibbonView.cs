/*
 * Prepares a colored title ribbon, then runs two sequences side by side, one for the ribbon and
 * one for the title. Initialize comes before PlayUnrollAnimation, because it sets the sprite, the
 * text and the title's zero alpha. Both sequences stay in fields so that CompleteAnimation can
 * finish them early and OnDisable can stop them.
 */
namespace RibbonRoom;

/// <summary>A title ribbon that unrolls and then shows its text.</summary>
public sealed class RibbonView : Component
{
    public Node Ribbon = null!;
    public Label TitleText = null!;
    public AnimationPreset UnrollAnimation = null!;

    private TweenSequence? _unrollSequence,
        _titleSequence;

    public void Initialize(string text, RibbonColor color = RibbonColor.Pink)
    {
        var (sprite, rim) = GetSpriteAndOutlineColor(color);
        Ribbon.GetComponent<Picture>()!.Sprite = Sprite.Get(sprite);
        TitleText.Outline = Color.Parse(rim);
        TitleText.Text = text;
        // Keeps the title invisible until the sequence started in PlayUnrollAnimation shows it.
        TitleText.Alpha = 0;
    }

    public void PlayUnrollAnimation()
    {
        Node.SetActive(true);
        // Zero width at full height is the rolled-up state.
        Ribbon.Scale = new(0, 1);
        _unrollSequence = UnrollAnimation.StartAnimation(Ribbon);
        _titleSequence?.Kill();
        _titleSequence = AnimationPreset
            .GetByName(nameof(SharedAnimationPresetName.RewardShowAreaRibbon))
            .StartAnimation(TitleText.Node, TitleText);
    }

    public void CompleteAnimation()
    {
        _unrollSequence?.Complete();
        _titleSequence?.Complete();
    }

    /// <summary>Returns the ribbon's sprite and the outline color of its text.</summary>
    private static (string Sprite, string Rim) GetSpriteAndOutlineColor(RibbonColor color) =>
        color switch
        {
            RibbonColor.Blue => ("ribbon-blue", "#154777"),
            RibbonColor.Red => ("ribbon-red", "#711112"),
            RibbonColor.Green => ("ribbon-green", "#1C4C1F"),
            RibbonColor.Purple => ("ribbon-purple", "#471C7B"),
            RibbonColor.Turquoise => ("ribbon-turquoise", "#144F4C"),
            RibbonColor.Red2 => ("ribbon-crimson", "#3C0E1D"),
            _ => ("ribbon", "#7A1240"),
        };

    /// <summary>
    /// A killed sequence can leave the title partly scaled, so its scale is put back to 1 for the
    /// next showing.
    /// </summary>
    protected override void OnDisable()
    {
        _unrollSequence?.Kill();
        _titleSequence?.Kill();
        TitleText.Node.SetScale(1);
    }
}

public enum RibbonColor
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
