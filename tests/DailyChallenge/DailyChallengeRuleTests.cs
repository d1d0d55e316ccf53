/*
 * Checks the rules of the daily challenge: progress and claims of tasks, golden tasks, points of
 * the week, changed configs and clocks that jump. The constructor builds the config, sets the
 * virtual clock and starts a DailyChallengeManager. Tests then report actions to CurrentChallenge
 * or add points to the week's handler. Edits of _config take effect through
 * ReloadChallengeFromSave, which starts a new manager on the same save; a moved clock is noticed
 * by UpdateFeature or by such a reload. Handlers can be replaced by either, so tests read them
 * again afterwards.
 */
using RibbonRoom.AnalyticsEvents;
using Tests.ModelTests;
using static RibbonRoom.DailyChallengeTaskState;
using static Tests.ItemCodes;

namespace Tests.DailyChallengeTests;

/// <summary>
/// The config has a disco challenge today, on a Wednesday, and a winter challenge tomorrow. The disco challenge has two ordinary tasks, and
/// two golden ones that are locked until the ordinary ones are claimed.
/// </summary>
public sealed class DailyChallengeRuleTests : GameModelTestBase
{
    /// <summary>
    /// Five days after Wednesday is the Monday of the next week, which has the disco challenge
    /// again; one day after it is the winter challenge.
    /// </summary>
    private const int SecondsPerDay = 86_400,
        DaysFromWednesdayToThursday = 1,
        DaysFromWednesdayToMonday = 5,
        EnergyRewardPerTask = 5,
        EnergyInBigReward = 1000;

    private const int MergeTaskId = 1,
        TaskIdForSpendingEnergy = 2,
        GoldenTaskIdForSpendingEnergy = 3,
        GoldenMergeTaskId = 4;

    /// <summary>
    /// Each golden goal is higher than the ordinary goal of the same type. Spending 50 energy
    /// therefore completes both energy tasks, while 12 merges complete only the ordinary merge
    /// task.
    /// </summary>
    private const int MergesNeededForTask = 10,
        EnergyNeededForTask = 20,
        EnergyNeededForGoldenTask = 50,
        MergesNeededForGoldenTask = 90;

    /// <summary>
    /// The points are totals of the week and not steps between rewards: 30 points reach the first
    /// two rewards and lack 20 for the last.
    /// </summary>
    private const int LastRewardNumberOfWeek = 3,
        PointsForFirstReward = 10,
        PointsForSecondReward = 25,
        PointsForLastReward = 50,
        GemsInFirstReward = 1,
        GemsInSecondReward = 10,
        GemsInLastReward = 100;

    private const int WinterChallengeCoinTaskId = 1;

    // Ids from a later version of the game:
    private const int UnknownChallengeId = 199,
        UnknownChallengeType = 5;

    /// <summary>
    /// CreateReward stores a currency as a plain number, hence the casts from the enum.
    /// </summary>
    private const int DiscoBallSetId = 3010,
        EnergyCurrencyId = (int)CollectableType.Energy,
        GemCurrencyId = (int)CollectableType.Gem;

    /// <summary>
    /// Tests edit this object in place and then reload. xUnit creates a new instance of the class
    /// for each test, so the edits do not reach other tests.
    /// </summary>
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
                    CreateReward(1, PointsForFirstReward, GemCurrencyId, GemsInFirstReward),
                    CreateReward(2, PointsForSecondReward, GemCurrencyId, GemsInSecondReward),
                    CreateReward(3, PointsForLastReward, GemCurrencyId, GemsInLastReward),
                ],
            },
        },
    };

    /// <summary>
    /// The clock and the tutorial are set before the first load, because the manager picks the
    /// challenge by the current day.
    /// </summary>
    public DailyChallengeRuleTests()
    {
        var disco = new DailyChallengeDayConfig
        {
            ConceptID = FeatureIDs.DailyChallengeDisco,
            DailyChallengeType = DailyChallengeType.NonProgressive,
            BigReward = CreateReward(100, 0, EnergyCurrencyId, EnergyInBigReward),
            TaskConfigList =
            [
                CreateTask(MergeTaskId, DailyChallengeTaskType.DezovItem, MergesNeededForTask),
                CreateTask(TaskIdForSpendingEnergy, DailyChallengeTaskType.SpendEnergy, EnergyNeededForTask),
            ],
            ExtraTaskConfigList =
            [
                CreateTask(GoldenTaskIdForSpendingEnergy, DailyChallengeTaskType.SpendEnergy, EnergyNeededForGoldenTask),
                CreateTask(GoldenMergeTaskId, DailyChallengeTaskType.DezovItem, MergesNeededForGoldenTask),
            ],
        };
        // Has neither golden tasks nor a big reward. Its only task counts coins, so progress on it
        // cannot be confused with that of the disco challenge.
        var snow = new DailyChallengeDayConfig
        {
            ConceptID = FeatureIDs.DailyChallengeWinter,
            DailyChallengeType = DailyChallengeType.NonProgressive,
            TaskConfigList = [CreateTask(WinterChallengeCoinTaskId, DailyChallengeTaskType.CollectCoin, 10)],
        };
        // The list starts with Monday, so index 2 is Wednesday. The same two objects fill all
        // seven places: an edit of today's config also changes Monday, Friday and Sunday.
        _config.DayConfigDictionary[1] = [disco, snow, disco, snow, disco, snow, disco];
        const int Wednesday = 4;
        // Ten o'clock leaves 14 hours until midnight, on which AdvanceClockPastMidnights relies.
        Device.VirtualUtcNow = new DateTime(2026, 3, Wednesday, 10, 0, 0, DateTimeKind.Utc);
        Player.CompleteTutorialStep((int)TutorialStepId.DailyChallenge);
        ReloadChallengeFromSave();
    }

    private static DailyChallengeManager ChallengeManager => FeatureManager.GetHandler<DailyChallengeManager>()!;

    /// <summary>
    /// For tests in which a challenge runs. Where none is expected, they read the manager's
    /// CurrentDayHandler, which is null then.
    /// </summary>
    private static DailyChallengeDayHandler CurrentChallenge => ChallengeManager.CurrentDayHandler!;

    /// <summary>The first unclaimed reward of the week, counted from 1.</summary>
    private static int NextRewardNumberOfWeek => ChallengeManager.CurrentWeekHandler!.SavedWeek.Step;

    /// <summary>
    /// Stays Wednesday's entry of the config when the clock moves, and is not the config that a
    /// started challenge has kept.
    /// </summary>
    private DailyChallengeDayConfig TodaysConfig => _config.DayConfigDictionary[1]![2]!;

    /// <summary>Neither locked nor completed.</summary>
    private const DailyChallengeTaskState StateOfOpenTask = Default;

    /// <summary>
    /// Compares the whole list in its saved order, so a missing, additional or moved task fails as
    /// well. Tasks added by a test are expected at the end.
    /// </summary>
    private static void AssertTaskStates(
        DailyChallengeTaskState merge,
        DailyChallengeTaskState energy,
        DailyChallengeTaskState goldenEnergy,
        DailyChallengeTaskState goldenMerge,
        params DailyChallengeTaskState[] addedTasks
    ) =>
        Assert.Equal(
            [merge, energy, goldenEnergy, goldenMerge, .. addedTasks],
            CurrentChallenge.SavedDay.TaskEntityList.Select(task => task.TaskState)
        );

    /// <summary>
    /// One call counts for the ordinary and the golden energy task alike, even while the golden one
    /// is locked.
    /// </summary>
    private static void SpendEnergy(int amount) => CurrentChallenge.OnEnergySpent(amount);

    /// <summary>
    /// Registers the pair only. Tests reload afterwards, so that the challenge's config is read
    /// with the replacement in place.
    /// </summary>
    private static void ReplaceCardPacksWithCoffers()
    {
        InactiveFeatureItemReplacer.AddFeatureItemAndPlaceholderPairs(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = GreenCardPack, GameItemSetIDLevel = GreenCoffer }]
        );
    }

    [Fact]
    public void ActionsCountEvenBeforeTheTutorialIsCompleted()
    {
        // Takes back what the constructor completed.
        Player.ResetTutorialStep((int)TutorialStepId.DailyChallenge);
        // The energy is enough for both tasks, but the golden one stays locked until all ordinary tasks are claimed.
        SpendEnergy(EnergyNeededForGoldenTask);
        AssertTaskStates(merge: StateOfOpenTask, energy: ReadyToClaim, goldenEnergy: Locked, goldenMerge: Locked);
    }

    [Fact]
    public void AnUncompletedTaskCannotBeClaimed()
    {
        const int UncompletedTaskId = MergeTaskId;
        // Completes the other ordinary task, so the refusal below concerns this task alone and not
        // a challenge without any progress.
        SpendEnergy(EnergyNeededForTask);
        Assert.Null(CurrentChallenge.ClaimTaskReward(UncompletedTaskId));
    }

    [Fact]
    public void AnUnknownTaskCannotBeClaimed()
    {
        const int UnknownTaskId = 77;
        // The ID is in neither list of tasks; the claim answers with null instead of throwing.
        Assert.Null(CurrentChallenge.ClaimTaskReward(UnknownTaskId));
    }

    [Fact]
    public void ACompletedTaskCanBeClaimedOnlyOnce()
    {
        SpendEnergy(EnergyNeededForTask);
        // Read after the spending, so that the difference is the reward alone: 5 for the first
        // claim and nothing for the second.
        int energy = User.Energy;
        Assert.Single(CurrentChallenge.ClaimTaskReward(TaskIdForSpendingEnergy)!.TaskRewards.Rewards);
        Assert.Null(CurrentChallenge.ClaimTaskReward(TaskIdForSpendingEnergy));
        Assert.Equal(energy + EnergyRewardPerTask, User.Energy);
    }

    [Fact]
    public void ClaimingTheLastOrdinaryTaskUnlocksTheGoldenTasksWithTheirProgress()
    {
        // Merges and energy beyond the goals of the ordinary tasks also count for the golden ones.
        const int Merges = MergesNeededForTask + 2;
        // The 50 energy also meet the golden goal of 50, so that task is claimable as soon as it
        // is unlocked. The 12 merges are short of 90, so the other one is merely open.
        CompleteAndClaimOrdinaryTasks(spentEnergy: EnergyNeededForGoldenTask, Merges);
        AssertTaskStates(merge: Claimed, energy: Claimed, goldenEnergy: ReadyToClaim, goldenMerge: StateOfOpenTask);
        // The same states after a reload show that unlocking and progress are saved.
        ReloadChallengeFromSave();
        AssertTaskStates(merge: Claimed, energy: Claimed, goldenEnergy: ReadyToClaim, goldenMerge: StateOfOpenTask);
        Assert.Equal(Merges, CurrentChallenge.SavedDay.FindTask(GoldenMergeTaskId)!.Progress);
    }

    [Fact]
    public void AGoldenTaskThatIsCompletedWhileItIsLockedIsNotReported()
    {
        const int OrdinaryTasks = 2;
        // Created before the actions, since it can record only what is sent afterwards.
        var reportsOfCompletedTasks = new RecordedBusEvents<DailyChallengeTaskCompleted>();
        // The energy also completes a locked golden task.
        CompleteAndClaimOrdinaryTasks(spentEnergy: EnergyNeededForGoldenTask);
        // Three goals are reached, those of 20 and 50 energy and of 10 merges, but only the two
        // ordinary tasks are reported.
        Assert.Equal(OrdinaryTasks, reportsOfCompletedTasks.Count);
    }

    [Fact]
    public void TheBigRewardCanBeClaimedOnceAfterAllOrdinaryTasks()
    {
        // No task is claimed yet, so the reward is refused.
        Assert.Null(CurrentChallenge.ClaimBigReward());
        CompleteAndClaimOrdinaryTasks();
        int energy = User.Energy;
        Assert.NotNull(CurrentChallenge.ClaimBigReward());
        Assert.Null(CurrentChallenge.ClaimBigReward());
        Assert.Equal(energy + EnergyInBigReward, User.Energy);
        // A reload must not make the reward claimable again, so the claim has to be part of the
        // save.
        ReloadChallengeFromSave();
        Assert.Null(CurrentChallenge.ClaimBigReward());
    }

    [Fact]
    public void TheReportOfAnEnergyRewardContainsTheSourceOfTheReward()
    {
        var reports = new RecordedBusEvents<EnergyReceived>();
        // Spends 50 energy, so that the golden energy task can be claimed as a fourth source after
        // the two ordinary tasks and the big reward.
        CompleteAndClaimOrdinaryTasks(spentEnergy: EnergyNeededForGoldenTask);
        CurrentChallenge.ClaimBigReward();
        CurrentChallenge.ClaimTaskReward(GoldenTaskIdForSpendingEnergy);
        const string OrdinaryTask = "default",
            BigReward = "day",
            GoldenTask = "golden";
        // The second part of the reason names the source of the reward.
        Assert.Equal([OrdinaryTask, OrdinaryTask, BigReward, GoldenTask], reports.Select(report => report.Reason.Split("__")[1]));
    }

    /// <summary>
    /// Claims the merge task last, and this claim unlocks the golden tasks. All merges are
    /// therefore counted while those are still locked. Amounts below the goals would leave a task
    /// unclaimed without an error here, because the results of the claims are ignored.
    /// </summary>
    private static void CompleteAndClaimOrdinaryTasks(int spentEnergy = EnergyNeededForTask, int merges = MergesNeededForTask)
    {
        SpendEnergy(spentEnergy);
        CurrentChallenge.ClaimTaskReward(TaskIdForSpendingEnergy);
        for (int i = 0; i < merges; i++)
            CurrentChallenge.OnItemMerged();
        CurrentChallenge.ClaimTaskReward(MergeTaskId);
    }

    [Fact]
    public void EachActionCountsOnlyForTheTaskOfItsType()
    {
        // The expected list below must follow the order of the enum's values. A new type fails
        // this test until it has an action and an entry here.
        var types = Enum.GetValues<DailyChallengeTaskType>().Where(type => type != DailyChallengeTaskType.None);
        ReplaceTodaysTasksByOneOfEachType();
        // Amounts and repetitions differ from 2 to 6 where possible, so that an action counted for
        // a wrong task shows up as a wrong number.
        CurrentChallenge.OnCoinsCollected(2, "task");
        CurrentChallenge.OnEnergySpent(3);
        CurrentChallenge.OnGemsSpent(4);
        CurrentChallenge.OnItemMerged();
        for (int i = 0; i < 5; i++)
            CurrentChallenge.OnTaskCompleted(new(new CustomerTask(), IsOnEventBoard: false));
        CurrentChallenge.OnJackpotSpun();
        CurrentChallenge.OnBubbleBought();
        CurrentChallenge.OnBoosterUsed(6);
        Assert.Equal(
            [
                (DailyChallengeTaskType.CollectCoin, 2),
                (DailyChallengeTaskType.SpendEnergy, 3),
                (DailyChallengeTaskType.SpendGem, 4),
                // "Dezov" means merge.
                (DailyChallengeTaskType.DezovItem, 1),
                (DailyChallengeTaskType.CompleteTask, 5),
                (DailyChallengeTaskType.SpinJackpot, 1),
                (DailyChallengeTaskType.BuyBubble, 1),
                (DailyChallengeTaskType.UseBooster, 6),
            ],
            types.Select(type => (type, CurrentChallenge.SavedDay.FindTask((int)type)!.Progress))
        );

        void ReplaceTodaysTasksByOneOfEachType()
        {
            // No task reaches this goal, so all stay open and count every action.
            const int MoreThanAnyProgress = 99;
            var today = TodaysConfig;
            // The type's number serves as the task's ID, by which the check above finds the task.
            today.TaskConfigList = [.. types.Select(type => CreateTask(id: (int)type, type, MoreThanAnyProgress))];
            today.ExtraTaskConfigList = [];
            ReloadChallengeFromSave();
        }
    }

    [Fact]
    public void ALockedGoldenTaskShowsTheActionsThatAlreadyCountForIt()
    {
        const int Merges = 5;
        for (int i = 0; i < Merges; i++)
            CurrentChallenge.OnItemMerged();
        // Makes sure that the row is built for a locked task, since an open one would show its
        // progress anyway.
        Assert.Equal("Locked", $"{CurrentChallenge.SavedDay.FindTask(GoldenMergeTaskId)!.LastTaskState}");
        var row = ViewFactory.Create<DailyChallengeTaskRow>(nameof(DailyChallengeTaskRow), FlyingRewardsLayer.LayerNode!);
        row.Initialize(CurrentChallenge, CurrentChallenge.DayConfig.GetAllTasks().First(task => task.TaskID == GoldenMergeTaskId));
        Assert.StartsWith($"{Merges}/", row.TaskProgressBar.ProgressText!.Text);
    }

    [Fact]
    public void PointsThatSufficeForTwoRewardsOfTheWeekGiveBoth()
    {
        int gems = User.Gem;
        // The 30 points pass the goals of 10 and 25 in one call. Both rewards are granted in
        // order, 1 + 10 gems, and the third is next.
        var rewards = ChallengeManager.CurrentWeekHandler!.AddPointsAndGrantRewards(PointsForSecondReward + 5);
        Assert.Equal([1, 2], rewards.Select(reward => reward.RewardNumber));
        Assert.Equal(gems + GemsInFirstReward + GemsInSecondReward, User.Gem);
        Assert.Equal(LastRewardNumberOfWeek, NextRewardNumberOfWeek);
    }

    [Fact]
    public void PointsBeyondTheLastRewardOfTheWeekAreLost()
    {
        const int MissingPoints = 20,
            TooManyPoints = 30;
        var week = ChallengeManager.CurrentWeekHandler!;
        // Brings the week to 30 points, which already grants the first two rewards. The gems are
        // read only afterwards, so the next difference is the last reward alone.
        week.AddPointsAndGrantRewards(PointsForLastReward - MissingPoints);
        int gems = User.Gem;
        Assert.Equal([LastRewardNumberOfWeek], week.AddPointsAndGrantRewards(TooManyPoints).Select(reward => reward.RewardNumber));
        Assert.Equal(gems + GemsInLastReward, User.Gem);
        // 30 + 30 points would be 60, but the progress stops at 50. More points then grant nothing
        // and return an empty list.
        Assert.Equal(PointsForLastReward, week.SavedWeek.Progress);
        Assert.True(week.AreAllRewardsClaimed);
        Assert.Empty(week.AddPointsAndGrantRewards(TooManyPoints));
    }

    /// <summary>A report is sent at 20, 40, 60 and 80 percent of the points for a reward.</summary>
    [Fact]
    public void ProgressTowardsEachRewardOfTheWeekIsReported()
    {
        var reports = new RecordedBusEvents<DailyChallengeTaskProgressed>();
        const int PercentOfLastReward = 60;
        // Adds 30 points, which pass all four marks of the rewards at 10 and 25 points. For the
        // last reward they are 30 of 50, or 60 percent, which passes three marks. The share is
        // thus counted from 0 and not from the previous reward: 5 of the 25 points between them
        // would pass only one.
        ChallengeManager.CurrentWeekHandler!.AddPointsAndGrantRewards(PointsForLastReward * PercentOfLastReward / 100);
        const int ReportsOfFirstReward = 4,
            ReportsOfSecondReward = 4,
            ReportsOfLastReward = 3;
        Assert.Equal(ReportsOfFirstReward + ReportsOfSecondReward + ReportsOfLastReward, reports.Count);
    }

    [Fact]
    public void AChangedConfigUpdatesOpenTasksButNotClaimedOnes()
    {
        SpendEnergy(EnergyNeededForTask);
        CurrentChallenge.ClaimTaskReward(TaskIdForSpendingEnergy);
        // Gives the open task a progress of 1, so that the reset to 0 below can be seen.
        CurrentChallenge.OnItemMerged();

        const int AddedTaskId = 5;
        var tasks = TodaysConfig.TaskConfigList;
        // Changes both ordinary tasks, the claimed one too, to show that only the open one takes
        // the new type.
        tasks.ForEach(task => task.DailyChallengeTaskType = DailyChallengeTaskType.CollectCoin);
        tasks.Add(CreateTask(AddedTaskId, DailyChallengeTaskType.CompleteTask, 1));
        ReloadChallengeFromSave();

        // The added task is an ordinary one in the config, yet it follows the golden tasks in the
        // save, because new tasks are appended.
        AssertTaskStates(merge: StateOfOpenTask, energy: Claimed, goldenEnergy: Locked, goldenMerge: Locked, addedTasks: StateOfOpenTask);
        // The open task has a new type, so its progress starts again at 0.
        var openTask = CurrentChallenge.SavedDay.FindTask(MergeTaskId)!;
        Assert.Equal(DailyChallengeTaskType.CollectCoin, openTask.TaskType);
        Assert.Equal(0, openTask.Progress);
        var claimedTask = CurrentChallenge.SavedDay.FindTask(TaskIdForSpendingEnergy)!;
        Assert.Equal(DailyChallengeTaskType.SpendEnergy, claimedTask.TaskType);
    }

    /// <summary>Developers can lower the goal of an impossible task.</summary>
    [Fact]
    public void ATaskCanBeClaimedWhenItsGoalIsLoweredToThePlayersProgress()
    {
        const int SpentEnergy = 5;
        SpendEnergy(SpentEnergy);
        // With 5 energy spent, a goal of 6 leaves the task open and a goal of 5 completes it
        // without another action. The golden tasks get the same goals but remain locked.
        ChangeGoalOfAllTasks(SpentEnergy + 1);
        AssertTaskStates(merge: StateOfOpenTask, energy: StateOfOpenTask, goldenEnergy: Locked, goldenMerge: Locked);
        ChangeGoalOfAllTasks(SpentEnergy);
        AssertTaskStates(merge: StateOfOpenTask, energy: ReadyToClaim, goldenEnergy: Locked, goldenMerge: Locked);
    }

    [Fact]
    public void ACompletedTaskCanStillBeClaimedWhenItsGoalIsRaised()
    {
        SpendEnergy(EnergyNeededForTask);
        ChangeGoalOfAllTasks(EnergyNeededForTask + 1);
        // The progress of 20 is now below the goal of 21. A completed task must keep its state
        // instead of being measured against the new goal.
        AssertTaskStates(merge: StateOfOpenTask, energy: ReadyToClaim, goldenEnergy: Locked, goldenMerge: Locked);
        Assert.NotNull(CurrentChallenge.ClaimTaskReward(TaskIdForSpendingEnergy));
    }

    /// <summary>
    /// Changes ordinary and golden tasks alike. The reload is needed to carry the new goals over to
    /// the saved tasks.
    /// </summary>
    private void ChangeGoalOfAllTasks(int neededActions)
    {
        foreach (var task in TodaysConfig.GetAllTasks())
            task.RewardData.NeededPoint = neededActions;
        ReloadChallengeFromSave();
    }

    /// <summary>Developers can change the hour at which days start.</summary>
    [Theory]
    [InlineData(5)]
    [InlineData(-5)]
    public void TheProgressOfTodayIsKeptIfTheStartOfTheDayMoves(int hours)
    {
        const int SpentEnergy = 5;
        SpendEnergy(SpentEnergy);
        // Moves the saved start by five hours either way, which is less than a day, so the save
        // still belongs to today.
        ReloadChallengeWithEarlierDayStart(hours);
        Assert.Equal(SpentEnergy, CurrentChallenge.SavedDay.FindTask(TaskIdForSpendingEnergy)!.Progress);
        Assert.True(CurrentChallenge.IsActive);
    }

    /// <param name="days">The age of the saved day. A wrong clock can lead to a day in the future.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(-14)]
    public void TheProgressOfAnotherDayDoesNotCountToday(int days)
    {
        SpendEnergy(5);
        // Moves the saved start back by 24 hours or ahead by 14 days. Neither is today, so a new
        // day with progress 0 must start and be active.
        ReloadChallengeWithEarlierDayStart(hoursEarlier: 24 * days);
        Assert.Equal(0, CurrentChallenge.SavedDay.FindTask(TaskIdForSpendingEnergy)!.Progress);
        Assert.True(CurrentChallenge.IsActive);
    }

    /// <param name="daysOff">
    /// Leads from today, a Wednesday, to a Sunday or Wednesday of another week. These days also have the disco challenge, but with progress
    /// of their own.
    /// </param>
    [Theory]
    [InlineData(-3, false)]
    [InlineData(-7, false)]
    [InlineData(7, false)]
    [InlineData(-3, true)]
    [InlineData(-7, true)]
    [InlineData(7, true)]
    public void PointsAndClaimedTasksAreKeptWhenAWrongClockIsCorrected(int daysOff, bool isGameRestarted)
    {
        // Claiming a task adds its WeeklyPoint, which CreateTask sets to 1. Together with the 25
        // points the week stands at 26, enough for the first two rewards.
        const int PointOfTask = 1;
        int gems = User.Gem;
        SpendEnergy(EnergyNeededForTask);
        CurrentChallenge.ClaimTaskReward(TaskIdForSpendingEnergy);
        ChallengeManager.CurrentWeekHandler!.AddPointsAndGrantRewards(PointsForSecondReward);

        // The wrong day gets a day and week of its own; returning must find the old entries again
        // instead of starting new ones or granting rewards twice.
        ShiftClockAndUpdateChallenge(daysOff);
        ShiftClockAndUpdateChallenge(-daysOff);
        Assert.Equal(PointOfTask + PointsForSecondReward, ChallengeManager.CurrentWeekHandler!.SavedWeek.Progress);
        // The first two rewards stay granted.
        Assert.Equal(LastRewardNumberOfWeek, NextRewardNumberOfWeek);
        Assert.Equal(gems + GemsInFirstReward + GemsInSecondReward, User.Gem);
        AssertTaskStates(merge: StateOfOpenTask, energy: Claimed, goldenEnergy: Locked, goldenMerge: Locked);

        // A wrong clock can be noticed at a start of the game or while it is running, and both
        // ways must lead to the same result.
        void ShiftClockAndUpdateChallenge(int days)
        {
            Device.AdvanceVirtualTime(days * SecondsPerDay);
            if (isGameRestarted)
                ReloadChallengeFromSave();
            else
                ChallengeManager.UpdateFeature();
        }
    }

    [Fact]
    public void NewRewardsInTheConfigApplyFromTheNextWeekOn()
    {
        const int PointsForNewLastReward = 90,
            MissingPoints = 5,
            DaysUntilNextWeek = 5;
        // Brings the week to 20 points, so the first reward is granted under the old config and
        // the second lacks 5.
        ChallengeManager.CurrentWeekHandler!.AddPointsAndGrantRewards(PointsForSecondReward - MissingPoints);
        _config.WeekConfigDictionary[1]!.RewardList =
        [
            CreateReward(id: 1, neededPoints: 30, GemCurrencyId, amount: 2),
            CreateReward(id: 2, PointsForNewLastReward, GemCurrencyId, amount: 20),
        ];
        ReloadChallengeFromSave();
        int gems = User.Gem;
        ChallengeManager.CurrentWeekHandler!.AddPointsAndGrantRewards(MissingPoints);
        // The 25 points grant the 10 gems of the old second reward. The new config would grant
        // nothing here, as its first reward needs 30 points.
        Assert.Equal(gems + GemsInSecondReward, User.Gem);
        Assert.Equal(PointsForLastReward, ChallengeManager.CurrentWeekHandler.PointsForFinalReward);

        // Leads to Monday, when a new week takes its rewards from the config.
        Device.AdvanceVirtualTime(DaysUntilNextWeek * SecondsPerDay);
        ChallengeManager.UpdateFeature();
        Assert.Equal(PointsForNewLastReward, ChallengeManager.CurrentWeekHandler!.PointsForFinalReward);
    }

    /// <summary>
    /// Older versions did not save the rewards of a week, but the number of claimed rewards shows whether they were the original ones.
    /// </summary>
    [Fact]
    public void AnOldSaveKeepsItsOriginalRewardsIfAllReachedRewardsAreClaimed()
    {
        // All four rewards that the 395 points reach are claimed, so the week keeps a last reward
        // at 400 points instead of the config's 50.
        RestartWithSaveOfOlderGameVersion(claimedRewardCount: ReachedRewardCountOfOldSave);
        Assert.Equal(PointsForLastRewardOfOldSave, ChallengeManager.CurrentWeekHandler!.PointsForFinalReward);
    }

    /// <summary>A reached but unclaimed reward shows that the week had other rewards.</summary>
    [Fact]
    public void AnOldSaveGetsTheCurrentRewardsIfAReachedRewardIsUnclaimed()
    {
        // Only three of the four reached rewards are claimed, so the week falls back to the
        // config, whose last reward needs 50 points.
        RestartWithSaveOfOlderGameVersion(claimedRewardCount: ReachedRewardCountOfOldSave - 1);
        Assert.Equal(PointsForLastReward, ChallengeManager.CurrentWeekHandler!.PointsForFinalReward);
    }

    /// <summary>
    /// The goal of 400 differs from the config's 50, so PointsForFinalReward tells which rewards
    /// the week uses.
    /// </summary>
    private const int PointsForLastRewardOfOldSave = 400,
        ReachedRewardCountOfOldSave = 4;

    /// <summary>
    /// Older versions did not save the rewards of a week. The player has the points for four rewards, and lacks five for the last one.
    /// </summary>
    private void RestartWithSaveOfOlderGameVersion(int claimedRewardCount)
    {
        // Edits the saved week directly and then reloads it. Step is the number of the next
        // unclaimed reward, hence the + 1: four claimed rewards give 5. The null stands for the
        // rewards that the save lacks.
        var week = ChallengeManager.CurrentWeekHandler!.SavedWeek;
        (week.Rewards, week.Progress, week.Step) = (null, PointsForLastRewardOfOldSave - 5, claimedRewardCount + 1);
        ReloadChallengeFromSave();
    }

    /// <summary>Older versions take the first entry of each kind as the current one.</summary>
    [Fact]
    public void TheSaveListsTheCurrentDayAndWeekFirst()
    {
        AssertCurrentDayAndWeekAreFirst();
        ShiftClockAndReload(days: 7);
        AssertCurrentDayAndWeekAreFirst();
        // Going back makes an older entry current again, so it must move to the front; keeping the
        // newest entry first would fail here.
        ShiftClockAndReload(days: -7);
        AssertCurrentDayAndWeekAreFirst();

        static void AssertCurrentDayAndWeekAreFirst()
        {
            // Read again on each call, since every reload starts a new manager.
            var save = DailyChallengeManager.SavedChallenges;
            Assert.Equal(CurrentChallenge.SavedDay, save.DailyChallengeDayEntityList[0]);
            Assert.Equal(ChallengeManager.CurrentWeekHandler!.SavedWeek, save.DailyChallengeWeekEntityList[0]);
        }

        void ShiftClockAndReload(int days)
        {
            Device.AdvanceVirtualTime(days * SecondsPerDay);
            ReloadChallengeFromSave();
        }
    }

    [Fact]
    public void ItemsOfAChallengeReturnWhenTheClockIsSetBackToItsDay()
    {
        GetDiscoBallsAsWonItemOnBoardAndInInventory();
        // On the next day the winter challenge runs, and the disco balls must be gone from the won
        // items.
        Device.AdvanceVirtualTime(SecondsPerDay);
        ReloadChallengeFromSave();
        Assert.Equal(0, CountWonDiscoBalls());

        const int AllDiscoBalls = 3;
        Device.AdvanceVirtualTime(-SecondsPerDay);
        ReloadChallengeFromSave();
        // All three return as won items, including those that lay on the board and in the
        // inventory.
        Assert.Equal(AllDiscoBalls, CountWonDiscoBalls());
        // A second reload on the same day must not return them once more.
        ReloadChallengeFromSave();
        Assert.Equal(AllDiscoBalls, CountWonDiscoBalls());

        // Uses all three places in which a player can hold an item here, so the count of 3 covers
        // each of them.
        void GetDiscoBallsAsWonItemOnBoardAndInInventory()
        {
            User.AddWonItem(DiscoBallSetId, 2, "");
            PutItemOnBoard(3, DiscoBallSetId, 1);
            Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(DiscoBallSetId, 2), "extra"));
        }

        int CountWonDiscoBalls() => User.ActiveRewards.Count(reward => reward.SetID == DiscoBallSetId);
    }

    [Fact]
    public void AHigherUnlockLevelAppliesFromTheNextDayOn()
    {
        const int LevelAbovePlayer = 99,
            LevelOfAnyPlayer = 1;
        SpendEnergy(EnergyNeededForTask);
        _config.UnlockLevel = LevelAbovePlayer;
        ReloadChallengeFromSave();
        // The player is now far below the unlock level, but the challenge that has started today
        // can be played on.
        Assert.NotNull(CurrentChallenge.ClaimTaskReward(TaskIdForSpendingEnergy));

        Device.AdvanceVirtualTime(SecondsPerDay);
        // The level is checked when the next day would start, so no challenge follows.
        ChallengeManager.UpdateFeature();
        Assert.Null(ChallengeManager.CurrentDayHandler);
        // The unlock level was the only reason why the next challenge did not run.
        ChallengeManager.Config.UnlockLevel = LevelOfAnyPlayer;
        ChallengeManager.UpdateFeature();
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentChallenge.ID);
    }

    [Fact]
    public void AGoldenTaskIsUnlockedWhenAChangedConfigMakesItAnOrdinaryTask()
    {
        // The 50 energy meet the goals of both energy tasks while the golden one is locked.
        SpendEnergy(EnergyNeededForGoldenTask);
        // The extra tasks are the golden ones. The first of them needs energy.
        var today = TodaysConfig;
        today.TaskConfigList.Add(today.ExtraTaskConfigList[0]);
        today.ExtraTaskConfigList.RemoveAt(0);
        ReloadChallengeFromSave();
        // The moved task is claimable at once with the progress it already had. The golden merge
        // task stays locked, because no ordinary task is claimed yet.
        AssertTaskStates(merge: StateOfOpenTask, energy: ReadyToClaim, goldenEnergy: ReadyToClaim, goldenMerge: Locked);
        // The task counts as already shown in this state, so the popup does not animate its unlocking.
        Assert.Equal(
            DailyChallengeTaskState.ReadyToClaim,
            CurrentChallenge.SavedDay.FindTask(GoldenTaskIdForSpendingEnergy)!.LastTaskState
        );
    }

    /// <summary>
    /// On Thursday another challenge follows, but on Monday the disco challenge runs again. Its
    /// items must go in both cases, so the removal cannot depend on a change of the challenge's ID.
    /// </summary>
    [Theory]
    [InlineData(DaysFromWednesdayToThursday, FeatureIDs.DailyChallengeWinter)]
    [InlineData(DaysFromWednesdayToMonday, FeatureIDs.DailyChallengeDisco)]
    public void TheItemsOfAChallengeAreRemovedAtMidnight(int days, int expectedChallenge)
    {
        // All items but the make-up belong to the challenge.
        PutItemOnBoard(3, DiscoBallSetId, 1);
        PutItemOnBoard(4, MakeupSetId, 2);
        Player.Inventory.AddToInventory(ItemEntityFactory.Create(new(DiscoBallSetId, 2), "extra"));
        User.AddWonItem(DiscoBallSetId, 1, "test");
        AdvanceClockPastMidnights(days);
        Assert.Equal(expectedChallenge, CurrentChallenge.ID);
        // The make-up on the board is the control: only items of the challenge may disappear.
        Assert.Equal([MakeupLevel2], Player.Positions.Where(position => position.Item != null).Select(position => $"{position.Item}"));
        Assert.Empty(Player.Inventory.InventoryItems);
        Assert.Empty(GetItemCodesInRewardsArea());
        // The game must recognize items of past challenges to remove them instead of replacing them with gems.
        Assert.True(WonItems.IsDailyChallengeItem(DiscoBallSetId));
    }

    [Fact]
    public void ThePointsOfTheWeekAreKeptOnTheNextDay()
    {
        const int Points = 30;
        ChallengeManager.CurrentWeekHandler!.AddPointsAndGrantRewards(Points);
        // Thursday is in the same week, so a new day handler must not reset the points.
        AdvanceClockPastMidnights(DaysFromWednesdayToThursday);
        Assert.Equal(Points, ChallengeManager.CurrentWeekHandler!.SavedWeek.Progress);
    }

    [Fact]
    public void OnThursdayTheWeekEndsInAtMostFourDays()
    {
        AdvanceClockPastMidnights(DaysFromWednesdayToThursday);
        // The clock stands at 00:06 on Thursday, so 3 days, 23 hours and 54 minutes remain until
        // Monday.
        Assert.InRange(ChallengeManager.CurrentWeekHandler!.MsUntilEnd, 0, 4 * SecondsPerDay * 1000L);
    }

    [Fact]
    public void ANewWeekWithoutPointsStartsOnMonday()
    {
        const int PointsOfOldWeek = 30;
        ChallengeManager.CurrentWeekHandler!.AddPointsAndGrantRewards(PointsOfOldWeek);
        AdvanceClockPastMidnights(DaysFromWednesdayToMonday);
        Assert.Equal(0, ChallengeManager.CurrentWeekHandler!.SavedWeek.Progress);
        // Six minutes of the new week have passed, so slightly less than 7 days remain.
        Assert.InRange(ChallengeManager.CurrentWeekHandler.MsUntilEnd, 0, 7 * SecondsPerDay * 1000L);
    }

    /// <summary>Also checks that today's challenge runs until shortly before midnight.</summary>
    private static void AdvanceClockPastMidnights(int dayCount)
    {
        // From 10:00 this leads to 23:54, when the update must still find today's challenge.
        Device.AdvanceVirtualTime(13.9 * 3600);
        ChallengeManager.UpdateFeature();
        Assert.Equal(FeatureIDs.DailyChallengeDisco, CurrentChallenge.ID);
        // Another 12 minutes lead to 00:06. With one day this is Thursday; with five, four whole
        // days are added first, which gives Monday. The clock jumps over the days between without
        // an update.
        Device.AdvanceVirtualTime((dayCount - 1) * SecondsPerDay + 0.2 * 3600);
        ChallengeManager.UpdateFeature();
    }

    [Fact]
    public void ADayThatWasStartedEarlyByAWrongClockIsContinuedOnItsRealDate()
    {
        const int Coins = 4;
        // Starts Thursday's challenge a day early and gives it progress, which has to survive the
        // return to Wednesday.
        ShiftClock(days: 1);
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentChallenge.ID);
        Assert.True(CurrentChallenge.IsActive);
        CurrentChallenge.OnCoinsCollected(Coins, "task");
        ShiftClock(days: -1);
        Assert.Equal(FeatureIDs.DailyChallengeDisco, CurrentChallenge.ID);

        ShiftClock(days: 1);
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentChallenge.ID);
        Assert.True(CurrentChallenge.IsActive);
        // The 4 coins are still there, so the real Thursday continues the saved day. They are
        // below the goal of 10, so the task is also still open.
        Assert.Equal(Coins, CurrentChallenge.SavedDay.FindTask(WinterChallengeCoinTaskId)!.Progress);

        static void ShiftClock(int days)
        {
            Device.AdvanceVirtualTime(days * SecondsPerDay);
            ChallengeManager.UpdateFeature();
        }
    }

    [Fact]
    public void TheMagicLampGivesACofferInsteadOfACardPackWhileNoAlbumIsRunning()
    {
        var magicLamp = ItemKeyConverter.ParseItemInfo(MagicLamp);
        ConfigureLampWithGreenCardPack();
        ReplaceCardPacksWithCoffers();
        // A started challenge keeps its config, so the change applies a week later.
        Device.AdvanceVirtualTime(7 * SecondsPerDay);
        ReloadChallengeFromSave();
        // Reads the lamp through the item data, where the running challenge must have put its
        // rewards, instead of through the config edited above.
        var lampData = GetItemData<DailyChallengePickBoxBoardItem>(magicLamp.SetID, magicLamp.Level);
        var reward = Assert.Single(lampData.GetRewards()[0].GetValidRewards());
        Assert.Equal(GreenCoffer, $"{reward.Id}_{reward.ItemLevel}");

        void ConfigureLampWithGreenCardPack()
        {
            // One pack with one possible amount leaves nothing to chance, so the lamp has exactly
            // one reward to check.
            var pack = new DailyChallengeItemReward
            {
                SetId = 1,
                Level = 1,
                QuantityWeightList = [new() { Amount = 1, Weight = 1 }],
            };
            var today = TodaysConfig;
            (today.ConceptID, today.DailyChallengeType) = (FeatureIDs.DailyChallengeMagicLamp, DailyChallengeType.PickChest);
            // Keeps the big reward itself and adds the lamp as its box, so the lamp's content is
            // defined by the challenge.
            today.BigReward!.RewardBoxItems =
            [
                new()
                {
                    SetId = magicLamp.SetID,
                    Level = magicLamp.Level,
                    SpawnedItemList = [new() { Items = [pack] }],
                },
            ];
        }
    }

    /// <summary>Coffers replace all card packs when the album ends.</summary>
    [Fact]
    public void CoffersReplaceTheCardPacksOfAStartedChallengeThatIsNoLongerInTheConfig()
    {
        TodaysConfig.PerishableSpawnerList = [new() { SpawnedItems = [new() { SetIDLevel = GreenCardPack }] }];
        // Lets the running challenge take over the spawner with the card pack before its entry
        // disappears from the config.
        ReloadChallengeFromSave();
        ReplaceTodaysChallengeInConfig();
        ReplaceCardPacksWithCoffers();
        ReloadChallengeFromSave();
        // The config now lists the winter challenge for today, so the spawner can only come from
        // the config that the started challenge has kept. The replacement must reach that one too.
        Assert.Equal(GreenCoffer, CurrentChallenge.DayConfig.PerishableSpawnerList[0].SpawnedItems[0].SetIDLevel);

        void ReplaceTodaysChallengeInConfig()
        {
            var days = _config.DayConfigDictionary[1]!;
            // Indexes of the list, which starts with Monday at 0.
            const int Tuesday = 1,
                Wednesday = 2;
            days[Wednesday] = days[Tuesday];
        }
    }

    [Fact]
    public void ATaskThatTheConfigRemovesCannotBeClaimed()
    {
        SpendEnergy(EnergyNeededForTask);
        // The task is completed but unclaimed, so it counts as a claimable reward until the config
        // loses it.
        Assert.Equal(1, CurrentChallenge.ClaimableRewardCount);
        TodaysConfig.TaskConfigList.RemoveAll(task => task.TaskID == TaskIdForSpendingEnergy);
        ReloadChallengeFromSave();
        Assert.Equal(0, CurrentChallenge.ClaimableRewardCount);
    }

    /// <summary>Usually the big reward completes a day.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ADayWithoutABigRewardIsCompletedByItsTasks(bool hasEmptyReward)
    {
        // A reward without content must count like a missing one; otherwise the day would wait for
        // a claim that is never offered.
        TodaysConfig.BigReward = hasEmptyReward ? new() : null;
        ReloadChallengeFromSave();
        SpendEnergy(EnergyNeededForTask);
        CurrentChallenge.ClaimTaskReward(TaskIdForSpendingEnergy);
        for (var merge = 0; merge < MergesNeededForTask; merge++)
            CurrentChallenge.OnItemMerged();
        // Both tasks are completed here, but one is unclaimed. Only its claim completes the day,
        // and the unclaimed golden tasks do not prevent that.
        Assert.False(CurrentChallenge.IsDayCompleted);
        CurrentChallenge.ClaimTaskReward(MergeTaskId);
        Assert.True(CurrentChallenge.IsDayCompleted);
        Assert.False(CurrentChallenge.IsBigRewardClaimable);
    }

    /// <summary>In older versions, each challenge had its own tutorial.</summary>
    [Fact]
    public void CompletingTheTutorialOfAnOlderVersionCompletesTheCurrentOne()
    {
        Player.ResetTutorialStep((int)TutorialStepId.DailyChallenge);
        Assert.False(CurrentChallenge.IsTutorialCompleted);
        // Completes only the step of the older tutorial; the current step stays as it was reset
        // above.
        Player.CompleteTutorialStep(TutorialStepId.SecondFormerDailyChallenge);
        Assert.True(CurrentChallenge.IsTutorialCompleted);
    }

    [Fact]
    public void ADayCanBePlayedInAWeekWithoutRewards()
    {
        // The claim below still adds a point to the week, which must work with an empty list of
        // rewards, and the task's own reward must be granted.
        _config.WeekConfigDictionary[1]!.RewardList.Clear();
        ReloadChallengeFromSave();
        SpendEnergy(EnergyNeededForTask);
        Assert.Single(CurrentChallenge.ClaimTaskReward(TaskIdForSpendingEnergy)!.TaskRewards.Rewards);
    }

    /// <summary>
    /// The needed points are a total of the week in a weekly reward, but a task's goal when
    /// CreateTask passes them on. A single quantity with weight 1 makes the amount certain.
    /// </summary>
    private static DailyChallengeRewardData CreateReward(int id, int neededPoints, int currencyId, int amount) =>
        new()
        {
            Id = id,
            NeededPoint = neededPoints,
            Collectables = [new() { Id = currencyId, QuantityWeightList = [new() { Amount = amount, Weight = 1 }] }],
        };

    /// <summary>
    /// Every task gives one point for the week and the same energy reward, so tests can compute
    /// both from the number of claims.
    /// </summary>
    private static DailyChallengeTaskConfig CreateTask(int id, DailyChallengeTaskType type, int neededActions) =>
        new()
        {
            TaskID = id,
            WeeklyPoint = 1,
            DailyChallengeTaskType = type,
            RewardData = CreateReward(id, neededActions, EnergyCurrencyId, EnergyRewardPerTask),
        };

    [Theory]
    [InlineData(UnknownChallengeId, (int)DailyChallengeType.NonProgressive)]
    [InlineData(FeatureIDs.DailyChallengeDisco, UnknownChallengeType)]
    public void AnUnknownChallengeIsSkippedAndTheNextDayHasItsOwnChallenge(int id, int type)
    {
        // All days of the disco challenge share one config.
        var config = _config.DayConfigDictionary[1]![0]!;
        (config.ConceptID, config.DailyChallengeType) = (id, (DailyChallengeType)type);
        // A started challenge keeps its config, so the change applies a week later.
        Device.AdvanceVirtualTime(7 * SecondsPerDay);
        ReloadChallengeFromSave();
        // Either an unknown ID or an unknown type is enough to skip the day. The week does not
        // depend on it and runs on.
        Assert.Null(ChallengeManager.CurrentDayHandler);
        Assert.NotNull(ChallengeManager.CurrentWeekHandler);

        // Moves on through the update of all features, to show that the skipped day does not stop
        // the next one from starting.
        Engine.ShiftClock(SecondsPerDay);
        FeatureManager.UpdateFeatures();
        Assert.Equal(FeatureIDs.DailyChallengeWinter, CurrentChallenge.ID);
    }

    /// <summary>
    /// Acts like a restart of the game for this feature: the new manager gets the same config
    /// object, with all edits, and reads the progress from the player's save.
    /// </summary>
    private void ReloadChallengeFromSave()
    {
        CloseGame();
        FeatureManager.StartHandler(new DailyChallengeManager(_config));
    }

    /// <summary>
    /// Changes the save so that its day seems to have started at another time, and then reloads. A
    /// negative number moves the start later. The day is also marked as finished, and the tests
    /// expect an active challenge nevertheless, so this mark must not end a day that is still
    /// today.
    /// </summary>
    private void ReloadChallengeWithEarlierDayStart(int hoursEarlier)
    {
        CurrentChallenge.SavedDay.StartUnix = CurrentChallenge.StartTimeMs - hoursEarlier * 3_600_000L;
        CurrentChallenge.SavedDay.IsFinishedCompletely = true;
        ReloadChallengeFromSave();
    }
}
