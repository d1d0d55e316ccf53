namespace Tests.StartupTests;

/// <summary>The record of the device and its sessions.</summary>
public sealed class PlayRecordTests : IDisposable
{
    private const double OneDayAndAnHour = 90_000;

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    private static AnalyticsEntity Record => SDKController.Instance!.AnalyticsEntity!;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void EachStartIsASessionAndEachDayAPlayDayOfOneInstallation()
    {
        var installed = Record.FirstSessionStart;
        for (var day = 1; day <= 3; day++)
        {
            Assert.Equal((day, day, installed), (Record.PlayDayCount, Record.SessionCount, Record.FirstSessionStart));
            Assert.Equal((day, day == 1), (ConfigClient.GetPlayDayCount(), Record.IsFirstSession));
            _game.Restart(OneDayAndAnHour);
        }
        _game.Crash();
        Assert.Equal((4, 5), (Record.PlayDayCount, Record.SessionCount));
    }

    [Fact]
    public void ARestartInsideTheGameIsNoNewSession()
    {
        var id = Device.Id;
        Assert.Equal(id, Record.IdentifierEntity.ADID);
        (Record.RewardedRevenueUsd, var before) = (1.5, Record);
        _game.Master.RestartApp();
        _game.Settle();

        Assert.NotSame(before, Record);
        Assert.Equal((1, true, 1.5), (Record.SessionCount, Record.IsFirstSession, Record.RewardedRevenueUsd));
        Assert.Equal(id, Record.IdentifierEntity.ADID);
        Assert.Equal(id, UserAttributes.GetAttribute(UserAttributes.IDFA)?.ToString());
    }
}
