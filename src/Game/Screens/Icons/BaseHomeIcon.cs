/*
 * Gives each feature icon its visibility, claim label and notification badge. Visibility has no
 * field of its own: it is the active flag of the button's node, so an icon without a button counts
 * as hidden. Features switch it through SetShown, which also has the home screen lay out its icons
 * again.
 */
namespace RibbonRoom;

/// <summary>A feature's icon on the home screen. It stays hidden until its feature shows it.</summary>
public class BaseHomeIcon : BaseSubscriber, IFeatureIcon
{
    public Label? ClaimText;
    public Node? ClaimPill;
    public List<Node> ClockItems = [];
    public bool LeftAligned;
    public int SortOrder;
    public NotificationBadge? NotificationBadge;
    public Button? ButtonComponent;

    public HomeIconGridController? HomeIconGridController { get; set; }
    public Node ButtonRectTransform => ButtonComponent?.Node ?? Node;

    public IFeatureHandler? Feature { get; set; }

    /// <summary>The icon's turn among those that play when the player comes home.</summary>
    public virtual FeatureIconType IconType => FeatureIconType.NONE;

    public static string GetClaimText() => LocalizedTexts.Get("key_claim_big");

    public virtual void DisableButtonComponent() => ButtonComponent?.Node.SetActive(false);

    public virtual void EnableButtonComponent() => ButtonComponent?.Node.SetActive(true);

    /// <summary>It comes or goes, and the others close up.</summary>
    public void SetShown(bool isShown)
    {
        // Repeated calls with the same state stop here and cost no new layout.
        if (IsButtonComponentEnabled() == isShown)
            return;
        LogManager.Log((isShown ? "Button enabled:" : "Button disabled:") + Node.Name);
        if (isShown)
            EnableButtonComponent();
        else
            DisableButtonComponent();
        // Comes after the switch because the layout reads the button's active flag to sort shown
        // icons from hidden ones.
        CurrentGame.Home?.ArrangeHomeIconPositions();
    }

    public bool IsButtonComponentEnabled() => ButtonComponent?.Node.Active == true;

    public void ArrangeClaim(bool enableClaimText, string text)
    {
        // Without a claim label the clock items are left as they are too.
        if (ClaimText == null)
            return;
        ClaimText.Text = text;
        (ClaimPill ?? ClaimText.Node).SetActive(enableClaimText);
        // The clock gives way to the claim label and returns when the claim is gone.
        foreach (var item in ClockItems)
            item.SetActive(!enableClaimText);
    }

    public void ShowExclamationMark(bool isDue) => ArrangeNotification(isDue, "", isText: false);

    public void ArrangeNotification(bool enable, string notifText, bool isText)
    {
        // The text is set before the badge starts, and also when it is being stopped.
        NotificationBadge?.SetNotificationText(notifText);
        if (enable)
            NotificationBadge?.StartNotification(isText);
        else
            NotificationBadge?.StopNotification();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // Hides the button directly instead of through SetShown, so creating an icon neither logs
        // nor triggers a layout.
        DisableButtonComponent();
    }
}
