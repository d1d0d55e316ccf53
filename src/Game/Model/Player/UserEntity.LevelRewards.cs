namespace RibbonRoom;

// The gifts on the way through a level are settled when it begins: whatever becomes of the table, each comes once. So is its chest.
public partial class UserEntity
{
    /// <param name="configuredChest">What the table says, for a level that begins now.</param>
    public LevelUpReward GetOrSaveLevelChest(LevelUpReward configuredChest)
    {
        if (BegunChest == null || BegunChestLevel != Level)
        {
            BegunChest = configuredChest;
            BegunChestLevel = Level;
        }
        return BegunChest;
    }

    /// <summary>What the level under way still gives before its chest.</summary>
    public List<RegularReward> GetUpcomingRegularRewards(LevelItem currentLevel)
    {
        if (ComingGifts?.Level != Level)
            ComingGifts = new()
            {
                Level = Level,
                Gifts = currentLevel.RegularRewards.FindAll(gift => gift.RequiredXP * GetSavedToCurrentLevelXPRatio() > LevelXP),
            };
        return ComingGifts.Gifts;
    }

    private List<RegularReward>? GrantRegularRewards(LevelItem current, int reachedXP)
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
    /// A record that does not know its gifts yet may stand in a level that took less, or more, when it began. The gifts have moved with it.
    /// </summary>
    private static float GetSavedToCurrentLevelXPRatio()
    {
        var tasks = CurrentGame.Player?.BoardTask;
        if (tasks is not { DynamicTaskEnabled: true, LastLevelXPRequirement: > 0 })
            return 1;
        var currentRequirement = CurrentGame.Features?.GeneratedTaskHandler?.GetLevelXpRequirement() ?? 0;
        return currentRequirement > 0 ? tasks.LastLevelXPRequirement / (float)currentRequirement : 1;
    }

    /// <summary>They leave the list as they are paid.</summary>
    public class LevelGifts
    {
        public int Level;
        public List<RegularReward> Gifts = [];
    }
}
