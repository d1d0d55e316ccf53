namespace Groundwork;

/// <summary>The badge on an icon, which shows a number or an exclamation mark.</summary>
public class SimpleNotificationBadge : Component
{
    public Node Badge = null!;
    public Label NotificationText = null!;
    public Node ExclamationMark = null!;

    public void SetBadgeShown(bool isShown, bool showsText)
    {
        Badge.SetActive(isShown);
        NotificationText.Node.SetActive(isShown && showsText);
        ExclamationMark.SetActive(isShown && !showsText);
    }

    public void SetBadgeText(object text) => NotificationText.Text = $"{text}";

    /// <summary>Shows a number. The badge is hidden if the number is 0.</summary>
    public virtual void ShowCount(int count)
    {
        SetBadgeText(count);
        SetBadgeShown(count > 0, showsText: true);
    }

    public bool IsBadgeShown() => Badge.IsActiveInTree;
}

/// <summary>A badge that can hop to attract attention.</summary>
public sealed class NotificationBadge : SimpleNotificationBadge
{
    private const float DotScale = 0.55f;

    private TweenSequence? _hopAnimation;
    private int _shownCount;
    private bool _isDotShown;

    private bool IsHopping => _hopAnimation is { IsKilled: false };

    /// <summary>Shows the badge and makes it hop. Does nothing if it is already hopping.</summary>
    public void ShowHoppingBadge(bool showsText)
    {
        if (IsHopping)
            return;
        SetBadgeShown(isShown: true, showsText);
        _hopAnimation = AnimationPreset.GetByName("BadgeAttention").StartAnimation(Badge);
    }

    /// <summary>
    /// Shows or hides a dot that does not move. The dot means that there is something new, but no reward. Can be called in every frame.
    /// </summary>
    public void SetDotShown(bool isShown)
    {
        if (isShown == _isDotShown && Badge.Active == isShown && !IsHopping)
            return;
        _isDotShown = isShown;
        HideBadge();
        Badge.SetActive(isShown);
        Badge.SetScale(DotScale);
    }

    /// <summary>Shows a number and makes the badge hop. The badge is hidden if the number is 0. Can be called in every frame.</summary>
    public override void ShowCount(int count)
    {
        bool isShown = count > 0;
        bool isUpToDate = count == _shownCount && IsHopping == isShown && Badge.Active == isShown;
        if (isUpToDate)
            return;
        _shownCount = count;
        SetBadgeText(count);
        if (isShown)
            ShowHoppingBadge(showsText: true);
        else
            HideBadge();
    }

    public void HideBadge()
    {
        SetBadgeShown(isShown: false, showsText: false);
        Badge.KillTweens();
        Badge.Scale = Vector2.One;
        _hopAnimation = null;
    }
}
