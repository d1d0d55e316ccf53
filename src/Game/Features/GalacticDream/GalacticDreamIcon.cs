namespace RibbonRoom;

/// <summary>The moon on the strip. It snores, and starts up whenever a star flies in.</summary>
public sealed class GalacticDreamIcon : PopupPaidIcon
{
    public Figure Moon = null!;

    public override Node GetParticleTarget() => Moon.Node;

    protected override void CountUp(int points, int impact)
    {
        base.CountUp(points, impact);
        Moon.Play("TAP", track: 1);
    }
}
