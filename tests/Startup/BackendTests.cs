/*
 * Runs the game against a local server that answers with a prepared record, and checks which of
 * the two games she has afterwards. A test usually packs a changed snapshot of its own game,
 * restarts with a handler that returns it, and then reads level and coins: the marker amount means
 * that the server's game was taken. The handler also logs the requests, so that tests can look at
 * what was sent. Records are made from the running game as it is at that moment, so what a test
 * changes before or after that decides which side has it.
 */
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

public sealed class BackendTests : IDisposable
{
    /// <summary>
    /// Given both to the setting and to the local server; the game reaches the handler only while
    /// the two agree.
    /// </summary>
    private const string Address = "https://backend.example";
    /// <summary>
    /// A number of coins that the local game does not have, so that it gives away a record made by
    /// RecordAtLevel.
    /// </summary>
    private const int Marker = 4321;

    /// <summary>
    /// xUnit makes a new instance of the class for each case, so each has its own started game and
    /// an empty log.
    /// </summary>
    private readonly HeadlessGame _game = new HeadlessGame().Start();
    /// <summary>
    /// Goes on growing over restarts. A test that wants the requests after a certain point has to
    /// clear it or remember an index.
    /// </summary>
    private readonly List<HttpRequest> _requests = [];

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The record is packed before the test is entered, so the entry belongs to the local game and
    /// must vanish with it. The country counts in both cases: it comes with the answer, whether or
    /// not the record is taken.
    /// </summary>
    [Theory]
    [InlineData(3, true)]
    [InlineData(1, false)]
    public void TheServersRecordIsTakenAtTheStartOnlyIfItIsFurtherOn(int level, bool taken)
    {
        var board = RecordAtLevel(level);
        UserAttributes.SaveExperimentEntry("entered here", 1, value: null);
        RestartWith(_ => Answer(board));

        Assert.Equal(taken, _game.User.Coin == Marker);
        Assert.Equal(taken, !IsInTest("entered here"));
        Assert.Equal("PT", ConfigClient.AnalyticsEntity!.RemoteConfigEntity!.Country);
        Assert.Contains("\"is_init\":true", _requests[0].Body);
        Assert.Matches("^[0-9A-F]{32}$", _requests[0].Headers["KDW"]);
    }

    /// <summary>
    /// The answer needs three seconds, so the game first starts with its own record; that is
    /// checked before time runs on. The merge afterwards must outlast a restart, although the
    /// record on offer has the same level and lacks it.
    /// </summary>
    [Fact]
    public void ARecordThatComesLateIsTakenAtOnce()
    {
        var board = RecordAtLevel(9);
        RestartWith(_ => Answer(board) with { DelaySeconds = 3 });
        Assert.NotEqual(Marker, _game.User.Coin);
        UserAttributes.SaveExperimentEntry("entered here", 1, value: null);
        _game.RunFor(5);
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal((9, Marker, false), (_game.User.Level, _game.User.Coin, IsInTest("entered here")));
        _game.Merge();
        var cells = _game.Cells;
        _game.Restart();
        Assert.Equal((9, cells), (_game.User.Level, _game.Cells));
    }

    /// <summary>She has played on elsewhere, while this game stayed open.</summary>
    [Theory]
    [InlineData(9, true)]
    [InlineData(1, false)]
    public void AFurtherRecordThatAnswersASaveInMidPlayIsTakenAtOnce(int level, bool taken)
    {
        // The handler reads this variable anew for each request, so a later assignment changes
        // what the server says without a restart.
        var answer = Answer("");
        RestartWith(_ => answer);
        answer = Answer(RecordAtLevel(level));
        // The upload is what makes the game ask; its answer carries the other record.
        _game.Master.StartSaveUpload(_game.Master.BoardEntity);
        _game.RunFor(1);
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal(taken, _game.User.Coin == Marker);
        // The board has to be playable afterwards, whichever game it now shows.
        _game.Merge();
    }

    /// <summary>The answer to the save that a purchase asks for brings the game of a device that is further on.</summary>
    [Theory]
    [InlineData(0, false, false)]
    [InlineData(3, false, false)]
    [InlineData(3, true, false)]
    [InlineData(0, false, true)]
    [InlineData(3, false, true)]
    [InlineData(3, true, true)]
    public void WhatSheBuysFollowsHerIntoTheFurtherGameOfAnotherDevice(float late, bool leavesBefore, bool isLinked)
    {
        var store = new ShopTests.ScriptedStore();
        var answer = Answer("");
        RestartWith(_ => answer, store: store);
        // Packed before the purchase, so the further game does not contain the 80 gems; they have
        // to be carried over.
        answer = Answer(RecordAtLevel(9)) with { DelaySeconds = late };
        if (isLinked)
            _game.Master.AccountController.AuthenticationEntity!.SetSocialPlatformID(AuthType.FACEBOOK, "mae");
        int gems = _game.User.Gem;
        store.Report("gems_1", "t1");
        if (leavesBefore)
        {
            _game.RunFor(1);
            Assert.Equal(gems + 80, _game.User.Gem);
            // The new store reports the same product and transaction again, as one that was not
            // told of the delivery would.
            store = new() { PaidEarlier = [new("gems_1", "t1")] };
            RestartWith(_ => answer, store: store);
        }
        _game.RunFor(12);
        _game.RunUntil(() => _game.AcceptsInput);
        _game.RunFor(2);
        // Exactly 80 more: none would mean that the purchase was lost with the replaced game, 160
        // that it was credited twice. The last store must have been given one confirmation.
        Assert.Equal((9, gems + 80, 1), (_game.User.Level, _game.User.Gem, store.Confirmed.Count));
    }

    /// <param name="open">By how many hours this device's clock is wrong; the other's was right.</param>
    /// <param name="closed">By how many more when the game starts.</param>
    /// <param name="late">After how many seconds the server answers.</param>
    [Theory]
    [InlineData(24, 0, 0)]
    [InlineData(24, 0, 3)]
    [InlineData(0, 24, 0)]
    [InlineData(-24, 0, 0)]
    public void AWrongClockTakesNothingFromTheOtherDevicesGame(int open, int closed, int late)
    {
        // The trade has 48 hours left by the right clock and gets into the other device's record,
        // which is packed before the clock is shifted.
        _game.Master.BoardEntity.Inventory.ArchiveTaskItems =
        [
            new(DateUtils.GetCurrentSeconds() + 48 * 3600, new ItemLinkID(1, 0)) { Activated = true },
        ];
        _game.Board.Save();
        _game.RunFrames(3);
        var board = RecordAtLevel(9);
        _game.ShiftClock(open * 3600);
        _game.RunFor(1);
        _game.Close();
        // This part of the error arises while the game is closed, so the next start is the first
        // to meet it. RestartWith closes again, which changes nothing here.
        _game.ShiftClock(closed * 3600);
        RestartWith(_ => Answer(board) with { DelaySeconds = late });
        _game.RunFor(8);
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal(Marker, _game.User.Coin);
        // Takes back both shifts at once: -24 hours for 24 and 0.
        _game.ShiftClock(-(open + closed) * 3600);
        _game.RunFor(1);
        var left = _game.Master.BoardEntity.Inventory.ArchiveTaskItems.Sum(trade => trade.EndTimeSeconds - DateUtils.GetCurrentSeconds());
        // The tolerance of 0.1 hours, six minutes, covers the seconds that the test itself plays.
        // A trade moved along with the wrong clock would be off by 24 hours.
        Assert.Equal(48, left / 3600.0, tolerance: 0.1);
    }

    [Theory]
    [InlineData("OldBackendAddress")]
    [InlineData("BackendAddress")]
    public void ANewInstallationGoesOnWithTheServersGameAtItsFirstStart(string setting)
    {
        // The record comes from the first game. The second has never been started, and its address
        // and server are set before Start, so that its first start already finds them; RestartWith
        // would act on the first game.
        var board = RecordAtLevel(9);
        using var game = new HeadlessGame();
        Settings.Overrides[setting] = Address;
        Http.AddLocalServer(Address, _ => Answer(board));
        game.Start();
        Assert.Equal(9, game.User.Level);
    }

    [Fact]
    public void AnUnlinkThatLeavesNoRecordBeginsANewGameAndNoDamagedOne()
    {
        // Level 7 makes the old game recognisable: a new one begins at level 1. The missing popup
        // shows that the start did not take the absent record for damage.
        _game.User.Level = 7;
        RestartWith(_ => Answer(""), "OldBackendAddress");
        Assert.NotNull(_game.RunUntilCompleted(_game.Master.ChangeAccountLink(isLogout: true, "friend", AuthType.FACEBOOK)));
        _game.Master.RestartApp();
        _game.RunUntil(() => _game.AcceptsInput);
        _game.RunFor(2);
        Assert.Equal((1, "none"), (_game.User.Level, _game.PopupName));
    }

    /// <summary>
    /// With null the handler gives no answer at all; the other two arrive but do not hold a record.
    /// </summary>
    [Theory]
    [InlineData("not base64!")]
    [InlineData("AAAA")]
    [InlineData(null)]
    public void AnUnreadableOrSilentServerLeavesTheLocalRecord(string? board)
    {
        // The merge makes the board differ from a fresh one, so a reset would be noticed as well
        // as a replacement.
        _game.Merge();
        var cells = _game.Cells;
        RestartWith(_ => board == null ? null : Answer(board));
        Assert.Equal(cells, _game.Cells);
    }

    [Fact]
    public void ARecordWithNothingButALevelReplacesNothingAndAReplacedOneIsKept()
    {
        _game.User.Coin = 77;
        // Level 99 is far ahead, yet the record is refused, so level alone does not decide.
        RestartWith(_ => Answer(JsonUtils.Compress("{\"User\":{\"Level\":99}}")));
        Assert.Equal(77, _game.User.Coin);

        var board = RecordAtLevel(30);
        RestartWith(_ => Answer(board));
        Assert.Equal(Marker, _game.User.Coin);
        var kept = Directory.GetFiles(DataFiles.GetPath(DataFiles.DamagedFolder)).Select(File.ReadAllText).Select(JObject.Parse);
        // The replaced game lies packed in a file of the folder for damaged ones. The comma in the
        // search text keeps 77 from matching 770.
        Assert.Contains(kept, store => JsonUtils.Decompress((string)store["enc_BoardController"]!).Contains("\"Coin\":77,"));
    }

    [Fact]
    public void ALinkedAccountsRecordIsTheOneAfterTheRestart()
    {
        var board = RecordAtLevel(9);
        // Only the login's answer has the record; saves get none, so it can have come in no other
        // way.
        RestartWith(request => Answer(request.Url.EndsWith("/user/social/login") ? board : ""));

        Assert.NotNull(_game.RunUntilCompleted(_game.Master.ChangeAccountLink(isLogout: false, "friend", AuthType.FACEBOOK)));
        // Played on between the link and the restart: the account's record must win over this
        // merge too, while the merge after the restart must stay.
        _game.Merge();
        _game.Master.RestartApp();
        _game.Settle();

        Assert.Equal(Marker, _game.User.Coin);
        _game.Merge();
        var cells = _game.Cells;
        _game.Restart();
        Assert.Equal(cells, _game.Cells);
    }

    /// <summary>The server keeps what it is sent, and answers with what it had.</summary>
    [Theory]
    [InlineData("BackendAddress", 3)]
    [InlineData("OldBackendAddress", 3)]
    [InlineData("OldBackendAddress", 0)]
    public void ADeviceThatIsFurtherOnKeepsItsGameAsItIsLinked(string setting, int level)
    {
        // Level 0 stands for a server that has no record yet.
        var board = level == 0 ? "" : RecordAtLevel(level);
        (_game.User.Level, _game.User.Gem) = (7, 500);
        RestartWith(_ => Answer(board), setting);
        Assert.True(_game.RunUntilCompleted(_game.Master.ChangeAccountLink(isLogout: false, "friend", AuthType.FACEBOOK)) != null);
        // Changed after the link, so that 777 at the end proves that the latest state was kept and
        // not the one with 500 gems that the link was made with.
        _game.User.Gem = 777;
        EventBusRaiser.SaveBoard();
        _game.RunFor(1);
        // Emptied so that the first entry is the first request after the restart.
        _requests.Clear();
        _game.Master.RestartApp();
        _game.Settle();
        Assert.Equal((7, 777), (_game.User.Level, _game.User.Gem));
        Assert.Equal(7, (int)JObject.Parse(_requests[0].Body!)["level"]!);
    }

    /// <summary>At the start, after it, or with a login. Her other device has a newer version of the game.</summary>
    [Theory]
    [InlineData("/user/save", 0)]
    [InlineData("/user/save", 3)]
    [InlineData("/user/social/login", 0)]
    public void HoweverTheFurtherGameComesBothAreKeptAsTheyWere(string path, float late)
    {
        // Unpacked to put in a field and a version that this game would not write itself; the
        // field shows later whether the record was kept as it came.
        var further = JObject.Parse(JsonUtils.Decompress(RecordAtLevel(9)));
        (further["LastSaveVersion"], further["User"]!["Mood"]) = ("99.0.0", "sunny");
        var board = JsonUtils.Compress(further.ToString());
        _game.User.Coin = 77;
        (_game.Master.BoardEntity.CouponEntity ??= new()).PaidLetters.Add(new() { CouponId = "paid here" });
        UserAttributes.SaveExperimentEntry("entered here", 1, value: null);
        // The record comes only with requests to the path under test; the delay holds for all
        // answers.
        RestartWith(request => Answer(request.Url.EndsWith(path) ? board : "") with { DelaySeconds = late });
        if (path.EndsWith("login"))
        {
            _game.RunUntilCompleted(_game.Master.ChangeAccountLink(isLogout: false, "friend", AuthType.FACEBOOK));
            _game.Master.RestartApp();
        }
        _game.RunFor(8);
        _game.RunUntil(() => _game.AcceptsInput);

        Assert.Equal((9, Marker, false), (_game.User.Level, _game.User.Coin, IsInTest("entered here")));
        // What was paid for here has to turn up in the game that replaced this one.
        Assert.Contains(_game.Master.BoardEntity.CouponEntity!.CouponItems, letter => letter.CouponID == "paid here");
        Assert.True(_game.ListenFor(() => _game.PopupName == nameof(NoticePopup)));
        // A kept file holds the record either packed or as plain JSON, so both forms are read.
        var kept = Directory
            .GetFiles(DataFiles.GetPath(DataFiles.DamagedFolder))
            .Select(file => JObject.Parse(File.ReadAllText(file)))
            .Select(store =>
                (string?)store["enc_BoardController"] is { } packed ? JsonUtils.Decompress(packed) : $"{store["BoardController"]}"
            )
            .Select(record => JObject.Parse(record)["User"]!)
            .Select(user => $"{user["Coin"]} {user["Mood"]}");
        // Other files may lie there too. "77 " ends in a space because the local record has no
        // mood; "4321 sunny" proves that the unknown field was not lost.
        Assert.Superset(new HashSet<string> { "77 ", $"{Marker} sunny" }, kept.ToHashSet());
    }

    /// <summary>A newer version of the game, on her other device, knows friends that this one lacks.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void AGameThatThisVersionCannotHoldAsItCameDoesNotComeAgainAndAgain(float late)
    {
        // Raised just for the snapshot and then set back. As the levels are equal, the meta level
        // is what puts the record ahead.
        _game.Master.BoardEntity.Meta.MetaLevel = 9999;
        var board = RecordAtLevel(_game.User.Level);
        _game.Master.BoardEntity.Meta.MetaLevel = 1;
        RestartWith(_ => Answer(board) with { DelaySeconds = late });
        _game.RunFor(8);
        _game.RunUntil(() => _game.AcceptsInput);
        _game.User.Coin = 777;
        _game.Master.StartSaveUpload(_game.Master.BoardEntity);
        _game.RunFor(8);
        // The server has given the same record again in answer to the upload. Had it been taken a
        // second time, the coins would be back at the marker.
        Assert.Equal((777, true), (_game.User.Coin, _game.AcceptsInput));
    }

    /// <summary>The server tells games apart without unpacking them.</summary>
    [Fact]
    public void TheServerIsToldWhoseGameItGetsAndHowFarThatIs()
    {
        _game.SkipMakeoverTo(2, 3);
        (_game.User.Level, _game.User.TotalXP) = (5, 123);
        // Set before the restart, whose first request is the one examined.
        Settings.Overrides["BackendAppKey"] = "the game's key";
        RestartWith(_ => Answer(""));
        var (sent, headers) = (JObject.Parse(_requests[0].Body!), _requests[0].Headers);
        var expected = new JObject
        {
            ["corvane_id"] = Device.Id,
            ["level"] = 5,
            ["xp"] = 123,
            ["meta_level"] = 2,
            ["meta_task_max"] = 3,
            ["is_tester"] = false,
            ["platform_uid"] = "",
        };
        // Compared as text, part by part, so the number 5 and "5" are equal and further fields in
        // the request do no harm.
        Assert.All(expected.Properties(), part => Assert.Equal($"{part.Value}", $"{sent[part.Name]}"));
        Assert.Equal(("the game's key", Device.Id), (headers["App-Key"], headers["user-id"]));
    }

    [Theory]
    [InlineData(AuthType.PLAYGAMES, "play_games_user_id")]
    [InlineData(AuthType.FACEBOOK, "facebook_user_id")]
    [InlineData(AuthType.APPLE, "apple_user_id")]
    public void APlatformsLoginLinksTheGameAndIsNamedWithEachSaveFromThenOn(AuthType kind, string name)
    {
        RestartWith(_ => Answer(""));
        AccountController.PlatformLogin = _ => Task.FromResult<PlatformUser?>(new("friend", "proof"));
        Assert.True(_game.RunUntilCompleted(_game.Master.AccountController.Login(kind)));
        // The last request so far is the login's. The log outlasts the crash, so the next index is
        // the first request of the new run, which must name the same account.
        var link = _requests.Count - 1;
        _game.SimulateCrash();
        RestartWith(_ => Answer(""));
        foreach (var request in (HttpRequest[])[_requests[link], _requests[link + 1]])
        {
            var sent = JObject.Parse(request.Body!);
            Assert.Equal(((int)kind, "friend", "friend"), ((int)sent["auth_type"]!, $"{sent["platform_uid"]}", $"{sent[name]}"));
        }
        Assert.Equal("proof", _requests[link].Headers["Platform-Token"]);
        // The platform's proof goes along once, with the login, and not with the saves that
        // follow.
        Assert.Single(_requests, request => request.Headers.ContainsValue("proof"));
    }

    private static bool IsInTest(string name) =>
        UserAttributes.GetAttribute(UserAttributes.TEST_ENTERED_NAMES)!.Any(entered => $"{entered}" == name);

    /// <summary>
    /// Each answer asks for the replacement, yet the tests with level 1 expect the local game to
    /// stay, so the flag alone does not bring it about. Tests add a delay by copying the answer.
    /// </summary>
    private static HttpResponse Answer(string board) =>
        new(
            200,
            JsonUtils.SerializeWithRetries(
                new ApiModels.DataSaveResponse
                {
                    new_board_data = board,
                    force_board_update = true,
                    country = "PT",
                }
            )
        );

    /// <summary>
    /// Level and coins are written into a snapshot, so the running game keeps its own; otherwise
    /// the tests in which it stays would find the marker in it. Everything else is as it is at the
    /// time of the call.
    /// </summary>
    private string RecordAtLevel(int level)
    {
        var record = SaveSnapshot.Create(_game.Master.BoardEntity);
        (record.User.Level, record.User.Coin) = (level, Marker);
        return JsonUtils.Compress(JsonUtils.SerializeWithRetries(record));
    }

    /// <summary>
    /// Closes first, so that store, address and server are in place when the game starts and asks.
    /// Without a store the factory is reset to null. Called again, it puts a new handler at the
    /// same address.
    /// </summary>
    private void RestartWith(Func<HttpRequest, HttpResponse?> server, string setting = "BackendAddress", IPaymentStore? store = null)
    {
        _game.Close();
        IAPController.PlatformStoreFactory = store == null ? null : () => store;
        Settings.Overrides[setting] = Address;
        Http.AddLocalServer(Address, request =>
        {
            // Logged before the handler decides, so requests that get no answer are in the log
            // too.
            _requests.Add(request);
            return server(request);
        });
        _game.Start();
    }
}
