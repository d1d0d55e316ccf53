namespace RibbonRoom;

/// <summary>The table of levels. After its last row, it repeats from <see cref="LoopIndex"/>.</summary>
public partial class LevelData
{
    public List<LevelItem> LevelItems = [];
    public int LoopIndex;

    public int GetConfigLevelOfPlayerLevel(int userLevel)
    {
        int rowCount = LevelItems.Count;
        if (userLevel <= rowCount)
            return userLevel;
        // If the table was shortened, the loop index may lie outside of it.
        int loopStart = Math.Max(1, Math.Min(LoopIndex, rowCount));
        int loopLength = rowCount - loopStart + 1;
        return loopStart + (userLevel - rowCount - 1) % loopLength;
    }

    /// <summary>Returns the current level, with the chest that it had when the player reached it.</summary>
    public LevelItem GetCurrentLevelData(UserEntity user, bool skipRewardOverrides = false) =>
        CreateLevelItem(user.Level, skipRewardOverrides, user.GetChestOfCurrentLevel(GetLevelRow(user.Level).LevelUpReward));

    public LevelItem GetNextLevelData(UserEntity user) =>
        CreateLevelItem(user.Level + 1, skipRewardOverrides: false, GetLevelRow(user.Level + 1).LevelUpReward);

    public LevelItem GetCurrentLevelData(EventEntity eventEntity) => GetEventLevelRow(eventEntity.Step);

    public LevelItem GetNextLevelData(EventEntity eventEntity) => GetEventLevelRow(eventEntity.Step + 1);

    public LevelItem GetLastLevelData() => LevelItems[^1];

    /// <summary>Returns the total XP at which a level begins and ends, by the table alone.</summary>
    public int[] GetTotalXPRangeOfLevel(int userLevel)
    {
        int start = Enumerable.Range(1, userLevel - 1).Sum(level => GetLevelRow(level).TotalXP);
        return [start, start + GetLevelRow(userLevel).TotalXP];
    }

    public void ApplyLevelItemOverrides(int level, LevelItem levelItem, bool skipRewardOverrides)
    {
        if (!skipRewardOverrides)
            MasterController.Instance?.LetterBoxSupply?.TryAddLetterBoxToLevelReward(level, levelItem);
        OverrideXpFromDynamicConfig(level, levelItem);
    }

    /// <summary>When tasks are generated, their handler determines how much XP a level needs.</summary>
    public void OverrideXpFromDynamicConfig(int level, LevelItem levelItem)
    {
        if (CurrentGame.Features?.GeneratedTaskHandler is not { Config: { Enabled: true } config } handler)
            return;
        if (level < config.DynamicTaskInitialLevel)
            return;
        var tasks = CurrentGame.Player?.BoardTask;
        var hasDesignedTasks = tasks is { DynamicTaskEnabled: false };
        var hasReachedDynamicXpLevel = tasks?.DynamicXpFromLevel >= 1 && level >= tasks.DynamicXpFromLevel;
        if (hasDesignedTasks && !hasReachedDynamicXpLevel)
            return;

        var isCurrentLevel = level == CurrentGame.PlayerLevel;
        if (isCurrentLevel && tasks is { LastLevelXPRequirement: > 0 })
        {
            levelItem.TotalXP = tasks.LastLevelXPRequirement;
            return;
        }
        if (handler.FindLevelConfig(level) == null)
            return;
        var requiredXP = handler.GetLevelXpRequirement(level, tasks?.GetActiveXpRating() ?? 0);
        if (requiredXP > 0)
            levelItem.TotalXP = requiredXP;
    }

    private LevelItem GetLevelRow(int level) => LevelItems[GetConfigLevelOfPlayerLevel(level) - 1];

    private LevelItem GetEventLevelRow(int step) => LevelItems[Math.Clamp(step, 1, LevelItems.Count) - 1];

    private LevelItem CreateLevelItem(int level, bool skipRewardOverrides, LevelUpReward chest)
    {
        var copy = GetLevelRow(level).ShallowCopy();
        copy.LevelUpReward = chest;
        try
        {
            ApplyLevelItemOverrides(level, copy, skipRewardOverrides);
        }
        catch (Exception failure)
        {
            LogManager.LogWarning($"Level {level} keeps its table values: {failure.Message}");
        }
        return copy;
    }
}

/// <summary>One row of the table of levels.</summary>
public class LevelItem
{
    public int Level;

    /// <summary>The XP needed within this level.</summary>
    public int TotalXP;
    public string LevelType = "";
    public List<RegularReward> RegularRewards = [];

    [RequiredContent("the level has no chest")]
    public LevelUpReward LevelUpReward = null!;

    /// <summary>Returns a copy that shares the row's rewards. Callers must replace the reward objects and never change them.</summary>
    public LevelItem ShallowCopy() => (LevelItem)MemberwiseClone();
}
