namespace RibbonRoom;

// Determines which spawners the chest of a player level must still contain. If the config moves a spawner to another level, the player may
// already have it, or may have passed the new level without getting it.
public partial class ItemChainManager
{
    /// <summary>Returns the highest level of a spawner in the chests of all completed player levels, or 0 if there is none.</summary>
    public int GetMaxSpawnerLevelInEarlierChests(int spawnerSetId) =>
        CurrentGame
            .Balance.LevelRewardsConfig.LevelData.LevelItems.Where(row => row.Level < Player!.User.Level)
            .SelectMany(row => row.LevelUpReward?.Rewards ?? [])
            .Where(reward => reward.ItemSet == spawnerSetId)
            .Select(reward => reward.ItemLevel)
            .DefaultIfEmpty()
            .Max();

    /// <summary>
    /// Returns the rewards of a chest without the spawners that the player already has. If the player has only lower levels of a spawner,
    /// the chest contains what is missing to merge the promised one.
    /// </summary>
    public List<LevelItemReward> ExcludeOwnedSpawners(List<LevelItemReward> chestItems) => [.. chestItems.SelectMany(GetMissingSpawners)];

    private List<LevelItemReward> GetMissingSpawners(LevelItemReward reward)
    {
        var generationOfReward = _generations.Find(generation => generation.SpawnerSetId == reward.ItemSet);
        if (generationOfReward is not { GenerationIndex: > 0 })
            return [reward];
        var shelvedSpawners = Player!.Inventory.GetShelvedSpawners().FindAll(item => item.SetID == reward.ItemSet);
        var ownedValue = GetValuesOfOwnedItems(reward.ItemSet).Sum() + shelvedSpawners.Sum(item => GetLevelOneItemsNeeded(item.Level));
        var rewardValue = GetLevelOneItemsNeeded(reward.ItemLevel) * Math.Max(1, reward.Amount);
        return SplitValueIntoSpawners(rewardValue - ownedValue, reward);
    }

    private static List<LevelItemReward> SplitValueIntoSpawners(int missingValue, LevelItemReward reward)
    {
        List<LevelItemReward> missingSpawners = [];
        while (missingValue > 0)
        {
            var highestMissingLevel = int.Log2(missingValue) + 1;
            var level = Math.Min(reward.ItemLevel, highestMissingLevel);
            missingSpawners.Add(
                new()
                {
                    ItemSet = reward.ItemSet,
                    ItemLevel = level,
                    Amount = 1,
                }
            );
            missingValue -= GetLevelOneItemsNeeded(level);
        }
        return missingSpawners;
    }
}
