namespace RibbonRoom;

/// <summary>Where a task comes from. The numbers are saved.</summary>
public enum BoardTaskType
{
    Default,
    Special,
    Short,
    TimeLimited,
    GemIndex,
    Sweeper,
}

/// <summary>The slots that generated tasks fill. The numbers and the names are saved.</summary>
public enum BoardTaskDifficultyType
{
    SuperEasy,
    Easy,
    Medium,
    Hard,
    SuperHard,
    UltraHard,
}
