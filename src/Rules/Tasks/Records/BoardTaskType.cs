namespace RibbonRoom;

/// <summary>The kind of a task. The numbers are saved.</summary>
public enum BoardTaskType
{
    Default,
    Special,
    Short,
    TimeLimited,
    GemIndex,
    Sweeper,
}

/// <summary>The difficulty of a generated task, which is also the type of its slot. Numbers and names are saved.</summary>
public enum TaskDifficulty
{
    SuperEasy,
    Easy,
    Medium,
    Hard,
    SuperHard,
    UltraHard,
}
