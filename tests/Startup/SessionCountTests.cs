namespace Tests.StartupTests;

/// <summary>How the save counts sessions and play days.</summary>
public sealed class SessionCountTests : IDisposable
{
    private const double OneDayAndAnHourInSeconds = 90_000;

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    private static AnalyticsEntity Analytics => SDKController.Instance!.AnalyticsEntity!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void EachStartCountsASessionAndEachDayAPlayDay()
    {
        var installed = Analytics.FirstSessionStart;
        for (var day = 1; day <= 3; day++)
        {
            Assert.Equal((day, day), (Analytics.PlayDayCount, Analytics.SessionCount));
            Assert.Equal(installed, Analytics.FirstSessionStart);
            Assert.Equal(day, ConfigClient.GetPlayDayCount());
            Assert.Equal(day == 1, Analytics.IsFirstSession);
            _game.Restart(OneDayAndAnHourInSeconds);
        }
        // The fourth day has two sessions.
        _game.CrashAndStart();
        Assert.Equal((4, 5), (Analytics.PlayDayCount, Analytics.SessionCount));
    }

    [Fact]
    public void ARestartInsideTheGameCountsNoSession()
    {
        var id = Device.Id;
        Assert.Equal(id, Analytics.IdentifierEntity.ADID);
        (Analytics.RewardedRevenueUsd, var before) = (1.5, Analytics);
        _game.Master.RestartApp();
        _game.RunUntilIdle();

        Assert.NotSame(before, Analytics);
        Assert.Equal(1, Analytics.SessionCount);
        Assert.True(Analytics.IsFirstSession);
        Assert.Equal(1.5, Analytics.RewardedRevenueUsd);
        Assert.Equal(id, Analytics.IdentifierEntity.ADID);
        Assert.Equal(id, UserAttributes.GetAttribute(UserAttributes.IDFA)?.ToString());
    }
}
