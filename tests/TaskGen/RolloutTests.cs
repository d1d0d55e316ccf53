/*
 * Checks what a saved game keeps and what it renews when the config behind the generated tasks
 * changes between two starts. Most tests start a board at a level, note part of State, and pass an
 * edit of the JSON to Deliver, which writes the file and reopens the game. They then compare State
 * with what was noted, often after one more start or a level-up. The edit must raise a version for
 * a reset to happen, and ControlVersion decides in several tests how much of the old state
 * survives. The tests of slot migration, level looping and the first balance group work without
 * Deliver.
 */
using Newtonsoft.Json.Linq;
using Tests.EngineTests;
using Tests.TasksTests;
using static RibbonRoom.BoardTaskDifficultyType;

namespace Tests.TaskGenTests;

public sealed class RolloutTests : GeneratedGame
{
    private const string File = "defaults/default_dynamic_board_task_config.json";

    /// <summary>
    /// Receives the files that Deliver writes, so that the game finds the changed config when it
    /// reopens.
    /// </summary>
    private readonly ContentCopy _content = new();

    public override void Dispose()
    {
        // The game is taken down first, while the delivered files still exist; only then does the
        // copy go.
        base.Dispose();
        _content.Dispose();
    }

    /// <summary>
    /// The saved requirement is twice what the tables say, so a gift listed at 10 XP moves to 20.
    /// With 19 XP it is still to come, with 21 it has been passed.
    /// </summary>
    [Theory]
    [InlineData(19, true)]
    [InlineData(21, false)]
    public void AGiftOfALevelThatTookTwiceAsMuchHasMovedWithIt(int experience, bool isToCome)
    {
        StartAt(14);
        (State.LastLevelXPRequirement, Game.User.LevelXP, Game.User.ComingGifts) = (2 * Handler.GetLevelXpRequirement(), experience, null);
        // The list holds one reward, so a count of one means that it is still ahead and a count of
        // zero that it lies behind.
        var gifts = Game.User.GetUpcomingRegularRewards(new() { RegularRewards = [new() { RequiredXP = 10 }] });
        Assert.Equal(isToCome, gifts.Count == 1);
    }

    /// <summary>
    /// "$" selects the root of the config, so the same test body can raise a version for everybody
    /// or only for the second tier of level 9. The last column raises ControlVersion as well.
    /// </summary>
    [Theory]
    [InlineData("$", "GlobalResetTasksVersion", false)]
    [InlineData("$", "GlobalResetTasksVersion", true)]
    [InlineData("BoardTaskLevelConfigList[?(@.Level == 9)].TierConfigs[1]", "ResetTasksVersion", false)]
    [InlineData("BoardTaskLevelConfigList[?(@.Level == 9)].TierConfigs[1]", "PurgeLevelVersion", false)]
    public void A_raised_version_replaces_the_tasks_at_the_next_start_and_not_at_the_one_after(
        string path,
        string version,
        bool isNewRevision
    )
    {
        // This start matters for the path of the tier rows: they touch level 9 alone, and a reset
        // there must reach a player who is on that level.
        StartAt(9, "20_4");
        var before = SlotTasks.ConvertAll(task => task.TaskNo);
        (State.BackupTaskCount, State.BackupRefillDurationIndex) = (99, 2);
        // A zero here makes the later check mean something: the start with the new tables has to
        // write the requirement again.
        if (isNewRevision)
            State.LastLevelXPRequirement = 0;
        Deliver(config => (config.SelectToken(path)![version], config["ControlVersion"]) = (1, isNewRevision ? 1 : 0));
        var replaced = SlotTasks.ConvertAll(task => task.TaskNo);
        // Except leaves only numbers that were not there before, so four means that each slot got
        // another task.
        Assert.Equal(4, replaced.Except(before).Count());
        // The values 99 and 2 are easy to recognise. A reset alone leaves them as they are;
        // together with a raised ControlVersion the backups begin again at the tier's own count
        // and the first refill step.
        Assert.Equal(
            isNewRevision ? (Handler.CurrentTierConfig!.BackupTaskCount, 0) : (99, 2),
            (State.BackupTaskCount, State.BackupRefillDurationIndex)
        );
        Assert.NotEqual(0, State.LastLevelXPRequirement);
        AssertEveryTaskHasACard();

        // The same config is read again here. The version has been applied by now, so the tasks
        // must stay, in the same order.
        Reopen();
        Assert.Equal(replaced, SlotTasks.Select(task => task.TaskNo));
    }

    /// <summary>What they ask for may be given no more. Nobody else would ever ask for the new sets.</summary>
    [Theory]
    [InlineData(1, "87", "86_2")]
    [InlineData(1, "86", "87_3")]
    [InlineData(1, "8", "")]
    [InlineData(0, "8", "86_2 87_3 86_4 87_2")]
    public void AResetEndsTheIntrosThatTheTablesNoLongerHave(int version, string withdrawn, string left)
    {
        // Level 7 introduces sets 86 and 87 with three tasks: one asks for 86_2, one for 87_3, and
        // the last for 86_4 and 87_2 together. Taking away either set therefore removes the last
        // task too, which is why only one goal is left in the first two rows.
        StartAt(7, "80_4", "85_1");
        Deliver(config =>
        {
            // Version 0 asks for no reset, so in the last row all introductions stay although the
            // tables have lost them.
            config["GlobalResetTasksVersion"] = version;
            // The list is needed because task.Remove changes the arrays that SelectTokens would
            // still be walking through.
            foreach (var task in config.SelectTokens("StaticLevelConfigs[*].StaticTasks[*]").ToList())
                if (task["Goals"]!.Any(goal => $"{goal["ItemSet"]}".StartsWith(withdrawn)))
                    task.Remove();
        });
        // The introduction on the strip comes first and those that wait in batches follow, which
        // gives the order of the expected string.
        var intros = State
            .ActiveTasks.FindAll(task => task.IsStaticTask)
            .Concat(State.PendingIntroBatches.SelectMany(batch => batch.Tasks!));
        Assert.Equal(left, string.Join(' ', intros.SelectMany(task => task.Goals!).Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}")));
        // The sets are released only when no introduction is left. While even one remains, both
        // stay barred, also the set that nobody introduces any more.
        Assert.Equal(left == "" ? [86, 87] : [], State.UnlockedItemSetIds);
        AssertEveryTaskHasACard();
    }

    [Theory]
    [InlineData("$", "GlobalResetCountdownVersion", false)]
    [InlineData("$", "GlobalResetCountdownVersion", true)]
    [InlineData("BoardTaskLevelConfigList[?(@.Level == 9)].TierConfigs[1]", "ResetCountdownVersion", false)]
    public void ARaisedVersionWakesTheSlotsThatRestAndLeavesTheTasks(string path, string version, bool isNewRevision)
    {
        StartAt(9, "20_4");
        // Without a backup the claim must put the Hard slot to rest, which gives the reset
        // something to wake.
        State.BackupTaskCount = 0;
        Serve(SlotTasks.Find(task => task.Difficulty == Hard)!);
        Assert.Single(State.SlotCooldowns);
        // Taken after the claim, so it holds the three tasks that are left.
        var before = SlotTasks.ConvertAll(task => task.TaskNo);
        State.BackupTaskCount = 2;
        Deliver(config => (config.SelectToken(path)![version], config["ControlVersion"]) = (1, isNewRevision ? 1 : 0));
        Assert.Empty(State.SlotCooldowns);
        // Four tasks, three of them known: the resting slot got a new customer and nobody else was
        // replaced.
        Assert.Equal((4, 3), (SlotTasks.Count, SlotTasks.Count(task => before.Contains(task.TaskNo))));
    }

    /// <summary>A reset alone sets right what the tables say of the level that she plays.</summary>
    [Theory]
    [InlineData("GlobalResetTasksVersion", true)]
    [InlineData("GlobalResetCountdownVersion", true)]
    [InlineData("GlobalResetTasksVersion", false)]
    public void WhatALevelTakesInNewTablesBeginsWithTheNextLevel(string version, bool isNewRevision)
    {
        StartAt(9, "20_4");
        // Four times the old requirement cannot be mistaken for it, whichever of the two is in
        // force.
        var (before, after) = (State.LastLevelXPRequirement, 4 * State.LastLevelXPRequirement);
        Deliver(config =>
        {
            // Each range of each level gets the same number, so the outcome depends neither on the
            // rating nor on the level reached.
            foreach (var range in config.SelectTokens("LevelXpConfigs[*].XpRanges[*]"))
                range["XP"] = after;
            (config[version], config["ControlVersion"]) = (1, isNewRevision ? 1 : 0);
        });
        // With a raised ControlVersion the level in play keeps the requirement it began with.
        // Without it the reset writes the new one at once.
        Assert.Equal(isNewRevision ? before : after, State.LastLevelXPRequirement);
        // One XP short, so the next customer completes the level, and from level 10 on the new
        // number holds in all rows.
        Game.User.LevelXP = State.LastLevelXPRequirement - 1;
        Serve(SlotTasks[0]);
        Assert.Equal((10, after), (Game.User.Level, State.LastLevelXPRequirement));
    }

    /// <summary>Her rating has brought her there. In new tables she has none to reset yet.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoMeetsHerTierAsAllTasksAreResetHasHersReplacedAtTheNextStart(bool isNewRevision)
    {
        StartAt(9, "20_4");
        var before = SlotTasks.ConvertAll(task => task.TaskNo);
        // With no applied versions on record, the tier counts as one just met, and the start
        // inside Deliver replaces nothing in either row.
        State.AppliedResetTasksVersions.Clear();
        Deliver(config => (config["GlobalResetTasksVersion"], config["ControlVersion"]) = (1, isNewRevision ? 1 : 0));
        Assert.Equal(before, SlotTasks.Select(task => task.TaskNo));
        // The first round shows the delayed effect: all four tasks go if ControlVersion stayed 0,
        // and all four stay if it rose. The second round shows that another start changes nothing
        // about that.
        for (var start = 0; start < 2; start++)
        {
            Reopen();
            Assert.Equal(isNewRevision ? 4 : 0, SlotTasks.Count(task => before.Contains(task.TaskNo)));
        }
    }

    /// <summary>Past the last level that has numbers of its own, a player comes back to those she had.</summary>
    [Fact]
    public void AResetThatWaitsAtTheNextLevelTakesTheCardsAlong()
    {
        StartAt(9, "20_4");
        Deliver(config => config.SelectToken("BoardTaskLevelConfigList[?(@.Level == 10)].TierConfigs[1]")!["ResetTasksVersion"] = 1);
        // The key joins a level with the lowest rating of a tier, here the tier in use at level 9.
        // Recording 0 for level 10 leaves its version 1 still to be applied, as for a player who
        // has been there before.
        State.AppliedResetTasksVersions[$"10_{Handler.CurrentTierConfig!.MinTaskRating}"] = 0;
        var before = SlotTasks.ConvertAll(task => task.TaskNo);
        Game.User.LevelXP = State.LastLevelXPRequirement - 1;
        // This claim completes level 9, and the waiting reset is applied during the level-up
        // instead of at a start.
        Serve(SlotTasks[0]);
        Assert.Equal((10, 4), (Game.User.Level, SlotTasks.Count));
        // A claim alone would replace one task. None of the four may remain, so the reset has
        // reached those that were not served.
        Assert.DoesNotContain(SlotTasks, task => before.Contains(task.TaskNo));
        AssertEveryTaskHasACard();
    }

    [Fact]
    public void BelowTheFirstRowThereAreCustomersAndTheLevelTableSaysWhatALevelTakes()
    {
        StartAt(9, "20_4");
        Deliver(config =>
        {
            // Both tables now begin at level 12, three levels above the player.
            foreach (var table in (string[])["BoardTaskLevelConfigList", "LevelXpConfigs"])
                config[table] = new JArray(config[table]!.Where(row => (int)row["Level"]! >= 12));
            config["GlobalResetTasksVersion"] = 1;
        });
        // The lowest task row steps in for level 9, but the XP requirement has no such substitute
        // and comes out as 0.
        Assert.Equal((12, 0), (Handler.CurrentLevelConfig!.Level, Handler.GetLevelXpRequirement()));
        Assert.Equal(Handler.TotalSlotCount, SlotTasks.Count);
    }

    [Fact]
    public void SlotsCanAimAtListedValuesInTurn()
    {
        StartAt(9, "20_4");
        Deliver(config =>
        {
            var tier = config.SelectToken("BoardTaskLevelConfigList[?(@.Level == 9)].TierConfigs[1]")!;
            // Without a raised version the old tasks would stay, and none of them was made for the
            // listed values.
            tier["ResetTasksVersion"] = 1;
            foreach (var slots in tier["TaskTypes"]!)
                (slots["IsRandom"], slots["CustomGemList"], slots["CustomGemTolerance"]) = (false, new JArray(12, 40), 0.3);
        });
        // Each difficulty begins the list anew: the two Easy slots take 12 and 40, then Medium and
        // Hard take 12 each. A tolerance of 0.3 allows 8.4 to 15.6 gems for 12, and 28 to 52 for
        // 40.
        int[] targets = [12, 40, 12, 12];
        Assert.Equal([Easy, Easy, Medium, Hard], SlotTasks.Select(task => task.Difficulty));
        Assert.All(SlotTasks.Zip(targets), pair => Assert.InRange(pair.First.GemValue / pair.Second, 0.7f, 1.3f));
    }

    [Fact]
    public void A_new_xp_requirement_keeps_the_share_of_the_level_that_was_done()
    {
        StartAt(9, "20_4");
        // The total is read before the level XP is set to 30, so the comparison at the end counts
        // only what the conversion adds.
        var (requirement, total) = (State.LastLevelXPRequirement, Game.User.TotalXP);
        Game.User.LevelXP = 30;
        Game.Board.Save();
        Deliver(config =>
        {
            // The requirement of level 9 doubles, so 30 XP must become 60 to stay the same share.
            // The total grows by the 30 added.
            config.SelectToken("LevelXpConfigs[?(@.Level == 9)].XpRanges[1]")!["XP"] = 2 * requirement;
            (config["GlobalXpRolloutVersion"], config["GroupId"]) = (1, 3);
        });
        Assert.Equal(3, State.CurrentGroupId);

        Assert.Equal((60, total + 30, 2 * requirement), (Game.User.LevelXP, Game.User.TotalXP, State.LastLevelXPRequirement));
    }

    [Fact]
    public void Tasks_and_cooldowns_move_to_the_nearest_slots_of_a_new_tier()
    {
        var tier = new TaskTierConfig
        {
            TaskTypes =
            [
                new()
                {
                    DifficultyType = Easy,
                    SlotCount = 2,
                    // What aims at a list has no range.
                    GemMin = 900,
                    GemMax = 999,
                    IsRandom = false,
                    CustomGemList = [10, 0],
                    CooldownSecond = 180,
                },
                new()
                {
                    DifficultyType = Hard,
                    SlotCount = 1,
                    GemMin = 30,
                    GemMax = 50,
                    CooldownSecond = 600,
                },
            ],
        };
        var state = new BoardTaskEntity();
        state.ActiveTasks.AddRange(
            new[] { 40, 9, 5, 8 }.Select(gems => new BoardTaskItem { BoardTaskType = BoardTaskType.GemIndex, GemValue = gems })
        );
        // Four tasks meet three slots. The one left over is kept as an orphan instead of being
        // dropped. The check names difficulties only, so it does not show which gem value went
        // where.
        TaskSlotMigration.MoveToNewSlots(state, tier);
        Assert.Equal(
            ["orphan", "Hard", "Easy", "Easy"],
            state.ActiveTasks.Select(task => task.IsOrphanTask ? "orphan" : $"{task.Difficulty}")
        );

        // Both rests began 240 seconds ago, and their new ends are counted from that start with
        // the cooldown of the new slot.
        long start = DateUtils.GetCurrentMilliseconds() - 240_000;
        state = new()
        {
            SlotCooldowns =
            [
                new()
                {
                    StartTime = start,
                    GemMin = 35,
                    GemMax = 60,
                },
                new()
                {
                    StartTime = start,
                    GemMin = 2,
                    GemMax = 4,
                },
            ],
        };
        // The range 35 to 60 is nearest to Hard, whose 600 seconds leave 360 to go. The range 2 to
        // 4 goes to Easy, whose 180 seconds were over a minute ago, so that rest is dropped.
        TaskSlotMigration.MoveToNewSlots(state, tier);
        Assert.Equal([(Hard, start + 600_000)], state.SlotCooldowns.Select(cooldown => (cooldown.Difficulty, cooldown.EndTime)));

        // Of what early versions saved only the end is known.
        long now = start + 240_000;
        state.SlotCooldowns = [new() { EndTime = now }, new() { EndTime = now + 1, GemMin = 1 }];
        TaskSlotMigration.MoveToNewSlots(state, tier);
        // The cooldown that is kept ends 180 seconds, the Easy duration, after the saved end of
        // the first entry. The second has a GemMin but no start and is not carried over.
        Assert.Equal([(Easy, now + 180_000)], state.SlotCooldowns.Select(cooldown => (cooldown.Difficulty, cooldown.EndTime)));
    }

    /// <summary>
    /// The loop from 20 to 29 has ten levels. Level 29 is still inside, 30 is the first past it and
    /// becomes 20, and 41 lies 21 above the start, so it lands one step in, at 21.
    /// </summary>
    [Theory]
    [InlineData(29, 29)]
    [InlineData(30, 20)]
    [InlineData(41, 21)]
    public void Levels_past_the_loop_begin_it_again(int level, int wrapped) =>
        Assert.Equal(wrapped, new DynamicBoardTaskConfig { LevelLoopStart = 20, LevelLoopEnd = 29 }.GetLoopedLevel(level));

    [Fact]
    public void Generation_can_be_switched_off_and_on_again_without_the_strip_running_dry()
    {
        StartAt(9, "20_4");
        Deliver(config => config["Enabled"] = false);
        // Generated tasks leave at once, and the strip falls back on tasks whose level condition
        // is 8 or 9.
        Assert.Empty(SlotTasks);
        Assert.All(State.GetActiveTasksInStripPlaces(), task => Assert.InRange(task.LevelCondition, 8, 9));

        Deliver(config => config["Enabled"] = true);
        // Generated tasks do not return with the config alone; customers are served, lowest number
        // first, until DynamicTaskEnabled turns true. The cap of 30 ends the loop if that never
        // happens, and the count below then fails. MinBy gives null on an empty strip, so somebody
        // has to be there each time.
        for (int served = 0; served < 30 && !State.DynamicTaskEnabled; served++)
            Serve(State.GetActiveTasksInStripPlaces().MinBy(task => task.TaskNo)!);
        Game.RunFrames(10, 0.1f);

        Assert.Equal(Handler.TotalSlotCount, SlotTasks.Count);
        AssertEveryTaskHasACard();
    }

    [Theory]
    [InlineData(3)]
    [InlineData(9)]
    public void A_first_balance_group_repairs_the_xp_and_then_fills_the_strip(int level)
    {
        Game.StartAt(level);
        // A saved group of -1 together with a total far beyond the level makes the next start
        // repair the XP.
        Game.User.BalanceTestEntity = new() { SavedGroup = -1 };
        Game.User.TotalXP = 100_000;
        Game.Board.Save();
        Reopen();
        Game.RunFrames(30, 0.1f);

        Assert.False(Game.Master.IsRolloutXpFixPending);
        // The total is brought down to the last point that still belongs to the level: one below
        // the upper end of its range.
        Assert.Equal(Game.Board.LevelData.GetTotalXPRangeOfLevel(level)[1] - 1, Game.User.TotalXP);
        Assert.InRange(State.GetActiveTasksInStripPlaces().Count, 3, 5);
        AssertEveryTaskHasACard();
        // A strip that merely looks full is not enough; its first customer must also be servable.
        Serve(State.GetActiveTasksInStripPlaces()[0]);
    }

    /// <summary>
    /// Applies a change to the parsed config, writes it and restarts, so the new tables are already
    /// in force when this returns. What a test wants to compare must be read before the call.
    /// </summary>
    private void Deliver(Action<JObject> change)
    {
        var config = JObject.Parse(Assets.ReadText(File));
        change(config);
        _content.Write(File, config.ToString());
        Reopen();
    }
}
