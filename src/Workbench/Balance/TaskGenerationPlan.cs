namespace Workbench;

/// <summary>
/// The designer's few numbers, <c>content/tasks/generation.json</c>, from which the settings of generated tasks are worked out.
/// </summary>
internal sealed class TaskGenerationPlan
{
    public int FirstLevel { get; init; }
    public int LoopStart { get; init; }
    public int LoopEnd { get; init; }
    public float EnergyGemIndex { get; init; }
    public float CoinsForOneGem { get; init; }
    public float XpForOneGem { get; init; }

    /// <summary>The part of an item's price above this pays only <see cref="XpShareBeyond"/> of the usual XP.</summary>
    public float FullXpUpToGems { get; init; }
    public float XpShareBeyond { get; init; }
    public int Backups { get; init; }
    public int[] BackupSeconds { get; init; } = [];
    public int SweepSurplus { get; init; }
    public int SweepCount { get; init; }

    /// <summary>Members of the finished record that are taken over as they stand, such as the versions that force a reset.</summary>
    public Dictionary<string, int> Versions { get; init; } = [];
    public LevelSettings[] Levels { get; init; } = [];
    public TaskSlotSettings[] Slots { get; init; } = [];
    public RatingTier[] Tiers { get; init; } = [];
    public RequestedItemSet[] Sets { get; init; } = [];
    public IntroTasks[] Intros { get; init; } = [];

    /// <summary>From a level on: the price of an ordinary task, and the bag's copies of one, two and three goals.</summary>
    public sealed record LevelSettings(int From, float Gems, int[] GoalCounts);

    /// <summary>Slots whose price range is given in shares of the ordinary task's price.</summary>
    public sealed record TaskSlotSettings(BoardTaskDifficultyType Difficulty, int Count, float Min, float Max, int CooldownSeconds);

    /// <summary>From a rating on, tasks and levels are this share of their ordinary size.</summary>
    public sealed record RatingTier(int MinRating, float Share);

    public sealed record RequestedItemSet(int Set, int From, int Copies, int LowestLevel);

    /// <summary>The tasks that introduce their sets at a level, each as items parted by spaces.</summary>
    public sealed record IntroTasks(int Level, string[] Tasks);
}
