namespace Tests.StartupTests;

/// <summary>The settings' pages for privacy and for deleting the account.</summary>
public sealed class LegalPagesTests : IDisposable
{
    private const string Address = "https://pages.example";

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    /// <param name="page">What the server returns; null for an error.</param>
    /// <param name="shown">How the shown text begins.</param>
    [Theory]
    [InlineData("", null, "Your progress")]
    [InlineData(Address, "<h1>Hi</h1><pre>Served</pre>", "Served")]
    [InlineData(Address, null, "Error while loading")]
    public void ThePrivacyPolicyIsLoadedFromItsUrlOrElseBuiltIn(string address, string? page, string shown)
    {
        Settings.Overrides["PrivacyPolicyUrl"] = address;
        Http.AddLocalServer(Address, _ => page == null ? new(500, "") : new(200, page));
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
        Settings.Overrides["BackendAddress"] = Address;
        Http.AddLocalServer(Address, request =>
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
        Settings.Overrides["BackendAddress"] = Address;
        Device.IsOnline = false;
        Assert.Contains(LocalizedTexts.Get("key_no_internet"), ActionFeedback.Record(_game, () => OpenPage("DeleteAccountButton")));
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
