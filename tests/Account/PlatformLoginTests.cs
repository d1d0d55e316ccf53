namespace Tests.AccountTests;

public sealed class PlatformLoginTests : IDisposable
{
    private readonly HeadlessEngine _engine = new();

    public void Dispose() => _engine.Dispose();

    [Theory]
    [InlineData(false, false, false)]
    [InlineData(true, false, false)]
    [InlineData(false, true, false)]
    [InlineData(true, true, true)]
    public void AnAccountIsOfferedOnlyWithAServerAndAPlatformLogin(bool hasServer, bool hasLogin, bool isOffered)
    {
        Settings.OverriddenValues["BackendAddress"] = hasServer ? "https://backend.example" : "";
        AccountController.PlatformLogin = hasLogin ? _ => Task.FromResult<PlatformUser?>(new("mae", "proof")) : null;
        Assert.Equal(isOffered, AccountController.CanLinkAccount);
    }

    [Fact]
    public void ACancelledPlatformLoginLinksNoAccount()
    {
        var errors = new RecordedEvents<ReportEvents.ErrorOccurred>();
        AccountController.PlatformLogin = _ => Task.FromResult<PlatformUser?>(null);
        Assert.False(_engine.RunUntilCompleted(new AccountController().Login(AuthType.APPLE)));
        Assert.Equal(new("social_login", "apple", "LogInWithReadPermissions: Cancelled", 0), Assert.Single(errors));
    }
}
