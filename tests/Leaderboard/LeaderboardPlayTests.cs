using Tests.StartupTests;

namespace Tests.LeaderboardTests;

public sealed class LeaderboardPlayTests : IDisposable
{
    private const string Address = "https://backend.example";

    private readonly HeadlessGame _game = new();

    public LeaderboardPlayTests()
    {
        HeadlessEngine.EnableFeatures("Leaderboard");
        _game.Start();
    }

    private LeaderboardEntity Account => _game.Master.LeaderboardController.LeaderboardEntity;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_new_player_names_herself_and_overtakes_neighbours_with_a_level()
    {
        OpenList();
        Assert.Equal(nameof(ChangeNamePopup), _game.PopupName);
        Name("mei_saturn");
        Assert.Equal(nameof(ChangeNamePopup), _game.PopupName);
        _game.Tap("ChangeNamePopup/NameField");
        for (var letter = 0; letter < 10; letter++)
            _game.PressKey(Key.Backspace);
        Name("Rosie");
        Assert.Equal(nameof(LeaderboardPopup), _game.PopupName);
        Assert.Equal(("Rosie", 200), (Account.display_name, Account.rank));
        Assert.Contains($"{Account.rank}", OwnRow());
        _game.Tap("CountryTab");
        Assert.Contains($"{Account.rank_country}", OwnRow());
        var winners = Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true).FindAll(row => row.MedalPicture.Node.Active);
        Assert.Equal(3, winners.Count);
        Assert.All(winners, row => Assert.Equal($"town/medal-{row.RankText.Text}", row.MedalPicture.Sprite!.Name));
        // It is not there twice.
        _game.ScrollWheel("px:560,1300", -100);
        _game.RunFor(1);
        Assert.Null(HeadlessEngine.FindVisibleNode("LeaderboardPopup/OwnRow"));
        var own = Assert.Single(Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true), row => row.OwnRowBackground.Active);
        Assert.Equal("Rosie", own.Name.Text);

        var street = Account.rank_country;
        var list = PopupManager.FindActivePopup<LeaderboardPopup>()!.PlayerList;
        _game.ScrollWheel("px:560,1300", 10);
        _game.RunFor(1);
        var position = list.GetNormalizedPosition();
        _game.User.Level = 2;
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(_game.User, IsEventBoard: false));
        // News leave her where she reads, and the other list begins at its top.
        Assert.Equal(position, list.GetNormalizedPosition(), 0.02f);
        _game.Tap("WorldTab");
        Assert.Contains(Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true), row => row.RankText.Text == "1");
        // The tab that is open leads back there.
        _game.ScrollWheel("px:560,1300", -100);
        _game.RunFor(1);
        Assert.True(list.GetLastVisibleRow() > 50);
        _game.Tap("WorldTab");
        _game.RunFor(0.1f);
        Assert.InRange(list.GetLastVisibleRow(), 1, 10);
        _game.Tap("CountryTab");
        Assert.True(Account.rank < 200 && Account.rank_country < street);
        // Nor after the list has come anew.
        Assert.Single(Account.country_leaderboard_items!, row => row.display_name == "Rosie");
        // She may change her mind.
        foreach (var name in new[] { "Maisie", "Rosie" })
        {
            Assert.True(_game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName(name)).IsSuccess);
            Assert.Single(Account.country_leaderboard_items!, row => row.display_name == name);
        }

        var place = Account.rank;
        EventBusRaiser.SaveBoard();
        _game.RunFor(1);
        Store.Flush();
        _game.SimulateCrash();
        Device.IsOnline = false;
        _game.Start();
        OpenList();
        Assert.Equal(("Rosie", place), (Account.display_name, Account.rank));
        Assert.Equal(nameof(LeaderboardPopup), _game.PopupName);

        Device.IsOnline = true;
        Assert.True(_game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName("Rosalie")).IsSuccess);
        Assert.Equal("Rosalie", Account.display_name);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void FromLevelTwoOnTheTrophyCallsUntilSheHasSeenTheList(int level, bool calls)
    {
        _game.User.Level = level;
        _game.ComeHomeTo(() => false);
        Assert.Equal(calls, HeadlessEngine.FindVisibleNode("TrophyButton/Badge") != null);
        OpenList();
        _game.RunFor(4);
        _game.SimulateCrash();
        _game.Start();
        Assert.Equal(calls, _game.User.SeenLeaderBoardBefore);
    }

    [Fact]
    public void Token_and_password_lie_apart_from_the_record()
    {
        Store.Flush();
        string[] own = [Account.token, Account.password, Account.key];
        var secrets = DataFiles.ReadSecret("account.json")!;
        Assert.All(own, secret => Assert.True(secret != "" && secrets.Contains(secret)));
        foreach (
            var file in Directory.GetFiles(DataFiles.Folder, "*", SearchOption.AllDirectories).Where(file => !file.EndsWith("account.json"))
        )
        {
            var text = File.ReadAllText(file);
            Assert.All(own, secret => Assert.DoesNotContain(secret, text));
        }
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(DataFiles.GetPath("account.json")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_an_old_record_holds_in_the_clear_is_read_once_and_moved(bool isCompressed)
    {
        const string Key = "LeaderboardController",
            Record = "{\"token\":\"old token\",\"password\":\"old password\"}";
        Settings.Overrides["OnlyFeatures"] = "Inbox";
        _game.Close();
        File.Delete(Path.Combine(_game.DataFolder, "account.json"));
        DataSaveWrapper.SaveString(Key, Record);
        if (isCompressed)
            DataSaveWrapper.SaveString("enc_" + Key, JsonUtils.Compress(Record));
        else
            Store.Delete("enc_" + Key);
        _game.Start();
        Assert.Equal(("old token", "old password"), (Account.token, Account.password));
        Store.Flush();
        Assert.DoesNotContain("old ", Store.GetString(Key) + JsonUtils.Decompress(Store.GetString("enc_" + Key)));
        _game.Restart();
        Assert.Equal("old password", Account.password);
    }

    [Fact]
    public void A_server_that_fails_leaves_the_boards_and_its_token_counts_only_there()
    {
        var place = Account.rank;
        var local = Account.token;
        List<HttpRequest> requests = [];
        _game.Close();
        Settings.Overrides["BackendAddress"] = Address;
        Http.AddLocalServer(Address, request =>
        {
            requests.Add(request);
            return new(500, "");
        });
        _game.Start();
        OpenList();
        Assert.Contains(requests, request => request.Url == Address + "/user/create");
        Assert.DoesNotContain(requests, request => request.Headers.ContainsValue(local));
        Assert.Equal((place, nameof(LeaderboardPopup)), (Account.rank, _game.PopupName));
        Assert.True(Account.HasLeaderboards);

        _game.User.Level = 7;
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(_game.User, IsEventBoard: false));
        _game.RunFor(1);
        Assert.Contains(Account.country_leaderboard_items!, row => Account.IsOwnRow(row.id) && row.level == 7);
    }

    /// <summary>The server was away as she rose, or the game has started anew with a record that is further on.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheServerHearsOfALevelThatItHasMissed(bool startsAnew)
    {
        var (told, isAway) = (0, false);
        _game.Close();
        Settings.Overrides["BackendAddress"] = Address;
        Http.AddLocalServer(Address, request =>
        {
            if (isAway)
                return new(500);
            if (request.Body?.Contains("\"kdw\"") == true)
                told = JsonUtils.Deserialize<ApiModels.SigninRequest>(request.Body)!.level;
            return new(200, $$"""{ "token": "t", "rank": {{100 - told}}, "rank_country": 1, "items": [{ "id": "1" }, { "id": "2" }] }""");
        });
        _game.Start().RunFor(3);
        OpenList();
        Assert.Equal(100 - _game.User.Level, Account.rank);
        _game.PressKey(Key.Escape);
        _game.PressKey(Key.Escape);
        _game.Settle();

        _game.User.Level = 7;
        if (startsAnew)
        {
            EventBusRaiser.SaveBoard();
            _game.Master.RestartApp();
        }
        else
        {
            isAway = true;
            EventBus<TaskEvents.LevelUpClosed>.Raise(new(_game.User, IsEventBoard: false));
            _game.RunFor(1);
            isAway = false;
        }
        OpenList();
        Assert.Equal(93, Account.rank);
    }

    [Fact]
    public void Who_waits_in_vain_for_her_first_list_is_told_why()
    {
        _game.Close();
        Settings.Overrides["BackendAddress"] = Address;
        var questions = 0;
        Http.AddLocalServer(Address, _ =>
        {
            questions++;
            return new(500, "");
        });
        _game.Start();
        Account.leaderboard_items = null;
        OpenList();
        Assert.Equal(
            LocalizedTexts.Get("key_checkyourinternet"),
            HeadlessEngine.FindVisibleNode("LeaderboardStatusText")!.GetComponent<Label>()!.Text
        );
        // It goes on asking, though not without a network.
        foreach (var isOnline in new[] { true, false, true })
        {
            Device.IsOnline = isOnline;
            questions = 0;
            _game.RunFor(4);
            Assert.Equal(isOnline, questions > 0);
        }
    }

    /// <summary>A new server may make its list once an hour.</summary>
    [Fact]
    public void AnEmptyListShowsHerAlone()
    {
        Account.is_temp_name_setted = true;
        _game.Close();
        Settings.Overrides["BackendAddress"] = Address;
        Http.AddLocalServer(Address, _ => new(200, """{ "token": "t", "rank": 1, "rank_country": 1, "items": [] }"""));
        _game.Start();
        Account.leaderboard_items = Account.country_leaderboard_items = null;
        OpenList();
        foreach (var tab in new[] { "CountryTab", "WorldTab" })
        {
            _game.Tap(tab);
            Assert.Contains("1", OwnRow());
        }
        Assert.Null(HeadlessEngine.FindVisibleNode("LeaderboardStatusText"));
    }

    [Theory]
    [InlineData(true, "Rosie")]
    [InlineData(false, "Guest 7")]
    public void A_name_from_before_there_was_a_server_is_kept_if_nobody_there_has_it(bool isFree, string kept)
    {
        OpenList();
        Name("Rosie");
        _game.Close();
        Settings.Overrides["BackendAddress"] = Address;
        Http.AddLocalServer(Address, request => request.Url.EndsWith("/user/create") ? Answer("Guest 7")
            : !request.Body?.Contains("\"Rosie\"") == true ? new(404)
            : isFree ? Answer("Rosie")
            : new(409));
        _game.Start().RunFor(3);
        Assert.Equal(kept, Account.display_name);

        // Who is called something else stands where she stood, also where the answer names no place.
        _game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName("Rosie"));
        Assert.Equal((kept, 9), (Account.display_name, Account.rank));

        static HttpResponse Answer(string name) =>
            new(200, $$"""{ "token": "t", "display_name": "{{name}}"{{(name == "Rosie" ? "" : ", \"rank\": 9")}} }""");
    }

    [Fact]
    public void Who_cannot_be_called_what_she_wants_is_told_why()
    {
        var refusal = 0;
        _game.Close();
        Settings.Overrides["BackendAddress"] = Address;
        Http.AddLocalServer(Address, request =>
            request.Url.EndsWith("/user/update") ? new(refusal) : new(200, """{ "token": "t", "is_success": true }""")
        );
        _game.Start().RunFor(3);
        Assert.Equal(
            ["key_no_internet", "key_invalid_nickname", "key_username_already_taken", "key_default_error"],
            [Ask(0), Ask(422), Ask(409), Ask(200)]
        );
        Assert.True(_game.RunUntilCompleted(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        Assert.Equal("key_town_movedout", Ask(0));

        string Ask(int status)
        {
            refusal = status;
            return _game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName("Rosie")).ErrorTextKey!;
        }
    }

    [Fact]
    public void Who_is_no_tester_any_more_moves_to_the_players_boards()
    {
        List<HttpRequest> requests = [];
        _game.Close();
        Settings.Overrides["BackendAddress"] = Address;
        Http.AddLocalServer(Address, request =>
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
    public void Who_is_blocked_is_not_shown_among_the_others()
    {
        List<string> requests = [];
        _game.Close();
        Settings.Overrides["BackendAddress"] = Address;
        Http.AddLocalServer(Address, request =>
        {
            requests.Add(request.Url);
            return new(200, """{ "token": "t", "is_blocked": true, "items": [] }""");
        });
        _game.Start().RunFor(3);
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(_game.User, IsEventBoard: false));
        _game.RunFor(1);
        Assert.Contains(requests, url => url.EndsWith("/user/create"));
        Assert.DoesNotContain(requests, url => url.Contains("leaderboard") || url.EndsWith("/user/score/submit"));
    }

    [Fact]
    public void After_a_deletion_the_town_is_back_at_the_next_start()
    {
        Assert.True(_game.RunUntilCompleted(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        _game.Master.RestartApp();
        _game.Settle();
        Assert.False(Account.HasLeaderboards);
        _game.Restart();
        Assert.Equal(200, Account.rank);
    }

    /// <summary>At the foot of the list, where her own place lies further down.</summary>
    private IEnumerable<string> OwnRow()
    {
        _game.RunFor(0.5f);
        return HeadlessEngine.FindVisibleNode("OwnRow")!.GetComponentsInChildren<Label>().Select(label => label.Text);
    }

    private void OpenList()
    {
        _game.Settle();
        if (_game.ScreenName == "board")
            _game.Tap("HomeButton");
        _game.Settle();
        _game.Tap("TrophyButton");
        _game.RunFor(2);
    }

    private void Name(string name)
    {
        Keyboard.QueueInput(name);
        _game.RunFor(0.1f);
        _game.Tap("DoneButton");
        _game.RunFor(1);
    }
}
