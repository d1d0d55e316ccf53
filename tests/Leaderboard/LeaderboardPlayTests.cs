/*
 * Drives a headless copy of the game through its leaderboard and checks popups, names, ranks,
 * stored account data and the requests sent to a server. The constructor starts the game with its
 * local leaderboard, and xUnit creates a new instance of the class per test, so each test begins
 * with its own running game. Tests about a server replace the local one through
 * CloseGameAndConnectServer, whose callback both answers and records requests, and then have to
 * start the game again. Nothing happens in the game unless a test lets time pass, so taps, events
 * and requests are followed by RunFor, RunUntilIdle or RunUntilCompleted before results are read.
 */
using Tests.StartupTests;

namespace Tests.LeaderboardTests;

public sealed class LeaderboardPlayTests : IDisposable
{
    /// <summary>The rank of a new player, behind all others.</summary>
    private const int LastRank = 200;

    /// <summary>
    /// The local leaderboard refuses this name. Its length also gives the number of Backspace
    /// presses needed to empty the name field.
    /// </summary>
    private const string TakenName = "mei_saturn";
    /// <summary>
    /// The address override, the fake server and the expected request URL share this value, so that
    /// the game's requests reach the callback of the test.
    /// </summary>
    private const string ServerUrl = "https://backend.example";

    private readonly HeadlessGame _game = new();

    public LeaderboardPlayTests()
    {
        HeadlessEngine.EnableFeatures("Leaderboard");
        _game.Start();
    }

    /// <summary>
    /// Goes through the controller on each use, so it follows whatever object the game holds after
    /// a restart. Values to compare across a restart must be copied to a local first.
    /// </summary>
    private LeaderboardEntity Account => _game.Master.LeaderboardController.LeaderboardEntity;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ANewPlayerMustChooseAFreeNameBeforeTheLeaderboardOpens()
    {
        OpenLeaderboard();
        Assert.Equal(nameof(ChangeNamePopup), _game.PopupName);
        EnterName(TakenName);
        Assert.Equal(nameof(ChangeNamePopup), _game.PopupName);
        // The refused name is still in the field, and typed text is added to it. The ten letters
        // of "mei_saturn" need ten Backspace presses before "Rosie" can be entered alone.
        _game.Tap("ChangeNamePopup/NameField");
        for (var letter = 0; letter < TakenName.Length; letter++)
            _game.PressKey(Key.Backspace);
        EnterName("Rosie");
        Assert.Equal(nameof(LeaderboardPopup), _game.PopupName);
        Assert.Equal(("Rosie", LastRank), (Account.display_name, Account.rank));
    }

    [Fact]
    public void EachTabShowsThePlayersRankOnce()
    {
        OpenLeaderboardAndEnterName("Rosie");
        Assert.Contains($"{Account.rank}", GetTextsOfOwnRow());
        _game.Tap("CountryTab");
        Assert.Contains($"{Account.rank_country}", GetTextsOfOwnRow());

        // When the player's row is in view, the copy at the bottom disappears.
        ScrollToLastRow();
        Assert.Null(HeadlessEngine.FindVisibleNode("LeaderboardPopup/OwnRow"));
        // Exactly one active row may be marked as the player's own. If the copy at the bottom were
        // still active, or a second list row were marked, Assert.Single would fail.
        var own = Assert.Single(Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true), row => row.OwnRowBackground.Active);
        Assert.Equal("Rosie", own.PlayerNameText.Text);
    }

    [Fact]
    public void TheFirstThreePlayersHaveMedals()
    {
        OpenLeaderboardAndEnterName("Rosie");
        _game.Tap("CountryTab");
        _game.RunFor(0.5f);
        var winners = Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true).FindAll(row => row.MedalPicture.Node.Active);
        Assert.Equal(3, winners.Count);
        // Ties each medal to the rank shown in the same row: the row with the text "1" must use
        // the sprite "town/medal-1". The count alone would not notice swapped medals.
        Assert.All(winners, row => Assert.Equal($"town/medal-{row.RankText.Text}", row.MedalPicture.Sprite!.Name));
    }

    [Fact]
    public void TheListKeepsItsPositionWhenThePlayerReachesALevel()
    {
        OpenLeaderboardAndEnterName("Rosie");
        _game.Tap("CountryTab");
        ScrollToLastRow();
        // Moves away from the very end, where a list that wrongly jumped to its end after the
        // level would go unnoticed.
        ScrollUpALittle();
        var list = PopupManager.FindActivePopup<LeaderboardPopup>()!.PlayerList;
        var position = list.GetNormalizedPosition();
        ReachLevel(2);
        // The last argument is a tolerance, so the normalized position may shift by up to 0.02
        // when the rows are rebuilt.
        Assert.Equal(position, list.GetNormalizedPosition(), 0.02f);

        void ScrollUpALittle()
        {
            _game.ScrollWheel("px:560,1300", 10);
            _game.RunFor(1);
        }
    }

    [Fact]
    public void ATapOnATabScrollsToTheFirstRow()
    {
        OpenLeaderboardAndEnterName("Rosie");
        var list = PopupManager.FindActivePopup<LeaderboardPopup>()!.PlayerList;
        _game.Tap("CountryTab");
        ScrollToLastRow();
        _game.Tap("WorldTab");
        Assert.Contains(Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true), row => row.RankText.Text == "1");

        // The same holds for the tab that is already open.
        ScrollToLastRow();
        // Proves that the list is far down before the tap. Otherwise the range check below would
        // also pass for a list that had not moved at all.
        Assert.True(list.GetLastVisibleRow() > 50);
        _game.Tap("WorldTab");
        // The short run means that the list must be back at the top within a tenth of a second.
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
        // Moving up must not leave the row of the old rank behind, which would list Rosie twice.
        Assert.Single(Account.country_leaderboard_items!, row => row.display_name == "Rosie");
    }

    [Fact]
    public void APlayerWhoChangesHerNameIsListedOnlyUnderTheNewOne()
    {
        OpenLeaderboardAndEnterName("Rosie");
        // The way back to "Rosie" matters: the player's former name must be accepted again, and a
        // row left over from before the first change would make two rows with that name.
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
        // Saves and flushes before the simulated crash, because the next start has only the stored
        // data to restore name and rank from. The device goes offline before that start, so no
        // server can supply them.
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

    [Fact]
    public void FromLevelTwoOnTheTrophyButtonHasABadgeUntilTheLeaderboardWasOpened()
    {
        GoHomeAtLevel(2);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("TrophyButton/Badge"));
        OpenLeaderboardAndRestart();
        // The flag is read after a crash and a new start, so it must have been stored and not just
        // set in memory.
        Assert.True(_game.User.SeenLeaderBoardBefore);
    }

    [Fact]
    public void AtLevelOneTheTrophyButtonHasNoBadgeAndOpeningTheLeaderboardDoesNotCount()
    {
        GoHomeAtLevel(1);
        Assert.Null(HeadlessEngine.FindVisibleNode("TrophyButton/Badge"));
        OpenLeaderboardAndRestart();
        Assert.False(_game.User.SeenLeaderBoardBefore);
    }

    /// <summary>
    /// Sets the level without raising the level-up event, unlike ReachLevel. The condition passed
    /// below is never true, so it cannot end the closing of popups early.
    /// </summary>
    private void GoHomeAtLevel(int level)
    {
        _game.User.Level = level;
        _game.GoHomeAndClosePopupsUntil(() => false);
    }

    /// <summary>
    /// The four seconds are the time the game has to store that the leaderboard was opened, since
    /// the crash that follows replaces a regular close.
    /// </summary>
    private void OpenLeaderboardAndRestart()
    {
        OpenLeaderboard();
        _game.RunFor(4);
        _game.SimulateCrash();
        _game.Start();
    }

    [Fact]
    public void TokenPasswordAndKeyAreOnlyInTheAccountFile()
    {
        // Brings the files up to date, as the checks below read them from disk while the game is
        // still running.
        Store.Flush();
        string[] secrets = [Account.token, Account.password, Account.key];
        var accountFile = DataFiles.ReadSecret("account.json")!;
        // Contains is true for an empty search text, so an empty secret would prove nothing here
        // and is ruled out first.
        Assert.All(secrets, secret => Assert.True(secret != "" && accountFile.Contains(secret)));
        foreach (
            var file in Directory.GetFiles(DataFiles.Folder, "*", SearchOption.AllDirectories).Where(file => !file.EndsWith("account.json"))
        )
        {
            var text = File.ReadAllText(file);
            Assert.All(secrets, secret => Assert.DoesNotContain(secret, text));
        }
        // File modes exist only on Unix systems, and GetUnixFileMode throws on Windows. The
        // comparison is exact: any right for the group or others fails the test.
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(DataFiles.GetPath("account.json")));
    }

    [Fact]
    public void AccountDataOfAnOldSaveIsMovedToTheAccountFile()
    {
        CloseGameWithoutAccountFile();
        DataSaveWrapper.SaveString(OldStoreKey, OldAccountData);
        // Leaves the uncompressed entry as the only source of the old account. The next test
        // stores both entries.
        Store.Delete(OldCompressedStoreKey);
        AssertOldAccountIsMovedToAccountFile();
    }

    [Fact]
    public void CompressedAccountDataOfAnOldSaveIsMovedToTheAccountFile()
    {
        CloseGameWithoutAccountFile();
        DataSaveWrapper.SaveString(OldStoreKey, OldAccountData);
        DataSaveWrapper.SaveString(OldCompressedStoreKey, JsonUtils.Compress(OldAccountData));
        AssertOldAccountIsMovedToAccountFile();
    }

    /// <summary>
    /// The compressed entry has the same key with a prefix, "enc_LeaderboardController". Both
    /// values in the data begin with "old ", so one search for that text finds a token or password
    /// left behind.
    /// </summary>
    private const string OldStoreKey = "LeaderboardController",
        OldCompressedStoreKey = "enc_" + OldStoreKey,
        OldAccountData = "{\"token\":\"old token\",\"password\":\"old password\"}";

    private void CloseGameWithoutAccountFile()
    {
        // Without the leaderboard the game does not sign in, which would replace the token.
        Settings.OverriddenValues["OnlyFeatures"] = "Inbox";
        // The file is deleted after the close, so that nothing written while closing can bring it
        // back. The callers then store the old data for the next start to find.
        _game.Close();
        File.Delete(Path.Combine(_game.DataFolder, "account.json"));
    }

    private void AssertOldAccountIsMovedToAccountFile()
    {
        _game.Start();
        Assert.Equal("old token", Account.token);
        Assert.Equal("old password", Account.password);
        Store.Flush();
        // Checks both old entries at once: the plain text is joined with the decompressed text,
        // and neither may still hold a secret.
        Assert.DoesNotContain("old ", Store.GetString(OldStoreKey) + JsonUtils.Decompress(Store.GetString(OldCompressedStoreKey)));
        // The old entries no longer contain the password, so after this second start it can only
        // come from the account file.
        _game.Restart();
        Assert.Equal("old password", Account.password);
    }

    [Fact]
    public void IfTheServerFailsTheGameShowsItsLocalLeaderboard()
    {
        var localRank = Account.rank;
        CloseGameAndConnectServer(_ => new(500, ""));
        _game.Start();
        OpenLeaderboard();
        Assert.Equal(nameof(LeaderboardPopup), _game.PopupName);
        Assert.Equal(localRank, Account.rank);
        Assert.True(Account.HasLeaderboards);

        // Shows that the local leaderboard still works behind a failing server: the new level must
        // appear in the player's own row, which is found by its id.
        ReachLevel(7);
        _game.RunFor(1);
        Assert.Contains(Account.country_leaderboard_items!, row => Account.IsOwnRow(row.id) && row.level == 7);
    }

    [Fact]
    public void TheTokenOfTheLocalLeaderboardIsNotSentToTheServer()
    {
        var localToken = Account.token;
        List<HttpRequest> requests = [];
        CloseGameAndConnectServer(request =>
        {
            requests.Add(request);
            return new(500, "");
        });
        _game.Start();
        OpenLeaderboard();
        // Shows that the game did contact the server. Without any request the check for the token
        // would pass without testing anything.
        Assert.Contains(requests, request => request.Url == ServerUrl + "/user/create");
        Assert.DoesNotContain(requests, request => request.Headers.ContainsValue(localToken));
    }

    [Fact]
    public void ALevelReachedWhileTheServerIsOfflineIsReportedWhenTheLeaderboardOpens() =>
        AssertMissedLevelIsReported(
            (newLevel, setServerOffline) =>
            {
                setServerOffline(true);
                ReachLevel(newLevel);
                _game.RunFor(1);
                setServerOffline(false);
            }
        );

    /// <summary>
    /// Here no level-up event is raised. The level is only saved, and the app restarts, as if a
    /// save with a higher level had been loaded.
    /// </summary>
    [Fact]
    public void TheLevelOfAnotherSaveIsReportedWhenTheLeaderboardOpens() =>
        AssertMissedLevelIsReported(
            (_, _) =>
            {
                EventBusRaiser.SaveBoard();
                _game.Master.RestartApp();
            }
        );

    /// <summary>
    /// The fake server derives the rank from the last level it received, as 100 - level, so the
    /// rank shows which level was reported. For level 7 it must be 93. The callback gets the new
    /// level and a switch that takes the server offline, and must let the player reach the level
    /// without the server learning of it.
    /// </summary>
    private void AssertMissedLevelIsReported(Action<int, Action<bool>> reachLevelUnnoticed)
    {
        var (reportedLevel, isOffline) = (0, false);
        CloseGameAndConnectServer(request =>
        {
            // Answers before the body is read, so a level sent while the server is offline is lost
            // and has to be sent again later.
            if (isOffline)
                return new(500);
            // Only bodies with this key are read for a level. Other requests leave the reported
            // level as it was, and with it the rank in the answer.
            if (request.Body?.Contains("\"kdw\"") == true)
                reportedLevel = JsonUtils.Deserialize<ApiModels.SigninRequest>(request.Body)!.level;
            return new(
                200,
                $$"""{ "token": "t", "rank": {{GetRank(reportedLevel)}}, "rank_country": 1, "items": [{ "id": "1" }, { "id": "2" }] }"""
            );
        });
        _game.Start().RunFor(3);
        OpenLeaderboard();
        // Confirms that the starting level has arrived, so the later change of rank can only come
        // from the new level.
        Assert.Equal(GetRank(_game.User.Level), Account.rank);
        // The popups must be closed before OpenLeaderboard can tap the trophy button a second
        // time.
        _game.PressKey(Key.Escape);
        _game.PressKey(Key.Escape);
        _game.RunUntilIdle();

        const int NewLevel = 7;
        _game.User.Level = NewLevel;
        reachLevelUnnoticed(NewLevel, offline => isOffline = offline);
        OpenLeaderboard();
        Assert.Equal(GetRank(NewLevel), Account.rank);

        static int GetRank(int level) => 100 - level;
    }

    [Fact]
    public void APlayerWithoutALeaderboardIsToldToCheckTheNetworkWhileTheGameTriesAgain()
    {
        var requestCount = 0;
        CloseGameAndConnectServer(_ =>
        {
            requestCount++;
            return new(500, "");
        });
        _game.Start();
        // Removes the list after the start, since a failing server alone would leave the local
        // leaderboard on show.
        Account.leaderboard_items = null;
        OpenLeaderboard();
        Assert.Equal(
            LocalizedTexts.Get("key_checkyourinternet"),
            HeadlessEngine.FindVisibleNode("LeaderboardStatusText")!.GetComponent<Label>()!.Text
        );

        Assert.True(SendsRequests(isOnline: true));
        Assert.False(SendsRequests(isOnline: false));
        // The second online phase shows that the attempts resume after a time without a network.
        Assert.True(SendsRequests(isOnline: true));

        // Counts only the requests of the next four seconds. Pauses between attempts must
        // therefore stay shorter than that, or the game would seem to have given up.
        bool SendsRequests(bool isOnline)
        {
            Device.IsOnline = isOnline;
            requestCount = 0;
            _game.RunFor(4);
            return requestCount > 0;
        }
    }

    /// <summary>A new server may create its leaderboard only once an hour.</summary>
    [Fact]
    public void AnEmptyLeaderboardShowsOnlyThePlayer()
    {
        Account.is_temp_name_setted = true;
        CloseGameAndConnectServer(_ => new(200, """{ "token": "t", "rank": 1, "rank_country": 1, "items": [] }"""));
        _game.Start();
        // Clears both lists, so that the tabs cannot show rows from the local leaderboard and
        // depend on the empty answer of the server.
        Account.leaderboard_items = Account.country_leaderboard_items = null;
        OpenLeaderboard();
        foreach (var tab in new[] { "CountryTab", "WorldTab" })
        {
            _game.Tap(tab);
            Assert.Contains("1", GetTextsOfOwnRow());
        }
        Assert.Null(HeadlessEngine.FindVisibleNode("LeaderboardStatusText"));
    }

    [Fact]
    public void ANameFromTheLocalLeaderboardIsKeptIfItIsFreeOnTheServer()
    {
        EnterNameAndMoveToServer("Rosie", isFreeOnServer: true);
        Assert.Equal("Rosie", Account.display_name);

        // The response to a change of name contains no rank, and leaves the rank unchanged.
        _game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName("Rosie"));
        Assert.Equal("Rosie", Account.display_name);
        Assert.Equal(RankOnServer, Account.rank);
    }

    [Fact]
    public void APlayerWhoseNameIsTakenOnTheServerIsListedAsAGuest()
    {
        EnterNameAndMoveToServer("Rosie", isFreeOnServer: false);
        Assert.Equal("Guest 7", Account.display_name);

        // The name is still taken when the player enters it again.
        _game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName("Rosie"));
        Assert.Equal("Guest 7", Account.display_name);
        Assert.Equal(RankOnServer, Account.rank);
    }

    /// <summary>
    /// Differs from LastRank, so a rank kept from the local leaderboard would be noticed. The
    /// server sends it only when it creates the user.
    /// </summary>
    private const int RankOnServer = 9;

    /// <summary>
    /// Enters the name on the local leaderboard, then starts the game with a server that knows the
    /// player only as "Guest 7". The game has to offer the name to the server by itself during the
    /// three seconds after the start.
    /// </summary>
    private void EnterNameAndMoveToServer(string name, bool isFreeOnServer)
    {
        OpenLeaderboard();
        EnterName(name);
        CloseGameAndConnectServer(request =>
        {
            if (request.Url.EndsWith("/user/create"))
                return new(200, $$"""{ "token": "t", "display_name": "Guest 7", "rank": {{RankOnServer}} }""");
            // A request whose body lacks the name gets 404. One that contains it is accepted or
            // refused with 409, depending on isFreeOnServer.
            if (request.Body != null && !request.Body.Contains($"\"{name}\""))
                return new(404);
            return isFreeOnServer ? new(200, $$"""{ "token": "t", "display_name": "{{name}}" }""") : new(409);
        });
        _game.Start().RunFor(3);
    }

    [Theory]
    [InlineData(0, "key_no_internet")]
    [InlineData(422, "key_invalid_nickname")]
    [InlineData(409, "key_username_already_taken")]
    [InlineData(200, "key_default_error")] // The response has no name.
    public void TheStatusOfTheResponseDecidesWhyANameIsRefused(int responseStatus, string reason)
    {
        ConnectServerThatAnswersNameChangesWith(responseStatus);
        Assert.Equal(reason, _game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName("Rosie")).ErrorTextKey);
    }

    /// <summary>
    /// Status 0 alone would give "key_no_internet", as in the test above. The different text shows
    /// that the deleted account takes precedence over the failed request.
    /// </summary>
    [Fact]
    public void APlayerWhoHasDeletedHerAccountCannotChangeHerName()
    {
        ConnectServerThatAnswersNameChangesWith(responseStatus: 0);
        Assert.True(_game.RunUntilCompleted(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        var result = _game.RunUntilCompleted(_game.Master.LeaderboardController.UpdateUserName("Rosie"));
        Assert.Equal("key_town_movedout", result.ErrorTextKey);
    }

    /// <summary>
    /// Only changes of name get the given status. Sign-in and account deletion still succeed, so a
    /// refusal comes from the change itself and not from a failed start.
    /// </summary>
    private void ConnectServerThatAnswersNameChangesWith(int responseStatus)
    {
        CloseGameAndConnectServer(request =>
            request.Url.EndsWith("/user/update") ? new(responseStatus) : new(200, """{ "token": "t", "is_success": true }""")
        );
        _game.Start().RunFor(3);
    }

    [Fact]
    public void APlayerWhoIsNoLongerATesterMovesToTheLeaderboardsOfThePlayersOnce()
    {
        List<HttpRequest> requests = [];
        CloseGameAndConnectServer(request =>
        {
            requests.Add(request);
            // The server calls the player a tester until the game sends an update, whose answer
            // says otherwise.
            string isTester = request.Url.EndsWith("/user/update") ? "false" : "true";
            return new(200, $$"""{ "token": "t", "country": "Germany", "country_code": "DE", "items": [], "is_tester": {{isTester}} }""");
        });
        _game.Start().RunFor(3);
        // Drops the requests of the start, so that the order and count below cover only the two
        // calls that follow.
        requests.Clear();
        UpdateTesterStatus();
        UpdateTesterStatus();
        // Compares the last part of each URL, such as "update" for "/user/update". The update must
        // come first, and the profile is then fetched again.
        Assert.Equal(["update", "profile"], requests.Take(2).Select(request => request.Url.Split('/')[^1]));
        Assert.Contains(requests, request => request.Url.Contains("/leaderboard/country/DE/"));
        // The status was updated twice, but only the first call may send it.
        Assert.Single(requests, request => request.Url.EndsWith("/user/update") && request.Body!.Contains("\"is_tester\":false"));

        void UpdateTesterStatus()
        {
            _game.Master.LeaderboardController.UpdateTesterStatus().FireAndForget();
            _game.RunFor(1);
        }
    }

    [Fact]
    public void ABlockedPlayerGetsNoLeaderboardAndReportsNoScore()
    {
        List<string> requests = [];
        CloseGameAndConnectServer(request =>
        {
            requests.Add(request.Url);
            return new(200, """{ "token": "t", "is_blocked": true, "items": [] }""");
        });
        _game.Start().RunFor(3);
        // Raises the level-up event with the level unchanged, because the event itself is what
        // could cause a score to be sent.
        ReachLevel(_game.User.Level);
        _game.RunFor(1);
        // Proves that the server was reached, which gives the absence of other requests its
        // meaning.
        Assert.Contains(requests, url => url.EndsWith("/user/create"));
        Assert.DoesNotContain(requests, url => url.Contains("leaderboard") || url.EndsWith("/user/score/submit"));
    }

    [Fact]
    public void AfterTheAccountIsDeletedTheLocalLeaderboardIsBackAtTheNextStart()
    {
        Assert.True(_game.RunUntilCompleted(_game.Master.ClearCloudData(AuthType.PASSWORD, "")));
        _game.Master.RestartApp();
        _game.RunUntilIdle();
        // Restarting the app inside the running game does not bring the leaderboard back. That
        // takes the full restart below, after which the player is last again, like a new one.
        Assert.False(Account.HasLeaderboards);
        _game.Restart();
        Assert.Equal(LastRank, Account.rank);
    }

    /// <summary>Returns the texts of the copy of the player's row at the bottom, which is shown while the row itself is out of view.</summary>
    private IEnumerable<string> GetTextsOfOwnRow()
    {
        // Gives the rows time to follow a change of tab. The lookup after it requires the copy to
        // be visible, so the player's row must be out of view.
        _game.RunFor(0.5f);
        return HeadlessEngine.FindVisibleNode("OwnRow")!.GetComponentsInChildren<Label>().Select(label => label.Text);
    }

    /// <summary>
    /// Negative amounts scroll towards the end and positive ones back up. The large amount is meant
    /// to reach the last row from any position.
    /// </summary>
    private void ScrollToLastRow()
    {
        _game.ScrollWheel("px:560,1300", -100);
        _game.RunFor(1);
    }

    /// <summary>Closes the game. From its next start on, it uses a server with these responses instead of its local one.</summary>
    private void CloseGameAndConnectServer(Func<HttpRequest, HttpResponse?> getResponse)
    {
        _game.Close();
        Settings.OverriddenValues["BackendAddress"] = ServerUrl;
        Http.AddLocalServer(ServerUrl, getResponse);
    }

    /// <summary>
    /// Works from the board as well as from the home screen. A player who has not chosen a name
    /// ends up in ChangeNamePopup, so tests that need the list call OpenLeaderboardAndEnterName.
    /// </summary>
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

    /// <summary>
    /// The level is set before the event is raised, because the event carries the user and its
    /// listeners would otherwise see the old level.
    /// </summary>
    private void ReachLevel(int level)
    {
        _game.User.Level = level;
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(_game.User, IsEventBoard: false));
    }

    /// <summary>
    /// Needs an open ChangeNamePopup. The queued letters arrive only while the game runs, so a
    /// short run comes before the tap on the button, and a longer one lets the answer to the name
    /// come in.
    /// </summary>
    private void EnterName(string name)
    {
        Keyboard.QueueInput(name);
        _game.RunFor(0.1f);
        _game.Tap("DoneButton");
        _game.RunFor(1);
    }
}
