namespace RibbonRoom;

/// <summary>A feature's icon on the strip. Its view is based on <c>StripIcon</c>.</summary>
public abstract class FeatureTaskStripIcon : TaskStripEntry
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
