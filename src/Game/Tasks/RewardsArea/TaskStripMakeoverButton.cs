namespace RibbonRoom;

/// <summary>The button on the strip that opens the makeover list when the player can afford a makeover.</summary>
public class TaskStripMakeoverButton : Component
{
    public Button Button = null!;
    public NotificationBadge NotificationBadge = null!;

    public void SetVisible(bool isVisible)
    {
        if (isVisible == Node.Active)
            return;
        Node.SetActive(isVisible);
        if (!isVisible)
        {
            NotificationBadge.HideBadge();
            return;
        }
        NotificationBadge.ShowHoppingBadge(showsText: false);
        Node.KillTweens();
        Node.SetScale(0);
        AnimationPreset.GetByName("TaskRewardsIn").StartAnimation(Node);
    }

    protected override void OnCreate() => Button.Clicked += () => MakeoverTaskPopup.Open();
}
