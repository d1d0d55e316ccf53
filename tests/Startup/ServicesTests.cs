using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

/// <summary>The makers' services may be away, late or broken; the game is not.</summary>
public sealed class ServicesTests : IDisposable
{
    private readonly HeadlessGame _game = new(lessons: true);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(ServiceMood.Slow, false)]
    [InlineData(ServiceMood.Silent, false)]
    [InlineData(ServiceMood.Failing, false)]
    [InlineData(ServiceMood.Slow, true)]
    [InlineData(ServiceMood.Silent, true)]
    [InlineData(ServiceMood.Failing, true)]
    public void AStartWaitsForNoneAndTheNextHasEverything(ServiceMood mood, bool isNewPlayer)
    {
        var usual = Start();
        if (!isNewPlayer)
            usual = Restart();

        using var game = new HeadlessGame(lessons: true);
        var services = game.OpenServices();
        if (!isNewPlayer)
        {
            Start();
            game.Close();
        }
        services.SetAll(mood);
        services.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        (services.Source["af_status"], services.Source["media_source"]) = ("Non-organic", "a magazine");
        Assert.InRange(Start() - usual, 0, 0.5);
        game.Step(2);

        game.Close();
        services.SetAll(ServiceMood.Well);
        Start();
        Assert.Equal(33, RemoteFeatures.RewardedEnergy.Value);
        Assert.Equal(("US", "US"), ($"{UserAttributes.GetAttribute("country")}", $"{UserAttributes.GetAttribute("install_country")}"));
        UserAttributes.SetCountry("FR");
        Assert.Equal(("FR", "US"), ($"{UserAttributes.GetAttribute("country")}", $"{UserAttributes.GetAttribute("install_country")}"));
        Assert.Equal(isNewPlayer ? "a magazine" : "Organic", $"{UserAttributes.GetAttribute("media_source")}");
        game.Step(130);
        // A slow service gets a lot of reports twice.
        var summaries = services
            .Reports.DistinctBy(report => report.event_id)
            .Where(report => report.event_name == "session_start_summary");
        Assert.Equal(isNewPlayer ? 2 : 3, summaries.Count());

        double Restart()
        {
            _game.Close();
            return Start();
        }
    }

    private double Start()
    {
        GameBoot.Start();
        _game.StepUntil(() => _game.TakesInput);
        return Time.RealNow;
    }
}
