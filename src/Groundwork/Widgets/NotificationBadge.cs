namespace Groundwork;

/// <summary>The badge on an icon: a count or an exclamation mark.</summary>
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

    /// <summary>Gone at 0.</summary>
    public virtual void ShowCount(int count)
    {
        SetNotificationText(count);
        SetNotificationState(count > 0, isText: true);
    }

    public bool IsActive() => Badge.IsActiveInTree;
}

/// <summary>A badge that hops for attention.</summary>
public sealed class NotificationBadge : StaticNotificationBadge
{
    private const float DotScale = 0.55f;

    private Sequence? _activeSequence;
    private int _count;
    private bool _isDotShown;

    private bool IsHopping => _activeSequence is { IsKilled: false };

    /// <summary>Changes nothing while the badge hops already.</summary>
    public void ShowHopping(bool isText)
    {
        if (IsHopping)
            return;
        SetNotificationState(isActive: true, isText);
        _activeSequence = AnimationLoop.Named("BadgeAttention").StartAnimation(Badge);
    }

    /// <summary>A plain dot that lies still: there is something to see, but nothing to take. May be called in every frame.</summary>
    public void ShowDot(bool isNew)
    {
        if (isNew == _isDotShown && Badge.Active == isNew && !IsHopping)
            return;
        _isDotShown = isNew;
        HideBadge();
        Badge.SetActive(isNew);
        Badge.SetScale(DotScale);
    }

    /// <summary>Hops with the count, and is gone at 0. May be called in every frame.</summary>
    public override void ShowCount(int count)
    {
        bool isShown = count > 0;
        if (count == _count && IsHopping == isShown && Badge.Active == isShown)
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
