namespace Tests.StartupTests;

/// <summary>The settings' pages for privacy and for deleting the account.</summary>
public sealed class LegalPagesTests : IDisposable
{
    private const string PolicyServerUrl = "https://pages.example";

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    /// <param name="page">What the server returns; null for an error.</param>
    /// <param name="shown">How the shown text begins.</param>
    [Theory]
    [InlineData("", null, "Your progress")]
    [InlineData(PolicyServerUrl, "<h1>Hi</h1><pre>Served</pre>", "Served")]
    [InlineData(PolicyServerUrl, null, "Error while loading")]
    public void ThePrivacyPolicyIsLoadedFromItsUrlOrElseBuiltIn(string address, string? page, string shown)
    {
        Settings.OverriddenValues["PrivacyPolicyUrl"] = address;
        Http.AddLocalServer(PolicyServerUrl, _ => page == null ? new(500, "") : new(200, page));
        OpenPage("PrivacyButton");

        var popup = PopupManager.FindTopLayerPopup<LegalTextPopup>()!;
        Assert.StartsWith(shown, popup.StatusText.Text + popup.PageText.Text);
    }

    [Fact]
    public void ADeletedAccountIsConfirmedAndTheLocalSaveStays()
    {
        DeleteAccount(isConfirmedByServer: true);
        Assert.True(PopupManager.FindTopLayerPopup<DeleteAccountPopup>()!.CheckMarkIcon.Active);
        AssertLocalSaveIsLoadedAgain();
    }

    [Fact]
    public void AnAccountThatTheServerDoesNotDeleteIsNotShownAsDeleted()
    {
        DeleteAccount(isConfirmedByServer: false);
        Assert.False(PopupManager.FindTopLayerPopup<DeleteAccountPopup>()!.CheckMarkIcon.Active);
        AssertLocalSaveIsLoadedAgain();
    }

    private void DeleteAccount(bool isConfirmedByServer)
    {
        Settings.OverriddenValues["BackendAddress"] = PolicyServerUrl;
        Http.AddLocalServer(PolicyServerUrl, request =>
            new(200, $"{{\"is_success\":{(isConfirmedByServer && request.Url.EndsWith("/user/clear") ? 1 : 0)}}}")
        );
        OpenPage("DeleteAccountButton");
        _game.Tap("DeleteMyAccountButton");
        _game.RunFor(1);
    }

    private void AssertLocalSaveIsLoadedAgain()
    {
        _game.Restart();
        Assert.False(_game.Master.IsFirstSession);
    }

    [Fact]
    public void WithoutANetworkTheDeleteButtonShowsAWarning()
    {
        Settings.OverriddenValues["BackendAddress"] = PolicyServerUrl;
        Device.IsOnline = false;
        Assert.Contains(
            LocalizedTexts.Get("key_no_internet"),
            ReactionRecorder.RunAndGetReactions(_game, () => OpenPage("DeleteAccountButton"))
        );
        Assert.Equal(nameof(TermsPrivacyPopup), _game.PopupName);
    }

    private void OpenPage(string button)
    {
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        foreach (var next in new[] { "TermsPrivacyButton", button })
        {
            _game.RunFor(1);
            _game.Tap(next);
        }
        _game.RunFor(1);
    }
}
