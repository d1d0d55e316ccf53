namespace RibbonRoom;

/// <summary>The settings row for the linked account, with buttons to link an account or to log out.</summary>
public sealed class SettingsAccountRow : Component
{
    public Node LinkAccountButton = null!;
    public Node LogoutPanel = null!;
    public Label LogoutText = null!;

    private static AccountLinkEntity AuthenticationSave => MasterController.Instance.AccountController.AccountLinkEntity!;

    public void OnLinkAccountClicked() => PopupManager.Open<LinkAccountPopup>(popup => popup.Initialize());

    public void OnLogoutClicked() => Logout().FireAndForget();

    protected override void OnCreate() => UpdateUI();

    private void UpdateUI()
    {
        Node.SetActive(AccountController.CanLinkAccount || !AuthenticationSave.IsAnonymous());
        LinkAccountButton.SetActive(AuthenticationSave.IsAnonymous());
        LogoutPanel.SetActive(!AuthenticationSave.IsAnonymous());
        LogoutText.Text = Localizer
            .GetText("key_logout_settings_suffix")
            .Replace("[1]", AccountController.GetLoginPlatformName(AuthenticationSave.AuthType));
    }

    private async Task Logout()
    {
        var isDone = await BackendRequestRunner.TryRunRequest(LogoutPanel, MasterController.Instance.AccountController.UnlinkAccount);
        if (!isDone)
            return;
        if (!IsDestroyed)
            UpdateUI();
        await AccountController.RestartAfterDelay();
    }
}
