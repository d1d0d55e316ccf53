/*
 * Plays first starts, crashes, moves and refusals against a server in memory and compares the
 * sign-in paths the game sends. Start sets the address, opens a server on the shared _files,
 * empties _requests and runs the game, so SignIns shows the latest start. Answers pass through
 * _answer, which a test replaces before the requests it wants to spoil. The last two tests call
 * _game.Start themselves, one to use the town in the game's own data and one to choose between two
 * addresses.
 */
using Newtonsoft.Json.Linq;

namespace Tests.LeaderboardTests;

/// <summary>Answers get lost, servers move and forget. Nobody is shut out by that, though a server gives nothing to whoever only knows her id.</summary>
public sealed class SignInTests : IDisposable
{
    private const string Address = "https://backend.example",
        NewAddress = "https://backend.example.org",
        Create = "/user/create",
        Login = "/user/login";

    private readonly HeadlessGame _game = new();
    private readonly InMemoryServerFiles _files = new();
    private readonly List<string> _requests = [];
    /// <summary>
    /// Called after the server has done its work, so null loses the answer but not the effect of
    /// the request.
    /// </summary>
    private Func<string, HttpResponse, HttpResponse?> _answer = (_, answer) => answer;

    public SignInTests() => HeadlessEngine.EnableFeatures("Leaderboard");

    private LeaderboardController Leaderboard => _game.Master.LeaderboardController;

    private IEnumerable<string> SignIns => _requests.Where(path => path is Create or Login);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("/user/profile", Login)]
    [InlineData(Create, Create)]
    public void AFirstStartThatEndsBeforeItsAnswersIsMadeUpForByTheNext(string lost, string next)
    {
        _answer = (path, answer) => path == lost ? null : answer;
        Start();
        _game.SimulateCrash();
        _answer = (_, answer) => answer;
        Start();
        // Losing the profile answer leads to a login, as the account had arrived. Losing the
        // create answer leads to another create.
        Assert.Equal([next], SignIns);
        Assert.True(Leaderboard.HasCurrentLeaderboards);
    }

    [Fact]
    public void AServerThatMovesKnowsHerAndSoDoesTheOneBefore()
    {
        Start();
        _game.Close();
        Start(NewAddress);
        // A create is sent to the new address even though the files already hold her account. The
        // last assertion requires that it still leaves one file.
        Assert.Equal((true, Create), (Leaderboard.HasCurrentLeaderboards, Assert.Single(SignIns)));
        _game.Close();
        Start();
        Assert.Equal((true, Login), (Leaderboard.HasCurrentLeaderboards, Assert.Single(SignIns)));
        Assert.Single(_files.TextsByFileName);
    }

    /// <summary>Each refusal is answered once, and only those that say that the server doesn't know her.</summary>
    [Theory]
    [InlineData(404, true)]
    [InlineData(401, true)]
    [InlineData(403, false)]
    [InlineData(429, false)]
    [InlineData(500, false)]
    [InlineData(0, false)]
    public void WhomTheServerNoLongerKnowsSignsUpAnew(int status, bool signsUp)
    {
        // This start gives her the account and token that the refused start below must preserve.
        Start();
        var token = Leaderboard.Token;
        _game.Close();
        // Both paths get the status, so a refused login cannot be hidden by a create that
        // succeeds.
        _answer = (path, answer) => path is Login or Create ? new(status) : answer;
        Start();
        // For 404 the game sends a login and one create and then stops. For 500 the login stays
        // the only request.
        Assert.Equal(signsUp ? [Login, Create] : [Login], SignIns);
        Assert.Equal(token, Leaderboard.Token);

        // The token has outlived the refusals, but now the account is really gone from the server.
        // The game must find its way back in with honest answers.
        _files.TextsByFileName.Clear();
        _game.Close();
        _answer = (_, answer) => answer;
        Start();
        Assert.True(Leaderboard.HasCurrentLeaderboards);
    }

    [Fact]
    public void ADeletionWhoseAnswerWasLostCanBeRepeated()
    {
        Start();
        _answer = (path, answer) => path == "/user/clear" ? null : answer;
        // The game reports a failure, yet the files are empty, because the server cleared them
        // before its answer was dropped.
        Assert.False(_game.RunUntilCompleted(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        Assert.Empty(_files.TextsByFileName);
        _answer = (_, answer) => answer;
        // Clearing what is already cleared has to count as a success, otherwise a repetition could
        // not help her.
        Assert.True(_game.RunUntilCompleted(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        Assert.Empty(_files.TextsByFileName);
    }

    /// <summary>The town of a game without a server lies beside her save.</summary>
    [Theory]
    [InlineData("key")]
    [InlineData("token")]
    [InlineData("file")]
    public void InTheGameItselfNobodyLosesHerPlaceWithWhatSheHasLost(string lost)
    {
        _game.Start().RunFor(1);
        // The name needs an account that works, so this proves that there is a place to lose
        // before anything is damaged.
        Assert.True(_game.RunUntilCompleted(Leaderboard.UpdateUserName("Rosie")).IsSuccess);
        _game.Close();
        var secrets = JObject.Parse(DataFiles.ReadSecret("account.json")!);
        if (lost == "file")
            DataFiles.Delete("account.json");
        else
        {
            // As earlier versions have left both.
            secrets.Remove("key");
            // The cases build on each other: "token" loses the key as well, while "key" leaves the
            // token as it was.
            if (lost == "token")
                secrets["token"] = "";
            DataFiles.WriteSecret("account.json", $"{secrets}");
            // Single throws unless the town holds exactly one account. Its "key_hash" goes
            // together with her key, so neither side keeps a trace of it.
            var town = "town/" + DataFiles.ListFileNames("town/").Single();
            var account = JObject.Parse(DataFiles.ReadText(town)!);
            account.Remove("key_hash");
            DataFiles.WriteText(town, $"{account}");
        }
        _game.Start().RunFor(1);
        Assert.True(Leaderboard.HasCurrentLeaderboards);
        Assert.True(_game.RunUntilCompleted(Leaderboard.UpdateUserName("Rosalie")).IsSuccess);
        // A second file would mean that she was given a new account instead of her old one.
        Assert.Single(DataFiles.ListFileNames("town/"));
    }

    /// <summary>The notice of an update need not say which generation of the server is asked.</summary>
    [Theory]
    [InlineData("BackendAddress", "", true)]
    [InlineData("OldBackendAddress", ", \"use_new_leaderboard\": true", false)]
    [InlineData("both", "", false)]
    [InlineData("both", ", \"use_new_leaderboard\": true", true)]
    public void OfTwoGenerationsTheConfigurationChoosesAndOneIsAskedWhateverItSays(string setting, string choice, bool isNew)
    {
        // Only the doubled braces insert a value in this raw string, so the single ones remain
        // part of the JSON. An empty choice leaves the switch out altogether.
        _game
            .StartFakeServices()
            .PublishFeature(
                RemoteFeatures.MainSwitches.Key,
                JToken.Parse($$"""{ "max_version": "1.0.0", "update_desc": "New"{{choice}} }""")
            );
        // "both" equals neither name, so both addresses are set. Otherwise the setting names the
        // one address that is filled in, and the switch cannot choose the other.
        Settings.Overrides["BackendAddress"] = setting == "OldBackendAddress" ? "" : NewAddress;
        Settings.Overrides["OldBackendAddress"] = setting == "BackendAddress" ? "" : Address;
        _game.Start().RunFor(3);
        // Makes sure that the published notice was read, so the result below was reached with its
        // choice known.
        Assert.Equal("New", RemoteFeatures.MainSwitches.Value.update_desc);
        Assert.Equal((isNew, isNew ? NewAddress : Address), (ApiConfig.UsesNewBackend(), ApiConfig.GetBaseUrl()));
    }

    private void Start(string address = Address)
    {
        Settings.Overrides["BackendAddress"] = address;
        var town = _files.CreateServer();
        _requests.Clear();
        Http.AddLocalServer(address + "/", request =>
        {
            // The rest after the address begins with the slash, as in "/user/login", and so
            // matches the constants.
            var path = request.Url[address.Length..];
            _requests.Add(path);
            return _answer(path, town.ProcessRequest(request with { Url = path }));
        });
        _game.Start().RunFor(8);
    }
}
