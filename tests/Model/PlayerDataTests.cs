/*
 * Checks the player's data: what a save contains, how XP turns into level-ups and rewards, the
 * order of won items, energy, session counts and saved timers. The tests change Player or User
 * directly and read the result from the same objects, or write the save as JSON and read it back
 * to imitate a restart. After such a reload the new object is the one to test, as User still
 * refers to the old one. The helpers at the end of the class build merged items, start the timers
 * and compare saves field by field. Tests of events create their recorder before the action, so
 * that it hears the whole of it.
 */
using Newtonsoft.Json.Linq;
using static RibbonRoom.ItemSetIDs;
using static Tests.ModelTests.TestItemSetIDs;

namespace Tests.ModelTests;

public class PlayerDataTests : GameModelTestBase
{
    /// <summary>
    /// Codes have the form set_level, as ToItemInfo() prints them. They must match sets 70 and 71
    /// in PlayerLevelTable, and the PiggyBank set that the level chest test uses.
    /// </summary>
    private const string PiggyBankItemCode = "70_1",
        GemPouchItemCode = "71_1";

    /// <summary>Each level gives a piggy bank at 20 XP and a gem pouch at 50 XP.</summary>
    private static LevelData PlayerLevelTable =>
        new()
        {
            LoopIndex = 2,
            LevelItems =
            [
                .. Enumerable
                    .Range(1, 3)
                    .Select(level => new LevelTableRow
                    {
                        Level = level,
                        TotalXP = level * 100,
                        LevelUpReward = new() { MinCoinCount = 5, MaxCoinCount = 5 },
                        RegularRewards =
                        [
                            new()
                            {
                                // RequiredXP is compared with the XP of the current level, not
                                // with the XP earned in all levels. A player with 30 XP in level 2
                                // has therefore reached this reward again.
                                RequiredXP = 20,
                                ItemSet = 70,
                                ItemLevel = 1,
                            },
                            new()
                            {
                                RequiredXP = 50,
                                ItemSet = 71,
                                ItemLevel = 1,
                            },
                        ],
                    }),
            ],
        };

    /// <summary>
    /// The count rises when an added item takes the last free place. It is not a state: it keeps
    /// its value when the inventory is emptied, and rises again the next time it fills up.
    /// </summary>
    [Fact]
    public void TheSessionSummaryCountsHowOftenTheInventoryBecameFull()
    {
        // With two places, the first item leaves one free (0 times full) and the second fills the
        // inventory (1 time).
        Player.Inventory.InventorySize = 2;
        AddItemAndCheckCount(timesFull: 0);
        AddItemAndCheckCount(timesFull: 1);
        // Every stored item is make-up, so this empties the inventory. The next item leaves a
        // place free and the count stays 1; the one after it makes it 2.
        Player.Inventory.RemoveItemsOfSet(MakeUp);
        AddItemAndCheckCount(timesFull: 1);
        AddItemAndCheckCount(timesFull: 2);

        static void AddItemAndCheckCount(int timesFull)
        {
            Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(MakeUp, 1), "DP"));
            // The third number counts the main inventory and the last one that of event boards, so
            // the whole text also shows that no other counter moved.
            Assert.Equal($"boardfull_0_0_inventoryfull_{timesFull}_0", Player.GetSessionSummary().GetTimesBoardOrInventoryWasFullText());
        }
    }

    [Fact]
    public void EachBoosterIsUnlockedOnceAtItsLevel()
    {
        // The expected list has a single entry, so the test also demands that no two boosters
        // share a level: two boosters at level 5 would give [5, 5] and fail. Asking for the level
        // before shows that no booster comes one level early.
        foreach (var level in Board.BoosterItemList.Select(booster => booster.RequiredLevel).Order())
        {
            Assert.Empty(User.UnlockBoostersOfLevel(level - 1));
            Assert.Equal([level], User.UnlockBoostersOfLevel(level).Select(booster => booster.RequiredLevel));
        }
    }

    /// <summary>Servers and support tools read these fields of the save file, so none may be renamed.</summary>
    private const string ExpectedSaveFieldNames = """
        Positions Meta User Settings Inventory BoardTask DpEntity IsInitialized SellUnlocked SeenItemList
        SeenElseWhereItemList RewardClaimableItemList OpenedCloudLevels CompletedTutorialSteps TutorialStepsToExclude
        HasWaitingRateUsPopup ReviewRequestCount LastReviewShownTaskNo ReviewPrePopupShownCount ReviewPrePopupAnswer
        ReviewStars SessionSummary FeatureEntity CouponEntity Platform InstallVersion InstallDate BoardEventEntities
        AppsflyerEntity LastBoardTaskXPConfig LastLegacyLevelXPRange LastLegacyLevelXPRangeLevel PopupOffersEntity
        LevelGemGet LevelGemSpend LevelCoinGet LevelCoinSpend LastSaveTimestamp IsNewUIPopupShown440
        """;
    /// <summary>
    /// The same rule holds for the fields of the User object inside the save. The order of the
    /// names here does not matter, as they are compared as a set.
    /// </summary>
    private const string ExpectedUserEntityFieldNames = """
        EndlessTreasureCycleEnd EndlessTreasureShownCycle Gem Coin Energy TotalXP LevelXP Level ActiveRewards Boosters
        TempLevelUpReward TempLevelUpPopupInfo NextEnergyUpdatesAt NoAds SeenFirstAd NoSpawnerHelp
        WaitingEventRewardData NewItemBoxEntity LastFreeSpinCompletedMs DailyJackpotSpinLevel AllDailyJackpotCompleted
        DailyInterstitialCount CurrentEnergyPriceIndex EnergyPriceResetAt EndlessTreasureIndex EndlessTreasureDaduvIndex
        UnlimitedEnergyEntity SeenDailyJackpotBefore EnergizedBundlePurchasedBefore EnergizedBundlePurchasedTime
        SeenLeaderBoardBefore PiggyBankEntity SeasonPassEntity FirstDailyJackpotOpeningMs DailyReward RewardedAdEntity
        MidnightLocal MidnightUtc BalanceTestEntity VersionEntryLevelList DeviceScore DeviceScoreOverridden AvatarEntity
        """;

    [Fact]
    public void ASaveKeepsTheFieldsThatOtherProgramsRead()
    {
        string text = JsonUtils.SerializeWithRetries(Player);
        // The comparisons below ignore the order of the fields, so this is the one check that User
        // is the first field of the save.
        Assert.StartsWith("""{"User":{""", text);
        var save = JObject.Parse(text);
        AssertJsonHasRequiredFields(save, ExpectedSaveFieldNames);
        AssertJsonHasRequiredFields((JObject)save["User"]!, ExpectedUserEntityFieldNames);
    }

    [Fact]
    public void ASavedItemContainsItsLevelAndTheOriginOfItsParts()
    {
        const int CellIndex = 13;
        // This is compared as text, so the order of the fields and the absence of further ones
        // matter too. The trigger "extra" is the one that PutItemOnBoard gives to its items.
        const string OriginOfSecondEyePencil = """{"ItemInfo":{"SetID":11,"Level":1},"Amount":1,"Trigger":"extra"}""";
        MergeEyePencilsAt(CellIndex);
        var item = SaveAndParseItem(CellIndex);
        Assert.Equal(2, (int)item["GetLevel"]!);
        // The merged item keeps one record for each of its two parts. Both pencils have equal
        // records, so index 1 shows that the second origin was kept, not which pencil it belongs
        // to.
        Assert.Equal(OriginOfSecondEyePencil, item["RewardHistoryEntity"]!["HistoryRecordList"]![1]!.ToString(Formatting.None));
    }

    /// <summary>Finds fields that are saved by accident. If you add or remove one on purpose, change the expected number.</summary>
    [Fact]
    public void ASavedItemHasTheExpectedNumberOfFields()
    {
        // Count takes in the direct fields of the item only. A new field within its reward
        // history, for example, does not change this number.
        const int ExpectedFieldCount = 29,
            CellIndex = 13;
        MergeEyePencilsAt(CellIndex);
        Assert.Equal(ExpectedFieldCount, SaveAndParseItem(CellIndex).Count);
    }

    [Fact]
    public void ReadingAndWritingASaveDoesNotChangeIt()
    {
        // Fills some parts of the save that are empty for a new player.
        MergeEyePencilsAt(cellIndex: 13);
        Player.CompleteTutorialStep((int)TutorialStepId.FirstCustomer);
        IncrementFullInventoryCounterOfEventBoard();
        Player.IsInitialized = true;
        // The text is written after all changes to the player, including IsInitialized. Anything
        // changed later would be missing in it and make the last comparison fail.
        string text = JsonUtils.SerializeWithRetries(Player);

        var read = JsonUtils.Deserialize<PlayerSave>(text)!;
        // Each start of the game initializes the board again.
        Assert.False(read.IsInitialized);
        // The first text was written with the value true, but reading resets it. Without this line
        // the two texts would differ in this field although nothing was lost.
        read.IsInitialized = true;
        // Comparing the texts covers all saved fields, including nested ones, without a comparison
        // method for each class. A field that is written but not read back shows up here as a
        // difference.
        Assert.Equal(text, JsonUtils.SerializeWithRetries(read));
    }

    [Fact]
    public void ASaveContainsHowOftenTheInventoryOfEventBoardsWasFull()
    {
        IncrementFullInventoryCounterOfEventBoard();
        var read = JsonUtils.Deserialize<PlayerSave>(JsonUtils.SerializeWithRetries(Player))!;
        // The last number belongs to event boards.
        Assert.Equal("boardfull_0_0_inventoryfull_0_1", read.SessionSummary.GetTimesBoardOrInventoryWasFullText());
    }

    /// <summary>
    /// Raises the last of the four numbers in the text of the session summary. New players have 0
    /// there, so a value of 1 after reading proves that the counter was in the save.
    /// </summary>
    private static void IncrementFullInventoryCounterOfEventBoard() =>
        Player
            .GetSessionSummary()
            .IncrementTimesBoardOrInventoryWasFull(
                FullBoardAndInventoryCounters.BoardKind.MFS,
                FullBoardOrInventoryCounter.BoardOrInventory.Inventory
            );

    [Fact]
    public void ACopyOfTheSaveIsCompleteAndDoesNotChangeWhenThePlayerPlaysOn()
    {
        // Level 1 needs 100 XP, so 130 XP leave a level-up that waits for its popup as well as two
        // level rewards. The copy thus has to contain these parts too.
        const int XPForLevelUp = 130;
        var item = PutItemOnBoard(3, MakeUp, 1);
        User.AddXPAndGrantRewards(PlayerLevelTable, XPForLevelUp);
        AddPresentThatWaitsInTheDollsHouse();
        // The text is taken before the copy is made and before the player's data changes again, so
        // it is what the copy must still look like at the end.
        string text = JsonUtils.SerializeWithRetries(Player);

        var copy = InMemorySaveCopier.CreateCopy(Player);
        // The item is changed deep inside, in a list that it owns. If the copy shared the item or
        // its list with the player, the record would vanish from the copy too and its text would
        // differ.
        item.RewardHistoryEntity!.HistoryRecordList.Clear();
        Assert.Equal(text, JsonUtils.SerializeWithRetries(copy));

        static void AddPresentThatWaitsInTheDollsHouse()
        {
            const int Furniture = 5000,
                Present = 5003;
            var dollsHouse = Player.FeatureEntity.MiniBoardProgressionExtraEntity = new();
            // The present carries boosters in addition to its item, so that the copy is also
            // tested with a reward nested in another reward.
            dollsHouse.AddMergeRewardWaitingForCell(
                new(new(Furniture, 2)),
                new(new(Present, 1), new() { Boosters = [new() { Id = 1, Quantity = 1 }] })
            );
        }
    }

    /// <summary>
    /// The comparison is exact to the millisecond, so it holds only as long as the clock stands
    /// still between the creation of the player and this check.
    /// </summary>
    [Fact]
    public void ANewPlayerRegainsTheFirstEnergyAfterTwoMinutes() =>
        Assert.Equal(2 * 60_000, User.NextEnergyUpdatesAt - DateUtils.GetCurrentUnixMilliseconds());

    /// <summary>A level-up is completed by its popup, and the game may be restarted before that.</summary>
    [Fact]
    public void XPEarnedBeforeALevelUpIsCompletedCountsForTheNextLevel()
    {
        // 130 XP complete level 1 with 30 XP left over. The next 90 XP are added while the
        // level-up still waits, which gives 30 + 90 = 120 XP in level 2 and 100 + 30 + 90 = 220 XP
        // in total.
        const int XPOfFirstLevel = 100,
            SurplusXP = 30,
            XPAfterRestart = 90;
        var levelUps = new RecordedBusEvents<PlayerDataEvents.PlayerOrEventLevelIncreased>();
        Assert.True(User.AddXPAndGrantRewards(PlayerLevelTable, XPOfFirstLevel + SurplusXP));
        var restarted = SaveAndReloadUserEntity();
        // The level stays 1 until the level-up is completed, but LevelXP has already been reduced
        // by the 100 XP of level 1 and holds the 30 that count for level 2.
        Assert.Equal(1, restarted.Level);
        Assert.Equal(SurplusXP, restarted.LevelXP);
        Assert.True(restarted.TempLevelUpPopupInfo.Set);

        // The player is still at level 1 and now has 120 level XP. Comparing this with the 100 XP
        // of level 1 would report a second level-up, so a waiting level-up has to suppress the
        // check.
        Assert.False(restarted.AddXPAndGrantRewards(PlayerLevelTable, XPAfterRestart));
        restarted.AdvanceToNextLevelAndClearPendingLevelUp();
        Assert.Equal(2, restarted.Level);
        Assert.Equal(SurplusXP + XPAfterRestart, restarted.LevelXP);
        Assert.Equal(XPOfFirstLevel + SurplusXP + XPAfterRestart, restarted.TotalXP);
        // One event for the whole course: neither the XP added after the restart nor the
        // completion of the level-up may announce level 2 a second time.
        Assert.Equal(2, Assert.Single(levelUps).NewLevel);
        Assert.Null(restarted.TempLevelUpReward);
    }

    [Fact]
    public void XPEarnedBeforeALevelUpIsCompletedGrantsTheRewardsOfBothLevels()
    {
        const int XPOfFirstLevel = 100,
            SurplusXP = 30,
            XPAfterRestart = 90;
        User.AddXPAndGrantRewards(PlayerLevelTable, XPOfFirstLevel + SurplusXP);
        var restarted = SaveAndReloadUserEntity();
        // The 130 XP before the restart pass both rewards of level 1. With these 90 the player has
        // 120 XP in level 2, which passes its rewards at 20 and 50 XP as well.
        restarted.AddXPAndGrantRewards(PlayerLevelTable, XPAfterRestart);
        restarted.AdvanceToNextLevelAndClearPendingLevelUp();
        // The list is compared in order, so the rewards of level 1 must come before those of level
        // 2, and none may be missing or granted twice.
        Assert.Equal(
            [PiggyBankItemCode, GemPouchItemCode, PiggyBankItemCode, GemPouchItemCode],
            restarted.ActiveRewards.ConvertAll(reward => $"{reward.ToItemInfo()}")
        );
    }

    /// <summary>
    /// The limits are inclusive: 10 + 40 = 50 reaches the gem pouch, 10 + 39 = 49 does not. A
    /// player who starts at exactly 20 XP has already passed the piggy bank, so it is not granted
    /// again.
    /// </summary>
    [Theory]
    [InlineData(10, 40, PiggyBankItemCode + " " + GemPouchItemCode)]
    [InlineData(10, 39, PiggyBankItemCode)]
    [InlineData(20, 10, "")]
    [InlineData(49, 500, GemPouchItemCode)] // The rewards of the next level are granted after the level-up popup.
    public void EarnedXPGrantsTheLevelRewardsThatItReaches(int levelXP, int addedXP, string rewards)
    {
        // LevelXP is set directly, which grants nothing. The rewards area then holds only what the
        // following call grants.
        User.LevelXP = levelXP;
        User.AddXPAndGrantRewards(PlayerLevelTable, addedXP);
        Assert.Equal(rewards, string.Join(' ', GetItemCodesInRewardsArea()));
    }

    /// <summary>The player has 30 XP and the piggy bank when the config changes.</summary>
    [Theory]
    [InlineData("the config raises the XP of both rewards", 40, 60, 100)]
    [InlineData("the player already has the XP of both rewards", 5, 10, 100)]
    [InlineData("the level ends before its last reward", 20, 50, 35)]
    public void EachRewardOfALevelIsGrantedOnceEvenIfTheConfigMovesIt(string situation, int xpOfPiggyBank, int xpOfGemPouch, int xpOfLevel)
    {
        // This reaches the piggy bank at 20 XP but not the gem pouch at 50 XP, so one reward is
        // granted under the old config and the other must follow under the new one.
        User.AddXPAndGrantRewards(PlayerLevelTable, 30);

        // PlayerLevelTable builds a new table on each access. The changes below must therefore be
        // made to one local table, and that table must be passed on.
        var changedLevels = PlayerLevelTable;
        var level = changedLevels.LevelItems[0];
        level.RegularRewards[0].RequiredXP = xpOfPiggyBank;
        level.RegularRewards[1].RequiredXP = xpOfGemPouch;
        level.TotalXP = xpOfLevel;
        // The XP go from 30 to 34, 38 and 68. In the first case 68 passes the moved piggy bank at
        // 40, which must not come again, and the gem pouch at 60. In the second case both limits
        // lie below 30, yet the pouch is still owed. In the third case the level ends at 35,
        // before the pouch at 50, and the pouch must be granted nevertheless.
        var restarted = SaveAndReloadUserEntity();
        // Each of the steps could grant the same reward again.
        foreach (int addedXP in new[] { 4, 4, 30 })
            restarted.AddXPAndGrantRewards(changedLevels, addedXP);

        var grantedRewards = string.Join(' ', restarted.ActiveRewards.Select(reward => reward.ToItemInfo()));
        // Assert.True is used for its message, which names the situation and the rewards that were
        // really granted.
        Assert.True(grantedRewards == $"{PiggyBankItemCode} {GemPouchItemCode}", $"{situation}: {grantedRewards}");
    }

    /// <summary>The config has only three levels, so levels 4 to 6 use earlier values again.</summary>
    [Theory]
    [InlineData(2, new[] { 1, 2, 3, 2, 3, 2 })]
    [InlineData(31, new[] { 1, 2, 3, 3, 3, 3 })] // The config has no level 31, so only its last level is repeated.
    [InlineData(0, new[] { 1, 2, 3, 1, 2, 3 })] // All levels are repeated.
    public void PlayerLevelsAfterTheLastConfiguredLevelRepeatEarlierLevels(int firstRepeatedLevel, int[] configuredLevels)
    {
        var levels = PlayerLevelTable;
        levels.LoopIndex = firstRepeatedLevel;
        // LoopIndex is the first level of the part that repeats. With 2 the levels 2 and 3 take
        // turns, so level 4 uses the row of level 2, level 5 that of level 3 and level 6 that of
        // level 2 again.
        Assert.Equal(configuredLevels, Enumerable.Range(1, 6).Select(levels.GetLevelRowNumber));
    }

    [Fact]
    public void ThePlayerReceivesWonDiscoveryBoxesFirstThenSpawnersThenOtherItems()
    {
        const int SportsDiscoveryBox = 201,
            LetterBox = 2010;
        // The items are won in a mixed order, with the letter box after a spawner and other items,
        // so that the expected order can only come from sorting.
        foreach (int set in new[] { SportsDiscoveryBox, MakeUpBag, MakeUp, Gifts, LetterBox, HairAndHats })
            User.AddWonItem(set, 1, "gift");
        // The letter box is sorted with the discovery boxes. Among the other items the one won
        // last is received first: make-up was won before gifts and hats, and comes after both.
        int[] setsInOrderOfReceipt = [SportsDiscoveryBox, LetterBox, MakeUpBag, HairAndHats, Gifts, MakeUp];
        Assert.Equal(setsInOrderOfReceipt.Select(set => $"{set}_1"), GetWonItemCodesInOrderOfReceipt());
    }

    /// <summary>The player receives the last item of the list first.</summary>
    private static IEnumerable<string> GetWonItemCodesInOrderOfReceipt() => GetItemCodesInRewardsArea().AsEnumerable().Reverse();

    [Fact]
    public void SortingWonItemsReturnsTrueIfItChangesTheirOrder()
    {
        User.AddWonItem(MakeUp, 1, "gift");
        User.AddWonItem(BathroomDiscoveryBox, 1, "gift");
        // AddWonItem has already put the items in order, so sorting finds nothing to do and
        // returns false.
        Assert.False(User.SortWonItemsByType(), "They are sorted already.");
        // Reversing the two items puts the discovery box in the wrong place, so the next sort has
        // to move it and return true.
        User.ActiveRewards.Reverse();
        Assert.True(User.SortWonItemsByType());
        // The item at the end of the list is received first, which is why the discovery box is
        // expected at the last index.
        Assert.Equal($"{BathroomDiscoveryBox}_1", GetItemCodesInRewardsArea()[^1]);
    }

    [Fact]
    public void ThePlayerReceivesABathroomDiscoveryBoxBeforeAllOtherWonItems()
    {
        // Starts from an empty list, because the test compares the complete list of won items.
        User.ActiveRewards.Clear();
        foreach (var set in new[] { MakeUp, BathroomDiscoveryBox, HairAndHats })
            User.AddWonItem(set, 1, "test");
        Assert.Equal([$"{BathroomDiscoveryBox}_1", $"{HairAndHats}_1", $"{MakeUp}_1"], GetWonItemCodesInOrderOfReceipt());
    }

    [Fact]
    public void EnergyDoesNotFallBelowZero()
    {
        var changes = new RecordedBusEvents<PlayerDataEvents.CurrencyChanged>();
        const int OwnedEnergy = 3,
            EnergyCost = 5;
        // Setting the property raises no CurrencyChanged event. If it did, Assert.Single would
        // find two changes.
        User.Energy = OwnedEnergy;
        User.ChangeEnergy(-EnergyCost);
        Assert.Equal(0, User.Energy);
        // The whole cost is reported, even if the player had less energy.
        Assert.Equal(EnergyCost, Assert.Single(changes).SpentEnergy);
    }

    [Fact]
    public void UnlimitedEnergyCanBeAddedToButNotSpent()
    {
        var changes = new RecordedBusEvents<PlayerDataEvents.CurrencyChanged>();
        User.Energy = 0;
        User.UnlimitedEnergyEntity.Active = true;
        User.ChangeEnergy(2);
        // While unlimited energy is active, a negative change is dropped as a whole: the energy
        // stays 2 and no event is raised, so the recorder holds the gain only.
        User.ChangeEnergy(-1);
        Assert.Equal(2, User.Energy);
        Assert.Equal(2, Assert.Single(changes).AmountChange);
    }

    /// <summary>
    /// The higher player level has more progress. If only the XP differ, it is unclear which save is ahead, so the local one is kept. If
    /// the XP are equal too, the makeover progress decides.
    /// </summary>
    [Theory]
    [InlineData(PlayerLevelOfLocalSave + 1, 0, MakeoverProgressOfLocalSave - 1)] // A higher player level is enough.
    [InlineData(PlayerLevelOfLocalSave, XPOfLocalSave, MakeoverProgressOfLocalSave + 1)]
    public void AServerSaveWithMoreProgressReplacesTheLocalSave(int level, int xp, int makeover) =>
        Assert.True(IsLocalSaveReplacedByServerSave(level, xp, makeover));

    /// <summary>
    /// XP are tested one above and one below the local 500. In both cases the better makeover
    /// progress must not decide, because it counts only when level and XP are equal.
    /// </summary>
    [Theory]
    [InlineData(PlayerLevelOfLocalSave - 1, 900, 9)] // The player level is lower.
    [InlineData(PlayerLevelOfLocalSave, XPOfLocalSave + 1, MakeoverProgressOfLocalSave + 1)] // It is unclear which save is ahead.
    [InlineData(PlayerLevelOfLocalSave, XPOfLocalSave - 1, MakeoverProgressOfLocalSave + 1)] // It is unclear which save is ahead.
    [InlineData(PlayerLevelOfLocalSave, XPOfLocalSave, MakeoverProgressOfLocalSave)] // The progress is the same.
    public void AServerSaveWithoutMoreProgressDoesNotReplaceTheLocalSave(int level, int xp, int makeover) =>
        Assert.False(IsLocalSaveReplacedByServerSave(level, xp, makeover));

    /// <summary>
    /// These are constants because InlineData accepts only values known at compile time. The rows
    /// are written relative to them, so they keep their meaning if the numbers change.
    /// </summary>
    private const int PlayerLevelOfLocalSave = 11,
        XPOfLocalSave = 500,
        MakeoverProgressOfLocalSave = 2;

    private static bool IsLocalSaveReplacedByServerSave(int playerLevel, int xp, int makeoverProgress)
    {
        (User.Level, User.TotalXP, Player.Meta.MetaLevel) = (PlayerLevelOfLocalSave, XPOfLocalSave, MakeoverProgressOfLocalSave);
        // User and Meta are set without "new", so the values go into the objects that the
        // constructor of PlayerSave has made. The remaining fields keep their initial values.
        var remote = new PlayerSave(Board) { User = { Level = playerLevel, TotalXP = xp }, Meta = { MetaLevel = makeoverProgress } };
        return Player.ShouldBeReplacedByServerSave(remote);
    }

    [Fact]
    public void OnlyAccessibleItemsMeetTaskGoalsAndEachMeetsOnlyOne()
    {
        // Four equal items meet the goal by set and level. The first three are blocked in
        // different ways, by jelly, by a bubble and by a locked cell, so only the item in cell 3
        // may be found.
        PutItemOnBoard(0, MakeUp, 2).IsJelly = true;
        PutItemOnBoard(1, MakeUp, 2).IsBubbled = true;
        PutItemOnBoard(2, MakeUp, 2);
        Player.Positions[2].Cell.IsLocked = true;
        var freeItem = PutItemOnBoard(3, MakeUp, 2);
        var goal = new TaskGoal { ItemSet = MakeUp, ItemLevel = 2 };
        // The same goal is passed twice. The free item is used up by the first goal, so the second
        // one finds nothing and the result has one position instead of two.
        var positionsForTwoGoals = Player.Positions.FindPositionsOfRequiredItems([goal, goal]);
        Assert.Same(freeItem, Assert.Single(positionsForTwoGoals).Item);
    }

    [Fact]
    public void OnlyTheFirstSessionOfANewDayCountsAsAPlayDay()
    {
        const int OneHour = 3600,
            OneDay = 24 * OneHour;
        var analytics = new InstallationSave(new DeviceIdsEntity("device"));
        StartSessionAfter(0);
        Assert.Equal(1, analytics.PlayDayCount);
        StartSessionAfter(OneHour);
        Assert.Equal(1, analytics.PlayDayCount);
        StartSessionAfter(OneDay);
        Assert.Equal(2, analytics.PlayDayCount);
        // A clock that is set back does not start a new day.
        StartSessionAfter(-2 * OneDay);
        Assert.Equal(2, analytics.PlayDayCount);
        // Each start counts as a session, also the one after the clock was set back. Only the
        // count of play days depends on the time.
        Assert.Equal(4, analytics.SessionCount);

        void StartSessionAfter(int seconds)
        {
            Engine.ShiftClock(seconds);
            analytics.StartSessionAndGetPreviousStartMs();
        }
    }

    /// <summary>A crash loses no more than five seconds.</summary>
    [Fact]
    public void ThePlayTimeOfALevelIsSavedEveryFiveSeconds()
    {
        // PlayThreeSeconds reaches the writer through QueuedSaveWriter.Instance, so the component
        // must exist before the first saving.
        new Node().AddComponent<QueuedSaveWriter>();
        var level = LevelAnalyticsEntity.Create();
        // This query is lazy: the seconds are played while Assert.Equal reads it. Reading it a
        // second time would play 15 more seconds and give other numbers.
        var savedSeconds = Enumerable.Range(0, 5).Select(_ => PlayThreeSeconds());
        // The saved time after 3, 6, 9, 12 and 15 seconds.
        Assert.Equal([0, 6, 6, 12, 12], savedSeconds);

        float PlayThreeSeconds()
        {
            QueuedSaveWriter.Instance!.SaveAllNow();
            level.AddPlayTime(3);
            // Saves only what is queued, and the level is queued once at least five seconds have
            // passed since its last save. After 3 seconds it is not, after 6 it is. After 9 only 3
            // are new, after 12 it is saved again, and after 15 the stored value is still 12.
            QueuedSaveWriter.Instance.SaveAllNow();
            return StoredSaves.LoadSave<LevelAnalyticsEntity>(SaveKeys.LevelAnalytics)!.TotalDuration;
        }
    }

    [Fact]
    public void TheAveragePlayTimesPerSessionAndDayIncludeTheSessionThatHasJustEnded()
    {
        // Three sessions of 60 seconds and one of 100 give 280 seconds, and 280 / 4 = 70 is the
        // new average. The numbers are chosen so that the integer division leaves no remainder.
        const int EndedSessions = 4,
            AverageWithoutLastSession = 60,
            SecondsOfLastSession = 100,
            SecondsOfAllSessions = (EndedSessions - 1) * AverageWithoutLastSession + SecondsOfLastSession;
        // The length of the last session is read from the key-value store, in milliseconds, when
        // the next session starts. It must be stored before that call.
        KeyValueStore.SetString(LastSessionTimes.LastSessionDurationKey, $"{SecondsOfLastSession * 1000}");
        // SessionCount already includes the session that has just ended, but the average does not
        // yet: 60 is the average of the three sessions before it.
        var analytics = new InstallationSave(new DeviceIdsEntity("device"))
        {
            SessionCount = EndedSessions,
            AvgSessionLength = AverageWithoutLastSession,
        };
        analytics.StartSessionAndGetPreviousStartMs();
        Assert.Equal(EndedSessions + 1, analytics.SessionCount);
        Assert.Equal(SecondsOfAllSessions / EndedSessions, analytics.AvgSessionLength);
        // All sessions were on the same day.
        Assert.Equal(SecondsOfAllSessions, analytics.AvgDailyPlaytime);
    }

    /// <summary>Each text has one count for the main board and one for event boards.</summary>
    [Theory]
    [InlineData(BoardType.DEFAULT, "1,0", "4,0", "1,0", "1,0,1,0")]
    [InlineData(BoardType.EVENT, "0,1", "0,4", "0,1", "0,1,0,1")]
    public void TheSessionSummaryCountsMainBoardAndEventBoardsSeparately(
        BoardType board,
        string merges,
        string spawnEnergy,
        string storedItems,
        string removalsAndUndos
    )
    {
        // A number other than 1 shows that the summary adds up the energy spent and does not count
        // the spawns.
        const int SpentEnergy = 4;
        Player.CountBoardActionInSession(CountedBoardAction.Merge, board);
        Player.CountEnergySpentOnSpawningInSession(SpentEnergy, board);
        Player.CountBoardActionInSession(CountedBoardAction.Remove, board);
        Player.CountBoardActionInSession(CountedBoardAction.Undo, board);
        // The bag is the inventory.
        Player.CountBoardActionInSession(CountedBoardAction.PutInBag, board);

        var summary = Player.GetSessionSummary();
        Assert.Equal(merges, summary.GetMergeCountsText());
        Assert.Equal(spawnEnergy, summary.GetSpawnCountsText());
        Assert.Equal(storedItems, summary.GetStoredItemCountsText());
        Assert.Equal(removalsAndUndos, summary.GetSaleAndUndoCountsText());
    }

    [Theory]
    [InlineData(BoardType.DEFAULT)]
    [InlineData(BoardType.EVENT)]
    public void EnergySpentOnSpawningIsCountedForTheReportOnTheEnergyMultiplier(BoardType board)
    {
        const int SpentEnergy = 4;
        Player.CountEnergySpentOnSpawningInSession(SpentEnergy, board);
        // The energy is summed over all entries, so the test does not depend on the key under
        // which it is stored. Unlike the session summary, this total includes main board and event
        // boards alike.
        Assert.Equal(SpentEnergy, Player.FeatureEntity.EnergyMultiplierEntity.EnergySpends.Values.Sum());
    }

    [Fact]
    public void TheSessionSummaryCountsAdsByKindAndOutcome()
    {
        // Each combination is recorded a different number of times. Each place in the text thus
        // has its own number, and swapped counters would be noticed.
        RecordAdLoadsAndShows(isInterstitial: true, isSuccess: true, times: 1);
        RecordAdLoadsAndShows(isInterstitial: true, isSuccess: false, times: 2);
        RecordAdLoadsAndShows(isInterstitial: false, isSuccess: true, times: 3);
        RecordAdLoadsAndShows(isInterstitial: false, isSuccess: false, times: 4);
        AssertAdCounts(expectedLoadCounts: "1,2,3,4", expectedShowCounts: "1,2,3,4");
    }

    [Fact]
    public void AdsAreNotCountedWithoutANetworkConnection()
    {
        Device.IsOnline = false;
        foreach (bool isInterstitial in new[] { true, false })
        foreach (bool isSuccess in new[] { true, false })
            RecordAdLoadsAndShows(isInterstitial, isSuccess, times: 1);
        AssertAdCounts(expectedLoadCounts: "0,0,0,0", expectedShowCounts: "0,0,0,0");
    }

    [Fact]
    public void ShownInterstitialsAreNotCountedIfThePlayerHasPaidToRemoveAds()
    {
        User.NoAds = true;
        // Calls the method directly, because RecordAdLoadsAndShows would record a load as well.
        // The load counts are zero here simply because no ad was loaded.
        Player.CountAdShowInSession(isInterstitial: true, isAdReady: true);
        AssertAdCounts(expectedLoadCounts: "0,0,0,0", expectedShowCounts: "0,0,0,0");
    }

    [Theory]
    [InlineData(BoardTaskType.Default)]
    [InlineData(BoardTaskType.Short)]
    [InlineData(BoardTaskType.Sweeper)]
    [InlineData(BoardTaskType.TimeLimited)]
    public void EachKindOfTaskGrantsItsCoinsGemsAndXP(BoardTaskType type)
    {
        const int TaskCoins = 5,
            TaskGems = 2,
            TaskXP = 1;
        // The amounts before the reward are kept, since a new player may already own coins and
        // gems. The test checks the difference only.
        var (coins, gems, xp) = (User.Coin, User.Gem, User.TotalXP);
        new CustomerTask
        {
            BoardTaskType = type,
            CoinReward = TaskCoins,
            GemReward = TaskGems,
            XP = TaskXP,
        }.GrantRewards(Player);
        Assert.Equal(coins + TaskCoins, User.Coin);
        Assert.Equal(gems + TaskGems, User.Gem);
        Assert.Equal(xp + TaskXP, User.TotalXP);
    }

    /// <summary>Dynamic tasks require only items that the player already has.</summary>
    [Theory]
    [InlineData(BoardTaskType.Default, "item_task_7", "item_task")]
    [InlineData(BoardTaskType.Short, "dynamic_item_task_7", "dynamic_item_task")]
    [InlineData(BoardTaskType.Sweeper, "dynamic_item_task_7", "dynamic_item_task")]
    [InlineData(BoardTaskType.TimeLimited, "time_limited_task_0_0_0", "time_limited_task_0_0_0")] // The numbers identify the task.
    public void TheReportOfATaskRewardNamesTheKindOfTask(BoardTaskType type, string coinReason, string gemReason)
    {
        var coinReports = new RecordedBusEvents<AnalyticsEvents.CoinsReceived>();
        var gemReports = new RecordedBusEvents<AnalyticsEvents.GemsReceived>();
        new CustomerTask
        {
            BoardTaskType = type,
            TaskNo = 7,
            CoinReward = 5,
            GemReward = 2,
        }.GrantRewards(Player);
        // The coin reason ends with the task number 7, the gem reason does not. Time-limited tasks
        // use their own numbers for both and ignore TaskNo. Assert.Single also demands that each
        // currency is reported once.
        Assert.Equal(coinReason, Assert.Single(coinReports).Reason);
        Assert.Equal(gemReason, Assert.Single(gemReports).Reason);
    }

    /// <summary>
    /// If the system clock was set ahead, nothing may expire too early. Timers that the player is waiting for stay as they are.
    /// </summary>
    [Fact]
    public void ShiftingExpiryTimesMovesTheEndOfEverythingThatThePlayerCouldMiss()
    {
        StartAllSavedTimers();
        // Charging, recharging, refills, cooldowns and the next energy are absent, as the player
        // waits for them. Unlimited energy appears by its start time: a later start also means a
        // later end.
        Assert.Equal(
            """
            BoardEventEntities[0].BoardTask.TimeLimitedTaskEntity.TaskEndTime
            BoardEventEntities[0].Positions[0].Item.BubbleFinishAtTick
            BoardTask.TimeLimitedTaskEntity.TaskEndTime
            FeatureEntity.CardCollectionEntity.AlbumEntities[0].RewardJokerPacks[0].EndTime
            Inventory.InventoryItems[0].BubbleFinishAtTick
            Meta.ShopEntity.StarterPackEntity.StarterPackFinishTime
            Positions[5].Item.BubbleFinishAtTick
            User.PiggyBankEntity.FullPiggyBankPopupEndTime
            User.UnlimitedEnergyEntity.StartedTimeStampMs
            """,
            ShiftTimesAndListChangedFields(new SavedTimers(Player).ShiftExpiryTimes)
        );
    }

    /// <summary>After a change of the system clock, all timers keep the time that they have left.</summary>
    [Fact]
    public void ShiftingAllTimersMovesEveryRunningTimer()
    {
        StartAllSavedTimers();
        // Contains all paths of the expiry test, and adds the timers that the player waits for and
        // the times at which something was started or last shown.
        Assert.Equal(
            """
            BoardEventEntities[0].BoardTask.BackupRefillEndTime
            BoardEventEntities[0].BoardTask.BoardTimeTrackingStartMs
            BoardEventEntities[0].BoardTask.SlotCooldowns[0].EndTime
            BoardEventEntities[0].BoardTask.SlotCooldowns[0].StartTime
            BoardEventEntities[0].BoardTask.TimeLimitedTaskEntity.TaskEndTime
            BoardEventEntities[0].NextEnergyUpdatesAt
            BoardEventEntities[0].Positions[0].Item.BubbleFinishAtTick
            BoardEventEntities[0].Positions[0].Item.ChargingFinishAtTick
            BoardEventEntities[0].Positions[0].Item.NextRechargeAt
            BoardTask.BackupRefillEndTime
            BoardTask.BoardTimeTrackingStartMs
            BoardTask.SlotCooldowns[0].EndTime
            BoardTask.SlotCooldowns[0].StartTime
            BoardTask.TimeLimitedTaskEntity.TaskEndTime
            FeatureEntity.CardCollectionEntity.AlbumEntities[0].RewardJokerPacks[0].EndTime
            Inventory.InventoryItems[0].BubbleFinishAtTick
            Inventory.InventoryItems[0].ChargingFinishAtTick
            Inventory.InventoryItems[0].NextRechargeAt
            Meta.ShopEntity.StarterPackEntity.StarterPackFinishTime
            Meta.ShopEntity.StarterPackEntity.StarterPackLastShowTimeMs
            Positions[5].Item.BubbleFinishAtTick
            Positions[5].Item.ChargingFinishAtTick
            Positions[5].Item.NextRechargeAt
            User.NextEnergyUpdatesAt
            User.PiggyBankEntity.FullPiggyBankPopupEndTime
            User.UnlimitedEnergyEntity.StartedTimeStampMs
            """,
            ShiftTimesAndListChangedFields(new SavedTimers(Player).ShiftAllTimersByClockChange)
        );
    }

    /// <summary>The calendar has 28 days.</summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(9, 9, 1)]
    [InlineData(27, 27, 3)]
    [InlineData(28 + 2, 2, 0)]
    public void TheDailyCalendarStartsAgainAfterItsLastDay(int claimedDays, int expectedDay, int expectedWeek)
    {
        // Both counters get the same value, so the result does not depend on which of them the
        // calendar reads.
        var calendar = new DailyRewardEntity { TotalProgress = claimedDays, VolatileProgress = claimedDays };
        // The three results count from zero. After 9 claimed days the day index is 9, in week 1,
        // which begins at day 7. After 30 claimed days the calendar has wrapped around: 30 - 28 =
        // 2, in week 0.
        var (day, firstDayOfWeek, week) = calendar.GetCalendarDayAndWeekIndexes(calendarDayCount: 28);
        Assert.Equal(expectedDay, day);
        Assert.Equal(expectedWeek, week);
        Assert.Equal(7 * expectedWeek, firstDayOfWeek);
    }

    [Fact]
    public void IfANewXPTableRaisesThePlayerLevelTheLevelChestGivesItsLargestRewards()
    {
        const int NewLevel = 4,
            NewLevelXP = 5,
            NewTotalXP = 305;
        const int LargestCoins = 9,
            LargestGems = 8,
            LargestEnergy = 7,
            AddedBoosters = 3;
        var (coins, gems, energy) = (User.Coin, User.Gem, User.Energy);
        // Copies the numbers, not the boosters, because the boosters themselves may be changed by
        // the call below.
        var boosterCounts = User.Boosters.ConvertAll(booster => booster.BoosterCount);
        var levelChest = new LevelUpReward
        {
            MaxCoinCount = LargestCoins,
            MaxGemCount = LargestGems,
            MaxEnergyCount = LargestEnergy,
            Rewards =
            [
                new()
                {
                    ItemSet = PiggyBank,
                    ItemLevel = 1,
                    Amount = 2,
                },
            ],
            Boosters = [new() { ID = 1, Amount = AddedBoosters }, new() { ID = 2, Amount = 0 }],
        };

        // Level and XP are set to the given values, while coins, gems and energy are added to what
        // the player owns. The rewards of the skipped levels are not granted: the rewards area
        // holds only the two piggy banks of the chest.
        User.SetLevelAfterXPTableChange(NewLevel, NewLevelXP, NewTotalXP, levelChest);

        Assert.Equal(NewLevel, User.Level);
        Assert.Equal(NewLevelXP, User.LevelXP);
        Assert.Equal(NewTotalXP, User.TotalXP);
        Assert.Equal(coins + LargestCoins, User.Coin);
        Assert.Equal(gems + LargestGems, User.Gem);
        Assert.Equal(energy + LargestEnergy, User.Energy);
        Assert.Equal([PiggyBankItemCode, PiggyBankItemCode], GetItemCodesInRewardsArea());
        // Zip pairs the boosters with their former counts by position, so the list must keep its
        // order. Booster 1 gains three; booster 2 has the amount 0 in the chest and must stay
        // unchanged, like those that the chest does not name.
        var addedBoosters = User.Boosters.Zip(boosterCounts, (booster, countBefore) => booster.BoosterCount - countBefore);
        Assert.Equal([AddedBoosters, 0, 0, 0], addedBoosters);
    }

    /// <summary>
    /// Returns a separate object and leaves the player's own data as it is. Tests must continue
    /// with the returned user.
    /// </summary>
    private static UserEntity SaveAndReloadUserEntity() => JsonUtils.Deserialize<UserEntity>(JsonUtils.SerializeWithRetries(User))!;

    /// <summary>
    /// Writes the whole save and picks the item out of it. The cell must hold an item, because the
    /// callers read its fields without checking for null.
    /// </summary>
    private static JObject SaveAndParseItem(int cellIndex) =>
        (JObject)JObject.Parse(JsonUtils.SerializeWithRetries(Player))["Positions"]![cellIndex]!["Item"]!;

    /// <summary>
    /// The two pencils are created first, one in cell 21 and one in the target cell, and the merged
    /// item then replaces the latter. The target must therefore be a cell other than 21.
    /// </summary>
    private static void MergeEyePencilsAt(int cellIndex) =>
        Player.Positions[cellIndex].Item = ItemEntityFactory.CreateMergedItem(
            PutItemOnBoard(21, MakeUp, 1),
            PutItemOnBoard(cellIndex, MakeUp, 1),
            new(MakeUp, 2)
        );

    /// <summary>
    /// One flag serves as the success of the load and as the readiness of the ad when it is shown,
    /// so both texts are expected to have equal counts.
    /// </summary>
    private static void RecordAdLoadsAndShows(bool isInterstitial, bool isSuccess, int times)
    {
        for (int i = 0; i < times; i++)
        {
            Player.CountAdLoadInSession(isInterstitial, isSuccess);
            Player.CountAdShowInSession(isInterstitial, isSuccess);
        }
    }

    /// <summary>Each text counts interstitials that succeeded and failed, then rewarded ads.</summary>
    private static void AssertAdCounts(string expectedLoadCounts, string expectedShowCounts)
    {
        Assert.Equal(expectedLoadCounts, Player.GetSessionSummary().GetAdLoadResultsText());
        Assert.Equal(expectedShowCounts, Player.GetSessionSummary().GetAdShowResultsText());
    }

    /// <summary>
    /// Fails if a required name is missing, but accepts further fields, so a new field need not be
    /// listed. Only the top level of the given object is examined, which is why User is checked by
    /// a call of its own.
    /// </summary>
    private static void AssertJsonHasRequiredFields(JObject json, string requiredFieldNames) =>
        Assert.Superset(
            requiredFieldNames.Split((char[])[' ', '\n'], StringSplitOptions.RemoveEmptyEntries).ToHashSet(),
            json.Properties().Select(property => property.Name).ToHashSet()
        );

    /// <summary>
    /// All timers get this one value, so after a shift by 5000 every moved field must read 1005000,
    /// whichever timer it belongs to.
    /// </summary>
    private const long TimerEndTimestampMs = 1_000_000;

    /// <summary>
    /// A new saved timer has to be started here as well, and then be added to the expected paths of
    /// the tests whose shift moves it. The indexes used here, such as cell 5, appear in those
    /// paths.
    /// </summary>
    private static void StartAllSavedTimers()
    {
        Player.Positions[5].Item = CreateItem();
        Player.Inventory.InventoryItems.Add(CreateItem());
        Player.BoardTask = CreateTasks();
        Player.BoardEventEntities =
        [
            new()
            {
                Positions = [new(new(0, 0), new BoardCellEntity(new Coordinate(0, 0)), CreateItem())],
                Inventory = new(5),
                BoardTask = CreateTasks(),
                NextEnergyUpdatesAt = TimerEndTimestampMs,
            },
        ];
        User.NextEnergyUpdatesAt = TimerEndTimestampMs;
        User.UnlimitedEnergyEntity.Active = true;
        User.UnlimitedEnergyEntity.StartedTimeStampMs = TimerEndTimestampMs;
        (User.PiggyBankEntity ??= new()).FullPiggyBankPopupEndTime = TimerEndTimestampMs;
        Player.GetShopEntity().StarterPackEntity = new()
        {
            StarterPackFinishTime = TimerEndTimestampMs,
            StarterPackLastShowTimeMs = TimerEndTimestampMs,
        };
        var album = new CardCollectionAlbumEntity { RewardJokerPacks = [new() { EndTime = TimerEndTimestampMs }] };
        Player.FeatureEntity.CardCollectionEntity = new() { AlbumEntities = [album] };

        // Makes a new item on each call. If the board and the inventory shared one, a single shift
        // could move its times more than once.
        static ItemEntity CreateItem() =>
            new()
            {
                ChargingFinishAtTick = TimerEndTimestampMs,
                NextRechargeAt = TimerEndTimestampMs,
                BubbleFinishAtTick = TimerEndTimestampMs,
            };

        static SavedTasksEntity CreateTasks() =>
            new(enableSpecialTask: false)
            {
                BackupRefillEndTime = TimerEndTimestampMs,
                BoardTimeTrackingStartMs = TimerEndTimestampMs,
                SlotCooldowns = [new() { StartTime = TimerEndTimestampMs, EndTime = TimerEndTimestampMs }],
                TimeLimitedTaskEntity = new() { TaskEndTime = TimerEndTimestampMs },
            };
    }

    /// <summary>Returns the paths of all saved fields that changed.</summary>
    private static string ShiftTimesAndListChangedFields(Action<long> shiftTimes)
    {
        const int FiveSeconds = 5000;
        var before = GetSavedValuesByPath();
        shiftTimes(FiveSeconds);
        // Compares the two saves path by path. The shift must not create new fields: a path that
        // was missing before would throw here instead of being listed.
        var moved = GetSavedValuesByPath().Where(field => before[field.Key] != field.Value).ToList();
        // Checks that each changed value moved by exactly the given time. A timer shifted twice,
        // or a change of any other value, fails here.
        Assert.All(moved, field => Assert.Equal($"{TimerEndTimestampMs + FiveSeconds}", field.Value));
        // Calculated properties such as GetLevel are saved too, and some follow a timer. They are
        // left out of the list, but only after the check above has covered them. The ordinal order
        // does not depend on the language of the system and matches that of the expected texts.
        return string.Join('\n', moved.Select(field => field.Key).Where(path => !path.Contains(".Get")).Order(StringComparer.Ordinal));

        // Takes only the single values at the ends of the JSON tree. Their paths are unique, as
        // ToDictionary requires.
        static Dictionary<string, string> GetSavedValuesByPath() =>
            JObject
                .Parse(JsonUtils.SerializeWithRetries(Player))
                .Descendants()
                .OfType<JValue>()
                .ToDictionary(value => value.Path, value => $"{value}");
    }
}
