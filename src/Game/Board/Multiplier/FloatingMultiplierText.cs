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
        RiseScaleY,
        FallSeconds,
        FadeDelaySeconds,
        FadeSeconds;

    private bool _didPreviousTextGrow;

    public void ShowMultiplier(int multiplier, EnergyMultiplierSprites sprites)
    {
        Text.Text = EnergyMultiplierHandler
            .GetLocalizedString(multiplier > 1 ? "key_floating_text_enable" : "key_floating_text_disable")
            .Replace("x[0]", $"<size=125%>x{multiplier}</size>");
        Image.Sprite = sprites.GetEnergySprite(multiplier);
        StartAnimation();
        EventBusRaiser.ReportElementShown(
            AnalyticsEvents.ScreenElement.CreateFloatingTextElement(
                multiplier > 1 ? $"Generator Booster x{multiplier} is on." : "Generator Booster is off."
            )
        );
    }

    private void StartAnimation()
    {
        var group = Node.GetOrAddComponent<Group>();
        Node.KillTweens();
        Node.SetActive(true);
        group.Alpha = 0;
        Node.Scale = Vector2.UnitX;
        Node.AnchoredPosition = new(0, StartOffsetY);
        var growsWhileFading = !_didPreviousTextGrow;
        _didPreviousTextGrow = growsWhileFading;
        Tween
            .CreateSequence(Node)
            .AppendInterval(StartDelaySeconds)
            .Append(group.Fade(1, RiseSeconds))
            .Join(Node.MoveAnchoredY(RiseOffsetY, RiseSeconds).SetEase(Ease.OutCubic))
            .Join(Node.ScaleTo(new Vector2(1, RiseScaleY), RiseSeconds))
            .Append(Node.MoveAnchoredY(0, FallSeconds).SetEase(Ease.OutBack))
            .Join(Node.ScaleTo(1, FallSeconds))
            .AppendInterval(FadeDelaySeconds)
            .Append(group.Fade(0, FadeSeconds))
            .Join(Node.ScaleTo(growsWhileFading ? GrownScale : ShrunkScale, FadeSeconds))
            .OnComplete(() => Node.SetActive(false));
    }
}
