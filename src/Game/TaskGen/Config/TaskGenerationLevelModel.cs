namespace RibbonRoom;

/// <summary>How tasks are generated from one player level on.</summary>
public class TaskGenerationLevelModel
{
    public int Level;

    /// <summary>Number of goals, and its copies in the draw bag.</summary>
    public JsonIntDictionary<int>? ItemCountBag;

    /// <summary>Item set, and its copies in the draw bag.</summary>
    public JsonIntDictionary<int>? ItemSetBag;

    [RequiredContent("nobody comes")]
    public List<TaskTierConfig>? TierConfigs;

    internal bool HasTaskSlots => TierConfigs is { Count: > 0 } tiers && tiers.TrueForAll(tier => tier.HasTaskSlots);
}

/// <summary>The designed tasks that introduce a level's new item sets.</summary>
public class IntroTaskLevelData
{
    public int Level;
    public List<BoardTaskItem>? StaticTasks;

    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int>? UnlockedItemSets;
}

/// <summary>The XP that finishes a level, by XP rating, from one player level on.</summary>
public class LevelXpConfig
{
    public int Level;
    public List<XpRatingRange>? XpRanges;
}

/// <summary>The XP that finishes a level from one XP rating on.</summary>
public class XpRatingRange
{
    public int MinXpRating;
    public int XP;
    public int RolloutVersion;
}
