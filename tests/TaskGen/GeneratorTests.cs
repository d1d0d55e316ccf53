/*
 * Checks the tasks the generator makes, the price it puts on an item, and the bags it draws goal
 * counts and item sets from. A test that generates tasks first calls StartAt with a player level
 * and some spawners, and only then builds a generator from the board and config of the running
 * game. What is left in the bags is kept in State, so a fresh generator carries on where the last
 * one stopped. Special cases are set up by changing State or the loaded config in place before
 * generating.
 */
using Tests.TasksTests;

namespace Tests.TaskGenTests;

public sealed class GeneratorTests() : GeneratedGame(developer: true)
{
    private TaskContentGenerator NewGenerator() => new(Game.Board.BoardEntity, Game.Board.BoardData, Handler.Config!);

    /// <summary>
    /// Turns "11_4 12_2" into two items. Empty entries are dropped, so "" gives an empty list,
    /// which the price cases with nothing held rely on.
    /// </summary>
    private static List<ItemInfo> Items(string items) =>
        [.. items.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(ItemKeyParser.ParseItemInfo)];

    [Fact]
    public void Five_hundred_tasks_keep_to_their_range_or_say_why_and_ask_only_for_what_can_be_made()
    {
        StartAt(11, "20_4", "40_4", "41_2", "80_4", "85_1", "50_6", "11_4", "21_3");
        var (generator, asked, inRange) = (NewGenerator(), new HashSet<int>(), 0);
        BoardTaskItem? last = null;
        for (int i = 0; i < 500; i++)
        {
            var model = Handler.CurrentTierConfig!.TaskTypes![i % 3];
            // Cleared in each round, so that a message excusing a task outside its range must come
            // from that very task.
            Game.LogMessages.Clear();
            var task = generator.GenerateTask(model.GemMin, model.GemMax, State.ActiveTasks, [], "test", "test", 0.1f, last)!;

            if (model.GemMin <= task.GemValue && task.GemValue <= model.GemMax)
                inRange++;
            else
                Assert.Contains(Game.LogMessages, line => line.Contains("range expanded") || line.Contains("Last resort selected"));
            // The new task may not repeat the goals of a task in a slot or of the one made just
            // before. In the first round there is no earlier task, so an empty one stands in for
            // it.
            Assert.DoesNotContain(LevelLog.DescribeGoals(task), SlotTasks.Append(last ?? new()).Select(LevelLog.DescribeGoals));
            Assert.True(task is { CoinReward: > 0, XP: > 0, SeasonPoint: > 0 } && task.GetSingleItemGoals().Count is >= 1 and <= 3);
            asked.UnionWith(task.GetSingleItemGoals().Select(goal => goal.ItemSet));
            last = task;
        }

        // At least 95 percent must fit their range; the up to 25 others have had to log a reason
        // above.
        Assert.InRange(inRange, 475, 500);
        Assert.Equal([11, 12, 21, 22, 42, 86, 87], asked.Order());
    }

    [Fact]
    public void Each_kind_of_spawner_has_its_own_price_which_held_items_lower()
    {
        StartAt(11, "40_4", "80_4", "85_1", "90_1", "95_1", "150_6");
        var generator = NewGenerator();
        // Energy costs 0.4 gems a unit, and the share of a full capacity that it uses up costs
        // that share of the skip price. For 11_4 that is 8 / 0.62 = 12.9 energy, so 5.16 + 12.9 /
        // 60 * 5 = 6.24 gems.
        static float Taps(float energy, float skip, float capacity) => energy * 0.4f + energy / capacity * skip;
        (string Item, string Held, float Gems, int Used)[] cases =
        [
            ("11_4", "", Taps(8 / 0.62f, 5, 60), 0),
            ("11_4", "11_4 11_3", 0, 1),
            ("11_4", "11_3 11_1 11_5 12_2", Taps(3 / 0.62f, 5, 60), 2),
            ("11_3", "11_2 11_1 11_2 11_2", 0, 2),
            ("151_3", "", 4 / 1.25f / 6 * 8, 0),
            ("42_5", "", 16 / 1.9f * 0.4f + Taps(16 * (16 / 1.9f / 12) / 1.65f, 6, 24), 0),
            ("42_5", "41_3", 16 / 1.9f * 0.4f + Taps((16 * (16 / 1.9f / 12) - 4) / 1.65f, 6, 24), 1),
            ("96_3", "", 4 / 0.75f * 0.4f + Taps(4 / 0.75f / 4 / 1.1f, 6, 12), 0),
            ("96_3", "91_3", 4 / 0.75f * 0.4f, 1),
            ("86_5", "", 16 / 1.05f * 0.4f + Taps((16 / 1.05f / 14 - 1) / 0.35f + 2 / 0.35f, 5, 36), 0),
        ];
        // An item of level n counts as 2^(n-1) of level 1. With 11_3, 11_1, 11_5 and 12_2 held,
        // 11_4 needs 8 - 4 - 1 = 3 more, and two items are used: 11_5 is above the wanted level
        // and 12_2 is of another set. For 42_5 a held 41_3 takes 4 off the second stage only, so
        // the first term stays the same.
        foreach (var (item, held, gems, usedCount) in cases)
        {
            var (wanted, pool) = (Items(item)[0], Items(held));
            float nominal = generator.GetFullGemPrice(wanted.SetID, wanted.Level);
            float real = generator.CalculateRemainingGemPrice(wanted.SetID, wanted.Level, nominal, pool, out var used);

            Assert.True(
                Math.Abs(real - gems) < 0.01 && used.Count == usedCount,
                $"{item} with [{held}] costs {real} and uses {used.Count}"
            );
            // Pricing must leave the caller's list as it was; what it used up comes back only
            // through the out parameter.
            Assert.Equal(Items(held), pool);
            Assert.True(held != "" || nominal == real);
        }

        // Beyond all reason only the energy of its own taps still counts.
        float MachinesFor(int level) => generator.GetFullGemPrice(86, level) - MathF.Pow(2, level - 1) / 1.05f * 0.4f;
        // The part taken away is the first term of the 86_5 case, 16 / 1.05 * 0.4 at level 5. What
        // remains would about double from level to level, but here it has to be equal for 15 and
        // 16.
        Assert.Equal(MachinesFor(15), MachinesFor(16), 0.1f);
    }

    [Fact]
    public void An_impossible_range_ends_in_the_nearest_single_item_and_no_spawner_in_no_task()
    {
        StartAt(6);
        // Ratings this far apart put the player in a lower tier for tasks than for XP, which the
        // next assertion needs.
        State.SetActiveRatings(xpRating: 1500, taskRating: 100);
        var task = NewGenerator()
            .GenerateTask(90_000, 99_000, [], [], taskSource: null, generationReason: null, 0.1f, completedTask: null)!;
        Assert.True(task.GeneratedAtTaskTier < task.GeneratedAtXpTier);

        // The anchors allow a single goal only: 11_8, 11_9, 12_8 or 12_9, the closest this board
        // comes to 90,000 gems.
        Assert.Matches("^1[12]_[89]$", LevelLog.DescribeGoals(task));
        // What lies in the bag can be taken out for a customer.
        Game.Board.BoardEntity.Inventory.AddToInventory(ItemEntityFactory.Create(new(20, 4), "DP"));
        var sets = new AvailableItemSetCalculator(Game.Board.BoardEntity, Game.Board.BoardData).GetMaxLevelsByItemSetId(null).Keys;
        Assert.Equal([11, 12, 21, 22], sets.Order());
        // Takes the 20_4 out again, and sets 21 and 22 with it, so that only 11 and 12 are left
        // for the last check.
        Game.Board.BoardEntity.Inventory.InventoryItems.Clear();
        Assert.Contains(Game.LogMessages, line => line.Contains("after 50 total retries"));
        // Given 11 and 12 as its fourth argument, the generator has no set left to ask for and
        // returns null instead of throwing.
        Assert.Null(NewGenerator().GenerateTask(5, 10, [], [11, 12], taskSource: null, generationReason: null, 0.1f, completedTask: null));
    }

    [Fact]
    public void The_bag_deals_its_mix_of_goal_counts_across_a_restart()
    {
        StartAt(6, "20_4", "30_4");
        // Null makes the first draw fill the bag anew, so that the loop takes out exactly one full
        // bag, as many draws as the table's values add up to.
        State.ItemCountBagRemaining = null;
        var table = Handler.CurrentLevelConfig!.ItemCountBag!.Dict;
        List<int> counts = [];
        for (int i = 0; i < table.Values.Sum(); i++)
        {
            counts.Add(
                NewGenerator()
                    .GenerateTask(1, 500, [], [], taskSource: null, generationReason: null, 0.1f, completedTask: null)!
                    .GetSingleItemGoals()
                    .Count
            );
            if (i != 3)
                continue;
            // After four draws the game is saved and reopened. If the rest of the bag were not
            // saved, it would be refilled here and the counts at the end would be off.
            Game.Board.Save();
            Reopen();
        }

        Assert.Equal(table.OrderBy(entry => entry.Key), counts.Order().CountBy(count => count));
    }

    /// <summary>Also once its chain has given way to the next.</summary>
    [Theory]
    [InlineData(6, "20_4", "30_4")]
    [InlineData(20, "100010_5", "100020_5")]
    public void EachSetIsAskedForAsOftenAsItLiesInTheBag(int level, params string[] spawners)
    {
        StartAt(level, spawners);
        State.ItemCountBagRemaining = State.ItemSetBagRemaining = null;
        var (counts, table) = (Handler.CurrentLevelConfig!.ItemCountBag!.Dict, Handler.CurrentLevelConfig.ItemSetBag!.Dict);
        // The loaded tables are rewritten in place: one goal for each task, and a bag of eight
        // with 11 once, 12 five times and 21 twice.
        counts.Clear();
        table.Clear();
        (counts[1], table[11], table[12], table[21]) = (1, 1, 5, 2);
        // The list has to be built at once. It is read several times below, and a lazy query would
        // generate new tasks and draw from the bag on each reading.
        var asked = Enumerable
            .Range(0, table.Values.Sum())
            .Select(_ =>
                NewGenerator()
                    .GenerateTask(0, 5000, [], [], taskSource: null, generationReason: null, 0.1f, completedTask: null)!
                    .GetSingleItemGoals()[0]
                    .ItemSet
            )
            .ToList();
        // At level 20 the sets asked for have ids above 100,000, so they are mapped back to 11, 12
        // and 21 before they are compared with the table.
        Assert.Equal(
            table.OrderBy(entry => entry.Key),
            asked.Select(ItemChainManager.GetDefaultSetIDFromArchivedID).Order().CountBy(set => set)
        );
        Assert.All(asked, set => Assert.Equal(level == 20, set > 100_000));

        // Who takes double steps is not asked for what they leave out, nor, where the least is forgotten, for what nobody can make.
        CurrentGame.Features!.EnergyMultiplierHandler.Entity!.Multiplier = 2;
        // With a least level of 4 the goals must lie in 4 to 9. With 0 the lower bound is still 1,
        // as there is no item of level 0.
        foreach (var least in (int[])[4, 0])
        {
            Handler.Config!.EnergyMultiplierMinLevels = [new() { Multiplier = 2, MinLevels = [.. asked.Select(Least)] }];
            for (var i = 0; i < 16; i++)
                Assert.InRange(
                    NewGenerator()
                        .GenerateTask(0, 5000, [], [], taskSource: null, generationReason: null, 0.1f, completedTask: null)!
                        .GetSingleItemGoals()[0]
                        .ItemLevel,
                    Math.Max(1, least),
                    9
                );
            ItemSetMinLevel Least(int set) => new() { SetId = set, MinLevel = least };
        }
    }

    [Fact]
    public void Open_goals_claim_their_items_and_one_spawner_is_paid_for_once()
    {
        StartAt(6, "11_1", "11_1", "11_3", "21_1", "21_3", "21_5", "12_2");
        State.ActiveTasks = [new() { Goals = [new(11, 3, 1), new(21, 4, 1)] }];
        static TaskItemCandidate Goal(int set, int spawner, float price) => new(set, 1, price, price, spawner, []);

        // The goal 11_3 claims the finished 11_3 and leaves both 11_1 alone. The goal 21_4 has no
        // finished item, so it claims the parts 21_3 and 21_1, but not 21_5, which is already too
        // high. The filter drops the other things on the board.
        Assert.Equal(
            Items("11_1 11_1 21_5 12_2"),
            new PlayerItemAnalyzer(Game.Board.BoardEntity).GetItemsNotNeededByTasks().Where(item => item.SetID is 11 or 12 or 21)
        );
        // Sets 12 and 31 share spawner 5, so only the dearer set counts: 10 + 4 = 14 against 9.
        // The goal with spawner 0 adds its 3, which makes 17.
        Assert.Equal(17, new TaskCombination([Goal(12, 5, 10), Goal(12, 5, 4), Goal(31, 5, 9), Goal(40, 0, 3)]).RemainingGemPrice);
    }

    /// <summary>
    /// The weights 1, 2 and 1 add up to 4. A draw of 0.25 is 1 of 4 and just reaches set 11, 0.26
    /// is 1.04 and goes on to set 12, and 1 reaches the last set, so both ends of the range are
    /// valid draws.
    /// </summary>
    [Theory]
    [InlineData(0, 11)]
    [InlineData(0.25f, 11)]
    [InlineData(0.26f, 12)]
    [InlineData(1, 21)]
    public void A_draw_takes_the_first_set_that_reaches_it(float draw, int set) =>
        Assert.Equal(set, TaskContentGenerator.PickWeightedSet(new([new(11, 1), new(12, 2), new(21, 1)]), draw));

    [Fact]
    public void The_debugger_opens_for_developers_and_tells_how_each_task_came_about()
    {
        StartAt(6);
        Game.PressKey(Key.F3);
        Game.RunFor(1);

        string text = PopupManager.FindTopLayerPopup<TaskDebuggerPopup>()!.ContentText.Text;
        Assert.All(SlotTasks, task => Assert.Contains($"#{task.TaskNo} [L6] ({task.Difficulty})", text));
        Assert.Contains("Gen: Trigger=", text);
    }
}
