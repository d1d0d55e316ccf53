/*
 * Plays the van's clips on the task strip icon. The jump and the looping drive run when the screen
 * appears, while the tap uses track 1, so progress can arrive without replacing the drive.
 */
namespace RibbonRoom;

/// <summary>The event's icon on the task strip, which shows a van.</summary>
public sealed class RushIcon : SelfUpdatingEventIcon, IAnimatedOnScreenChange
{
    public Figure VanFigure = null!;

    public override Node GetFlightTarget() => VanFigure.Node;

    public void PlayScreenChangeAnimation(bool isAppearing)
    {
        if (!isAppearing)
            return;
        VanFigure.PlayClip("JUMP");
        VanFigure.QueueClip("GO", loop: true);
    }

    protected override void AnimateProgressToPoints(int points, int hitStrength)
    {
        base.AnimateProgressToPoints(points, hitStrength);
        VanFigure.PlayClip("TAP", track: 1);
    }
}
