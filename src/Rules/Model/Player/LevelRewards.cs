namespace RibbonRoom;

/// <summary>
/// The rewards during the current level, without the chest at its end. They are saved when the level begins, so changes of the table do
/// not affect them.
/// </summary>
public static class LevelRewards
{
    extension(UserEntity user)
    {
        /// <summary>Returns the rewards that are left in the current level, without the chest at its end.</summary>
        public List<LevelUpItemReward> GetUnearnedRewardsBeforeLevelUp(LevelTableRow currentLevel)
        {
            if (user.ComingGifts?.Level != user.Level)
                user.ComingGifts = new()
                {
                    Level = user.Level,
                    Gifts = currentLevel.RegularRewards.FindAll(gift => gift.RequiredXP * GetRequiredXPMultiplier() > user.LevelXP),
                };
            return user.ComingGifts.Gifts;
        }

        internal List<LevelUpItemReward>? GrantLevelRewardsUpToXP(LevelTableRow currentLevel, int reachedXP)
        {
            var passed = user.GetUnearnedRewardsBeforeLevelUp(currentLevel).FindAll(gift => gift.RequiredXP <= reachedXP);
            foreach (var gift in passed)
            {
                user.ComingGifts!.Gifts.Remove(gift);
                user.AddWonItem(gift.ItemSet, gift.ItemLevel, "level_progress", Math.Max(gift.Amount, 1));
            }
            return passed.Count > 0 ? passed : null;
        }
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
        var currentRequirement = CurrentGame.GeneratedTasks?.GetLevelXpRequirement() ?? 0;
        return currentRequirement > 0 ? tasks.LastLevelXPRequirement / (float)currentRequirement : 1;
    }
}
