namespace RibbonRoom;

/// <summary>
/// The configs for the player's level and task rating. A new object is created when the player reaches a new level or gets a new rating.
/// </summary>
public sealed record TaskTier(TaskGenerationLevelConfig LevelConfig, TaskTierConfig Config)
{
    /// <summary>Identifies the tier in the save.</summary>
    public string Key => GetKey(LevelConfig, Config);

    public static string GetKey(TaskGenerationLevelConfig levelConfig, TaskTierConfig tierConfig) =>
        $"{levelConfig.Level}_{tierConfig.MinTaskRating}";
}
