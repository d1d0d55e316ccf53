namespace Tests.StartupTests;

/// <summary>Background jobs run on threads, so their results arrive some frames later.</summary>
public sealed class BackgroundThreadTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    private static int RemoteFeatureCount =>
        RemoteConfigEngine.GetInstance()!.ConfigDefinitionsByKey.Values.Count(feature => feature.Rules.Count > 0);

    /// <summary>The server sends only the feature that has changed since the last start.</summary>
    [Fact]
    public void ARemoteFeatureReceivedAfterARestartIsAddedToTheCache()
    {
        var services = _game.StartFakeOnlineServices();
        _game.StartAtLevel(9);
        var featuresBefore = RemoteFeatureCount;
        _game.Close();
        const int ChangedValue = 33;
        services.PublishRemoteFeature(RemoteFeatures.EnergyPerRewardedAd.Key, ChangedValue);

        StartAndRunUntilFeaturesAreRequested();
        RestartShortlyBeforeResponse();
        services.ConfigurationServiceState = FakeOnlineServiceState.Well;
        // This start reads the cache that the late response has changed.
        _game.Restart();

        var featuresWithNewOne = featuresBefore + 1;
        Assert.Equal(featuresWithNewOne, RemoteFeatureCount);

        void StartAndRunUntilFeaturesAreRequested()
        {
            _game.RunsJobsOnOtherThreads = true;
            GameBoot.StartGame();
            services.ReceivedRequests.Clear();
            _game.RunUntil(() => IsRequested("check"));
            // Only the response with the features is slow.
            services.ConfigurationServiceState = FakeOnlineServiceState.Slow;
            _game.RunUntil(() => IsRequested("features"));
        }

        bool IsRequested(string path) => services.ReceivedRequests.Exists(request => request.Url.Contains($"/api/{path}/"));

        void RestartShortlyBeforeResponse()
        {
            // The response arrives 2 frames after the restart, before the game reads its cache.
            const int FramesUntilRestart = 300 - 2;
            _game.RunFrames(FramesUntilRestart);
            _game.GameRoot.GameRestart.RestartApp();
            _game.RunFrames(10);
            _game.RunUntil(() => _game.AcceptsInput);
        }
    }

    [Fact]
    public void AGameThatRestartsOfflineKeepsItsBoard()
    {
        _game.StartFakeOnlineServices();
        _game.RunsJobsOnOtherThreads = true;
        _game.StartAtLevel(9);
        _game.MergeTwoItems();
        RestartOnlineToCacheTheConfiguration();
        var board = _game.DescribeGameState();

        Device.IsOnline = false;
        _game.RunFor(1);
        _game.Restart();
        Device.IsOnline = true;
        _game.RunFor(1);
        Assert.Equal(board, _game.DescribeGameState());

        void RestartOnlineToCacheTheConfiguration()
        {
            _game.GameRoot.GameRestart.RestartApp();
            _game.RunFrames(10);
            _game.RunUntil(() => _game.AcceptsInput);
        }
    }
}
