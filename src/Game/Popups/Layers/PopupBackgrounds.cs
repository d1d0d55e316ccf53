using static RibbonRoom.PopupBackgroundDarkness;

namespace RibbonRoom;

/// <summary>The alpha of a background at the start and at the end of its fade.</summary>
public readonly record struct BackgroundAlphaRange(float StartAlpha, float EndAlpha);

/// <summary>The dim backgrounds of all open popups. Their alphas depend on each other, so that the screen does not become black.</summary>
public sealed class PopupBackgrounds : Component
{
    private const string BackgroundViewName = "PopupBackground";

    public AnimationPreset FadeAnimation = null!;
    public ViewPool BackgroundPool = null!;

    /// <summary>A copy of the top background. It fades out after the top popup has closed, and receives no clicks.</summary>
    public Picture FadingOutBackground = null!;

    /// <summary>
    /// The alpha that <see cref="FadingOutBackground"/> had when the top background was added. The new background starts at least this
    /// dark.
    /// </summary>
    private float _alphaOfFadingOutBackground;

    /// <summary>The backgrounds from the lowest to the highest.</summary>
    public List<PopupBackgroundView> ActiveBackgrounds { get; } = [];

    public PopupBackgroundView? TopBackground => ActiveBackgrounds.LastOrDefault();

    public static BackgroundAlphaRange[] CalculateBackgroundAlphas(IReadOnlyList<PopupBackgroundDarkness> backgroundDarknesses) =>
        backgroundDarknesses switch
        {
            [] => [],
            [Default_08] => [new(0.5f, 0.8f)],
            [Default_08, Default_08] => [new(0, 0.4f), new(0.4f, 0.85f)],
            [Default_08, Custom_09] => [new(0, 0.85f), new(0.4f, 0.85f)],
            _ => [.. Enumerable.Repeat(new BackgroundAlphaRange(0, 0.5f), backgroundDarknesses.Count - 1), new(0.5f, 0.85f)],
        };

    public PopupBackgroundView AddBackground(BasePopup popup, PopupLayer layer)
    {
        var view = BackgroundPool.TakeViewCopy<PopupBackgroundView>(BackgroundViewName, layer.Node)!;
        view.IgnoresClicks = popup.IgnoresBackgroundClicks();
        view.Darkness = popup.GetBackgroundDarkness();
        view.Node.MoveToBack();
        view.Node.Stretch();
        layer.ActiveBackground = view;
        _alphaOfFadingOutBackground = EndFadeOutAndGetItsLastAlpha();
        ActiveBackgrounds.Add(view);
        // The background gets its final alpha at once, unless an opening animation fades it in later.
        var alphaOfTopBackground = GetTargetAlphas()[^1].EndAlpha;
        view.SetAlpha(alphaOfTopBackground);
        return view;
    }

    private float EndFadeOutAndGetItsLastAlpha()
    {
        // The alpha must be read first, because the next line ends the fade.
        var lastAlpha = FadingOutBackground.Alpha;
        ActiveTweens.KillByTarget(FadingOutBackground, complete: true);
        return lastAlpha;
    }

    /// <param name="isBehindFullScreenPopup">
    /// True if the popup covered the whole screen. Its background was not visible then, and needs no fade.
    /// </param>
    public void RemoveBackground(PopupBackgroundView view, bool isBehindFullScreenPopup)
    {
        if (view == TopBackground && !isBehindFullScreenPopup)
            Log.RunAndLogErrors(() => FadeOutCopyOfBackground(view));
        ActiveBackgrounds.Remove(view);
        view.SetAlpha(0);
        view.Node.SetParent(Node, keepWorldTransform: false);
        BackgroundPool.ReturnViewCopy(view.Node);
        foreach (var (background, alpha) in ActiveBackgrounds.Zip(GetTargetAlphas()))
            background.DimPicture.Fade(alpha.EndAlpha, PopupCloseAnimation.DurationSeconds);
    }

    private void FadeOutCopyOfBackground(PopupBackgroundView view)
    {
        // Draws the fading background behind the closing popup and in front of the popup below it.
        SortingLayerManager.SetLayerAndOrder(
            FadingOutBackground.Node.Parent,
            SortingLayer.Popup,
            Sorting.GetLayerAndOrder(view.Node).Order - 1
        );
        ActiveTweens.KillByTarget(FadingOutBackground);
        // If two popups close at the same time, the fade starts with the darker of their backgrounds.
        FadingOutBackground.Color = view.DimPicture.Color.WithAlpha(MathF.Max(FadingOutBackground.Alpha, view.DimPicture.Alpha));
        FadingOutBackground.Fade(0, PopupCloseAnimation.DurationSeconds).SetEase(Ease.InOutSine);
    }

    /// <summary>Fades all backgrounds to their alphas and returns the animation of the top one.</summary>
    public TweenSequence FadeToTargetAlphas(float delaySeconds = 0)
    {
        TweenSequence? topFade = null;
        foreach (var (view, alphaRange) in ActiveBackgrounds.Zip(GetTargetAlphas()))
        {
            if (view == TopBackground)
            {
                topFade = FadeInTopBackground(view, alphaRange, delaySeconds);
                continue;
            }
            float currentAlpha = view.DimPicture.Alpha;
            StartFade(view, alphaDuringDelay: currentAlpha, startAlpha: currentAlpha, alphaRange.EndAlpha, delaySeconds);
        }
        return topFade ?? Tween.CreateSequence();
    }

    /// <summary>Fades in the top background. During the delay, it stays as dark as the previous background that was fading out.</summary>
    private TweenSequence FadeInTopBackground(PopupBackgroundView view, BackgroundAlphaRange alphaRange, float delaySeconds)
    {
        float startAlpha = MathF.Max(alphaRange.StartAlpha, _alphaOfFadingOutBackground);
        float alphaDuringDelay = delaySeconds > 0 ? _alphaOfFadingOutBackground : startAlpha;
        return StartFade(view, alphaDuringDelay, startAlpha, alphaRange.EndAlpha, delaySeconds);
    }

    private TweenSequence StartFade(PopupBackgroundView view, float alphaDuringDelay, float startAlpha, float endAlpha, float delaySeconds)
    {
        view.SetAlpha(alphaDuringDelay);
        return FadeAnimation
            .CopyWithStep<DoFade>("start", step => step with { Alpha = startAlpha })
            .CopyWithStep<DoFade>("end", step => step with { Alpha = endAlpha })
            .StartAnimation(view.Node, view.DimPicture)
            .SetDelay(delaySeconds);
    }

    public void ApplyTargetAlphasWithoutFade()
    {
        foreach (var (view, alpha) in ActiveBackgrounds.Zip(GetTargetAlphas()))
            view.SetAlpha(alpha.EndAlpha);
    }

    protected override void OnCreate() => BackgroundPool.Initialize([new(BackgroundViewName, BackgroundViewName, InitialCopyCount: 1)]);

    private BackgroundAlphaRange[] GetTargetAlphas() => CalculateBackgroundAlphas(ActiveBackgrounds.ConvertAll(view => view.Darkness));
}
