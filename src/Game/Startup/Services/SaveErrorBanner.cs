/*
 * Slides the banner in when KeyValueStore.HasFlushFailed becomes true and out when it becomes
 * false. Update polls that flag but acts only when it differs from _isShown, so each change starts
 * one slide. OnCreate must read the resting height first, because later slides move the banner.
 */
namespace RibbonRoom;

/// <summary>A banner above every screen, shown as long as the game can't be saved.</summary>
public sealed class SaveErrorBanner : Component
{
    private const float SlideSeconds = 0.3f;

    public Node Banner = null!;
    public float HiddenY;

    private float _shownY;
    private bool _isShown;

    protected override void OnCreate()
    {
        _shownY = Banner.AnchoredPosition.Y;
        Banner.SetActive(false);
    }

    protected override void Update()
    {
        var mustBeShown = KeyValueStore.HasFlushFailed;
        if (_isShown == mustBeShown)
            return;
        _isShown = mustBeShown;
        // Without this, a slide-out still in progress could deactivate the banner after it has
        // been shown again.
        Banner.KillTweens();
        if (_isShown)
        {
            Banner.SetActive(true);
            Banner.AnchoredPosition = Banner.AnchoredPosition.WithY(HiddenY);
            Banner.MoveToAnchoredY(_shownY, SlideSeconds).SetEase(Ease.OutBack);
        }
        else
            Banner.MoveToAnchoredY(HiddenY, SlideSeconds).SetEase(Ease.InQuad).OnComplete(() => Banner.SetActive(false));
    }
}
