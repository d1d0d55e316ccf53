namespace RibbonRoom;

/// <summary>The button on the strip that leads to a makeover the player can afford.</summary>
public class MetaTaskBoardIcon : Component
{
    public Button IconButton = null!;
    public NotificationBadge NotificationBadge = null!;

    public void Show(bool show)
    {
        if (show == Node.Active)
            return;
        Node.SetActive(show);
        if (!show)
        {
            NotificationBadge.StopNotification();
            return;
        }
        NotificationBadge.StartNotification(isText: false);
        Node.KillTweens();
        Node.SetScale(0);
        AnimationLoop.Named("TaskRewardsIn").StartAnim(Node);
    }

    protected override void OnCreate() => IconButton.Clicked += () => MetaTasksPopup.Open();
}
