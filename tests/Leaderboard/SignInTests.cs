using Newtonsoft.Json.Linq;

namespace Tests.LeaderboardTests;

/// <summary>Answers get lost, servers move and forget. Nobody is shut out by that, though a server gives nothing to whoever only knows her id.</summary>
public sealed class SignInTests : IDisposable
{
    private const string Address = "https://backend.example",
        NewAddress = "https://backend.example.org";

    private readonly PlayedGame _game = new();

    public SignInTests() => Bench.AlsoRun("Leaderboard");

    public void Dispose() => _game.Dispose();

    /// <summary>The notice of an update need not say which generation of the server is asked.</summary>
    [Theory]
    [InlineData("BackendAddress", "", true)]
    [InlineData("OldBackendAddress", ", \"use_new_leaderboard\": true", false)]
    [InlineData("both", "", false)]
    [InlineData("both", ", \"use_new_leaderboard\": true", true)]
    public void OfTwoGenerationsTheConfigurationChoosesAndOneIsAskedWhateverItSays(string setting, string choice, bool isNew)
    {
        _game.OpenServices().Publish(Features.Main.Key, JToken.Parse($$"""{ "max_version": "1.0.0", "update_desc": "New"{{choice}} }"""));
        Settings.Overrides["BackendAddress"] = setting == "OldBackendAddress" ? "" : NewAddress;
        Settings.Overrides["OldBackendAddress"] = setting == "BackendAddress" ? "" : Address;
        _game.Start().Step(3);
        Assert.Equal("New", Features.Main.Value.update_desc);
        Assert.Equal((isNew, isNew ? NewAddress : Address), (ApiConfig.IsUseNewLeaderboard(), ApiConfig.GetBaseUrl()));
    }
}
