using static RibbonRoom.PopupBackgroundAlphaType;

namespace RibbonRoom;

/// <summary>Where a dim's fade starts, and where it rests.</summary>
public readonly record struct PopupBackgroundAlphaValue(float Start, float End);

/// <summary>The stack of dims. Their alphas are chosen together, so that stacked popups do not black the game out.</summary>
public sealed class PopupBackgroundManager : Component
{
    private const string BackgroundView = "PopupBackground";

    public AnimationLoop FadeBackgroundAnimationLoop = null!;
    public ObjectPooler PopupBackgroundPool = null!;

    /// <summary>Stands in for the top dim while it fades away; it catches no taps.</summary>
    public Picture Afterglow = null!;

    /// <summary>How dark the screen still was when the top dim came.</summary>
    private float _leftover;

    /// <summary>Bottom first.</summary>
    public List<PopupBackgroundView> ActiveBackground { get; } = [];

    public PopupBackgroundView? Peek => ActiveBackground.LastOrDefault();

    public static PopupBackgroundAlphaValue[] GetAlphas(IReadOnlyList<PopupBackgroundAlphaType> types) =>
        types switch
        {
            [] => [],
            [Default_08] => [new(0.5f, 0.8f)],
            [Default_08, Default_08] => [new(0, 0.4f), new(0.4f, 0.85f)],
            [Default_08, Custom_09] => [new(0, 0.85f), new(0.4f, 0.85f)],
            _ => [.. Enumerable.Repeat(new PopupBackgroundAlphaValue(0, 0.5f), types.Count - 1), new(0.5f, 0.85f)],
        };

    public PopupBackgroundView AddBackground(BasePopup addedPopup, PopupLayerContainer layer)
    {
        var view = PopupBackgroundPool.Generate<PopupBackgroundView>(BackgroundView, layer.Node)!;
        view.DisableClick = addedPopup.DisableDismissWithBackgroundClick();
        view.ActiveType = addedPopup.GetPopupAlphaType();
        view.Node.MoveToBack();
        view.Node.Stretch();
        layer.ActiveBackground = view;
        ActiveBackground.Add(view);
        _leftover = Afterglow.Alpha;
        Tweens.Kill(Afterglow, complete: true);
        // What it shows when no fade follows.
        view.SetImageAlpha(CurrentAlphas()[^1].End);
        return view;
    }

    /// <param name="isCovered">The popup hid it, so that it has nothing to fade from.</param>
    public void RemoveBackground(PopupBackgroundView view, bool isCovered)
    {
        if (view == Peek && !isCovered)
        {
            // Behind the popup that leaves, and in front of the one that it lay on.
            SortingLayerManager.SetObjectSortingData(Afterglow.Node.Parent, SortingLayer.Popup, Sorting.Of(view.Node).Order - 1);
            Tweens.Kill(Afterglow);
            // Where two leave together, it stays as dark as it was under the upper one.
            Afterglow.Color = view.Image.Color.WithAlpha(MathF.Max(Afterglow.Alpha, view.Image.Alpha));
            Afterglow.Fade(0, PopupCloseAnimation.Seconds).With(Ease.InOutSine);
        }
        ActiveBackground.Remove(view);
        view.SetImageAlpha(0);
        view.Node.SetParent(Node, keepWorld: false);
        PopupBackgroundPool.Restore(view.Node);
        foreach (var (left, alpha) in ActiveBackground.Zip(CurrentAlphas()))
            left.Image.Fade(alpha.End, PopupCloseAnimation.Seconds);
    }

    /// <summary>Fades every dim to its place in the stack, and answers the top one's sequence.</summary>
    public Sequence Fade(float delay = 0)
    {
        Sequence? last = null;
        foreach (var (view, alpha) in ActiveBackground.Zip(CurrentAlphas()))
        {
            float start = view == Peek ? MathF.Max(alpha.Start, _leftover) : view.Image.Alpha;
            view.SetImageAlpha(delay > 0 && view == Peek ? _leftover : start);
            FadeBackgroundAnimationLoop.GetAnimationItem<DoFade>("start")!.alpha = start;
            FadeBackgroundAnimationLoop.GetAnimationItem<DoFade>("end")!.alpha = alpha.End;
            last = FadeBackgroundAnimationLoop.StartAnim(view.Node, view.Image).Delay(delay);
        }
        return last ?? Tween.Sequence();
    }

    /// <summary>Brings every dim to its place in the stack without a fade.</summary>
    public void Settle()
    {
        foreach (var (view, alpha) in ActiveBackground.Zip(CurrentAlphas()))
            view.SetImageAlpha(alpha.End);
    }

    protected override void OnCreate() => PopupBackgroundPool.Initialize([new(BackgroundView, BackgroundView, Max: 1)]);

    private PopupBackgroundAlphaValue[] CurrentAlphas() => GetAlphas(ActiveBackground.ConvertAll(view => view.ActiveType));
}
