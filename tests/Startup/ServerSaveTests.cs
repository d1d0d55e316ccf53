/*
 * Runs the game headlessly against a scripted local HTTP server and checks which save the player
 * ends up with, the local one or the one in the server's response. Most tests pack a changed copy
 * of the running game's save with CreateServerSave, then call RestartWithServer, which closes the
 * game, registers the server and starts the game again. The copy has its own coin count, so
 * reading the coins afterwards tells which save was loaded. Server saves must be created while the
 * game is open, because they are copied from its current player save.
 */
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

public sealed class ServerSaveTests : IDisposable
{
    private const string ServerUrl = "https://backend.example";

    /// <summary>The game uses the server version for which a test sets the URL.</summary>
    private const string NewServerUrlSetting = "BackendAddress",
        OldServerUrlSetting = "OldBackendAddress";

    private const string NoSave = "";

    /// <summary>
    /// The server's save counts as further along because 9 is more than 1. Passing the local level
    /// to CreateServerSave instead produces a tie.
    /// </summary>
    private const int PlayerLevelInLocalSave = 1,
        HigherPlayerLevelInServerSave = 9;

    /// <summary>Identifies a save from the server.</summary>
    private const int CoinsInServerSave = 4321;

    private const string CountryInServerResponse = "PT";

    private const string GemPackageId = "gems_1";

    /// <summary>
    /// GemsInPackage has to match what the game grants for GemPackageId, since the purchase tests
    /// expect exactly this difference.
    /// </summary>
    private const int SecondsPerHour = 3600,
        GemsInPackage = 80;

    private const string ExperimentNameInLocalSave = "entered here";

    /// <summary>
    /// xUnit creates a new instance of this class for each test case, so each one begins with a
    /// game that has just been started, before any server is registered here.
    /// </summary>
    private readonly HeadlessGame _game = new HeadlessGame().Start();
    /// <summary>
    /// Filled in order of arrival by the handler that RestartWithServer registers. Index 0 is
    /// therefore the first request after the test's first restart, or after the last Clear.
    /// </summary>
    private readonly List<HttpRequest> _requests = [];

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AStartReplacesTheLocalSaveAndItsExperimentsIfTheServersSaveHasMoreProgress()
    {
        EnterExperimentInLocalSave();
        var serverSave = CreateServerSave(HigherPlayerLevelInServerSave);
        RestartWithServer(_ => CreateServerResponse(serverSave));
        Assert.Equal(CoinsInServerSave, _game.User.Coin);
        Assert.False(IsInExperiment(ExperimentNameInLocalSave));
    }

    [Fact]
    public void AStartKeepsTheLocalSaveAndItsExperimentsIfTheServersSaveHasNoMoreProgress()
    {
        EnterExperimentInLocalSave();
        // The copy has the same level and differs in its coins, so neither save is ahead. A tie
        // must go to the local save.
        var serverSave = CreateServerSave(PlayerLevelInLocalSave);
        RestartWithServer(_ => CreateServerResponse(serverSave));
        Assert.NotEqual(CoinsInServerSave, _game.User.Coin);
        Assert.True(IsInExperiment(ExperimentNameInLocalSave));
    }

    [Fact]
    public void AStartStoresThePlayersCountryFromTheServersResponse()
    {
        RestartWithServer(_ => CreateServerResponse(NoSave));
        Assert.Equal(CountryInServerResponse, Installation.SavedData!.RemoteConfigEntity!.Country);
    }

    [Fact]
    public void TheRequestAtTheGameStartIsMarkedAsSuchAndContainsAPasswordHash()
    {
        const string PasswordHashHeader = "KDW";
        RestartWithServer(_ => CreateServerResponse(NoSave));
        // This compares raw text, so it also relies on the body being written without a space
        // after the colon.
        Assert.Contains("\"is_init\":true", _requests[0].Body);
        // The pattern accepts exactly 32 uppercase hexadecimal digits, without separators.
        Assert.Matches("^[0-9A-F]{32}$", _requests[0].Headers[PasswordHashHeader]);
    }

    [Fact]
    public void AServerSaveThatArrivesAfterTheStartReplacesTheLocalSaveAndItsExperiments()
    {
        var serverSave = CreateServerSave(HigherPlayerLevelInServerSave);
        // With a delay of 3 seconds the start goes on without the response, which the next
        // assertion confirms: the coins are still the local ones.
        RestartWithServer(_ => CreateServerResponse(serverSave) with { SimulatedDelaySeconds = 3 });
        Assert.NotEqual(CoinsInServerSave, _game.User.Coin);
        // Entered only now, after the start and before the response, so that the late replacement
        // has an enrollment to remove.
        EnterExperimentInLocalSave();
        WaitUntilServerSaveIsLoaded();
        Assert.Equal(HigherPlayerLevelInServerSave, _game.User.Level);
        Assert.Equal(CoinsInServerSave, _game.User.Coin);
        Assert.False(IsInExperiment(ExperimentNameInLocalSave));

        // The server's copy lacks this merge. Only if the game goes on storing the loaded save
        // locally can the merged board come back after the restart.
        _game.MergeTwoItems();
        var cells = _game.ItemsOnBoardAsText;
        _game.Restart();
        Assert.Equal(HigherPlayerLevelInServerSave, _game.User.Level);
        Assert.Equal(cells, _game.ItemsOnBoardAsText);
    }

    /// <summary>The player has played on another device while the game stayed open.</summary>
    [Theory]
    [InlineData(HigherPlayerLevelInServerSave, true)]
    [InlineData(PlayerLevelInLocalSave, false)]
    public void AServerSaveReturnedDuringPlayIsLoadedIfItHasMoreProgress(int level, bool isLoaded)
    {
        var response = CreateServerResponse(NoSave);
        // The lambda captures the variable, not its value. Assigning a new response below changes
        // what the running game receives, without another restart.
        RestartWithServer(_ => response);
        response = CreateServerResponse(CreateServerSave(level));
        // The upload is what makes the server answer during play, and that answer carries the
        // save.
        _game.GameRoot.CloudSaves.StartSaveUpload(_game.GameRoot.PlayerSave);
        _game.RunFor(1);
        _game.RunUntil(() => _game.AcceptsInput);
        // Level 9 beats the local level 1, so the coins become 4321. Level 1 is a tie, so the
        // local coins must stay.
        Assert.Equal(isLoaded, _game.User.Coin == CoinsInServerSave);
        // A merge must still work after the response, whether or not the save was loaded.
        _game.MergeTwoItems();
    }

    /// <summary>The server responds to a purchase with a save that has more progress.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(3, false)]
    [InlineData(0, true)]
    [InlineData(3, true)]
    public void APurchaseIsAlsoGrantedInTheServerSaveThatReplacesTheLocalOne(float secondsUntilResponse, bool isAccountLinked)
    {
        var store = new ShopTests.ScriptedPaymentStore();
        StartAndGetServerWithMoreProgress(store, secondsUntilResponse, isAccountLinked);
        // The server's save was copied from this game and keeps its gem count, so this number is
        // the right base for both saves.
        int gemsBefore = _game.User.Gem;
        store.ReportPurchase(GemPackageId, "t1");
        AssertServerSaveIsLoadedWithPurchase(store, gemsBefore);
    }

    /// <summary>The payment store reports the purchase again, because the game restarts before the server's response.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void APurchaseReportedAgainAfterARestartIsGrantedOnceInTheServerSave(bool isAccountLinked)
    {
        var store = new ShopTests.ScriptedPaymentStore();
        var server = StartAndGetServerWithMoreProgress(store, secondsUntilResponse: 3, isAccountLinked);
        int gemsBefore = _game.User.Gem;
        store.ReportPurchase(GemPackageId, "t1");
        // One second is less than the response delay of 3 seconds, so the gems are first granted
        // in the local save, which the server's save will replace later.
        _game.RunFor(1);
        Assert.Equal(gemsBefore + GemsInPackage, _game.User.Gem);

        // The new store reports the same package with the same identifier "t1" as soon as the game
        // connects. The server's save lacks the purchase, so it must gain 80 gems once, not 0 and
        // not 160.
        store = new() { PurchasesReportedOnConnect = [new(GemPackageId, "t1")] };
        RestartWithServer(server, store: store);
        AssertServerSaveIsLoadedWithPurchase(store, gemsBefore);
    }

    /// <summary>The server returns this save from the next request on.</summary>
    private Func<HttpRequest, HttpResponse?> StartAndGetServerWithMoreProgress(
        ShopTests.ScriptedPaymentStore store,
        float secondsUntilResponse,
        bool isAccountLinked
    )
    {
        // The first start gets no save, so it keeps the local one. The save with more progress is
        // created from the running game afterwards and waits for the next request.
        var response = CreateServerResponse(NoSave);
        HttpResponse? Respond(HttpRequest request) => response;
        RestartWithServer(Respond, store: store);
        response = CreateServerResponse(CreateServerSave(HigherPlayerLevelInServerSave)) with
        {
            SimulatedDelaySeconds = secondsUntilResponse,
        };
        if (isAccountLinked)
            _game.GameRoot.AccountLinkController.AccountLinkEntity!.LinkPlatformUser(AuthType.FACEBOOK, "mae");
        // Callers can pass this function to another restart. It still reads the captured variable,
        // so it keeps returning the save with more progress.
        return Respond;
    }

    private void AssertServerSaveIsLoadedWithPurchase(ShopTests.ScriptedPaymentStore store, int gemsBefore)
    {
        // The 12 simulated seconds cover the longest response delay in use, 3 seconds, and the
        // loading after it. The checks wait until the game accepts input again.
        _game.RunFor(12);
        _game.RunUntil(() => _game.AcceptsInput);
        _game.RunFor(2);
        Assert.Equal(HigherPlayerLevelInServerSave, _game.User.Level);
        Assert.Equal(gemsBefore + GemsInPackage, _game.User.Gem);
        // Fails without a confirmation as well as with a second one. After a restart with a new
        // store, only the orders confirmed to that store count.
        Assert.Single(store.ConfirmedOrders);
    }

    /// <summary>The save was uploaded by a device with a correct clock.</summary>
    /// <param name="hoursWhileOpen">By how many hours this device's clock is changed while the game is open.</param>
    /// <param name="hoursWhileClosed">By how many further hours it is changed while the game is closed.</param>
    /// <param name="delaySeconds">The seconds until the server responds.</param>
    [Theory]
    [InlineData(24, 0, 0)]
    [InlineData(24, 0, 3)]
    [InlineData(0, 24, 0)]
    [InlineData(-24, 0, 0)]
    public void AWrongClockDoesNotShortenTimersOfAServerSave(int hoursWhileOpen, int hoursWhileClosed, int delaySeconds)
    {
        const int HoursOfTrade = 48;
        _game.StartItemChainTrade(HoursOfTrade);
        // CreateServerSave copies the player save, so the trade has to be written there first.
        _game.Board.SavePlayerData();
        _game.RunFrames(3);
        // Copied before the clock is changed, so its timers are those of a correct clock.
        var serverSave = CreateServerSave(HigherPlayerLevelInServerSave);
        _game.ShiftClock(hoursWhileOpen * SecondsPerHour);
        _game.RunFor(1);
        _game.Close();
        _game.ShiftClock(hoursWhileClosed * SecondsPerHour);
        RestartWithServer(_ => CreateServerResponse(serverSave) with { SimulatedDelaySeconds = delaySeconds });
        WaitUntilServerSaveIsLoaded();
        Assert.Equal(CoinsInServerSave, _game.User.Coin);
        // Undoes both changes, for example by -24 hours after 24 and 0. The clock is then correct
        // again, and only the few simulated seconds have really passed.
        _game.ShiftClock(-(hoursWhileOpen + hoursWhileClosed) * SecondsPerHour);
        _game.RunFor(1);
        // The tolerance of 0.1 hours is 6 minutes, which leaves room for the seconds simulated
        // since the trade started.
        Assert.Equal(HoursOfTrade, _game.GetHoursLeftForItemChainTrade(), tolerance: 0.1);
    }

    [Theory]
    [InlineData(OldServerUrlSetting)]
    [InlineData(NewServerUrlSetting)]
    public void ANewInstallationLoadsTheServersSaveAtItsFirstStart(string urlSettingName)
    {
        // The game from the field serves only as the source of the save. The second game plays the
        // new installation.
        var serverSave = CreateServerSave(HigherPlayerLevelInServerSave);
        using var game = new HeadlessGame();
        // RestartWithServer acts on the other game, so the address and the server are set here.
        // Both must be in place before Start, because the save has to arrive during that first
        // start.
        AppSettings.SettingOverridesByName[urlSettingName] = ServerUrl;
        Http.AddLocalServer(ServerUrl, _ => CreateServerResponse(serverSave));
        game.Start();
        Assert.Equal(HigherPlayerLevelInServerSave, game.User.Level);
    }

    /// <summary>The old server orders this by announcing another save, but sending none.</summary>
    [Fact]
    public void UnlinkingAnAccountStartsANewGameIfTheOldServerOrdersIt()
    {
        // Any level above 1 would do: it lets the last assertions tell a new game from the kept
        // save.
        _game.User.Level = 7;
        var orderToDeleteSave = CreateServerResponse(NoSave);
        RestartWithServer(_ => orderToDeleteSave, OldServerUrlSetting);
        // The result only shows that the request succeeded. The new game is expected after the
        // restart that follows.
        Assert.NotNull(_game.RunUntilCompleted(_game.GameRoot.CloudSaves.LinkOrUnlinkAccount(isLogout: true, "friend", AuthType.FACEBOOK)));
        _game.GameRoot.GameRestart.RestartApp();
        _game.RunUntil(() => _game.AcceptsInput);
        _game.RunFor(2);
        Assert.Equal(1, _game.User.Level);
        Assert.Equal("none", _game.PopupName);
    }

    [Theory]
    [InlineData("not base64!")]
    [InlineData("AAAA")]
    // The server does not respond.
    [InlineData(null)]
    public void AnUnreadableOrMissingServerSaveLeavesTheLocalSave(string? serverSave)
    {
        // The merge makes the board differ from that of a new game, so equal cells later prove
        // that the local save was kept and not replaced by a fresh one.
        _game.MergeTwoItems();
        var cells = _game.ItemsOnBoardAsText;
        RestartWithServer(_ => serverSave == null ? null : CreateServerResponse(serverSave));
        Assert.Equal(cells, _game.ItemsOnBoardAsText);
    }

    [Fact]
    public void AnIncompleteServerSaveIsIgnored()
    {
        const int LocalCoins = 77;
        _game.User.Coin = LocalCoins;
        // Level 99 is far above the local level, so by progress alone this save would win. It must
        // be ignored because everything but the level is missing.
        var saveWithLevelOnly = JsonUtils.Compress("{\"User\":{\"Level\":99}}");
        RestartWithServer(_ => CreateServerResponse(saveWithLevelOnly));
        Assert.Equal(LocalCoins, _game.User.Coin);
    }

    [Fact]
    public void ALocalSaveIsBackedUpWhenTheServersSaveReplacesItAtAStart()
    {
        const int LocalCoins = 77;
        _game.User.Coin = LocalCoins;
        var serverSave = CreateServerSave(HigherPlayerLevelInServerSave);
        RestartWithServer(_ => CreateServerResponse(serverSave));
        Assert.Equal(CoinsInServerSave, _game.User.Coin);
        var backups = Directory
            .GetFiles(PlayerDataFiles.GetPath(PlayerDataFiles.DamagedFilesFolder))
            .Select(File.ReadAllText)
            .Select(JObject.Parse);
        // Each backup is a JSON store with the packed save under one key, so it is unpacked before
        // the search. The comma after the number keeps 77 from matching a longer number such as
        // 770.
        Assert.Contains(backups, store => JsonUtils.Decompress((string)store["enc_BoardController"]!).Contains($"\"Coin\":{LocalCoins},"));
    }

    [Fact]
    public void LinkingAnAccountLoadsItsSaveAfterTheRestart()
    {
        var serverSave = CreateServerSave(HigherPlayerLevelInServerSave);
        // Only the login request is answered with a save, so the coins can come from nowhere but
        // the linking.
        RestartWithServer(request => CreateServerResponse(request.Url.EndsWith("/user/social/login") ? serverSave : NoSave));

        Assert.NotNull(
            _game.RunUntilCompleted(_game.GameRoot.CloudSaves.LinkOrUnlinkAccount(isLogout: false, "friend", AuthType.FACEBOOK))
        );
        // Saving after this merge must not overwrite the account's save.
        _game.MergeTwoItems();
        _game.GameRoot.GameRestart.RestartApp();
        _game.RunUntilIdle();

        Assert.Equal(CoinsInServerSave, _game.User.Coin);
        // Once the account's save is loaded, normal saving must work again: this merge has to
        // survive the next restart.
        _game.MergeTwoItems();
        var cells = _game.ItemsOnBoardAsText;
        _game.Restart();
        Assert.Equal(cells, _game.ItemsOnBoardAsText);
    }

    /// <param name="serverLevel">The level of the server's save; 0 if it has none.</param>
    [Theory]
    [InlineData(NewServerUrlSetting, 3)]
    [InlineData(OldServerUrlSetting, 3)]
    [InlineData(OldServerUrlSetting, 0)]
    public void LinkingAnAccountKeepsTheLocalSaveAndUploadsItIfItHasMoreProgress(string urlSettingName, int serverLevel)
    {
        const int LocalLevel = 7,
            GemsAfterLinking = 777;
        // Level 3 is below the local level 7, and with 0 there is nothing to load. In both cases
        // the local save has to win.
        var serverSave = serverLevel == 0 ? NoSave : CreateServerSave(serverLevel);
        _game.User.Level = LocalLevel;
        RestartWithServer(_ => CreateServerResponse(serverSave), urlSettingName);
        Assert.NotNull(
            _game.RunUntilCompleted(_game.GameRoot.CloudSaves.LinkOrUnlinkAccount(isLogout: false, "friend", AuthType.FACEBOOK))
        );
        // This change is made between linking and restarting. It is lost if the game stops saving
        // after linking or loads the server's save.
        _game.User.Gem = GemsAfterLinking;
        EventRaiser.RequestPlayerDataSave();
        _game.RunFor(1);
        // Makes the first recorded request the one that the restart sends, so that index 0 below
        // is its upload.
        _requests.Clear();
        _game.GameRoot.GameRestart.RestartApp();
        _game.RunUntilIdle();
        Assert.Equal(LocalLevel, _game.User.Level);
        Assert.Equal(GemsAfterLinking, _game.User.Gem);
        var uploadAtRestart = JObject.Parse(_requests[0].Body!);
        Assert.Equal(LocalLevel, (int)uploadAtRestart["level"]!);
    }

    /// <summary>A newer version of the game has written the server's save.</summary>
    [Theory]
    [InlineData("/user/save", 0)]
    [InlineData("/user/save", 3)]
    [InlineData("/user/social/login", 0)]
    public void BothSavesAreBackedUpWhenTheServersSaveReplacesTheLocalOne(string path, float delaySeconds)
    {
        // The save is edited as JSON to add a field that the local save lacks. Finding the field
        // in a backup shows that what the newer version wrote was kept.
        var newerSave = JObject.Parse(JsonUtils.Decompress(CreateServerSave(HigherPlayerLevelInServerSave)));
        (newerSave["LastSaveVersion"], newerSave["User"]!["Mood"]) = ("99.0.0", "sunny");
        var serverSave = JsonUtils.Compress(newerSave.ToString());
        const int LocalCoins = 77;
        // The server's copy has already been taken, so what is added from here on exists only in
        // the local save.
        _game.User.Coin = LocalCoins;
        (_game.GameRoot.PlayerSave.CouponEntity ??= new()).PaidLetters.Add(new() { CouponId = "paid here" });
        EnterExperimentInLocalSave();
        // The path decides which request brings the save. In the login case the start itself gets
        // none, so the save arrives only with the linking below and is loaded by the restart.
        RestartWithServer(request =>
            CreateServerResponse(request.Url.EndsWith(path) ? serverSave : NoSave) with
            {
                SimulatedDelaySeconds = delaySeconds,
            }
        );
        if (path.EndsWith("login"))
        {
            _game.RunUntilCompleted(_game.GameRoot.CloudSaves.LinkOrUnlinkAccount(isLogout: false, "friend", AuthType.FACEBOOK));
            _game.GameRoot.GameRestart.RestartApp();
        }
        WaitUntilServerSaveIsLoaded();

        Assert.Equal(HigherPlayerLevelInServerSave, _game.User.Level);
        Assert.Equal(CoinsInServerSave, _game.User.Coin);
        Assert.False(IsInExperiment(ExperimentNameInLocalSave));
        // Only the local save contained this paid coupon.
        Assert.Contains(_game.GameRoot.PlayerSave.CouponEntity!.CouponItems, coupon => coupon.CouponID == "paid here");
        Assert.True(_game.ClosePopupsUntil(() => _game.PopupName == nameof(NoticePopup)));
        // A backup holds its save either packed under "enc_BoardController" or as plain text under
        // "BoardController", so both forms are read.
        var backups = Directory
            .GetFiles(PlayerDataFiles.GetPath(PlayerDataFiles.DamagedFilesFolder))
            .Select(file => JObject.Parse(File.ReadAllText(file)))
            .Select(store =>
                (string?)store["enc_BoardController"] is { } packed ? JsonUtils.Decompress(packed) : $"{store["BoardController"]}"
            )
            .Select(save => JObject.Parse(save)["User"]!)
            .Select(user => ((int)user["Coin"]!, (string?)user["Mood"]))
            .ToList();
        // Coins and mood are compared as a pair, so each backup is matched to one save: 77 without
        // a mood is the local one, 4321 with "sunny" the server's.
        Assert.Contains((LocalCoins, null), backups);
        Assert.Contains((CoinsInServerSave, "sunny"), backups);
    }

    /// <summary>
    /// A newer version of the game, which knows more characters, has written the server's save. The game replaces the unknown character by
    /// an earlier one, so the server's save still seems to have more progress than the repaired one.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void AServerSaveThatNeedsRepairIsLoadedOnlyOnce(float delaySeconds)
    {
        const int UnknownCharacter = 9999,
            CoinsAfterLoading = 777;
        // Set only while the copy is made and then put back to 1. The levels are equal, so this
        // number alone puts the server's save ahead.
        _game.GameRoot.PlayerSave.Meta.MetaLevel = UnknownCharacter;
        var serverSave = CreateServerSave(_game.User.Level);
        _game.GameRoot.PlayerSave.Meta.MetaLevel = 1;
        RestartWithServer(_ => CreateServerResponse(serverSave) with { SimulatedDelaySeconds = delaySeconds });
        WaitUntilServerSaveIsLoaded();

        // Loading the server's save again would replace these coins.
        _game.User.Coin = CoinsAfterLoading;
        // The server answers this upload with the same save again, which gives the game a second
        // occasion to load it.
        _game.GameRoot.CloudSaves.StartSaveUpload(_game.GameRoot.PlayerSave);
        _game.RunFor(8);
        Assert.Equal(CoinsAfterLoading, _game.User.Coin);
        Assert.True(_game.AcceptsInput);
    }

    /// <summary>The server compares saves by this progress, without decompressing them.</summary>
    [Fact]
    public void AnUploadContainsTheAppKeyThePlayerIdAndTheProgress()
    {
        // The four numbers differ from each other, so a value sent in the wrong field is noticed.
        const int Level = 5,
            Xp = 123,
            Character = 2,
            CompletedMakeoverSteps = 3;
        _game.SetMakeoverProgress(Character, CompletedMakeoverSteps);
        (_game.User.Level, _game.User.TotalXP) = (Level, Xp);
        AppSettings.SettingOverridesByName["BackendAppKey"] = "the game's key";
        RestartWithServer(_ => CreateServerResponse(NoSave));
        var (sent, headers) = (JObject.Parse(_requests[0].Body!), _requests[0].Headers);
        var expected = new JObject
        {
            ["corvane_id"] = Device.Id,
            ["level"] = Level,
            ["xp"] = Xp,
            ["meta_level"] = Character,
            ["meta_task_max"] = CompletedMakeoverSteps,
            ["is_tester"] = false,
            ["platform_uid"] = "",
        };
        // Values are compared as text, so a number and its string form count as equal. Further
        // fields in the upload are ignored.
        Assert.All(expected.Properties(), part => Assert.Equal($"{part.Value}", $"{sent[part.Name]}"));
        Assert.Equal("the game's key", headers["App-Key"]);
        Assert.Equal(Device.Id, headers["user-id"]);
    }

    [Theory]
    [InlineData(AuthType.PLAYGAMES, "play_games_user_id")]
    [InlineData(AuthType.FACEBOOK, "facebook_user_id")]
    [InlineData(AuthType.APPLE, "apple_user_id")]
    public void AfterAPlatformLoginTheNextStartSendsTheUserIdButNotTheToken(AuthType platform, string userIdField)
    {
        const string UserId = "friend",
            Token = "proof";
        RestartWithServer(_ => CreateServerResponse(NoSave));
        PlatformServices.Current.LoginFunction = _ => Task.FromResult<PlatformUser?>(new(UserId, Token));
        Assert.True(_game.RunUntilCompleted(_game.GameRoot.AccountLinkController.LogInAndLinkAccount(platform)));
        // The login has just completed, so its request is the last one recorded.
        var loginRequest = _requests[^1];
        // The count is also the index of the next request to be recorded, which is the first one
        // of the next start.
        var requestsBefore = _requests.Count;
        _game.SimulateCrash();
        RestartWithServer(_ => CreateServerResponse(NoSave));
        var uploadOfNextStart = _requests[requestsBefore];

        AssertContainsLogin(loginRequest);
        AssertContainsLogin(uploadOfNextStart);
        Assert.Equal(Token, loginRequest.Headers["Platform-Token"]);
        // Searches the requests of both starts: the token may appear in the headers of the login
        // request and nowhere else.
        Assert.Single(_requests, request => request.Headers.ContainsValue(Token));

        // The user id is expected twice, in the common field and in the platform's own field. The
        // platform itself is sent as the number of its enum value.
        void AssertContainsLogin(HttpRequest request)
        {
            var sent = JObject.Parse(request.Body!);
            Assert.Equal((int)platform, (int)sent["auth_type"]!);
            Assert.Equal(UserId, $"{sent["platform_uid"]}");
            Assert.Equal(UserId, $"{sent[userIdField]}");
        }
    }

    /// <summary>
    /// Eight simulated seconds exceed the longest delay used with it, 3 seconds. Loading a save can
    /// block input for a while, so the wait ends only when input is accepted.
    /// </summary>
    private void WaitUntilServerSaveIsLoaded()
    {
        _game.RunFor(8);
        _game.RunUntil(() => _game.AcceptsInput);
    }

    private static void EnterExperimentInLocalSave() =>
        UserAttributes.Current.SaveExperimentEnrollment(ExperimentNameInLocalSave, 1, value: null);

    private static bool IsInExperiment(string name) =>
        UserAttributes.Current.GetAttribute(UserAttributes.ENTERED_EXPERIMENT_NAMES)!.Any(entered => $"{entered}" == name);

    /// <summary>
    /// The update flag is set in every response, even in one without a save. The game therefore has
    /// to compare the progress itself, which the tests with equal levels rely on.
    /// </summary>
    private static HttpResponse CreateServerResponse(string serverSave) =>
        new(
            200,
            JsonUtils.SerializeWithRetries(
                new BackendApiModels.SaveUploadResponse
                {
                    new_board_data = serverSave,
                    force_board_update = true,
                    country = CountryInServerResponse,
                }
            )
        );

    /// <summary>
    /// Works on a copy, so the running game keeps its own level and coins. Everything else, such as
    /// gems and timers, is taken over unchanged.
    /// </summary>
    private string CreateServerSave(int playerLevel)
    {
        var save = InMemorySaveCopier.CreateCopy(_game.GameRoot.PlayerSave);
        (save.User.Level, save.User.Coin) = (playerLevel, CoinsInServerSave);
        return JsonUtils.Compress(JsonUtils.SerializeWithRetries(save));
    }

    /// <summary>
    /// The server function may return null, which stands for a server that does not respond.
    /// </summary>
    private void RestartWithServer(
        Func<HttpRequest, HttpResponse?> server,
        string urlSettingName = NewServerUrlSetting,
        IPaymentStore? store = null
    )
    {
        // The game is closed first and started last, so the store, address and server are all in
        // place before the new start sends its first request.
        _game.Close();
        // Without a store the factory is reset to null, so a store from an earlier restart is not
        // used again.
        PlatformServices.Current.PaymentStoreFactory = store == null ? null : () => store;
        AppSettings.SettingOverridesByName[urlSettingName] = ServerUrl;
        Http.AddLocalServer(ServerUrl, request =>
        {
            _requests.Add(request);
            return server(request);
        });
        _game.Start();
    }
}
