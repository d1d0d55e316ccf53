using Newtonsoft.Json.Linq;

namespace Tests.LeaderboardTests;

/// <summary>
/// Responses get lost, and servers move or lose accounts. The player must always be able to sign in again, but nobody else who only knows
/// her id.
/// </summary>
public sealed class ServerSignInTests : IDisposable
{
    private const string ServerUrl = "https://backend.example",
        NewServerUrl = "https://backend.example.org",
        CreateAccountPath = "/user/create",
        LoginPath = "/user/login";

    private readonly HeadlessGame _game = new();
    private readonly InMemoryServerFiles _files = new();
    private readonly List<string> _requests = [];
    private Func<string, HttpResponse, HttpResponse?> _changeResponse = (_, response) => response;

    public ServerSignInTests() => HeadlessEngine.EnableFeatures("Leaderboard");

    private LeaderboardController Leaderboard => _game.Master.LeaderboardController;

    private IEnumerable<string> SignInRequestPaths => _requests.Where(path => path is CreateAccountPath or LoginPath);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("/user/profile", LoginPath)]
    [InlineData(CreateAccountPath, CreateAccountPath)]
    public void IfAResponseOfTheFirstStartIsLostTheNextStartSignsInAgain(string lost, string next)
    {
        _changeResponse = (path, response) => path == lost ? null : response;
        Start();
        _game.SimulateCrash();
        _changeResponse = (_, response) => response;
        Start();
        Assert.Equal([next], SignInRequestPaths);
        Assert.True(Leaderboard.AreLeaderboardsUpToDate);
    }

    [Fact]
    public void WhenTheGameMovesToANewServerAndBackBothKnowThePlayer()
    {
        Start();
        _game.Close();
        Start(NewServerUrl);
        Assert.True(Leaderboard.AreLeaderboardsUpToDate);
        Assert.Equal(CreateAccountPath, Assert.Single(SignInRequestPaths));
        _game.Close();
        Start();
        Assert.True(Leaderboard.AreLeaderboardsUpToDate);
        Assert.Equal(LoginPath, Assert.Single(SignInRequestPaths));
        Assert.Single(_files.TextsByFileName);
    }

    /// <summary>A new account is created once, and only if the status says that the server does not know the player.</summary>
    [Theory]
    [InlineData(404, true)]
    [InlineData(401, true)]
    [InlineData(403, false)]
    [InlineData(429, false)]
    [InlineData(500, false)]
    [InlineData(0, false)]
    public void APlayerWhomTheServerNoLongerKnowsGetsANewAccount(int status, bool signsUp)
    {
        Start();
        var token = Leaderboard.Token;
        _game.Close();
        _changeResponse = (path, response) => path is LoginPath or CreateAccountPath ? new(status) : response;
        Start();
        Assert.Equal(signsUp ? [LoginPath, CreateAccountPath] : [LoginPath], SignInRequestPaths);
        Assert.Equal(token, Leaderboard.Token);

        _files.TextsByFileName.Clear();
        _game.Close();
        _changeResponse = (_, response) => response;
        Start();
        Assert.True(Leaderboard.AreLeaderboardsUpToDate);
    }

    [Fact]
    public void AnAccountDeletionCanBeRepeatedIfItsResponseWasLost()
    {
        Start();
        _changeResponse = (path, response) => path == "/user/clear" ? null : response;
        Assert.False(_game.RunUntilCompleted(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        Assert.Empty(_files.TextsByFileName);
        _changeResponse = (_, response) => response;
        Assert.True(_game.RunUntilCompleted(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        Assert.Empty(_files.TextsByFileName);
    }

    /// <summary>Without a configured server the game has its own, which keeps its data beside the save.</summary>
    [Theory]
    [InlineData("key")]
    [InlineData("token")]
    [InlineData("file")]
    public void ThePlayerKeepsHerLocalAccountAfterLosingHerKeyTokenOrFile(string lost)
    {
        _game.Start().RunFor(1);
        Assert.True(_game.RunUntilCompleted(Leaderboard.UpdateUserName("Rosie")).IsSuccess);
        _game.Close();
        var secrets = JObject.Parse(DataFiles.ReadSecret("account.json")!);
        if (lost == "file")
            DataFiles.Delete("account.json");
        else
        {
            // Accounts of earlier versions have no key.
            secrets.Remove("key");
            if (lost == "token")
                secrets["token"] = "";
            DataFiles.WriteSecret("account.json", $"{secrets}");
            var town = "town/" + DataFiles.ListFileNames("town/").Single();
            var account = JObject.Parse(DataFiles.ReadText(town)!);
            account.Remove("key_hash");
            DataFiles.WriteText(town, $"{account}");
        }
        _game.Start().RunFor(1);
        Assert.True(Leaderboard.AreLeaderboardsUpToDate);
        Assert.True(_game.RunUntilCompleted(Leaderboard.UpdateUserName("Rosalie")).IsSuccess);
        Assert.Single(DataFiles.ListFileNames("town/"));
    }

    /// <summary>There are an old and a new server. The configuration of the update notice may choose between them.</summary>
    [Theory]
    [InlineData("BackendAddress", "", true)]
    [InlineData("OldBackendAddress", ", \"use_new_leaderboard\": true", false)]
    [InlineData("both", "", false)]
    [InlineData("both", ", \"use_new_leaderboard\": true", true)]
    public void TheConfigurationChoosesBetweenTwoServersAndASingleServerIsAlwaysUsed(string setting, string choice, bool isNew)
    {
        _game
            .StartFakeServices()
            .PublishFeature(
                RemoteFeatures.MainSwitches.Key,
                JToken.Parse($$"""{ "max_version": "1.0.0", "update_desc": "New"{{choice}} }""")
            );
        Settings.OverriddenValues["BackendAddress"] = setting == "OldBackendAddress" ? "" : NewServerUrl;
        Settings.OverriddenValues["OldBackendAddress"] = setting == "BackendAddress" ? "" : ServerUrl;
        _game.Start().RunFor(3);
        Assert.Equal("New", RemoteFeatures.MainSwitches.Value.update_desc);
        Assert.Equal((isNew, isNew ? NewServerUrl : ServerUrl), (ApiConfig.UsesNewBackend(), ApiConfig.GetBackendUrl()));
    }

    private void Start(string address = ServerUrl)
    {
        Settings.OverriddenValues["BackendAddress"] = address;
        var town = _files.CreateServer();
        _requests.Clear();
        Http.AddLocalServer(address + "/", request =>
        {
            var path = request.Url[address.Length..];
            _requests.Add(path);
            return _changeResponse(path, town.ProcessRequest(request with { Url = path }));
        });
        _game.Start().RunFor(8);
    }
}
