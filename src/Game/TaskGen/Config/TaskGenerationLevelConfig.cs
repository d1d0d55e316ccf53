namespace RibbonRoom;

/// <summary>How tasks are generated, starting from one player level.</summary>
public class TaskGenerationLevelConfig
{
    public int Level;

    /// <summary>The bag from which the number of a task's goals is picked: how many copies of each number it contains.</summary>
    public JsonIntDictionary<int>? ItemCountBag;

    /// <summary>The bag from which a task's item sets are picked: how many copies of each set it contains.</summary>
    public JsonIntDictionary<int>? ItemSetBag;

    [RequiredContent("players get no tasks")]
    public List<TaskTierConfig>? TierConfigs;

    internal bool HasTaskSlots => TierConfigs is { Count: > 0 } tiers && tiers.TrueForAll(tier => tier.HasTaskSlots);
}

/// <summary>The designed tasks that introduce the new item sets of a level.</summary>
public class IntroTaskLevelData
{
    public int Level;
    public List<CustomerTask>? StaticTasks;

    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int>? UnlockedItemSets;
}

/// <summary>The XP needed to complete a level, by XP rating. Applies from one player level on.</summary>
public class LevelXpConfig
{
    public int Level;
    public List<XpRatingRange>? XpRanges;
}

/// <summary>The XP needed to complete a level, starting from one XP rating.</summary>
public class XpRatingRange
{
    public int MinXpRating;
    public int XP;
    public int RolloutVersion;
}
