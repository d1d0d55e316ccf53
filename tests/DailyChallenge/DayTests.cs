using Tests.ModelTests;
using static RibbonRoom.ReportEvent;
using State = RibbonRoom.DailyChallengeTaskState;

namespace Tests.DailyChallengeTests;

/// <summary>The rules of a day and its week, on a small party of two tasks and a golden one.</summary>
public sealed class DayTests : ModelBench
{
    private const int DiscoBall = 3010,
        Energy = (int)CollectableType.Energy,
        Gem = (int)CollectableType.Gem;

    private readonly DailyChallengeConfig _config = new()
    {
        BoardItemSetIDList = [DiscoBall],
        WeekConfigDictionary =
        {
            [1] = new()
            {
                WeekID = FeatureIDs.DailyChallengeSimpleWeek,
                DailyChallengeWeekType = DailyChallengeWeekType.SimpleWeek,
                RewardList = [Reward(1, 10, Gem, 1), Reward(2, 25, Gem, 10), Reward(3, 50, Gem, 100)],
            },
        },
    };

    public DayTests()
    {
        var disco = new DailyChallengeDayConfig
        {
            ConceptID = FeatureIDs.DailyChallengeDisco,
            DailyChallengeType = DailyChallengeType.NonProgressive,
            BigReward = Reward(100, 0, Energy, 1000),
            TaskConfigList = [Task(1, FeatureTaskType.DezovItem, 10), Task(2, FeatureTaskType.SpendEnergy, 20)],
            ExtraTaskConfigList = [Task(3, FeatureTaskType.SpendEnergy, 50), Task(4, FeatureTaskType.DezovItem, 90)],
        };
        var snow = new DailyChallengeDayConfig
        {
            ConceptID = FeatureIDs.DailyChallengeWinter,
            DailyChallengeType = DailyChallengeType.NonProgressive,
            TaskConfigList = [Task(1, FeatureTaskType.CollectCoin, 10)],
        };
        _config.DayConfigDictionary[1] = [disco, snow, disco, snow, disco, snow, disco];
        // A Wednesday.
        Device.VirtualClock = new DateTime(2026, 3, 4, 10, 0, 0, DateTimeKind.Utc);
        Player.AddToCompletedTutorials(138);
        Restart();
    }

    private static DailyChallengeHandlerManager Challenge => FeatureHandlers.GetHandler<DailyChallengeHandlerManager>()!;

    private static DailyChallengeDayHandler Day => Challenge.Day!;

    private string States => string.Join(' ', Day.Entity.TaskEntityList.Select(task => task.TaskState));

    [Fact]
    public void EachClaimPaysOnceAndTheLastOrdinaryOneOpensTheGoldenTasks()
    {
        var ready = new Heard<DailyChallengeTaskReady>();
        Player.RemoveFromCompletedTutorials(138);
        Day.SpendEnergy(-500);
        Player.AddToCompletedTutorials(138);
        Day.SpendEnergy(-60);
        Assert.Equal("Default ReadyToClaim Locked Locked", States);
        Assert.Null(Day.TaskClaim(1));
        Assert.Null(Day.TaskClaim(77));
        Assert.Null(Day.BigRewardClaim());

        var gains = new Heard<EnergyGet>();
        int energy = User.Energy;
        Assert.Single(Day.TaskClaim(2)!.Payment.Prizes);
        Assert.Null(Day.TaskClaim(2));
        for (int i = 0; i < 12; i++)
            Day.MergeItem();
        Assert.Equal("ReadyToClaim Claimed Locked Locked", States);
        Day.TaskClaim(1);
        // The first golden one was finished under its lock.
        Assert.Equal("Claimed Claimed ReadyToClaim Default", States);
        Assert.Equal((energy + 10, 2), (User.Energy, ready.Count));

        Assert.NotNull(Day.BigRewardClaim());
        Assert.Null(Day.BigRewardClaim());
        Assert.Equal(energy + 1010, User.Energy);
        Restart();
        Assert.Equal("Claimed Claimed ReadyToClaim Default", States);
        Assert.Null(Day.BigRewardClaim());
        Assert.Equal(12, Day.Entity.GetTaskByID(4)!.Progress);
        Day.TaskClaim(3);
        Assert.Equal(["default", "default", "day", "golden"], gains.Select(gain => gain.Trigger.Split("__")[1]));
    }

    [Fact]
    public void EachDeedCountsForItsOwnTask()
    {
        var deeds = Enum.GetValues<FeatureTaskType>().Where(deed => deed != FeatureTaskType.None);
        var today = _config.DayConfigDictionary[1]![2]!;
        (today.TaskConfigList, today.ExtraTaskConfigList) = ([.. deeds.Select(deed => Task((int)deed, deed, 99))], []);
        Restart();
        Day.CollectCoin(2);
        Day.SpendEnergy(-3);
        Day.SpendGem(-4);
        Day.MergeItem();
        Day.CompleteTask(new(5));
        Day.SpinJackpot();
        Day.BuyBubble();
        Day.UseBooster(6);
        Assert.Equal([2, 3, 4, 1, 5, 1, 1, 6], deeds.Select(deed => Day.Entity.GetTaskByID((int)deed)!.Progress));
    }

    [Fact]
    public void WhatAGoldenTaskHasCountedUnderItsLockStandsOnItsBarAtOnce()
    {
        for (int i = 0; i < 5; i++)
            Day.MergeItem();
        Assert.Equal("Locked", $"{Day.Entity.GetTaskByID(4)!.LastTaskState}");
        var row = Views.Create<DailyChallengeTaskItem>(nameof(DailyChallengeTaskItem), RewardLayer.Area!);
        row.Initialize(Day, Day.Config.GetAllTasks().First(task => task.TaskID == 4));
        Assert.StartsWith("5/", row.TaskProgressBar.ProgressTextRatio!.Text);
    }

    [Fact]
    public void AClaimThatCrossesTwoPrizesPaysBothAndTheTrackEndsWithTheLast()
    {
        var (week, progress) = (Challenge.Week!, new Heard<DailyChallengeTaskProgress>());
        int gems = User.Gem;
        Assert.Equal([1, 2], week.OnTaskDoneClicked(30).Select(prize => prize.Step));
        Assert.Equal((gems + 11, 3), (User.Gem, week.Entity.Step));
        Assert.Equal(11, progress.Count);
        Assert.Equal([3], week.OnTaskDoneClicked(30).Select(prize => prize.Step));
        Assert.Equal((gems + 111, 50, true), (User.Gem, week.Entity.Progress, week.IsAllRewardsClaimed));
        Assert.Empty(week.OnTaskDoneClicked(30));
    }

    [Fact]
    public void TheRecordFollowsTheConfigurationButWhatIsClaimedStays()
    {
        Day.SpendEnergy(-20);
        Day.TaskClaim(2);
        Day.MergeItem();
        var tasks = _config.DayConfigDictionary[1]![2]!.TaskConfigList;
        tasks.ForEach(task => task.DailyChallengeTaskType = FeatureTaskType.CollectCoin);
        tasks.Add(Task(5, FeatureTaskType.CompleteTask, 1));
        Restart();
        Assert.Equal("Default Claimed Locked Locked Default", States);
        Assert.Equal((FeatureTaskType.CollectCoin, 0), (Day.Entity.GetTaskByID(1)!.TaskType, Day.Entity.GetTaskByID(1)!.Progress));
        Assert.Equal(FeatureTaskType.SpendEnergy, Day.Entity.GetTaskByID(2)!.TaskType);
    }

    /// <summary>An owner mends the same day what nobody can do. What is ready stays so, also where she asks for more.</summary>
    [Fact]
    public void AJobThatNowAsksForNoMoreThanSheHasDoneIsReady()
    {
        Day.SpendEnergy(-5);
        foreach (var (needed, states) in new[] { (6, "Default Default"), (5, "Default ReadyToClaim"), (99, "Default ReadyToClaim") })
        {
            foreach (var task in _config.DayConfigDictionary[1]![2]!.GetAllTasks())
                task.RewardData.NeededPoint = needed;
            Restart();
            Assert.Equal($"{states} Locked Locked", States);
        }
        Assert.NotNull(Day.TaskClaim(2));
    }

    [Theory]
    // The hour at which days begin may be moved.
    [InlineData(5 * 3600_000, true)]
    [InlineData(-5 * 3600_000, true)]
    [InlineData(86400_000, false)]
    [InlineData(-14 * 86400_000L, false)]
    public void OnlyARecordOfThisVeryDayCounts(long earlierMs, bool isKept)
    {
        Day.SpendEnergy(-5);
        (Day.Entity.StartUnix, Day.Entity.IsFinishedCompletely) = (Day.StartTime - earlierMs, true);
        Restart();
        Assert.Equal((isKept ? 5 : 0, true), (Day.Entity.GetTaskByID(2)!.Progress, Day.IsActive));
    }

    [Theory]
    [InlineData(-3)]
    [InlineData(-7)]
    [InlineData(7)]
    public void AWrongClockCostsNoPointsOfTheWeek(int days)
    {
        int gems = User.Gem;
        Day.SpendEnergy(-20);
        Day.TaskClaim(2);
        Challenge.Week!.OnTaskDoneClicked(29);
        foreach (var isRestarted in new[] { false, true })
        {
            Device.Advance(days * 86400);
            Again(isRestarted);
            Device.Advance(-days * 86400);
            Again(isRestarted);
            Assert.Equal((30, 3, gems + 11), (Challenge.Week!.Entity.Progress, Challenge.Week.Entity.Step, User.Gem));
            Assert.Equal("Default Claimed Locked Locked", States);
        }

        void Again(bool isRestarted)
        {
            if (isRestarted)
                Restart();
            else
                Challenge.Process();
        }
    }

    [Fact]
    public void TheTrackOfAWeekStaysAsItBeganAndTheNextIsTheNewOne()
    {
        Challenge.Week!.OnTaskDoneClicked(20);
        _config.WeekConfigDictionary[1]!.RewardList = [Reward(1, 30, Gem, 2), Reward(2, 90, Gem, 20)];
        Restart();
        int gems = User.Gem;
        Challenge.Week!.OnTaskDoneClicked(5);
        Assert.Equal((gems + 10, 50), (User.Gem, Challenge.Week.Goal));
        Device.Advance(5 * 86400);
        Challenge.Process();
        Assert.Equal(90, Challenge.Week!.Goal);
    }

    /// <summary>Earlier versions did not keep the track. What has paid the player's steps tells whether it was the first one.</summary>
    [Theory]
    [InlineData(395, 5, 400)]
    [InlineData(395, 4, 50)]
    public void AnEarlierVersionsWeekGoesOnToItsOwnEnd(int points, int step, int goal)
    {
        var record = Challenge.Week!.Entity;
        (record.Rewards, record.Progress, record.Step) = (null, points, step);
        Restart();
        Assert.Equal(goal, Challenge.Week!.Goal);
    }

    /// <summary>Earlier versions take the first record of a party or track for today's.</summary>
    [Fact]
    public void WhatRunsStandsFirstInTheRecord()
    {
        foreach (var days in new[] { 0, 7, -7 })
        {
            Device.Advance(days * 86400);
            Restart();
            var record = DailyChallengeHandlerManager.Record;
            Assert.Equal(
                (Day.Entity, Challenge.Week!.Entity),
                (record.DailyChallengeDayEntityList[0], record.DailyChallengeWeekEntityList[0])
            );
        }
    }

    [Fact]
    public void ThePartysThingsComeBackWithItsDayAlsoInAnotherRun()
    {
        int Things() => User.ActiveRewards.Count(reward => reward.SetID == DiscoBall);
        User.Win(DiscoBall, 2, "");
        Place(3, DiscoBall, 1);
        Player.Inventory.AddToInventory(ItemEntityFactory.Make(new(DiscoBall, 2), "extra"));
        Device.Advance(86400);
        Restart();
        Assert.Equal(0, Things());
        Device.Advance(-86400);
        Restart();
        Assert.Equal(3, Things());
        Restart();
        Assert.Equal(3, Things());
    }

    [Fact]
    public void ARaisedLevelWaitsForTheEndOfTheDayThatSheIsIn()
    {
        Day.SpendEnergy(-20);
        _config.UnlockLevel = 99;
        Restart();
        Assert.NotNull(Day.TaskClaim(2));
        Device.Advance(86400);
        Challenge.Process();
        Assert.Null(Challenge.Day);
        Challenge.Config.UnlockLevel = 1;
        Challenge.Process();
        Assert.Equal(FeatureIDs.DailyChallengeWinter, Day.ID);
    }

    [Fact]
    public void AGoldenTaskThatBecomesAnOrdinaryOneOpens()
    {
        Day.SpendEnergy(-50);
        var today = _config.DayConfigDictionary[1]![2]!;
        today.TaskConfigList.Add(today.ExtraTaskConfigList[0]);
        today.ExtraTaskConfigList.RemoveAt(0);
        Restart();
        Assert.Equal("Default ReadyToClaim ReadyToClaim Locked", States);
        // Nor does it lie under the lock when the popup is opened.
        Assert.Equal(DailyChallengeTaskState.ReadyToClaim, Day.Entity.GetTaskByID(3)!.LastTaskState);
    }

    [Theory]
    [InlineData(1, FeatureIDs.DailyChallengeWinter, false)]
    [InlineData(5, FeatureIDs.DailyChallengeDisco, true)]
    public void APartyTakesItsThingsAlongAndMondayEmptiesTheTrack(int days, int next, bool isNewWeek)
    {
        Place(3, DiscoBall, 1);
        Place(4, 11, 2);
        Player.Inventory.AddToInventory(ItemEntityFactory.Make(new(DiscoBall, 2), "extra"));
        User.Win(DiscoBall, 1, "test");
        Challenge.Week!.OnTaskDoneClicked(30);
        Device.Advance(13.9 * 3600);
        Challenge.Process();
        Assert.Equal(FeatureIDs.DailyChallengeDisco, Day.ID);

        Device.Advance((days - 1) * 86400 + 0.2 * 3600);
        Challenge.Process();
        Assert.Equal(next, Day.ID);
        Assert.Equal(["11_2"], Player.Positions.Where(place => place.Item != null).Select(place => $"{place.Item}"));
        Assert.Equal((0, 0), (Player.Inventory.InventoryItems.Count, WonItems().Length));
        Assert.Equal(isNewWeek ? 0 : 30, Challenge.Week!.Entity.Progress);
        Assert.InRange(Challenge.Week.RemainingTimeToEnd, 0, isNewWeek ? 7 * 86400_000L : 4 * 86400_000L);
        Assert.True(User.CheckDailyChallengeItem(DiscoBall));
    }

    [Fact]
    public void AClockPutRightDoesNotUseUpTheDayToCome()
    {
        Device.Advance(86400);
        Challenge.Process();
        Assert.Equal((FeatureIDs.DailyChallengeWinter, true), (Day.ID, Day.IsActive));
        Day.CollectCoin(4);
        Device.Advance(-86400);
        Challenge.Process();
        Assert.Equal(FeatureIDs.DailyChallengeDisco, Day.ID);

        Device.Advance(86400);
        Challenge.Process();
        Assert.Equal((FeatureIDs.DailyChallengeWinter, true), (Day.ID, Day.IsActive));
        Assert.Equal(4, Day.Entity.GetTaskByID(1)!.Progress);
    }

    [Fact]
    public void ALampsWishHasAStandInWhileNoAlbumRuns()
    {
        var today = _config.DayConfigDictionary[1]![2]!;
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
        ItemRewardConvertHandler.Initialize();
        ItemRewardConvertHandler.AddItemRewardConvertLogic(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = "1_1", GameItemSetIDLevel = "601_1" }]
        );
        Device.Advance(7 * 86400);
        Restart();
        var wish = Assert.Single(Item<BoardItemDailyChallengePickBox>(3032, 1).GetRewards()[0].Read());
        Assert.Equal((601, 1), (wish.Id, wish.Level));
    }

    /// <summary>The album may end while the party goes on, though the plans have another one by now.</summary>
    [Fact]
    public void APartyThatHasBegunLaysTheStandInsToo()
    {
        _config.DayConfigDictionary[1]![2]!.PerishableSpawnerList = [new() { SpawnedItems = [new() { SetIDLevel = "1_1" }] }];
        Restart();
        _config.DayConfigDictionary[1]![2] = _config.DayConfigDictionary[1]![1];
        ItemRewardConvertHandler.Initialize();
        ItemRewardConvertHandler.AddItemRewardConvertLogic(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = "1_1", GameItemSetIDLevel = "601_1" }]
        );
        Restart();
        Assert.Equal("601_1", Day.Config.PerishableSpawnerList[0].SpawnedItems[0].SetIDLevel);
    }

    [Fact]
    public void ATaskThatIsNoLongerOfferedIsNotAnnounced()
    {
        Day.SpendEnergy(-20);
        Assert.Equal(1, Day.ClaimableCount);
        _config.DayConfigDictionary[1]![2]!.TaskConfigList.RemoveAll(task => task.TaskID == 2);
        Restart();
        Assert.Equal(0, Day.ClaimableCount);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ADayWithoutABigRewardIsWonWithItsTasks(bool isEmpty)
    {
        _config.DayConfigDictionary[1]![2]!.BigReward = isEmpty ? new() : null;
        Restart();
        Day.SpendEnergy(-20);
        Day.TaskClaim(2);
        for (var merge = 0; merge < 10; merge++)
            Day.MergeItem();
        Assert.False(Day.IsDayWon);
        Day.TaskClaim(1);
        Assert.Equal((true, false), (Day.IsDayWon, Day.IsBigRewardClaimable));
    }

    /// <summary>Every party once had a lesson of its own.</summary>
    [Fact]
    public void WhoeverKnowsAFormerLessonKnowsThisOne()
    {
        Player.RemoveFromCompletedTutorials(138);
        Assert.False(Day.IsTutorialCompleted);
        Player.AddToCompletedTutorials(TutorialIndex.SecondFormerDailyChallenge);
        Assert.True(Day.IsTutorialCompleted);
    }

    [Fact]
    public void AWeekWithoutPrizesDoesNotSpoilTheDay()
    {
        _config.WeekConfigDictionary[1]!.RewardList.Clear();
        Restart();
        Day.SpendEnergy(-20);
        Assert.Single(Day.TaskClaim(2)!.Payment.Prizes);
    }

    private static DailyChallengeRewardData Reward(int id, int needed, int currency, int amount) =>
        new()
        {
            Id = id,
            NeededPoint = needed,
            Collectables = [new() { Id = currency, QuantityWeightList = [new() { Amount = amount, Weight = 1 }] }],
        };

    private static DailyChallengeTaskConfig Task(int id, FeatureTaskType type, int needed) =>
        new()
        {
            TaskID = id,
            WeeklyPoint = 1,
            DailyChallengeTaskType = type,
            RewardData = Reward(id, needed, Energy, 5),
        };

    [Theory]
    [InlineData(199, 1)]
    [InlineData(FeatureIDs.DailyChallengeDisco, 5)]
    public void APartyOfALaterVersionOnlyCostsItsOwnDay(int party, int kind)
    {
        var today = _config.DayConfigDictionary[1]![0]!;
        (today.ConceptID, today.DailyChallengeType) = (party, (DailyChallengeType)kind);
        Device.Advance(7 * 86400);
        Restart();
        Assert.Null(Challenge.Day);
        Assert.NotNull(Challenge.Week);
        Bench.MoveClock(24 * 3600);
        FeatureHandlers.Update();
        Assert.Equal(FeatureIDs.DailyChallengeWinter, Day.ID);
    }

    private void Restart()
    {
        Close();
        FeatureHandlers.StartHandler(new DailyChallengeHandlerManager(SaveSnapshot.Of(_config)));
    }
}
