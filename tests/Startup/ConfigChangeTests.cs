/*
 * Changes the configuration while a player is in the middle of something and checks that she is
 * paid what she was promised. Each row of Table is a Change: Begin leads her into the middle,
 * Numbers builds the new configuration, PlayOn finishes, and Paid is the expected gain as text.
 * The main theory takes each row through the same order: start, begin, save, count, publish,
 * restart, play on, count, and restart once more to see that nothing is paid twice. The helpers
 * below the tests drive the game or derive new configurations from the current or built-in ones.
 */
using Newtonsoft.Json.Linq;
using Tests.BoardWeeksTests;
using Tests.RewardsTests;

namespace Tests.StartupTests;

/// <summary>The owner publishes other numbers while a player is in the middle: she plays to the end, and is paid what she was promised.</summary>
public sealed class OtherNumbersTests : IDisposable
{
    /// <summary>
    /// Stands in the place of a stage for a step that MakeoversIn removes.
    /// </summary>
    private const int Gone = 0;

    /// <summary>
    /// The table is built once, before a game runs. Whatever reads CurrentGame is therefore wrapped
    /// in a delegate and evaluated only within the test.
    /// </summary>
    private static readonly Dictionary<string, Change> Table = new()
    {
        ["a makeover loses its last step"] = new(RemoteFeatures.MetaTasks)
        {
            Begin = _ => MakeOver(upTo: 5),
            Numbers = () => MakeoversIn(1, 2, 3, 4, 5, 6, 7, 8, 9, Gone),
            PlayOn = _ => FinishMakeover(),
            Paid = "Collectable 61_1: 40, Collectable 62_1: 9",
        },
        ["a makeover loses the only step that was left"] = new(RemoteFeatures.MetaTasks)
        {
            Begin = _ => MakeOver(upTo: 9),
            Numbers = () => MakeoversIn(1, 2, 3, 4, 5, 6, 7, 8, 9, Gone),
            Paid = "Collectable 61_1: 25, Collectable 62_1: 8",
        },
        ["a makeover loses its last step, and another order had brought her the one before it early"] = new(RemoteFeatures.MetaTasks)
        {
            Begin = _ =>
            {
                // Step 9 is done while 6 to 8 are still open. Once step 10 goes, the last step is
                // one she has already done. The row has no PlayOn, so the reward must come with
                // the restart alone.
                MakeOver(upTo: 5);
                Do(CurrentGame.MainBoardData.MetaData.FindTask(1, 9)!);
            },
            Numbers = () => MakeoversIn(1, 2, 3, 4, 5, 6, 7, 8, 9, Gone),
            Paid = "Collectable 61_1: 40, Collectable 62_1: 9",
        },
        ["a makeover loses a step in its middle"] = new(RemoteFeatures.MetaTasks)
        {
            Begin = _ => MakeOver(upTo: 5),
            Numbers = () => MakeoversIn(1, 2, 3, 4, 5, 6, Gone, 8, 9, 10),
            PlayOn = _ => FinishMakeover(),
            Paid = "Collectable 61_1: 40, Collectable 62_1: 9",
        },
        ["the first step of a makeover becomes the last but one"] = new(RemoteFeatures.MetaTasks)
        {
            Begin = _ => MakeOver(upTo: 5),
            Numbers = () => MakeoversIn(9, 1, 2, 3, 4, 5, 6, 7, 8, 10),
            PlayOn = _ => FinishMakeover(),
            Paid = "Collectable 61_1: 40, Collectable 62_1: 9",
        },
        ["a chest of the calendar that she has taken goes"] = new(RemoteFeatures.Calendar)
        {
            Begin = _ => CheckIn(upTo: 19),
            Numbers = () => ChestsAfter(8, 30),
            PlayOn = _ => CheckIn(upTo: 30),
            Paid = "Collectable 62_1: 30",
        },
        ["another chest comes before those that she has taken"] = new(RemoteFeatures.Calendar)
        {
            Begin = _ => CheckIn(upTo: 19),
            Numbers = () => ChestsAfter(3, 8, 18, 30),
            PlayOn = _ => CheckIn(upTo: 30),
            Paid = "Collectable 62_1: 30",
        },
        ["there was nothing in the calendar's chests as her round began"] = new(RemoteFeatures.Calendar)
        {
            Begin = _ =>
            {
                // The saved chests keep their days but lose their contents, so the contents have
                // to come from the new configuration: 8 + 18 = 26 gems on the way to day 18.
                CheckIn(upTo: 3);
                CurrentGame.Features!.DailyCalendarHandler.CalendarSave.ChestEntity.Chests =
                [
                    new() { RequiredDays = 8 },
                    new() { RequiredDays = 18 },
                ];
            },
            Numbers = () => ChestsAfter(8, 18, 30),
            PlayOn = _ => CheckIn(upTo: 18),
            Paid = "Collectable 62_1: 26",
        },
        ["the calendar gets longer in her second round"] = new(RemoteFeatures.Calendar)
        {
            Begin = _ => CheckIn(upTo: 40),
            Numbers = () => ChestsAfter(8, 18, 60),
            PlayOn = _ => CheckIn(upTo: 60),
            Paid = "Collectable 62_1: 48",
        },
        // Its jobs follow the plans: what is ready pays what has that number now.
        ["today's party loses a job"] = WithJobs(jobs => jobs.RemoveAt(1), paid: "Collectable 62_1: 1"),
        ["the jobs of today's party get other numbers"] = WithJobs(jobs => jobs.Reverse(), paid: "Collectable 62_1: 1"),
        ["the jobs of today's party ask for no more than she has done"] = WithJobs(
            jobs => jobs.ForEach(job => job["RewardData"]!["NeededPoint"] = 1),
            paid: "Collectable 61_1: 10"
        ) with
        {
            Begin = _ => DailyChallengeManager.Current!.CurrentDay!.OnEnergySpent(-1),
        },
        ["today's party gets another job as its big reward waits"] = WithJobs(
            jobs => jobs.Add(jobs[0]),
            paid: "Collectable 62_1: 2, Booster 3_0: 1, Item 3023_1: 1, Item 3023_2: 1",
            claimed: [1, 2, 3, 4]
        ) with
        {
            PlayOn = game =>
            {
                // Claims are tried both before and after job 5 is completed. The expected text
                // covers the two together, so a big reward paid twice would show.
                ClaimAll(game);
                DailyChallengeCheats.CompleteChallengeTask(5);
                ClaimAll(game);
            },
        },
        ["there is another party today"] = WithJobs(
            jobs => jobs.Reverse(),
            paid: "Collectable 61_1: 10",
            party: FeatureIDs.DailyChallengeDisco
        ),
        ["the levels of a board week get shorter"] = InTheGarden(() => GardenOf([1, 2, 3, 4, 5, 6, 7, 8], share: 0.6f)),
        ["a board week loses a level"] = InTheGarden(() => GardenOf([1, 2, 3, 4, 5, 6, 8])),
        ["a board week gets another level"] = InTheGarden(() => GardenOf([1, 2, 3, 4, 5, 6, 7, 7, 8])),
        ["a board week loses the last level, which began in an older version"] = InTheGarden(() => GardenOf([1, 2, 3, 4, 5, 6, 8])) with
        {
            Begin = game =>
            {
                // She starts at level 8 instead of 7, and her save is stripped of its chests, so
                // it no longer holds a promise that the game could look up.
                JoinGarden(game, level: 8);
                CurrentGame.Player!.GetEventEntity(EventPlay.Index)!.Chests = [];
            },
            Paid = "Collectable 62_1: 51, Booster 2_0: 2, Item 130_1: 1",
        },
    };

    private readonly HeadlessGame _game = new(isDeveloper: true);

    /// <summary>
    /// Only the names are handed to xUnit, which can list each as a case of its own; the delegates
    /// of a row could not be serialized. The test finds the row again by its name.
    /// </summary>
    public static TheoryData<string> Changes => [.. Table.Keys];

    public void Dispose() => _game.Dispose();

    [Theory]
    [MemberData(nameof(Changes))]
    public void SheGoesOnAndGetsWhatWasPromised(string name)
    {
        var change = Table[name];
        HeadlessEngine.EnableFeatures(change.AlsoRuns);
        // Published before the start, so that the calendar begins with these chests and not with
        // the built-in ones.
        _game.StartFakeServices().PublishFeature(RemoteFeatures.Calendar.Key, ChestsAfter(8, 18, 30));
        _game.ReturnAt(12, change.Day * 86400);
        _game.ComeHomeTo(() => false);
        change.Begin(_game);
        // The restart below resumes from the save, so what Begin did must be in it.
        EventBusRaiser.SaveBoard();
        // Counted after Begin, so its own rewards stay out, and before the restart, so that
        // whatever the restart pays is included.
        var before = PlayersOwn.Count(_game.User);

        _game.Services!.PublishFeature(change.Feature.Key, change.Numbers());
        _game.Restart(60);
        _game.ListenFor(() => false);
        _game.ComeHomeTo(() => false);
        change.PlayOn(_game);
        // What steps cost is no matter here.
        var paid = _game.User.Since(before).Where(own => own.Key != "Collectable 63_1");
        // Compared as one text, so a missing reward, an additional one or another amount fails
        // alike.
        Assert.Equal(change.Paid, string.Join(", ", paid.Select(own => $"{own.Key}: {own.Value}")));

        // Once.
        before = PlayersOwn.Count(_game.User);
        // The count was taken again after PlayOn, so a reward that is paid anew on a later start
        // would show here.
        _game.Restart(60);
        _game.ListenFor(() => false);
        Assert.Equal(before, PlayersOwn.Count(_game.User));
    }

    /// <summary>The built-in chests stand in for the owner's, until she has taken one of them.</summary>
    [Theory]
    [InlineData(7, 5)]
    [InlineData(8, 8)]
    public void ACalendarThatBeganWithoutTheOwnersChestsTakesThemUp(int checkIns, int firstChest)
    {
        var services = _game.StartFakeServices();
        services.PublishFeature(RemoteFeatures.Calendar.Key, ChestsAfter(5, 18));
        // The server does not answer during the first start, so the calendar begins with the
        // built-in chests although others are published.
        services.ConfigurationState = ServiceState.Silent;
        _game.ReturnAt(12);
        _game.ComeHomeTo(() => false);
        CheckIn(checkIns);
        services.ConfigurationState = ServiceState.Well;
        _game.Restart(60);
        _game.ComeHomeTo(() => false);
        // After 7 check-ins no built-in chest has been taken, so the published one at 5 days comes
        // first. After 8 she has taken the built-in chest at 8 days, and that list stays.
        Assert.Equal(firstChest, CurrentGame.Features!.DailyCalendarHandler.CurrentChests[0].RequiredDays);
    }

    /// <summary>
    /// Goes on after the last completed step up to and including the given one; it does nothing if
    /// she is already past it.
    /// </summary>
    private static void MakeOver(int upTo)
    {
        for (var number = CurrentGame.Player!.Meta.GetLastCompletedTaskNo() + 1; number <= upTo; number++)
            Do(CurrentGame.MainBoardData.MetaData.FindTask(1, number)!);
    }

    /// <summary>
    /// The active steps are asked for again after each one, since completing a step can open the
    /// next. It ends when none is active.
    /// </summary>
    private static void FinishMakeover()
    {
        while (CurrentGame.MainBoardData.MetaData.GetActiveTasks(CurrentGame.Player!.Meta) is [var next, ..])
            Do(next);
    }

    private static void Do(MetaTask step)
    {
        // Refilled before each step, so that its price cannot stop her.
        CurrentGame.Player!.User.Coin = 9999;
        CurrentGame.Home!.CharacterStage.CompleteAndPayTask(step, 0);
    }

    /// <summary>Stages alone tell the order: the steps are listed the other way round.</summary>
    /// <param name="stages">At which each step comes.</param>
    private static JObject MakeoversIn(params int[] stages)
    {
        // The position in the argument is the step's number, the value its new stage. With (9, 1,
        // 2, ...) step 1 comes ninth and step 2 first, while both keep their numbers. There must
        // be a stage for each number in the table.
        var table = JObject.FromObject(CurrentGame.Balance.BalanceMetaTaskConfig);
        // The path finds each object with a TaskNo, wherever it stands in the table. ToList
        // finishes the search before steps are removed from the tree.
        foreach (var step in table.SelectTokens("$..[?(@.TaskNo)]").ToList())
            if (stages[(int)step["TaskNo"]! - 1] is not Gone and var stage)
                step["Precondition"] = stage;
            else
                step.Remove();
        var steps = (JArray)table["MainMetaTaskData"]!["MetaTasks"]!;
        steps.Replace(new JArray(steps.Reverse()));
        // This feature carries its whole table as compressed text in one property.
        return new() { ["CompressedString"] = JsonUtils.Compress($"{table}") };
    }

    /// <summary>Takes all chests on the way.</summary>
    private static void CheckIn(int upTo)
    {
        var calendar = CurrentGame.Features!.DailyCalendarHandler;
        // The progress runs on through the rounds. With chests at 8, 18 and 30 days, going from 40
        // to 60 passes days 18 and 30 of the second round, which pays 18 + 30 = 48 gems.
        while (calendar.CalendarSave.TotalProgress < upTo)
        {
            calendar.CalendarSave.CheckInToday();
            // A negative index means that no chest is due. Asking after each check-in takes a
            // chest on the day it is reached.
            if (calendar.GetClaimableChestIndex() is >= 0 and var chest)
                calendar.ClaimChest(chest);
        }
    }

    /// <summary>Each holds as many gems as it asks for days.</summary>
    private static JObject ChestsAfter(params int[] days)
    {
        // Cloned, because the built-in JSON is shared by the tests. As the gems equal the days,
        // the sum paid tells which chests were taken: 26 can only be 8 and 18.
        var calendar = (JObject)RemoteFeatures.Calendar.BuiltInJson.DeepClone();
        calendar["ChestConfigList"] = new JArray(
            days.Select(day => new JObject { ["RequiredDays"] = day, ["ChestData"] = JObject.FromObject(Gems(day)) })
        );
        return calendar;
    }

    /// <summary>
    /// Each of the four lists holds a single value, so nothing is left to chance; the amount is in
    /// the last one.
    /// </summary>
    private static BalanceProbabilityMechanicModel Gems(int amount) =>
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

    /// <summary>Of today's party. The second one is ready before the change, and claimed after it, as often as she can.</summary>
    /// <param name="party">The one that the plans have by now, if it is another.</param>
    /// <param name="claimed">The jobs that she has claimed before it.</param>
    private static Change WithJobs(Action<List<JToken>> change, string paid, int? party = null, params int[] claimed) =>
        new(DailyChallengeFeature.Config)
        {
            AlsoRuns = ["DailyChallenge"],
            Begin = _ =>
            {
                // All jobs are completed first, job 2 among them. Only the listed ones are claimed
                // before the change, so by default job 2 is left ready and unclaimed.
                foreach (var job in claimed.Append(2))
                    DailyChallengeCheats.CompleteChallengeTask(job);
                foreach (var job in claimed)
                    DailyChallengeManager.Current!.CurrentDay!.ClaimTask(job);
            },
            Numbers = () =>
            {
                var challenge = JObject.FromObject(DailyChallengeFeature.Config.Value);
                // The same change is made to each job list in the configuration, so it does not
                // matter which of them today's party uses.
                foreach (var list in challenge.SelectTokens("$..TaskConfigList").ToList())
                {
                    // Adding, removing or reversing affects only this separate list; the tree gets
                    // the result with Replace.
                    var jobs = list.ToList();
                    change(jobs);
                    // Jobs are numbered from 1 by their new position: if the second is removed,
                    // the former third becomes number 2. Each is copied first, because a job that
                    // was added twice is one object and could not hold two numbers.
                    list.Replace(new JArray(jobs.Select((job, i) => new JObject((JObject)job) { ["TaskID"] = i + 1 })));
                }
                if (party != null)
                    foreach (var concept in challenge.SelectTokens("$..ConceptID").ToList())
                        concept.Replace(party);
                return challenge;
            },
            PlayOn = ClaimAll,
            Paid = paid,
        };

    /// <summary>
    /// Claims again after a restart, so that a reward which can be claimed twice would raise the
    /// total.
    /// </summary>
    private static void ClaimAll(HeadlessGame game)
    {
        Claim();
        game.Restart(60);
        game.ListenFor(() => false);
        Claim();

        static void Claim()
        {
            // Looked up on each call, since the restart in between loads the party anew.
            var party = DailyChallengeManager.Current!.CurrentDay!;
            // Tries each job without asking whether it is ready or already claimed, so the
            // expected payment also depends on the game refusing those.
            foreach (var job in party.Config.GetAllTasks())
                party.ClaimTask(job.TaskID);
            party.ClaimBigReward();
        }
    }

    /// <summary>She is one customer away from the last chest but one, and plays on to the grand prize.</summary>
    private static Change InTheGarden(Func<JObject> numbers) =>
        new(RemoteFeatures.EventBoards)
        {
            Day = 6,
            Begin = game => JoinGarden(game, level: 7),
            Numbers = numbers,
            PlayOn = game =>
            {
                EnterGarden(game);
                var (turn, open) = (CurrentGame.ShownBoard!.EventEntity!, new List<BoardTaskItem>());
                while (!turn.IsAllLevelsCompleted)
                {
                    // A copy made before she serves the customers. After the loop it holds those
                    // who were there before the last level was completed, and anyone beyond them
                    // has come too late.
                    open = [.. turn.BoardTask.ActiveTasks];
                    game.PutTaskItems();
                    game.RunFor(1.5f);
                    game.Tap("DoneButton");
                    game.ListenFor(() => false);
                }
                // Nobody comes after the last level.
                Assert.Empty(turn.BoardTask.ActiveTasks.Except(open));
            },
            // Eleven of the gems lay on its board.
            Paid = "Collectable 62_1: 61, Booster 2_0: 2, Item 121_1: 1, Item 130_1: 1",
        };

    /// <summary>The level lacks one customer.</summary>
    private static void JoinGarden(HeadlessGame game, int level)
    {
        EnterGarden(game);
        game.CallCheat("SkipToEventLevel", $"Level={level}");
    }

    private static void EnterGarden(HeadlessGame game)
    {
        // The event only requests the board. Play can go on once the board is initialized and the
        // game accepts input, which is also needed again after a restart.
        EventBus<CanvasEvents.OpenEventScreen>.Raise(new(EventPlay.Index));
        game.RunUntil(() => CurrentGame.ShownBoard is { IsEventBoard: true, IsInitialized: true } && game.AcceptsInput);
        game.ListenFor(() => false);
    }

    /// <summary>Of these levels of the usual one, each with its customers.</summary>
    private static JObject GardenOf(int[] levels, float share = 1)
    {
        // Works on a snapshot, so that the scaling below does not touch the configuration in use.
        var config = SaveSnapshot.Create(RemoteFeatures.EventBoards.Value);
        var week = config.Events[0];
        var (rows, customers) = (week.Levels.LevelItems, week.Tasks.TaskList);
        // The cast cuts off fractions: with a share of 0.6, 7 points become 4. The totals are
        // summed from these values further down.
        customers.ForEach(task => task.XP = (int)(task.XP * share));
        // Assigns a new list instead of clearing the old one, which is still needed as the source
        // of customers.
        week.Tasks.TaskList = [];
        // Customers move along with their level. In [1, 2, 3, 4, 5, 6, 8] level 8 has index 6, so
        // its customers are shifted by 7 - 8 = -1. A level that is listed twice gets its customers
        // twice, numbered on without gaps.
        foreach (var (index, level) in levels.Index())
        foreach (var task in customers.Where(task => task.LevelCondition == level))
            week.Tasks.TaskList.Add(new(week.Tasks.TaskList.Count + 1, task, index + 1 - level));
        // Copies, so that a level listed twice has two rows, each with a total of its own.
        week.Levels.LevelItems = [.. levels.Select(level => rows[level - 1].ShallowCopy())];
        // Runs after all customers are placed, so that each level asks for exactly the points its
        // customers bring.
        foreach (var (index, row) in week.Levels.LevelItems.Index())
            row.TotalXP = week.Tasks.TaskList.Where(task => task.LevelCondition == index + 1).Sum(task => task.XP);
        return JObject.FromObject(config);
    }

    /// <summary>
    /// A record, so that a row made by WithJobs or InTheGarden can be varied using "with".
    /// </summary>
    private sealed record Change(RemoteFeature Feature)
    {
        public string[] AlsoRuns { get; init; } = [];

        /// <summary>From the bench's first one, a Wednesday.</summary>
        public int Day { get; init; }

        /// <summary>Leads her into the middle.</summary>
        public required Action<HeadlessGame> Begin { get; init; }

        /// <summary>
        /// Called after Begin, while the game still runs with the old configuration, from which
        /// most of the new ones are derived.
        /// </summary>
        public required Func<JObject> Numbers { get; init; }

        /// <summary>
        /// Does nothing by default: such a row expects its payment from the restart alone.
        /// </summary>
        public Action<HeadlessGame> PlayOn { get; init; } = _ => { };

        public required string Paid { get; init; }
    }
}
