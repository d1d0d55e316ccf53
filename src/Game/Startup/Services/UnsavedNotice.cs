/*
 * Shows the strip while Store.IsFailing is true. Update compares that flag with _isShown and
 * starts a slide only when they differ. The slides run between HiddenY and the height that
 * OnCreate reads from the layout.
 */
namespace RibbonRoom;

/// <summary>A strip above every screen, for as long as the game cannot be saved.</summary>
public sealed class UnsavedNotice : Component
{
    private const float SlideSeconds = 0.3f;

    public Node Strip = null!;
    public float HiddenY;

    private float _shownY;
    private bool _isShown;

    protected override void OnCreate()
    {
        _shownY = Strip.AnchoredPosition.Y;
        Strip.SetActive(false);
    }

    protected override void Update()
    {
        if (_isShown == Store.IsFailing)
            return;
        // The two flags differ here, so flipping this one makes them equal again.
        _isShown = !_isShown;
        Strip.KillTweens();
        if (_isShown)
        {
            Strip.SetActive(true);
            Strip.AnchoredPosition = Strip.AnchoredPosition.WithY(HiddenY);
            // Deactivation waits for the end of the slide-out, but activation comes before the
            // slide-in, so that the movement is visible both ways.
            Strip.MoveAnchoredY(_shownY, SlideSeconds).With(Ease.OutBack);
        }
        else
            Strip.MoveAnchoredY(HiddenY, SlideSeconds).With(Ease.InQuad).OnComplete(() => Strip.SetActive(false));
    }
}
