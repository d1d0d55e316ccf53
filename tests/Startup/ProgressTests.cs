/*
 * Plays on a headless game, ends it by a restart or a simulated crash, and compares the state
 * after the next start with the state before. CrashAndStart is used where the save must already be
 * on disk, and Restart where closing may write it or where only the effect of a start matters.
 * Other tests read the written JSON directly, or check how start attributes and the sources of
 * coins are calculated. Expected values have to be captured before the restart, because the game
 * properties then show the loaded state.
 */
namespace Tests.StartupTests;

/// <summary>How the player's progress is saved, and what a start changes in it.</summary>
public sealed class ProgressTests : IDisposable
{
    /// <summary>
    /// xUnit creates an instance of the class for each test case, so no case sees the progress of
    /// another.
    /// </summary>
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void MergesAreSavedWithinFiveSeconds()
    {
        for (var i = 0; i < 200; i++)
            _game.MergeTwoItems();
        // The five seconds are the limit under test: after them the crash may no longer cost any
        // merge.
        _game.RunFor(5);
        var cells = _game.ItemsOnBoardAsText;

        _game.CrashAndStart();

        Assert.Equal(cells, _game.ItemsOnBoardAsText);
    }

    [Fact]
    public void TheSaveBeginsWithTheUserAndListsTheSevenByEightCellsInOrder()
    {
        _game.MergeTwoItems();
        _game.CrashAndStart();
        var save = HeadlessGamePlayExtensions.PlayerJson;
        Assert.Equal("User", save.Properties().First().Name);
        var savedCoordinates = save["Positions"]!.Select(cell => cell["Index"]!.ToObject<Coordinate>());
        // The row is i / 8 and the column i % 8: index 9 gives (1, 1), and the last index, 55,
        // gives (6, 7).
        Assert.Equal(Enumerable.Range(0, 7 * 8).Select(i => new Coordinate(i / 8, i % 8)), savedCoordinates);
        Assert.NotEmpty(save.SelectTokens("Positions[*].Item.GetLevel"));
    }

    [Fact]
    public void ASaveSnapshotDoesNotChangeDuringLaterPlay()
    {
        for (var i = 0; i < 10; i++)
            _game.MergeTwoItems();
        // The expected text is fixed now, while the snapshot is serialized only after more play.
        // An object shared between snapshot and live board would make the two differ.
        var json = JsonUtils.SerializeWithRetries(_game.Master.BoardEntity);
        var snapshot = SaveSnapshot.Create(_game.Master.BoardEntity);

        for (var i = 0; i < 20; i++)
            _game.MergeTwoItems();
        _game.MinimizeWindowFor(DateUtils.OneDayInSeconds);

        Assert.Equal(json, JsonUtils.SerializeWithRetries(snapshot));
    }

    [Fact]
    public void ClosingTheWindowSavesTheLastMerge()
    {
        _game.MergeTwoItems();
        var cells = _game.ItemsOnBoardAsText;
        // No game time runs between the merge and the restart, so a periodic save cannot be what
        // keeps the merge.
        _game.Restart();
        Assert.Equal(cells, _game.ItemsOnBoardAsText);
    }

    [Fact]
    public void MergesAreSavedAfterTheClockWasSetBack()
    {
        _game.MergeTwoItems();
        _game.RunFor(4);
        // An hour back: a save timer that waits for the old clock time would now stay silent far
        // longer than the four seconds below.
        _game.ShiftClock(-3600);
        _game.MergeTwoItems();
        _game.RunFor(4);
        var cells = _game.ItemsOnBoardAsText;

        _game.CrashAndStart();
        Assert.Equal(cells, _game.ItemsOnBoardAsText);
    }

    [Fact]
    public void ALevelUpInterruptedByACrashIsShownAgainAndGrantedOnce()
    {
        // 13 XP in all: the first level uses 10, which leaves level 2 with 3 XP.
        const int XpOfFirstLevel = 10,
            XpBeyondIt = 3;
        var levelUps = new RecordedEvents<EntityUpdateEvents.LevelIncreased>();
        _game.User.AddXPAndGrantRewards(_game.Board.LevelData, XpOfFirstLevel + XpBeyondIt);
        Assert.Single(levelUps);
        _game.RunFor(5);
        // Taken after the rewards were granted, so any second payment after the crash would make
        // the balances differ.
        var paid = (_game.User.Coin, _game.User.Gem, _game.User.Energy);

        _game.CrashAndStart();
        // Taps once a second until the level changes. The limit of 30 lets a stuck level-up screen
        // fail the assertions below instead of looping forever.
        for (var taps = 0; taps < 30 && _game.User.Level == 1; taps++)
        {
            _game.RunFor(1);
            _game.Tap("px:560,1800");
        }
        _game.RunFor(10);

        Assert.Equal((2, XpBeyondIt), (_game.User.Level, _game.User.LevelXP));
        Assert.Equal(paid, (_game.User.Coin, _game.User.Gem, _game.User.Energy));
        Assert.True(_game.AcceptsInput);
    }

    /// <param name="oldGroup">The player's previous balance group; 0 if there was none.</param>
    [Theory]
    [InlineData(0, true)]
    [InlineData(2, false)]
    public void OnlyAPlayersFirstBalanceGroupResetsProgress(int oldGroup, bool isReset)
    {
        // Any value but 0 would do, since a reset is recognized by 0.
        const int Progress = 3;
        _game.User.RewardedAdEntity.BubblePopAdCount = Progress;
        _game.User.CurrentEnergyPriceIndex = Progress;
        _game.User.EndlessTreasureIndex = Progress;
        _game.User.PiggyBankEntity.PiggyBankTotalGemCount = Progress;
        // The task is not awaited, as it needs the frames that RunFor runs next.
        _game.Master.UpdateSaveForNewBalanceGroup(oldGroup).FireAndForget();
        _game.RunFor(1);
        // With no due popup the left side is null, which differs from the type and so counts as no
        // reset.
        Assert.Equal(isReset, _game.Master.GetDuePopupRequest()?.PopupKey as Type == typeof(NoticePopup));
        // The values are compared after a restart, so they must have reached the save too.
        _game.Restart();

        var expectedProgress = isReset ? 0 : Progress;
        Assert.Equal(expectedProgress, _game.User.EndlessTreasureIndex);
        Assert.Equal(expectedProgress, _game.User.PiggyBankEntity.PiggyBankTotalGemCount);
        Assert.Equal(expectedProgress, _game.User.CurrentEnergyPriceIndex);
        Assert.Equal(expectedProgress, _game.User.RewardedAdEntity.BubblePopAdCount);
        Assert.Equal(isReset, _game.Master.BoardEntity.IsTutorialStepCompleted(TutorialStepId.SafeInfo));
        // Open in both cases, which shows that a reset does not simply complete all tutorial
        // steps.
        Assert.False(_game.Master.BoardEntity.IsTutorialStepCompleted(TutorialStepId.NewCharacterSpeaks));
    }

    /// <summary>The remote configuration chooses a player's features by these attributes.</summary>
    [Fact]
    public void EachStartUpdatesThePlayersAttributes()
    {
        var (user, meta) = (_game.User, _game.Master.BoardEntity.Meta);
        (user.Level, user.Gem, user.Coin, user.Energy) = (7, 31, 52, 150);
        // Each booster gets its own ID as its count, so swapped attributes would show. The
        // expected total is 1 + 2 + 3 + 4 = 10.
        user.Boosters.ForEach(booster => booster.BoosterCount = booster.ID);
        // The start must report the change since the previous session: 150 - 100 = 50.
        ConfigClient.AnalyticsEntity!.PreviousSessionEnergy = 100;
        // The larger payment comes first, so the largest (900) and the latest ("cheap") are
        // different purchases. Together they make the revenue of 1000.
        foreach (var (product, cents) in new[] { ("dear", 900), ("cheap", 100) })
            meta.PurchasedItemEntities.Add(new() { AndroidPackageID = product, PriceCent = cents });
        (_game.Master.BoardEntity.InstallVersion, _game.Master.BoardEntity.InstallDate) = ("3.9.1", 1_700_000_000_000);
        ConfigClient.AnalyticsEntity.FirstAppOpenVersion = "3.9.1";
        // Three and a half days away must count as 3 inactive days, so the fraction is dropped.
        _game.Restart(3.5 * 24 * 3600);

        (string Name, string Value)[] description =
        [
            (UserAttributes.USER_ID, Device.Id),
            (UserAttributes.PLATFORM, Device.Platform.ToLowerInvariant()),
            (UserAttributes.INSTALL_VERSION, "391"),
            (UserAttributes.APP_VERSION, App.Version.Replace(".", "")),
            (UserAttributes.INSTALL_DATE, "1700000000000"),
            (UserAttributes.INACTIVE_DAY_COUNT, "3"),
            (UserAttributes.LEVEL, "7"),
            (CustomAttributes.KeyMetaLevel, "1"),
            (CustomAttributes.GemBalance, "31"),
            (CustomAttributes.CoinBalance, "52"),
            (CustomAttributes.EnergyBalance, "150"),
            (CustomAttributes.EnergyChange, "50"),
            (CustomAttributes.BoosterBalanceAxe, "1"),
            (CustomAttributes.BoosterBalanceWand, "2"),
            (CustomAttributes.BoosterBalanceCharger, "3"),
            (CustomAttributes.BoosterBalanceDart, "4"),
            (CustomAttributes.BoosterBalanceTotal, "10"),
            (CustomAttributes.IsPayer, "True"),
            (CustomAttributes.LargestPayment, "900"),
            (CustomAttributes.LatestPayment, "cheap"),
            (CustomAttributes.IAPRevenue, "1000"),
            (CustomAttributes.LTV, "1000"),
        ];
        // Comparing whole lists shows all names with their values on a failure. A missing
        // attribute becomes an empty text instead of an exception.
        Assert.Equal(description, description.Select(each => (each.Name, $"{UserAttributes.GetAttribute(each.Name)}")));
    }

    [Fact]
    public void AStartRemovesSeenItemsThatNoLongerExist()
    {
        // The make-up set has no level 99. Set 10101 belongs to an event that is not running.
        ItemInfo missingItem = new(11, 99),
            eventItem = new(10101, 1);
        _game.Master.BoardEntity.SeenItemList.AddRange([missingItem, eventItem]);
        _game.Restart();
        // The intersection ignores whatever else the player has seen, and leaves just the two
        // items added above.
        Assert.Equal([eventItem], _game.Master.BoardEntity.SeenItemList.Intersect([missingItem, eventItem]));
    }

    [Fact]
    public void TheValueOfAMergedCoinIsSplitAmongItsSources()
    {
        const int CoinSet = 63;
        var coin = new ItemInfo(CoinSet, 3);
        // A coin of level 2 from a chest is worth two of level 1, so the chest contributed two thirds.
        List<RewardHistoryRecord> history = [new(new(CoinSet, 2), 1, "chest"), new(new(CoinSet, 1), 1, "bubble"), new(coin, 1, "dezov")];
        // The last history record is the merged coin itself. Its reason must get no share, because
        // the two records before it already account for the whole value.
        var sources = new CurrencySourceShares(coin, new() { HistoryRecordList = history });
        sources.CalculateShares();

        var third = CurrencySourceShares.GetCurrencyAmount(coin) / 3f;
        // With an amount of 0, all expected amounts below would be 0 and would prove nothing about
        // the split.
        Assert.True(third > 0);
        Assert.Equal([new("chest", 2, 2 * third), new("bubble", 1, third)], sources.GetShares());
    }

    [Fact]
    public void AnUnmergedCoinIsCreditedToItsOnlySource()
    {
        var coin = new ItemInfo(63, 3);
        // Here the coin's own record is the only one, so its reason must count, unlike in the
        // merged case above.
        var sources = new CurrencySourceShares(coin, new() { HistoryRecordList = [new(coin, 1, "pack")] });
        sources.CalculateShares();
        Assert.Equal("pack", Assert.Single(sources.GetShares()).Reason);
    }

    [Fact]
    public void SaveRequestsWithinEightyMillisecondsAreWrittenOnce()
    {
        _game.RunFor(1);
        _game.User.Coin = 0;
        // Puts a known 0 into the file, so that the first write caused by the loop can be
        // recognized.
        _game.Master.SaveToDiskNow();
        List<int> savedCoins = [];
        // 80 milliseconds are five frames. All changes happen in the first four.
        for (var coins = 1; coins <= 16; coins++)
        {
            if (coins <= 4)
                _game.User.Coin = coins;
            // Requested in each frame, even when the coins no longer change. A delay that began
            // anew with each request would never end within the loop.
            EventBusRaiser.SaveBoard();
            _game.RunFrames();
            savedCoins.Add((int)HeadlessGamePlayExtensions.PlayerJson["User"]!["Coin"]!);
        }
        // The file must go from 0 straight to 4. A write per request would also show 1, 2 and 3,
        // and a delay prolonged by each request would show only 0.
        Assert.Equal([0, 4], savedCoins.Distinct());
    }

    /// <param name="damagedEntries">The damaged entries of the save file: the current one, and the one of older versions.</param>
    [Theory]
    [InlineData(false, "enc_BoardController")]
    [InlineData(true, "enc_BoardController", "BoardController")]
    public void ADamagedSaveFallsBackToTheOldFormatOrStartsANewGame(bool isNewPlayer, params string[] damagedEntries)
    {
        _game.MergeTwoItems();
        _game.Restart();
        // Two flushes damage the newest file and its previous copy.
        for (var generation = 0; generation < 2; generation++)
        {
            foreach (var key in damagedEntries)
                Store.SetString(key, "damaged");
            // A flush without a change would write nothing.
            Store.SetInt("generation", generation);
            Store.Flush();
        }

        // A crash, because a normal close could save the intact game over the damaged entries.
        _game.CrashAndStart();

        Assert.Equal(isNewPlayer, _game.Master.IsFirstSession);
        _game.RunFor(1);
        _game.Tap("RecoveredSavePopup/GreenButton");
        _game.RunFor(1);
        // Shows that the recovered or new board can be played, not just loaded.
        _game.MergeTwoItems();
    }
}
