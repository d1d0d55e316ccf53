/*
 * Copies numbers and flags from balance records and resolves item texts such as "12_3" against a
 * board. The overloads for spawners, chests, pick boxes and perishables hand their item lists to
 * the shared list overload, which splits each text with KindOf and asks the board for the
 * definition. Perishables also have an overload without a board, which keeps the item texts as
 * they are. The methods build new objects and leave the records unchanged, but a malformed text
 * that has to be split stops the whole conversion with an exception.
 */
namespace RibbonRoom;

/// <summary>Turns balance records, which name items by text, into the board's configurations, which hold their definitions.</summary>
public static class FromBalanceFunctionExtension
{
    /// <summary>
    /// The record's SetIDLevel isn't carried over, so a caller that needs to know which spawner the
    /// result belongs to must keep that text itself.
    /// </summary>
    public static SpawnerConfig FromBalance(this BalanceSpawnerConfigModelItem model, IBoardData board) =>
        new()
        {
            UsesEnergy = model.UsesEnergy,
            SmallCapacity = model.SmallCapacity,
            BigCapacity = model.BigCapacity,
            ChargeTime = model.ChargeTime,
            GemSkipAmount = model.GemSkipAmount,
            GemDecreaseCount = model.GemDecreaseCount,
            RewardedCapacity = model.RewardedCapacity,
            SpawnedItems = model.SpawnedItems.FromBalance(board),
            TutorialItems = model.TutorialItems.FromBalance(board),
            SpawnerStartState = model.SpawnerStartState,
            SpawnerSkippedState = model.SpawnerSkippedState,
        };

    /// <summary>A chest's numbers, without its contents.</summary>
    public static ChestSpawnerConfig FromBalance(this BalanceChestModelBase model) =>
        new()
        {
            UsesEnergy = model.UsesEnergy,
            Capacity = model.Capacity,
            ChargeTime = model.ChargeTime,
            GemSkipAmount = model.GemSkipAmount,
            GemDecreaseCount = model.GemDecreaseCount,
            NonProbabilistic = model.NonProbabilistic,
        };

    public static ChestSpawnerConfig FromBalance(this BalanceChestConfigModelItem model, IBoardData board)
    {
        // Without the board argument, this call binds to the BalanceChestModelBase overload, so it
        // doesn't recurse. It fills only the numbers, which is why the items are set afterwards.
        var config = model.FromBalance();
        config.SpawnedItems = model.SpawnedItems.FromBalance(board);
        return config;
    }

    /// <summary>
    /// The result keeps the order of the records, so the thresholds come out in the order in which
    /// they were written.
    /// </summary>
    public static List<LevelBasedChestSpawnerConfig.LevelBasedChestSpawn> FromBalance(
        this List<BalanceLevelBasedChestSpawn> spawns,
        IBoardData board
    ) =>
        spawns.ConvertAll(spawn => new LevelBasedChestSpawnerConfig.LevelBasedChestSpawn
        {
            LevelThreshold = spawn.LevelThreshold,
            SpawnedItems = spawn.SpawnedItems.FromBalance(board),
        });

    /// <summary>Null for a record that has neither buckets nor all three tables.</summary>
    public static PickBoxConfig? FromBalance(this BalancePickBoxConfigModelItem model, IBoardData board)
    {
        var buckets = model.LevelBuckets;
        // A record with only the flat tables becomes a single bucket, so that the conversion below
        // handles one form. All three tables must be present: with only two of them, the result is
        // null. Existing buckets win over the tables, and even an empty array counts, because it
        // isn't null.
        if (buckets is null && model is { SpawnedItems1: { } first, SpawnedItems2: { } second, SpawnedItems3: { } third })
            buckets =
            [
                new()
                {
                    // MaxLevel isn't set here, so this bucket keeps the default of its type.
                    SpawnedItems1 = first,
                    SpawnedItems2 = second,
                    SpawnedItems3 = third,
                },
            ];
        return buckets is null ? null : new() { PickBoxLevelBuckets = Array.ConvertAll(buckets, bucket => new PickBoxLevelBucket
                {
                    MaxLevel = bucket.MaxLevel,
                    SpawnedItems1 = bucket.SpawnedItems1.FromBalance(board),
                    SpawnedItems2 = bucket.SpawnedItems2.FromBalance(board),
                    SpawnedItems3 = bucket.SpawnedItems3.FromBalance(board),
                }) };
    }

    /// <summary>
    /// Only the set part of SetIDLevel is used: "12_3" gives SetID 12. The level must still be
    /// present and numeric, because KindOf throws otherwise.
    /// </summary>
    public static PerishableSpawnerConfig FromBalance(this BalancePerishableConfigModelItem model, IBoardData board) =>
        new()
        {
            SetID = KindOf(model.SetIDLevel).SetID,
            UsesEnergy = model.UsesEnergy,
            Capacity = model.Capacity,
            NonProbabilistic = model.NonProbabilistic,
            HasProgressText = model.HasProgressText,
            UseIndexedSpawn = model.UseIndexedSpawn,
            SpawnedItems = model.SpawnedItems.FromBalance(board),
            IndexedSpawnedItemGroups = model.IndexedSpawnedItems.ConvertAll(group => new SpawnIndexedItemGroup
            {
                Index = group.Index,
                SpawnedItems = group.ItemList.FromBalance(board),
            }),
        };

    /// <summary>The form that is saved with an event: its items stay texts.</summary>
    public static PerishableSpawnerEntity FromBalance(this BalancePerishableConfigModelItem model) =>
        new()
        {
            SetID = KindOf(model.SetIDLevel).SetID,
            UsesEnergy = model.UsesEnergy,
            Capacity = model.Capacity,
            NonProbabilistic = model.NonProbabilistic,
            UseIndexedSpawn = model.UseIndexedSpawn,
            SpawnedItems = model.SpawnedItems.FromBalance(),
            IndexedSpawnedItemGroups = model.IndexedSpawnedItems.ConvertAll(group => new SpawnerSpawnIndexedItemGroup
            {
                Index = group.Index,
                SpawnedItems = group.ItemList.FromBalance(),
            }),
        };

    /// <summary>A text that names no item of the board gives an entry without a definition.</summary>
    public static List<SpawnedItem> FromBalance(this List<BalanceSpawnItemModelItem> items, IBoardData board) =>
        items.ConvertAll(item =>
        {
            // A malformed text throws here, and the whole list fails with it. A well-formed text
            // of an unknown item gets past this line and gives a null definition below.
            var kind = KindOf(item.SetIDLevel);
            var definition = board.GetExactItemData(kind.SetID, kind.Level);
            // The entry is kept even if the definition is null, so the result has the same length
            // and order as the record. The "!" only silences the compiler: code that reads
            // itemData has to expect null, as ToBalance does.
            return new SpawnedItem
            {
                itemData = definition!,
                Probability = item.Probability,
                IsLocked = item.IsLocked,
                Reward = item.Reward,
            };
        });

    /// <summary>
    /// The texts are copied without being split, so a malformed one doesn't throw here.
    /// </summary>
    public static List<SpawnerSpawnedItem> FromBalance(this List<BalanceSpawnItemModelItem> items) =>
        items.ConvertAll(item => new SpawnerSpawnedItem
        {
            SetIDLevel = item.SetIDLevel,
            Probability = item.Probability,
            IsLocked = item.IsLocked,
            Reward = item.Reward,
        });

    /// <summary>
    /// Goals hold set and level as separate members, so there is no text to split and no board to
    /// ask.
    /// </summary>
    public static List<ProgressiveItemGoalData> FromBalance(this List<BalanceProgressiveItemGoalData> goals) =>
        goals.ConvertAll(goal => new ProgressiveItemGoalData
        {
            Index = goal.Index,
            SetID = goal.SetID,
            Level = goal.Level,
        });

    public static TaskSupportChestConfig FromBalance(this BalanceTaskSupportChestModel model) =>
        new() { Capacity = model.Capacity, Categories = model.Categories.ConvertAll(FromBalanceCategory) };

    public static TaskSupportChestCategory FromBalanceCategory(this BalanceTaskSupportCategory model)
    {
        var category = new TaskSupportChestCategory { Probability = model.Probability };
        foreach (var set in model.Sets)
        {
            // The record holds the ID as text, but the sets are keyed by number. A text that isn't
            // an integer throws and ends the conversion.
            var id = int.Parse(set.SetID);
            // Assigning by key means that a set listed twice doesn't throw: the later entry
            // replaces the earlier one, including both level limits.
            category.Sets[id] = new()
            {
                SetID = id,
                MinLevel = set.MinLevel,
                MaxLevel = set.MaxLevel,
            };
        }
        return category;
    }

    /// <summary>
    /// The text must have exactly two parts: "12_3" gives set 12 and level 3, while "12" and
    /// "12_3_4" throw. int.Parse also throws if a part isn't an integer or is too large for one.
    /// </summary>
    private static ItemInfo KindOf(string text) =>
        text.Split('_') is [var set, var level]
            ? new(int.Parse(set), int.Parse(level))
            : throw new FormatException($"'{text}' names no item");
}
