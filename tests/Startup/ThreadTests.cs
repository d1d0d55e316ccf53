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
        var services = _game.OpenServices();
        _game.ReturnAt(9);
        var delivered = DeliveredFeatures;
        _game.Close();
        services.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _game.HasThreads = true;
        GameBoot.Start();
        services.Requests.Clear();
        bool IsAsked(string question) => services.Requests.Exists(request => request.Url.Contains($"/api/{question}/"));
        _game.StepUntil(() => IsAsked("check"));
        services.Configuration = ServiceMood.Slow;
        _game.StepUntil(() => IsAsked("features"));
        _game.Frames(FramesUntilRestart);
        _game.Master.RestartApp();
        _game.Frames(10);
        _game.StepUntil(() => _game.TakesInput);

        services.Configuration = ServiceMood.Well;
        _game.Reopen();
        Assert.Equal(delivered + 1, DeliveredFeatures);
    }

    [Fact]
    public void AGameThatIsStartedAnewAndLosesItsLineComesBack()
    {
        _game.OpenServices();
        _game.HasThreads = true;
        _game.ReturnAt(9);
        _game.Merge();
        _game.Master.RestartApp();
        _game.Frames(10);
        _game.StepUntil(() => _game.TakesInput);
        var board = _game.Show();

        Device.IsOnline = false;
        _game.Step(1);
        _game.Reopen();
        Device.IsOnline = true;
        _game.Step(1);
        Assert.Equal(board, _game.Show());
    }
}
