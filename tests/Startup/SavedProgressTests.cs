/*
 * Plays short sessions in a headless game and checks what survives their end. Restart closes the
 * game, which saves it, while CrashAndRestart leaves only what had been written before, so the
 * choice between them decides what a test proves. Some tests look at the stored JSON itself, and
 * two work on the sources of a coin's value alone. xUnit creates a new instance of the class for
 * each test, so each has its own started game, which Dispose ends.
 */
namespace Tests.StartupTests;

public sealed class SavedProgressTests : IDisposable
{
    private const int CoinSetId = 63;

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void MergesAreSavedWithinFiveSeconds()
    {
        for (var i = 0; i < 200; i++)
            _game.MergeTwoItems();
        _game.RunFor(5);
        // Noted after the five seconds and before the crash, so the comparison fails if the last
        // merges were not yet written.
        var cells = _game.ItemsOnBoardAsText;

        _game.CrashAndRestart();

        Assert.Equal(cells, _game.ItemsOnBoardAsText);
    }

    [Fact]
    public void TheSaveBeginsWithTheUserAndListsAllCellsWithTheirItemsColumnByColumn()
    {
        const int Columns = 7,
            Rows = 8;
        _game.MergeTwoItems();
        _game.CrashAndRestart();
        var save = HeadlessGamePlayExtensions.SavedPlayerJson;
        Assert.Equal("User", save.Properties().First().Name);
        // The column is the outer loop: (0,0), (0,1) up to (0,7), then (1,0), 56 cells in all.
        // Empty cells must be listed too, or the sequences differ.
        var cells = from column in Enumerable.Range(0, Columns) from row in Enumerable.Range(0, Rows) select new Coordinate(column, row);
        Assert.Equal(cells, save["Positions"]!.Select(cell => cell["Index"]!.ToObject<Coordinate>()));
        // Each saved item has a field with this name for its level.
        Assert.NotEmpty(save.SelectTokens("Positions[*].Item.GetLevel"));
    }

    [Fact]
    public void ASaveSnapshotDoesNotChangeDuringLaterPlay()
    {
        for (var i = 0; i < 10; i++)
            _game.MergeTwoItems();
        // The text fixes the state at the moment of the copy. If the copy shared a list or an item
        // with the live save, the later merges or the day away would show up in its own text.
        var json = JsonUtils.SerializeWithRetries(_game.GameRoot.PlayerSave);
        var snapshot = InMemorySaveCopier.CreateCopy(_game.GameRoot.PlayerSave);

        for (var i = 0; i < 20; i++)
            _game.MergeTwoItems();
        _game.MinimizeWindowFor(DateUtils.SecondsPerDay);

        Assert.Equal(json, JsonUtils.SerializeWithRetries(snapshot));
    }

    [Fact]
    public void ClosingTheWindowSavesTheLastMerge()
    {
        _game.MergeTwoItems();
        var cells = _game.ItemsOnBoardAsText;
        _game.Restart();
        Assert.Equal(cells, _game.ItemsOnBoardAsText);
    }

    [Fact]
    public void MergesAreSavedAfterTheClockWasSetBack()
    {
        const int OneHour = 3600;
        _game.MergeTwoItems();
        _game.RunFor(4);
        // Neither stretch of play reaches five seconds alone, but together they make eight. A wait
        // that compares clock times would now last about an hour longer, and the crash would lose
        // both merges.
        _game.ShiftClock(-OneHour);
        _game.MergeTwoItems();
        _game.RunFor(4);
        var cells = _game.ItemsOnBoardAsText;

        _game.CrashAndRestart();
        Assert.Equal(cells, _game.ItemsOnBoardAsText);
    }

    [Fact]
    public void ALevelUpInterruptedByACrashIsShownAgainAndGrantedOnce()
    {
        const int XpOfFirstLevel = 10,
            XpBeyondIt = 3;
        var levelUps = new RecordedBusEvents<PlayerDataEvents.PlayerOrEventLevelIncreased>();
        // Of the 13 points, 10 complete the first level and 3 remain for the next.
        _game.User.AddXPAndGrantRewards(_game.Board.Session.LevelTable, XpOfFirstLevel + XpBeyondIt);
        Assert.Single(levelUps);
        _game.RunFor(5);
        // Taken after the rewards were granted but before the crash. The same balance at the end
        // shows that showing the level-up again did not pay twice.
        var balanceWithRewards = (_game.User.Coin, _game.User.Gem, _game.User.Energy);

        // The level rises only when the player closes the level-up popup.
        _game.CrashAndRestart();
        Assert.Equal(1, _game.User.Level);
        // Taps once a second until the level rises, and gives up after 30 taps so that a stuck
        // popup fails the test instead of hanging it.
        for (var taps = 0; taps < 30 && _game.User.Level == 1; taps++)
        {
            _game.RunFor(1);
            _game.Tap("px:560,1800");
        }
        _game.RunFor(10);

        Assert.Equal(2, _game.User.Level);
        Assert.Equal(XpBeyondIt, _game.User.LevelXP);
        Assert.Equal(balanceWithRewards, (_game.User.Coin, _game.User.Gem, _game.User.Energy));
        Assert.True(_game.AcceptsInput);
    }

    /// <summary>The balance test group decides, for example, which prices a player gets.</summary>
    [Fact]
    public void GettingTheFirstBalanceTestGroupResetsProgressSkipsEarlyTutorialsAndOpensANotice()
    {
        const int NoGroup = 0;
        SetProgressValuesAndChangeBalanceTestGroup(progress: 3, oldGroup: NoGroup);
        // The cast gives null for a key that is not a type, and so does a missing request; both
        // fail here and pass in the opposite check of the next test.
        Assert.Equal(typeof(NoticePopup), _game.GameRoot.NewsPopups.GetDuePopupRequest()?.PopupKey as Type);
        _game.Restart();

        AssertProgressValues(0);
        Assert.True(_game.GameRoot.PlayerSave.IsTutorialStepCompleted(TutorialStepId.SafeInfo));
        // Tutorials that come again with each character are not skipped.
        Assert.False(_game.GameRoot.PlayerSave.IsTutorialStepCompleted(TutorialStepId.NewCharacterSpeaks));
    }

    /// <summary>Only a player's first balance test group resets the save.</summary>
    [Fact]
    public void AChangeOfTheBalanceTestGroupKeepsProgressAndTutorialsWithoutANotice()
    {
        const int Progress = 3;
        SetProgressValuesAndChangeBalanceTestGroup(Progress, oldGroup: 2);
        Assert.NotEqual(typeof(NoticePopup), _game.GameRoot.NewsPopups.GetDuePopupRequest()?.PopupKey as Type);
        _game.Restart();

        AssertProgressValues(Progress);
        Assert.False(_game.GameRoot.PlayerSave.IsTutorialStepCompleted(TutorialStepId.SafeInfo));
        Assert.False(_game.GameRoot.PlayerSave.IsTutorialStepCompleted(TutorialStepId.NewCharacterSpeaks));
    }

    /// <summary>
    /// Sets all four values to the same number, so that AssertProgressValues needs only one. It
    /// must not be 0, or a reset could not be told from kept progress.
    /// </summary>
    private void SetProgressValuesAndChangeBalanceTestGroup(int progress, int oldGroup)
    {
        _game.User.RewardedAdEntity.BubblePopAdCount = progress;
        _game.User.CurrentEnergyPriceIndex = progress;
        _game.User.EndlessTreasureIndex = progress;
        _game.User.PiggyBankEntity.PiggyBankTotalGemCount = progress;
        // The update is a task that nobody awaits, so the game runs for a second to let it do its
        // work before the caller looks or restarts.
        _game.GameRoot.BalanceGroupChange.UpdateSaveForNewBalanceTestGroup(oldGroup).FireAndForget();
        _game.RunFor(1);
    }

    private void AssertProgressValues(int expectedProgress)
    {
        Assert.Equal(expectedProgress, _game.User.EndlessTreasureIndex);
        Assert.Equal(expectedProgress, _game.User.PiggyBankEntity.PiggyBankTotalGemCount);
        Assert.Equal(expectedProgress, _game.User.CurrentEnergyPriceIndex);
        Assert.Equal(expectedProgress, _game.User.RewardedAdEntity.BubblePopAdCount);
    }

    /// <summary>The remote configuration selects features by these attributes.</summary>
    [Fact]
    public void EachStartUpdatesThePlayersAttributes()
    {
        var (user, meta) = (_game.User, _game.GameRoot.PlayerSave.Meta);
        (user.Level, user.Gem, user.Coin, user.Energy) = (7, 31, 52, 150);
        // Each booster gets its own id as its count, so swapped attributes are noticed; 1 to 4 add
        // up to 10.
        user.Boosters.ForEach(booster => booster.BoosterCount = booster.ID);
        // With 100 before and 150 now, the change in percent is the plain difference, 50.
        Installation.SavedData!.PreviousSessionEnergy = 100;
        // The dearer purchase comes first, so that the largest payment (900) and the latest one
        // ("cheap") are different purchases. Both together make the revenue of 1000.
        foreach (var (product, cents) in new[] { ("dear", 900), ("cheap", 100) })
            meta.PurchasedItemEntities.Add(new() { AndroidPackageID = product, PriceCent = cents });
        (_game.GameRoot.PlayerSave.InstallVersion, _game.GameRoot.PlayerSave.InstallDate) = ("3.9.1", 1_700_000_000_000);
        Installation.SavedData.FirstAppOpenVersion = "3.9.1";
        // Three and a half days away must count as 3, which shows that only full days are counted.
        _game.Restart(3.5 * 24 * 3600);

        (string Name, string Value)[] expectedAttributes =
        [
            (UserAttributes.USER_ID, Device.Id),
            (UserAttributes.PLATFORM, Device.PlatformForConfigRules.ToLowerInvariant()),
            (UserAttributes.INSTALL_VERSION, "391"),
            (UserAttributes.APP_VERSION, App.Version.Replace(".", "")),
            (UserAttributes.INSTALL_DATE, "1700000000000"),
            (UserAttributes.INACTIVE_DAY_COUNT, "3"),
            (UserAttributes.LEVEL, "7"),
            (CustomUserAttributeNames.CurrentCharacterLevel, "1"),
            (CustomUserAttributeNames.GemCount, "31"),
            (CustomUserAttributeNames.CoinCount, "52"),
            (CustomUserAttributeNames.EnergyCount, "150"),
            (CustomUserAttributeNames.EnergyChangePercentSinceLastSession, $"{150 - 100}"),
            (CustomUserAttributeNames.AxeBoosterCount, "1"),
            (CustomUserAttributeNames.WandBoosterCount, "2"),
            (CustomUserAttributeNames.ChargerBoosterCount, "3"),
            (CustomUserAttributeNames.DartBoosterCount, "4"),
            (CustomUserAttributeNames.TotalBoosterCount, $"{1 + 2 + 3 + 4}"),
            (CustomUserAttributeNames.IsPayer, "True"),
            (CustomUserAttributeNames.LargestPayment, "900"),
            (CustomUserAttributeNames.LatestPayment, "cheap"),
            (CustomUserAttributeNames.IAPRevenue, $"{900 + 100}"),
            (CustomUserAttributeNames.LifetimeValue, $"{900 + 100}"),
        ];
        // The name is paired with each value so that a failure tells which attribute is wrong.
        Assert.Equal(
            expectedAttributes,
            expectedAttributes.Select(each => (each.Name, $"{UserAttributes.Current.GetAttribute(each.Name)}"))
        );
    }

    [Fact]
    public void AStartRemovesSeenItemsThatNoLongerExist()
    {
        // Both items are unusable at present, but for different reasons: the level does not exist
        // in its set, while the set belongs to an event that may run again. Only the first may be
        // removed.
        const int LevelThatNoSetHas = 99,
            SetOfEventThatIsNotRunning = 10101;
        ItemInfo missingItem = new(ItemSetIDs.MakeUp, LevelThatNoSetHas),
            eventItem = new(SetOfEventThatIsNotRunning, 1);
        _game.GameRoot.PlayerSave.SeenItemList.AddRange([missingItem, eventItem]);
        _game.Restart();
        // Intersect leaves out whatever else the player has seen, so only the two added items
        // count.
        Assert.Equal([eventItem], _game.GameRoot.PlayerSave.SeenItemList.Intersect([missingItem, eventItem]));
    }

    [Fact]
    public void TheValueOfAMergedCoinIsDividedAmongTheSourcesOfItsParts()
    {
        // The level 3 coin was merged from a level 2 coin out of a chest, worth 2 parts, and a
        // level 1 coin out of a bubble, worth 1. The chest therefore gets two thirds of the value
        // and the bubble one third, while the record of the merge itself gets nothing.
        var coin = new ItemInfo(CoinSetId, 3);
        const string MergeReason = "dezov";
        // A coin of level 2 is worth two of level 1.
        List<ItemOriginRecord> history =
        [
            new(new(CoinSetId, 2), 1, "chest"),
            new(new(CoinSetId, 1), 1, "bubble"),
            new(coin, 1, MergeReason),
        ];
        var sources = new CurrencySourceBreakdown(coin, new() { HistoryRecordList = history });
        sources.DivideAmountAmongSources();

        var third = CurrencySourceBreakdown.GetCurrencyAmountOfItem(coin) / 3f;
        // With a value of 0 all shares would be 0, and the comparison below would not test the
        // division.
        Assert.True(third > 0);
        Assert.Equal([new("chest", 2, 2 * third), new("bubble", 1, third)], sources.GetSourceAmounts());
    }

    [Fact]
    public void TheValueOfAnUnmergedCoinIsAttributedToItsOnlySource()
    {
        // The only record is the coin itself with a reason that is not a merge, so there is
        // nothing to divide.
        var coin = new ItemInfo(CoinSetId, 3);
        var sources = new CurrencySourceBreakdown(coin, new() { HistoryRecordList = [new(coin, 1, "pack")] });
        sources.DivideAmountAmongSources();
        Assert.Equal("pack", Assert.Single(sources.GetSourceAmounts()).Reason);
    }

    [Fact]
    public void SaveRequestsWithinEightyMillisecondsAreWrittenOnce()
    {
        const int ChangedFrames = 4;
        _game.RunFor(1);
        _game.User.Coin = 0;
        // Writes the 0 at once, so that the stored value is known and no earlier request is still
        // waiting.
        _game.GameRoot.SaveStore.SaveToDiskNow();
        List<int> savedCoins = [];
        // All changes happen in the first four frames, so one write contains them all.
        for (var frame = 1; frame <= 16; frame++)
        {
            // The coins go 1, 2, 3, 4 and then stay at 4, while a save is requested in all 16
            // frames. A delay that began anew with each request would therefore not write in time.
            _game.User.Coin = Math.Min(frame, ChangedFrames);
            EventRaiser.RequestPlayerDataSave();
            _game.RunFrames();
            savedCoins.Add((int)HeadlessGamePlayExtensions.SavedPlayerJson["User"]!["Coin"]!);
        }
        // The stored value may only jump from 0 to 4. A 1, 2 or 3 in between would mean that a
        // write came too early and a second one followed.
        Assert.Equal([0, ChangedFrames], savedCoins.Distinct());
    }

    [Fact]
    public void ADamagedSaveIsReplacedByItsUncompressedCopy()
    {
        StartWithDamagedEntries(PlayerSaveEntryName);
        // A first session would mean that the game had started anew instead of reading the copy.
        Assert.False(_game.GameRoot.Progress.IsFirstSession);
        AssertGameContinuesAfterWarning();
    }

    [Fact]
    public void ANewGameStartsIfTheSaveAndItsUncompressedCopyAreDamaged()
    {
        StartWithDamagedEntries(PlayerSaveEntryName, UncompressedCopyEntryName);
        Assert.True(_game.GameRoot.Progress.IsFirstSession);
        AssertGameContinuesAfterWarning();
    }

    private const string PlayerSaveEntryName = "enc_BoardController",
        UncompressedCopyEntryName = "BoardController";

    /// <summary>
    /// Overwrites the given entries in the store and starts the game from them. The restart before
    /// it makes sure that a proper save exists, so that an entry that is not named stays readable.
    /// </summary>
    private void StartWithDamagedEntries(params string[] entryNames)
    {
        _game.MergeTwoItems();
        _game.Restart();
        // Two flushes damage both the newest file and its previous copy.
        for (var flushNumber = 0; flushNumber < 2; flushNumber++)
        {
            foreach (var entry in entryNames)
                KeyValueStore.SetString(entry, "damaged");
            // A flush without a change would write nothing.
            KeyValueStore.SetInt("flushNumber", flushNumber);
            KeyValueStore.Flush();
        }
        // A normal close would save the running game over the damaged entries, so the session has
        // to end in a crash.
        _game.CrashAndRestart();
    }

    /// <summary>
    /// Tapping the popup's button and then merging shows that the warning appeared, that it can be
    /// closed and that the board can be played afterwards.
    /// </summary>
    private void AssertGameContinuesAfterWarning()
    {
        _game.RunFor(1);
        _game.Tap("RecoveredSavePopup/GreenButton");
        _game.RunFor(1);
        _game.MergeTwoItems();
    }
}
