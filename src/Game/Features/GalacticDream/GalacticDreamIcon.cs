namespace RibbonRoom;

/// <summary>The event's icon on the task strip, which is animated whenever a star flies in.</summary>
public sealed class GalacticDreamIcon : SelfUpdatingEventIcon
{
    public Figure MoonFigure = null!;

    public override Node GetFlightTarget() => MoonFigure.Node;

    protected override void AnimateProgressToPoints(int points, int hitStrength)
    {
        base.AnimateProgressToPoints(points, hitStrength);
        MoonFigure.PlayClip("TAP", track: 1);
    }
}
