namespace RibbonRoom;

/// <summary>The config for generating tasks from one player level on.</summary>
public class TaskGenerationLevelConfig
{
    public TaskConfigLevel Level;

    /// <summary>
    /// The numbers of goals are drawn at random from a bag, which is refilled when it is empty. The key is a number of goals, and the value
    /// is how many times the full bag contains it.
    /// </summary>
    public JsonDictionaryWithIntKeys<int>? ItemCountBag;

    /// <summary>
    /// The required item sets are drawn from a bag, which is refilled when it is empty. The key is the id of a set, and the value is how
    /// many times the full bag contains it.
    /// </summary>
    public JsonDictionaryWithIntKeys<int>? ItemSetBag;

    [RequiredContent("players get no tasks")]
    public List<TaskTierConfig>? TierConfigs;

    internal bool HasTaskSlots => TierConfigs is { Count: > 0 } tiers && tiers.TrueForAll(tier => tier.HasTaskSlots);
}

/// <summary>The hand-made tasks that introduce the new item sets of a level.</summary>
public class IntroTaskLevelData
{
    public TaskConfigLevel Level;
    public List<CustomerTask>? StaticTasks;

    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int>? UnlockedItemSets;
}

/// <summary>
/// The XP that players need to complete a level, depending on their XP rating. An entry applies from its level up to the next entry.
/// </summary>
public class LevelXpConfig
{
    public TaskConfigLevel Level;
    public List<RequiredXpForSkillRating>? XpRanges;
}

public class RequiredXpForSkillRating
{
    public int MinXpRating;
    public int XP;
    public int RolloutVersion;
}
