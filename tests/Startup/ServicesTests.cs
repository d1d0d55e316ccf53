/*
 * Times a normal start until the game accepts input, then a start whose services are slow, silent
 * or failing, and allows only a small difference. A last start with working services shows that
 * the feature value, the attribution and the reports of the disturbed start still arrive. Existing
 * players get one extra start beforehand, so that restarts are compared with restarts.
 */
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

/// <summary>The makers' services may be away, late or broken; the game is not.</summary>
public sealed class ServicesTests : IDisposable
{
    private readonly HeadlessGame _game = new(hasTutorials: true);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(ServiceState.Slow, false)]
    [InlineData(ServiceState.Silent, false)]
    [InlineData(ServiceState.Failing, false)]
    [InlineData(ServiceState.Slow, true)]
    [InlineData(ServiceState.Silent, true)]
    [InlineData(ServiceState.Failing, true)]
    public void AStartWaitsForNoneAndTheNextHasEverything(ServiceState mood, bool isNewPlayer)
    {
        var usual = Start();
        if (!isNewPlayer)
            usual = Restart();

        using var game = new HeadlessGame(hasTutorials: true);
        var services = game.StartFakeServices();
        if (!isNewPlayer)
        {
            Start();
            game.Close();
        }
        services.SetAllStates(mood);
        services.PublishFeature(RemoteFeatures.RewardedEnergy.Key, 33);
        (services.AttributionData["af_status"], services.AttributionData["media_source"]) = ("Non-organic", "a magazine");
        // The disturbed start may take at most half a second longer than the usual one, and a
        // shorter time fails too.
        Assert.InRange(Start() - usual, 0, 0.5);
        game.RunFor(2);

        game.Close();
        services.SetAllStates(ServiceState.Well);
        Start();
        Assert.Equal(33, RemoteFeatures.RewardedEnergy.Value);
        Assert.Equal(("US", "US"), ($"{UserAttributes.GetAttribute("country")}", $"{UserAttributes.GetAttribute("install_country")}"));
        UserAttributes.SetCountry("FR");
        Assert.Equal(("FR", "US"), ($"{UserAttributes.GetAttribute("country")}", $"{UserAttributes.GetAttribute("install_country")}"));
        // An existing player had a start before the attribution data was set, so the first answer,
        // Organic, must stay.
        Assert.Equal(isNewPlayer ? "a magazine" : "Organic", $"{UserAttributes.GetAttribute("media_source")}");
        game.RunFor(130);
        // A slow service gets a lot of reports twice.
        var summaries = services
            .ReceivedReports.DistinctBy(report => report.event_id)
            .Where(report => report.event_name == "session_start_summary");
        // A new player has the disturbed and the last start; an existing one also has the start
        // before them.
        Assert.Equal(isNewPlayer ? 2 : 3, summaries.Count());

        double Restart()
        {
            _game.Close();
            return Start();
        }
    }

    private double Start()
    {
        GameBoot.StartGame();
        _game.RunUntil(() => _game.AcceptsInput);
        return Time.RealSeconds;
    }
}
