/*
 * Offers the Facebook login and mentions a lost link if the player has not been told of it yet.
 * The login runs behind BackendWaitIndicator, which warns at the button's text on failure, and
 * only a success leads to the restart.
 */
namespace RibbonRoom;

/// <summary>Links an account, so that the player's other devices go on with this game, or this one with theirs.</summary>
public sealed class SaveLoadProgressPopup : BasePopup
{
    public Label DescriptionText = null!;
    public Label FacebookLoginText = null!;

    private static AccountController Account => MasterController.Instance.AccountController;

    public override string GetName() => "save_load_progress";

    public void Initialize()
    {
        FacebookLoginText.Text = Localizer
            .Text("key_login_settings_suffix")
            .Replace("[1]", AccountController.GetLoginTypeString(AuthType.FACEBOOK));
        // Without an untold loss, the description keeps the text that it already has.
        if (!Account.IsLossUntold)
            return;
        DescriptionText.Text = Localizer.Text("key_link_lost_desc");
        Account.NoteLossTold();
    }

    public void FacebookLoginClick() => Login().Forget();

    private async Task Login()
    {
        if (await BackendWaitIndicator.For(FacebookLoginText.Node, () => Account.Login(AuthType.FACEBOOK)))
            await AccountController.RestartSoon();
    }
}
