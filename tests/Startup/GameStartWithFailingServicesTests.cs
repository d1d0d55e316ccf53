/*
 * Checks that slow, silent or failing online services do not delay a start, and that the next
 * start catches up on what they could not deliver. A game without services gives the normal
 * duration, and a second game with fake services is measured against it. Then the services
 * recover, and a further start must show the published config, the country and the attribution.
 */
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

public sealed class GameStartWithFailingServicesTests
{
    [Theory]
    [InlineData(FakeOnlineServiceState.Slow, false)]
    [InlineData(FakeOnlineServiceState.Silent, false)]
    [InlineData(FakeOnlineServiceState.Failing, false)]
    [InlineData(FakeOnlineServiceState.Slow, true)]
    [InlineData(FakeOnlineServiceState.Silent, true)]
    [InlineData(FakeOnlineServiceState.Failing, true)]
    public void AStartDoesNotWaitForFailingServicesAndTheNextStartUsesTheirData(FakeOnlineServiceState state, bool isNewPlayer)
    {
        using var gameWithoutServices = new HeadlessGame(hasTutorials: true);
        var normalStartSeconds = StartAndMeasureSeconds(gameWithoutServices);
        if (!isNewPlayer)
        {
            // A returning player is compared with a second start, as a first start may take a
            // different time.
            gameWithoutServices.Close();
            normalStartSeconds = StartAndMeasureSeconds(gameWithoutServices);
        }

        using var game = new HeadlessGame(hasTutorials: true);
        var services = game.StartFakeOnlineServices();
        if (!isNewPlayer)
        {
            StartAndMeasureSeconds(game);
            game.Close();
        }
        // For a returning player this comes after one start with working services, for a new
        // player before the very first start.
        services.SetAllServiceStates(state);
        services.PublishRemoteFeature(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        (services.AttributionData["af_status"], services.AttributionData["media_source"]) = ("Non-organic", "a magazine");
        Assert.InRange(StartAndMeasureSeconds(game) - normalStartSeconds, 0, 0.5);
        game.RunFor(2);

        game.Close();
        services.SetAllServiceStates(FakeOnlineServiceState.Well);
        StartAndMeasureSeconds(game);
        Assert.Equal(33, RemoteFeatures.EnergyPerRewardedAd.Value);
        Assert.Equal("US", $"{UserAttributes.Current.GetAttribute("country")}");
        Assert.Equal("US", $"{UserAttributes.Current.GetAttribute("install_country")}");
        // The country of the installation stays the same when the player's country changes.
        UserAttributes.Current.SetCountry("FR");
        Assert.Equal("FR", $"{UserAttributes.Current.GetAttribute("country")}");
        Assert.Equal("US", $"{UserAttributes.Current.GetAttribute("install_country")}");
        // The returning player was attributed during the first start, before the source changed,
        // and keeps that result. The new player gets the attribution only now.
        Assert.Equal(isNewPlayer ? "a magazine" : "Organic", $"{UserAttributes.Current.GetAttribute("media_source")}");
        game.RunFor(130);
        // A slow service receives many reports twice.
        var summaries = services
            .ReceivedReports.DistinctBy(report => report.event_id)
            .Where(report => report.event_name == "session_start_summary");
        // One summary for each start with services: two for a new player, three for a returning
        // one. Those sent during the failure must arrive late but not be lost.
        Assert.Equal(isNewPlayer ? 2 : 3, summaries.Count());
    }

    private static double StartAndMeasureSeconds(HeadlessGame game)
    {
        GameBoot.StartGame();
        game.RunUntil(() => game.AcceptsInput);
        // No start time is subtracted, so this relies on RealSeconds counting from the start of
        // the simulated process.
        return Time.RealSeconds;
    }
}
