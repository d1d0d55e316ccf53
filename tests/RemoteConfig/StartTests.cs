namespace Tests.RemoteConfigTests;

/// <summary>The configuration inside the whole game.</summary>
public sealed class StartTests : IDisposable
{
    private readonly Bench _bench = new();

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void WithAHangingServiceAndADamagedCacheTheBoardIsPlayableWithinSeconds()
    {
        var usual = Start();
        Assert.Equal(["check", "features/1881"], LocalConfigService.Requests);
        Store.Flush();
        DataFiles.WriteText("all_config_data.txt", "damaged");
        _bench.Boot();
        Http.Serve(LocalConfigService.Address, _ => null);
        Assert.InRange(Start() - usual, 0, 5);
    }

    [Theory]
    [InlineData("default", 1, 5)]
    [InlineData("group-a", 0, 4)]
    public void EachProfileStartsWithItsGroupAndItsGiftBox(string profile, int group, int giftBoxLevels)
    {
        Settings.Overrides["ServiceProfile"] = profile;
        Start();
        Assert.Equal(group, MasterController.Instance!.BoardEntity!.User.BalanceTestEntity!.SavedGroup);
        Assert.Equal(giftBoxLevels, BoardDataLoader.LoadMainBoard().GetBoardItemSetItems(41)!.Count);
    }

    [Fact]
    public void FailuresFromBeforeAnalyticsStartedFollowTheNextOneAndEachKindGoesOutOnce()
    {
        Start();
        var reports = new Heard<FirebaseEvent.GenericErrorEvent>();
        VeskLogger.Report(VeskSDKErrorName.GetFeatures, "first");
        VeskLogger.Report(VeskSDKErrorName.DecompressGzip, "second");
        SDKController.Instance!.FirebaseController!.FirebaseStatus = FirebaseStatus.INIT_SUCCESS;
        VeskLogger.Report(VeskSDKErrorName.GetFeatures, "same kind");
        VeskLogger.Report(VeskSDKErrorName.ProcessExperiment, "third");
        Assert.Equal(["third", "first", "second"], reports.Select(report => report.Message));
    }

    private double Start()
    {
        GameBoot.Start();
        _bench.StepUntil(() => MasterController.Instance is { IsMainSceneStarted: true } && !Pointer.Blocked);
        return Time.RealNow;
    }
}
