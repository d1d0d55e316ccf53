namespace Tests.StartupTests;

/// <summary>Played as on a player's machine: what a job brings comes some frames later.</summary>
public sealed class ThreadTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    private static int DeliveredFeatures => ConfigEngine.GetInstance()!.Features.Values.Count(feature => feature.Rules.Count > 0);

    /// <summary>A restart inside the game lies between a question and its answer, which brings one feature of many.</summary>
    [Fact]
    public void AnAnswerThatComesAfterARestartCostsNoFeature()
    {
        // The answer takes 300, and lies between the new engine and the cache that this one reads.
        const int FramesUntilRestart = 298;
        var services = _game.StartFakeServices();
        _game.ReturnAt(9);
        var delivered = DeliveredFeatures;
        _game.Close();
        services.PublishFeature(RemoteFeatures.RewardedEnergy.Key, 33);
        _game.UsesThreads = true;
        GameBoot.StartGame();
        services.ReceivedRequests.Clear();
        bool IsAsked(string question) => services.ReceivedRequests.Exists(request => request.Url.Contains($"/api/{question}/"));
        _game.RunUntil(() => IsAsked("check"));
        services.ConfigurationState = ServiceState.Slow;
        _game.RunUntil(() => IsAsked("features"));
        _game.RunFrames(FramesUntilRestart);
        _game.Master.RestartApp();
        _game.RunFrames(10);
        _game.RunUntil(() => _game.AcceptsInput);

        services.ConfigurationState = ServiceState.Well;
        _game.Restart();
        Assert.Equal(delivered + 1, DeliveredFeatures);
    }

    [Fact]
    public void AGameThatIsStartedAnewAndLosesItsLineComesBack()
    {
        _game.StartFakeServices();
        _game.UsesThreads = true;
        _game.ReturnAt(9);
        _game.Merge();
        _game.Master.RestartApp();
        _game.RunFrames(10);
        _game.RunUntil(() => _game.AcceptsInput);
        var board = _game.DescribeState();

        Device.IsOnline = false;
        _game.RunFor(1);
        _game.Restart();
        Device.IsOnline = true;
        _game.RunFor(1);
        Assert.Equal(board, _game.DescribeState());
    }
}
