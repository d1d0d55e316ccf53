/*
 * Checks what the saved analytics data counts when the game is closed and started, crashes, or
 * restarts itself from inside. Real restarts add a session, and a play day if the date has
 * changed, while RestartApp only reloads the data and must lose nothing.
 */
namespace Tests.StartupTests;

public sealed class SessionCountTests : IDisposable
{
    /// <summary>
    /// This is 25 hours (86,400 + 3,600 seconds), so each restart falls on a later date whatever
    /// the time of day.
    /// </summary>
    private const double OneDayAndAnHourInSeconds = 90_000;

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    /// <summary>
    /// Reads the data anew on each use, because a restart replaces the object.
    /// </summary>
    private static InstallationSave SavedAnalyticsData => Installation.SavedData!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void EachStartCountsASessionAndEachDayCountsAPlayDay()
    {
        var firstSessionStart = SavedAnalyticsData.FirstSessionStart;
        for (var day = 1; day <= 3; day++)
        {
            Assert.Equal(day, SavedAnalyticsData.SessionCount);
            Assert.Equal(day, SavedAnalyticsData.PlayDayCount);
            Assert.Equal(day, Installation.GetPlayDayCount());
            Assert.Equal(day == 1, SavedAnalyticsData.IsFirstSession);
            Assert.Equal(firstSessionStart, SavedAnalyticsData.FirstSessionStart);
            _game.Restart(OneDayAndAnHourInSeconds);
        }

        const int FourthDay = 4;
        // The loop's third restart has already begun day 4 with session 4, so this one adds only
        // session 5.
        _game.CrashAndRestart();
        Assert.Equal(FourthDay, SavedAnalyticsData.PlayDayCount);
        // The fourth day has two sessions.
        Assert.Equal(FourthDay + 1, SavedAnalyticsData.SessionCount);
    }

    [Fact]
    public void ARestartInsideTheGameCountsNoSession()
    {
        var before = SavedAnalyticsData;
        _game.GameRoot.GameRestart.RestartApp();
        _game.RunUntilIdle();

        // A different object proves that the restart really reloaded the data, so the unchanged
        // count means something.
        Assert.NotSame(before, SavedAnalyticsData);
        Assert.Equal(1, SavedAnalyticsData.SessionCount);
        Assert.True(SavedAnalyticsData.IsFirstSession);
    }

    [Fact]
    public void ARestartInsideTheGameKeepsTheAdRevenueAndTheDeviceId()
    {
        const double AdRevenue = 1.5;
        var id = Device.Id;
        Assert.Equal(id, SavedAnalyticsData.IdentifierEntity.ADID);
        // The test does not save this value itself, so the restart has to carry it over.
        SavedAnalyticsData.RewardedRevenueUsd = AdRevenue;
        _game.GameRoot.GameRestart.RestartApp();
        _game.RunUntilIdle();

        Assert.Equal(AdRevenue, SavedAnalyticsData.RewardedRevenueUsd);
        Assert.Equal(id, SavedAnalyticsData.IdentifierEntity.ADID);
        Assert.Equal(id, UserAttributes.Current.GetAttribute(UserAttributes.IDFA)?.ToString());
    }
}
