/*
 * Both icons of the art studio play the same emblem clip, but for different reasons: the one on
 * the task strip reacts to points, the one on the home screen repeats it on a timer.
 */
namespace RibbonRoom;

/// <summary>The studio's icon on the task strip. Its brush moves whenever the player earns coins.</summary>
public sealed class ArtStudioIcon : CoinEarningEventIcon
{
    public Figure EmblemFigure = null!;

    public override Node GetFlightTarget() => EmblemFigure.Node;

    protected override void AnimateProgressToPoints(int points, int hitStrength)
    {
        // Only the emblem clip is skipped while the icon is hidden; the base call still updates
        // the progress.
        if (!IsHiddenBySpecialTask)
            EmblemFigure.PlayClip("Animation");
        base.AnimateProgressToPoints(points, hitStrength);
    }
}

public sealed class ArtStudioHomeIcon : RecurringEventHomeIcon
{
    private const float EmblemReplayIntervalSeconds = 7;

    public Figure EmblemFigure = null!;

    private float _secondsSinceEmblemReplay;

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        _secondsSinceEmblemReplay += Time.DeltaSeconds;
        if (_secondsSinceEmblemReplay < EmblemReplayIntervalSeconds)
            return;
        // Starts again from zero rather than subtracting the interval, so a long frame never
        // causes two replays in a row.
        _secondsSinceEmblemReplay = 0;
        EmblemFigure.PlayClip("Animation");
    }
}
