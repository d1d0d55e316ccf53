/*
 * Offers a chapter as a clickable portrait that bounces while the board is in view. Initialize
 * fills in the picture, the badge and the click that opens the story page; later screen changes
 * restart or stop the bounce through SetBouncing.
 */
namespace RibbonRoom;

/// <summary>The icon on the strip that offers the next special task.</summary>
public class SpecialTaskIcon : TaskStripEntry, IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>
{
    public Figure CharacterFigure = null!;
    public Button Button = null!;
    public Node BouncingNode = null!;
    public AnimationPreset BounceAnimation = null!;
    public NotificationBadge NotificationBadge = null!;

    public void Initialize(SpecialTaskData specialTask)
    {
        CharacterFigure.Art = specialTask.UI.CharAnimationData;
        NotificationBadge.ShowHoppingBadge(showsText: false);
        Button.Clicked += () => SpecialTaskPopup.Open(specialTask, SpecialTaskPopupPage.Story);
        SetBouncing(true);
    }

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e) => SetBouncing(e.CameraOfNewScreen == e.CameraController.BoardCamera);

    private void SetBouncing(bool isBouncing)
    {
        // A tween killed halfway leaves its scale behind, so the scale is reset before the bounce
        // starts again or stays off.
        BouncingNode.KillTweens();
        BouncingNode.SetScale(1);
        if (isBouncing)
            BounceAnimation.StartAnimation(BouncingNode);
    }
}
