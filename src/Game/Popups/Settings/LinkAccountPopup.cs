/*
 * Offers the login that links the save to an account, and explains a lost link if there is one to
 * report. Initialize fills in the texts; a click runs the login through BackendRequestRunner, and
 * success leads to a restart of the game.
 */
namespace RibbonRoom;

/// <summary>Links an account, so that the player can continue the same save on other devices.</summary>
public sealed class LinkAccountPopup : BasePopup
{
    public Label DescriptionText = null!;
    public Label FacebookLoginText = null!;

    private static AccountLinkController AccountController => GameRoot.Instance.AccountLinkController;

    public override string GetNameForAnalytics() => "save_load_progress";

    public void Initialize()
    {
        FacebookLoginText.Text = Localizer
            .GetText("key_login_settings_suffix")
            .Replace("[1]", AccountLinkController.GetLoginPlatformName(AuthType.FACEBOOK));
        // Without a lost link, the description keeps the text it already has.
        if (!AccountController.ShouldShowLostAccountLinkMessage)
            return;
        DescriptionText.Text = Localizer.GetText("key_link_lost_desc");
        AccountController.ClearPendingLostAccountLinkMessage();
    }

    public void OnFacebookLoginClicked() => LoginToFacebook().FireAndForget();

    private async Task LoginToFacebook()
    {
        var isLoggedIn = await BackendRequestRunner.TryRunRequest(FacebookLoginText.Node, () =>
            AccountController.LogInAndLinkAccount(AuthType.FACEBOOK)
        );
        // No check for a destroyed popup is needed, because the restart uses none of its nodes.
        // After a failure the runner has already shown the warning, and the player can try again.
        if (isLoggedIn)
            await AccountLinkController.RestartGameAfterDelay();
    }
}
