/*
 * Checks the life of the customers' slots: a claim uses a backup or lets its slot rest, rests end
 * with time, and backups regrow. Other customers, who introduce a chain, collect surplus items or
 * were left without a slot, must not disturb that count. The tests write State directly, serve
 * customers, move the clock or restart, and compare SlotTasks, BackupTaskCount and SlotCooldowns.
 * The game reacts to such changes only while it runs, so frames have to pass between a change and
 * its check.
 */
using System.Text.RegularExpressions;
using Tests.TasksTests;

namespace Tests.TaskGenTests;

public sealed class SlotTests : GeneratedGame
{
    /// <summary>
    /// Looked up anew at each use, so after a claim it is another customer. It throws if no Easy
    /// slot is taken.
    /// </summary>
    private BoardTaskItem Easy => SlotTasks.First(task => task.Difficulty == BoardTaskDifficultyType.Easy);

    [Fact]
    public void A_claim_spends_a_backup_or_rests_its_slot_but_never_empties_the_strip()
    {
        StartAt(9, "20_4");
        State.BackupTaskCount = 1;
        Serve(Easy);
        // The only backup goes to the slot just claimed, so the strip stays at four and nothing
        // rests.
        Assert.Equal((4, 0, 0), (SlotTasks.Count, State.BackupTaskCount, State.SlotCooldowns.Count));

        var reports = new Heard<ReportEvents.TaskSlotCountdownChanged>();
        // Four claims without a backup: three slots go to rest, and the last customer is replaced
        // at once because the strip would otherwise be empty. Hence three reports and not four.
        for (int claims = 0; claims < 4; claims++)
            Serve(SlotTasks[0]);
        Assert.Equal((1, 3), (SlotTasks.Count, State.SlotCooldowns.Count));
        Assert.Equal(["task_claim", "task_claim", "task_claim"], reports.Select(report => report.StartReason));

        // Ten minutes end all three rests and also regrow backups.
        Game.ShiftClock(600);
        Game.Settle();
        Assert.Equal((4, 6, 3), (SlotTasks.Count, State.BackupTaskCount, reports.Count(report => report.EndReason == "timer")));
        AssertEveryTaskHasACard();

        // The next backup is under way, however far the clock is set back, until there are enough.
        Assert.InRange(State.BackupRefillEndTime - DateUtils.GetCurrentMilliseconds(), 1, 60_000);
        // With the old end time the wait would now be an hour longer; it has to be brought back to
        // at most a minute.
        Game.ShiftClock(-3600);
        Game.RunFor(0.5f);
        Assert.InRange(State.BackupRefillEndTime - DateUtils.GetCurrentMilliseconds(), 1, 60_000);
        (State.BackupTaskCount, State.BackupRefillDurationIndex, State.BackupRefillEndTime) = (
            1,
            1,
            DateUtils.GetCurrentMilliseconds() + 25_000
        );
        // One backup is there and the second is on its way, with 25 of its 40 seconds left, so 15
        // are done. The third waits with nothing of its 60. The pattern strips the markup from the
        // page.
        string page = Regex.Replace(new TaskDebugReport(Game.Board.BoardEntity, Handler).CreateReportText(), "<[^>]*>", "");
        Assert.Contains("REFILLING\n    BackupTask 1 = Done 20/20\n    BackupTask 2 = 15/40\n    BackupTask 3 = Waiting 0/60\n", page);
        // More backups than needed: the refill stops, which an end time of 0 shows.
        State.BackupTaskCount = 99;
        Game.RunFor(0.5f);
        Assert.Equal(0, State.BackupRefillEndTime);
    }

    /// <summary>
    /// The first three backups take 20, 40 and 60 seconds, so they are due 20, 60 and 120 seconds
    /// after the cooldown. That gives none after 19, one after 21 and three after 125. An hour
    /// gives 12 and no more.
    /// </summary>
    [Theory]
    [InlineData(19, 0)]
    [InlineData(21, 1)]
    [InlineData(125, 3)]
    [InlineData(3600, 12)]
    public void Time_away_refills_the_slots_and_regrows_backups_from_the_end_of_the_cooldown(int secondsAfterCooldown, int backups)
    {
        StartAt(9, "20_4");
        State.BackupTaskCount = 0;
        Serve(Easy);

        Game.Restart(3600);
        Game.RunFor(1);
        Assert.Equal(3, SlotTasks.Count);
        // How long a start takes is nobody's concern here.
        var last = Assert.Single(State.SlotCooldowns);
        // Puts the end of the rest the given time into the past. The 1.5 seconds allow for the
        // time that passes before the check.
        last.EndTime = DateUtils.GetCurrentMilliseconds() - secondsAfterCooldown * 1000 + 1500;
        // Another had rested enough long before.
        State.SlotCooldowns.Insert(0, new() { Difficulty = BoardTaskDifficultyType.Hard, EndTime = last.EndTime - 600_000 });
        // The older rest ended ten minutes earlier. If backups were counted from it, the first row
        // would not find 0.
        Game.RunUntil(() => SlotTasks.Count == 4, 2);

        Assert.Equal(backups, State.BackupTaskCount);
    }

    [Fact]
    public void A_clock_set_back_does_not_stretch_a_cooldown()
    {
        StartAt(9, "20_4");
        State.BackupTaskCount = 0;
        Serve(Easy);
        // The clock goes back ten hours, which would add as much to the rest if its saved end were
        // taken as it stands.
        Reopen(-10 * 3600);

        int seconds = Handler.FindSlotModel(BoardTaskDifficultyType.Easy)!.CooldownSecond;
        // What remains must be no more than one full cooldown and must not be over yet.
        Assert.InRange(Assert.Single(State.SlotCooldowns).EndTime - DateUtils.GetCurrentMilliseconds(), 1, seconds * 1000);

        // Nor the wait for a backup.
        (State.BackupTaskCount, State.BackupRefillEndTime) = (1, DateUtils.GetCurrentMilliseconds() + 36_000_000);
        // Backups do not grow while a slot rests, so the rest is removed before the wait for a
        // backup is looked at.
        State.SlotCooldowns.Clear();
        Reopen();
        // Zero means that no refill is running, so the end must be set and lie within a minute.
        Game.RunUntil(() => State.BackupRefillEndTime is > 0 and var end && end <= DateUtils.GetCurrentMilliseconds() + 60_000, 6);
    }

    [Fact]
    public void A_crash_during_a_level_up_leaves_the_slots_full_at_the_new_level()
    {
        StartAt(11, "20_4");
        // One XP short, so the next claim completes the level.
        Game.User.LevelXP = State.LastLevelXPRequirement - 1;
        var card = Game.Cards.Single(card => card.BoardTaskItem == Easy);
        Game.Supply(card);
        Game.PressDone(card);
        // Long enough for the level-up to begin and too short for it to finish; the flag checked
        // next proves that the crash falls in between.
        Game.RunFor(1);
        Assert.True(State.PendingLevelUpTaskGeneration);
        Game.CrashAndStart();
        Game.RunFrames(30, 0.1f);

        Assert.Equal((12, 4, false), (Game.User.Level, SlotTasks.Count, State.PendingLevelUpTaskGeneration));
        // The requirement must already be that of level 12, so the interrupted step was completed
        // at the start and not skipped.
        Assert.Equal(Handler.GetLevelXpRequirement(12, 1000), State.LastLevelXPRequirement);
        AssertEveryTaskHasACard();
    }

    [Fact]
    public void New_sets_stay_barred_until_the_last_task_that_introduces_them_is_claimed()
    {
        StartAt(7, "80_4", "85_1");
        var intro = Handler.Config!.StaticLevelConfigs!.Single(entry => entry.Level == 7);
        // Goes through the introductions in the order of the config. Only one of them is on the
        // strip at a time, and until the last is claimed no slot may ask for set 86 or 87.
        foreach (var expected in intro.StaticTasks!)
        {
            Assert.DoesNotContain(SlotTasks.SelectMany(task => task.GetSingleItemGoals()), goal => goal.ItemSet is 86 or 87);
            Assert.Empty(State.UnlockedItemSetIds);
            var shown = State.ActiveTasks.Single(task => task.IsStaticTask);
            Assert.Equal(expected.TaskNo, shown.TaskNo);
            Serve(shown);
        }
        // Customers who introduce something do not count towards the tasks of the level.
        Assert.Equal(0, State.CurrentLevelTaskCount);
        Reopen();

        Assert.Equal([86, 87], State.UnlockedItemSetIds);
        Assert.DoesNotContain(State.ActiveTasks, task => task.IsStaticTask);
    }

    /// <summary>Nobody asks any more for what the player has traded in, and what her visit would have brought comes all the same.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnIntroductionThatHasOutlivedItsItemsIsOver(bool isFoundAtStart)
    {
        StartAt(7, "80_4", "85_1");
        var shown = State.ActiveTasks.Single(task => task.IsStaticTask);
        var waiting = Assert.Single(State.PendingIntroBatches).Tasks!;
        Assert.NotEmpty(waiting);
        // Gives the waiting introductions goals whose set id lies in the archived range, so none
        // of them has anything left to introduce.
        waiting.ForEach(task => task.SetGoals([new(ItemChainManager.ARCHIVED_ID_OFFSET + 11, 2, 1)]));
        if (isFoundAtStart)
        {
            // Here the one on the strip is affected as well, and the start has to clear them all.
            // In the other case she is served normally, and those behind her are found to be over
            // afterwards.
            shown.SetGoals([new(ItemChainManager.ARCHIVED_ID_OFFSET + 11, 2, 1)]);
            Game.Board.Save();
            Reopen();
        }
        else
        {
            // Who pays no coins leaves with the last thing that she gives.
            (shown.CoinReward, shown.ExtraItems) = (0, [new() { SetIDLevel = "11_2" }]);
            var card = Game.Cards.Single(card => card.BoardTaskItem == shown);
            Game.Supply(card);
            Game.PressDone(card);
            Game.RunFor(4);
            // Her card has to go although she pays no coins, and before the game is given time to
            // settle.
            Assert.DoesNotContain(Game.Cards, other => ReferenceEquals(other, card));
            Game.Settle();
            Game.RunFor(1);
        }
        Assert.Equal([86, 87], State.UnlockedItemSetIds);
        Assert.DoesNotContain(State.ActiveTasks, task => task.IsStaticTask);
        AssertEveryTaskHasACard();

        // Two levels may have something to introduce at once.
        foreach (var level in (int[])[8, 9])
            State.PendingIntroBatches.Add(new() { Level = level, Tasks = [new() { TaskNo = level, Goals = [new(11, 3, 1)] }] });
        // Both batches send their first customer at once; one does not wait for the other.
        Game.RunFor(0.5f);
        Assert.Equal([8, 9], State.ActiveTasks.FindAll(task => task.IsStaticTask).Select(task => task.IntroBatchLevel));
    }

    [Fact]
    public void Surplus_items_at_the_top_of_their_chain_bring_one_customer_for_them()
    {
        StartAt(9, "20_4");
        // All customers now ask for 12_3, so an 11_9 is of use to none of them.
        State.ActiveTasks.ForEach(task => task.SetGoals([new(12, 3, 1)]));
        // A single spare item on the board is not enough to bring anybody.
        Game.PutItem("11_9", 0, 5);
        Game.RunFor(1);
        Assert.DoesNotContain(State.ActiveTasks, task => task.IsSweeperTask);

        // Wherever she keeps them.
        Game.Master.BoardEntity.Inventory.AddToInventory(ItemEntityFactory.Create(new(11, 9), "DP"));
        Game.User.AddWonItem(11, 9, "gift");
        var surplus = Handler.Config!.BoardSweepTriggerSurplus;
        // With the trigger at 0 nobody comes, although the board, the inventory and the won items
        // now hold one each. As soon as the old value is back, the three together bring one
        // customer.
        Handler.Config.BoardSweepTriggerSurplus = 0;
        Game.RunFor(1);
        Assert.DoesNotContain(State.ActiveTasks, task => task.IsSweeperTask);
        Handler.Config.BoardSweepTriggerSurplus = surplus;
        Game.RunFor(1);
        var sweeper = Assert.Single(State.ActiveTasks, task => task.IsSweeperTask);

        // She asks for one item of the three and pays its listed coin value.
        Assert.Equal(("11_9", Handler.Config!.ItemCoin!.Dict["11_9"]), (LevelLog.DescribeGoals(sweeper), sweeper.CoinReward));
        AssertEveryTaskHasACard();

        // However hard her wish is, she takes nobody's slot.
        (sweeper.Difficulty, State.BackupTaskCount) = (BoardTaskDifficultyType.Easy, 1);
        // If she counted as holder of an Easy slot, the slot claimed here would look taken, and
        // only three would remain.
        Serve(Easy);
        Assert.Equal(4, SlotTasks.Count);
    }

    /// <summary>Only a customer who held a slot uses up a backup, or lets her slot rest; whoever came in passing says nothing of the player's pace.</summary>
    [Theory]
    [InlineData("usual", 2, 1, 0, 1)]
    [InlineData("usual", 0, 0, 1, 1)]
    [InlineData("orphan", 2, 2, 0, 1)]
    [InlineData("orphan", 0, 0, 0, 1)]
    [InlineData("hurried", 0, 0, 0, 1)]
    [InlineData("surplus", 2, 2, 0, 0)]
    [InlineData("intro", 2, 2, 0, 0)]
    public void WhatItCostsToServe(string customer, int backups, int backupsLeft, int resting, int counted)
    {
        StartAt(9, "20_4");
        (State.BackupTaskCount, State.BackupRefillEndTime, State.BackupRefillDurationIndex) = (backups, long.MaxValue, 2);
        // Starts as true, so the check below can see it cleared wherever no slot comes to rest.
        State.HasHadCooldownSinceLastReset = true;
        var served = State.CurrentLevelTaskCount;
        var task = Easy;
        (task.IsOrphanTask, task.IsSweeperTask, task.IsStaticTask) = (customer == "orphan", customer == "surplus", customer == "intro");
        task.BoardTaskType = customer switch
        {
            "usual" or "orphan" => BoardTaskType.GemIndex,
            "hurried" => BoardTaskType.TimeLimited,
            "surplus" => BoardTaskType.Sweeper,
            _ => BoardTaskType.Default,
        };
        // The task leaves the list before the handler is told, without the steps on its card, so
        // only the handler's own bookkeeping is checked.
        State.ActiveTasks.Remove(task);
        Handler.OnTaskCompleted(task);
        Assert.Equal(
            (backupsLeft, resting, resting > 0, served + counted),
            (State.BackupTaskCount, State.SlotCooldowns.Count, State.HasHadCooldownSinceLastReset, State.CurrentLevelTaskCount)
        );
        // Nor does a backup grow while a slot rests, or before one has.
        Game.RunFor(0.2f);
        // Both had other values before, long.MaxValue and 2, so zeros mean that the refill was
        // really cleared.
        Assert.Equal((0, 0), (State.BackupRefillEndTime, State.BackupRefillDurationIndex));
    }

    /// <summary>Also beside a customer who introduces a new chain: she comes on top of the slots.</summary>
    [Theory]
    [InlineData(7)]
    [InlineData(9)]
    public void ASlotHoldsACustomerOrRestsWhateverHappens(int level)
    {
        StartAt(level, "20_4", "80_4", "85_1");
        Assert.Equal(level == 7, State.ActiveTasks.Exists(task => task.IsStaticTask));
        State.BackupTaskCount = 0;
        // No backups are left, so each claim lets a slot rest until one customer remains. The
        // three claims after that always hit the last customer, who has to be replaced each time.
        while (SlotTasks.Count > 1)
            After(ServeEasiest);
        for (int served = 0; served < 3; served++)
            After(ServeEasiest);
        // In the background for 150 seconds, which is enough for all rests to end.
        After(() => Game.MinimizeFor(150));
        Assert.Equal(4, SlotTasks.Count);

        After(ServeEasiest);
        After(() => Game.ShiftClock(-3600));
        After(() => Reopen(20));
        After(() => Reopen(-3600));
        State.BackupTaskCount = 0;
        // The slots that rested now have neither a customer nor a cooldown, and the next frames
        // must restore one or the other for each.
        State.SlotCooldowns.Clear();
        After(() => Game.RunFor(1));
        (Game.User.LevelXP, State.BackupTaskCount) = (State.LastLevelXPRequirement - 1, 0);
        After(() => Serve(SlotTasks[0]));
        Assert.Equal(level + 1, Game.User.Level);
        AssertEveryTaskHasACard();

        void ServeEasiest()
        {
            // Keeps the claims from completing the level, which would renew the slots before the
            // test wants it.
            Game.User.LevelXP = 0;
            Serve(SlotTasks.MinBy(task => task.Difficulty)!);
        }

        void After(Action happening)
        {
            // The change comes first, then a fifth of a second for the game to react. After that
            // each difficulty must again have exactly as many customers and rests together as its
            // tier gives it slots.
            happening();
            Game.RunFor(0.2f);
            Assert.All(Handler.CurrentTierConfig!.TaskTypes!, model =>
                Assert.Equal(
                    model.SlotCount,
                    SlotTasks.Count(task => task.Difficulty == model.DifficultyType)
                        + State.SlotCooldowns.Count(cooldown => cooldown.Difficulty == model.DifficultyType)
                )
            );
        }
    }

    [Fact]
    public void ASlotThatWasLostIsFilledForABackupEvenWhereNothingFits()
    {
        StartAt(9, "20_4");
        State.BackupTaskCount = 5;
        // Nothing is so dear.
        Handler.CurrentTierConfig!.TaskTypes!.ForEach(model => (model.GemMin, model.GemMax) = (90_000, 99_000));
        // Removed without a claim, so no cooldown tells that the slot is free.
        State.ActiveTasks.Remove(SlotTasks[^1]);
        Game.RunFrames(2);
        // No item reaches 90,000 gems, yet a customer comes and one of the five backups is spent
        // on her.
        Assert.Equal((4, 4, 0), (SlotTasks.Count, State.BackupTaskCount, State.SlotCooldowns.Count));

        Serve(SlotTasks[0]);
        Assert.Equal((4, 3), (SlotTasks.Count, State.BackupTaskCount));
    }

    /// <summary>The slot is tried again later, and whoever was served pays all the same.</summary>
    [Fact]
    public void WhereTheSearchFailsTheSlotRests()
    {
        StartAt(9, "20_4");
        var (coins, bag) = (Game.User.Coin, Handler.CurrentLevelConfig!.ItemCountBag);
        // A null entry makes the search for a task throw. The old bag is kept to be put back
        // later.
        Handler.CurrentLevelConfig.ItemCountBag = JsonUtils.Deserialize<JsonIntDictionary<int>>("""{"Items":[null]}""");
        Assert.Contains("GenerateTask exception", Assert.Throws<PlayException>(() => Serve(Easy)).Message);
        Game.Settle();
        // Time for the coins to arrive, since the claim was interrupted by the exception.
        Game.RunFor(4);
        Assert.Equal((3, 1), (SlotTasks.Count, State.SlotCooldowns.Count));
        Assert.True(Game.User.Coin > coins);

        // With the bag repaired, the end of the rest is enough to fill the slot again.
        Handler.CurrentLevelConfig.ItemCountBag = bag;
        Game.ShiftClock(600);
        Game.Settle();
        Assert.Equal((4, 0), (SlotTasks.Count, State.SlotCooldowns.Count));
        AssertEveryTaskHasACard();
    }

    /// <summary>The season may be known only after its first customers have come. Numbers that change later are for later customers.</summary>
    [Fact]
    public void SeasonPointsThatCameLateAreGivenOnce()
    {
        StartAt(9, "20_4");
        SlotTasks[0].CoinReward = 77;
        // The first round gives 7 points to customers who came before the season was known. The
        // second offers 9, but they already have points and keep the 7.
        foreach (var points in (int[])[7, 9])
        {
            CurrentGame.Season = new(
                new() { EndTime = long.MaxValue, CoinToSeasonPointMap = [new() { MaxCoin = 1, SeasonPoints = points }] },
                new(),
                new()
            );
            Game.RunFor(0.5f);
            Assert.All(SlotTasks, task => Assert.Equal(7, task.SeasonPoint));
            // What a customer pays is written anew with them.
            Assert.Contains(Node.Root.GetComponentsInChildren<TaskRewardRow>(activeOnly: true), row => row.AmountText.Text == "+77");
        }
    }

    /// <summary>
    /// On an empty board the dearer 12_5 is the target. Two 12_4 can be merged into it, so the
    /// chest turns to 11_4. If both goals are already met, it works towards the dearest again.
    /// </summary>
    [Theory]
    [InlineData("", "12_5")]
    [InlineData("12_4 12_4", "11_4")]
    [InlineData("12_5 11_4", "12_5")]
    public void The_helping_chest_works_towards_the_dearest_goal_that_the_board_cannot_meet(string board, string target)
    {
        StartAt(9, board.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        State.ActiveTasks.ForEach(task => task.SetGoals([new(11, 4, 1), new(12, 5, 1)]));
        var (before, energy) = (Game.Board.Items.ToList(), Game.User.Energy);
        // The chest is added to the known items, so that the first unknown one is its gift.
        before.Add(Game.PutItem("500_1", 6, 7));
        Game.RunFor(0.5f);
        Game.Tap("6,7");
        Game.RunFor(0.5f);
        Game.Tap("6,7");

        var (gift, wanted) = (Game.Board.Items.Except(before).First().Entity, ItemKeyParser.ParseItemInfo(target));
        // The gift must belong to the chain of the target and not go beyond its level; a lower
        // level can still be merged up. It also has to cost energy.
        Assert.True(gift.SetID == wanted.SetID && gift.Level <= wanted.Level && Game.User.Energy < energy, $"{gift}");
    }
}
