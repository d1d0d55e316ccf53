/*
 * Plays a banner that confirms a change of multiplier. Initialize writes the text and picture,
 * starts the animation and then reports the banner to analytics. The animation moves and scales
 * the node, fades its Group and ends by deactivating the node. A call during a running banner
 * restarts it from the beginning.
 */
namespace RibbonRoom;

/// <summary>The banner over the board that confirms a change of multiplier.</summary>
public sealed class EnergyMultiplierFloatingText : Component
{
    public Picture Image = null!;
    public Label Text = null!;
    public float StartDelay,
        DownOffset,
        UpOffset,
        UpDuration,
        UpScale,
        DownDuration,
        FadeDelay,
        FadeDuration;

    private bool _leavesGrowing;

    public void Initialize(int multiplier, EnergyMultiplierAssetContainer assets)
    {
        // Called without values, GetLocalizedString leaves the placeholder in the text, so the
        // whole x[0] can be swapped for an enlarged label, such as x4.
        Text.Text = EnergyMultiplierHandler
            .GetLocalizedString(multiplier > 1 ? "key_floating_text_enable" : "key_floating_text_disable")
            .Replace("x[0]", $"<size=125%>x{multiplier}</size>");
        Image.Sprite = assets.GetEnergySprite(multiplier);
        StartAnimation();
        EventBusRaiser.ReportElementShown(
            ReportEvent.ElementShownObjects.GetFloatingText(
                multiplier > 1 ? $"Generator Booster x{multiplier} is on." : "Generator Booster is off."
            )
        );
    }

    private void StartAnimation()
    {
        var group = Node.GetOrAdd<Group>();
        // An earlier sequence must end before the reset below, or it would go on changing the same
        // values and hide the node when it completes.
        Node.KillTweens();
        Node.SetActive(true);
        (group.Alpha, Node.Scale, Node.AnchoredPosition) = (0, Vector2.UnitX, new(0, DownOffset));
        // Flips on each run, so banners grow to 1.35 and shrink to 0.75 in turn as they fade, and
        // the first one grows.
        _leavesGrowing = !_leavesGrowing;
        Tween
            .Sequence(Node)
            .AppendInterval(StartDelay)
            .Append(group.Fade(1, UpDuration))
            .Join(Node.MoveAnchoredY(UpOffset, UpDuration).With(Ease.OutCubic))
            .Join(Node.ScaleTo(new Vector2(1, UpScale), UpDuration))
            .Append(Node.MoveAnchoredY(0, DownDuration).With(Ease.OutBack))
            .Join(Node.ScaleTo(1, DownDuration))
            .AppendInterval(FadeDelay)
            .Append(group.Fade(0, FadeDuration))
            .Join(Node.ScaleTo(_leavesGrowing ? 1.35f : 0.75f, FadeDuration))
            .OnComplete(() => Node.SetActive(false));
    }
}
