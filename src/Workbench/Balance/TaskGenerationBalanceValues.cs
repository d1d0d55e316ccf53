namespace Workbench;

/// <summary>
/// The balance values from which the configuration of generated tasks is calculated; read from <c>content/tasks/generation.json</c>.
/// </summary>
internal sealed class TaskGenerationBalanceValues
{
    public int FirstLevel { get; init; }
    public int LoopStart { get; init; }
    public int LoopEnd { get; init; }
    public float EnergyGemIndex { get; init; }
    public float CoinsForOneGem { get; init; }
    public float XpForOneGem { get; init; }

    /// <summary>
    /// Up to this price in gems, an item gives full XP. For the part of its price above this value, tasks grant only the share
    /// <see cref="XpShareBeyond"/> of the usual XP.
    /// </summary>
    public float FullXpUpToGems { get; init; }
    public float XpShareBeyond { get; init; }
    public int Backups { get; init; }
    public int[] BackupSeconds { get; init; } = [];
    public int SweepSurplus { get; init; }
    public int SweepCount { get; init; }

    /// <summary>Version numbers that are copied to the configuration without changes.</summary>
    public Dictionary<string, int> Versions { get; init; } = [];
    public PlayerLevelSettings[] Levels { get; init; } = [];
    public TaskSlotSettings[] Slots { get; init; } = [];
    public SkillRatingTier[] Tiers { get; init; } = [];
    public RequestedItemSet[] Sets { get; init; } = [];
    public IntroTasks[] Intros { get; init; } = [];

    /// <summary>Settings from a player level on: the usual price of a task, and how often it has one, two or three goals.</summary>
    public sealed record PlayerLevelSettings(int From, float Gems, int[] GoalCounts);

    /// <summary>The settings for a number of task slots. Min and Max limit the price of a task, as fractions of the usual price.</summary>
    public sealed record TaskSlotSettings(TaskDifficulty Difficulty, int Count, float Min, float Max, int CooldownSeconds);

    /// <summary>If the player's skill rating is at least MinRating, the size of tasks and levels is multiplied by Share.</summary>
    public sealed record SkillRatingTier(int MinRating, float Share);

    public sealed record RequestedItemSet(int Set, int From, int Copies, int LowestLevel);

    /// <summary>
    /// The tasks that introduce new item sets at a player level. Each text lists the items of a task, separated by spaces.
    /// </summary>
    public sealed record IntroTasks(int Level, string[] Tasks);
}
