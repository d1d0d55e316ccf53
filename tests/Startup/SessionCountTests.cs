namespace Tests.StartupTests;

public sealed class SessionCountTests : IDisposable
{
    private const double OneDayAndAnHourInSeconds = 90_000;

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    private static AnalyticsSaveData Analytics => SDKController.Instance!.AnalyticsSaveData!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void EachStartCountsASessionAndEachDayCountsAPlayDay()
    {
        var firstSessionStart = Analytics.FirstSessionStart;
        for (var day = 1; day <= 3; day++)
        {
            Assert.Equal(day, Analytics.SessionCount);
            Assert.Equal(day, Analytics.PlayDayCount);
            Assert.Equal(day, ConfigClient.GetPlayDayCount());
            Assert.Equal(day == 1, Analytics.IsFirstSession);
            Assert.Equal(firstSessionStart, Analytics.FirstSessionStart);
            _game.Restart(OneDayAndAnHourInSeconds);
        }

        const int FourthDay = 4;
        _game.CrashAndStart();
        Assert.Equal(FourthDay, Analytics.PlayDayCount);
        // The fourth day has two sessions.
        Assert.Equal(FourthDay + 1, Analytics.SessionCount);
    }

    [Fact]
    public void ARestartInsideTheGameCountsNoSession()
    {
        var before = Analytics;
        _game.Master.RestartApp();
        _game.RunUntilIdle();

        Assert.NotSame(before, Analytics);
        Assert.Equal(1, Analytics.SessionCount);
        Assert.True(Analytics.IsFirstSession);
    }

    [Fact]
    public void ARestartInsideTheGameKeepsTheAdRevenueAndTheDeviceId()
    {
        const double AdRevenue = 1.5;
        var id = Device.Id;
        Assert.Equal(id, Analytics.IdentifierEntity.ADID);
        Analytics.RewardedRevenueUsd = AdRevenue;
        _game.Master.RestartApp();
        _game.RunUntilIdle();

        Assert.Equal(AdRevenue, Analytics.RewardedRevenueUsd);
        Assert.Equal(id, Analytics.IdentifierEntity.ADID);
        Assert.Equal(id, UserAttributes.GetAttribute(UserAttributes.IDFA)?.ToString());
    }
}
