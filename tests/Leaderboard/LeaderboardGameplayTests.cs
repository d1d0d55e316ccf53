/*
 * Tests the leaderboard from the popup down to the player's account: names, ranks, scrolling, the
 * badge, stored secrets and the behaviour when the server or the network fails. The constructor
 * starts a game that uses a local leaderboard. Tests of the remote server close that game,
 * register a function that answers the requests, and start the game again, because the server
 * address takes effect at a start. Most checks read the saved account, which the game updates from
 * the replies, so tests let the game run for a while before they look.
 */
using Tests.StartupTests;

namespace Tests.LeaderboardTests;

public sealed class LeaderboardGameplayTests : IDisposable
{
    /// <summary>
    /// The rank of a new player. A better rank is a smaller number, so any improvement must fall
    /// below it.
    /// </summary>
    private const int RankBehindAllBots = 200;

    private const string TakenPlayerName = "mei_saturn",
        GuestNameFromServer = "Guest 7";
    /// <summary>
    /// Requests to this address are answered inside the test process by the function given to
    /// Http.AddLocalServer.
    /// </summary>
    private const string ServerUrl = "https://backend.example";

    private readonly HeadlessGame _game = new();

    /// <summary>
    /// The feature is enabled before the start, so that the game already has the leaderboard when
    /// it sets up the account.
    /// </summary>
    public LeaderboardGameplayTests()
    {
        HeadlessGame.EnableGameFeatures("Leaderboard");
        _game.Start();
    }

    /// <summary>
    /// Goes through the current game root on each access, so it stays valid after a restart. A test
    /// that compares values across a change has to copy them first, as several do with the rank.
    /// </summary>
    private LeaderboardEntity SavedLeaderboardAccount => _game.GameRoot.BackendAccountController.LeaderboardEntity;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ANewPlayerMustChooseAnAvailableNameBeforeTheLeaderboardOpens()
    {
        OpenLeaderboard();
        Assert.Equal(nameof(ChangeNamePopup), _game.PopupName);
        EnterName(TakenPlayerName);
        Assert.Equal(nameof(ChangeNamePopup), _game.PopupName);
        // The refused name is still in the field, and EnterName adds to the text that is there.
        DeleteTypedName();
        EnterName("Rosie");
        Assert.Equal(nameof(LeaderboardPopup), _game.PopupName);
        Assert.Equal("Rosie", SavedLeaderboardAccount.display_name);

        void DeleteTypedName()
        {
            // The tap puts the cursor into the field, and one Backspace per letter then empties
            // it.
            _game.Tap("ChangeNamePopup/NameField");
            for (var letter = 0; letter < TakenPlayerName.Length; letter++)
                _game.PressKey(Key.Backspace);
        }
    }

    [Fact]
    public void ANewPlayerHasTheLastRank()
    {
        OpenLeaderboardAndEnterName("Rosie");
        Assert.Equal(RankBehindAllBots, SavedLeaderboardAccount.rank);
    }

    [Fact]
    public void EachTabShowsThePlayersRankOnce()
    {
        OpenLeaderboardAndEnterName("Rosie");
        // The two tabs show different numbers: the world tab the overall rank, the country tab the
        // rank within the country.
        Assert.Contains($"{SavedLeaderboardAccount.rank}", GetTextsOfCurrentPlayerRow());
        _game.Tap("CountryTab");
        Assert.Contains($"{SavedLeaderboardAccount.rank_country}", GetTextsOfCurrentPlayerRow());

        ScrollToLastRow();
        // The copy of the player's row is hidden while the row itself is in view.
        Assert.Null(HeadlessEngine.FindVisibleNode("LeaderboardPopup/CurrentPlayerRow"));
        var own = Assert.Single(Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true), row =>
            row.CurrentPlayerRowBackground.Active
        );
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
        // The picture must match the rank: the row with the text "1" needs the sprite
        // "town/medal-1", and so on up to 3.
        Assert.All(winners, row => Assert.Equal($"town/medal-{row.RankText.Text}", row.MedalPicture.Sprite!.Name));
    }

    [Fact]
    public void TheLeaderboardKeepsItsScrollPositionWhenThePlayerReachesALevel()
    {
        OpenLeaderboardAndEnterName("Rosie");
        _game.Tap("CountryTab");
        ScrollToLastRow();
        // The list is moved away from its end, because at the end an unwanted jump to the last row
        // would go unnoticed.
        ScrollUpALittle();
        var list = PopupManager.FindActivePopup<LeaderboardPopup>()!.PlayerList;
        var position = list.GetNormalizedScrollPosition();
        ReachPlayerLevel(2);
        Assert.Equal(position, list.GetNormalizedScrollPosition(), 0.02f);

        void ScrollUpALittle()
        {
            _game.ScrollWheel("px:560,1300", 10);
            _game.RunFor(1);
        }
    }

    [Fact]
    public void ATapOnATabScrollsToTheFirstRow()
    {
        // Being below row 50 proves that the list was far down before the tap. Afterwards, the
        // last visible row must have an index of at most 10.
        const int IndexOfLowRow = 50,
            MaxRowsOnScreen = 10;
        OpenLeaderboardAndEnterName("Rosie");
        var list = PopupManager.FindActivePopup<LeaderboardPopup>()!.PlayerList;
        _game.Tap("CountryTab");
        ScrollToLastRow();
        _game.Tap("WorldTab");
        // The search covers active rows, so finding rank 1 means that switching tabs brought the
        // beginning of the list into view.
        Assert.Contains(Node.Root.GetComponentsInChildren<LeaderboardRow>(activeOnly: true), row => row.RankText.Text == "1");

        // A tap on the open tab scrolls the list back to its beginning.
        ScrollToLastRow();
        Assert.True(list.GetLastVisibleRowIndex() > IndexOfLowRow);
        _game.Tap("WorldTab");
        _game.RunFor(0.1f);
        Assert.InRange(list.GetLastVisibleRowIndex(), 1, MaxRowsOnScreen);
    }

    [Fact]
    public void ReachingALevelImprovesThePlayersRank()
    {
        OpenLeaderboardAndEnterName("Rosie");
        var countryRank = SavedLeaderboardAccount.rank_country;
        ReachPlayerLevel(2);
        _game.RunFor(1);
        Assert.True(SavedLeaderboardAccount.rank < RankBehindAllBots);
        Assert.True(SavedLeaderboardAccount.rank_country < countryRank);
        // The player's row must be replaced and not added a second time with the new level.
        Assert.Single(SavedLeaderboardAccount.country_leaderboard_items!, row => row.display_name == "Rosie");
    }

    [Fact]
    public void ARenamedPlayerIsListedOnlyUnderTheNewName()
    {
        OpenLeaderboardAndEnterName("Rosie");
        // The second round takes the first name back. It fails if the first renaming left "Rosie"
        // reserved or kept its old row in the list.
        foreach (var (oldName, newName) in new[] { ("Rosie", "Maisie"), ("Maisie", "Rosie") })
        {
            Assert.True(_game.RunUntilCompleted(_game.GameRoot.BackendAccountController.ChangePlayerName(newName)).IsSuccess);
            Assert.Single(SavedLeaderboardAccount.country_leaderboard_items!, row => row.display_name == newName);
            Assert.DoesNotContain(SavedLeaderboardAccount.country_leaderboard_items!, row => row.display_name == oldName);
        }
    }

    [Fact]
    public void ThePlayerKeepsNameAndRankWithoutANetwork()
    {
        OpenLeaderboardAndEnterName("Rosie");
        var rank = SavedLeaderboardAccount.rank;
        SaveAndRestartWithoutNetwork();
        OpenLeaderboard();
        Assert.Equal("Rosie", SavedLeaderboardAccount.display_name);
        Assert.Equal(rank, SavedLeaderboardAccount.rank);
        Assert.Equal(nameof(LeaderboardPopup), _game.PopupName);
    }

    [Fact]
    public void AfterAStartWithoutANetworkTheNameCanBeChangedOnceTheNetworkIsBack()
    {
        OpenLeaderboardAndEnterName("Rosie");
        SaveAndRestartWithoutNetwork();
        OpenLeaderboard();
        // The network returns after the leaderboard was opened offline, so the account has to
        // recover within the running session, without another start.
        Device.IsOnline = true;
        Assert.True(_game.RunUntilCompleted(_game.GameRoot.BackendAccountController.ChangePlayerName("Rosalie")).IsSuccess);
        Assert.Equal("Rosalie", SavedLeaderboardAccount.display_name);
    }

    /// <summary>
    /// The save is requested, given time to happen and flushed to disk before the simulated crash,
    /// since the next start has nothing but the stored data. The device goes offline between the
    /// sessions, so the new one has no network from its beginning.
    /// </summary>
    private void SaveAndRestartWithoutNetwork()
    {
        EventRaiser.RequestPlayerDataSave();
        _game.RunFor(1);
        KeyValueStore.Flush();
        _game.SimulateCrash();
        Device.IsOnline = false;
        _game.Start();
    }

    [Fact]
    public void AtLevelTwoTheTrophyButtonHasABadgeUntilTheLeaderboardIsOpened()
    {
        GoHomeAtPlayerLevel(2);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("TrophyButton/Badge"));
        OpenLeaderboardAndRestart();
        // Only players who have not seen the leaderboard get the badge.
        Assert.True(_game.User.SeenLeaderBoardBefore);
    }

    [Fact]
    public void OpeningTheLeaderboardAtLevelOneDoesNotPreventTheBadgeAtLevelTwo()
    {
        GoHomeAtPlayerLevel(1);
        Assert.Null(HeadlessEngine.FindVisibleNode("TrophyButton/Badge"));
        OpenLeaderboardAndRestart();
        // If the leaderboard counted as seen, the player would get no badge.
        Assert.False(_game.User.SeenLeaderBoardBefore);
    }

    /// <summary>Without a saved leaderboard, the game needs one from the server.</summary>
    private void DeleteSavedWorldLeaderboard() => SavedLeaderboardAccount.leaderboard_items = null;

    /// <summary>
    /// Waits until the deletion has finished and fails the test at once if it did not succeed, so
    /// that later checks don't run with an account that still exists.
    /// </summary>
    private void DeleteAccount() => Assert.True(_game.RunUntilCompleted(_game.GameRoot.CloudSaves.DeleteCloudData(AuthType.PASSWORD, "")));

    /// <summary>
    /// Sets the level directly, without the level-up event that ReachPlayerLevel raises. The
    /// condition is false on every call, so no popup ends the closing early.
    /// </summary>
    private void GoHomeAtPlayerLevel(int playerLevel)
    {
        _game.User.Level = playerLevel;
        _game.GoHomeAndClosePopupsUntil(() => false);
    }

    /// <summary>
    /// The game gets four seconds to save on its own that the leaderboard was seen. The test
    /// requests no save before the crash, so the flag read afterwards is what the game itself has
    /// stored.
    /// </summary>
    private void OpenLeaderboardAndRestart()
    {
        OpenLeaderboard();
        _game.RunFor(4);
        _game.SimulateCrash();
        _game.Start();
    }

    [Fact]
    public void TheSecretsOfAnAccountAreStoredOnlyInAFileThatOtherUsersCannotRead()
    {
        // Brings pending values to disk first, as the search below reads files and would miss a
        // secret that is still in memory.
        KeyValueStore.Flush();
        string[] secrets = [SavedLeaderboardAccount.token, SavedLeaderboardAccount.password, SavedLeaderboardAccount.key];
        var accountFile = PlayerDataFiles.ReadSecretText("account.json")!;
        // Every text contains the empty string, so an empty secret would pass the second condition
        // without proving anything.
        Assert.All(secrets, secret => Assert.True(secret != "" && accountFile.Contains(secret)));
        foreach (
            var file in Directory
                .GetFiles(PlayerDataFiles.Folder, "*", SearchOption.AllDirectories)
                .Where(file => !file.EndsWith("account.json"))
        )
        {
            var text = File.ReadAllText(file);
            Assert.All(secrets, secret => Assert.DoesNotContain(secret, text));
        }
        // Windows has no Unix file modes. Elsewhere the owner may read and write the file, and
        // nobody else has any access.
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(PlayerDataFiles.GetPath("account.json")));
    }

    [Fact]
    public void AccountDataOfAnOldSaveIsMovedToTheAccountFile()
    {
        CloseGameAndDeleteAccountFile();
        KeyValueStoreWriter.SaveString(AccountSaveKeyInOldVersions, AccountJsonOfOldVersion);
        // Removes the compressed copy, so that the account can come from the plain data alone.
        KeyValueStore.Delete(CompressedAccountSaveKeyInOldVersions);
        _game.Start();
        AssertAccountWasMovedToAccountFile();
    }

    [Fact]
    public void CompressedAccountDataOfAnOldSaveIsMovedToTheAccountFile()
    {
        CloseGameAndDeleteAccountFile();
        KeyValueStoreWriter.SaveString(AccountSaveKeyInOldVersions, AccountJsonOfOldVersion);
        // The compressed data is a copy of the plain data.
        KeyValueStoreWriter.SaveString(CompressedAccountSaveKeyInOldVersions, JsonUtils.Compress(AccountJsonOfOldVersion));
        _game.Start();
        AssertAccountWasMovedToAccountFile();
    }

    /// <summary>
    /// The second key is the first with a prefix, "enc_LeaderboardController". Both old values
    /// start with "old ", which lets one search find either of them.
    /// </summary>
    private const string AccountSaveKeyInOldVersions = "LeaderboardController",
        CompressedAccountSaveKeyInOldVersions = "enc_" + AccountSaveKeyInOldVersions,
        AccountJsonOfOldVersion = "{\"token\":\"old token\",\"password\":\"old password\"}";

    private void CloseGameAndDeleteAccountFile()
    {
        // Without the leaderboard feature, the game does not sign in and replace the old token.
        AppSettings.SettingOverridesByName["OnlyFeatures"] = "Inbox";
        // The file is deleted after the game has closed, because a running game could write it
        // again. The caller prepares the old save data next and then starts the game.
        _game.Close();
        File.Delete(Path.Combine(_game.DataFolder, "account.json"));
    }

    private void AssertAccountWasMovedToAccountFile()
    {
        Assert.Equal("old token", SavedLeaderboardAccount.token);
        Assert.Equal("old password", SavedLeaderboardAccount.password);
        // Checks both old keys at once by joining the plain text with the unpacked text: neither
        // the token nor the password may remain there.
        KeyValueStore.Flush();
        Assert.DoesNotContain(
            "old ",
            KeyValueStore.GetString(AccountSaveKeyInOldVersions)
                + JsonUtils.Decompress(KeyValueStore.GetString(CompressedAccountSaveKeyInOldVersions))
        );
        // The old keys no longer hold the account, so a password that survives this restart must
        // come from the new file.
        _game.Restart();
        Assert.Equal("old password", SavedLeaderboardAccount.password);
    }

    [Fact]
    public void IfTheServerFailsTheGameShowsAndUpdatesItsLocalLeaderboard()
    {
        // The rank is copied while the local leaderboard is in use and must be unchanged after the
        // server has answered every request with status 500.
        var localRank = SavedLeaderboardAccount.rank;
        CloseGameAndSetUpRemoteServer(_ => new(500, ""));
        _game.Start();
        OpenLeaderboard();
        Assert.Equal(nameof(LeaderboardPopup), _game.PopupName);
        Assert.Equal(localRank, SavedLeaderboardAccount.rank);
        Assert.True(SavedLeaderboardAccount.AreLeaderboardsLoaded);

        const int NewLevel = 7;
        ReachPlayerLevel(NewLevel);
        _game.RunFor(1);
        // The player has not entered a name in this test, so the row is recognised by its id. Its
        // level shows that the local list is updated despite the failing server.
        Assert.Contains(SavedLeaderboardAccount.country_leaderboard_items!, row =>
            SavedLeaderboardAccount.IsCurrentPlayerRow(row.id) && row.level == NewLevel
        );
    }

    [Fact]
    public void TheTokenOfTheLocalLeaderboardIsNotSentToTheServer()
    {
        var localToken = SavedLeaderboardAccount.token;
        List<HttpRequest> requests = [];
        CloseGameAndSetUpRemoteServer(request =>
        {
            requests.Add(request);
            return new(500, "");
        });
        _game.Start();
        OpenLeaderboard();
        // Proves that the game did contact the server. Without any request, the next check would
        // pass for no reason.
        Assert.Contains(requests, request => request.Url == ServerUrl + "/user/create");
        Assert.DoesNotContain(requests, request => request.Headers.ContainsValue(localToken));
    }

    [Fact]
    public void ALevelReachedWhileTheServerIsOfflineIsReportedWhenTheLeaderboardOpens() =>
        AssertUnreportedPlayerLevelIsReportedLater(
            (newLevel, setServerOffline) =>
            {
                setServerOffline(true);
                ReachPlayerLevel(newLevel);
                _game.RunFor(1);
                // The server is back before the leaderboard opens, so the level can be reported at
                // that moment although the first attempt failed.
                setServerOffline(false);
            }
        );

    [Fact]
    public void ThePlayerLevelOfANewlyLoadedSaveIsReportedWhenTheLeaderboardOpens() =>
        AssertUnreportedPlayerLevelIsReportedLater(
            (newLevel, _) =>
            {
                // The level is changed without a level-up event, so nothing reports it at once.
                // After the restart, the game knows it from the save.
                _game.User.Level = newLevel;
                EventRaiser.RequestPlayerDataSave();
                _game.GameRoot.GameRestart.RestartApp();
            }
        );

    /// <summary>
    /// The server answers with a rank of 100 minus the last reported level, so the rank reveals
    /// which level has arrived: 93 means level 7. The callback must bring the player to the new
    /// level in a way that leaves the server uninformed. It also receives a switch that makes the
    /// server fail.
    /// </summary>
    private void AssertUnreportedPlayerLevelIsReportedLater(Action<int, Action<bool>> reachLevelWithoutReport)
    {
        var (reportedLevel, isOffline) = (0, false);
        CloseGameAndSetUpRemoteServer(request =>
        {
            if (isOffline)
                return new(500);
            // Requests without this field leave the reported level as it is, so their replies
            // repeat the rank of the last report.
            if (request.Body?.Contains("\"kdw\"") == true)
                reportedLevel = JsonUtils.Deserialize<BackendApiModels.SigninRequest>(request.Body)!.level;
            return new(
                200,
                $$"""{ "token": "t", "rank": {{GetRank(reportedLevel)}}, "rank_country": 1, "items": [{ "id": "1" }, { "id": "2" }] }"""
            );
        });
        _game.Start().RunFor(3);
        OpenLeaderboard();
        // Checks the starting point: the first level has been reported, so a wrong rank further
        // down is due to the new level.
        Assert.Equal(GetRank(_game.User.Level), SavedLeaderboardAccount.rank);
        // Leaves the leaderboard, so that the later call of OpenLeaderboard opens it anew. Opening
        // it is what must trigger the missing report.
        _game.PressKey(Key.Escape);
        _game.PressKey(Key.Escape);
        _game.RunUntilIdle();

        const int NewLevel = 7;
        reachLevelWithoutReport(NewLevel, offline => isOffline = offline);
        OpenLeaderboard();
        Assert.Equal(GetRank(NewLevel), SavedLeaderboardAccount.rank);

        static int GetRank(int level) => 100 - level;
    }

    [Fact]
    public void AMessageTellsThePlayerToCheckTheNetworkIfNoLeaderboardCanBeLoaded()
    {
        CloseGameAndSetUpRemoteServer(_ => new(500, ""));
        _game.Start();
        // With a saved list, the game would show that one in spite of the failing server, and the
        // message would not appear.
        DeleteSavedWorldLeaderboard();
        OpenLeaderboard();
        Assert.Equal(
            LocalizedTexts.Get("key_checkyourinternet"),
            HeadlessEngine.FindVisibleNode("LeaderboardStatusText")!.GetComponent<Label>()!.Text
        );
    }

    [Fact]
    public void AnOpenLeaderboardThatCouldNotBeLoadedIsRequestedAgainOnlyWhileTheDeviceIsOnline()
    {
        var requestCount = 0;
        CloseGameAndSetUpRemoteServer(_ =>
        {
            requestCount++;
            return new(500, "");
        });
        _game.Start();
        DeleteSavedWorldLeaderboard();
        OpenLeaderboard();

        // The order matters: the last call shows that the requests resume after the time offline
        // and have not merely stopped for good.
        Assert.True(SendsRequests(isOnline: true));
        Assert.False(SendsRequests(isOnline: false));
        Assert.True(SendsRequests(isOnline: true));

        bool SendsRequests(bool isOnline)
        {
            Device.IsOnline = isOnline;
            // The counter starts at zero for each phase, so requests of an earlier phase don't
            // count. The four seconds must be long enough for at least one new attempt.
            requestCount = 0;
            _game.RunFor(4);
            return requestCount > 0;
        }
    }

    /// <summary>A new server has empty lists for up to an hour.</summary>
    [Fact]
    public void AnEmptyLeaderboardShowsOnlyThePlayer()
    {
        // The account counts as named from here on, so the leaderboard opens without asking for a
        // name. This is set before the game closes and has to survive the restart.
        SkipQuestionForName();
        CloseGameAndSetUpRemoteServer(_ => new(200, """{ "token": "t", "rank": 1, "rank_country": 1, "items": [] }"""));
        _game.Start();
        // The lists saved by the local leaderboard are removed after the start, so that the empty
        // ones from the server are what the popup has to show.
        DeleteSavedLeaderboards();
        OpenLeaderboard();
        Assert.True(_game.ClosePopupsUntil(() => _game.PopupName == nameof(LeaderboardPopup)), _game.PopupName);
        foreach (var tab in new[] { "CountryTab", "WorldTab" })
        {
            _game.Tap(tab);
            Assert.Contains("1", GetTextsOfCurrentPlayerRow());
        }
        // An empty list is a valid answer, so the text for a failed or running request must not be
        // visible.
        Assert.Null(HeadlessEngine.FindVisibleNode("LeaderboardStatusText"));

        void SkipQuestionForName() => SavedLeaderboardAccount.is_temp_name_setted = true;

        void DeleteSavedLeaderboards() =>
            SavedLeaderboardAccount.leaderboard_items = SavedLeaderboardAccount.country_leaderboard_items = null;
    }

    [Fact]
    public void ANameFromTheLocalLeaderboardIsKeptIfItIsAvailableOnTheServer()
    {
        ChooseNameAndRestartWithRemoteServer("Rosie", isAvailableOnServer: true);
        Assert.Equal("Rosie", SavedLeaderboardAccount.display_name);
    }

    [Fact]
    public void EnteringTheSameNameAgainChangesNeitherNameNorRank()
    {
        ChooseNameAndRestartWithRemoteServer("Rosie", isAvailableOnServer: true);
        // The result is ignored on purpose of the test: what counts is that name and rank are the
        // same afterwards.
        _game.RunUntilCompleted(_game.GameRoot.BackendAccountController.ChangePlayerName("Rosie"));
        Assert.Equal("Rosie", SavedLeaderboardAccount.display_name);
        // The reply to a name request contains no rank. The rank of 9 from the creation of the
        // account must therefore survive it and not be reset.
        Assert.Equal(PlayerRankOnServer, SavedLeaderboardAccount.rank);
    }

    [Fact]
    public void APlayerWhoseNameIsTakenOnTheServerIsListedAsAGuest()
    {
        ChooseNameAndRestartWithRemoteServer("Rosie", isAvailableOnServer: false);
        Assert.Equal(GuestNameFromServer, SavedLeaderboardAccount.display_name);
    }

    [Fact]
    public void AGuestWhoEntersATakenNameAgainKeepsTheGuestNameAndTheRank()
    {
        ChooseNameAndRestartWithRemoteServer("Rosie", isAvailableOnServer: false);
        _game.RunUntilCompleted(_game.GameRoot.BackendAccountController.ChangePlayerName("Rosie"));
        Assert.Equal(GuestNameFromServer, SavedLeaderboardAccount.display_name);
        Assert.Equal(PlayerRankOnServer, SavedLeaderboardAccount.rank);
    }

    /// <summary>
    /// The server sends this rank when it creates the account and in no other reply.
    /// </summary>
    private const int PlayerRankOnServer = 9;

    /// <summary>
    /// Takes a name in the local leaderboard first and then moves to a server that creates the
    /// player as "Guest 7". The game has to ask the server for the old name by itself during the
    /// three seconds after the start. The server accepts the name with status 200 or refuses it
    /// with 409.
    /// </summary>
    private void ChooseNameAndRestartWithRemoteServer(string name, bool isAvailableOnServer)
    {
        OpenLeaderboard();
        EnterName(name);
        CloseGameAndSetUpRemoteServer(request =>
        {
            if (request.Url.EndsWith("/user/create"))
                return new(200, $$"""{ "token": "t", "display_name": "{{GuestNameFromServer}}", "rank": {{PlayerRankOnServer}} }""");
            // Requests with a body that lacks the name get 404. Those without a body go on to the
            // last reply, just like those that contain the name.
            if (request.Body != null && !request.Body.Contains($"\"{name}\""))
                return new(404);
            return isAvailableOnServer ? new(200, $$"""{ "token": "t", "display_name": "{{name}}" }""") : new(409);
        });
        _game.Start().RunFor(3);
    }

    [Theory]
    [InlineData(0, "key_no_internet")] // The response got lost.
    [InlineData(422, "key_invalid_nickname")]
    [InlineData(409, "key_username_already_taken")]
    [InlineData(200, "key_default_error")] // The response has no name.
    public void TheResponseStatusDeterminesWhyANameIsRefused(int responseStatus, string reason)
    {
        // None of the replies contains a player name, so even status 200 must lead to an error.
        RestartGameWithRemoteServer(responseStatus);
        Assert.Equal(reason, _game.RunUntilCompleted(_game.GameRoot.BackendAccountController.ChangePlayerName("Rosie")).ErrorTextKey);
    }

    [Fact]
    public void APlayerWhoHasDeletedHerAccountCannotChangeHerName()
    {
        // The same status leads to "key_no_internet" for a player with an account, so the
        // different text below shows that the deletion is noticed first.
        const int NoResponse = 0;
        RestartGameWithRemoteServer(NoResponse);
        DeleteAccount();
        var result = _game.RunUntilCompleted(_game.GameRoot.BackendAccountController.ChangePlayerName("Rosie"));
        // The message does not blame the network.
        Assert.Equal("key_town_movedout", result.ErrorTextKey);
    }

    /// <summary>
    /// Name changes get the given status. All other requests succeed, so that signing in and
    /// deleting the account work and the name change is the one step that can fail.
    /// </summary>
    private void RestartGameWithRemoteServer(int nameChangeStatusCode)
    {
        CloseGameAndSetUpRemoteServer(request =>
            request.Url.EndsWith("/user/update") ? new(nameChangeStatusCode) : new(200, """{ "token": "t", "is_success": true }""")
        );
        _game.Start().RunFor(3);
    }

    [Fact]
    public void AFormerTesterMovesToTheLeaderboardsOfNormalPlayersOnce()
    {
        List<HttpRequest> requests = [];
        CloseGameAndSetUpRemoteServer(request =>
        {
            requests.Add(request);
            // The player counts as a tester until the game reports the new status.
            string isTester = request.Url.EndsWith("/user/update") ? "false" : "true";
            return new(200, $$"""{ "token": "t", "country": "Germany", "country_code": "DE", "items": [], "is_tester": {{isTester}} }""");
        });
        _game.Start().RunFor(3);
        // Forgets the requests of the start, so that the list begins with those that the status
        // report causes.
        requests.Clear();
        ReportTesterStatusIfChanged();
        ReportTesterStatusIfChanged();
        // The new status must reach the server before the profile is loaded again. The last part
        // of each address names the request.
        Assert.Equal(["update", "profile"], requests.Take(2).Select(request => request.Url.Split('/')[^1]));
        // The country code "DE" comes from the server's replies, and the leaderboard of that
        // country must be requested again after the move.
        Assert.Contains(requests, request => request.Url.Contains("/leaderboard/country/DE/"));
        // The second call reports nothing.
        Assert.Single(requests, request => request.Url.EndsWith("/user/update") && request.Body!.Contains("\"is_tester\":false"));

        void ReportTesterStatusIfChanged()
        {
            _game.GameRoot.BackendAccountController.ReportTesterStatus().FireAndForget();
            _game.RunFor(1);
        }
    }

    [Fact]
    public void ABlockedPlayerGetsNoLeaderboardAndReportsNoScore()
    {
        List<string> requests = [];
        CloseGameAndSetUpRemoteServer(request =>
        {
            requests.Add(request.Url);
            return new(200, """{ "token": "t", "is_blocked": true, "items": [] }""");
        });
        _game.Start().RunFor(3);
        // For a player who is not blocked, the game would report the score now.
        ReachPlayerLevel(_game.User.Level);
        _game.RunFor(1);
        // Shows that the game did sign in, so the missing leaderboard and score requests are not
        // due to a lack of contact.
        Assert.Contains(requests, url => url.EndsWith("/user/create"));
        Assert.DoesNotContain(requests, url => url.Contains("leaderboard") || url.EndsWith("/user/score/submit"));
    }

    [Fact]
    public void AfterAnAccountDeletionTheLocalLeaderboardIsBackInTheNextSession()
    {
        DeleteAccount();
        // This restart does not end the session, so the player gets no new account.
        _game.GameRoot.GameRestart.RestartApp();
        _game.RunUntilIdle();
        // The lists must be gone for the rest of the session. The full restart below creates a new
        // account, which starts behind all bots again.
        Assert.False(SavedLeaderboardAccount.AreLeaderboardsLoaded);
        _game.Restart();
        Assert.Equal(RankBehindAllBots, SavedLeaderboardAccount.rank);
    }

    /// <summary>Returns the texts of the copy of the player's row, which is shown while the row itself is out of view.</summary>
    private IEnumerable<string> GetTextsOfCurrentPlayerRow()
    {
        // Gives a tab that was just tapped time to fill its rows. If the player's own row is in
        // view, the copy is hidden and the lookup throws, so this must be called before scrolling
        // down to that row.
        _game.RunFor(0.5f);
        return HeadlessEngine.FindVisibleNode("CurrentPlayerRow")!.GetComponentsInChildren<Label>().Select(label => label.Text);
    }

    /// <summary>
    /// Negative amounts scroll down and positive ones up. The amount is large enough to reach the
    /// end of the lists used here, and the wait lets the movement come to rest.
    /// </summary>
    private void ScrollToLastRow()
    {
        _game.ScrollWheel("px:560,1300", -100);
        _game.RunFor(1);
    }

    /// <summary>The game uses the remote server from its next start on.</summary>
    private void CloseGameAndSetUpRemoteServer(Func<HttpRequest, HttpResponse?> getResponse)
    {
        // The running game is closed before the address changes, so it does not contact the new
        // server. Callers have to start the game themselves, and can change the save before that.
        _game.Close();
        AppSettings.SettingOverridesByName["BackendAddress"] = ServerUrl;
        Http.AddLocalServer(ServerUrl, getResponse);
    }

    /// <summary>
    /// Goes to the home screen first, since the trophy button is there and open popups could cover
    /// it. A player without a name gets the popup for the name instead of the list.
    /// </summary>
    private void OpenLeaderboard()
    {
        _game.GoHomeAndClosePopups();
        _game.Tap("TrophyButton");
        _game.RunFor(2);
    }

    private void OpenLeaderboardAndEnterName(string name)
    {
        OpenLeaderboard();
        EnterName(name);
    }

    /// <summary>
    /// Sets the level before raising the event, so that listeners already find the new value in the
    /// user. The event leads to the report of the score; with an unchanged level, it can be raised
    /// alone.
    /// </summary>
    private void ReachPlayerLevel(int playerLevel)
    {
        _game.User.Level = playerLevel;
        EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(_game.User, IsOnEventBoard: false));
    }

    /// <summary>
    /// Expects the popup for the name to be open. The short run lets the field take the queued
    /// letters before the button is tapped, and the longer one leaves time for the answer.
    /// </summary>
    private void EnterName(string name)
    {
        Keyboard.QueueInput(name);
        _game.RunFor(0.1f);
        _game.Tap("DoneButton");
        _game.RunFor(1);
    }
}
