namespace RibbonRoom;

/// <summary>The table of player levels. For levels after the last row, the rows from <see cref="LoopIndex"/> on are repeated.</summary>
public partial class LevelData
{
    public List<LevelTableRow> LevelItems = [];
    public int LoopIndex;

    public int GetLevelRowNumber(int playerLevel)
    {
        int rowCount = LevelItems.Count;
        if (playerLevel <= rowCount)
            return playerLevel;
        // If the table was shortened, the loop index may lie outside of it.
        int loopStart = Math.Max(1, Math.Min(LoopIndex, rowCount));
        int loopLength = rowCount - loopStart + 1;
        return loopStart + (playerLevel - rowCount - 1) % loopLength;
    }

    /// <summary>Returns the current level, with the chest that it had when the player reached it.</summary>
    public LevelTableRow GetCurrentLevelRow(UserEntity user) => CreateLevelRow(user.Level, GetChestOfCurrentLevel(user));

    public LevelTableRow GetNextLevelRow(UserEntity user) =>
        CreateLevelRow(user.Level + 1, GetConfiguredLevelRow(user.Level + 1).LevelUpReward);

    /// <summary>
    /// Saves which chest the player gets for finishing the current level, so that later changes of the table do not affect it.
    /// </summary>
    public void SaveChestOfCurrentLevel(UserEntity user) =>
        (user.BegunChest, user.BegunChestLevel) = (GetChestOfCurrentLevel(user), user.Level);

    /// <summary>
    /// Returns the total XP at which a level begins and ends according to the table. Generated tasks can change these values.
    /// </summary>
    public int[] GetTotalXPAtLevelStartAndEnd(int playerLevel)
    {
        int start = GetTotalXPAtLevelStart(playerLevel);
        return [start, start + GetConfiguredLevelRow(playerLevel).TotalXP];
    }

    public int GetTotalXPAtLevelStart(int playerLevel) =>
        Enumerable.Range(1, playerLevel - 1).Sum(level => GetConfiguredLevelRow(level).TotalXP);

    /// <summary>Returns the XP needed within a level. If tasks are generated, it is calculated from these tasks.</summary>
    public int GetXPToFinishLevel(int playerLevel)
    {
        var xpInTable = GetConfiguredLevelRow(playerLevel).TotalXP;
        if (CurrentGame.GeneratedTasks?.TaskGenerationConfig is not { Enabled: true } config)
            return xpInTable;
        var tasks = CurrentGame.Player?.BoardTask;
        if (playerLevel < config.DynamicTaskInitialLevel || !IsRequiredXPCalculatedFromTasks(playerLevel, tasks))
            return xpInTable;
        return FindRequiredXPForGeneratedTasks(config, playerLevel, tasks) ?? xpInTable;
    }

    private static int? FindRequiredXPForGeneratedTasks(GeneratedTaskConfig config, int playerLevel, SavedTasksEntity? tasks)
    {
        var isCurrentLevel = playerLevel == CurrentGame.PlayerLevel;
        if (isCurrentLevel && tasks is { LastLevelXPRequirement: > 0 })
            return tasks.LastLevelXPRequirement;
        var configLevel = config.GetConfigLevel(playerLevel);
        if (config.FindTaskConfigOfLevel(configLevel) == null)
            return null;
        var requiredXP = config.GetXpNeededToCompleteLevel(configLevel, tasks?.GetSkillRatingForLevelXpRequirement() ?? 0);
        return requiredXP > 0 ? requiredXP : null;
    }

    private static bool IsRequiredXPCalculatedFromTasks(int playerLevel, SavedTasksEntity? tasks)
    {
        var hasDesignedTasks = tasks is { DynamicTaskEnabled: false };
        var hasReachedDynamicXpLevel = tasks?.DynamicXpFromLevel >= 1 && playerLevel >= tasks.DynamicXpFromLevel;
        return !hasDesignedTasks || hasReachedDynamicXpLevel;
    }

    private LevelUpReward GetChestOfCurrentLevel(UserEntity user) =>
        user.BegunChestLevel == user.Level && user.BegunChest is { } savedChest
            ? savedChest
            : GetConfiguredLevelRow(user.Level).LevelUpReward;

    private LevelTableRow GetConfiguredLevelRow(int playerLevel) => LevelItems[GetLevelRowNumber(playerLevel) - 1];

    private LevelTableRow CreateLevelRow(int playerLevel, LevelUpReward chest)
    {
        var copy = GetConfiguredLevelRow(playerLevel).ShallowCopy();
        copy.LevelUpReward = chest;
        try
        {
            if (CurrentGame.Player is { } player)
                copy.LevelUpReward = LetterBoxes.AddNextLetterBox(chest, playerLevel, player);
            copy.TotalXP = GetXPToFinishLevel(playerLevel);
        }
        catch (Exception failure)
        {
            LogManager.LogWarning($"Level {playerLevel} keeps its table values: {failure.Message}");
        }
        return copy;
    }
}

public class LevelTableRow
{
    public int Level;

    /// <summary>The XP needed within this level.</summary>
    public int TotalXP;
    public string LevelType = "";
    public List<LevelUpItemReward> RegularRewards = [];

    [RequiredContent("the level has no chest")]
    public LevelUpReward LevelUpReward = null!;

    /// <summary>Returns a copy of the row. Its reward objects are shared with the original, so never change them.</summary>
    public LevelTableRow ShallowCopy() => (LevelTableRow)MemberwiseClone();
}
