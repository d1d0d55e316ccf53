namespace Tests.AccountTests;

public sealed class PlatformLoginTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();

    public void Dispose() => _bench.Dispose();

    [Theory]
    [InlineData(false, false, false)]
    [InlineData(true, false, false)]
    [InlineData(false, true, false)]
    [InlineData(true, true, true)]
    public void AnAccountIsOfferedOnlyWithAServerAndAPlatformLogin(bool hasServer, bool hasLogin, bool isOffered)
    {
        Settings.Overrides["BackendAddress"] = hasServer ? "https://backend.example" : "";
        AccountController.PlatformLogin = hasLogin ? _ => Task.FromResult<PlatformUser?>(new("mae", "proof")) : null;
        Assert.Equal(isOffered, AccountController.CanLink);
    }

    [Fact]
    public void ACancelledPlatformLoginLinksNothing()
    {
        var errors = new RecordedEvents<ReportEvents.ErrorOccurred>();
        AccountController.PlatformLogin = _ => Task.FromResult<PlatformUser?>(null);
        Assert.False(_bench.RunUntilCompleted(new AccountController().Login(AuthType.APPLE)));
        Assert.Equal(new("social_login", "apple", "LogInWithReadPermissions: Cancelled", 0), Assert.Single(errors));
    }
}
