namespace RibbonRoom;

/// <summary>The van on the strip.</summary>
public sealed class RushIcon : PopupPaidIcon, IPerformCameraChangeAnimation
{
    public Figure Van = null!;

    public override Node GetParticleTarget() => Van.Node;

    public void PerformCameraChangeAnimation(bool appear)
    {
        if (!appear)
            return;
        Van.Play("JUMP");
        Van.Queue("GO", loop: true);
    }

    protected override void CountUp(int points, int impact)
    {
        base.CountUp(points, impact);
        Van.Play("TAP", track: 1);
    }
}
