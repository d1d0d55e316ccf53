using Tests.StartupTests;

namespace Tests.LeaderboardTests;

public sealed class LeaderboardPlayTests : IDisposable
{
    private const string Address = "https://backend.example";

    private readonly HeadlessGame _game = new();

    public LeaderboardPlayTests()
    {
        HeadlessEngine.AlsoRun("Leaderboard");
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
        _game.Tap("ChangeNamePopup/InputField");
        for (var letter = 0; letter < 10; letter++)
            _game.PressKey(Key.Backspace);
        Name("Rosie");
        Assert.Equal(nameof(LeaderboardControllerView), _game.PopupName);
        Assert.Equal(("Rosie", 200), (Account.display_name, Account.rank));
        Assert.Contains($"{Account.rank}", OwnRow());
        _game.Tap("CountryTab");
        Assert.Contains($"{Account.rank_country}", OwnRow());
        var winners = Node.Root.GetAllInChildren<LeaderboardItemController>(activeOnly: true).FindAll(row => row.RankImage.Node.Active);
        Assert.Equal(3, winners.Count);
        Assert.All(winners, row => Assert.Equal($"town/medal-{row.RankCount.Text}", row.RankImage.Sprite!.Name));
        // It is not there twice.
        _game.Wheel("px:560,1300", -100);
        _game.Step(1);
        Assert.Null(HeadlessEngine.Visible("LeaderboardControllerView/LeaderBoardSelf"));
        var own = Assert.Single(Node.Root.GetAllInChildren<LeaderboardItemController>(activeOnly: true), row => row.BgSelf.Active);
        Assert.Equal("Rosie", own.Name.Text);

        var street = Account.rank_country;
        var list = PopupManager.GetActivePopup<LeaderboardControllerView>()!.SingleRecyclingController;
        _game.Wheel("px:560,1300", 10);
        _game.Step(1);
        var position = list.GetNormalizedPosition();
        _game.User.Level = 2;
        EventBus<TaskEvent.LevelUpDismissed>.Raise(new(_game.User, IsEvent: false));
        // News leave her where she reads, and the other list begins at its top.
        Assert.Equal(position, list.GetNormalizedPosition(), 0.02f);
        _game.Tap("WorldTab");
        Assert.Contains(Node.Root.GetAllInChildren<LeaderboardItemController>(activeOnly: true), row => row.RankCount.Text == "1");
        // The tab that is open leads back there.
        _game.Wheel("px:560,1300", -100);
        _game.Step(1);
        Assert.True(list.GetLastScrollIndex() > 50);
        _game.Tap("WorldTab");
        _game.Step(0.1f);
        Assert.InRange(list.GetLastScrollIndex(), 1, 10);
        _game.Tap("CountryTab");
        Assert.True(Account.rank < 200 && Account.rank_country < street);
        // Nor after the list has come anew.
        Assert.Single(Account.country_leaderboard_items!, row => row.display_name == "Rosie");
        // She may change her mind.
        foreach (var name in new[] { "Maisie", "Rosie" })
        {
            Assert.True(_game.Await(_game.Master.LeaderboardController.UpdateUserName(name)).IsSuccess);
            Assert.Single(Account.country_leaderboard_items!, row => row.display_name == name);
        }

        var place = Account.rank;
        EventBusRaiser.SaveBoard();
        _game.Step(1);
        Store.Flush();
        _game.Kill();
        Device.IsOnline = false;
        _game.Start();
        OpenList();
        Assert.Equal(("Rosie", place), (Account.display_name, Account.rank));
        Assert.Equal(nameof(LeaderboardControllerView), _game.PopupName);

        Device.IsOnline = true;
        Assert.True(_game.Await(_game.Master.LeaderboardController.UpdateUserName("Rosalie")).IsSuccess);
        Assert.Equal("Rosalie", Account.display_name);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void FromLevelTwoOnTheTrophyCallsUntilSheHasSeenTheList(int level, bool calls)
    {
        _game.User.Level = level;
        _game.ComeHomeTo(() => false);
        Assert.Equal(calls, HeadlessEngine.Visible("TrophyButton/Badge") != null);
        OpenList();
        _game.Step(4);
        _game.Kill();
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
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(DataFiles.PathOf("account.json")));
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
        _game.Reopen();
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
        Http.Serve(Address, request =>
        {
            requests.Add(request);
            return new(500, "");
        });
        _game.Start();
        OpenList();
        Assert.Contains(requests, request => request.Url == Address + "/user/create");
        Assert.DoesNotContain(requests, request => request.Headers.ContainsValue(local));
        Assert.Equal((place, nameof(LeaderboardControllerView)), (Account.rank, _game.PopupName));
        Assert.True(Account.HasBoards);

        _game.User.Level = 7;
        EventBus<TaskEvent.LevelUpDismissed>.Raise(new(_game.User, IsEvent: false));
        _game.Step(1);
        Assert.Contains(Account.country_leaderboard_items!, row => Account.IsMyRecord(row.id) && row.level == 7);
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
        Http.Serve(Address, request =>
        {
            if (isAway)
                return new(500);
            if (request.Body?.Contains("\"kdw\"") == true)
                told = JsonUtils.Deserialize<ApiModels.SigninRequest>(request.Body)!.level;
            return new(200, $$"""{ "token": "t", "rank": {{100 - told}}, "rank_country": 1, "items": [{ "id": "1" }, { "id": "2" }] }""");
        });
        _game.Start().Step(3);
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
            EventBus<TaskEvent.LevelUpDismissed>.Raise(new(_game.User, IsEvent: false));
            _game.Step(1);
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
        Http.Serve(Address, _ =>
        {
            questions++;
            return new(500, "");
        });
        _game.Start();
        Account.leaderboard_items = null;
        OpenList();
        Assert.Equal(LocalizedTexts.Get("key_checkyourinternet"), HeadlessEngine.Visible("LeaderboardStatusText")!.Get<Label>()!.Text);
        // It goes on asking, though not without a network.
        foreach (var isOnline in new[] { true, false, true })
        {
            Device.IsOnline = isOnline;
            questions = 0;
            _game.Step(4);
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
        Http.Serve(Address, _ => new(200, """{ "token": "t", "rank": 1, "rank_country": 1, "items": [] }"""));
        _game.Start();
        Account.leaderboard_items = Account.country_leaderboard_items = null;
        OpenList();
        foreach (var tab in new[] { "CountryTab", "WorldTab" })
        {
            _game.Tap(tab);
            Assert.Contains("1", OwnRow());
        }
        Assert.Null(HeadlessEngine.Visible("LeaderboardStatusText"));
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
        Http.Serve(Address, request => request.Url.EndsWith("/user/create") ? Answer("Guest 7")
            : !request.Body?.Contains("\"Rosie\"") == true ? new(404)
            : isFree ? Answer("Rosie")
            : new(409));
        _game.Start().Step(3);
        Assert.Equal(kept, Account.display_name);

        // Who is called something else stands where she stood, also where the answer names no place.
        _game.Await(_game.Master.LeaderboardController.UpdateUserName("Rosie"));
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
        Http.Serve(Address, request =>
            request.Url.EndsWith("/user/update") ? new(refusal) : new(200, """{ "token": "t", "is_success": true }""")
        );
        _game.Start().Step(3);
        Assert.Equal(
            ["key_no_internet", "key_invalid_nickname", "key_username_already_taken", "key_default_error"],
            [Ask(0), Ask(422), Ask(409), Ask(200)]
        );
        Assert.True(_game.Await(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        Assert.Equal("key_town_movedout", Ask(0));

        string Ask(int status)
        {
            refusal = status;
            return _game.Await(_game.Master.LeaderboardController.UpdateUserName("Rosie")).FaultKey!;
        }
    }

    [Fact]
    public void Who_is_no_tester_any_more_moves_to_the_players_boards()
    {
        List<HttpRequest> requests = [];
        _game.Close();
        Settings.Overrides["BackendAddress"] = Address;
        Http.Serve(Address, request =>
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
        _game.Start().Step(3);
        requests.Clear();
        for (var i = 0; i < 2; i++)
        {
            _game.Master.LeaderboardController.UpdateTesterStatus().Forget();
            _game.Step(1);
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
        Http.Serve(Address, request =>
        {
            requests.Add(request.Url);
            return new(200, """{ "token": "t", "is_blocked": true, "items": [] }""");
        });
        _game.Start().Step(3);
        EventBus<TaskEvent.LevelUpDismissed>.Raise(new(_game.User, IsEvent: false));
        _game.Step(1);
        Assert.Contains(requests, url => url.EndsWith("/user/create"));
        Assert.DoesNotContain(requests, url => url.Contains("leaderboard") || url.EndsWith("/user/score/submit"));
    }

    [Fact]
    public void After_a_deletion_the_town_is_back_at_the_next_start()
    {
        Assert.True(_game.Await(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        _game.Master.RestartApp();
        _game.Settle();
        Assert.False(Account.HasBoards);
        _game.Reopen();
        Assert.Equal(200, Account.rank);
    }

    /// <summary>At the foot of the list, where her own place lies further down.</summary>
    private IEnumerable<string> OwnRow()
    {
        _game.Step(0.5f);
        return HeadlessEngine.Visible("LeaderBoardSelf")!.GetAllInChildren<Label>().Select(label => label.Text);
    }

    private void OpenList()
    {
        _game.Settle();
        if (_game.ScreenName == "board")
            _game.Tap("HomeButton");
        _game.Settle();
        _game.Tap("TrophyButton");
        _game.Step(2);
    }

    private void Name(string name)
    {
        Keyboard.Queue(name);
        _game.Step(0.1f);
        _game.Tap("DoneButton");
        _game.Step(1);
    }
}
