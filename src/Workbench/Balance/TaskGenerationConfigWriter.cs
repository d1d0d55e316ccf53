/*
 * Calculates the JSON configuration of generated tasks from the balance values in
 * tasks/generation.json, the player level table and the gem prices of items. Run saves the text,
 * and IsConfigFileOutdated compares it with the saved file; both get it from CreateConfigText,
 * which opens a headless game, lets the constructor prepare the item chains and prices, and then
 * calls CreateConfig and the formatter. The methods that create the parts of the configuration
 * read the board, the prices and CurrentGame. They therefore depend on the finished constructor
 * and on a game that is not yet disposed of.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Creates the configuration of generated tasks from the designer's plan, the level table and the game's item prices.</summary>
internal sealed class TaskGenerationConfigWriter
{
    /// <summary>
    /// Intro tasks are numbered upwards from here by player level and position; CreateIntroTask has
    /// the formula.
    /// </summary>
    private const int FirstIntroTaskNumber = 3_000_000;
    /// <summary>
    /// Decides both when a value is broken over several lines and how many list entries share a
    /// line. Changing it changes the layout of the text, so IsConfigFileOutdated then reports a
    /// saved file with the old layout.
    /// </summary>
    private const int MaxLineLength = 150;

    private static readonly string ConfigFilePath = BuiltInConfigFiles.GetPath("default_dynamic_board_task_config");

    private readonly TaskGenerationBalanceValues _balanceValues = Assets.ReadJson<TaskGenerationBalanceValues>("tasks/generation.json");
    private readonly BoardData _board;
    private readonly ItemGemPrices _prices;

    // Item prices are calculated for a player who owns the lowest usable spawner of every item chain.
    private TaskGenerationConfigWriter(HeadlessGame game)
    {
        _board = game.Start().Board.BoardData;
        // Activates the chains up to the highest starting level among the requested sets, before
        // the loop below lists the chain versions. Without any set in the balance values, Max
        // throws.
        CurrentGame.ItemChains.ActivateNewChains(_balanceValues.Sets.Max(set => set.From));
        var player = new PlayerSave(_board) { Positions = [] };
        foreach (var version in CurrentGame.ItemChains.GetChainVersionsSortedByUnlockLevel())
        {
            // Relies on the order of the list that FindItems returns: the first item in it that
            // can spawn others is taken. If a spawner set has no such item, First throws and no
            // configuration is created.
            var first = _board.FindItems(version.SpawnerSetId)!.First(item => item.CanSpawnItems());
            player.Inventory.InventoryItems.Add(ItemEntityFactory.Create(first.ToItemInfo(), "extra"));
        }
        var itemChains = CurrentGame.ItemChains;
        // Created only after the inventory is filled, because the spawner finder gets this player,
        // whose spawners are the basis of the prices.
        _prices = new(new SpawnerFinder(player, _board, itemChains), _board, itemChains, _balanceValues.EnergyGemIndex);
    }

    [Command(
        "tables",
        "Calculates the settings of generated tasks from content/tasks/generation.json, and writes them to content/defaults."
    )]
    public static int Run(CommandArguments arguments)
    {
        // The text is complete before WriteAllText opens the file, so a failed calculation does
        // not destroy the existing configuration.
        File.WriteAllText(Path.Combine(Assets.ContentFolder, ConfigFilePath), CreateConfigText());
        return 0;
    }

    /// <summary>
    /// Starts a game and repeats the full calculation, so it also notices changes to item prices or
    /// the level table. The comparison is exact apart from line endings: a file formatted by hand
    /// counts as outdated even if its values are right.
    /// </summary>
    public static bool IsConfigFileOutdated() => CreateConfigText() != Assets.ReadText(ConfigFilePath).ReplaceLineEndings("\n");

    private static string CreateConfigText()
    {
        using var game = new HeadlessGame();
        // CreateConfig returns a finished JSON tree, so the formatter needs nothing from the game.
        // The line feed at the end belongs to the text that IsConfigFileOutdated expects.
        return FormatJsonWithShortLines(new TaskGenerationConfigWriter(game).CreateConfig(), "") + "\n";
    }

    /// <summary>
    /// Prevents rewards and price limits of zero: a value of 0.3 becomes 1.
    /// </summary>
    private static int RoundToAtLeastOne(float value) => Math.Max(1, Maths.RoundToInt(value));

    /// <summary>
    /// Writes the entries as a list of Key and Value records under Items. The order of the rows is
    /// kept, and duplicate keys are not merged.
    /// </summary>
    private static object CreateJsonDictionary<TKey>(IEnumerable<(TKey Key, int Value)> rows) =>
        new { Items = rows.Select(row => new { row.Key, row.Value }) };

    /// <summary>Formats JSON with as few lines as possible.</summary>
    private static string FormatJsonWithShortLines(JToken token, string indent)
    {
        string compactText = token.ToString(Formatting.None);
        // Measures the indent and the value only. The member name that FormatObjectOnSeveralLines
        // puts in front, and the comma after it, come on top, so lines can exceed the limit.
        if (indent.Length + compactText.Length <= MaxLineLength)
            return compactText;
        return token is JObject record ? FormatObjectOnSeveralLines(record, indent) : FormatListOnSeveralLines(token, indent);
    }

    /// <summary>
    /// Puts each member on a line of its own and formats its value again with one more space of
    /// indent, so a short value stays compact within a long object.
    /// </summary>
    private static string FormatObjectOnSeveralLines(JObject record, string indent)
    {
        string innerIndent = indent + " ";
        var members = record
            .Properties()
            .Select(member => $"{innerIndent}\"{member.Name}\":{FormatJsonWithShortLines(member.Value, innerIndent)}");
        return $"{{\n{string.Join(",\n", members)}\n{indent}}}";
    }

    private static string FormatListOnSeveralLines(JToken list, string indent)
    {
        string innerIndent = indent + " ";
        var entries = list.Select(entry => FormatJsonWithShortLines(entry, innerIndent)).ToList();
        // All lines take as many entries as the longest one allows: if it has 49 characters, 150 /
        // 50 gives 3. Entries of 150 characters or more give 0, which is raised to 1. The list is
        // not empty here, because an empty one fits on a line and never reaches this method.
        int entriesPerLine = Math.Max(1, MaxLineLength / (entries.Max(entry => entry.Length) + 1));
        var lines = entries.Chunk(entriesPerLine).Select(line => innerIndent + string.Join(",", line));
        return $"[\n{string.Join(",\n", lines)}\n{indent}]";
    }

    private JObject CreateConfig()
    {
        // The member names, including EnergyGemIndex, which is taken from the property, are the
        // names in the JSON. The queries are lazy and run during this call. For the energy
        // multipliers 1, 2 and 4, the logarithm raises a set's lowest level by 0, 1 and 2, so that
        // 5 becomes 5, 6 and 7.
        var table = JObject.FromObject(
            new
            {
                Enabled = true,
                DynamicTaskInitialLevel = _balanceValues.FirstLevel,
                LevelLoopStart = _balanceValues.LoopStart,
                LevelLoopEnd = _balanceValues.LoopEnd,
                BoardSweepTriggerSurplus = _balanceValues.SweepSurplus,
                SweeperTaskRequestCount = _balanceValues.SweepCount,
                _balanceValues.EnergyGemIndex,
                XpRewardSettings = new
                {
                    Version = 2,
                    GemIndexXpMultiplier = XpPerCoin,
                    TimeLimitedXpMultiplier = XpPerCoin,
                    SweeperXpMultiplier = XpPerCoin,
                    // Interstitial tasks grant half the coins but the same XP, so they grant twice the XP for each coin.
                    InterstitialXpMultiplier = 2 * XpPerCoin,
                },
                GlickoRatingConfig = new
                {
                    KFactorBuckets = new[]
                    {
                        new
                        {
                            // The two level ranges follow each other without a gap, so moving the
                            // end of the first means moving the start of the second.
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
                    MinLevels = from set in _balanceValues.Sets
                    from id in CurrentGame.ItemChains.GetIdsOfSameSetInAllChainVersions(set.Set)
                    select new { SetId = id, MinLevel = set.LowestLevel + int.Log2(multiplier) },
                }),
                ItemCoin = CreateTaskRewardsByRequestedItem(GetTaskCoinsForRequestedItem),
                ItemXp = CreateTaskRewardsByRequestedItem(GetTaskXpForRequestedItem),
                StaticLevelConfigs = _balanceValues.Intros.Select(CreateIntroConfig),
                LevelXpConfigs = Enumerable
                    .Range(_balanceValues.FirstLevel, _balanceValues.LoopEnd - _balanceValues.FirstLevel + 1)
                    .Select(CreatePlayerLevelXpConfig),
                BoardTaskLevelConfigList = _balanceValues.Levels.Select(CreatePlayerLevelConfig),
            }
        );
        // Adds the version numbers as members of the top level. As this comes after the rest, a
        // version with the name of an existing number overrides it.
        table.Merge(JObject.FromObject(_balanceValues.Versions));
        return table;
    }

    /// <summary>
    /// The quotient is rounded to two decimals, and InterstitialXpMultiplier doubles the rounded
    /// value: 2 XP and 3 coins for each gem give 0.67 and 1.34.
    /// </summary>
    private double XpPerCoin => Math.Round(_balanceValues.XpForOneGem / _balanceValues.CoinsForOneGem, 2);

    /// <summary>
    /// Rounds for each item, before CreateIntroTask adds up the goals of a task.
    /// </summary>
    private int GetTaskCoinsForRequestedItem(ItemInfo item) =>
        RoundToAtLeastOne(_prices.GetGemPriceIgnoringOwnedItems(item.SetID, item.Level) * _balanceValues.CoinsForOneGem);

    // Reduces the XP of expensive items. With full XP, a task for one of them would fill a third of a level.
    private int GetTaskXpForRequestedItem(ItemInfo item)
    {
        // If full XP ends at 10 gems and the share beyond is 0.25, an item for 30 gems is treated
        // as 10 + 20 * 0.25 = 15 gems. Cheaper items have no reduced part, since the minimum is
        // then the price itself.
        float price = _prices.GetGemPriceIgnoringOwnedItems(item.SetID, item.Level);
        float fullXpPart = Math.Min(price, _balanceValues.FullXpUpToGems);
        float reducedXpPart = (price - fullXpPart) * _balanceValues.XpShareBeyond;
        return RoundToAtLeastOne((fullXpPart + reducedXpPart) * _balanceValues.XpForOneGem);
    }

    /// <summary>
    /// The key names the item in its own chain version, but the value is calculated for the
    /// requested set at the same level. All versions of an item thus grant equal rewards. Items
    /// below the set's lowest level are left out.
    /// </summary>
    private object CreateTaskRewardsByRequestedItem(Func<ItemInfo, int> getValue) =>
        CreateJsonDictionary(
            from set in _balanceValues.Sets
            from id in CurrentGame.ItemChains.GetIdsOfSameSetInAllChainVersions(set.Set)
            from item in _board.FindItems(id)!
            where item.Level >= set.LowestLevel
            select (item.ToString(), getValue(new(set.Set, item.Level)))
        );

    private object CreateIntroConfig(TaskGenerationBalanceValues.IntroTasks intro)
    {
        // Splits at single spaces, so a doubled space would hand an empty text to the parser. The
        // lists are stored because they are used twice, for the unlocked sets and for the tasks.
        var tasks = intro.Tasks.Select(goals => goals.Split(' ').Select(ItemKeyConverter.ParseItemInfo).ToList()).ToList();
        return new
        {
            intro.Level,
            UnlockedItemSets = tasks.SelectMany(goals => goals).Select(goal => goal.SetID).Distinct(),
            StaticTasks = tasks.Select((goals, index) => CreateIntroTask(goals, intro.Level, index)),
        };
    }

    private object CreateIntroTask(List<ItemInfo> goals, int playerLevel, int index)
    {
        // Tasks that introduce a new spawner grant double rewards.
        const int IntroRewardFactor = 2;
        const int TaskNumbersPerLevel = 100;
        // Adds up the rounded coins of the goals and then doubles them: goals of 3 and 4 coins
        // give 14. The season points are calculated from this doubled amount.
        int coins = IntroRewardFactor * goals.Sum(GetTaskCoinsForRequestedItem);
        // For player level 12, the first task gets 3,000,000 + 1,200 + 0 = 3,001,200. With more
        // than 100 tasks, a level would run into the numbers of the next.
        return new
        {
            TaskNo = FirstIntroTaskNumber + TaskNumbersPerLevel * playerLevel + index,
            BoardTaskType = BoardTaskType.GemIndex,
            XP = IntroRewardFactor * goals.Sum(GetTaskXpForRequestedItem),
            CoinReward = coins,
            SeasonPoint = TaskSeasonPoints.CalculateForCoins(coins),
            Goals = goals.Select(goal => new TaskGoal(goal.SetID, goal.Level, quantity: 1)),
        };
    }

    private object CreatePlayerLevelXpConfig(int level)
    {
        // The table starts with level 1 at index 0. The last level requested is LoopEnd itself, so
        // a table with fewer rows makes this fail.
        int xp = _board.GetPlayerOrEventLevelData().LevelItems[level - 1].TotalXP;
        return new
        {
            Level = level,
            XpRanges = _balanceValues.Tiers.Select(tier => new { MinXpRating = tier.MinRating, XP = RoundToAtLeastOne(xp * tier.Share) }),
        };
    }

    /// <summary>
    /// Sets become available only in settings whose From is not below their own, so a set that
    /// starts between two entries waits for the later one. GoalCounts of 5, 3 and 2 give the keys
    /// 1, 2 and 3 with those copies. Price limits multiply three values: 40 gems, a tier share of
    /// 1.5 and a slot minimum of 0.5 give a GemMin of 30.
    /// </summary>
    private object CreatePlayerLevelConfig(TaskGenerationBalanceValues.PlayerLevelSettings settings) =>
        new
        {
            Level = settings.From,
            ItemCountBag = CreateJsonDictionary(settings.GoalCounts.Select((copies, index) => (GoalCount: index + 1, copies))),
            ItemSetBag = CreateJsonDictionary(
                _balanceValues.Sets.Where(set => set.From <= settings.From).Select(set => (set.Set, set.Copies))
            ),
            TierConfigs = _balanceValues.Tiers.Select(tier => new
            {
                MinTaskRating = tier.MinRating,
                BackupTaskCount = _balanceValues.Backups,
                BackupTaskCooldownSeconds = _balanceValues.BackupSeconds,
                TaskTypes = _balanceValues.Slots.Select(slot => new
                {
                    DifficultyType = slot.Difficulty,
                    SlotCount = slot.Count,
                    GemMin = RoundToAtLeastOne(settings.Gems * tier.Share * slot.Min),
                    GemMax = RoundToAtLeastOne(settings.Gems * tier.Share * slot.Max),
                    CooldownSecond = slot.CooldownSeconds,
                }),
            }),
        };
}
