/*
 * Shows one chapter's portrait with a badge and opens that chapter's story step on a click.
 * Initialize starts the bounce whatever the camera, and each finished camera change then decides
 * it anew, with the gameplay camera as the one that keeps it going.
 */
namespace RibbonRoom;

/// <summary>The portrait on the strip that offers the next story chapter.</summary>
public class SpecialTaskIconPresenter : ScrollableItem, IEventReceiver<CameraEvent.CameraChangeCompleted>
{
    public Figure CharImage = null!;
    public Button Button = null!;
    public Node Bouncing = null!;
    public AnimationLoop BounceLoop = null!;
    public NotificationBadge NotificationBadge = null!;

    public void Initialize(SpecialTaskData chapter)
    {
        CharImage.Art = chapter.UI.CharAnimationData;
        NotificationBadge.StartNotification(isText: false);
        // Each call adds another click handler, so Initialize is meant to run once per icon.
        Button.Clicked += () => SpecialTaskPopup.Open(chapter, SpecialTaskPopupStep.Story);
        Bounce(true);
    }

    public void OnEvent(CameraEvent.CameraChangeCompleted e) => Bounce(e.CurrentCamera == e.CameraController.GameplayCamera);

    private void Bounce(bool enable)
    {
        Bouncing.KillTweens();
        Bouncing.SetScale(1);
        if (enable)
            BounceLoop.StartAnim(Bouncing);
    }
}
