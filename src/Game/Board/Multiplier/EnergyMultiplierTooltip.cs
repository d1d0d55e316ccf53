namespace RibbonRoom;

/// <summary>The speech bubble at the multiplier's button.</summary>
public sealed class EnergyMultiplierTooltip : Component
{
    private const float ShowDuration = 0.18f,
        HideDuration = 0.14f,
        LifeTime = 3,
        ShowScaleFrom = 0.85f,
        HideScaleTo = 0.9f;

    public Label Text = null!;

    private Group Group => Node.GetOrAdd<Group>();

    public void Initialize(int multiplier)
    {
        Text.Text = EnergyMultiplierHandler.GetLocalizedString("key_tooltip", multiplier);
        Node.SetActive(true);
        Node.SetScale(ShowScaleFrom);
        Group.Alpha = 0;
        Tween
            .Sequence(Node)
            .Append(Group.Fade(1, ShowDuration))
            .Join(Node.ScaleTo(1, ShowDuration).With(Ease.OutBack))
            .AppendInterval(LifeTime)
            .OnComplete(HideAnimation);
        EventBusRaiser.ReportElementShown(ReportEvent.ElementShownObjects.GetFloatingText($"Higher Boost Available x{multiplier}"));
    }

    public void HideAnimation()
    {
        if (!Node.Active)
            return;
        Node.KillTweens();
        Tween
            .Sequence(Node)
            .Append(Group.Fade(0, HideDuration))
            .Join(Node.ScaleTo(HideScaleTo, HideDuration).With(Ease.InQuad))
            .OnComplete(() => Node.SetActive(false));
    }
}
