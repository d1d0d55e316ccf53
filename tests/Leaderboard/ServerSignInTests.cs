/*
 * Starts the game against in-memory servers and checks which sign-in requests it sends after lost
 * responses, server errors, moves to another address and damaged accounts. StartGame registers a
 * server that records the path of each request and passes each response through
 * _modifyServerResponse, so a test sets that function before the requests it wants to disturb. The
 * accounts in _files last across starts, while the recorded paths are cleared by each StartGame.
 * The tests of local accounts and of the choice between servers start _game directly instead.
 */
using Newtonsoft.Json.Linq;

namespace Tests.LeaderboardTests;

/// <summary>Players must always be able to sign in again, but nobody else may sign in with only the player's id.</summary>
public sealed class ServerSignInTests : IDisposable
{
    private const string ServerUrl = "https://backend.example",
        NewServerUrl = "https://backend.example.org",
        CreateAccountPath = "/user/create",
        LoginPath = "/user/login";

    private readonly HeadlessGame _game = new();
    /// <summary>
    /// Each StartGame creates a new server on this same object, so accounts survive a restart of
    /// the game and a change of address. Clearing its texts makes the next server forget the
    /// players.
    /// </summary>
    private readonly InMemoryServerFiles _files = new();
    private readonly List<string> _requestPaths = [];
    /// <summary>
    /// Receives the path and the server's real response and returns what the game gets, with null
    /// for a lost response. The server has already processed the request by then, so its files may
    /// have changed even if the game hears nothing.
    /// </summary>
    private Func<string, HttpResponse, HttpResponse?> _modifyServerResponse = (_, response) => response;

    public ServerSignInTests() => HeadlessGame.EnableGameFeatures("Leaderboard");

    private BackendAccountController BackendAccount => _game.GameRoot.BackendAccountController;

    /// <summary>
    /// The filter runs anew at each use, so it reflects the list as it is at that moment.
    /// </summary>
    private IEnumerable<string> SignInRequestPaths => _requestPaths.Where(path => path is CreateAccountPath or LoginPath);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("/user/profile", LoginPath)] // The game has already received its account.
    [InlineData(CreateAccountPath, CreateAccountPath)] // The game never received its account.
    public void IfAResponseOfTheFirstStartIsLostTheNextStartSignsInAgain(string pathOfLostResponse, string nextSignInPath)
    {
        _modifyServerResponse = (path, response) => path == pathOfLostResponse ? null : response;
        StartGame();
        // The first run ends without Close, so the next start must manage with whatever was stored
        // up to the crash.
        _game.SimulateCrash();
        _modifyServerResponse = (_, response) => response;
        StartGame();
        // StartGame has cleared the paths of the first run, so this compares the second run alone.
        // A further sign-in request, even a repeated one, would fail the test.
        Assert.Equal([nextSignInPath], SignInRequestPaths);
        Assert.True(BackendAccount.AreLeaderboardsUpToDate);
    }

    /// <summary>
    /// The three starts sign in with create, login's counterpart for a new address, then create
    /// again at the second address, and finally login back at the first. The account must survive
    /// the whole trip.
    /// </summary>
    [Fact]
    public void BothServersKnowThePlayerAfterTheGameMovesToANewServerAndBack()
    {
        StartGame();
        _game.Close();
        StartGame(NewServerUrl);
        Assert.True(BackendAccount.AreLeaderboardsUpToDate);
        // The game requests an account from the new address although _files already holds the
        // player's. The single file at the end shows that this request did not add a second one.
        Assert.Equal(CreateAccountPath, Assert.Single(SignInRequestPaths));
        _game.Close();
        StartGame();
        Assert.True(BackendAccount.AreLeaderboardsUpToDate);
        Assert.Equal(LoginPath, Assert.Single(SignInRequestPaths));
        // Both servers use the same files.
        Assert.Single(_files.TextsByFileName);
    }

    [Theory]
    [InlineData(404)] // The account is unknown.
    [InlineData(401)] // The account's key is wrong.
    public void IfTheServerNoLongerKnowsThePlayerTheGameRequestsOneNewAccount(int status) =>
        AssertSignInRequestsAfterError(status, LoginPath, CreateAccountPath);

    [Theory]
    [InlineData(403)] // The request is forbidden.
    [InlineData(429)] // There were too many requests.
    [InlineData(500)] // The server has an internal error.
    [InlineData(0)] // The response got lost.
    public void AnyOtherSignInErrorDoesNotMakeTheGameRequestANewAccount(int status) => AssertSignInRequestsAfterError(status, LoginPath);

    /// <summary>
    /// Uses three starts: the first obtains an account, the second gets the error status for its
    /// sign-in requests, and the third meets a working server with empty storage. The expected
    /// paths concern the second start and must match in order and number.
    /// </summary>
    private void AssertSignInRequestsAfterError(int status, params string[] expectedPaths)
    {
        StartGame();
        var token = BackendAccount.CurrentBackendToken;
        _game.Close();
        // Creating an account fails with the same status as logging in. With 404 the expected
        // paths are login, then create, so the test also shows that the game does not keep
        // requesting accounts after the second refusal.
        _modifyServerResponse = (path, response) => path is LoginPath or CreateAccountPath ? new(status) : response;
        StartGame();
        Assert.Equal(expectedPaths, SignInRequestPaths);
        // The failed sign-in must not cost the player her token, whichever status came back.
        Assert.Equal(token, BackendAccount.CurrentBackendToken);

        // From here on the server really has no account for the player, so up-to-date leaderboards
        // after the next start mean that the game got itself registered again.
        _files.TextsByFileName.Clear();
        _game.Close();
        _modifyServerResponse = (_, response) => response;
        StartGame();
        Assert.True(BackendAccount.AreLeaderboardsUpToDate);
    }

    [Fact]
    public void AnAccountDeletionCanBeRepeatedIfItsResponseWasLost()
    {
        StartGame();
        _modifyServerResponse = (path, response) => path == "/user/clear" ? null : response;
        // The response gets lost, so the game treats the deletion as failed.
        Assert.False(_game.RunUntilCompleted(_game.GameRoot.CloudSaves.DeleteCloudData(AuthType.PASSWORD, "")));
        // The deletion did take effect on the server, since only its response was dropped.
        Assert.Empty(_files.TextsByFileName);
        _modifyServerResponse = (_, response) => response;
        // The account is already gone now, and the server must still report success, or the player
        // could never complete the deletion.
        Assert.True(_game.RunUntilCompleted(_game.GameRoot.CloudSaves.DeleteCloudData(AuthType.PASSWORD, "")));
        Assert.Empty(_files.TextsByFileName);
    }

    /// <summary>Without a configured server, the game uses a local one.</summary>
    [Fact]
    public void ThePlayerKeepsHerLocalAccountIfTheAccountFileIsLost() =>
        AssertPlayerKeepsDamagedLocalAccount(() => PlayerDataFiles.Delete("account.json"));

    /// <summary>Accounts of earlier versions have no key.</summary>
    [Fact]
    public void ThePlayerKeepsHerLocalAccountIfItHasNoKey() => AssertPlayerKeepsDamagedLocalAccount(RemoveSecretKeyFromAccount);

    [Fact]
    public void ThePlayerKeepsHerLocalAccountIfItHasNeitherKeyNorToken() =>
        AssertPlayerKeepsDamagedLocalAccount(() =>
        {
            RemoveSecretKeyFromAccount();
            // The file is read again after the key was removed. A copy parsed earlier would write
            // the key back.
            var secrets = JObject.Parse(PlayerDataFiles.ReadSecretText("account.json")!);
            secrets["token"] = "";
            PlayerDataFiles.WriteSecretText("account.json", $"{secrets}");
        });

    /// <summary>
    /// Removes both halves of the key: "key" from the player's secret file and "key_hash" from the
    /// server's file. Single throws unless exactly one account file exists, so this must run after
    /// a start that created one.
    /// </summary>
    private static void RemoveSecretKeyFromAccount()
    {
        var secrets = JObject.Parse(PlayerDataFiles.ReadSecretText("account.json")!);
        secrets.Remove("key");
        PlayerDataFiles.WriteSecretText("account.json", $"{secrets}");
        var serverFile = "town/" + PlayerDataFiles.ListFileNames("town/").Single();
        var account = JObject.Parse(PlayerDataFiles.ReadText(serverFile)!);
        account.Remove("key_hash");
        PlayerDataFiles.WriteText(serverFile, $"{account}");
    }

    /// <summary>
    /// Renames the player, damages the account while the game is closed, and renames her again
    /// after a restart. The second renaming shows that the account still accepts changes, and the
    /// single file in the town folder shows that no second account replaced it.
    /// </summary>
    private void AssertPlayerKeepsDamagedLocalAccount(Action damageAccount)
    {
        _game.Start().RunFor(1);
        Assert.True(_game.RunUntilCompleted(BackendAccount.ChangePlayerName("Rosie")).IsSuccess);
        _game.Close();
        damageAccount();
        _game.Start().RunFor(1);
        Assert.True(BackendAccount.AreLeaderboardsUpToDate);
        Assert.True(_game.RunUntilCompleted(BackendAccount.ChangePlayerName("Rosalie")).IsSuccess);
        Assert.Single(PlayerDataFiles.ListFileNames("town/"));
    }

    [Fact]
    public void TheNewServerIsAlwaysUsedIfNoOldServerIsConfigured()
    {
        // The remote switch is off, so it cannot be the reason why the new server is used.
        StartGameWithNewAndOldServer(newServerUrl: NewServerUrl, oldServerUrl: "", isNewServerChosenByRemoteConfig: false);
        Assert.True(BackendApiConfig.UsesNewBackend());
        Assert.Equal(NewServerUrl, BackendApiConfig.GetBackendUrl());
    }

    [Fact]
    public void TheOldServerIsAlwaysUsedIfNoNewServerIsConfigured()
    {
        // The remote switch is on and must have no effect without a new server to switch to.
        StartGameWithNewAndOldServer(newServerUrl: "", oldServerUrl: ServerUrl, isNewServerChosenByRemoteConfig: true);
        Assert.False(BackendApiConfig.UsesNewBackend());
        Assert.Equal(ServerUrl, BackendApiConfig.GetBackendUrl());
    }

    [Theory]
    [InlineData(false, ServerUrl)]
    [InlineData(true, NewServerUrl)]
    public void TheRemoteConfigChoosesBetweenTheOldAndTheNewServer(bool isNewServerChosenByRemoteConfig, string usedServer)
    {
        StartGameWithNewAndOldServer(newServerUrl: NewServerUrl, oldServerUrl: ServerUrl, isNewServerChosenByRemoteConfig);
        Assert.Equal(isNewServerChosenByRemoteConfig, BackendApiConfig.UsesNewBackend());
        Assert.Equal(usedServer, BackendApiConfig.GetBackendUrl());
    }

    /// <summary>The remote config contains the switch for the new server only if it is on.</summary>
    private void StartGameWithNewAndOldServer(string newServerUrl, string oldServerUrl, bool isNewServerChosenByRemoteConfig)
    {
        // The description "New" also serves as a marker by which the last line recognises that
        // this config has arrived.
        var config = new JObject { ["max_version"] = "1.0.0", ["update_desc"] = "New" };
        if (isNewServerChosenByRemoteConfig)
            config["use_new_leaderboard"] = true;
        // The config and both addresses have to be in place before the game starts, because the
        // start is what the tests observe.
        _game.StartFakeOnlineServices().PublishRemoteFeature(RemoteFeatures.MainSwitches.Key, config);
        AppSettings.SettingOverridesByName["BackendAddress"] = newServerUrl;
        AppSettings.SettingOverridesByName["OldBackendAddress"] = oldServerUrl;
        _game.Start().RunFor(3);
        // Without this check, a test that expects the old server could pass merely because the
        // config was never received.
        Assert.Equal("New", RemoteFeatures.MainSwitches.Value.update_desc);
    }

    private void StartGame(string serverUrl = ServerUrl)
    {
        AppSettings.SettingOverridesByName["BackendAddress"] = serverUrl;
        // A new server object takes over the accounts left by the previous one.
        var town = _files.CreateServer();
        _requestPaths.Clear();
        // The slash ends the host name, which matters because the text of ServerUrl is also the
        // beginning of NewServerUrl.
        Http.AddLocalServer(serverUrl + "/", request =>
        {
            var path = request.Url[serverUrl.Length..];
            _requestPaths.Add(path);
            return _modifyServerResponse(path, town.RespondToRequest(request with { Url = path }));
        });
        _game.Start().RunFor(8);
    }
}
