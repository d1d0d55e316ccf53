using Tests.StartupTests;

namespace Tests.LeaderboardTests;

public sealed class LeaderboardPlayTests : IDisposable
{
    /// <summary>The rank of a new player, behind all others.</summary>
    private const int LastRank = 200;

    private const string TakenName = "mei_saturn";
    private const string ServerUrl = "https://backend.example";

    private readonly HeadlessGame _game = new();

    public LeaderboardPlayTests()
    {
        HeadlessEngine.EnableFeatures("Leaderboard");
        _game.Start();
    }

    private LeaderboardEntity Account => _game.Master.LeaderboardController.LeaderboardEntity;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ANewPlayerMustChooseAFreeNameBeforeTheLeaderboardOpens()
    {
        OpenLeaderboard();
        Assert.Equal(nameof(ChangeNamePopup), _game.PopupName);
        EnterName(TakenName);
        Assert.Equal(nameof(ChangeNamePopup), _game.PopupName);
        _game.Tap("ChangeNamePopup/NameField");
        for (var letter = 0; letter < TakenName.Length; letter++)
            _game.PressKey(Key.Backspace);
        EnterName("Rosie");
        Assert.Equal(nameof(LeaderboardPopup), _game.PopupName);
        Assert.Equal(("Rosie", LastRank), (Account.display_name, Account.rank));
    }

    [Fact]
    public void EachTabShowsThePlayersRankOnceAndMedalsForTheFirstThree()
    {
        OpenLeaderboardAndEnterName("Rosie");
        Assert.Contains($"{Account.rank}", GetTextsOfOwnRow());
        _game.Tap("CountryTab");
        Assert.Contains($"{Account.rank_country}", GetTextsOfOwnRow());
        var winners = Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true).FindAll(row => row.MedalPicture.Node.Active);
        Assert.Equal(3, winners.Count);
        Assert.All(winners, row => Assert.Equal($"town/medal-{row.RankText.Text}", row.MedalPicture.Sprite!.Name));

        // When the player's row is in view, the copy at the bottom disappears.
        _game.ScrollWheel("px:560,1300", -100);
        _game.RunFor(1);
        Assert.Null(HeadlessEngine.FindVisibleNode("LeaderboardPopup/OwnRow"));
        var own = Assert.Single(Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true), row => row.OwnRowBackground.Active);
        Assert.Equal("Rosie", own.PlayerNameText.Text);
    }

    [Fact]
    public void TheListKeepsItsPositionWhenItIsUpdatedAndStartsAtTheTopWhenATabIsTapped()
    {
        OpenLeaderboardAndEnterName("Rosie");
        _game.Tap("CountryTab");
        _game.ScrollWheel("px:560,1300", -100);
        _game.RunFor(1);
        var list = PopupManager.FindActivePopup<LeaderboardPopup>()!.PlayerList;
        _game.ScrollWheel("px:560,1300", 10);
        _game.RunFor(1);
        var position = list.GetNormalizedPosition();
        ReachLevel(2);
        Assert.Equal(position, list.GetNormalizedPosition(), 0.02f);

        _game.Tap("WorldTab");
        Assert.Contains(Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true), row => row.RankText.Text == "1");
        _game.ScrollWheel("px:560,1300", -100);
        _game.RunFor(1);
        Assert.True(list.GetLastVisibleRow() > 50);
        _game.Tap("WorldTab");
        _game.RunFor(0.1f);
        Assert.InRange(list.GetLastVisibleRow(), 1, 10);
    }

    [Fact]
    public void ANewLevelMovesThePlayerUp()
    {
        OpenLeaderboardAndEnterName("Rosie");
        var countryRank = Account.rank_country;
        ReachLevel(2);
        _game.RunFor(1);
        Assert.True(Account.rank < LastRank);
        Assert.True(Account.rank_country < countryRank);
        Assert.Single(Account.country_leaderboard_items!, row => row.display_name == "Rosie");
    }

    [Fact]
    public void APlayerWhoChangesHerNameIsListedOnlyUnderTheNewOne()
    {
        OpenLeaderboardAndEnterName("Rosie");
        foreach (var name in new[] { "Maisie", "Rosie" })
        {
            Assert.True(_game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName(name)).IsSuccess);
            Assert.Single(Account.country_leaderboard_items!, row => row.display_name == name);
        }
    }

    [Fact]
    public void WithoutANetworkThePlayerKeepsNameAndRankAndCanChangeTheNameLater()
    {
        OpenLeaderboardAndEnterName("Rosie");
        var rank = Account.rank;
        EventBusRaiser.SaveBoard();
        _game.RunFor(1);
        Store.Flush();
        _game.SimulateCrash();
        Device.IsOnline = false;
        _game.Start();
        OpenLeaderboard();
        Assert.Equal(("Rosie", rank), (Account.display_name, Account.rank));
        Assert.Equal(nameof(LeaderboardPopup), _game.PopupName);

        Device.IsOnline = true;
        Assert.True(_game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName("Rosalie")).IsSuccess);
        Assert.Equal("Rosalie", Account.display_name);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void TheTrophyButtonHasABadgeFromLevelTwoUntilTheLeaderboardWasOpened(int level, bool hasBadge)
    {
        _game.User.Level = level;
        _game.GoHomeAndClosePopupsUntil(() => false);
        Assert.Equal(hasBadge, HeadlessEngine.FindVisibleNode("TrophyButton/Badge") != null);
        OpenLeaderboard();
        _game.RunFor(4);
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal(hasBadge, _game.User.SeenLeaderBoardBefore);
    }

    [Fact]
    public void TokenPasswordAndKeyAreOnlyInTheAccountFile()
    {
        Store.Flush();
        string[] secrets = [Account.token, Account.password, Account.key];
        var accountFile = DataFiles.ReadSecret("account.json")!;
        Assert.All(secrets, secret => Assert.True(secret != "" && accountFile.Contains(secret)));
        foreach (
            var file in Directory.GetFiles(DataFiles.Folder, "*", SearchOption.AllDirectories).Where(file => !file.EndsWith("account.json"))
        )
        {
            var text = File.ReadAllText(file);
            Assert.All(secrets, secret => Assert.DoesNotContain(secret, text));
        }
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(DataFiles.GetPath("account.json")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void UnencryptedAccountDataOfAnOldSaveIsMovedToTheAccountFile(bool isCompressed)
    {
        const string StoreKey = "LeaderboardController",
            OldSave = "{\"token\":\"old token\",\"password\":\"old password\"}";
        Settings.OverriddenValues["OnlyFeatures"] = "Inbox";
        _game.Close();
        File.Delete(Path.Combine(_game.DataFolder, "account.json"));
        DataSaveWrapper.SaveString(StoreKey, OldSave);
        if (isCompressed)
            DataSaveWrapper.SaveString("enc_" + StoreKey, JsonUtils.Compress(OldSave));
        else
            Store.Delete("enc_" + StoreKey);
        _game.Start();
        Assert.Equal(("old token", "old password"), (Account.token, Account.password));
        Store.Flush();
        Assert.DoesNotContain("old ", Store.GetString(StoreKey) + JsonUtils.Decompress(Store.GetString("enc_" + StoreKey)));
        _game.Restart();
        Assert.Equal("old password", Account.password);
    }

    [Fact]
    public void IfTheServerFailsTheGameShowsItsLocalLeaderboardAndDoesNotSendTheLocalToken()
    {
        var rank = Account.rank;
        var local = Account.token;
        List<HttpRequest> requests = [];
        _game.Close();
        Settings.OverriddenValues["BackendAddress"] = ServerUrl;
        Http.AddLocalServer(ServerUrl, request =>
        {
            requests.Add(request);
            return new(500, "");
        });
        _game.Start();
        OpenLeaderboard();
        Assert.Contains(requests, request => request.Url == ServerUrl + "/user/create");
        Assert.DoesNotContain(requests, request => request.Headers.ContainsValue(local));
        Assert.Equal((rank, nameof(LeaderboardPopup)), (Account.rank, _game.PopupName));
        Assert.True(Account.HasLeaderboards);

        ReachLevel(7);
        _game.RunFor(1);
        Assert.Contains(Account.country_leaderboard_items!, row => Account.IsOwnRow(row.id) && row.level == 7);
    }

    /// <summary>The server misses a level if it is offline at that moment, or if the game restarts with a save of a higher level.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AMissedLevelIsReportedToTheServerWhenTheLeaderboardOpens(bool restarts)
    {
        var (reportedLevel, isOffline) = (0, false);
        _game.Close();
        Settings.OverriddenValues["BackendAddress"] = ServerUrl;
        Http.AddLocalServer(ServerUrl, request =>
        {
            if (isOffline)
                return new(500);
            if (request.Body?.Contains("\"kdw\"") == true)
                reportedLevel = JsonUtils.Deserialize<ApiModels.SigninRequest>(request.Body)!.level;
            return new(
                200,
                $$"""{ "token": "t", "rank": {{100 - reportedLevel}}, "rank_country": 1, "items": [{ "id": "1" }, { "id": "2" }] }"""
            );
        });
        _game.Start().RunFor(3);
        OpenLeaderboard();
        Assert.Equal(100 - _game.User.Level, Account.rank);
        _game.PressKey(Key.Escape);
        _game.PressKey(Key.Escape);
        _game.RunUntilIdle();

        const int NewLevel = 7;
        _game.User.Level = NewLevel;
        if (restarts)
        {
            EventBusRaiser.SaveBoard();
            _game.Master.RestartApp();
        }
        else
        {
            isOffline = true;
            ReachLevel(NewLevel);
            _game.RunFor(1);
            isOffline = false;
        }
        OpenLeaderboard();
        Assert.Equal(100 - NewLevel, Account.rank);
    }

    [Fact]
    public void APlayerWithoutALeaderboardIsToldToCheckTheNetworkWhileTheGameTriesAgain()
    {
        _game.Close();
        Settings.OverriddenValues["BackendAddress"] = ServerUrl;
        var requestCount = 0;
        Http.AddLocalServer(ServerUrl, _ =>
        {
            requestCount++;
            return new(500, "");
        });
        _game.Start();
        Account.leaderboard_items = null;
        OpenLeaderboard();
        Assert.Equal(
            LocalizedTexts.Get("key_checkyourinternet"),
            HeadlessEngine.FindVisibleNode("LeaderboardStatusText")!.GetComponent<Label>()!.Text
        );
        // The game repeats the request, but not without a network.
        foreach (var isOnline in new[] { true, false, true })
        {
            Device.IsOnline = isOnline;
            requestCount = 0;
            _game.RunFor(4);
            Assert.Equal(isOnline, requestCount > 0);
        }
    }

    /// <summary>A new server may create its leaderboard only once an hour.</summary>
    [Fact]
    public void AnEmptyLeaderboardShowsOnlyThePlayer()
    {
        Account.is_temp_name_setted = true;
        _game.Close();
        Settings.OverriddenValues["BackendAddress"] = ServerUrl;
        Http.AddLocalServer(ServerUrl, _ => new(200, """{ "token": "t", "rank": 1, "rank_country": 1, "items": [] }"""));
        _game.Start();
        Account.leaderboard_items = Account.country_leaderboard_items = null;
        OpenLeaderboard();
        foreach (var tab in new[] { "CountryTab", "WorldTab" })
        {
            _game.Tap(tab);
            Assert.Contains("1", GetTextsOfOwnRow());
        }
        Assert.Null(HeadlessEngine.FindVisibleNode("LeaderboardStatusText"));
    }

    [Theory]
    [InlineData(true, "Rosie")]
    [InlineData(false, "Guest 7")]
    public void ANameFromTheLocalLeaderboardIsKeptOnTheServerIfItIsFreeThere(bool isFree, string nameOnServer)
    {
        OpenLeaderboard();
        EnterName("Rosie");
        _game.Close();
        Settings.OverriddenValues["BackendAddress"] = ServerUrl;
        Http.AddLocalServer(ServerUrl, request => request.Url.EndsWith("/user/create") ? Answer("Guest 7")
            : !request.Body?.Contains("\"Rosie\"") == true ? new(404)
            : isFree ? Answer("Rosie")
            : new(409));
        _game.Start().RunFor(3);
        Assert.Equal(nameOnServer, Account.display_name);

        // A response without a rank leaves the rank unchanged.
        _game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName("Rosie"));
        Assert.Equal((nameOnServer, 9), (Account.display_name, Account.rank));

        static HttpResponse Answer(string name) =>
            new(200, $$"""{ "token": "t", "display_name": "{{name}}"{{(name == "Rosie" ? "" : ", \"rank\": 9")}} }""");
    }

    [Fact]
    public void ARefusedNameChangeGivesItsReason()
    {
        var responseStatus = 0;
        _game.Close();
        Settings.OverriddenValues["BackendAddress"] = ServerUrl;
        Http.AddLocalServer(ServerUrl, request =>
            request.Url.EndsWith("/user/update") ? new(responseStatus) : new(200, """{ "token": "t", "is_success": true }""")
        );
        _game.Start().RunFor(3);
        Assert.Equal(
            ["key_no_internet", "key_invalid_nickname", "key_username_already_taken", "key_default_error"],
            [ChangeName(0), ChangeName(422), ChangeName(409), ChangeName(200)]
        );
        Assert.True(_game.RunUntilCompleted(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        Assert.Equal("key_town_movedout", ChangeName(0));

        string ChangeName(int status)
        {
            responseStatus = status;
            return _game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName("Rosie")).ErrorTextKey!;
        }
    }

    [Fact]
    public void APlayerWhoIsNoLongerATesterMovesToTheLeaderboardsOfThePlayersOnce()
    {
        List<HttpRequest> requests = [];
        _game.Close();
        Settings.OverriddenValues["BackendAddress"] = ServerUrl;
        Http.AddLocalServer(ServerUrl, request =>
        {
            requests.Add(request);
            return new(
                200,
                $$"""
                {
                    "token": "t", "country": "Germany", "country_code": "DE", "items": [],
                    "is_tester": {{(request.Url.EndsWith("/user/update") ? "false" : "true")}}
                }
                """
            );
        });
        _game.Start().RunFor(3);
        requests.Clear();
        for (var i = 0; i < 2; i++)
        {
            _game.Master.LeaderboardController.UpdateTesterStatus().FireAndForget();
            _game.RunFor(1);
        }
        Assert.Equal(["update", "profile"], requests.Take(2).Select(request => request.Url.Split('/')[^1]));
        Assert.Contains(requests, request => request.Url.Contains("/leaderboard/country/DE/"));
        Assert.Single(requests, request => request.Url.EndsWith("/user/update") && request.Body!.Contains("\"is_tester\":false"));
    }

    [Fact]
    public void ABlockedPlayerGetsNoLeaderboardAndReportsNoScore()
    {
        List<string> requests = [];
        _game.Close();
        Settings.OverriddenValues["BackendAddress"] = ServerUrl;
        Http.AddLocalServer(ServerUrl, request =>
        {
            requests.Add(request.Url);
            return new(200, """{ "token": "t", "is_blocked": true, "items": [] }""");
        });
        _game.Start().RunFor(3);
        ReachLevel(_game.User.Level);
        _game.RunFor(1);
        Assert.Contains(requests, url => url.EndsWith("/user/create"));
        Assert.DoesNotContain(requests, url => url.Contains("leaderboard") || url.EndsWith("/user/score/submit"));
    }

    [Fact]
    public void AfterTheAccountIsDeletedTheLocalLeaderboardIsBackAtTheNextStart()
    {
        Assert.True(_game.RunUntilCompleted(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        _game.Master.RestartApp();
        _game.RunUntilIdle();
        Assert.False(Account.HasLeaderboards);
        _game.Restart();
        Assert.Equal(LastRank, Account.rank);
    }

    /// <summary>Returns the texts of the copy of the player's row at the bottom, which is shown while the row itself is out of view.</summary>
    private IEnumerable<string> GetTextsOfOwnRow()
    {
        _game.RunFor(0.5f);
        return HeadlessEngine.FindVisibleNode("OwnRow")!.GetComponentsInChildren<Label>().Select(label => label.Text);
    }

    private void OpenLeaderboard()
    {
        _game.RunUntilIdle();
        if (_game.ScreenName == "board")
            _game.Tap("HomeButton");
        _game.RunUntilIdle();
        _game.Tap("TrophyButton");
        _game.RunFor(2);
    }

    private void OpenLeaderboardAndEnterName(string name)
    {
        OpenLeaderboard();
        EnterName(name);
    }

    private void ReachLevel(int level)
    {
        _game.User.Level = level;
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(_game.User, IsEventBoard: false));
    }

    private void EnterName(string name)
    {
        Keyboard.QueueInput(name);
        _game.RunFor(0.1f);
        _game.Tap("DoneButton");
        _game.RunFor(1);
    }
}
