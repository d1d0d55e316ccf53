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
    public void IfAResponseOfTheFirstStartIsLostTheNextStartSignsInAgain(string pathOfLostResponse, string nextSignInPath)
    {
        _changeResponse = (path, response) => path == pathOfLostResponse ? null : response;
        Start();
        _game.SimulateCrash();
        _changeResponse = (_, response) => response;
        Start();
        Assert.Equal([nextSignInPath], SignInRequestPaths);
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

    [Theory]
    [InlineData(404)]
    [InlineData(401)]
    public void IfTheServerNoLongerKnowsThePlayerTheGameAsksOnceForANewAccount(int status) =>
        AssertSignInRequestsAfterError(status, LoginPath, CreateAccountPath);

    [Theory]
    [InlineData(403)]
    [InlineData(429)]
    [InlineData(500)]
    [InlineData(0)]
    public void AfterAnyOtherErrorTheGameDoesNotAskForANewAccount(int status) => AssertSignInRequestsAfterError(status, LoginPath);

    private void AssertSignInRequestsAfterError(int status, params string[] expectedPaths)
    {
        Start();
        var token = Leaderboard.Token;
        _game.Close();
        _changeResponse = (path, response) => path is LoginPath or CreateAccountPath ? new(status) : response;
        Start();
        Assert.Equal(expectedPaths, SignInRequestPaths);
        Assert.Equal(token, Leaderboard.Token);

        // The next start succeeds, even if the server has lost all accounts.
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
    [Fact]
    public void ThePlayerKeepsHerLocalAccountIfTheAccountFileIsLost() =>
        AssertLocalAccountIsKeptAfter(() => DataFiles.Delete("account.json"));

    /// <summary>Accounts of earlier versions have no key.</summary>
    [Fact]
    public void ThePlayerKeepsHerLocalAccountIfItHasNoKey() => AssertLocalAccountIsKeptAfter(RemoveKey);

    [Fact]
    public void ThePlayerKeepsHerLocalAccountIfItHasNeitherKeyNorToken() =>
        AssertLocalAccountIsKeptAfter(() =>
        {
            RemoveKey();
            var secrets = JObject.Parse(DataFiles.ReadSecret("account.json")!);
            secrets["token"] = "";
            DataFiles.WriteSecret("account.json", $"{secrets}");
        });

    private static void RemoveKey()
    {
        var secrets = JObject.Parse(DataFiles.ReadSecret("account.json")!);
        secrets.Remove("key");
        DataFiles.WriteSecret("account.json", $"{secrets}");
        var serverFile = "town/" + DataFiles.ListFileNames("town/").Single();
        var account = JObject.Parse(DataFiles.ReadText(serverFile)!);
        account.Remove("key_hash");
        DataFiles.WriteText(serverFile, $"{account}");
    }

    private void AssertLocalAccountIsKeptAfter(Action damageAccount)
    {
        _game.Start().RunFor(1);
        Assert.True(_game.RunUntilCompleted(Leaderboard.UpdateUserName("Rosie")).IsSuccess);
        _game.Close();
        damageAccount();
        _game.Start().RunFor(1);
        Assert.True(Leaderboard.AreLeaderboardsUpToDate);
        Assert.True(_game.RunUntilCompleted(Leaderboard.UpdateUserName("Rosalie")).IsSuccess);
        Assert.Single(DataFiles.ListFileNames("town/"));
    }

    [Fact]
    public void ASingleConfiguredServerIsAlwaysUsed()
    {
        StartWithServers(newServer: NewServerUrl, oldServer: "", usesNewLeaderboard: false);
        Assert.True(ApiConfig.UsesNewBackend());
        Assert.Equal(NewServerUrl, ApiConfig.GetBackendUrl());
    }

    [Fact]
    public void ASingleOldServerIsAlwaysUsed()
    {
        StartWithServers(newServer: "", oldServer: ServerUrl, usesNewLeaderboard: true);
        Assert.False(ApiConfig.UsesNewBackend());
        Assert.Equal(ServerUrl, ApiConfig.GetBackendUrl());
    }

    [Theory]
    [InlineData(false, ServerUrl)]
    [InlineData(true, NewServerUrl)]
    public void TheRemoteConfigChoosesBetweenTheOldAndTheNewServer(bool usesNewLeaderboard, string usedServer)
    {
        StartWithServers(newServer: NewServerUrl, oldServer: ServerUrl, usesNewLeaderboard);
        Assert.Equal(usesNewLeaderboard, ApiConfig.UsesNewBackend());
        Assert.Equal(usedServer, ApiConfig.GetBackendUrl());
    }

    /// <summary>Starts with a remote config that contains the choice of the server only if it is the new one.</summary>
    private void StartWithServers(string newServer, string oldServer, bool usesNewLeaderboard)
    {
        var config = new JObject { ["max_version"] = "1.0.0", ["update_desc"] = "New" };
        if (usesNewLeaderboard)
            config["use_new_leaderboard"] = true;
        _game.StartFakeServices().PublishFeature(RemoteFeatures.MainSwitches.Key, config);
        Settings.OverriddenValues["BackendAddress"] = newServer;
        Settings.OverriddenValues["OldBackendAddress"] = oldServer;
        _game.Start().RunFor(3);
        // The remote config has arrived.
        Assert.Equal("New", RemoteFeatures.MainSwitches.Value.update_desc);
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
