namespace RibbonRoom;

/// <summary>One thing that a spawner may give.</summary>
public class SpawnedItem
{
    public BoardItemData itemData = null!;
    public float Probability;

    /// <summary>The item comes out in jelly.</summary>
    public bool IsLocked;
    public GameMainReward? Reward;
}

/// <summary>The numbers of a spawner that recharges.</summary>
public record SpawnerConfig
{
    public bool UsesEnergy;
    public int SmallCapacity;
    public int BigCapacity;

    /// <summary>Seconds for a whole big filling.</summary>
    public int ChargeTime;
    public int GemSkipAmount;
    public int GemDecreaseCount;
    public int RewardedCapacity;
    public List<SpawnedItem> SpawnedItems = [];
    public List<SpawnedItem> TutorialItems = [];
    public SpawnerState SpawnerStartState;
    public SpawnerState SpawnerSkippedState;
}

/// <summary>The numbers of a chest.</summary>
public class ChestSpawnerConfig
{
    public bool UsesEnergy;
    public int Capacity;

    /// <summary>Seconds to open.</summary>
    public int ChargeTime;
    public int GemSkipAmount;
    public int GemDecreaseCount;

    /// <summary>The items come in the table's order, not by chance.</summary>
    public bool NonProbabilistic;
    public List<SpawnedItem> SpawnedItems = [];
}

/// <summary>A chest's contents by player level.</summary>
public class LevelBasedChestSpawnerConfig
{
    public List<LevelBasedChestSpawn> LevelBasedChestSpawnList = [];

    /// <summary>The contents from one player level on.</summary>
    public class LevelBasedChestSpawn
    {
        public int LevelThreshold;
        public List<SpawnedItem> SpawnedItems = [];
    }
}

/// <summary>The numbers of a spawner that runs out.</summary>
public class PerishableSpawnerConfig
{
    public int SetID;
    public bool UsesEnergy;
    public int Capacity;
    public bool NonProbabilistic;
    public bool HasProgressText;

    /// <summary>Each use has a table of its own, and those beyond the last table share it.</summary>
    public bool UseIndexedSpawn;
    public List<SpawnedItem> SpawnedItems = [];
    public List<SpawnIndexedItemGroup> IndexedSpawnedItemGroups = [];

    public List<SpawnedItem> GetSpawnedItems(bool useOriginalSetID) => InPlay(SpawnedItems, useOriginalSetID);

    /// <param name="left">How often it can still be used after this use.</param>
    public List<SpawnedItem> GetSpawnedItemsOfUse(int left)
    {
        var group = !UseIndexedSpawn
            ? null
            : IndexedSpawnedItemGroups.Find(each => each.Index == Capacity - left) ?? IndexedSpawnedItemGroups.LastOrDefault();
        return InPlay(group?.SpawnedItems ?? SpawnedItems, useOriginalSetID: false);
    }

    /// <summary>A box that belongs to no chain gives the items of whichever generation the player has reached.</summary>
    private List<SpawnedItem> InPlay(List<SpawnedItem> table, bool useOriginalSetID)
    {
        if (Live.IsEventScreen || Live.Chains.GetItemLinkWithItemSet(SetID) != null)
            return table;
        var board = Live.MainBoard;
        return SpawnTable.Map(table, kind => useOriginalSetID ? board.GetExactItemData(kind) : board.GetBoardItemData(kind));
    }
}

/// <summary>What a perishable spawner may give at one of its uses, counted from 1.</summary>
public class SpawnIndexedItemGroup
{
    public int Index;
    public List<SpawnedItem> SpawnedItems = [];
}

/// <summary>A pick box's candidates by player level.</summary>
public class PickBoxConfig
{
    public PickBoxLevelBucket[] PickBoxLevelBuckets = [];
}

/// <summary>The candidates for the three options of a pick box, up to one player level.</summary>
public class PickBoxLevelBucket
{
    public int MaxLevel;
    public List<SpawnedItem> SpawnedItems1 = [];
    public List<SpawnedItem> SpawnedItems2 = [];
    public List<SpawnedItem> SpawnedItems3 = [];
}

/// <summary>The rewards in a pick box of the daily challenge.</summary>
public class DailyChallengePickBoxConfig
{
    public List<DailyChallengeRewardData> SpawnedItems = [];
}

/// <summary>The numbers of the chest that helps with tasks.</summary>
public class TaskSupportChestConfig
{
    public int Capacity;
    public List<TaskSupportChestCategory> Categories = [];
}

/// <summary>One kind of help in that chest, with its chance.</summary>
public class TaskSupportChestCategory
{
    public float Probability;
    public Dictionary<int, TaskSupportChestCategorySet> Sets = [];
}

/// <summary>The levels of one set that a kind of help may give.</summary>
public class TaskSupportChestCategorySet
{
    public int SetID;
    public int MinLevel;
    public int MaxLevel;
}
