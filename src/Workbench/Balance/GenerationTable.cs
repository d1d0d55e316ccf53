/*
 * Turns the plan in tasks/generation.json into the finished JSON settings of generated tasks, with
 * coins and XP derived from gem prices that are calculated inside a headless game. Run writes the
 * result to the defaults file, and IsStale compares a fresh result with the text on disk; both go
 * through Write, which opens a game, builds the table and lays it out as text. The constructor has
 * to open the chains and equip the pricing player before Build asks for a price. Build and its
 * helpers also read CurrentGame, so they have to finish before Write disposes of the game.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Writes the settings of generated tasks from their plan, the level table and the game's own item prices.</summary>
internal sealed class GenerationTable
{
    private const int FirstIntroTaskNo = 3_000_000;
    private const int LongestLine = 150;

    private static readonly string TableFile = DefaultRecords.PathOf("default_dynamic_board_task_config");

    private readonly GenerationPlan _plan = Assets.Json<GenerationPlan>("tasks/generation.json");
    private readonly BoardData _board;
    private readonly TaskContentGenerator _prices;

    // Items are priced for a player who has every chain, each with the first level of its spawner that gives anything.
    private GenerationTable(HeadlessGame game)
    {
        _board = game.Start().Board.BoardData;
        // Chains are opened up to the highest From in the plan before their links are listed
        // below, so that the player gets spawners for the sets the plan asks for. Max throws if
        // the plan has no sets.
        CurrentGame.Chains.OpenNewChains(_plan.Sets.Max(set => set.From));
        var player = new BoardEntity(_board) { Positions = [] };
        foreach (var link in CurrentGame.Chains.GetAllLinksOrderedByUnlockLevel())
        {
            // Takes the earliest item in the set's list that can spawn. A spawner set without one
            // makes First throw, which stops the whole calculation instead of leaving a chain
            // without a spawner.
            var first = _board.GetBoardItemSetItems(link.SpawnerSetId)!.First(item => item.CanSpawn());
            player.Inventory.InventoryItems.Add(ItemEntityFactory.Make(first.ToItemInfo(), "extra"));
        }
        _prices = new(player, _board, new() { EnergyGemIndex = _plan.EnergyGemIndex });
    }

    [Command("tables", "Writes the settings of generated tasks from content/tasks/generation.json.")]
    public static int Run(Arguments arguments)
    {
        // Write runs before the file is opened, so an exception during the calculation leaves the
        // old file as it was.
        File.WriteAllText(Path.Combine(Assets.ContentFolder, TableFile), Write());
        return 0;
    }

    /// <summary>
    /// Recalculates the whole table in a new game, so a changed item price or level table makes the
    /// file stale just as a changed plan does. Line endings are unified because Write puts out line
    /// feeds only, while the file on disk may have others.
    /// </summary>
    public static bool IsStale() => Write() != Assets.Text(TableFile).ReplaceLineEndings("\n");

    private static string Write()
    {
        using var game = new HeadlessGame();
        return Layout(new GenerationTable(game).Build(), "") + "\n";
    }

    /// <summary>
    /// The lower limit keeps cheap items and small shares from ending at zero coins, XP or gems:
    /// 0.2 becomes 1.
    /// </summary>
    private static int Round(float value) => Math.Max(1, Maths.RoundToInt(value));

    /// <summary>
    /// Gives a list of Key and Value pairs, not a JSON object with a member for each key, so the
    /// rows keep their order and numeric keys stay numbers.
    /// </summary>
    private static object Table<TKey>(IEnumerable<(TKey Key, int Value)> rows) =>
        new { Items = rows.Select(row => new { row.Key, row.Value }) };

    /// <summary>Whatever fits on a line stays on one, and short list entries share theirs.</summary>
    private static string Layout(JToken token, string indent)
    {
        string line = token.ToString(Formatting.None),
            inner = indent + " ";
        // The limit covers the indent and the value, but not a member's name before it or a comma
        // after it, so a finished line can be longer than 150 characters. An empty list leaves
        // here as [], before Max below could throw on it.
        if (indent.Length + line.Length <= LongestLine)
            return line;
        if (token is JObject record)
        {
            var members = record.Properties().Select(each => $"{inner}\"{each.Name}\":{Layout(each.Value, inner)}");
            return $"{{\n{string.Join(",\n", members)}\n{indent}}}";
        }
        var entries = token.Select(entry => Layout(entry, inner)).ToList();
        // The longest entry decides for all rows: 29 characters and a comma give 150 / 30 = 5
        // entries a row. An entry that was itself broken over several lines counts with its full
        // length, and where the division gives 0, the row still takes one entry.
        var rows = entries.Chunk(Math.Max(1, LongestLine / (entries.Max(entry => entry.Length) + 1)));
        return $"[\n{string.Join(",\n", rows.Select(row => inner + string.Join(",", row)))}\n{indent}]";
    }

    private JObject Build()
    {
        // Names of anonymous members become the JSON names, so renaming one changes the file.
        // FromObject also runs the lazy queries in here. In EnergyMultiplierMinLevels, Log2 adds
        // 0, 1 and 2 levels for the multipliers 1, 2 and 4, so a set with the lowest level 3 gets
        // 3, 4 and 5.
        var table = JObject.FromObject(
            new
            {
                Enabled = true,
                DynamicTaskInitialLevel = _plan.FirstLevel,
                LevelLoopStart = _plan.LoopStart,
                LevelLoopEnd = _plan.LoopEnd,
                BoardSweepTriggerSurplus = _plan.SweepSurplus,
                SweeperTaskRequestCount = _plan.SweepCount,
                _plan.EnergyGemIndex,
                XpRewardSettings = new
                {
                    Version = 2,
                    GemIndexXpMultiplier = XpForOneCoin,
                    TimeLimitedXpMultiplier = XpForOneCoin,
                    SweeperXpMultiplier = XpForOneCoin,
                    // Those who drop in for what lies about pay half the coins for it, but as many stars.
                    InterstitialXpMultiplier = 2 * XpForOneCoin,
                },
                GlickoRatingConfig = new
                {
                    KFactorBuckets = new[]
                    {
                        new
                        {
                            MinLevel = 1,
                            MaxLevel = 10,
                            KFactor = 40,
                        },
                        new
                        {
                            MinLevel = 11,
                            MaxLevel = 30,
                            KFactor = 20,
                        },
                    },
                },
                EnergyMultiplierMinLevels = new[] { 1, 2, 4 }.Select(multiplier => new
                {
                    Multiplier = multiplier,
                    MinLevels = from set in _plan.Sets
                    from id in CurrentGame.Chains.GetSetIDsOfAllLinks(set.Set)
                    select new { SetId = id, MinLevel = set.LowestLevel + int.Log2(multiplier) },
                }),
                ItemCoin = ItemTable(CoinsFor),
                ItemXp = ItemTable(XpFor),
                StaticLevelConfigs = _plan.Intros.Select(IntroOf),
                LevelXpConfigs = Enumerable.Range(_plan.FirstLevel, _plan.LoopEnd - _plan.FirstLevel + 1).Select(XpOf),
                BoardTaskLevelConfigList = _plan.Levels.Select(LevelOf),
            }
        );
        // Merged last, so a version that shares its name with a number above replaces it; the
        // others are added as new members.
        table.Merge(JObject.FromObject(_plan.Versions));
        return table;
    }

    /// <summary>
    /// Rounded before it is used: 1 XP and 3 coins for a gem give 0.33, and the doubled
    /// interstitial value is then 0.66, not 0.67.
    /// </summary>
    private double XpForOneCoin => Math.Round(_plan.XpForOneGem / _plan.CoinsForOneGem, 2);

    private int CoinsFor(ItemInfo item) => Round(_prices.GetNominalGemIndex(item.SetID, item.Level) * _plan.CoinsForOneGem);

    // A dear item is mostly asked for when it is nearly made already. At full XP one such task would be a third of a level.
    private int XpFor(ItemInfo item)
    {
        // With a limit of 20 gems and a share of 0.5 beyond it, a price of 50 counts as 20 + 30 *
        // 0.5 = 35 gems. At or below the limit, the second part is zero.
        float price = _prices.GetNominalGemIndex(item.SetID, item.Level),
            full = Math.Min(price, _plan.FullXpUpToGems);
        return Round((full + (price - full) * _plan.XpShareBeyond) * _plan.XpForOneGem);
    }

    /// <summary>
    /// Lists the items of all links of a set, but prices them by the set named in the plan, so
    /// items of the same level are worth the same in each link.
    /// </summary>
    private object ItemTable(Func<ItemInfo, int> worth) =>
        Table(
            from set in _plan.Sets
            from id in CurrentGame.Chains.GetSetIDsOfAllLinks(set.Set)
            from item in _board.GetBoardItemSetItems(id)!
            where item.Level >= set.LowestLevel
            select (item.ToString(), worth(new(set.Set, item.Level)))
        );

    private object IntroOf(GenerationPlan.Intro intro)
    {
        var tasks = intro.Tasks.Select(goals => goals.Split(' ').Select(StringUtils.ParseSetIDAndLevelItemInfo).ToList()).ToList();
        return new
        {
            intro.Level,
            UnlockedItemSets = tasks.SelectMany(goals => goals).Select(goal => goal.SetID).Distinct(),
            StaticTasks = tasks.Select(
                (goals, index) =>
                {
                    // Learning a new machine is worth more than its first items are.
                    int coins = 2 * goals.Sum(CoinsFor);
                    // The second task of level 7 gets the number 3,000,701. Numbers stay distinct
                    // as long as a level has one intro with at most 100 tasks.
                    return new
                    {
                        TaskNo = FirstIntroTaskNo + 100 * intro.Level + index,
                        BoardTaskType = BoardTaskType.GemIndex,
                        XP = 2 * goals.Sum(XpFor),
                        CoinReward = coins,
                        SeasonPoint = TaskContentGenerator.CalculateSeasonPointFromConfig(coins),
                        Goals = goals.Select(goal => new BoardTaskGoal(goal.SetID, goal.Level, 1)),
                    };
                }
            ),
        };
    }

    private object XpOf(int level)
    {
        // Level 1 is at index 0. Build asks for the levels from FirstLevel to LoopEnd inclusive,
        // so the level table needs at least LoopEnd rows.
        int xp = _board.GetLevelData().LevelItems[level - 1].TotalXP;
        return new
        {
            Level = level,
            XpRanges = _plan.Tiers.Select(tier => new { MinXpRating = tier.MinRating, XP = Round(xp * tier.Share) }),
        };
    }

    /// <summary>
    /// A set enters the bag only with a bucket that starts at or after its own From: with buckets
    /// from 10 and 15, a set from 12 first appears at 15. The position in GoalCounts plus one is
    /// the number of goals, and the value there is its copies.
    /// </summary>
    private object LevelOf(GenerationPlan.Bucket bucket) =>
        new
        {
            Level = bucket.From,
            ItemCountBag = Table(bucket.GoalCounts.Select((copies, index) => (index + 1, copies))),
            ItemSetBag = Table(_plan.Sets.Where(set => set.From <= bucket.From).Select(set => (set.Set, set.Copies))),
            TierConfigs = _plan.Tiers.Select(tier => new
            {
                MinTaskRating = tier.MinRating,
                BackupTaskCount = _plan.Backups,
                BackupTaskCooldownSeconds = _plan.BackupSeconds,
                TaskTypes = _plan.Slots.Select(slot => new
                {
                    DifficultyType = slot.Difficulty,
                    SlotCount = slot.Count,
                    GemMin = Round(bucket.Gems * tier.Share * slot.Min),
                    GemMax = Round(bucket.Gems * tier.Share * slot.Max),
                    CooldownSecond = slot.CooldownSeconds,
                }),
            }),
        };
}
