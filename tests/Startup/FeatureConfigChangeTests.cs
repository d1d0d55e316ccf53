/*
 * Runs a headless game against fake online services, swaps the published config of one feature in
 * the middle of play, and compares what the player owns before and after. Each entry of
 * ChangesByName holds the play before the swap, a builder for the new config, the play after it
 * and the expected rewards as text. One theory takes the entries through the same sequence: play,
 * save, count, publish, restart, play on, compare, restart again. A second theory checks when a
 * calendar from the server replaces the built-in one. The helpers act on the static CurrentGame,
 * so they work only once the game has been started.
 */
using Newtonsoft.Json.Linq;
using Tests.BoardWeeksTests;
using Tests.RewardsTests;

namespace Tests.StartupTests;

/// <summary>The player can complete a feature whose config changes, and gets the promised rewards.</summary>
public sealed class FeatureConfigChangeTests : IDisposable
{
    /// <summary>
    /// The stages in the configs below start at 1, which leaves 0 free to mark a removed step. The
    /// two calendars need different first days, because the second theory tells them apart by that
    /// day alone.
    /// </summary>
    private const int StageOfRemovedStep = 0,
        DayOfFirstBuiltInCalendarChest = 8,
        DayOfFirstPublishedCalendarChest = 5;

    /// <summary>
    /// These keys are compared as text with the keys that the reward counter returns, so they must
    /// match them exactly.
    /// </summary>
    private const string EnergyRewardKey = "Collectable 61_1",
        GemRewardKey = "Collectable 62_1",
        CoinRewardKey = "Collectable 63_1",
        EnergyChestRewardKey = "Item 121_1",
        RoyalChestRewardKey = "Item 130_1",
        PicnicBasketRewardKey = "Item 3023_1",
        GrandPicnicBasketRewardKey = "Item 3023_2";

    /// <summary>
    /// The delegates run only when their case is played, which lets them use CurrentGame although
    /// this dictionary is built before any game exists. Rewards gained in PlayBeforeChange are not
    /// part of ExpectedRewards: a calendar player who is at day 19 has already taken the chests of
    /// days 8 and 18, so only the 30 gems of day 30 are listed.
    /// </summary>
    private static readonly Dictionary<string, ConfigChange> ChangesByName = new()
    {
        ["a makeover loses its last step"] = new(RemoteFeatures.MakeoverTasks)
        {
            PlayBeforeChange = _ => CompleteMakeoverStepsUpTo(lastStep: 5),
            CreateNewConfig = () => CreateMakeoverConfigWithStepOrder(1, 2, 3, 4, 5, 6, 7, 8, 9, StageOfRemovedStep),
            PlayAfterChange = _ => CompleteAllMakeoverSteps(),
            ExpectedRewards = $"{EnergyRewardKey}: 40, {GemRewardKey}: 9",
        },
        ["a makeover loses the only step that was left"] = new(RemoteFeatures.MakeoverTasks)
        {
            PlayBeforeChange = _ => CompleteMakeoverStepsUpTo(lastStep: 9),
            CreateNewConfig = () => CreateMakeoverConfigWithStepOrder(1, 2, 3, 4, 5, 6, 7, 8, 9, StageOfRemovedStep),
            ExpectedRewards = $"{EnergyRewardKey}: 25, {GemRewardKey}: 8",
        },
        ["a makeover loses its last step, and the player has completed the one before it early"] = new(RemoteFeatures.MakeoverTasks)
        {
            PlayBeforeChange = _ =>
            {
                CompleteMakeoverStepsUpTo(lastStep: 5);
                // Step 9 is completed while 6, 7 and 8 are still open. There is no play after the
                // change here, so the restart alone has to grant the rest.
                CompleteMakeoverStep(CurrentGame.MainBoardData.MakeoverData.FindTask(1, 9)!);
            },
            CreateNewConfig = () => CreateMakeoverConfigWithStepOrder(1, 2, 3, 4, 5, 6, 7, 8, 9, StageOfRemovedStep),
            ExpectedRewards = $"{EnergyRewardKey}: 40, {GemRewardKey}: 9",
        },
        ["a makeover loses a step in its middle"] = new(RemoteFeatures.MakeoverTasks)
        {
            PlayBeforeChange = _ => CompleteMakeoverStepsUpTo(lastStep: 5),
            CreateNewConfig = () => CreateMakeoverConfigWithStepOrder(1, 2, 3, 4, 5, 6, StageOfRemovedStep, 8, 9, 10),
            PlayAfterChange = _ => CompleteAllMakeoverSteps(),
            ExpectedRewards = $"{EnergyRewardKey}: 40, {GemRewardKey}: 9",
        },
        ["the first step of a makeover becomes the ninth of ten"] = new(RemoteFeatures.MakeoverTasks)
        {
            PlayBeforeChange = _ => CompleteMakeoverStepsUpTo(lastStep: 5),
            CreateNewConfig = () => CreateMakeoverConfigWithStepOrder(9, 1, 2, 3, 4, 5, 6, 7, 8, 10),
            PlayAfterChange = _ => CompleteAllMakeoverSteps(),
            ExpectedRewards = $"{EnergyRewardKey}: 40, {GemRewardKey}: 9",
        },
        ["the calendar loses a chest that the player has taken"] = new(RemoteFeatures.CheckInCalendar)
        {
            PlayBeforeChange = _ => CheckInAndTakeChestsUntilDay(lastDay: 19),
            CreateNewConfig = () => CreateCalendarWithChests(8, 30),
            PlayAfterChange = _ => CheckInAndTakeChestsUntilDay(lastDay: 30),
            ExpectedRewards = $"{GemRewardKey}: 30",
        },
        ["the calendar gets a chest before those that the player has taken"] = new(RemoteFeatures.CheckInCalendar)
        {
            PlayBeforeChange = _ => CheckInAndTakeChestsUntilDay(lastDay: 19),
            CreateNewConfig = () => CreateCalendarWithChests(3, 8, 18, 30),
            PlayAfterChange = _ => CheckInAndTakeChestsUntilDay(lastDay: 30),
            ExpectedRewards = $"{GemRewardKey}: 30",
        },
        ["the calendar's chests were empty when the player's round started"] = new(RemoteFeatures.CheckInCalendar)
        {
            PlayBeforeChange = _ =>
            {
                // Day 3 comes before the first chest, so no chest has been taken when the saved
                // ones are overwritten.
                CheckInAndTakeChestsUntilDay(lastDay: 3);
                // These chests have days but no contents. The expected 26 gems are 8 + 18, so the
                // contents must come from the published config.
                CurrentGame.Features!.DailyCalendar.CalendarSave.ChestEntity.Chests =
                [
                    new() { RequiredDays = 8 },
                    new() { RequiredDays = 18 },
                ];
            },
            CreateNewConfig = () => CreateCalendarWithChests(8, 18, 30),
            PlayAfterChange = _ => CheckInAndTakeChestsUntilDay(lastDay: 18),
            ExpectedRewards = $"{GemRewardKey}: 26",
        },
        ["the calendar gets longer in the player's second round"] = new(RemoteFeatures.CheckInCalendar)
        {
            PlayBeforeChange = _ => CheckInAndTakeChestsUntilDay(lastDay: 40),
            CreateNewConfig = () => CreateCalendarWithChests(8, 18, 60),
            PlayAfterChange = _ => CheckInAndTakeChestsUntilDay(lastDay: 60),
            ExpectedRewards = $"{GemRewardKey}: 48",
        },
        // A completed task grants the reward that the new config has for its number.
        ["today's party loses a task"] = CreateDailyChallengeConfigChange(
            tasks => tasks.RemoveAt(1),
            expectedRewards: $"{GemRewardKey}: 1"
        ),
        ["the tasks of today's party get other numbers"] = CreateDailyChallengeConfigChange(
            tasks => tasks.Reverse(),
            expectedRewards: $"{GemRewardKey}: 1"
        ),
        ["the tasks of today's party need no more than the player has done"] = CreateDailyChallengeConfigChange(
            tasks => tasks.ForEach(task => task["RewardData"]!["NeededPoint"] = 1),
            expectedRewards: $"{EnergyRewardKey}: 10"
        ) with
        {
            PlayBeforeChange = _ => DailyChallengeManager.Current!.CurrentDayHandler!.OnEnergySpent(1),
        },
        ["today's party gets another task as its big reward waits"] = CreateDailyChallengeConfigChange(
            tasks => tasks.Add(tasks[0]),
            expectedRewards: $"{GemRewardKey}: 2, Booster 3_0: 1, {PicnicBasketRewardKey}: 1, {GrandPicnicBasketRewardKey}: 1",
            claimedTasks: [1, 2, 3, 4]
        ) with
        {
            PlayAfterChange = game =>
            {
                // All four old tasks are claimed by now, while the added one, a copy of the first,
                // is still open as number 5. Claiming both before and after its completion shows
                // that the big reward comes once, not once per attempt.
                ClaimDailyChallengeRewards(game);
                DailyChallengeCheats.CompleteChallengeTask(5);
                ClaimDailyChallengeRewards(game);
            },
        },
        ["there is another party today"] = CreateDailyChallengeConfigChange(
            tasks => tasks.Reverse(),
            expectedRewards: $"{EnergyRewardKey}: 10",
            newChallengeId: FeatureIDs.DailyChallengeDisco
        ),
        ["the levels of a board week get shorter"] = CreateBoardWeekConfigChange(() =>
            CreateBoardWeekFromBuiltInLevels([1, 2, 3, 4, 5, 6, 7, 8], xpFactor: 0.6f)
        ),
        ["a board week loses a level"] = CreateBoardWeekConfigChange(() => CreateBoardWeekFromBuiltInLevels([1, 2, 3, 4, 5, 6, 8])),
        ["a board week gets another level"] = CreateBoardWeekConfigChange(() =>
            CreateBoardWeekFromBuiltInLevels([1, 2, 3, 4, 5, 6, 7, 7, 8])
        ),
        ["a board week loses the last level, which began in an older version"] = CreateBoardWeekConfigChange(() =>
            CreateBoardWeekFromBuiltInLevels([1, 2, 3, 4, 5, 6, 8])
        ) with
        {
            PlayBeforeChange = game =>
            {
                // The new config has seven levels, so the player stands at a level that no longer
                // exists after the change.
                StartBoardWeekAtLevel(game, eventLevel: 8);
                // Emptying the saved chests imitates a week whose save does not hold them. This
                // must happen after the week is started, because the entity is looked up in the
                // player's data.
                CurrentGame.Player!.FindBoardWeekEntity(BoardWeekTestGame.DefaultBoardWeekId)!.Chests = [];
            },
            ExpectedRewards = $"{GemRewardKey}: 51, Booster 2_0: 2, {RoyalChestRewardKey}: 1",
        },
    };

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no case sees the progress
    /// of another.
    /// </summary>
    private readonly HeadlessGame _game = new(isDeveloper: true);

    /// <summary>
    /// Only names are handed to the theory; the test looks up the delegates itself. A new entry in
    /// the dictionary therefore becomes a test case without further changes.
    /// </summary>
    public static TheoryData<string> ChangeNames => [.. ChangesByName.Keys];

    public void Dispose() => _game.Dispose();

    [Theory]
    [MemberData(nameof(ChangeNames))]
    public void AConfigChangeKeepsProgressAndGrantsThePromisedRewardsOnce(string changeName)
    {
        var change = ChangesByName[changeName];
        // The features are enabled and the first calendar is published before the start, so that
        // the game already starts with them.
        HeadlessGame.EnableGameFeatures(change.OtherEnabledFeatures);
        _game.StartFakeOnlineServices().PublishRemoteFeature(RemoteFeatures.CheckInCalendar.Key, CreateCalendarWithChests(8, 18, 30));
        // The offset is in seconds, and a day has 86400 of them. A StartDay of 6 gives 518400,
        // which is the Tuesday after the first Wednesday.
        _game.StartAtLevel(12, change.StartDay * 86400);
        _game.GoHomeAndCloseAllPopups();
        change.PlayBeforeChange(_game);
        // The restart below continues from saved data, so the save is requested once the play
        // before the change is complete.
        EventRaiser.RequestPlayerDataSave();
        // This count is the baseline: only what is gained from here on is compared with
        // ExpectedRewards.
        var before = OwnedRewardCounter.CountOwnedRewards(_game.User);

        // The new config is built while the old game is still running, so builders that read
        // current values start from the config that the player has used so far.
        _game.OnlineServices!.PublishRemoteFeature(change.Feature.Key, change.CreateNewConfig());
        _game.Restart(60);
        _game.CloseAllPopups();
        _game.GoHomeAndCloseAllPopups();
        change.PlayAfterChange(_game);
        // The steps of a makeover cost coins.
        var rewards = _game.User.GetRewardsGainedSince(before).Where(reward => reward.Key != CoinRewardKey);
        // The order of the rewards matters too, because the whole joined text is compared. An
        // unexpected extra reward also fails the test.
        Assert.Equal(change.ExpectedRewards, string.Join(", ", rewards.Select(reward => $"{reward.Key}: {reward.Value}")));

        // Another restart without any play must leave everything as it is, coins included. A
        // reward that is granted again at each start would show up here.
        before = OwnedRewardCounter.CountOwnedRewards(_game.User);
        _game.Restart(60);
        _game.CloseAllPopups();
        Assert.Equal(before, OwnedRewardCounter.CountOwnedRewards(_game.User));
    }

    /// <summary>
    /// The first case checks in until day 7, one day before the first built-in chest, so the
    /// published day 5 takes over. The second reaches day 8 and takes that chest, so the round
    /// keeps the built-in chests.
    /// </summary>
    [Theory]
    [InlineData(DayOfFirstBuiltInCalendarChest - 1, DayOfFirstPublishedCalendarChest)]
    [InlineData(DayOfFirstBuiltInCalendarChest, DayOfFirstBuiltInCalendarChest)]
    public void PublishedChestsReplaceTheBuiltInChestsOfTheCalendarUntilThePlayerTakesAChest(
        int lastCheckInDay,
        int expectedDayOfFirstChest
    )
    {
        var services = _game.StartFakeOnlineServices();
        services.PublishRemoteFeature(RemoteFeatures.CheckInCalendar.Key, CreateCalendarWithChests(DayOfFirstPublishedCalendarChest, 18));
        // The first start does not receive the published chests.
        services.ConfigurationServiceState = FakeOnlineServiceState.Silent;
        _game.StartAtLevel(12);
        _game.GoHomeAndCloseAllPopups();
        CheckInAndTakeChestsUntilDay(lastCheckInDay);

        // The service must answer again before the restart, since that start is the one that is
        // meant to receive the published chests.
        services.ConfigurationServiceState = FakeOnlineServiceState.Well;
        _game.Restart(60);
        _game.GoHomeAndCloseAllPopups();
        Assert.Equal(expectedDayOfFirstChest, CurrentGame.Features!.DailyCalendar.ChestsOfCurrentRound[0].RequiredDays);
    }

    private static void CompleteMakeoverStepsUpTo(int lastStep)
    {
        // Counting goes on after the highest completed number, so steps that are already done are
        // not paid for again. A new player with lastStep 5 completes steps 1 to 5; if lastStep has
        // been reached, nothing happens.
        for (var number = CurrentGame.Player!.Meta.GetHighestCompletedMakeoverTaskNumber() + 1; number <= lastStep; number++)
            CompleteMakeoverStep(CurrentGame.MainBoardData.MakeoverData.FindTask(1, number)!);
    }

    private static void CompleteAllMakeoverSteps()
    {
        // The active steps are read anew in each round, because completing one can open others.
        // The loop ends when the list is empty.
        while (CurrentGame.MainBoardData.MakeoverData.GetActiveTasks(CurrentGame.Player!.Meta) is [var next, ..])
            CompleteMakeoverStep(next);
    }

    private static void CompleteMakeoverStep(MakeoverTask step)
    {
        // The coins are set before each step so that the price can always be paid. This distorts
        // the coin count, which the comparison of rewards leaves out.
        CurrentGame.Player!.User.Coin = 9999;
        MakeoverTaskCompletion.CompleteAndPayForTask(CurrentGame.Player!, step, selectedOptionIndex: 0, paymentScreenForAnalytics: "meta");
    }

    /// <summary>Only the stages of the steps determine their order.</summary>
    /// <param name="stageOfEachStep">The stage of each step, or <see cref="StageOfRemovedStep"/>.</param>
    private static JObject CreateMakeoverConfigWithStepOrder(params int[] stageOfEachStep)
    {
        var table = JObject.FromObject(CurrentGame.Balance.MakeoverTasksConfig);
        // The step with TaskNo n takes the stage at index n - 1, so the caller must pass a stage
        // for each step. With 9, 1, 2 and so on, step 1 moves to stage 9 and step 2 to stage 1.
        // The matches are copied to a list first because the loop removes some of them from the
        // tree.
        foreach (var step in table.SelectTokens("$..[?(@.TaskNo)]").ToList())
            if (stageOfEachStep[(int)step["TaskNo"]! - 1] is not StageOfRemovedStep and var stage)
                step["Precondition"] = stage;
            else
                step.Remove();
        var steps = (JArray)table["MainMetaTaskData"]!["MetaTasks"]!;
        // The steps are stored in reverse, so a game that relied on their position in the array
        // instead of their stage would fail the tests.
        steps.Replace(new JArray(steps.Reverse()));
        return new() { ["CompressedString"] = JsonUtils.Compress($"{table}") };
    }

    /// <summary>
    /// Checks in repeatedly without moving the clock, and tries to take one chest after each
    /// check-in. The days count on across rounds: from day 40 to day 60, a second round of 30 days
    /// still has the chests of its days 18 and 30, which makes 48 gems.
    /// </summary>
    private static void CheckInAndTakeChestsUntilDay(int lastDay)
    {
        var calendar = CurrentGame.Features!.DailyCalendar;
        while (calendar.CalendarSave.TotalProgress < lastDay)
        {
            calendar.CalendarSave.CheckInToday();
            // A negative index means that no chest can be taken.
            if (calendar.GetClaimableChestIndex() is >= 0 and var chest)
                calendar.ClaimChest(chest);
        }
    }

    /// <summary>A chest contains as many gems as the number of its day.</summary>
    private static JObject CreateCalendarWithChests(params int[] days)
    {
        // The built-in JSON is shared between tests, so only a clone may be changed.
        var calendar = (JObject)RemoteFeatures.CheckInCalendar.BuiltInJson.DeepClone();
        calendar["ChestConfigList"] = new JArray(
            days.Select(day => new JObject { ["RequiredDays"] = day, ["ChestData"] = JObject.FromObject(CreateGemChestConfig(day)) })
        );
        return calendar;
    }

    /// <summary>
    /// Each tier has a single possible value, so chance cannot alter the result and exact amounts
    /// can be expected. For day 8 the values are 1, 0, 0 and 8.
    /// </summary>
    private static RandomRewardConfig CreateGemChestConfig(int amount) =>
        new()
        {
            ProbabilityTierList =
            [
                .. new[] { 1, 0, 0, amount }.Select(value => new WeightedValueTable
                {
                    GenericProbabilityList = [new() { Value = value, Percentage = 1 }],
                }),
            ],
        };

    /// <summary>The second task is completed before the change and claimed after it.</summary>
    /// <param name="newChallengeId">The id of another daily challenge that replaces today's; null for the same one.</param>
    /// <param name="claimedTasks">The tasks that the player has claimed before the change.</param>
    private static ConfigChange CreateDailyChallengeConfigChange(
        Action<List<JToken>> changeTasks,
        string expectedRewards,
        int? newChallengeId = null,
        params int[] claimedTasks
    ) =>
        new(DailyChallengeFeature.RemoteConfig)
        {
            OtherEnabledFeatures = ["DailyChallenge"],
            PlayBeforeChange = _ =>
            {
                // Task 2 is always completed, last of all. Without claimedTasks it is the only
                // one, and it stays unclaimed until after the change.
                foreach (var task in claimedTasks.Append(2))
                    DailyChallengeCheats.CompleteChallengeTask(task);
                foreach (var task in claimedTasks)
                    DailyChallengeManager.Current!.CurrentDayHandler!.ClaimTaskReward(task);
            },
            CreateNewConfig = () =>
            {
                var challenge = JObject.FromObject(DailyChallengeFeature.RemoteConfig.Value);
                foreach (var list in challenge.SelectTokens("$..TaskConfigList").ToList())
                {
                    var tasks = list.ToList();
                    changeTasks(tasks);
                    // The tasks are numbered from 1 again, so after RemoveAt(1) the former third
                    // task has number 2. Each task is copied, which allows the same one to be in
                    // the list twice.
                    list.Replace(new JArray(tasks.Select((task, i) => new JObject((JObject)task) { ["TaskID"] = i + 1 })));
                }
                if (newChallengeId != null)
                    foreach (var concept in challenge.SelectTokens("$..ConceptID").ToList())
                        concept.Replace(newChallengeId);
                return challenge;
            },
            PlayAfterChange = ClaimDailyChallengeRewards,
            ExpectedRewards = expectedRewards,
        };

    /// <summary>
    /// Claims everything, restarts and claims everything again, so a reward that could be claimed
    /// twice would raise the compared amounts.
    /// </summary>
    private static void ClaimDailyChallengeRewards(HeadlessGame game)
    {
        ClaimAllTasks();
        game.Restart(60);
        game.CloseAllPopups();
        ClaimAllTasks();

        static void ClaimAllTasks()
        {
            var party = DailyChallengeManager.Current!.CurrentDayHandler!;
            // Tasks that are not completed are tried as well; the expected rewards require that
            // they grant nothing.
            foreach (var task in party.DayConfig.GetAllTasks())
                party.ClaimTaskReward(task.TaskID);
            party.ClaimBigReward();
        }
    }

    /// <summary>Changes the board week one customer before the end of level 7. The player then plays all remaining levels.</summary>
    private static ConfigChange CreateBoardWeekConfigChange(Func<JObject> createConfig) =>
        new(RemoteFeatures.BoardWeeks)
        {
            StartDay = 6,
            PlayBeforeChange = game => StartBoardWeekAtLevel(game, eventLevel: 7),
            CreateNewConfig = createConfig,
            PlayAfterChange = game =>
            {
                EnterBoardWeek(game);
                var (turn, open) = (CurrentGame.ShownBoard!.EventEntity!, new List<CustomerTask>());
                while (!turn.IsAllLevelsCompleted)
                {
                    // This must be a copy, because serving a customer changes the active tasks.
                    // After the loop it holds those from just before the last one was served.
                    open = [.. turn.BoardTask.ActiveTasks];
                    game.PutItemsForNextTaskOnBoard();
                    game.RunFor(1.5f);
                    game.Tap("DoneButton");
                    game.CloseAllPopups();
                }
                // No new customer comes after the last level.
                Assert.Empty(turn.BoardTask.ActiveTasks.Except(open));
            },
            // Eleven of the gems were items on the event's board.
            ExpectedRewards = $"{GemRewardKey}: 61, Booster 2_0: 2, {EnergyChestRewardKey}: 1, {RoyalChestRewardKey}: 1",
        };

    private static void StartBoardWeekAtLevel(HeadlessGame game, int eventLevel)
    {
        EnterBoardWeek(game);
        game.CallCheat("SkipToEventLevel", $"Level={eventLevel}");
    }

    private static void EnterBoardWeek(HeadlessGame game)
    {
        BoardSceneController.Instance!.ScreenNavigator.OpenEventScreen(BoardWeekTestGame.DefaultBoardWeekId);
        // The board has to be initialized and accept input before popups are closed and cheats or
        // taps follow.
        game.RunUntil(() => CurrentGame.ShownBoard is { IsEventBoard: true, IsInitialized: true } && game.AcceptsInput);
        game.CloseAllPopups();
    }

    /// <param name="xpFactor">The factor by which the XP that customers give is multiplied.</param>
    private static JObject CreateBoardWeekFromBuiltInLevels(int[] builtInLevels, float xpFactor = 1)
    {
        var config = InMemorySaveCopier.CreateCopy(RemoteFeatures.BoardWeeks.Value);
        var week = config.Events[0];
        var (rows, customers) = (week.Levels.LevelItems, week.Tasks.TaskList);
        // The cast drops fractions: 7 XP times 0.6 gives 4.
        customers.ForEach(task => task.XP = (int)(task.XP * xpFactor));
        week.Tasks.TaskList = [];
        // Customers are gathered level by level and numbered from 1. The last argument shifts
        // their level to its new place: without level 7, level 8 moves by 6 + 1 - 8 = -1, while a
        // repeated level 7 moves by 7 + 1 - 7 = 1.
        foreach (var (index, level) in builtInLevels.Index())
        foreach (var task in customers.Where(task => task.LevelCondition == level))
            week.Tasks.TaskList.Add(new(week.Tasks.TaskList.Count + 1, task, index + 1 - level));
        // A repeated level needs a row of its own, since the total of each row is set separately
        // below.
        week.Levels.LevelItems = [.. builtInLevels.Select(level => rows[level - 1].ShallowCopy())];
        // A level needs exactly the XP that its customers give together, so serving all of them
        // completes it.
        foreach (var (index, row) in week.Levels.LevelItems.Index())
            row.TotalXP = week.Tasks.TaskList.Where(task => task.LevelCondition == index + 1).Sum(task => task.XP);
        return JObject.FromObject(config);
    }

    /// <summary>
    /// Being a record, a change can be varied using a with expression, which replaces single
    /// properties of a prepared change.
    /// </summary>
    private sealed record ConfigChange(RemoteFeature Feature)
    {
        public string[] OtherEnabledFeatures { get; init; } = [];

        /// <summary>Days after the first day of the test clock, a Wednesday.</summary>
        public int StartDay { get; init; }

        public required Action<HeadlessGame> PlayBeforeChange { get; init; }

        public required Func<JObject> CreateNewConfig { get; init; }

        /// <summary>
        /// By default nothing is played, so the expected rewards must come from the restart itself.
        /// </summary>
        public Action<HeadlessGame> PlayAfterChange { get; init; } = _ => { };

        public required string ExpectedRewards { get; init; }
    }
}
