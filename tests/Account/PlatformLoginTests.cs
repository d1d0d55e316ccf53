/*
 * Checks when an account can be linked and what happens when the player cancels the platform's
 * login. Both tests replace LoginFunction with a fake that answers at once, so no real login runs.
 */
namespace Tests.AccountTests;

public sealed class PlatformLoginTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(false, false, false)]
    [InlineData(true, false, false)]
    [InlineData(false, true, false)]
    [InlineData(true, true, true)]
    public void AnAccountCanBeLinkedOnlyIfTheGameHasAServerAndAPlatformLogin(bool hasServer, bool hasLogin, bool canLinkAccount)
    {
        AppSettings.SettingOverridesByName["BackendAddress"] = hasServer ? "https://backend.example" : "";
        PlatformServices.Current.LoginFunction = hasLogin ? _ => Task.FromResult<PlatformUser?>(new("mae", "proof")) : null;
        Assert.Equal(canLinkAccount, AccountLinkController.CanLinkAccount);
    }

    /// <summary>
    /// A null user stands for a canceled login. It must end in false and exactly one error event,
    /// as Assert.Single fails on none or several.
    /// </summary>
    [Fact]
    public void ACanceledPlatformLoginFailsAndIsReportedAsAnError()
    {
        // Created before the login, so that it can record what the login raises.
        var errors = new RecordedBusEvents<AnalyticsEvents.ErrorOccurred>();
        PlatformUser? canceled = null;
        PlatformServices.Current.LoginFunction = _ => Task.FromResult(canceled);
        var isLoggedIn = _game.RunUntilCompleted(new AccountLinkController().LogInAndLinkAccount(AuthType.APPLE));
        Assert.False(isLoggedIn);
        Assert.Equal(
            new(Type: "social_login", Location: "apple", Message: "LogInWithReadPermissions: Cancelled", Code: 0),
            Assert.Single(errors)
        );
    }
}
