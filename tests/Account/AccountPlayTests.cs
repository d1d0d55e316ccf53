/*
 * Plays a headless game against an in-memory server to check which game, purchases and letters
 * survive when accounts are linked, left, shared between devices or deleted. Open begins a device,
 * and Restart and Exchange close the game, put up the server again and start anew. The server's
 * files outlive each game, which is how a second device finds what the first has shared. Tests
 * bend the traffic through _answer, _failingPath and _store, and Serve is where these are wired
 * in. Most steps go through the real buttons, with Rest in between to let replies and popups
 * arrive.
 */
using Tests.StartupTests;

namespace Tests.AccountTests;

/// <summary>Developers link an account by naming its id; the town behind an address keeps the game that its devices share.</summary>
public sealed class AccountPlayTests : IDisposable
{
    /// <summary>
    /// Serve registers the local server under this prefix and cuts it off before the server sees
    /// the URL.
    /// </summary>
    private const string Address = "https://backend.example";

    /// <summary>
    /// One set of files for the whole test, however many games it opens. Names that start with
    /// "save-" hold shared games; the others hold what the server knows of its accounts.
    /// </summary>
    private readonly InMemoryServerFiles _files = new();
    /// <summary>
    /// Gets the request and the reply that the server has already worked out, and returns what the
    /// game is to receive. Null means that no reply comes, though the server has done its work.
    /// </summary>
    private Func<HttpRequest, HttpResponse, HttpResponse?> _answer = (_, answer) => answer;
    /// <summary>
    /// A request whose URL ends so gets a 500 without reaching the server, so unlike a lost answer
    /// it changes nothing there.
    /// </summary>
    private string? _failingPath;
    /// <summary>
    /// While this is null, Serve leaves the platform's store factory alone. A test that sets it has
    /// to start the game again before the store is used.
    /// </summary>
    private ShopTests.ScriptedStore? _store;
    /// <summary>
    /// One game runs at a time: a test disposes of it before it opens the next, and Dispose takes
    /// the last.
    /// </summary>
    private HeadlessGame _game = null!;

    private AuthenticationEntity Account => _game.Master.AccountController.AuthenticationEntity!;

    /// <summary>
    /// Looked up afresh at each use, so after a link it is a spawner of the game that has taken
    /// over.
    /// </summary>
    private ItemEntity Spawner => _game.Board.Spawners.First(item => item.Entity.IsMovable()).Entity;

    /// <summary>
    /// Single throws unless exactly one game is shared, so a test that compares this level also
    /// checks that there is no second copy.
    /// </summary>
    private int SharedLevel => SharedLevels.Single().Value;

    private Dictionary<string, int> SharedLevels =>
        _files
            .TextsByFileName.Where(file => file.Key.StartsWith("save-"))
            .ToDictionary(file => file.Key, file => JsonUtils.Deserialize<CloudSave>(file.Value)!.level);

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Level 9 meets level 2, so the second device takes over the first one's game, and keeps it
    /// after unlinking and even after deleting the account.
    /// </summary>
    [Fact]
    public void The_second_device_goes_on_where_the_first_is_further_and_each_can_leave()
    {
        Open(seed: 1, level: 9);
        Link();
        Assert.Equal((9, AuthType.FACEBOOK, "com.facebook_mae"), (_game.User.Level, Account.AuthType, Account.FacebookUserID));
        _game.Dispose();

        Open(seed: 2, level: 2);
        // Held on to so that it can be told after the link whether the portraits were loaded anew.
        var ownFace = _game.Master.AvatarPortraitController.GetPortrait(1).Sprite;
        // A leftover of the game that is about to be replaced; the link has to clear it away.
        DataFiles.WriteBytes("Portraits/character_2.png", [1]);
        Link();
        Assert.Equal((9, false), (_game.User.Level, Account.IsAnonymous()));
        // The faces of the game that was left are not those of this one.
        Assert.NotSame(ownFace, _game.Master.AvatarPortraitController.GetPortrait(1).Sprite);
        Assert.False(DataFiles.Exists("Portraits/character_2.png"));

        Unlink();
        Assert.Equal((9, true, ""), (_game.User.Level, Account.IsAnonymous(), $"{Account.FacebookUserID}"));
        // The journal began with the second device, so the first one's login is not in it. Leaving
        // an account without deleting it is reported with is_delete=0.
        Assert.Equal(["is_delete=0 is_login=1 com.facebook_mae", "is_delete=0 is_login=0 com.facebook_mae"], ReportedLinks());

        Delete();
        Assert.True(HeadlessEngine.FindVisibleNode("CheckMarkIcon") != null && MasterApiController.IsAccountDeleted);
        Restart();
        Assert.True(_game.Master.LeaderboardController.LeaderboardEntity.HasLeaderboards);
        Assert.Equal((9, 0), (_game.User.Level, InboxService.GetMailCount()));
    }

    /// <summary>
    /// The coins change without a level being gained, and have to reach the server both on closing
    /// and on minimizing. In the third case the server no longer accepts the credentials that the
    /// other device holds.
    /// </summary>
    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void WhatSheHasPlayedWithinALevelGoesOnOnHerOtherDevice(bool isClosed, bool isTokenForgotten)
    {
        Open(seed: 1, level: 8);
        Link();
        Restart();
        // The game at level 8, before the coins. Put back further down, it makes this machine the
        // other device, with the same account.
        var otherDevice = DataFiles.ReadText(Store.FileName)!;
        _game.User.Level = 9;
        Restart();
        _game.User.Coin = 777;
        if (isClosed)
            _game.Close();
        else
            _game.MinimizeFor(1);

        // From here on the 777 coins are nowhere in this device's game file, so they can come only
        // from the server.
        DataFiles.WriteText(Store.FileName, otherDevice);
        _game.SimulateCrash();
        // A hash "abc" becomes "anotherabc", which no longer matches what the game sends. The
        // shared games are left as they are. The names are listed first because the loop writes to
        // the dictionary they come from.
        if (isTokenForgotten)
            foreach (var name in _files.TextsByFileName.Keys.Where(name => !name.StartsWith("save-")).ToList())
                _files.TextsByFileName[name] = _files.TextsByFileName[name].Replace("\"password_hash\":\"", "\"password_hash\":\"another");
        Serve();
        _game.Start();
        // With valid credentials the further game has to be there as soon as Start is done. Only
        // the case with the changed hash is given more time.
        if (isTokenForgotten)
            Rest();
        Assert.Equal(777, _game.User.Coin);
    }

    /// <summary>The server's copy has more experience than the game from then on.</summary>
    [Fact]
    public void WhereALevelTakesLessThanBeforeALinkedGameGoesOn()
    {
        Open(seed: 1, level: 5);
        Link();
        // Sets up a player at level 5 whose level used to take ten times the experience. TotalXP
        // is moved along with LevelXP: had they been 1000 and 30, they would become 1050 and 80,
        // as the right side is worked out before either is assigned.
        var record = _game.Master.BoardEntity;
        (record.LastLegacyLevelXPRange, record.LastLegacyLevelXPRangeLevel) = (10 * record.LastLegacyLevelXPRange, 5);
        (_game.User.LevelXP, _game.User.TotalXP) = (80, _game.User.TotalXP - _game.User.LevelXP + 80);
        Restart();
        // The 80 points have been converted to the shorter level, so the game now has less
        // experience than the copy it shared before.
        Assert.InRange(_game.User.LevelXP, 0, 40);
        _game.User.Coin = 777;
        _game.MinimizeFor(1);
        Rest();
        Restart();
        // Had the server's copy won by its greater experience, the coins would be back at their
        // old number.
        Assert.Equal((777, true), (_game.User.Coin, _game.AcceptsInput));
    }

    /// <summary>In turn, as she goes from one to the other.</summary>
    [Theory]
    [InlineData(5, 0, false)]
    [InlineData(5, 1, false)]
    [InlineData(0, 1, true)]
    public void AtTheSameLevelEachDeviceKeepsItsGameUnlessOnlyTheMakeoverIsFurther(int xp, int tasks, bool isTaken)
    {
        // With 5 more experience the devices stay apart, with or without a makeover task more.
        // With the task alone and equal experience, the other device takes the game over.
        Open(seed: 1, level: 9);
        Link();
        Restart();
        var other = DataFiles.ReadText(Store.FileName)!;
        _game.SkipMakeoverTo(1, tasks);
        (_game.User.TotalXP, _game.User.Coin) = (_game.User.TotalXP + xp, 777);
        // Even turns are on the device with the 777 coins, odd ones on the other. So with isTaken
        // false the coins are there, gone, there, gone, and with isTaken true they are there in
        // all four turns.
        for (var turn = 0; turn < 4; turn++)
        {
            Restart();
            Assert.Equal(turn % 2 == 0 || isTaken, _game.User.Coin == 777);
            // Swaps the two game files by hand, as Exchange does, but leaves the start to the
            // Restart at the top of the loop.
            _game.Close();
            var left = DataFiles.ReadText(Store.FileName)!;
            DataFiles.WriteText(Store.FileName, other);
            other = left;
            _game.SimulateCrash();
        }
    }

    /// <summary>At the same level each device plays its own game, until one is a level further. The store has long had the order as confirmed.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void WhatSheHasBoughtInTheGameThatGivesWayIsStillHers(float late)
    {
        // The store will not report t1 and t2 again once they are confirmed, so the 160 gems can
        // reach the other game only through the game that gives way.
        Open(seed: 1, level: 9);
        Link();
        var store = _store = new();
        Restart();
        // The other device's game, taken before the purchases.
        var other = DataFiles.ReadText(Store.FileName)!;
        var gems = _game.User.Gem;
        store.Report("gems_1", "t1");
        store.Report("gems_1", "t2");
        _game.RunFor(5);
        // Each gems_1 is worth 80, so two transactions make 160.
        Assert.Equal((gems + 160, 2), (_game.User.Gem, store.Confirmed.Count));
        Exchange(ref other);
        // Both devices are at level 9, so this one keeps its own game and knows nothing of the
        // purchases yet.
        Assert.Equal(gems, _game.User.Gem);
        _game.User.Level = 10;
        // Shares level 10, which makes this the game that the first device has to give way to.
        Restart();

        // At 3 seconds the further game arrives well after the start, when play has already begun.
        _answer = (_, answer) => answer with { DelaySeconds = late };
        Exchange(ref other);
        _game.RunFor(12);
        Assert.Equal((10, gems + 160, nameof(PurchaseCompletePopup)), (_game.User.Level, _game.User.Gem, _game.PopupName));
        // She is thanked once for both.
        _game.PressKey(Key.Escape);
        _game.RunFor(6);
        Assert.False(PopupManager.IsPopupActive<PurchaseCompletePopup>());
        // The counter on the screen is checked apart from the balance, since the gems came in
        // without a purchase being made in this game.
        Assert.Equal(gems + 160, _game.Master.CurrencyCounters.Gem);
        // A second start must neither lose the carried purchases nor pay them again.
        Restart();
        Assert.Equal((10, gems + 160), (_game.User.Level, _game.User.Gem));
    }

    /// <summary>What she bought on one device is news on the other, but only once.</summary>
    [Fact]
    public void SheIsThankedOnceForAllThatComesOver()
    {
        // Four products are bought on the first device, then the other gets a level ahead twice.
        // The first time its game comes over both kinds of thanks are due, the second time none.
        Open(seed: 1, level: 9);
        HeadlessEngine.EnableFeatures("SeasonPass", "Safe");
        Link();
        _store = new();
        Restart();
        var other = DataFiles.ReadText(Store.FileName)!;
        var gems = _game.User.Gem;
        foreach (var product in (string[])["gems_1", "gems_2", "energy_pack", "season_gold_pass"])
            _store.Report(product, product);
        _game.RunFor(5);
        // Read again after the purchases: this is the number that both rounds have to end with.
        gems = _game.User.Gem;

        // Kept in alphabetical order, because the popups seen are sorted before they are compared.
        string[] thanks = [nameof(PurchaseCompletePopup), nameof(SeasonPassPurchaseSuccessPopup)];
        foreach (var expected in new[] { thanks, [] })
        {
            // To the other device, a level up, a restart to share it, and back to the first
            // device, which then finds the further game.
            Exchange(ref other);
            _game.User.Level++;
            Restart();
            Exchange(ref other);
            List<string> seen = [];
            // Returning false keeps the listener going to its end, so a popup that came twice
            // would be in the list twice and fail the comparison.
            _game.ListenFor(() =>
            {
                seen.Add(_game.PopupName);
                return false;
            });
            Assert.Equal(expected, seen.Where(thanks.Contains).Order());
            Assert.Equal((gems, gems, true), (_game.User.Gem, _game.Master.CurrencyCounters.Gem, PassIsOpen()));
        }

        // False also when no season is running.
        bool PassIsOpen() => CurrentGame.Season is { SavedProgress.IsPaid: true };
    }

    /// <summary>Her payment was on its way as the game of the other device took the place of the one in which she had pressed the price.</summary>
    [Theory]
    [InlineData("safe_1", 70, false)]
    [InlineData("safe_1", 70, true)]
    [InlineData("double_treat", 130, true)]
    public void WhatIsPaidAfterTheOtherGameHasComeIsWhatWasPromised(string product, int paid, bool isInPlay)
    {
        Open(seed: 1, level: 9);
        HeadlessEngine.EnableFeatures("Safe", "SpecialOffers");
        Link();
        _store = new();
        Restart();
        _game.User.Level = 10;
        // The further game is made from this one: raised to level 10 with 90 in the safe, copied,
        // then set back to level 9 with 70.
        _game.User.PiggyBankEntity.PiggyBankTotalGemCount = 90;
        var further = JsonUtils.Compress(JsonUtils.SerializeWithRetries(_game.Master.BoardEntity));
        _game.User.Level = 9;
        _game.User.PiggyBankEntity.PiggyBankTotalGemCount = 70;
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(product)!);
        // The slip shows that the store has been asked. It is handed back with the payment below,
        // which ties the payment to this attempt.
        _game.RunUntil(() => _store.Slip != null);
        _store.Fail(product, PurchaseFailureReason.NotPaidYet);
        _game.ListenFor(() => false);

        // Set only now, so that the purchase begins in the old game.
        _answer = (request, answer) => request.Url.EndsWith("/user/save") ? Bringing(further) : answer;
        if (isInPlay)
            _game.MinimizeFor(60);
        else
            Restart();
        _game.RunUntil(() => _game.User.Level == 10);
        Rest();
        // With the offers switched off, what double_treat contains has to come from what was noted
        // when the price was pressed.
        MasterController.Instance.SpecialOffersConfig!.SpecialOffers.ForEach(offer => offer.Active = false);
        var gems = _game.User.Gem;
        _store.Report(product, "t1", _store.Slip);
        _game.RunUntil(() => _store.Confirmed.Count > 0);
        // The safe still holds 90, so the payment has not emptied the one belonging to the game
        // that came.
        Assert.Equal((gems + paid, 90), (_game.User.Gem, _game.User.PiggyBankEntity.PiggyBankTotalGemCount));
    }

    /// <summary>
    /// The server has yet to hear of what she has bought as she logs in, and finds the further game of another device. The safe there is another
    /// one, of the same size.
    /// </summary>
    [Theory]
    [InlineData("gems_1", 80)]
    [InlineData("safe_1", 70)]
    public void WhatIsPaidAsSheLogsInIsHersInTheGameThatSheFinds(string product, int paid)
    {
        // The first game only supplies what the account will bring: level 10 with 90 in the safe.
        // The purchase is made on the second device, at level 9 with 70 in its own.
        Open(seed: 1, level: 9);
        HeadlessEngine.EnableFeatures("Safe");
        Link();
        _game.User.Level = 10;
        _game.User.PiggyBankEntity.PiggyBankTotalGemCount = 90;
        // The gems are those of the game that will be found, so the expected sum leaves out
        // whatever the second device had.
        var (further, gems) = (JsonUtils.Compress(JsonUtils.SerializeWithRetries(_game.Master.BoardEntity)), _game.User.Gem);
        _game.Dispose();

        Open(seed: 2, level: 9);
        _store = new();
        HeadlessEngine.EnableFeatures("Safe");
        Restart();
        _game.User.PiggyBankEntity.PiggyBankTotalGemCount = 70;
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(product)!);
        _game.RunUntil(() => _store.Slip != null);
        // The login is answered at once and all else after 5 seconds, so it overtakes the news of
        // the purchase.
        _answer = (request, answer) => request.Url.EndsWith("/user/social/login") ? Bringing(further) : answer with { DelaySeconds = 5 };
        _store.Report(product, "t1", _store.Slip);
        // The transaction has to be in the game before the login begins; otherwise it would simply
        // be paid into the new one.
        _game.RunUntil(() => _game.Master.BoardEntity.Meta.HasTransaction("t1"));
        // The login is called directly because Link rests in between, which would give the delayed
        // replies time to arrive.
        Assert.True(_game.RunUntilCompleted(_game.Master.AccountController.Login(AuthType.FACEBOOK)));
        AccountController.RestartAfterDelay().FireAndForget();
        // While the game is being replaced there may be no player. Null is not equal to 10, so the
        // wait goes on through that gap.
        _game.RunUntil(() => CurrentGame.Player?.User.Level == 10 && _store.Confirmed.Count > 0);
        Assert.Equal((gems + paid, 90), (_game.User.Gem, _game.User.PiggyBankEntity.PiggyBankTotalGemCount));
    }

    /// <summary>Her game waits on this computer with what she has paid for in it, though the store has not been told yet.</summary>
    [Fact]
    public void WhatSheWasPaidIsNotPaidAgainToWhoeverLogsInAfterHer()
    {
        Open(seed: 1, level: 9);
        Link();
        _store = new();
        Restart();
        var gems = _game.User.Gem;
        // Copied before the purchase, so his game has the same number of gems as hers. Any
        // increase at the end could only be her payment in his game.
        var his = CopyAtLevel10();
        Unlink();
        _answer = (request, answer) => request.Url.EndsWith("/user/social/login") ? Bringing(his) : answer with { DelaySeconds = 5 };
        _store.Report("gems_1", "t1");
        _game.RunUntil(() => _game.Master.BoardEntity.Meta.HasTransaction("t1"));
        // The developer's id decides which account the login is for, so it has to change before
        // Login.
        Settings.Overrides[AccountController.DeveloperIdSetting] = "ben";
        Assert.True(_game.RunUntilCompleted(_game.Master.AccountController.Login(AuthType.FACEBOOK)));
        AccountController.RestartAfterDelay().FireAndForget();
        _game.RunUntil(() => CurrentGame.Player?.User.Level == 10 && _store.Confirmed.Count > 0);
        // The wait above also requires a confirmation, so the transaction is settled with the
        // store and still not paid to him.
        Assert.Equal(gems, _game.User.Gem);
    }

    /// <summary>
    /// A rise in level makes the device that is behind give way, and the repeated 10 and 12 let
    /// both go on with games of their own. So t2 is bought in a game without t1, and the two come
    /// together only when level 11 is taken over.
    /// </summary>
    [Fact]
    public void HoweverHerDevicesTakeTurnsEachPurchaseIsOnceInTheGameThatGoesOn()
    {
        Open(seed: 1, level: 9);
        Link();
        _store = new();
        Restart();
        var other = DataFiles.ReadText(Store.FileName)!;
        var gems = _game.User.Gem;
        int[] levels = [10, 10, 11, 12, 12, 13];
        for (var turn = 0; turn < levels.Length; turn++)
        {
            // A fresh store for each turn knows one transaction alone, so purchases from earlier
            // turns can only come from the games.
            _store = new();
            Exchange(ref other);
            _store.Report("gems_1", $"t{turn}");
            _game.RunFor(5);
            _game.User.Level = levels[turn];
            // Whichever game is in play, its gems have to match the orders it lists. A purchase
            // paid twice, or listed without being paid, shows up here at once.
            Assert.Equal(gems + 80 * Orders().Count, _game.User.Gem);
        }
        Exchange(ref other);
        // The last device stood at 12 and now finds 13. All six orders are there, for 480 gems.
        Assert.Equal(["t0", "t1", "t2", "t3", "t4", "t5"], Orders().Order());
        Assert.Equal(gems + 6 * 80, _game.User.Gem);

        List<string?> Orders() => _game.Master.BoardEntity.Meta.PurchasedItemEntities.ConvertAll(purchase => purchase.TransactionID);
    }

    /// <summary>She has left her account on this machine, and it is linked again, by her or by somebody else.</summary>
    /// <param name="isFurther">Whether the account's game is further already then, or only later.</param>
    /// <param name="buysBetween">She buys when she has left it.</param>
    [Theory]
    [InlineData("mae", true)]
    [InlineData("mae", false)]
    [InlineData("mae", true, true)]
    [InlineData("ben", true)]
    [InlineData("ben", false)]
    public void WhatSheHasBoughtComesIntoHerOwnGameAlone(string account, bool isFurther, bool buysBetween = false)
    {
        // The account's game is copied before the purchase, so it lacks the 80 gems. They have to
        // be added if "mae" links again, and must stay out if "ben" does.
        Open(seed: 1, level: 9);
        Link();
        _store = new();
        Restart();
        var gems = _game.User.Gem;
        var further = CopyAtLevel10();
        if (buysBetween)
            Unlink();
        _store.Report("gems_1", "t1");
        _game.RunFor(5);
        // Puts away the thanks for the purchase, so that no popup is left open.
        _game.PressKey(Key.Escape);
        if (!buysBetween)
            Unlink();

        Settings.Overrides[AccountController.DeveloperIdSetting] = account;
        // With isFurther false the link goes through without another game, which comes only with
        // the next save.
        if (!isFurther)
            Link();
        // The same further game arrives with the login in one case and with a save in the other.
        _answer = (request, answer) => request.Url.EndsWith(isFurther ? "/user/social/login" : "/user/save") ? Bringing(further) : answer;
        if (isFurther)
            Link();
        else
            Restart();
        _game.RunFor(5);
        Assert.Equal((10, gems + (account == "mae" ? 80 : 0)), (_game.User.Level, _game.User.Gem));
    }

    /// <summary>A sister and a brother have one computer between them, and each has one more. Both are ahead once.</summary>
    [Fact]
    public void WhoeverLogsInFindsHerOwnGameAgain()
    {
        // The expected state of each player's game, updated as they play. The mother-of-all order
        // matters: "mae" is opened last, and her device goes on as the shared computer.
        Dictionary<string, (int Level, int Gem)> games = new() { ["ben"] = (5, 70), ["mae"] = (9, 270) };
        foreach (var (player, (level, gems)) in games)
        {
            Open(seed: level, level);
            _game.User.Gem = gems;
            Settings.Overrides[AccountController.DeveloperIdSetting] = player;
            Link();
            if (player == "ben")
                _game.Dispose();
        }

        // The number is how many levels the one who is leaving gains after unlinking. Round one
        // leaves mae at 9 with 280 gems and brings ben's 5 with 70; in round two he goes on to 10
        // with 85, and her 9 with 280 must still come back although his level is higher.
        foreach (var (player, levels) in new[] { ("ben", 0), ("mae", 5), ("ben", 1), ("mae", 0) })
        {
            Unlink();
            // She plays on after she has left her account.
            var last = player == "ben" ? "mae" : "ben";
            games[last] = (_game.User.Level += levels, _game.User.Gem += 10);
            _game.SkipIntroductions();
            Settings.Overrides[AccountController.DeveloperIdSetting] = player;
            // The server has switched accounts but the game has not heard of it, so the player who
            // was there must still see the same game.
            Silently("/user/social/login", Link);
            Assert.Equal(games[last], (_game.User.Level, _game.User.Gem));
            Restart();
            Link();
            Assert.Equal(games[player], (_game.User.Level, _game.User.Gem));
            // Gems earned while linked. They have to be there at the next login of this player.
            games[player] = (games[player].Level, _game.User.Gem += 5);
        }
        Unlink();
        _game.Dispose();

        // Two new devices show what the server holds. Ben's record ends at 100 gems, of which 90
        // were shared; mae's 300 were all earned before she left.
        foreach (var (player, game) in games)
        {
            Open(seed: 20 + game.Gem, level: 2);
            Settings.Overrides[AccountController.DeveloperIdSetting] = player;
            Link();
            Assert.Equal(game.Level, _game.User.Level);
            // The last ten came when he had left his account, and wait for him on the other computer.
            Assert.Equal(game.Gem - (player == "ben" ? 10 : 0), _game.User.Gem);
            if (player == "ben")
                _game.Dispose();
        }
    }

    /// <summary>He is at level 9, and she at level 5. What was deleted comes back to the server only as its own player logs in again.</summary>
    /// <param name="left">The games that are still shared.</param>
    [Theory]
    [InlineData("he does, here", 5)]
    [InlineData("he does, here, when he has left his account", 5)]
    [InlineData("he does, here, twice", 5)]
    [InlineData("he does, on another device", 5)]
    [InlineData("she does, on another device", 9)]
    public void WhoeverOfTwoHasHerDataDeletedEachFindsHerOwnGameAgain(string way, int left)
    {
        // Ben's game at level 9 comes from one device and mae's at level 5 from another, where he
        // then logs in. So the second computer has had both of them.
        Open(seed: 1, level: 9);
        LinkAs("ben");
        _game.Dispose();
        Open(seed: 2, level: 5);
        LinkAs("mae");
        LinkAs("ben");

        if (way.EndsWith("account"))
            Unlink();
        // Starting at 0 gives two deletions, starting at 1 gives one.
        for (var time = way.EndsWith("twice") ? 0 : 1; time < 2; time++)
        {
            // A deletion on another device is played by removing the shared game from the server's
            // files: the one whose level is not the one that is to be left.
            if (way.Contains("here"))
                Delete();
            else
                _files.TextsByFileName.Remove(SharedLevels.Single(game => game.Value != left).Key);
            Restart();
        }
        Assert.Equal(left, SharedLevel);

        // If hers is the one left, her login finds it and the count stays at 1. If it was hers
        // that was deleted, her login brings it back beside his, which makes 2. After his login
        // there are two in either case.
        foreach (var (player, level, shared) in new[] { ("mae", 5, left == 5 ? 1 : 2), ("ben", 9, 2) })
        {
            LinkAs(player);
            Restart();
            Assert.Equal((level, shared), (_game.User.Level, SharedLevels.Count));
        }
        Assert.Equal([5, 9], SharedLevels.Values.Order());

        // After a deletion older versions did not know whose game went on.
        Unlink();
        (Account.DeletedAuthType, Account.DeletedUserID, Account.LastUserID) = (AuthType.NONE, null, null);
        LinkAs("mae");
        Assert.Equal(5, _game.User.Level);
    }

    /// <summary>Whatever the disk holds, the game there is that of the account there.</summary>
    [Fact]
    public void WhoeverLogsInAfterACrashInTheMiddleOfALoginFindsHerOwnGame()
    {
        // The login to ben's account completes, but the restart that would follow is left out. The
        // previous save is then put back as the current one, so the game file is a step behind the
        // login when the game starts.
        Open(seed: 1, level: 9);
        LinkAs("ben");
        _game.Dispose();
        Open(seed: 2, level: 5);
        LinkAs("mae");
        Unlink();

        Settings.Overrides[AccountController.DeveloperIdSetting] = "ben";
        Assert.True(_game.RunUntilCompleted(_game.Master.AccountController.Login(AuthType.FACEBOOK)));
        DataFiles.WriteText(Store.FileName, DataFiles.ReadText(Store.PreviousFileName)!);
        _game.SimulateCrash();
        Serve();
        _game.Start();
        // Both are tried, since a mix-up at the start might spoil either game.
        foreach (var (player, level) in new[] { ("ben", 9), ("mae", 5) })
        {
            LinkAs(player);
            Assert.Equal(level, _game.User.Level);
        }
    }

    /// <summary>The server has linked her, and she plays on without having heard of it.</summary>
    [Fact]
    public void AGameThatIsNotLinkedGivesWayToNoOther()
    {
        // The second device is linked on the server but not in its own eyes. It must keep its
        // level 9 and its purchase although the account has a game at level 10.
        Open(seed: 1, level: 9);
        Link();
        _game.User.Level = 10;
        var further = JsonUtils.Compress(JsonUtils.SerializeWithRetries(_game.Master.BoardEntity));
        _game.Dispose();

        Open(seed: 2, level: 9);
        _store = new();
        Restart();
        Silently("/user/social/login", Link);
        var gems = _game.User.Gem;
        _store.Report("gems_1", "t1");
        _game.RunFor(8);
        // Writes the further game straight into the server's file, as if the first device had just
        // shared it.
        _files.TextsByFileName[_files.TextsByFileName.Keys.First(file => file.StartsWith("save-"))] = JsonUtils.SerializeWithRetries(
            new CloudSave { board = further, level = 10 }
        );
        Restart();
        Assert.Equal((true, 9, gems + 80), (Account.IsAnonymous(), _game.User.Level, _game.User.Gem));
    }

    /// <summary>
    /// The logout has been carried out on the server and only its answer is lost. The game still
    /// takes itself for linked, and its level 12 must go on being shared.
    /// </summary>
    [Fact]
    public void WhoHasNotHeardThatSheIsUnlinkedGoesOnSharingHerGame()
    {
        Open(seed: 1, level: 9);
        Link();
        Silently("/user/social/logout", Unlink);
        _game.User.Level = 12;
        Restart();
        Assert.Equal((false, 12), (Account.IsAnonymous(), SharedLevel));
    }

    /// <summary>
    /// Removing the account files and keeping the shared game leaves a server that has the level 9
    /// but no longer knows who may change it.
    /// </summary>
    [Fact]
    public void WhomTheServerHasForgottenIsToldAndLinksAgain()
    {
        Open(seed: 1, level: 9);
        Link();
        foreach (var file in _files.TextsByFileName.Keys.Where(file => !file.StartsWith("save-")).ToList())
            _files.TextsByFileName.Remove(file);
        _game.User.Level = 12;
        Restart();
        // The message is due on the home screen, so she has to leave the board to see it.
        _game.Tap("HomeButton");
        Rest();
        // The level 12 was not accepted, and stays in her game until she links again.
        Assert.Equal((true, 9), (Account.IsAnonymous(), SharedLevel));
        Assert.Equal(Localizer.GetText("key_link_lost_desc"), PopupManager.FindActivePopup<LinkAccountPopup>()?.DescriptionText.Text);
        _game.Tap("FacebookLoginButton");
        Rest();
        Assert.Equal((false, 12), (Account.IsAnonymous(), SharedLevel));
    }

    /// <summary>
    /// Being without a server for a while must not be taken for a lost link. The shared level stays
    /// at 9 in the meantime and catches up at the first start with the address back.
    /// </summary>
    [Fact]
    public void AGameThatIsOpenedForOnceWithoutAServerStaysLinked()
    {
        Open(seed: 1, level: 9);
        Link();
        Settings.Overrides["BackendAddressDev"] = "";
        Restart();
        _game.User.Level = 12;
        Restart();
        Assert.Equal((false, 9), (Account.IsAnonymous(), SharedLevel));
        Settings.Overrides["BackendAddressDev"] = Address;
        Restart();
        Assert.Equal((false, 12), (Account.IsAnonymous(), SharedLevel));
    }

    /// <summary>The server has forgotten the link, and the game hears of it as she is about to end it herself.</summary>
    [Theory]
    [InlineData("LogoutButton")]
    [InlineData("DeleteMyAccountButton")]
    public void WhoLeavesHerAccountIsNotAskedToLinkItAgain(string wayOut)
    {
        // The popup for her way out is opened before the loss is reported, so the message becomes
        // due behind it and has not been shown when she taps.
        Open(seed: 1, level: 9);
        Link();
        OpenSettings();
        if (wayOut != "LogoutButton")
            PopupManager.Open<DeleteAccountPopup>();
        _game.Settle();
        _answer = (request, answer) =>
            request.Url.EndsWith("/user/save")
                ? new(200, JsonUtils.SerializeWithRetries(new ApiModels.DataSaveResponse { is_link_lost = true }))
                : answer;
        // The upload is what brings the news that the link is gone.
        _game.Master.StartSaveUpload(_game.Master.BoardEntity);
        _game.RunFor(1);
        Assert.True(_game.Master.AccountController.IsLinkLossMessageDue);
        _game.Tap(wayOut);
        Rest();
        // From here the server answers normally again, so a message at the next start could only
        // be one left over from before.
        _answer = (_, answer) => answer;
        Restart();
        _game.Tap("HomeButton");
        Rest();
        Assert.Equal((true, "none"), (Account.IsAnonymous(), _game.PopupName));
    }

    /// <summary>Her other device is further on. Its game is on the way when she unlinks this one.</summary>
    [Theory]
    [InlineData(3)]
    [InlineData(6)]
    public void WhatTheAccountStillSendsComesTooLateForAGameThatHasLeftIt(float late)
    {
        // The settings are opened before the upload begins, and the button is tapped directly
        // instead of through Unlink, because OpenSettings rests for several seconds and a reply
        // after 3 would arrive before she has left.
        Open(seed: 1, level: 9);
        Link();
        var further = CopyAtLevel10();
        OpenSettings();
        _answer = (request, answer) => request.Url.EndsWith("/user/save") ? Bringing(further) with { DelaySeconds = late } : answer;
        _game.Master.StartSaveUpload(_game.Master.BoardEntity);
        // Long enough for the request to go out with the delayed answer. The logout after it is
        // answered without delay and so overtakes it.
        _game.RunFor(0.1f);
        _answer = (_, answer) => answer;
        _game.Tap("LogoutButton");
        // Outlasts the longer delay of 6 seconds, so the late game has arrived and been turned
        // away.
        _game.RunFor(10);
        Assert.Equal((true, 9), (Account.IsAnonymous(), _game.User.Level));
    }

    /// <summary>
    /// The first device shares a spawner with 1 left and a raised energy price. The second links
    /// with its clock two days on, so the game it takes over has to catch up: the price is back at
    /// its start and the spawner is filled.
    /// </summary>
    [Fact]
    public void The_game_from_the_other_device_has_had_its_nights()
    {
        Open(seed: 1, level: 9);
        Spawner.CurrentCapacity = 1;
        _game.User.CurrentEnergyPriceIndex = 3;
        Link();
        _game.Dispose();

        Open(seed: 2, level: 2);
        _game.ShiftClock(2 * 24 * 3600);
        Link();
        Assert.Equal((9, 0), (_game.User.Level, _game.User.CurrentEnergyPriceIndex));
        Assert.InRange(Spawner.CurrentCapacity, 20, 100);
    }

    [Fact]
    public void Deleting_a_linked_account_takes_the_shared_game_along()
    {
        // In contrast to unlinking, the logout is reported with is_delete=1 and the server's files
        // are gone. Her own game stays on the device at level 9.
        Open(seed: 1, level: 9);
        Link();
        Assert.Contains(_files.TextsByFileName.Keys, name => name.StartsWith("save-"));
        Delete();
        Assert.Empty(_files.TextsByFileName);
        Assert.Equal((9, true, "none"), (_game.User.Level, Account.IsAnonymous(), _game.PopupName));
        Assert.Equal(["is_delete=0 is_login=1 com.facebook_mae", "is_delete=1 is_login=0 com.facebook_mae"], ReportedLinks());
    }

    /// <summary>Each device gets it.</summary>
    [Fact]
    public void ALetterToAllIsPaidOnceIntoAGameThatIsShared()
    {
        // The letter is worth 5 gems. The second device takes over a game in which it was claimed,
        // so its own letter box has to be empty and claiming again must add nothing.
        Open(seed: 1, level: 9);
        Link();
        var gems = _game.User.Gem;
        ClaimLetters();
        Restart();
        Assert.Equal(gems + 5, _game.User.Gem);
        _game.Dispose();

        Open(seed: 2, level: 2);
        Link();
        Assert.Equal((9, 0), (_game.User.Level, InboxService.GetMailCount()));
        Restart();
        ClaimLetters();
        Assert.Equal(gems + 5, _game.User.Gem);
    }

    /// <summary>As the server goes on listing it.</summary>
    [Fact]
    public void ALetterToAllIsPaidOnceToEachPlayerOfAComputer()
    {
        Open(seed: 1, level: 9);
        LinkAs("ben");
        _game.Dispose();
        Open(seed: 2, level: 5);
        // Undoes in the replies what the server notes on a claimed letter, so the letter looks
        // open each time. Whether it has been paid must then be known from the player's game.
        _answer = (_, answer) =>
            answer with
            {
                Text = answer
                    .Text.Replace("\"is_active\":false", "\"is_active\":true")
                    .Replace("\"has_coupons\":false", "\"has_coupons\":true"),
            };
        // Both players get the 5 gems on their first visit and nothing on their second, although
        // they use the same computer.
        foreach (var (player, gift) in new[] { ("mae", 5), ("ben", 5), ("mae", 0), ("ben", 0) })
        {
            LinkAs(player);
            var gems = _game.User.Gem;
            ClaimLetters();
            Assert.Equal(gems + gift, _game.User.Gem);
        }
    }

    /// <summary>The letter was to each of her devices, and the game that goes on is paid once.</summary>
    [Fact]
    public void WhatSheHasClaimedInAGameThatGivesWayIsInTheLetterBoxAgain()
    {
        // The 5 gems claimed at level 5 go with the game that gives way. The level 9 game has not
        // had them, so the letter has to return and can be claimed there once.
        Open(seed: 1, level: 9);
        Link();
        var gems = _game.User.Gem;
        _game.Dispose();

        Open(seed: 2, level: 5);
        ClaimLetters();
        Assert.Equal(gems + 5, _game.User.Gem);
        Link();
        Assert.Equal((9, gems, 1), (_game.User.Level, _game.User.Gem, InboxService.GetMailCount()));
        ClaimLetters();
        Assert.Equal(gems + 5, _game.User.Gem);
    }

    /// <summary>In turn, each time a level further on the other device. The town lists no letter again that she has claimed.</summary>
    [Fact]
    public void HoweverHerDevicesTakeTurnsALetterIsOnceInTheGameThatGoesOn()
    {
        // The other device's game was put aside before the claim, so it does not know of the
        // letter being paid. Three times it gets ahead and replaces the game that does, and the
        // sum must stay at 5 more than at first.
        Open(seed: 1, level: 9);
        Link();
        Restart();
        var (other, gems) = (DataFiles.ReadText(Store.FileName)!, _game.User.Gem);
        ClaimLetters();
        for (var level = 10; level < 13; level++)
        {
            Assert.Equal(gems + 5, _game.User.Gem);
            Exchange(ref other);
            _game.User.Level = level;
            Restart();
            Exchange(ref other);
            Assert.Equal(level, _game.User.Level);
            ClaimLetters();
        }
        Assert.Equal((gems + 5, 0), (_game.User.Gem, InboxService.GetMailCount()));
    }

    /// <summary>Whatever has become of the link, her data are gone when she is told so.</summary>
    /// <param name="before">What she has done before.</param>
    /// <param name="left">The shared games that are still somebody's.</param>
    [Theory]
    [InlineData("unlinked")]
    [InlineData("unlinked by an older version")]
    [InlineData("unlinked and refused another account")]
    [InlineData("unlinked and linked another account", 1)]
    [InlineData("unlinked and linked without an answer another account", 1)]
    [InlineData("linked without an answer")]
    public void WhoDeletesHerDataTakesTheGameAlongThatSheHasSharedLast(string before, int left = 0)
    {
        // The text of the case steers the steps below. StartsWith is needed here, since "unlinked"
        // contains "linked" as well.
        Open(seed: 1, level: 9);
        if (before.StartsWith("linked"))
            Silently("/user/social/login", Link);
        else
        {
            Link();
            Unlink();
        }
        if (before.EndsWith("version"))
        {
            (Account.DeletedAuthType, Account.DeletedUserID) = (AuthType.NONE, null);
            _game.Master.AccountController.MarkLinkLossShown();
            Restart();
        }
        if (before.EndsWith("another account"))
        {
            Settings.Overrides[AccountController.DeveloperIdSetting] = "ben";
            // Where nothing is to be left, the login to the second account is refused, so her own
            // game is still the one shared last.
            _failingPath = left == 0 ? "/user/social/login" : null;
            if (before.Contains("without"))
                Silently("/user/social/login", Link);
            else
                Link();
            // Without an answer the game does not know of its second link, so it still takes
            // itself for anonymous.
            Assert.Equal(left == 0 || before.Contains("without"), Account.IsAnonymous());
        }
        Delete();
        // Counts all files on the server, so account data left behind would fail as well as a
        // shared game.
        Assert.Equal(left, _files.TextsByFileName.Count);
    }

    /// <summary>She wanted to go on with her game here, heard nothing, and left it at that.</summary>
    [Fact]
    public void WhoDeletesHisDataLeavesAVisitorHerGame()
    {
        // The lost login was to an account that already had a game from another device. Deleting
        // the data of the visited game must not take that one along.
        Open(seed: 1, level: 9);
        Link();
        _game.Dispose();
        Open(seed: 2, level: 5);
        Silently("/user/social/login", Link);
        Restart();
        Delete();
        Assert.Equal(9, SharedLevel);
    }

    [Fact]
    public void WhatSheHasDeletedOnOneDeviceTheOtherDoesNotBringBack()
    {
        // The first device is put away with its link intact. The second then deletes the account,
        // and the first comes back unaware of it.
        Open(seed: 1, level: 9);
        Link();
        _game.Close();
        var (game, account) = (DataFiles.ReadText(Store.FileName)!, DataFiles.ReadSecret("account.json")!);
        _game.Dispose();
        Open(seed: 2, level: 2);
        Link();
        Delete();

        // Exchange swaps the game file alone, so the first device's account has to be put back
        // separately, and before Exchange starts the game.
        DataFiles.WriteSecret("account.json", account);
        Exchange(ref game);
        Assert.Equal((9, true), (_game.User.Level, _game.Master.AccountController.IsLinkLossMessageDue));
        // Its start has not shared the game again. That happens only when she links anew.
        Assert.DoesNotContain(_files.TextsByFileName.Keys, name => name.StartsWith("save-"));
        Link();
        Assert.Equal((false, 9), (Account.IsAnonymous(), SharedLevel));
    }

    [Fact]
    public void A_deletion_that_fails_half_way_loses_nothing_played_since_and_can_be_repeated()
    {
        // The logout succeeds and even brings back the game as shared, then clearing the data
        // fails. She ends up unlinked, with her shared game still on the server.
        Open(seed: 1, level: 9);
        Link();
        var board = JsonUtils.Compress(JsonUtils.SerializeWithRetries(_game.Master.BoardEntity));
        _failingPath = "/user/clear";
        _answer = (request, answer) => request.Url.EndsWith("/user/social/logout") ? Bringing(board) : answer;
        Delete();
        Assert.Equal(("none", true), (_game.PopupName, Account.IsAnonymous()));
        Assert.Contains(_files.TextsByFileName.Keys, name => name.StartsWith("save-"));
        // Played after the failed deletion. If the board that came with the logout were kept for
        // the next start, these gems would be lost.
        _game.User.Gem = 777;
        EventBusRaiser.SaveBoard();
        _game.RunFor(1);
        Restart();
        Assert.Equal((9, 777), (_game.User.Level, _game.User.Gem));

        (_failingPath, _answer) = (null, (_, answer) => answer);
        // Now that the path answers again, the deletion has to find the old shared game although
        // she is no longer linked.
        Delete();
        Assert.Empty(_files.TextsByFileName);
    }

    [Theory]
    [InlineData("offline")]
    [InlineData("error")]
    [InlineData("silence")]
    public void Whatever_goes_wrong_the_input_is_free_again_and_nothing_is_linked(string fault)
    {
        // Three ways for a login to fail: no connection, an error from the server, and no reply at
        // all. In each of them she has to end at the link popup, with input free and the account
        // still anonymous.
        Open(seed: 1, level: 2);
        OpenSettings();
        var row = Node.Root.GetComponentInChildren<AccountRowController>()!;
        Assert.Equal((true, false), (row.LinkAccountButton.Active, row.LogoutPanel.Active));
        _game.Tap("LinkButton");
        _game.Settle();
        // Cut off only after the popup is open, so the tap on the login button is what meets the
        // fault.
        Device.IsOnline = fault != "offline";
        _answer = (_, _) => fault == "silence" ? null : new(500, "");
        var errors = new Heard<ReportEvents.ErrorOccurred>();
        _game.Tap("FacebookLoginButton");
        // The warning is looked for soon after the tap, before the longer wait below.
        _game.RunFor(0.5f);
        if (fault == "offline")
            Assert.Equal(
                LocalizedTexts.Get("key_no_internet"),
                Assert.Single(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true)).Node.GetComponentInChildren<Label>()!.Text
            );
        // Gives the silent case time to give up waiting.
        _game.RunFor(7);
        Assert.Equal((nameof(LinkAccountPopup), true, true), (_game.PopupName, _game.AcceptsInput, Account.IsAnonymous()));
        // Offline, the tap ends in the warning and no server error is reported.
        Assert.Equal(fault != "offline", errors.Contains(new("social_login", "ourapi", "SocialLogin: response unsuccessful", 0)));
    }

    /// <summary>She has closed the page without a word. What she does there later is of no use to a game that has gone on.</summary>
    [Fact]
    public void WhoeverWaitsInVainForALoginPlaysOnAndIsNotLinkedLater()
    {
        // The platform's login waits for a task that the test does not complete, like a page that
        // was closed without a word.
        Open(seed: 1, level: 2);
        var late = new TaskCompletionSource();
        AccountController.PlatformLogin = async _ =>
        {
            await late.Task;
            return default;
        };
        OpenSettings();
        _game.Tap("LinkButton");
        _game.Settle();
        _game.Tap("FacebookLoginButton");
        // By now the wait is blocking input and offers its cancel button.
        _game.RunFor(11);
        Assert.False(_game.AcceptsInput);
        _game.Tap("CircularLoadingPopup/CancelButton");
        Rest();
        Assert.Equal((nameof(LinkAccountPopup), true), (_game.PopupName, _game.AcceptsInput));

        // The same wait, used directly: she cancels with Escape, and the page delivers its result
        // only afterwards. The answer must be null and not "mae".
        var page = new TaskCompletionSource<string>();
        var answer = BackendWaitIndicator.WaitForWebPage<string>(page.Task!);
        _game.RunFor(11);
        _game.PressKey(Key.Escape);
        _game.RunFor(0.1f);
        page.SetResult("mae");
        Assert.Null(_game.RunUntilCompleted(answer));
    }

    /// <summary>
    /// Starts a device with a fresh game, linked to nobody, whose logins will be for "mae" unless a
    /// test changes the setting. Settings and server have to be in place before Start, while the
    /// level can be set only once there is a user. The closing Restart makes the game begin
    /// properly at that level.
    /// </summary>
    private void Open(int seed, int level)
    {
        _game = new HeadlessGame(seed: seed, isDeveloper: true);
        HeadlessEngine.SetPaymentStoreOpen(false);
        HeadlessEngine.EnableFeatures("Inbox", "Leaderboard");
        Settings.Overrides["BackendAddressDev"] = Address;
        Settings.Overrides[AccountController.DeveloperIdSetting] = "mae";
        Serve();
        _game.StartReportJournal();
        _game.Start();
        _game.User.Level = level;
        _game.SkipIntroductions();
        Restart();
    }

    private IEnumerable<string> ReportedLinks() =>
        _game
            .Journal!.TakeNewEntries("social_login_status")
            .Select(report => $"is_delete={report["is_delete"]} is_login={report["is_login"]} {report["user_id"]}");

    /// <summary>
    /// Serve comes between Close and Start, so a store or server behaviour that a test has just set
    /// applies to the new run.
    /// </summary>
    private void Restart()
    {
        _game.Close();
        Serve();
        _game.Start();
        Rest();
    }

    private void Serve()
    {
        // The factory reads the field when it is called, not now.
        if (_store != null)
            IAPController.PlatformStoreFactory = () => _store;
        // A new server each time, over the same files: what it is to remember has to be in them.
        var town = _files.CreateServer();
        // The server handles the request first and _answer sees the result, so an answer can be
        // delayed, altered or dropped after its effect. _answer gets the full URL, which is why
        // tests compare its end.
        Http.AddLocalServer(Address, request =>
            _failingPath != null && request.Url.EndsWith(_failingPath)
                ? new(500)
                : _answer(request, town.ProcessRequest(request with { Url = request.Url[Address.Length..] }))
        );
    }

    /// <summary>The server's answer to a save or a login for which it has another game.</summary>
    private static HttpResponse Bringing(string board) =>
        new(200, JsonUtils.SerializeWithRetries(new ApiModels.DataSaveResponse { new_board_data = board }));

    /// <summary>The game at hand, as another device would have gone on with it.</summary>
    private string CopyAtLevel10()
    {
        var level = _game.User.Level;
        _game.User.Level = 10;
        var copy = JsonUtils.Compress(JsonUtils.SerializeWithRetries(_game.Master.BoardEntity));
        _game.User.Level = level;
        return copy;
    }

    /// <summary>
    /// Goes through the settings as a player would. The account must not be linked yet, as the tap
    /// is on the link button.
    /// </summary>
    private void Link()
    {
        OpenSettings();
        _game.Tap("LinkButton");
        _game.Settle();
        _game.Tap("FacebookLoginButton");
        Rest();
    }

    /// <summary>
    /// An account that is still linked is left first, and the id is changed only after that, so the
    /// logout still belongs to the old player.
    /// </summary>
    private void LinkAs(string player)
    {
        if (!Account.IsAnonymous())
            Unlink();
        Settings.Overrides[AccountController.DeveloperIdSetting] = player;
        Link();
    }

    private void Unlink()
    {
        OpenSettings();
        _game.Tap("LogoutButton");
        Rest();
    }

    /// <summary>The server does what it is asked there, and its answer gets lost.</summary>
    private void Silently(string path, Action act)
    {
        _answer = (request, answer) => request.Url.EndsWith(path) ? null : answer;
        act();
        _game.RunFor(8);
        _answer = (_, answer) => answer;
    }

    /// <summary>
    /// Rests first so that the letters have arrived. The list is copied, as claiming may change it.
    /// </summary>
    private void ClaimLetters()
    {
        Rest();
        foreach (var mail in InboxService.GetMails().ToList())
            _game.RunUntilCompleted(InboxService.ClaimCouponReward(mail.Coupon));
    }

    /// <summary>She puts this device away and takes the other one.</summary>
    private void Exchange(ref string other)
    {
        _game.Close();
        var left = DataFiles.ReadText(Store.FileName)!;
        DataFiles.WriteText(Store.FileName, other);
        other = left;
        _game.SimulateCrash();
        Serve();
        _game.Start();
        Rest();
    }

    /// <summary>
    /// Opens the confirmation directly, then taps the real button. It works for a game that is
    /// linked and for one that is not.
    /// </summary>
    private void Delete()
    {
        OpenSettings();
        PopupManager.Open<DeleteAccountPopup>();
        _game.Settle();
        _game.Tap("DeleteMyAccountButton");
        Rest();
    }

    /// <summary>
    /// Leaves the board and closes popups one by one with Escape until the home screen is free. The
    /// rest after each key lets a following popup appear, so that it is closed too.
    /// </summary>
    private void OpenSettings()
    {
        Rest();
        if (_game.ScreenName == "board")
            _game.Tap("HomeButton");
        Rest();
        for (; _game.PopupName != "none"; Rest())
            _game.PressKey(Key.Escape);
        _game.Tap("SettingsButtonController");
        _game.Settle();
    }

    /// <summary>
    /// Three seconds for starts, replies and popups to come through, then Settle. A reply delayed
    /// by longer than that needs a wait of its own.
    /// </summary>
    private void Rest()
    {
        _game.RunFor(3);
        _game.Settle();
    }
}
