namespace RibbonRoom;

/// <summary>The event's icon on the task strip, a van.</summary>
public sealed class RushIcon : SelfUpdatingEventIcon, ICameraChangeAnimated
{
    public Figure Van = null!;

    public override Node GetFlightTarget() => Van.Node;

    public void PlayCameraChangeAnimation(bool isAppearing)
    {
        if (!isAppearing)
            return;
        Van.PlayClip("JUMP");
        Van.QueueClip("GO", loop: true);
    }

    protected override void AnimatePoints(int points, int hitStrength)
    {
        base.AnimatePoints(points, hitStrength);
        Van.PlayClip("TAP", track: 1);
    }
}
