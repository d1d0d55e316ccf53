/*
 * Checks the rules of the player's saved record: its JSON form, its copies, level-ups and gifts,
 * won items, energy, clocks, goals and the counts of a session. A test sets up Player, its User or
 * a record of its own, calls one rule and compares values, ordered lists or report texts. Tests of
 * saved state pass the record through JsonUtils and go on with the object read back, as a restart
 * would. Levels is the XP table that the tests of gains share; Heard collects the events of one
 * type, so it is made before the call that should raise them.
 */
using Newtonsoft.Json.Linq;

namespace Tests.ModelTests;

public class PlayerRecordTests : ModelBench
{
    /// <summary>
    /// Each read builds a new table, so a test may change its own without touching another's.
    /// Levels 1 to 3 need 100, 200 and 300 XP. Least and most coins are both 5, which leaves
    /// nothing to chance in the level-up reward.
    /// </summary>
    private static LevelData Levels =>
        new()
        {
            LoopIndex = 2,
            LevelItems =
            [
                .. Enumerable
                    .Range(1, 3)
                    .Select(level => new LevelItem
                    {
                        Level = level,
                        TotalXP = level * 100,
                        LevelUpReward = new() { MinCoinCount = 5, MaxCoinCount = 5 },
                        RegularRewards =
                        [
                            new()
                            {
                                // Counted from the start of the level, not from the player's
                                // total. The same two gifts, at 20 and 50, therefore come again in
                                // each level.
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

    [Fact]
    public void ABagIsCountedAsFullEachTimeItBecomesSo()
    {
        // With two slots the expected counts run 0, 1, 1, 2. The second pass fills the bag. The
        // third finds it full, and its count stays at 1 because the removal takes out both items
        // of set 11 and only one goes back. The fourth fills the bag again.
        Player.Inventory.InventorySize = 2;
        foreach (var full in new[] { 0, 1, 1, 2 })
        {
            if (Player.Inventory.IsFull())
                Player.Inventory.RemoveFromInventory(11);
            Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(11, 1), "DP"));
            // The two numbers after "inventoryfull" are kept apart by board. The last one is for
            // the MFS board, which this test leaves at 0.
            Assert.Equal($"boardfull_0_0_inventoryfull_{full}_0", Player.GetSessionSummary().GetFullBoardAndInventoryCountsText());
        }
    }

    [Fact]
    public void EachBoosterIsHersFromItsLevelOn()
    {
        // Goes up through the levels, so the boosters of lower levels are already unlocked at each
        // pass. A result of just one booster then shows that earlier ones are not reported again.
        foreach (var level in Board.BoosterItemList.Select(booster => booster.RequiredLevel).Order())
        {
            Assert.Empty(User.UnlockBoostersOfLevel(level - 1));
            Assert.Equal([level], User.UnlockBoostersOfLevel(level).Select(booster => booster.RequiredLevel));
        }
    }

    // Saves, servers and support tools know these names. New ones may join them.
    private const string NamesInSaves = """
        Positions Meta User Settings Inventory BoardTask DpEntity IsInitialized SellUnlocked SeenItemList
        SeenElseWhereItemList RewardClaimableItemList OpenedCloudLevels CompletedTutorialSteps TutorialStepsToExclude
        HasWaitingRateUsPopup ReviewRequestCount LastReviewShownTaskNo ReviewPrePopupShownCount ReviewPrePopupAnswer
        ReviewStars SessionSummary FeatureEntity CouponEntity Platform InstallVersion InstallDate BoardEventEntities
        AppsflyerEntity LastBoardTaskXPConfig LastLegacyLevelXPRange LastLegacyLevelXPRangeLevel PopupOffersEntity
        LevelGemGet LevelGemSpend LevelCoinGet LevelCoinSpend LastSaveTimestamp IsNewUIPopupShown440
        """;
    /// <summary>
    /// These must stand in the nested User object, not at the top of the save. Renaming a member,
    /// or keeping it out of the JSON, breaks the test that reads this list.
    /// </summary>
    private const string NamesOfThePlayer = """
        EndlessTreasureCycleEnd EndlessTreasureShownCycle Gem Coin Energy TotalXP LevelXP Level ActiveRewards Boosters
        TempLevelUpReward TempLevelUpPopupInfo NextEnergyUpdatesAt NoAds SeenFirstAd NoSpawnerHelp
        WaitingEventRewardData NewItemBoxEntity LastFreeSpinCompletedMs DailyJackpotSpinLevel AllDailyJackpotCompleted
        DailyInterstitialCount CurrentEnergyPriceIndex EnergyPriceResetAt EndlessTreasureIndex EndlessTreasureDaduvIndex
        UnlimitedEnergyEntity SeenDailyJackpotBefore EnergizedBundlePurchasedBefore EnergizedBundlePurchasedTime
        SeenLeaderBoardBefore PiggyBankEntity SeasonPassEntity FirstDailyJackpotOpeningMs DailyReward RewardedAdEntity
        MidnightLocal MidnightUtc BalanceTestEntity VersionEntryLevelList DeviceScore DeviceScoreOverridden AvatarEntity
        """;

    [Fact]
    public void OfWhatWasWonABoxWithANewSpawnerComesFirst()
    {
        User.ActiveRewards.Clear();
        // The spawner, 202, is won between the other two, so neither the order of winning nor its
        // reverse would put it last in the list.
        foreach (var set in (int[])[11, 202, 12])
            User.AddWonItem(set, 1, "test");
        // The last one is given first.
        Assert.Equal([11, 12, 202], User.ActiveRewards.Select(reward => reward.SetID));
    }

    [Fact]
    public void TheSavedTextKeepsItsFormAndReadsBackTheSame()
    {
        // The two level 1 items are merged into one of level 2 on cell 13, so the saved item has a
        // history with more than one record to check below.
        Player.Positions[13].Item = ItemEntityFactory.CreateMerged(Place(21, 11, 1), Place(13, 11, 1), new(11, 2));
        Player.CompleteTutorialStep(4);
        Player.GetSessionSummary().CountFullBoardOrInventory(SlotFullCounter.BoardType.MFS, SlotFull.SlotFullType.Inventory);
        // The flag is written to the save but comes back false. It is set before both writes, here
        // and on the object read back, so that the two texts can match.
        Player.IsInitialized = true;
        string text = JsonUtils.SerializeWithRetries(Player);

        // Checks the order of members as well: User has to be written first, with no spaces. The
        // parsed object below would not show a change of order.
        Assert.StartsWith("""{"User":{""", text);
        var json = JObject.Parse(text);
        AssertHolds(json, NamesInSaves);
        AssertHolds((JObject)json["User"]!, NamesOfThePlayer);
        var item = (JObject)json["Positions"]![13]!["Item"]!;
        // Unlike the lists of names, this count is exact. One more or one fewer serialized member
        // on an item fails here.
        Assert.Equal((29, 2), (item.Count, (int)item["GetLevel"]!));
        // The record at index 1 still names a level 1 item although the item itself is level 2, so
        // a merge carries over the history of what went into it.
        Assert.Equal(
            """{"ItemInfo":{"SetID":11,"Level":1},"Amount":1,"Trigger":"extra"}""",
            item["RewardHistoryEntity"]!["HistoryRecordList"]![1]!.ToString(Formatting.None)
        );

        var read = JsonUtils.Deserialize<BoardEntity>(text)!;
        Assert.False(read.IsInitialized);
        read.IsInitialized = true;
        // Comparing texts covers each serialized member at once, with no need for equality on the
        // entities. A member that is written but not read back shows up as a difference.
        Assert.Equal(text, JsonUtils.SerializeWithRetries(read));
        Assert.Equal("boardfull_0_0_inventoryfull_0_1", read.SessionSummary.GetFullBoardAndInventoryCountsText());
    }

    [Fact]
    public void TheCopyThatIsSavedIsWhole()
    {
        Place(3, 11, 1);
        // 130 XP passes both gifts and the 100 of level 1, so the record also holds won items and
        // a level-up that waits. The copy has to bring these along.
        User.AddXPAndGrantRewards(Levels, 130);
        var house = Player.FeatureEntity.MiniBoardProgressionExtraEntity = new();
        house.AddWaitingMergeReward(new(new(5000, 2)), new(new(5003, 1), new() { Boosters = [new() { Id = 1, Quantity = 1 }] }));
        // Taken before the copy is made and before the original is changed. It is the state that
        // the copy must still show at the end.
        string text = JsonUtils.SerializeWithRetries(Player);
        var copy = SaveSnapshot.Create(Player);
        // Changes a list deep inside the original after copying. If the copy shared that list, its
        // text would change too.
        Player.Positions[3].Item!.RewardHistoryEntity!.HistoryRecordList.Clear();
        Assert.Equal(text, JsonUtils.SerializeWithRetries(copy));
    }

    /// <summary>
    /// A whole step is 120,000 ms, or two minutes. The exact match relies on the clock standing
    /// still between the making of the user and this reading.
    /// </summary>
    [Fact]
    public void ANewPlayerWaitsAWholeStepForEnergy() =>
        Assert.Equal(120_000, User.NextEnergyUpdatesAt - DateUtils.GetCurrentMilliseconds());

    [Fact]
    public void XpEarnedWhileALevelUpWaitsIsKeptAndCompletesNothingTwice()
    {
        var levelUps = new Heard<EntityUpdateEvents.LevelIncreased>();
        // 130 XP fills the 100 of level 1 and leaves 30. While the level-up waits, Level is still
        // 1 but LevelXP already holds those 30, and this state must survive a save.
        Assert.True(User.AddXPAndGrantRewards(Levels, 130));
        var restarted = JsonUtils.Deserialize<UserEntity>(JsonUtils.SerializeWithRetries(User))!;
        Assert.Equal((1, 30, true), (restarted.Level, restarted.LevelXP, restarted.TempLevelUpPopupInfo.Set));

        // LevelXP goes from 30 to 120. Held against the 100 of level 1 that would look like a
        // second level-up, so the call must return false while the first one waits.
        Assert.False(restarted.AddXPAndGrantRewards(Levels, 90));
        restarted.CompleteLevelUp();
        Assert.Equal((2, 120, 220), (restarted.Level, restarted.LevelXP, restarted.TotalXP));
        // The first pair belongs to level 1. The second is from level 2, whose marks at 20 and 50
        // are both behind the 120 XP reached by the time the level-up is completed.
        Assert.Equal(["70_1", "71_1", "70_1", "71_1"], restarted.ActiveRewards.ConvertAll(reward => $"{reward.ToItemInfo()}"));
        Assert.Equal(2, Assert.Single(levelUps).NewLevel);
        Assert.Null(restarted.TempLevelUpReward);
    }

    /// <summary>
    /// A gain pays the marks above the old XP up to and including the new one. From 10, a gain of
    /// 40 reaches 50 and pays both, while 39 stops at 49 and pays one. Starting at 20 does not pay
    /// the gift at 20 again. A gain of 500 from 49 completes the level, yet pays no gift of level 2
    /// in the same call.
    /// </summary>
    [Theory]
    [InlineData(10, 40, "70_1 71_1")]
    [InlineData(10, 39, "70_1")]
    [InlineData(20, 10, "")]
    [InlineData(49, 500, "71_1")]
    public void AGainPaysTheRewardsItPasses(int before, int gain, string won)
    {
        User.LevelXP = before;
        User.AddXPAndGrantRewards(Levels, gain);
        Assert.Equal(won, string.Join(' ', WonItems()));
    }

    /// <summary>Its gifts lie at 20 and 50 of 100. The player stands at 30 as the table changes.</summary>
    [Theory]
    [InlineData(40, 60, 100)]
    [InlineData(5, 10, 100)]
    [InlineData(20, 50, 35)]
    public void EachGiftOfALevelComesOnceWhereverTheTableMovesIt(int first, int second, int total)
    {
        // At 30 XP the gift at 20 has been paid and the one at 50 has not. What was paid must be
        // known from the save, as the marks may since have moved to either side of 30.
        User.AddXPAndGrantRewards(Levels, 30);
        // Kept in a variable because another read of Levels would give a table without the
        // changes.
        var today = Levels;
        var level = today.LevelItems[0];
        (level.RegularRewards[0].RequiredXP, level.RegularRewards[1].RequiredXP, level.TotalXP) = (first, second, total);
        var restarted = JsonUtils.Deserialize<UserEntity>(JsonUtils.SerializeWithRetries(User))!;
        // The XP goes to 34, 38 and 68. With marks at 40 and 60, the first gift is passed again
        // but not paid twice. With 5 and 10, the second already lies behind the player and is
        // still owed. With a total of 35, the level ends before the mark at 50, and its gift comes
        // all the same. That level-up is not completed here, so no gift of level 2 joins the list.
        foreach (int gain in new[] { 4, 4, 30 })
            restarted.AddXPAndGrantRewards(today, gain);
        Assert.Equal(["70_1", "71_1"], restarted.ActiveRewards.ConvertAll(reward => $"{reward.ToItemInfo()}"));
    }

    /// <summary>
    /// The table has three rows. A loop index of 2 sends level 4 back to row 2. An index past the
    /// table, such as 31, repeats the last row, and 0 starts again from row 1.
    /// </summary>
    [Theory]
    [InlineData(2, new[] { 1, 2, 3, 2, 3, 2 })]
    [InlineData(31, new[] { 1, 2, 3, 3, 3, 3 })]
    [InlineData(0, new[] { 1, 2, 3, 1, 2, 3 })]
    public void LevelsPastTheTableLoop(int loopIndex, int[] rows)
    {
        var levels = Levels;
        levels.LoopIndex = loopIndex;
        Assert.Equal(rows, Enumerable.Range(1, 6).Select(levels.GetLoopedLevel));
    }

    [Fact]
    public void WonItemsComeBeforeSpawnersAndDiscoveriesLast()
    {
        foreach (int set in new[] { 201, 10, 11, 41, 2010, 12 })
            User.AddWonItem(set, 1, "gift");
        // Inside a group the order of winning is kept: 11, 41, 12, then 10, 2010. The end of the
        // list is given out first.
        Assert.Equal(["11_1", "41_1", "12_1", "10_1", "2010_1", "201_1"], WonItems());
        // The result tells whether the order changed. Items are already sorted as they are won, so
        // there is nothing left to do.
        Assert.False(User.SortWonItems());
        User.ActiveRewards.Reverse();
        Assert.True(User.SortWonItems());
        // Only the end is checked, since reversing the list also turned round the items inside
        // each group.
        Assert.Equal("201_1", WonItems()[^1]);
    }

    [Fact]
    public void EnergyStopsAtZeroAndIsFreeWhileUnlimited()
    {
        var spent = new Heard<EntityUpdateEvents.EnergyConsume>();
        User.Energy = 3;
        // Takes 5 from 3. Energy stops at 0, but the event reports the 5 that were asked for.
        // Later, under unlimited energy, the gain of 2 counts while the cost of 1 neither lowers
        // the energy nor raises an event.
        User.ChangeEnergy(-5);
        User.UnlimitedEnergyEntity.Active = true;
        User.ChangeEnergy(2);
        User.ChangeEnergy(-1);
        Assert.Equal((2, 5), (User.Energy, Assert.Single(spent).Amount));
    }

    /// <summary>
    /// The level decides first: 12 beats 11 even with no XP, and 10 loses even with more. At the
    /// same level the makeover counts only if the XP is equal too, so 501 XP does not win. A full
    /// tie keeps the local record.
    /// </summary>
    [Theory]
    [InlineData(12, 0, 1, true)]
    [InlineData(10, 900, 9, false)]
    [InlineData(11, 500, 3, true)]
    [InlineData(11, 501, 3, false)]
    [InlineData(11, 499, 3, false)]
    [InlineData(11, 500, 2, false)]
    public void TheServersRecordWinsOnlyIfItIsFurtherOn(int level, int xp, int makeover, bool wins)
    {
        (User.Level, User.TotalXP, Player.Meta.MetaLevel) = (11, 500, 2);
        var remote = new BoardEntity(Board) { User = { Level = level, TotalXP = xp }, Meta = { MetaLevel = makeover } };
        Assert.Equal(wins, Player.ShouldBeReplacedBy(remote));
    }

    [Fact]
    public void OnlyFreeItemsMeetGoalsAndEachOnlyOne()
    {
        Place(0, 11, 2).IsJelly = true;
        Place(1, 11, 2).IsBubbled = true;
        Place(2, 11, 2);
        // The items on cells 0 to 3 all fit the goal. Jelly, a bubble and a locked cell each rule
        // one out, which leaves cell 3.
        Player.Positions[2].Cell.IsLocked = true;
        var free = Place(3, 11, 2);
        var goal = new BoardTaskGoal { ItemSet = 11, ItemLevel = 2 };
        // Two equal goals find one position, so an item that has met one goal is not used for the
        // next.
        Assert.Same(free, Assert.Single(Player.Positions.FindPositionsForGoals([goal, goal])).Item);
    }

    [Fact]
    public void PlayDaysAreCountedOnceEvenIfTheClockGoesBack()
    {
        var record = new AnalyticsEntity(new IdentifierEntity("device"));
        var days = new[] { 0, 1, 24, -48 }.Select(hours =>
        {
            Bench.ShiftClock(hours * 3600);
            record.StartSession();
            return record.PlayDayCount;
        });
        // The sessions run only here, as the comparison walks through the lazy query. The session
        // count below has to be read after this, and walking through it again would start four
        // more.
        Assert.Equal([1, 1, 2, 2], days);
        Assert.Equal(4, record.SessionCount);
    }

    /// <summary>A crash costs no more than that.</summary>
    [Fact]
    public void TheTimeThatALevelHasTakenIsWrittenEveryFiveSeconds()
    {
        new Node().AddComponent<SaveWorker>();
        var level = LevelAnalyticsEntity.Create();
        // Each pass adds 3 seconds. The total is written once at least 5 have gathered since the
        // last write: 3 is not, 6 is, 9 is not, 12 is, 15 is not.
        Assert.Equal([0, 6, 6, 12, 12], Enumerable.Range(0, 5).Select(_ => Play()));

        float Play()
        {
            // Writes out whatever is already waiting, so the save after AddPlayTime can only write
            // what that call asked for.
            SaveWorker.Instance!.SaveAllNow();
            level.AddPlayTime(3);
            SaveWorker.Instance.SaveAllNow();
            return JsonUtils.Load<LevelAnalyticsEntity>(MasterController.LEVEL_ANALYTICS_LABEL)!.TotalDuration;
        }
    }

    [Fact]
    public void TheAverageSessionTakesInTheOneThatHasJustEnded()
    {
        // In milliseconds, while the averages are in seconds: this is a last session of 100
        // seconds.
        Store.SetString(AbsenceTimes.KeyLastSessionDuration, "100000");
        var record = new AnalyticsEntity(new IdentifierEntity("device")) { SessionCount = 4, AvgSessionLength = 60 };
        record.StartSession();
        // Of the 4 sessions, the old average of 60 covers the first three, and the stored 100
        // seconds belong to the fourth: (3 * 60 + 100) / 4 = 70. The 280 seconds in all fall on
        // one play day. The session now starting adds to the count but not to the averages.
        Assert.Equal((5, 70, 280), (record.SessionCount, record.AvgSessionLength, record.AvgDailyPlaytime));
    }

    /// <summary>As the next start tells it: first what was done on the main board, then on those of events.</summary>
    [Theory]
    [InlineData(BoardType.DEFAULT, "1,0 4,0 1,0 1,0,1,0")]
    [InlineData(BoardType.EVENT, "0,1 0,4 0,1 0,1,0,1")]
    public void WhatIsDoneOnABoardIsCountedForIt(BoardType board, string counts)
    {
        Player.CountSessionAction(SessionAction.Merge, board);
        // The spawn count adds up the energy spent, 4 here, and not the number of spawns.
        Player.CountSpawnEnergyInSession(4, board);
        Player.CountSessionAction(SessionAction.Remove, board);
        Player.CountSessionAction(SessionAction.Undo, board);
        Player.CountSessionAction(SessionAction.PutInBag, board);
        var done = Player.GetSessionSummary();
        Assert.Equal(
            counts,
            string.Join(
                ' ',
                done.GetMergeCountsText(),
                done.GetSpawnCountsText(),
                done.GetInventoryCountsText(),
                done.GetRemovalCountsText()
            )
        );
        // The spending is also noted for the energy multiplier, and the sum is the same whichever
        // board it was spent on.
        Assert.Equal(4, Player.FeatureEntity.EnergyMultiplierEntity.EnergySpends.Values.Sum());
    }

    [Fact]
    public void AdsAreCountedByKindAndOutcomeWhereOneCouldCome()
    {
        // Offline comes first and must add nothing, or the counts would double to 2,4,6,8. It also
        // leaves the device online for the check of NoAds below.
        foreach (bool isOnline in (bool[])[false, true])
        {
            Device.IsOnline = isOnline;
            // The four cases are counted 1, 2, 3 and 4 times, so a mix-up of kind or outcome shows
            // in the text.
            foreach (var (others, (isInterstitial, isGood)) in new[] { (true, true), (true, false), (false, true), (false, false) }.Index())
                for (int time = 0; time <= others; time++)
                {
                    Player.CountAdLoadInSession(isInterstitial, isGood);
                    Player.CountAdShowInSession(isInterstitial, isGood);
                }
        }
        User.NoAds = true;
        // A player without ads is shown no interstitial, so this must not raise the first number
        // from 1 to 2.
        Player.CountAdShowInSession(isInterstitial: true, isReady: true);
        var ads = Player.GetSessionSummary();
        Assert.Equal(("1,2,3,4", "1,2,3,4"), (ads.GetAdLoadResultString(), ads.GetAdShowResultString()));
    }

    /// <summary>
    /// The reason for coins carries the task number, while the one for gems leaves it out. A
    /// time-limited task has one text for both, without the 7.
    /// </summary>
    [Theory]
    [InlineData(BoardTaskType.Default, "item_task_7", "item_task")]
    [InlineData(BoardTaskType.Short, "dynamic_item_task_7", "dynamic_item_task")]
    [InlineData(BoardTaskType.Sweeper, "dynamic_item_task_7", "dynamic_item_task")]
    [InlineData(BoardTaskType.TimeLimited, "time_limited_task_0_0_0", "time_limited_task_0_0_0")]
    public void ACustomersPayIsReportedByHerKind(BoardTaskType type, string coins, string gems)
    {
        var (coinReports, gemReports) = (new Heard<ReportEvents.CoinsReceived>(), new Heard<ReportEvents.GemsReceived>());
        var (coin, gem, experience) = (User.Coin, User.Gem, User.TotalXP);
        User.GrantTaskRewards(
            new()
            {
                BoardTaskType = type,
                TaskNo = 7,
                CoinReward = 5,
                GemReward = 2,
                XP = 1,
            }
        );
        Assert.Equal((coin + 5, gem + 2, experience + 1), (User.Coin, User.Gem, User.TotalXP));
        Assert.Equal((coins, gems), (Assert.Single(coinReports).Reason, Assert.Single(gemReports).Reason));
    }

    /// <summary>What runs keeps its length, and what does not run stays as it is.</summary>
    [Fact]
    public void WhenTheClockIsSetAllWaitsGoWithIt()
    {
        const long Then = 1_000_000;
        // Makes a new item for each place. One shared by several places could be moved more than
        // once.
        ItemEntity Timed() =>
            new()
            {
                ChargingFinishAtTick = Then,
                NextRechargeAt = Then,
                BubbleFinishAtTick = Then,
            };
        BoardTaskEntity Tasks() =>
            new(enableSpecialTask: false)
            {
                BackupRefillEndTime = Then,
                BoardTimeTrackingStartMs = Then,
                SlotCooldowns = [new() { StartTime = Then, EndTime = Then }],
                TimeLimitedTaskEntity = new() { TaskEndTime = Then },
            };
        Player.Positions[5].Item = Timed();
        Player.Inventory.InventoryItems.Add(Timed());
        Player.BoardTask = Tasks();
        Player.BoardEventEntities =
        [
            new()
            {
                Positions = [new(new(0, 0), new CellEntity(new Coordinate(0, 0)), Timed())],
                Inventory = new(5),
                BoardTask = Tasks(),
                NextEnergyUpdatesAt = Then,
            },
        ];
        User.NextEnergyUpdatesAt = Then;
        (User.UnlimitedEnergyEntity.Active, User.UnlimitedEnergyEntity.StartedTimeStampMs) = (true, Then);
        (User.PiggyBankEntity ??= new()).FullPiggyBankPopupEndTime = Then;
        var pack = Player.GetShopEntity().StarterPackEntity = new();
        (pack.StarterPackFinishTime, pack.StarterPackLastShowTimeMs) = (Then, Then);

        // This call moves the ends of bubbles and offers, and the start of unlimited energy.
        // Charging, recharging and cooldowns stay where they are.
        Assert.Equal(
            """
            BoardEventEntities[0].Positions[0].Item.BubbleFinishAtTick
            BoardTask.TimeLimitedTaskEntity.TaskEndTime
            Inventory.InventoryItems[0].BubbleFinishAtTick
            Meta.ShopEntity.StarterPackEntity.StarterPackFinishTime
            Positions[5].Item.BubbleFinishAtTick
            User.PiggyBankEntity.FullPiggyBankPopupEndTime
            User.UnlimitedEnergyEntity.StartedTimeStampMs
            """,
            MovedBy(Player.ShiftExpiryTimes)
        );
        // Puts the moved times back to Then, since MovedBy accepts only values that end up at
        // exactly Then + 5000.
        Player.ShiftExpiryTimes(-5000);
        Assert.Equal(
            """
            BoardEventEntities[0].BoardTask.BackupRefillEndTime
            BoardEventEntities[0].BoardTask.BoardTimeTrackingStartMs
            BoardEventEntities[0].BoardTask.SlotCooldowns[0].EndTime
            BoardEventEntities[0].BoardTask.SlotCooldowns[0].StartTime
            BoardEventEntities[0].NextEnergyUpdatesAt
            BoardEventEntities[0].Positions[0].Item.BubbleFinishAtTick
            BoardEventEntities[0].Positions[0].Item.ChargingFinishAtTick
            BoardEventEntities[0].Positions[0].Item.NextRechargeAt
            BoardTask.BackupRefillEndTime
            BoardTask.BoardTimeTrackingStartMs
            BoardTask.SlotCooldowns[0].EndTime
            BoardTask.SlotCooldowns[0].StartTime
            BoardTask.TimeLimitedTaskEntity.TaskEndTime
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
            MovedBy(Player.ShiftAllTimers)
        );

        // Gives the sorted paths of the values that a move has changed. A time left at 0 that
        // moved would end at 5000 and fail the check, which guards what does not run. Paths with
        // ".Get" are checked as well but left out of the list.
        string MovedBy(Action<long> move)
        {
            var before = Numbers();
            move(5000);
            var moved = Numbers().Where(number => before[number.Key] != number.Value).ToList();
            Assert.All(moved, number => Assert.Equal($"{Then + 5000}", number.Value));
            return string.Join(
                '\n',
                moved.Select(number => number.Key).Where(path => !path.Contains(".Get")).Order(StringComparer.Ordinal)
            );
        }

        // Flattens the save into one text for each leaf, keyed by its JSON path. Only serialized
        // members can be seen this way.
        Dictionary<string, string> Numbers() =>
            JObject
                .Parse(JsonUtils.SerializeWithRetries(Player))
                .Descendants()
                .OfType<JValue>()
                .ToDictionary(value => value.Path, value => $"{value}");
    }

    /// <summary>
    /// Days count from 0 in a calendar of 28. Day 9 lies in week 1, which starts at day 7. After 30
    /// taken, 30 - 28 leaves day 2 of week 0.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(9, 9, 1)]
    [InlineData(27, 27, 3)]
    [InlineData(30, 2, 0)]
    public void AfterItsLastDayTheCalendarBeginsAnew(int taken, int day, int week)
    {
        // No expected result is -1, so a value that the call fails to set shows up.
        int shownDay = -1,
            firstDay = -1,
            shownWeek = -1;
        var daily = new UserEntity.DailyRewardEntity { TotalProgress = taken, VolatileProgress = taken };
        daily.GetProgressIndexes(28, ref shownDay, ref firstDay, ref shownWeek);
        Assert.Equal((day, 7 * week, week), (shownDay, firstDay, shownWeek));
    }

    /// <summary>Another table of levels puts her there; what the chest might have held is hers.</summary>
    [Fact]
    public void WhoIsMovedToTheNextLevelGetsTheBestOfItsChest()
    {
        var (coin, gem, energy) = (User.Coin, User.Gem, User.Energy);
        // Copies the numbers and not the boosters, whose counts change in the call below.
        var boosters = User.Boosters.ConvertAll(booster => booster.BoosterCount);
        // Only the most of each range is given here, so the exact sums below show that the top is
        // paid. An item with an amount of 2 enters the won list twice, and a booster with an
        // amount of 0 adds nothing.
        User.MoveToLevelOfNewXPTable(
            4,
            5,
            305,
            new()
            {
                MaxCoinCount = 9,
                MaxGemCount = 8,
                MaxEnergyCount = 7,
                Rewards =
                [
                    new()
                    {
                        ItemSet = 70,
                        ItemLevel = 1,
                        Amount = 2,
                    },
                ],
                Boosters = [new() { ID = 1, Amount = 3 }, new() { ID = 2, Amount = 0 }],
            }
        );
        Assert.Equal(
            (4, 5, 305, coin + 9, gem + 8, energy + 7),
            (User.Level, User.LevelXP, User.TotalXP, User.Coin, User.Gem, User.Energy)
        );
        Assert.Equal(["70_1", "70_1"], WonItems());
        Assert.Equal([3, 0, 0, 0], User.Boosters.Zip(boosters, (booster, count) => booster.BoosterCount - count));
    }

    /// <summary>
    /// The first set is the one that must be contained in the second. Swapped, the check would
    /// forbid new members and let missing ones pass.
    /// </summary>
    private static void AssertHolds(JObject record, string names) =>
        Assert.Superset(
            names.Split((char[])[' ', '\n'], StringSplitOptions.RemoveEmptyEntries).ToHashSet(),
            record.Properties().Select(member => member.Name).ToHashSet()
        );
}
