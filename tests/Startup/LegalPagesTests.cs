/*
 * Taps through the settings popup of a headless game to its legal and account pages and checks the
 * texts, the check mark and the reactions there. Each test first sets an address override and the
 * server response or offline state; only then does OpenSettingsPage open the page, which must find
 * them in place. xUnit creates a new instance for each test, so no two tests share a game.
 */
namespace Tests.StartupTests;

public sealed class LegalPagesTests : IDisposable
{
    private const string ServerUrl = "https://pages.example";

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheBuiltInPrivacyPolicyIsShownWithoutAConfiguredUrl() =>
        Assert.StartsWith("Your progress", OpenPrivacyPolicyAndGetText(url: "", response: new(500)));

    [Fact]
    public void ThePrivacyPolicyIsLoadedFromItsUrlWithoutItsHeading() =>
        Assert.StartsWith("Served", OpenPrivacyPolicyAndGetText(ServerUrl, response: new(200, "<h1>Hi</h1><pre>Served</pre>")));

    [Fact]
    public void AnErrorIsShownIfThePrivacyPolicyCannotBeLoaded() =>
        Assert.StartsWith("Error while loading", OpenPrivacyPolicyAndGetText(ServerUrl, response: new(500)));

    private string OpenPrivacyPolicyAndGetText(string url, HttpResponse response)
    {
        // The server is registered even for the test without a configured address. Its response of
        // 500 would then show up as an error if the page asked it.
        AppSettings.SettingOverridesByName["PrivacyPolicyUrl"] = url;
        Http.AddLocalServer(ServerUrl, _ => response);
        OpenSettingsPage("PrivacyButton");
        var popup = PopupManager.FindPopupInTopLayer<LegalTextPopup>()!;
        // The status comes first, so a check for the start of the page text also fails if a status
        // is shown before it.
        return popup.StatusText.Text + popup.PageText.Text;
    }

    [Fact]
    public void ADeletedAccountIsConfirmedAndTheLocalSaveStays()
    {
        DeleteAccount(isConfirmedByServer: true);
        Assert.True(PopupManager.FindPopupInTopLayer<DeleteAccountPopup>()!.CheckMarkIcon.Active);
        AssertLocalSaveIsLoadedAgain();
    }

    [Fact]
    public void AnAccountThatTheServerDoesNotDeleteIsNotShownAsDeleted()
    {
        DeleteAccount(isConfirmedByServer: false);
        Assert.False(PopupManager.FindPopupInTopLayer<DeleteAccountPopup>()!.CheckMarkIcon.Active);
        AssertLocalSaveIsLoadedAgain();
    }

    private void DeleteAccount(bool isConfirmedByServer)
    {
        AppSettings.SettingOverridesByName["BackendAddress"] = ServerUrl;
        // Answers 1 only to a request that ends with /user/clear, and only if the test wants a
        // confirmation. Other requests to this server get 0.
        Http.AddLocalServer(ServerUrl, request =>
            new(200, $"{{\"is_success\":{(isConfirmedByServer && request.Url.EndsWith("/user/clear") ? 1 : 0)}}}")
        );
        OpenSettingsPage("DeleteAccountButton");
        _game.Tap("DeleteMyAccountButton");
        _game.RunFor(1);
    }

    private void AssertLocalSaveIsLoadedAgain()
    {
        // Without a save to load, the restarted game would count as a first session.
        _game.Restart();
        Assert.False(_game.GameRoot.Progress.IsFirstSession);
    }

    [Fact]
    public void TheDeleteButtonShowsAWarningOffline()
    {
        AppSettings.SettingOverridesByName["BackendAddress"] = ServerUrl;
        Device.IsOnline = false;
        Assert.Contains(
            LocalizedTexts.Get("key_no_internet"),
            GameReactionRecorder.PerformActionAndGetReactions(_game, () => OpenSettingsPage("DeleteAccountButton"))
        );
        // The page with the tapped button is still on top, so the warning did not come with a
        // popup for deleting.
        Assert.Equal(nameof(TermsPrivacyPopup), _game.PopupName);
    }

    private void OpenSettingsPage(string button)
    {
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        // The second button is on the page that the first one opens, so the game runs for a second
        // before each tap.
        foreach (var next in new[] { "TermsPrivacyButton", button })
        {
            _game.RunFor(1);
            _game.Tap(next);
        }
        _game.RunFor(1);
    }
}
