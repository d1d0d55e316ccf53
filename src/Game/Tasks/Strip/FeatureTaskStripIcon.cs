namespace RibbonRoom;

/// <summary>An icon on the strip that leads into a feature. Its view builds on <c>StripIcon</c>.</summary>
public abstract class FeatureTaskStripIcon : TaskStripElement
{
    public Button Button = null!;
    public NotificationBadge NotificationBadge = null!;

    protected abstract void OnClicked();

    protected override void OnCreate()
    {
        base.OnCreate();
        Button.Clicked += OnClicked;
    }
}
