/*
 * Shows either the link button or the logout panel, depending on whether the saved account link is
 * anonymous. A logout goes through BackendRequestRunner, redraws the row and then restarts the
 * game.
 */
namespace RibbonRoom;

/// <summary>The settings row for the linked account, with buttons to link an account or to log out.</summary>
public sealed class SettingsAccountRow : Component
{
    public Node LinkAccountButton = null!;
    public Node LogoutPanel = null!;
    public Label LogoutText = null!;

    /// <summary>
    /// Read anew on each use, so UpdateUI after a logout sees the current link and not the one from
    /// creation.
    /// </summary>
    private static AccountLinkEntity SavedAccountLink => GameRoot.Instance.AccountLinkController.AccountLinkEntity!;

    public void OnLinkAccountClicked() => PopupManager.Open<LinkAccountPopup>(popup => popup.Initialize());

    public void OnLogoutClicked() => Logout().FireAndForget();

    protected override void OnCreate() => UpdateUI();

    private void UpdateUI()
    {
        // The row disappears only if the link is anonymous and linking is not possible. A linked
        // player keeps it even when CanLinkAccount is false, or there would be no button to log
        // out.
        Node.SetActive(AccountLinkController.CanLinkAccount || !SavedAccountLink.IsAnonymous());
        LinkAccountButton.SetActive(SavedAccountLink.IsAnonymous());
        LogoutPanel.SetActive(!SavedAccountLink.IsAnonymous());
        LogoutText.Text = Localizer
            .GetText("key_logout_settings_suffix")
            .Replace("[1]", AccountLinkController.GetLoginPlatformName(SavedAccountLink.AuthType));
    }

    private async Task Logout()
    {
        var isDone = await BackendRequestRunner.TryRunRequest(LogoutPanel, GameRoot.Instance.AccountLinkController.UnlinkAccount);
        if (!isDone)
            return;
        // The row may be gone after the wait. That skips the redraw but not the restart, which has
        // to follow each successful logout.
        if (!IsDestroyed)
            UpdateUI();
        await AccountLinkController.RestartGameAfterDelay();
    }
}
