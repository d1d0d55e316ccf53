namespace RibbonRoom;

/// <summary>The moon on the strip. It snores, and starts up whenever a star flies in.</summary>
public sealed class GalacticDreamIcon : SelfUpdatingEventIcon
{
    public Figure MoonFigure = null!;

    public override Node GetFlightTarget() => MoonFigure.Node;

    protected override void AnimatePoints(int points, int hitStrength)
    {
        base.AnimatePoints(points, hitStrength);
        MoonFigure.PlayClip("TAP", track: 1);
    }
}
