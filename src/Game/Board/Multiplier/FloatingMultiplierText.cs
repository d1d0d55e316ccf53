/*
 * Fills the label and picture for a new multiplier, then plays one tween sequence on the node:
 * wait, fade in while moving to RiseOffsetY, settle at height 0, wait, fade out and deactivate.
 * The content is set before the animation starts, and a call during a running animation restarts
 * it from the beginning. Only the flag that alternates the scaling of the fade-out carries over
 * between calls.
 */
namespace RibbonRoom;

/// <summary>The text above the board that confirms a change of the multiplier.</summary>
public sealed class FloatingMultiplierText : Component
{
    private const float GrownScale = 1.35f,
        ShrunkScale = 0.75f;

    public Picture Image = null!;
    public Label Text = null!;
    public float StartDelaySeconds,
        StartOffsetY,
        RiseOffsetY,
        RiseSeconds,
        ScaleYAfterRise,
        FallSeconds,
        FadeDelaySeconds,
        FadeSeconds;

    private bool _didLastTextGrowWhileFading;

    public void ShowMultiplier(int multiplier, EnergyMultiplierSprites sprites)
    {
        // A multiplier of 4 replaces "x[0]" in the localized text with an enlarged "x4"; a text
        // without that placeholder stays as it is.
        Text.Text = EnergyMultiplierHandler
            .GetLocalizedString(multiplier > 1 ? "key_floating_text_enable" : "key_floating_text_disable")
            .Replace("x[0]", $"<size=125%>x{multiplier}</size>");
        Image.Sprite = sprites.GetEnergySprite(multiplier);
        StartAnimation();
        EventRaiser.ReportScreenElementShown(
            AnalyticsEvents.ScreenElement.CreateFloatingTextElement(
                multiplier > 1 ? $"Generator Booster x{multiplier} is on." : "Generator Booster is off."
            )
        );
    }

    private void StartAnimation()
    {
        var group = Node.GetOrAddComponent<Group>();
        // An old sequence left running would keep changing the node and hide it on completion, in
        // the middle of the new text.
        Node.KillTweens();
        Node.SetActive(true);
        group.Alpha = 0;
        // UnitX is the scale (1, 0), so the text starts flat at full width and unfolds vertically
        // during the rise.
        Node.Scale = Vector2.UnitX;
        Node.AnchoredPosition = new(0, StartOffsetY);
        // The first text grows to 1.35 as it fades, the second shrinks to 0.75, the third grows
        // again. The flag flips at the start, so an interrupted text counts too.
        var growsWhileFading = !_didLastTextGrowWhileFading;
        _didLastTextGrowWhileFading = growsWhileFading;
        Tween
            .CreateSequence(Node)
            .AppendInterval(StartDelaySeconds)
            .Append(group.Fade(1, RiseSeconds))
            .AppendInParallel(Node.MoveToAnchoredY(RiseOffsetY, RiseSeconds).SetEase(Ease.OutCubic))
            .AppendInParallel(Node.ScaleTo(new Vector2(1, ScaleYAfterRise), RiseSeconds))
            .Append(Node.MoveToAnchoredY(0, FallSeconds).SetEase(Ease.OutBack))
            .AppendInParallel(Node.ScaleTo(1, FallSeconds))
            .AppendInterval(FadeDelaySeconds)
            .Append(group.Fade(0, FadeSeconds))
            .AppendInParallel(Node.ScaleTo(growsWhileFading ? GrownScale : ShrunkScale, FadeSeconds))
            .OnComplete(() => Node.SetActive(false));
    }
}
