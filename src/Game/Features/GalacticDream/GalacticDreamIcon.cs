namespace RibbonRoom;

/// <summary>The moon on the strip. It snores, and starts up whenever a star flies in.</summary>
public sealed class GalacticDreamIcon : PopupPaidIcon
{
    public Figure Moon = null!;

    public override Node GetParticleTarget() => Moon.Node;

    protected override void CurrencyHitIconAnimationFirstItemHit(int updateText, int impactLevel)
    {
        base.CurrencyHitIconAnimationFirstItemHit(updateText, impactLevel);
        Moon.Play("TAP", track: 1);
    }
}
