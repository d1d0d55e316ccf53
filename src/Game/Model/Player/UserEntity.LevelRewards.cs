namespace RibbonRoom;

// The rewards within a level and its chest are saved when the level begins. So the player gets each reward exactly once, even if the table
// changes.
public partial class UserEntity
{
    /// <param name="configuredChest">The chest in the table, used if the level begins now.</param>
    public LevelUpReward GetChestOfCurrentLevel(LevelUpReward configuredChest)
    {
        if (BegunChest == null || BegunChestLevel != Level)
        {
            BegunChest = configuredChest;
            BegunChestLevel = Level;
        }
        return BegunChest;
    }

    /// <summary>Returns the rewards that the current level still grants before its chest.</summary>
    public List<LevelItemReward> GetUpcomingRegularRewards(LevelTableRow currentLevel)
    {
        if (ComingGifts?.Level != Level)
            ComingGifts = new()
            {
                Level = Level,
                Gifts = currentLevel.RegularRewards.FindAll(gift => gift.RequiredXP * GetLevelXPRequirementRatio() > LevelXP),
            };
        return ComingGifts.Gifts;
    }

    private List<LevelItemReward>? GrantRegularRewards(LevelTableRow current, int reachedXP)
    {
        var passed = GetUpcomingRegularRewards(current).FindAll(gift => gift.RequiredXP <= reachedXP);
        foreach (var gift in passed)
        {
            ComingGifts!.Gifts.Remove(gift);
            AddWonItem(gift.ItemSet, gift.ItemLevel, "level_progress", Math.Max(gift.Amount, 1));
        }
        return passed.Count > 0 ? passed : null;
    }

    /// <summary>
    /// Older saves don't contain the level's rewards, so those in the table are used. The level may have needed less or more XP when it
    /// began. The XP at which each reward is granted is therefore multiplied by this ratio.
    /// </summary>
    private static float GetLevelXPRequirementRatio()
    {
        var tasks = CurrentGame.Player?.BoardTask;
        if (tasks is not { DynamicTaskEnabled: true, LastLevelXPRequirement: > 0 })
            return 1;
        var currentRequirement = CurrentGame.Features?.GeneratedTaskHandler?.GetLevelXpRequirement() ?? 0;
        return currentRequirement > 0 ? tasks.LastLevelXPRequirement / (float)currentRequirement : 1;
    }

    /// <summary>The rewards that are still to come in a level. They are removed as they are granted.</summary>
    public class UpcomingLevelRewards
    {
        public int Level;
        public List<LevelItemReward> Gifts = [];
    }
}
