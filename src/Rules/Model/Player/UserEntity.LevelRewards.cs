namespace RibbonRoom;

// The rewards during the current level and the chest at its end. They are saved when the level begins, so changes of the table do not
// affect them.
public partial class UserEntity
{
    public LevelUpReward GetOrSaveChestOfCurrentLevel(LevelUpReward configuredChest)
    {
        if (BegunChest == null || BegunChestLevel != Level)
        {
            BegunChest = configuredChest;
            BegunChestLevel = Level;
        }
        return BegunChest;
    }

    /// <summary>Returns the rewards that are left in the current level, without the chest at its end.</summary>
    public List<LevelUpItemReward> GetUnearnedRewardsBeforeLevelUp(LevelTableRow currentLevel)
    {
        if (ComingGifts?.Level != Level)
            ComingGifts = new()
            {
                Level = Level,
                Gifts = currentLevel.RegularRewards.FindAll(gift => gift.RequiredXP * GetRequiredXPMultiplier() > LevelXP),
            };
        return ComingGifts.Gifts;
    }

    private List<LevelUpItemReward>? GrantLevelRewardsUpToXP(LevelTableRow currentLevel, int reachedXP)
    {
        var passed = GetUnearnedRewardsBeforeLevelUp(currentLevel).FindAll(gift => gift.RequiredXP <= reachedXP);
        foreach (var gift in passed)
        {
            ComingGifts!.Gifts.Remove(gift);
            AddWonItem(gift.ItemSet, gift.ItemLevel, "level_progress", Math.Max(gift.Amount, 1));
        }
        return passed.Count > 0 ? passed : null;
    }

    /// <summary>
    /// Returns the XP that the current level needs, divided by the XP that it would need if it began now. Older saves lack the level's
    /// rewards, so the XP values in the table are multiplied by this ratio.
    /// </summary>
    private static float GetRequiredXPMultiplier()
    {
        var tasks = CurrentGame.Player?.BoardTask;
        if (tasks is not { DynamicTaskEnabled: true, LastLevelXPRequirement: > 0 })
            return 1;
        var currentRequirement = CurrentGame.RunningFeatures?.GeneratedTaskHandler?.GetLevelXpRequirement() ?? 0;
        return currentRequirement > 0 ? tasks.LastLevelXPRequirement / (float)currentRequirement : 1;
    }
}
