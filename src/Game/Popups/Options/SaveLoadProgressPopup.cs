namespace RibbonRoom.Popups;

/// <summary>Links an account, so that the player's other devices go on with this game, or this one with theirs.</summary>
public sealed class SaveLoadProgressPopup : BasePopup
{
    public Label FacebookLoginText = null!;

    public override string GetName() => "save_load_progress";

    public void Initialize() =>
        FacebookLoginText.Text = Localizer
            .Text("key_login_settings_suffix")
            .Replace("[1]", AccountController.GetLoginTypeString(AuthType.FACEBOOK));

    public void FacebookLoginClick() => Login().Forget();

    private async Task Login()
    {
        var account = MasterController.Instance.AccountController;
        if (await BackendWait.For(FacebookLoginText.Node, () => account.Login(AuthType.FACEBOOK)))
            await AccountController.RestartSoon();
    }
}
