/*
 * Checks how a day's tasks, its big reward and the week's prize track count, pay and survive
 * restarts, clock jumps and changed plans. The constructor builds a small configuration, sets the
 * clock to a Wednesday and starts a DailyChallengeManager. Tests then report deeds to Day, claim
 * rewards and compare states, progress and currencies. A change to _config is followed by Restart,
 * which closes the running game and starts a new manager with it, so what is still there
 * afterwards comes from the saved record. Moving the device clock takes effect at the next
 * UpdateFeature or Restart.
 */
using Tests.ModelTests;
using static RibbonRoom.ReportEvents;
using State = RibbonRoom.DailyChallengeTaskState;

namespace Tests.DailyChallengeTests;

/// <summary>The rules of a day and its week, on a small party of two tasks and a golden one.</summary>
public sealed class DayTests : ModelBench
{
    private const int DiscoBall = 3010,
        Energy = (int)CollectableType.Energy,
        Gem = (int)CollectableType.Gem;

    /// <summary>
    /// The prizes lie at 10, 25 and 50 points and pay 1, 10 and 100 gems. Each amount has other
    /// digits, so a sum such as 11 tells which prizes were paid.
    /// </summary>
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

    /// <summary>
    /// Tasks 1 and 2 are the ordinary ones, 3 and 4 the golden ones. Each golden task counts the
    /// same deed as an ordinary one but needs more, so one deed moves both.
    /// </summary>
    public DayTests()
    {
        var disco = new DailyChallengeDayConfig
        {
            ConceptID = FeatureIDs.DailyChallengeDisco,
            DailyChallengeType = DailyChallengeType.NonProgressive,
            BigReward = Reward(100, 0, Energy, 1000),
            TaskConfigList = [Task(1, DailyChallengeTaskType.DezovItem, 10), Task(2, DailyChallengeTaskType.SpendEnergy, 20)],
            ExtraTaskConfigList = [Task(3, DailyChallengeTaskType.SpendEnergy, 50), Task(4, DailyChallengeTaskType.DezovItem, 90)],
        };
        var snow = new DailyChallengeDayConfig
        {
            ConceptID = FeatureIDs.DailyChallengeWinter,
            DailyChallengeType = DailyChallengeType.NonProgressive,
            TaskConfigList = [Task(1, DailyChallengeTaskType.CollectCoin, 10)],
        };
        // The list runs from Monday to Sunday, so index 2 is today's Wednesday. The same disco
        // object stands at 0, 2, 4 and 6: a change made through one index shows in all four.
        _config.DayConfigDictionary[1] = [disco, snow, disco, snow, disco, snow, disco];
        // A Wednesday.
        Device.VirtualUtcNow = new DateTime(2026, 3, 4, 10, 0, 0, DateTimeKind.Utc);
        // Deeds do not count until the tutorial is known, so without this step the tests would see
        // no progress.
        Player.CompleteTutorialStep(138);
        Restart();
    }

    /// <summary>
    /// Looked up anew at each use, because Restart puts another manager in place and a kept
    /// reference would point to the old one.
    /// </summary>
    private static DailyChallengeManager Challenge => FeatureHandlers.GetHandler<DailyChallengeManager>()!;

    /// <summary>
    /// Only for tests in which a day must be running. Where none is expected, they read
    /// Challenge.CurrentDay, which may be null.
    /// </summary>
    private static DailyChallengeDayHandler Day => Challenge.CurrentDay!;

    /// <summary>
    /// Follows the order of the record, not of the configuration: a task added later comes last,
    /// even after the golden ones.
    /// </summary>
    private string States => string.Join(' ', Day.Entity.TaskEntityList.Select(task => task.TaskState));

    [Fact]
    public void EachClaimPaysOnceAndTheLastOrdinaryOneOpensTheGoldenTasks()
    {
        var ready = new Heard<DailyChallengeTaskReady>();
        Player.ResetTutorialStep(138);
        // Spent while the tutorial is unknown, these 500 must not count; otherwise the unfinished
        // lesson would already fill the energy tasks.
        Day.OnEnergySpent(-500);
        Player.CompleteTutorialStep(138);
        // 60 is enough for task 2 (20) and for task 3 (50), but task 3 stays Locked until both
        // ordinary tasks are claimed.
        Day.OnEnergySpent(-60);
        Assert.Equal("Default ReadyToClaim Locked Locked", States);
        // Three refusals that return null and pay nothing: a task not yet finished, an unknown
        // number, and the big reward before the ordinary tasks are claimed.
        Assert.Null(Day.ClaimTask(1));
        Assert.Null(Day.ClaimTask(77));
        Assert.Null(Day.ClaimBigReward());

        var gains = new Heard<EnergyReceived>();
        int energy = User.Energy;
        // Only the task's own energy is paid. The claim also brings one weekly point, still short
        // of the first prize at 10.
        Assert.Single(Day.ClaimTask(2)!.TaskRewards.Rewards);
        Assert.Null(Day.ClaimTask(2));
        for (int i = 0; i < 12; i++)
            Day.OnItemMerged();
        Assert.Equal("ReadyToClaim Claimed Locked Locked", States);
        Day.ClaimTask(1);
        // The first golden one was finished under its lock.
        Assert.Equal("Claimed Claimed ReadyToClaim Default", States);
        // Two claims of 5 energy make 10. Three tasks have become ready by now, but only two ready
        // events were heard.
        Assert.Equal((energy + 10, 2), (User.Energy, ready.Count));

        Assert.NotNull(Day.ClaimBigReward());
        Assert.Null(Day.ClaimBigReward());
        Assert.Equal(energy + 1010, User.Energy);
        // The restart shows that the claims, the big reward and the 12 merges counted under task
        // 4's lock are all in the saved record.
        Restart();
        Assert.Equal("Claimed Claimed ReadyToClaim Default", States);
        Assert.Null(Day.ClaimBigReward());
        Assert.Equal(12, Day.Entity.FindTask(4)!.Progress);
        Day.ClaimTask(3);
        // The second part of each reason, split at the double underscore, tells the source apart:
        // ordinary task, big reward or golden task.
        Assert.Equal(["default", "default", "day", "golden"], gains.Select(gain => gain.Reason.Split("__")[1]));
    }

    [Fact]
    public void EachDeedCountsForItsOwnTask()
    {
        var deeds = Enum.GetValues<DailyChallengeTaskType>().Where(deed => deed != DailyChallengeTaskType.None);
        // One task for each deed, numbered by its enum value. A need of 99 keeps them all
        // unfinished, so the exact counts can be compared.
        var today = _config.DayConfigDictionary[1]![2]!;
        (today.TaskConfigList, today.ExtraTaskConfigList) = ([.. deeds.Select(deed => Task((int)deed, deed, 99))], []);
        Restart();
        Day.OnCoinsCollected(2);
        Day.OnEnergySpent(-3);
        Day.OnGemsSpent(-4);
        Day.OnItemMerged();
        Day.OnTaskCompleted(new(5));
        Day.OnJackpotSpun();
        Day.OnBubbleBought();
        Day.OnBoosterUsed(6);
        // The amounts stand in enum order. Spending arrives as a negative number and is counted as
        // a positive one; a merge, a spin and a bubble count 1 each.
        Assert.Equal([2, 3, 4, 1, 5, 1, 1, 6], deeds.Select(deed => Day.Entity.FindTask((int)deed)!.Progress));
    }

    [Fact]
    public void WhatAGoldenTaskHasCountedUnderItsLockStandsOnItsBarAtOnce()
    {
        for (int i = 0; i < 5; i++)
            Day.OnItemMerged();
        Assert.Equal("Locked", $"{Day.Entity.FindTask(4)!.LastTaskState}");
        // The row is built while the task's last shown state is still Locked, and its bar must
        // already start at 5 instead of 0.
        var row = Views.Create<DailyChallengeTaskRow>(nameof(DailyChallengeTaskRow), RewardLayer.LayerNode!);
        row.Initialize(Day, Day.Config.GetAllTasks().First(task => task.TaskID == 4));
        Assert.StartsWith("5/", row.TaskProgressBar.ProgressTextRatio!.Text);
    }

    [Fact]
    public void AClaimThatCrossesTwoPrizesPaysBothAndTheTrackEndsWithTheLast()
    {
        var (week, progress) = (Challenge.CurrentWeek!, new Heard<DailyChallengeTaskProgress>());
        int gems = User.Gem;
        // 30 points pass the prizes at 10 and 25, which pay 1 + 10 gems, and Step moves on to 3,
        // the next one to reach.
        Assert.Equal([1, 2], week.AddPointsAndGrantRewards(30).Select(prize => prize.Step));
        Assert.Equal((gems + 11, 3), (User.Gem, week.Entity.Step));
        Assert.Equal(11, progress.Count);
        Assert.Equal([3], week.AddPointsAndGrantRewards(30).Select(prize => prize.Step));
        // 30 + 30 would be 60, but progress stops at the goal of 50. The last prize adds 100 gems,
        // and points after that pay nothing.
        Assert.Equal((gems + 111, 50, true), (User.Gem, week.Entity.Progress, week.AreAllRewardsClaimed));
        Assert.Empty(week.AddPointsAndGrantRewards(30));
    }

    [Fact]
    public void TheRecordFollowsTheConfigurationButWhatIsClaimedStays()
    {
        Day.OnEnergySpent(-20);
        Day.ClaimTask(2);
        Day.OnItemMerged();
        var tasks = _config.DayConfigDictionary[1]![2]!.TaskConfigList;
        // Both ordinary tasks change their deed. Unclaimed task 1 takes the new type and loses its
        // one merge; claimed task 2 keeps the type it was claimed with.
        tasks.ForEach(task => task.DailyChallengeTaskType = DailyChallengeTaskType.CollectCoin);
        tasks.Add(Task(5, DailyChallengeTaskType.CompleteTask, 1));
        Restart();
        // The added task 5 comes after the locked golden ones because it is appended to the
        // existing record.
        Assert.Equal("Default Claimed Locked Locked Default", States);
        Assert.Equal((DailyChallengeTaskType.CollectCoin, 0), (Day.Entity.FindTask(1)!.TaskType, Day.Entity.FindTask(1)!.Progress));
        Assert.Equal(DailyChallengeTaskType.SpendEnergy, Day.Entity.FindTask(2)!.TaskType);
    }

    /// <summary>An owner mends the same day what nobody can do. What is ready stays so, also where she asks for more.</summary>
    [Fact]
    public void AJobThatNowAsksForNoMoreThanSheHasDoneIsReady()
    {
        Day.OnEnergySpent(-5);
        // With 5 energy spent, a need of 6 leaves task 2 open and a need of 5 makes it ready.
        // Raising the need to 99 does not take that back, so the order of the three rounds
        // matters.
        foreach (var (needed, states) in new[] { (6, "Default Default"), (5, "Default ReadyToClaim"), (99, "Default ReadyToClaim") })
        {
            foreach (var task in _config.DayConfigDictionary[1]![2]!.GetAllTasks())
                task.RewardData.NeededPoint = needed;
            Restart();
            Assert.Equal($"{states} Locked Locked", States);
        }
        Assert.NotNull(Day.ClaimTask(2));
    }

    /// <summary>
    /// The record's start is moved against that of the day. Five hours either way still belong to
    /// the same day and keep the 5 energy; a full day or two weeks away gives a fresh record with
    /// 0.
    /// </summary>
    [Theory]
    // The hour at which days begin may be moved.
    [InlineData(5 * 3600_000, true)]
    [InlineData(-5 * 3600_000, true)]
    [InlineData(86400_000, false)]
    [InlineData(-14 * 86400_000L, false)]
    public void OnlyARecordOfThisVeryDayCounts(long earlierMs, bool isKept)
    {
        Day.OnEnergySpent(-5);
        (Day.Entity.StartUnix, Day.Entity.IsFinishedCompletely) = (Day.StartTime - earlierMs, true);
        Restart();
        Assert.Equal((isKept ? 5 : 0, true), (Day.Entity.FindTask(2)!.Progress, Day.IsActive));
    }

    /// <summary>
    /// From Wednesday, -3 lands on the Sunday of the week before, and 7 either way on the same
    /// weekday of another week. Both kinds leave the current week.
    /// </summary>
    [Theory]
    [InlineData(-3)]
    [InlineData(-7)]
    [InlineData(7)]
    public void AWrongClockCostsNoPointsOfTheWeek(int days)
    {
        int gems = User.Gem;
        Day.OnEnergySpent(-20);
        Day.ClaimTask(2);
        // The claim gave 1 point, so 29 more make 30: the first two prizes are paid, 11 gems in
        // all. After each trip of the clock nothing may be lost or paid again.
        Challenge.CurrentWeek!.AddPointsAndGrantRewards(29);
        // The trip is made once with the manager running on and once with a restart at each end,
        // as both paths have to find the old records again.
        foreach (var isRestarted in new[] { false, true })
        {
            Device.AdvanceVirtualTime(days * 86400);
            Again(isRestarted);
            Device.AdvanceVirtualTime(-days * 86400);
            Again(isRestarted);
            Assert.Equal((30, 3, gems + 11), (Challenge.CurrentWeek!.Entity.Progress, Challenge.CurrentWeek.Entity.Step, User.Gem));
            Assert.Equal("Default Claimed Locked Locked", States);
        }

        void Again(bool isRestarted)
        {
            if (isRestarted)
                Restart();
            else
                Challenge.UpdateFeature();
        }
    }

    [Fact]
    public void TheTrackOfAWeekStaysAsItBeganAndTheNextIsTheNewOne()
    {
        Challenge.CurrentWeek!.AddPointsAndGrantRewards(20);
        // 20 points are already on the old track. The 5 that follow reach its prize at 25 and pay
        // 10 gems, whereas the new track would pay nothing before 30.
        _config.WeekConfigDictionary[1]!.RewardList = [Reward(1, 30, Gem, 2), Reward(2, 90, Gem, 20)];
        Restart();
        int gems = User.Gem;
        Challenge.CurrentWeek!.AddPointsAndGrantRewards(5);
        Assert.Equal((gems + 10, 50), (User.Gem, Challenge.CurrentWeek.GoalPoints));
        // Five days after Wednesday is Monday, when a new week begins and takes the configured
        // track with its goal of 90.
        Device.AdvanceVirtualTime(5 * 86400);
        Challenge.UpdateFeature();
        Assert.Equal(90, Challenge.CurrentWeek!.GoalPoints);
    }

    /// <summary>Earlier versions did not keep the track. What has paid the player's steps tells whether it was the first one.</summary>
    [Theory]
    [InlineData(395, 5, 400)]
    [InlineData(395, 4, 50)]
    public void AnEarlierVersionsWeekGoesOnToItsOwnEnd(int points, int step, int goal)
    {
        // Rewards set to null makes this a record without a track. The points are the same in both
        // cases, so Step decides: 5 leads to a goal of 400, 4 to the configured 50.
        var record = Challenge.CurrentWeek!.Entity;
        (record.Rewards, record.Progress, record.Step) = (null, points, step);
        Restart();
        Assert.Equal(goal, Challenge.CurrentWeek!.GoalPoints);
    }

    /// <summary>Earlier versions take the first record of a party or track for today's.</summary>
    [Fact]
    public void WhatRunsStandsFirstInTheRecord()
    {
        // The jumps add up: this week, the next, then back to this one. On the way back the older
        // records must move to the front again.
        foreach (var days in new[] { 0, 7, -7 })
        {
            Device.AdvanceVirtualTime(days * 86400);
            Restart();
            var record = DailyChallengeManager.ChallengeEntity;
            Assert.Equal(
                (Day.Entity, Challenge.CurrentWeek!.Entity),
                (record.DailyChallengeDayEntityList[0], record.DailyChallengeWeekEntityList[0])
            );
        }
    }

    [Fact]
    public void ThePartysThingsComeBackWithItsDayAlsoInAnotherRun()
    {
        int Things() => User.ActiveRewards.Count(reward => reward.SetID == DiscoBall);
        // One thing is put in each of three places: the won items, the board and the inventory.
        // All three come back as active rewards, hence 3.
        User.AddWonItem(DiscoBall, 2, "");
        Place(3, DiscoBall, 1);
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(DiscoBall, 2), "extra"));
        Device.AdvanceVirtualTime(86400);
        Restart();
        Assert.Equal(0, Things());
        Device.AdvanceVirtualTime(-86400);
        Restart();
        Assert.Equal(3, Things());
        // Another restart on the same day must not hand the things out a second time.
        Restart();
        Assert.Equal(3, Things());
    }

    [Fact]
    public void ARaisedLevelWaitsForTheEndOfTheDayThatSheIsIn()
    {
        Day.OnEnergySpent(-20);
        // Level 99 shuts out new days, but the one already begun can still be claimed. Only the
        // change of day leaves CurrentDay null.
        _config.UnlockLevel = 99;
        Restart();
        Assert.NotNull(Day.ClaimTask(2));
        Device.AdvanceVirtualTime(86400);
        Challenge.UpdateFeature();
        Assert.Null(Challenge.CurrentDay);
        // Set on the manager's own configuration, as no Restart follows that would pass _config
        // in.
        Challenge.Config.UnlockLevel = 1;
        Challenge.UpdateFeature();
        Assert.Equal(FeatureIDs.DailyChallengeWinter, Day.ID);
    }

    [Fact]
    public void AGoldenTaskThatBecomesAnOrdinaryOneOpens()
    {
        // 50 energy finishes golden task 3 under its lock. Once it is listed among the ordinary
        // tasks it must be ready at once, while task 4 stays locked.
        Day.OnEnergySpent(-50);
        var today = _config.DayConfigDictionary[1]![2]!;
        today.TaskConfigList.Add(today.ExtraTaskConfigList[0]);
        today.ExtraTaskConfigList.RemoveAt(0);
        Restart();
        Assert.Equal("Default ReadyToClaim ReadyToClaim Locked", States);
        // Nor does it lie under the lock when the popup is opened.
        Assert.Equal(DailyChallengeTaskState.ReadyToClaim, Day.Entity.FindTask(3)!.LastTaskState);
    }

    /// <summary>
    /// One day later is Thursday of the same week; five days later is Monday, where the week's
    /// track starts again at 0.
    /// </summary>
    [Theory]
    [InlineData(1, FeatureIDs.DailyChallengeWinter, false)]
    [InlineData(5, FeatureIDs.DailyChallengeDisco, true)]
    public void APartyTakesItsThingsAlongAndMondayEmptiesTheTrack(int days, int next, bool isNewWeek)
    {
        Place(3, DiscoBall, 1);
        Place(4, 11, 2);
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(DiscoBall, 2), "extra"));
        User.AddWonItem(DiscoBall, 1, "test");
        Challenge.CurrentWeek!.AddPointsAndGrantRewards(30);
        // From 10:00 this leads to 23:54, still the same day. The next step adds 12 minutes and
        // lands at 00:06, just past midnight.
        Device.AdvanceVirtualTime(13.9 * 3600);
        Challenge.UpdateFeature();
        Assert.Equal(FeatureIDs.DailyChallengeDisco, Day.ID);

        Device.AdvanceVirtualTime((days - 1) * 86400 + 0.2 * 3600);
        Challenge.UpdateFeature();
        Assert.Equal(next, Day.ID);
        // Only the ordinary item 11_2 is left. The party's things are gone from board, inventory
        // and won items, even when the next day is a disco again.
        Assert.Equal(["11_2"], Player.Positions.Where(place => place.Item != null).Select(place => $"{place.Item}"));
        Assert.Equal((0, 0), (Player.Inventory.InventoryItems.Count, WonItems().Length));
        Assert.Equal(isNewWeek ? 0 : 30, Challenge.CurrentWeek!.Entity.Progress);
        // Early on Thursday less than four days are left until Monday; early on Monday less than
        // seven.
        Assert.InRange(Challenge.CurrentWeek.RemainingMs, 0, isNewWeek ? 7 * 86400_000L : 4 * 86400_000L);
        Assert.True(User.IsDailyChallengeItem(DiscoBall));
    }

    [Fact]
    public void AClockPutRightDoesNotUseUpTheDayToCome()
    {
        Device.AdvanceVirtualTime(86400);
        Challenge.UpdateFeature();
        Assert.Equal((FeatureIDs.DailyChallengeWinter, true), (Day.ID, Day.IsActive));
        // Coins collected on the day ahead must still be there when that day really comes, and the
        // day must still be playable.
        Day.OnCoinsCollected(4);
        Device.AdvanceVirtualTime(-86400);
        Challenge.UpdateFeature();
        Assert.Equal(FeatureIDs.DailyChallengeDisco, Day.ID);

        Device.AdvanceVirtualTime(86400);
        Challenge.UpdateFeature();
        Assert.Equal((FeatureIDs.DailyChallengeWinter, true), (Day.ID, Day.IsActive));
        Assert.Equal(4, Day.Entity.FindTask(1)!.Progress);
    }

    [Fact]
    public void ALampsWishHasAStandInWhileNoAlbumRuns()
    {
        var today = _config.DayConfigDictionary[1]![2]!;
        (today.ConceptID, today.DailyChallengeType) = (FeatureIDs.DailyChallengeMagicLamp, DailyChallengeType.PickChest);
        // Set 1 at level 1 is the key 1_1, which the placeholder below maps to 601_1. With a
        // single amount and weight, the draw has one outcome.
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
            [new() { FeatureItemSetIDLevel = "1_1", GameItemSetIDLevel = "601_1" }]
        );
        // A week ahead is again a Wednesday but a day not yet begun, so it takes the changed
        // party; today's has already started with the old one.
        Device.AdvanceVirtualTime(7 * 86400);
        Restart();
        var wish = Assert.Single(Item<BoardItemDailyChallengePickBox>(3032, 1).GetRewards()[0].GetValidEntries());
        Assert.Equal((601, 1), (wish.Id, wish.Level));
    }

    /// <summary>The album may end while the party goes on, though the plans have another one by now.</summary>
    [Fact]
    public void APartyThatHasBegunLaysTheStandInsToo()
    {
        _config.DayConfigDictionary[1]![2]!.PerishableSpawnerList = [new() { SpawnedItems = [new() { SetIDLevel = "1_1" }] }];
        // This restart brings the spawner into the running party. Only then is the plan for today
        // replaced by the snow day, which has no spawner, so the item checked below comes from the
        // party already begun.
        Restart();
        _config.DayConfigDictionary[1]![2] = _config.DayConfigDictionary[1]![1];
        FeatureItemReplacer.Initialize();
        FeatureItemReplacer.AddPlaceholdersOfFeature(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = "1_1", GameItemSetIDLevel = "601_1" }]
        );
        Restart();
        Assert.Equal("601_1", Day.Config.PerishableSpawnerList[0].SpawnedItems[0].SetIDLevel);
    }

    [Fact]
    public void ATaskThatIsNoLongerOfferedIsNotAnnounced()
    {
        Day.OnEnergySpent(-20);
        Assert.Equal(1, Day.ClaimableRewardCount);
        // The finished task leaves the plan unclaimed, and the count of claimable rewards must
        // drop with it from 1 to 0.
        _config.DayConfigDictionary[1]![2]!.TaskConfigList.RemoveAll(task => task.TaskID == 2);
        Restart();
        Assert.Equal(0, Day.ClaimableRewardCount);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ADayWithoutABigRewardIsWonWithItsTasks(bool isEmpty)
    {
        // A missing big reward and one without content are treated alike: neither may keep the day
        // open or be offered for claiming.
        _config.DayConfigDictionary[1]![2]!.BigReward = isEmpty ? new() : null;
        Restart();
        Day.OnEnergySpent(-20);
        Day.ClaimTask(2);
        for (var merge = 0; merge < 10; merge++)
            Day.OnItemMerged();
        // Both tasks are finished here, but task 1 is unclaimed; the day is won by the last claim,
        // not by the last deed.
        Assert.False(Day.IsDayCompleted);
        Day.ClaimTask(1);
        Assert.Equal((true, false), (Day.IsDayCompleted, Day.IsBigRewardClaimable));
    }

    /// <summary>Every party once had a lesson of its own.</summary>
    [Fact]
    public void WhoeverKnowsAFormerLessonKnowsThisOne()
    {
        // The current lesson is taken away first, so that only the former one can make
        // IsTutorialCompleted true.
        Player.ResetTutorialStep(138);
        Assert.False(Day.IsTutorialCompleted);
        Player.CompleteTutorialStep(TutorialStepId.SecondFormerDailyChallenge);
        Assert.True(Day.IsTutorialCompleted);
    }

    [Fact]
    public void AWeekWithoutPrizesDoesNotSpoilTheDay()
    {
        _config.WeekConfigDictionary[1]!.RewardList.Clear();
        Restart();
        // The claim adds a weekly point to an empty track, and the task must still pay its own
        // single reward.
        Day.OnEnergySpent(-20);
        Assert.Single(Day.ClaimTask(2)!.TaskRewards.Rewards);
    }

    /// <summary>
    /// One amount with weight 1 leaves nothing to chance. NeededPoint is the target of a task or,
    /// on the week's track, the points at which the prize is paid.
    /// </summary>
    private static DailyChallengeRewardData Reward(int id, int needed, int currency, int amount) =>
        new()
        {
            Id = id,
            NeededPoint = needed,
            Collectables = [new() { Id = currency, QuantityWeightList = [new() { Amount = amount, Weight = 1 }] }],
        };

    /// <summary>
    /// Each task pays 5 energy and brings 1 weekly point, so week tests add larger sums directly
    /// with AddPointsAndGrantRewards.
    /// </summary>
    private static DailyChallengeTaskConfig Task(int id, DailyChallengeTaskType type, int needed) =>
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
        // Entry 0 is the same object as Wednesday's entry, so a week ahead the changed party is
        // due. One case changes its ID, the other its type.
        var today = _config.DayConfigDictionary[1]![0]!;
        (today.ConceptID, today.DailyChallengeType) = (party, (DailyChallengeType)kind);
        Device.AdvanceVirtualTime(7 * 86400);
        Restart();
        // Only the day is missing; the week goes on, and a day later the snow party starts as
        // planned.
        Assert.Null(Challenge.CurrentDay);
        Assert.NotNull(Challenge.CurrentWeek);
        Bench.ShiftClock(24 * 3600);
        FeatureHandlers.UpdateFeatures();
        Assert.Equal(FeatureIDs.DailyChallengeWinter, Day.ID);
    }

    private void Restart()
    {
        // The running game is closed before a new manager starts, so each restart goes through the
        // saved record.
        Close();
        FeatureHandlers.StartHandler(new DailyChallengeManager(SaveSnapshot.Create(_config)));
    }
}
