/*
 * Shows either the button that opens SaveLoadProgressPopup or the logout block that names the
 * login type, depending on whether the account is anonymous. ArrangeUI chooses between them on
 * creation and again once an unlink has succeeded.
 */
namespace RibbonRoom;

/// <summary>The settings' row for the linked account: the way to link one, or out of it.</summary>
public sealed class AccountRowController : Component
{
    public Node SaveLoadProgressButton = null!;
    public Node LogoutParent = null!;
    public Label LogoutText = null!;

    private static AuthenticationEntity Account => MasterController.Instance.AccountController.AuthenticationEntity!;

    public void OnSaveLoadProgressClick() => PopupManager.Open<SaveLoadProgressPopup>(popup => popup.Initialize());

    public void LogoutClick() => Logout().Forget();

    protected override void OnCreate() => ArrangeUI();

    private void ArrangeUI()
    {
        // The row is hidden only for an anonymous player who cannot link, so someone already
        // linked can log out even where linking is not offered.
        Node.SetActive(AccountController.CanLink || !Account.IsAnonymous());
        SaveLoadProgressButton.SetActive(Account.IsAnonymous());
        LogoutParent.SetActive(!Account.IsAnonymous());
        LogoutText.Text = Localizer
            .Text("key_logout_settings_suffix")
            .Replace("[1]", AccountController.GetLoginTypeString(Account.AuthType));
    }

    private async Task Logout()
    {
        var isDone = await BackendWaitIndicator.For(LogoutParent, MasterController.Instance.AccountController.UnlinkPlatform);
        if (!isDone)
            return;
        // The row may be gone when the answer arrives, so its nodes are touched only while it
        // exists. The restart follows either way, as the account is already unlinked.
        if (!IsDestroyed)
            ArrangeUI();
        await AccountController.RestartSoon();
    }
}
