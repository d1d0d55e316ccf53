namespace RibbonRoom;

/// <summary>The icon of a feature on the home screen. It is hidden until the feature shows it.</summary>
public class BaseHomeIcon : GameComponent, IFeatureIcon
{
    public Label? ClaimText;
    public Node? ClaimPanel;
    public List<Node> CountdownNodes = [];
    public bool IsInLeftColumn;
    public int SortOrder;
    public NotificationBadge? NotificationBadge;
    public Button? Button;

    public HomeIconColumns? IconColumns { get; set; }
    public Node ButtonNode => Button?.Node ?? Node;

    public IFeatureHandler? Feature { get; set; }

    /// <summary>
    /// The icon's place in the order in which icons are animated when the player returns to the home screen. NONE if the icon has no
    /// animation.
    /// </summary>
    public virtual AnimatedHomeIconType AnimatedIconType => AnimatedHomeIconType.NONE;

    public static string GetClaimText() => LocalizedTexts.Get("key_claim_big");

    public virtual void Hide() => Button?.Node.SetActive(false);

    public virtual void Show() => Button?.Node.SetActive(true);

    /// <summary>Shows or hides the icon and updates the layout of the other icons.</summary>
    public void SetVisible(bool isVisible)
    {
        if (IsVisible() == isVisible)
            return;
        LogManager.Log((isVisible ? "Button enabled:" : "Button disabled:") + Node.Name);
        if (isVisible)
            Show();
        else
            Hide();
        CurrentGame.HomeUI?.Icons.UpdateLayout();
    }

    public bool IsVisible() => Button?.Node.Active == true;

    public void ShowClaimTextOrCountdown(bool isClaimable, string claimText)
    {
        if (ClaimText == null)
            return;
        ClaimText.Text = claimText;
        (ClaimPanel ?? ClaimText.Node).SetActive(isClaimable);
        foreach (var item in CountdownNodes)
            item.SetActive(!isClaimable);
    }

    public void SetExclamationMarkVisible(bool isVisible) => UpdateNotificationBadge(isVisible, "", showsText: false);

    public void UpdateNotificationBadge(bool isVisible, string text, bool showsText)
    {
        NotificationBadge?.SetBadgeText(text);
        if (isVisible)
            NotificationBadge?.ShowHoppingBadge(showsText);
        else
            NotificationBadge?.HideBadge();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Hide();
    }
}
