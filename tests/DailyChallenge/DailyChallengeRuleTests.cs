using Tests.ModelTests;
using static RibbonRoom.DailyChallengeTaskState;
using static RibbonRoom.ReportEvents;
using static Tests.ItemCodes;

namespace Tests.DailyChallengeTests;

/// <summary>
/// The rules of a day and its week. The test's config has a disco challenge today, on a Wednesday, and a winter challenge tomorrow. The
/// disco has two ordinary tasks, and two golden ones that are locked until the others are claimed.
/// </summary>
public sealed class DailyChallengeRuleTests : ModelTestBase
{
    private const int SecondsPerDay = 86_400,
        EnergyPerTask = 5,
        EnergyOfBigReward = 1000;

    // The tasks of the disco challenge:
    private const int MergeTaskId = 1,
        EnergyTaskId = 2,
        GoldenEnergyTaskId = 3,
        GoldenMergeTaskId = 4;

    // What these tasks need:
    private const int MergesForTask = 10,
        EnergyForTask = 20,
        EnergyForGoldenTask = 50,
        MergesForGoldenTask = 90;

    // The three rewards of the week:
    private const int PointsForFirstReward = 10,
        PointsForSecondReward = 25,
        PointsForLastReward = 50,
        GemsOfFirstReward = 1,
        GemsOfSecondReward = 10,
        GemsOfLastReward = 100;

    // The only task of the winter challenge:
    private const int CoinTaskIdOfWinter = 1;

    // A later version of the game may add these.
    private const int UnknownChallengeId = 199,
        UnknownChallengeType = 5;

    private const int DiscoBallSetId = 3010,
        EnergyCurrencyId = (int)CollectableType.Energy,
        GemCurrencyId = (int)CollectableType.Gem;

    private readonly DailyChallengeConfig _config = new()
    {
        BoardItemSetIDList = [DiscoBallSetId],
        WeekConfigDictionary =
        {
            [1] = new()
            {
                WeekID = FeatureIDs.DailyChallengeSimpleWeek,
                DailyChallengeWeekType = DailyChallengeWeekType.SimpleWeek,
                RewardList =
                [
                    CreateReward(1, PointsForFirstReward, GemCurrencyId, GemsOfFirstReward),
                    CreateReward(2, PointsForSecondReward, GemCurrencyId, GemsOfSecondReward),
                    CreateReward(3, PointsForLastReward, GemCurrencyId, GemsOfLastReward),
                ],
            },
        },
    };

    public DailyChallengeRuleTests()
    {
        var disco = new DailyChallengeDayConfig
        {
            ConceptID = FeatureIDs.DailyChallengeDisco,
            DailyChallengeType = DailyChallengeType.NonProgressive,
            BigReward = CreateReward(100, 0, EnergyCurrencyId, EnergyOfBigReward),
            TaskConfigList =
            [
                CreateTask(MergeTaskId, DailyChallengeTaskType.DezovItem, MergesForTask),
                CreateTask(EnergyTaskId, DailyChallengeTaskType.SpendEnergy, EnergyForTask),
            ],
            ExtraTaskConfigList =
            [
                CreateTask(GoldenEnergyTaskId, DailyChallengeTaskType.SpendEnergy, EnergyForGoldenTask),
                CreateTask(GoldenMergeTaskId, DailyChallengeTaskType.DezovItem, MergesForGoldenTask),
            ],
        };
        var snow = new DailyChallengeDayConfig
        {
            ConceptID = FeatureIDs.DailyChallengeWinter,
            DailyChallengeType = DailyChallengeType.NonProgressive,
            TaskConfigList = [CreateTask(CoinTaskIdOfWinter, DailyChallengeTaskType.CollectCoin, 10)],
        };
        _config.DayConfigDictionary[1] = [disco, snow, disco, snow, disco, snow, disco];
        const int Wednesday = 4;
        Device.VirtualUtcNow = new DateTime(2026, 3, Wednesday, 10, 0, 0, DateTimeKind.Utc);
        Player.CompleteTutorialStep((int)TutorialStepId.DailyChallenge);
        RestartChallenge();
    }

    private static DailyChallengeManager Manager => FeatureHandlers.GetHandler<DailyChallengeManager>()!;

    private static DailyChallengeDayHandler CurrentDay => Manager.CurrentDay!;

    private DailyChallengeDayConfig ConfigOfToday => _config.DayConfigDictionary[1]![2]!;

    private static void AssertTaskStates(
        DailyChallengeTaskState merge,
        DailyChallengeTaskState energy,
        DailyChallengeTaskState goldenEnergy,
        DailyChallengeTaskState goldenMerge,
        params DailyChallengeTaskState[] addedTasks
    ) =>
        Assert.Equal(
            [merge, energy, goldenEnergy, goldenMerge, .. addedTasks],
            CurrentDay.Entity.TaskEntityList.Select(task => task.TaskState)
        );

    private static void SpendEnergy(int amount) => CurrentDay.OnEnergySpent(-amount);

    /// <summary>The album does not run, and so each green card pack becomes a chest.</summary>
    private static void ReplaceGreenPacksByChests()
    {
        FeatureItemReplacer.Initialize();
        FeatureItemReplacer.AddPlaceholdersOfFeature(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = GreenPack, GameItemSetIDLevel = GreenCoffer }]
        );
    }

    [Fact]
    public void ActionsBeforeTheTutorialAlsoCount()
    {
        Player.ResetTutorialStep((int)TutorialStepId.DailyChallenge);
        SpendEnergy(EnergyForGoldenTask);
        AssertTaskStates(merge: Default, energy: ReadyToClaim, goldenEnergy: Locked, goldenMerge: Locked);
    }

    [Fact]
    public void OnlyACompletedTaskCanBeClaimedAndOnlyOnce()
    {
        const int UnknownTask = 77;
        SpendEnergy(EnergyForTask);
        Assert.Null(CurrentDay.ClaimTask(MergeTaskId));
        Assert.Null(CurrentDay.ClaimTask(UnknownTask));

        int energy = User.Energy;
        Assert.Single(CurrentDay.ClaimTask(EnergyTaskId)!.TaskRewards.Rewards);
        Assert.Null(CurrentDay.ClaimTask(EnergyTaskId));
        Assert.Equal(energy + EnergyPerTask, User.Energy);
    }

    [Fact]
    public void TheLastOrdinaryTaskUnlocksTheGoldenOnesWithTheirProgress()
    {
        var readyTasks = new RecordedEvents<DailyChallengeTaskReady>();
        CompleteAndClaimOrdinaryTasks();
        // The spent energy was also enough for the golden task, although that was locked.
        AssertTaskStates(merge: Claimed, energy: Claimed, goldenEnergy: ReadyToClaim, goldenMerge: Default);
        // The two ordinary tasks were reported. The golden one was completed while it was locked.
        Assert.Equal(2, readyTasks.Count);
        RestartChallenge();
        AssertTaskStates(merge: Claimed, energy: Claimed, goldenEnergy: ReadyToClaim, goldenMerge: Default);
        Assert.Equal(MergesForTask + 2, CurrentDay.Entity.FindTask(GoldenMergeTaskId)!.Progress);
    }

    [Fact]
    public void TheBigRewardCanBeClaimedOnceAfterAllOrdinaryTasks()
    {
        Assert.Null(CurrentDay.ClaimBigReward());
        CompleteAndClaimOrdinaryTasks();
        int energy = User.Energy;
        Assert.NotNull(CurrentDay.ClaimBigReward());
        Assert.Null(CurrentDay.ClaimBigReward());
        Assert.Equal(energy + EnergyOfBigReward, User.Energy);
        RestartChallenge();
        Assert.Null(CurrentDay.ClaimBigReward());
    }

    [Fact]
    public void TheReportOfAnEnergyRewardNamesItsKindOfTask()
    {
        var reports = new RecordedEvents<EnergyReceived>();
        CompleteAndClaimOrdinaryTasks();
        CurrentDay.ClaimBigReward();
        CurrentDay.ClaimTask(GoldenEnergyTaskId);
        // Two ordinary tasks, the big reward of the day and a golden task.
        Assert.Equal(["default", "default", "day", "golden"], reports.Select(report => report.Reason.Split("__")[1]));
    }

    /// <summary>Spends more energy than the golden energy task needs, and merges two items more than the ordinary task needs.</summary>
    private static void CompleteAndClaimOrdinaryTasks()
    {
        SpendEnergy(EnergyForGoldenTask + 10);
        CurrentDay.ClaimTask(EnergyTaskId);
        for (int i = 0; i < MergesForTask + 2; i++)
            CurrentDay.OnItemMerged();
        CurrentDay.ClaimTask(MergeTaskId);
    }

    [Fact]
    public void EachActionCountsOnlyForTheTaskOfItsType()
    {
        var types = Enum.GetValues<DailyChallengeTaskType>().Where(type => type != DailyChallengeTaskType.None);
        var today = ConfigOfToday;
        (today.TaskConfigList, today.ExtraTaskConfigList) = ([.. types.Select(type => CreateTask((int)type, type, 99))], []);
        RestartChallenge();
        CurrentDay.OnCoinsCollected(2);
        CurrentDay.OnEnergySpent(-3);
        CurrentDay.OnGemsSpent(-4);
        CurrentDay.OnItemMerged();
        CurrentDay.OnTaskCompleted(new(5));
        CurrentDay.OnJackpotSpun();
        CurrentDay.OnBubbleBought();
        CurrentDay.OnBoosterUsed(6);
        Assert.Equal(
            [
                (DailyChallengeTaskType.CollectCoin, 2),
                (DailyChallengeTaskType.SpendEnergy, 3),
                (DailyChallengeTaskType.SpendGem, 4),
                (DailyChallengeTaskType.DezovItem, 1),
                (DailyChallengeTaskType.CompleteTask, 5),
                (DailyChallengeTaskType.SpinJackpot, 1),
                (DailyChallengeTaskType.BuyBubble, 1),
                (DailyChallengeTaskType.UseBooster, 6),
            ],
            types.Select(type => (type, CurrentDay.Entity.FindTask((int)type)!.Progress))
        );
    }

    [Fact]
    public void ALockedGoldenTaskAlreadyCountsActionsAndShowsThem()
    {
        const int Merges = 5;
        for (int i = 0; i < Merges; i++)
            CurrentDay.OnItemMerged();
        Assert.Equal("Locked", $"{CurrentDay.Entity.FindTask(GoldenMergeTaskId)!.LastTaskState}");
        var row = ViewFactory.Create<DailyChallengeTaskRow>(nameof(DailyChallengeTaskRow), RewardLayer.LayerNode!);
        row.Initialize(CurrentDay, CurrentDay.Config.GetAllTasks().First(task => task.TaskID == GoldenMergeTaskId));
        Assert.StartsWith($"{Merges}/", row.TaskProgressBar.ProgressText!.Text);
    }

    [Fact]
    public void PointsThatReachTwoRewardsOfTheWeekGiveBoth()
    {
        int gems = User.Gem;
        var rewards = Manager.CurrentWeek!.AddPointsAndGrantRewards(PointsForSecondReward + 5);
        Assert.Equal([1, 2], rewards.Select(reward => reward.Step));
        Assert.Equal(gems + GemsOfFirstReward + GemsOfSecondReward, User.Gem);
        Assert.Equal(3, Manager.CurrentWeek.Entity.Step);
    }

    [Fact]
    public void ThePointsOfTheWeekStopAtItsLastReward()
    {
        var week = Manager.CurrentWeek!;
        week.AddPointsAndGrantRewards(PointsForLastReward - 20);
        int gems = User.Gem;
        Assert.Equal([3], week.AddPointsAndGrantRewards(30).Select(reward => reward.Step));
        Assert.Equal(gems + GemsOfLastReward, User.Gem);
        Assert.Equal(PointsForLastReward, week.Entity.Progress);
        Assert.True(week.AreAllRewardsClaimed);
        Assert.Empty(week.AddPointsAndGrantRewards(30));
    }

    /// <summary>A report is sent when 20, 40, 60 and 80 percent of the points for a reward are reached.</summary>
    [Fact]
    public void ProgressTowardsEachRewardOfTheWeekIsReported()
    {
        var reports = new RecordedEvents<DailyChallengeTaskProgress>();
        const int SixtyPercentOfLastReward = 30;
        Manager.CurrentWeek!.AddPointsAndGrantRewards(SixtyPercentOfLastReward);
        const int ReportsOfFirstReward = 4,
            ReportsOfSecondReward = 4,
            ReportsOfLastReward = 3;
        Assert.Equal(ReportsOfFirstReward + ReportsOfSecondReward + ReportsOfLastReward, reports.Count);
    }

    [Fact]
    public void AChangedConfigUpdatesOpenTasksButNotClaimedOnes()
    {
        SpendEnergy(EnergyForTask);
        CurrentDay.ClaimTask(EnergyTaskId);
        CurrentDay.OnItemMerged();

        const int AddedTaskId = 5;
        var tasks = ConfigOfToday.TaskConfigList;
        tasks.ForEach(task => task.DailyChallengeTaskType = DailyChallengeTaskType.CollectCoin);
        tasks.Add(CreateTask(AddedTaskId, DailyChallengeTaskType.CompleteTask, 1));
        RestartChallenge();

        AssertTaskStates(merge: Default, energy: Claimed, goldenEnergy: Locked, goldenMerge: Locked, addedTasks: Default);
        var openTask = CurrentDay.Entity.FindTask(MergeTaskId)!;
        Assert.Equal(DailyChallengeTaskType.CollectCoin, openTask.TaskType);
        Assert.Equal(0, openTask.Progress);
        var claimedTask = CurrentDay.Entity.FindTask(EnergyTaskId)!;
        Assert.Equal(DailyChallengeTaskType.SpendEnergy, claimedTask.TaskType);
    }

    /// <summary>
    /// Developers can correct a task that nobody can complete on the same day. A task that is ready stays ready if it needs more.
    /// </summary>
    [Fact]
    public void ATaskIsReadyIfAChangedConfigNeedsNoMoreThanThePlayerHasDone()
    {
        const int SpentEnergy = 5;
        SpendEnergy(SpentEnergy);
        ChangeConfigSoThatAllTasksNeed(SpentEnergy + 1);
        AssertTaskStates(merge: Default, energy: Default, goldenEnergy: Locked, goldenMerge: Locked);
        ChangeConfigSoThatAllTasksNeed(SpentEnergy);
        AssertTaskStates(merge: Default, energy: ReadyToClaim, goldenEnergy: Locked, goldenMerge: Locked);
        ChangeConfigSoThatAllTasksNeed(99);
        AssertTaskStates(merge: Default, energy: ReadyToClaim, goldenEnergy: Locked, goldenMerge: Locked);
        Assert.NotNull(CurrentDay.ClaimTask(EnergyTaskId));

        void ChangeConfigSoThatAllTasksNeed(int points)
        {
            foreach (var task in ConfigOfToday.GetAllTasks())
                task.RewardData.NeededPoint = points;
            RestartChallenge();
        }
    }

    /// <summary>A change of the hour at which days start moves the start of today by some hours.</summary>
    [Theory]
    [InlineData(5)]
    [InlineData(-5)]
    public void TheProgressOfTodayIsKeptIfTheStartOfTheDayMoves(int hours)
    {
        const int SpentEnergy = 5;
        SpendEnergy(SpentEnergy);
        RestartChallengeWithSaveOfDayThatStartedBeforeToday(hours);
        Assert.Equal(SpentEnergy, CurrentDay.Entity.FindTask(EnergyTaskId)!.Progress);
        Assert.True(CurrentDay.IsActive);
    }

    /// <param name="days">The age of the saved day. A wrong clock can lead to a day in the future.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(-14)]
    public void TheProgressOfAnotherDayDoesNotCountToday(int days)
    {
        SpendEnergy(5);
        RestartChallengeWithSaveOfDayThatStartedBeforeToday(hours: 24 * days);
        Assert.Equal(0, CurrentDay.Entity.FindTask(EnergyTaskId)!.Progress);
        Assert.True(CurrentDay.IsActive);
    }

    [Theory]
    [InlineData(-3, false)]
    [InlineData(-7, false)]
    [InlineData(7, false)]
    [InlineData(-3, true)]
    [InlineData(-7, true)]
    [InlineData(7, true)]
    public void AWrongClockCostsNoPointsAndNoClaimedTasks(int daysOff, bool isGameRestarted)
    {
        const int PointOfTask = 1,
            OtherPoints = PointsForSecondReward;
        int gems = User.Gem;
        SpendEnergy(EnergyForTask);
        CurrentDay.ClaimTask(EnergyTaskId);
        Manager.CurrentWeek!.AddPointsAndGrantRewards(OtherPoints);

        ShiftClockAndUpdateChallenge(daysOff);
        ShiftClockAndUpdateChallenge(-daysOff);
        Assert.Equal(PointOfTask + OtherPoints, Manager.CurrentWeek!.Entity.Progress);
        // The first two rewards of the week stay claimed.
        Assert.Equal(3, Manager.CurrentWeek.Entity.Step);
        Assert.Equal(gems + GemsOfFirstReward + GemsOfSecondReward, User.Gem);
        AssertTaskStates(merge: Default, energy: Claimed, goldenEnergy: Locked, goldenMerge: Locked);

        void ShiftClockAndUpdateChallenge(int days)
        {
            Device.AdvanceVirtualTime(days * SecondsPerDay);
            if (isGameRestarted)
                RestartChallenge();
            else
                Manager.UpdateFeature();
        }
    }

    [Fact]
    public void ANewConfigChangesTheRewardsOfTheNextWeekButNotOfTheCurrentOne()
    {
        const int PointsForNewLastReward = 90,
            DaysUntilNextWeek = 5;
        Manager.CurrentWeek!.AddPointsAndGrantRewards(PointsForSecondReward - 5);
        _config.WeekConfigDictionary[1]!.RewardList =
        [
            CreateReward(1, 30, GemCurrencyId, 2),
            CreateReward(2, PointsForNewLastReward, GemCurrencyId, 20),
        ];
        RestartChallenge();
        int gems = User.Gem;
        Manager.CurrentWeek!.AddPointsAndGrantRewards(5);
        Assert.Equal(gems + GemsOfSecondReward, User.Gem);
        Assert.Equal(PointsForLastReward, Manager.CurrentWeek.PointsForLastReward);

        Device.AdvanceVirtualTime(DaysUntilNextWeek * SecondsPerDay);
        Manager.UpdateFeature();
        Assert.Equal(PointsForNewLastReward, Manager.CurrentWeek!.PointsForLastReward);
    }

    /// <summary>
    /// Older versions did not save the rewards of a week. The rewards of the first config need up to 400 points, and the player's 395 points
    /// have reached four of them.
    /// </summary>
    [Fact]
    public void AWeekOfAnOlderVersionKeepsTheRewardsOfTheFirstConfigIfItsStepFitsThem()
    {
        RestartChallengeWithWeekOfOlderVersion(points: 395, step: 4 + 1);
        Assert.Equal(400, Manager.CurrentWeek!.PointsForLastReward);
    }

    [Fact]
    public void AWeekOfAnOlderVersionGetsTheRewardsOfTheCurrentConfigIfItsStepDoesNotFitTheFirstOne()
    {
        RestartChallengeWithWeekOfOlderVersion(points: 395, step: 4);
        Assert.Equal(PointsForLastReward, Manager.CurrentWeek!.PointsForLastReward);
    }

    /// <summary>Older versions of the game take the first entry of each kind as the current one.</summary>
    [Fact]
    public void TheCurrentDayAndWeekAreTheFirstInTheSave()
    {
        foreach (var days in new[] { 0, 7, -7 })
        {
            Device.AdvanceVirtualTime(days * SecondsPerDay);
            RestartChallenge();
            var save = DailyChallengeManager.ChallengeEntity;
            Assert.Equal(CurrentDay.Entity, save.DailyChallengeDayEntityList[0]);
            Assert.Equal(Manager.CurrentWeek!.Entity, save.DailyChallengeWeekEntityList[0]);
        }
    }

    [Fact]
    public void ItemsOfAChallengeReturnWhenTheClockIsSetBackToItsDay()
    {
        // One disco ball is a won item, one is on the board, and one is in the inventory.
        User.AddWonItem(DiscoBallSetId, 2, "");
        PutItem(3, DiscoBallSetId, 1);
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(DiscoBallSetId, 2), "extra"));
        Device.AdvanceVirtualTime(SecondsPerDay);
        RestartChallenge();
        Assert.Equal(0, CountWonDiscoBalls());
        Device.AdvanceVirtualTime(-SecondsPerDay);
        RestartChallenge();
        Assert.Equal(3, CountWonDiscoBalls());
        // Another restart does not return them again.
        RestartChallenge();
        Assert.Equal(3, CountWonDiscoBalls());

        int CountWonDiscoBalls() => User.ActiveRewards.Count(reward => reward.SetID == DiscoBallSetId);
    }

    [Fact]
    public void AHigherUnlockLevelAppliesFromTheNextDayOn()
    {
        SpendEnergy(EnergyForTask);
        _config.UnlockLevel = 99;
        RestartChallenge();
        Assert.NotNull(CurrentDay.ClaimTask(EnergyTaskId));

        Device.AdvanceVirtualTime(SecondsPerDay);
        Manager.UpdateFeature();
        Assert.Null(Manager.CurrentDay);
        // The level is the only reason why the next challenge does not run.
        Manager.Config.UnlockLevel = 1;
        Manager.UpdateFeature();
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentDay.ID);
    }

    [Fact]
    public void AGoldenTaskThatTheConfigMakesAnOrdinaryOneIsUnlocked()
    {
        SpendEnergy(EnergyForGoldenTask);
        var today = ConfigOfToday;
        today.TaskConfigList.Add(today.ExtraTaskConfigList[0]);
        today.ExtraTaskConfigList.RemoveAt(0);
        RestartChallenge();
        AssertTaskStates(merge: Default, energy: ReadyToClaim, goldenEnergy: ReadyToClaim, goldenMerge: Locked);
        // The popup shows no animation of its lock.
        Assert.Equal(DailyChallengeTaskState.ReadyToClaim, CurrentDay.Entity.FindTask(GoldenEnergyTaskId)!.LastTaskState);
    }

    /// <param name="days">The next day, or Monday.</param>
    [Theory]
    [InlineData(1, FeatureIDs.DailyChallengeWinter)]
    [InlineData(5, FeatureIDs.DailyChallengeDisco)]
    public void TheItemsOfAChallengeAreRemovedAtMidnight(int days, int expectedChallenge)
    {
        PutItem(3, DiscoBallSetId, 1);
        PutItem(4, MakeupSetId, 2);
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(DiscoBallSetId, 2), "extra"));
        User.AddWonItem(DiscoBallSetId, 1, "test");
        PassMidnights(days);
        Assert.Equal(expectedChallenge, CurrentDay.ID);
        Assert.Equal([Makeup2], Player.Positions.Where(position => position.Item != null).Select(position => $"{position.Item}"));
        Assert.Empty(Player.Inventory.InventoryItems);
        Assert.Empty(GetWonItemCodes());
        Assert.True(User.IsDailyChallengeItem(DiscoBallSetId));
    }

    [Fact]
    public void ThePointsOfTheWeekAreKeptOnTheNextDay()
    {
        Manager.CurrentWeek!.AddPointsAndGrantRewards(30);
        PassMidnights(1);
        Assert.Equal(30, Manager.CurrentWeek!.Entity.Progress);
        // The week ends on Sunday, and the next day is a Thursday.
        Assert.InRange(Manager.CurrentWeek.RemainingMs, 0, 4 * SecondsPerDay * 1000L);
    }

    [Fact]
    public void OnMondayAWeekWithoutPointsStarts()
    {
        const int DaysFromWednesdayToMonday = 5;
        Manager.CurrentWeek!.AddPointsAndGrantRewards(30);
        PassMidnights(DaysFromWednesdayToMonday);
        Assert.Equal(0, Manager.CurrentWeek!.Entity.Progress);
        Assert.InRange(Manager.CurrentWeek.RemainingMs, 0, 7 * SecondsPerDay * 1000L);
    }

    /// <summary>Checks that the challenge of today runs until shortly before midnight, which is in 14 hours.</summary>
    private static void PassMidnights(int count)
    {
        Device.AdvanceVirtualTime(13.9 * 3600);
        Manager.UpdateFeature();
        Assert.Equal(FeatureIDs.DailyChallengeDisco, CurrentDay.ID);
        Device.AdvanceVirtualTime((count - 1) * SecondsPerDay + 0.2 * 3600);
        Manager.UpdateFeature();
    }

    [Fact]
    public void ADayThatWasReachedByAWrongClockCanBePlayedLater()
    {
        const int Coins = 4;
        ShiftClock(days: 1);
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentDay.ID);
        Assert.True(CurrentDay.IsActive);
        CurrentDay.OnCoinsCollected(Coins);
        ShiftClock(days: -1);
        Assert.Equal(FeatureIDs.DailyChallengeDisco, CurrentDay.ID);

        ShiftClock(days: 1);
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentDay.ID);
        Assert.True(CurrentDay.IsActive);
        Assert.Equal(Coins, CurrentDay.Entity.FindTask(CoinTaskIdOfWinter)!.Progress);

        static void ShiftClock(int days)
        {
            Device.AdvanceVirtualTime(days * SecondsPerDay);
            Manager.UpdateFeature();
        }
    }

    [Fact]
    public void WithoutAnAlbumAChestReplacesTheCardPackOfTheMagicLamp()
    {
        var magicLamp = ItemKeyParser.ParseItemInfo(MagicLamp);
        var pack = new ChallengeItemReward
        {
            SetId = 1,
            Level = 1,
            QuantityWeightList = [new() { Amount = 1, Weight = 1 }],
        };
        var today = ConfigOfToday;
        (today.ConceptID, today.DailyChallengeType) = (FeatureIDs.DailyChallengeMagicLamp, DailyChallengeType.PickChest);
        today.BigReward!.RewardBoxItems =
        [
            new()
            {
                SetId = magicLamp.SetID,
                Level = magicLamp.Level,
                SpawnedItemList = [new() { Items = [pack] }],
            },
        ];
        ReplaceGreenPacksByChests();
        // Today's challenge has already started, and so the config applies a week later.
        Device.AdvanceVirtualTime(7 * SecondsPerDay);
        RestartChallenge();
        var lampData = GetItemData<BoardItemDailyChallengePickBox>(magicLamp.SetID, magicLamp.Level);
        var reward = Assert.Single(lampData.GetRewards()[0].GetValidEntries());
        Assert.Equal(GreenCoffer, $"{reward.Id}_{reward.Level}");
    }

    /// <summary>The album may end during a challenge that the config no longer has.</summary>
    [Fact]
    public void AStartedChallengeThatTheConfigNoLongerHasReplacesItsCardPacksToo()
    {
        ConfigOfToday.PerishableSpawnerList = [new() { SpawnedItems = [new() { SetIDLevel = GreenPack }] }];
        RestartChallenge();
        ReplaceTodaysChallengeInConfig();
        ReplaceGreenPacksByChests();
        RestartChallenge();
        Assert.Equal(GreenCoffer, CurrentDay.Config.PerishableSpawnerList[0].SpawnedItems[0].SetIDLevel);

        void ReplaceTodaysChallengeInConfig()
        {
            var days = _config.DayConfigDictionary[1]!;
            const int Tuesday = 1,
                Wednesday = 2;
            days[Wednesday] = days[Tuesday];
        }
    }

    [Fact]
    public void ATaskThatTheConfigRemovesCannotBeClaimed()
    {
        SpendEnergy(EnergyForTask);
        Assert.Equal(1, CurrentDay.ClaimableRewardCount);
        ConfigOfToday.TaskConfigList.RemoveAll(task => task.TaskID == EnergyTaskId);
        RestartChallenge();
        Assert.Equal(0, CurrentDay.ClaimableRewardCount);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ADayWithoutABigRewardIsCompletedWithItsTasks(bool hasEmptyReward)
    {
        ConfigOfToday.BigReward = hasEmptyReward ? new() : null;
        RestartChallenge();
        SpendEnergy(EnergyForTask);
        CurrentDay.ClaimTask(EnergyTaskId);
        for (var merge = 0; merge < MergesForTask; merge++)
            CurrentDay.OnItemMerged();
        Assert.False(CurrentDay.IsDayCompleted);
        CurrentDay.ClaimTask(MergeTaskId);
        Assert.True(CurrentDay.IsDayCompleted);
        Assert.False(CurrentDay.IsBigRewardClaimable);
    }

    /// <summary>In older versions, each challenge had its own tutorial.</summary>
    [Fact]
    public void ATutorialOfAnOlderVersionReplacesTheCurrentOne()
    {
        Player.ResetTutorialStep((int)TutorialStepId.DailyChallenge);
        Assert.False(CurrentDay.IsTutorialCompleted);
        Player.CompleteTutorialStep(TutorialStepId.SecondFormerDailyChallenge);
        Assert.True(CurrentDay.IsTutorialCompleted);
    }

    [Fact]
    public void ADayCanBePlayedInAWeekWithoutRewards()
    {
        _config.WeekConfigDictionary[1]!.RewardList.Clear();
        RestartChallenge();
        SpendEnergy(EnergyForTask);
        Assert.Single(CurrentDay.ClaimTask(EnergyTaskId)!.TaskRewards.Rewards);
    }

    private static DailyChallengeRewardData CreateReward(int id, int needed, int currency, int amount) =>
        new()
        {
            Id = id,
            NeededPoint = needed,
            Collectables = [new() { Id = currency, QuantityWeightList = [new() { Amount = amount, Weight = 1 }] }],
        };

    private static DailyChallengeTaskConfig CreateTask(int id, DailyChallengeTaskType type, int needed) =>
        new()
        {
            TaskID = id,
            WeeklyPoint = 1,
            DailyChallengeTaskType = type,
            RewardData = CreateReward(id, needed, EnergyCurrencyId, EnergyPerTask),
        };

    [Theory]
    [InlineData(UnknownChallengeId, 1)]
    [InlineData(FeatureIDs.DailyChallengeDisco, UnknownChallengeType)]
    public void AnUnknownChallengeIsSkippedAndTheOneOfTheNextDayRuns(int id, int type)
    {
        // All days of the disco challenge share one config.
        var config = _config.DayConfigDictionary[1]![0]!;
        (config.ConceptID, config.DailyChallengeType) = (id, (DailyChallengeType)type);
        // Today's challenge has already started, and so the config applies a week later.
        Device.AdvanceVirtualTime(7 * SecondsPerDay);
        RestartChallenge();
        Assert.Null(Manager.CurrentDay);
        Assert.NotNull(Manager.CurrentWeek);
        Engine.ShiftClock(SecondsPerDay);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentDay.ID);
    }

    private void RestartChallenge()
    {
        CloseGame();
        FeatureHandlers.StartHandler(new DailyChallengeManager(SaveSnapshot.Create(_config)));
    }

    private void RestartChallengeWithWeekOfOlderVersion(int points, int step)
    {
        var week = Manager.CurrentWeek!.Entity;
        (week.Rewards, week.Progress, week.Step) = (null, points, step);
        RestartChallenge();
    }

    private void RestartChallengeWithSaveOfDayThatStartedBeforeToday(int hours)
    {
        CurrentDay.Entity.StartUnix = CurrentDay.StartTimeMs - hours * 3_600_000L;
        CurrentDay.Entity.IsFinishedCompletely = true;
        RestartChallenge();
    }
}
