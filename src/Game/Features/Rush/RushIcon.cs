namespace RibbonRoom;

/// <summary>The event's icon on the task strip, a van.</summary>
public sealed class RushIcon : SelfUpdatingEventIcon, IAnimatedOnCameraChange
{
    public Figure VanFigure = null!;

    public override Node GetFlightTarget() => VanFigure.Node;

    public void PlayCameraChangeAnimation(bool isAppearing)
    {
        if (!isAppearing)
            return;
        VanFigure.PlayClip("JUMP");
        VanFigure.QueueClip("GO", loop: true);
    }

    protected override void PlayPointsAnimation(int points, int hitStrength)
    {
        base.PlayPointsAnimation(points, hitStrength);
        VanFigure.PlayClip("TAP", track: 1);
    }
}
