/*
 * Fades and scales a speech bubble in, holds it and lets Hide take it away, either when the time
 * is up or earlier on a click. Both phases animate the same node and Group, so Hide stops the
 * running sequence before it starts its own.
 */
namespace RibbonRoom;

/// <summary>The speech bubble beside the multiplier's button.</summary>
public sealed class EnergyMultiplierTooltip : Component
{
    /// <summary>
    /// The visible time starts after the fade-in, so an undisturbed bubble lasts 0.18 + 3 + 0.14 =
    /// 3.32 seconds.
    /// </summary>
    private const float FadeInSeconds = 0.18f,
        FadeOutSeconds = 0.14f,
        VisibleSeconds = 3,
        FadeInStartScale = 0.85f,
        FadeOutEndScale = 0.9f;

    public Label Text = null!;

    private Group FadingGroup => Node.GetOrAddComponent<Group>();

    public void ShowMultiplier(int multiplier)
    {
        Text.Text = EnergyMultiplierHandler.GetLocalizedString("key_tooltip", multiplier);
        Node.SetActive(true);
        Node.SetScale(FadeInStartScale);
        FadingGroup.Alpha = 0;
        Tween
            .CreateSequence(Node)
            .Append(FadingGroup.Fade(1, FadeInSeconds))
            .AppendInParallel(Node.ScaleTo(1, FadeInSeconds).SetEase(Ease.OutBack))
            .AppendInterval(VisibleSeconds)
            .OnComplete(Hide);
        EventRaiser.ReportScreenElementShown(
            AnalyticsEvents.ScreenElement.CreateFloatingTextElement($"Higher Boost Available x{multiplier}")
        );
    }

    public void Hide()
    {
        // The button calls this on every click, even with no bubble on show.
        if (!Node.Active)
            return;
        // Otherwise the fade-in could work against the fade-out, and its completion would call
        // Hide again.
        Node.KillTweens();
        Tween
            .CreateSequence(Node)
            .Append(FadingGroup.Fade(0, FadeOutSeconds))
            .AppendInParallel(Node.ScaleTo(FadeOutEndScale, FadeOutSeconds).SetEase(Ease.InQuad))
            .OnComplete(() => Node.SetActive(false));
    }
}
