using Tests.ModelTests;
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
                    CreateReward(1, 10, GemCurrencyId, 1),
                    CreateReward(2, 25, GemCurrencyId, 10),
                    CreateReward(3, 50, GemCurrencyId, 100),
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
                CreateTask(MergeTaskId, DailyChallengeTaskType.DezovItem, 10),
                CreateTask(EnergyTaskId, DailyChallengeTaskType.SpendEnergy, 20),
            ],
            ExtraTaskConfigList =
            [
                CreateTask(GoldenEnergyTaskId, DailyChallengeTaskType.SpendEnergy, 50),
                CreateTask(GoldenMergeTaskId, DailyChallengeTaskType.DezovItem, 90),
            ],
        };
        var snow = new DailyChallengeDayConfig
        {
            ConceptID = FeatureIDs.DailyChallengeWinter,
            DailyChallengeType = DailyChallengeType.NonProgressive,
            TaskConfigList = [CreateTask(1, DailyChallengeTaskType.CollectCoin, 10)],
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

    /// <summary>The states of the four tasks, in their order.</summary>
    private string TaskStates => string.Join(' ', CurrentDay.Entity.TaskEntityList.Select(task => task.TaskState));

    [Fact]
    public void ActionsBeforeTheTutorialAlsoCount()
    {
        Player.ResetTutorialStep((int)TutorialStepId.DailyChallenge);
        CurrentDay.OnEnergySpent(-500);
        Assert.Equal("Default ReadyToClaim Locked Locked", TaskStates);
    }

    [Fact]
    public void OnlyACompletedTaskCanBeClaimedAndOnlyOnce()
    {
        const int UnknownTask = 77;
        CurrentDay.OnEnergySpent(-60);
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
        // The 60 energy were also enough for the golden task, although it was locked.
        Assert.Equal("Claimed Claimed ReadyToClaim Default", TaskStates);
        Assert.Equal(2, readyTasks.Count);
        RestartChallenge();
        Assert.Equal("Claimed Claimed ReadyToClaim Default", TaskStates);
        Assert.Equal(12, CurrentDay.Entity.FindTask(GoldenMergeTaskId)!.Progress);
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
        Assert.Equal(["default", "default", "day", "golden"], reports.Select(report => report.Reason.Split("__")[1]));
    }

    private static void CompleteAndClaimOrdinaryTasks()
    {
        CurrentDay.OnEnergySpent(-60);
        CurrentDay.ClaimTask(EnergyTaskId);
        for (int i = 0; i < 12; i++)
            CurrentDay.OnItemMerged();
        CurrentDay.ClaimTask(MergeTaskId);
    }

    [Fact]
    public void EachActionCountsForTheTaskOfItsType()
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
        Assert.Equal([2, 3, 4, 1, 5, 1, 1, 6], types.Select(type => CurrentDay.Entity.FindTask((int)type)!.Progress));
    }

    [Fact]
    public void ALockedGoldenTaskCountsAndShowsItsProgressWhenItOpens()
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
    public void PointsThatReachTwoRewardsOfTheWeekGiveBothAndStopAtTheLast()
    {
        // The rewards of the week are 1 gem at 10 points, 10 gems at 25 points and 100 gems at 50 points.
        var (week, progressReports) = (Manager.CurrentWeek!, new RecordedEvents<DailyChallengeTaskProgress>());
        int gems = User.Gem;
        Assert.Equal([1, 2], week.AddPointsAndGrantRewards(30).Select(reward => reward.Step));
        Assert.Equal((gems + 1 + 10, 3), (User.Gem, week.Entity.Step));
        Assert.Equal(11, progressReports.Count);

        Assert.Equal([3], week.AddPointsAndGrantRewards(30).Select(reward => reward.Step));
        Assert.Equal((gems + 1 + 10 + 100, 50), (User.Gem, week.Entity.Progress));
        Assert.True(week.AreAllRewardsClaimed);
        Assert.Empty(week.AddPointsAndGrantRewards(30));
    }

    [Fact]
    public void AChangedConfigUpdatesOpenTasksButNotClaimedOnes()
    {
        CurrentDay.OnEnergySpent(-20);
        CurrentDay.ClaimTask(EnergyTaskId);
        CurrentDay.OnItemMerged();
        var tasks = ConfigOfToday.TaskConfigList;
        tasks.ForEach(task => task.DailyChallengeTaskType = DailyChallengeTaskType.CollectCoin);
        tasks.Add(CreateTask(5, DailyChallengeTaskType.CompleteTask, 1));
        RestartChallenge();
        Assert.Equal("Default Claimed Locked Locked Default", TaskStates);
        var changedTask = CurrentDay.Entity.FindTask(MergeTaskId)!;
        Assert.Equal((DailyChallengeTaskType.CollectCoin, 0), (changedTask.TaskType, changedTask.Progress));
        Assert.Equal(DailyChallengeTaskType.SpendEnergy, CurrentDay.Entity.FindTask(EnergyTaskId)!.TaskType);
    }

    /// <summary>
    /// Developers can correct a task that nobody can complete on the same day. A task that is ready stays ready if it needs more.
    /// </summary>
    [Fact]
    public void ATaskIsReadyIfAChangedConfigNeedsNoMoreThanThePlayerHasDone()
    {
        CurrentDay.OnEnergySpent(-5);
        foreach (var (needed, states) in new[] { (6, "Default Default"), (5, "Default ReadyToClaim"), (99, "Default ReadyToClaim") })
        {
            foreach (var task in ConfigOfToday.GetAllTasks())
                task.RewardData.NeededPoint = needed;
            RestartChallenge();
            Assert.Equal($"{states} Locked Locked", TaskStates);
        }
        Assert.NotNull(CurrentDay.ClaimTask(EnergyTaskId));
    }

    [Theory]
    // A change of the hour at which days start moves the start by some hours.
    [InlineData(5 * 3600_000, true)]
    [InlineData(-5 * 3600_000, true)]
    [InlineData(SecondsPerDay * 1000L, false)]
    [InlineData(-14 * SecondsPerDay * 1000L, false)]
    public void OnlyProgressOfTheSameDayIsKept(long msBeforeStartOfToday, bool isKept)
    {
        CurrentDay.OnEnergySpent(-5);
        (CurrentDay.Entity.StartUnix, CurrentDay.Entity.IsFinishedCompletely) = (CurrentDay.StartTimeMs - msBeforeStartOfToday, true);
        RestartChallenge();
        Assert.Equal(isKept ? 5 : 0, CurrentDay.Entity.FindTask(EnergyTaskId)!.Progress);
        Assert.True(CurrentDay.IsActive);
    }

    [Theory]
    [InlineData(-3)]
    [InlineData(-7)]
    [InlineData(7)]
    public void AWrongClockCostsNoPointsAndNoClaimedTasks(int days)
    {
        int gems = User.Gem;
        CurrentDay.OnEnergySpent(-20);
        CurrentDay.ClaimTask(EnergyTaskId);
        // With the point of the task, these are 30 points, which reach the first two rewards.
        Manager.CurrentWeek!.AddPointsAndGrantRewards(29);
        foreach (var isRestarted in new[] { false, true })
        {
            Device.AdvanceVirtualTime(days * SecondsPerDay);
            UpdateChallenge(isRestarted);
            Device.AdvanceVirtualTime(-days * SecondsPerDay);
            UpdateChallenge(isRestarted);
            Assert.Equal((30, 3), (Manager.CurrentWeek!.Entity.Progress, Manager.CurrentWeek.Entity.Step));
            Assert.Equal(gems + 1 + 10, User.Gem);
            Assert.Equal("Default Claimed Locked Locked", TaskStates);
        }

        void UpdateChallenge(bool isRestarted)
        {
            if (isRestarted)
                RestartChallenge();
            else
                Manager.UpdateFeature();
        }
    }

    [Fact]
    public void AWeekKeepsItsRewardsWhenTheConfigChangesAndTheNextGetsTheNewOnes()
    {
        Manager.CurrentWeek!.AddPointsAndGrantRewards(20);
        _config.WeekConfigDictionary[1]!.RewardList = [CreateReward(1, 30, GemCurrencyId, 2), CreateReward(2, 90, GemCurrencyId, 20)];
        RestartChallenge();
        int gems = User.Gem;
        // These are 25 points in all, which give the 10 gems of the old config.
        Manager.CurrentWeek!.AddPointsAndGrantRewards(5);
        Assert.Equal((gems + 10, 50), (User.Gem, Manager.CurrentWeek.PointsForLastReward));
        Device.AdvanceVirtualTime(5 * SecondsPerDay);
        Manager.UpdateFeature();
        Assert.Equal(90, Manager.CurrentWeek!.PointsForLastReward);
    }

    /// <summary>
    /// Older versions did not save the rewards of a week. If the points and the step do not fit the current config, they come from the
    /// first config, whose last reward needed 400 points.
    /// </summary>
    [Theory]
    [InlineData(395, 5, 400)]
    [InlineData(395, 4, 50)]
    public void AWeekOfAnOlderVersionKeepsTheRewardsThatFitItsPoints(int points, int step, int expectedGoal)
    {
        var week = Manager.CurrentWeek!.Entity;
        (week.Rewards, week.Progress, week.Step) = (null, points, step);
        RestartChallenge();
        Assert.Equal(expectedGoal, Manager.CurrentWeek!.PointsForLastReward);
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
        RestartChallenge();
        Assert.Equal(3, CountWonDiscoBalls());

        int CountWonDiscoBalls() => User.ActiveRewards.Count(reward => reward.SetID == DiscoBallSetId);
    }

    [Fact]
    public void AHigherUnlockLevelAppliesFromTheNextDayOn()
    {
        CurrentDay.OnEnergySpent(-20);
        _config.UnlockLevel = 99;
        RestartChallenge();
        Assert.NotNull(CurrentDay.ClaimTask(EnergyTaskId));
        Device.AdvanceVirtualTime(SecondsPerDay);
        Manager.UpdateFeature();
        Assert.Null(Manager.CurrentDay);
        Manager.Config.UnlockLevel = 1;
        Manager.UpdateFeature();
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentDay.ID);
    }

    [Fact]
    public void AGoldenTaskThatTheConfigMakesAnOrdinaryOneIsUnlocked()
    {
        CurrentDay.OnEnergySpent(-50);
        var today = ConfigOfToday;
        today.TaskConfigList.Add(today.ExtraTaskConfigList[0]);
        today.ExtraTaskConfigList.RemoveAt(0);
        RestartChallenge();
        Assert.Equal("Default ReadyToClaim ReadyToClaim Locked", TaskStates);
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
        Device.AdvanceVirtualTime(SecondsPerDay);
        Manager.UpdateFeature();
        Assert.Equal((FeatureIDs.DailyChallengeWinter, true), (CurrentDay.ID, CurrentDay.IsActive));
        CurrentDay.OnCoinsCollected(4);
        Device.AdvanceVirtualTime(-SecondsPerDay);
        Manager.UpdateFeature();
        Assert.Equal(FeatureIDs.DailyChallengeDisco, CurrentDay.ID);

        Device.AdvanceVirtualTime(SecondsPerDay);
        Manager.UpdateFeature();
        Assert.Equal((FeatureIDs.DailyChallengeWinter, true), (CurrentDay.ID, CurrentDay.IsActive));
        Assert.Equal(4, CurrentDay.Entity.FindTask(MergeTaskId)!.Progress);
    }

    [Fact]
    public void WithoutAnAlbumAChestReplacesTheCardPackOfTheMagicLamp()
    {
        var today = ConfigOfToday;
        (today.ConceptID, today.DailyChallengeType) = (FeatureIDs.DailyChallengeMagicLamp, DailyChallengeType.PickChest);
        var pack = new ChallengeItemReward
        {
            SetId = 1,
            Level = 1,
            QuantityWeightList = [new() { Amount = 1, Weight = 1 }],
        };
        today.BigReward!.RewardBoxItems =
        [
            new()
            {
                SetId = 3032,
                Level = 1,
                SpawnedItemList = [new() { Items = [pack] }],
            },
        ];
        FeatureItemReplacer.Initialize();
        FeatureItemReplacer.AddPlaceholdersOfFeature(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = GreenPack, GameItemSetIDLevel = GreenCoffer }]
        );
        Device.AdvanceVirtualTime(7 * SecondsPerDay);
        RestartChallenge();
        var reward = Assert.Single(GetItemData<BoardItemDailyChallengePickBox>(3032, 1).GetRewards()[0].GetValidEntries());
        Assert.Equal(GreenCoffer, $"{reward.Id}_{reward.Level}");
    }

    /// <summary>The album may end during a challenge that the config no longer has.</summary>
    [Fact]
    public void AStartedChallengeReplacesItsCardPacksToo()
    {
        ConfigOfToday.PerishableSpawnerList = [new() { SpawnedItems = [new() { SetIDLevel = GreenPack }] }];
        RestartChallenge();
        _config.DayConfigDictionary[1]![2] = _config.DayConfigDictionary[1]![1];
        FeatureItemReplacer.Initialize();
        FeatureItemReplacer.AddPlaceholdersOfFeature(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = GreenPack, GameItemSetIDLevel = GreenCoffer }]
        );
        RestartChallenge();
        Assert.Equal(GreenCoffer, CurrentDay.Config.PerishableSpawnerList[0].SpawnedItems[0].SetIDLevel);
    }

    [Fact]
    public void ATaskThatTheConfigRemovesCannotBeClaimed()
    {
        CurrentDay.OnEnergySpent(-20);
        Assert.Equal(1, CurrentDay.ClaimableRewardCount);
        ConfigOfToday.TaskConfigList.RemoveAll(task => task.TaskID == EnergyTaskId);
        RestartChallenge();
        Assert.Equal(0, CurrentDay.ClaimableRewardCount);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ADayWithoutABigRewardIsCompletedWithItsTasks(bool isEmpty)
    {
        ConfigOfToday.BigReward = isEmpty ? new() : null;
        RestartChallenge();
        CurrentDay.OnEnergySpent(-20);
        CurrentDay.ClaimTask(EnergyTaskId);
        for (var merge = 0; merge < 10; merge++)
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
        CurrentDay.OnEnergySpent(-20);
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
        Device.AdvanceVirtualTime(7 * SecondsPerDay);
        RestartChallenge();
        Assert.Null(Manager.CurrentDay);
        Assert.NotNull(Manager.CurrentWeek);
        Engine.ShiftClock(24 * 3600);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentDay.ID);
    }

    private void RestartChallenge()
    {
        CloseGame();
        FeatureHandlers.StartHandler(new DailyChallengeManager(SaveSnapshot.Create(_config)));
    }
}
