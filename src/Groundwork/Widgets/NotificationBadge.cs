namespace Groundwork;

/// <summary>The badge on an icon, which shows a number or an exclamation mark.</summary>
public class StaticNotificationBadge : Component
{
    public Node Badge = null!;
    public Label NotificationText = null!;
    public Node ExclamationMark = null!;

    public void SetNotificationState(bool isActive, bool isText)
    {
        Badge.SetActive(isActive);
        NotificationText.Node.SetActive(isActive && isText);
        ExclamationMark.SetActive(isActive && !isText);
    }

    public void SetNotificationText(object text) => NotificationText.Text = $"{text}";

    /// <summary>Shows a number. The badge is hidden if it is 0.</summary>
    public virtual void ShowCount(int count)
    {
        SetNotificationText(count);
        SetNotificationState(count > 0, isText: true);
    }

    public bool IsActive() => Badge.IsActiveInTree;
}

/// <summary>A badge that can hop to attract attention.</summary>
public sealed class NotificationBadge : StaticNotificationBadge
{
    private const float DotScale = 0.55f;

    private Sequence? _activeSequence;
    private int _count;
    private bool _isDotShown;

    private bool IsHopping => _activeSequence is { IsKilled: false };

    /// <summary>Shows the badge and makes it hop. Does nothing if it is already hopping.</summary>
    public void ShowHopping(bool isText)
    {
        if (IsHopping)
            return;
        SetNotificationState(isActive: true, isText);
        _activeSequence = AnimationLoop.GetByName("BadgeAttention").StartAnimation(Badge);
    }

    /// <summary>
    /// Shows a dot that doesn't move. It means that there is something new to see but no reward to claim. Can be called in every frame.
    /// </summary>
    public void ShowDot(bool isNew)
    {
        if (isNew == _isDotShown && Badge.Active == isNew && !IsHopping)
            return;
        _isDotShown = isNew;
        HideBadge();
        Badge.SetActive(isNew);
        Badge.SetScale(DotScale);
    }

    /// <summary>Shows a number and makes the badge hop. The badge is hidden if the number is 0. Can be called in every frame.</summary>
    public override void ShowCount(int count)
    {
        bool isShown = count > 0;
        bool isUpToDate = count == _count && IsHopping == isShown && Badge.Active == isShown;
        if (isUpToDate)
            return;
        _count = count;
        SetNotificationText(count);
        if (isShown)
            ShowHopping(isText: true);
        else
            HideBadge();
    }

    public void HideBadge()
    {
        SetNotificationState(isActive: false, isText: false);
        Badge.KillTweens();
        Badge.Scale = Vector2.One;
        _activeSequence = null;
    }
}
