namespace RibbonRoom;

/// <summary>
/// Determines which spawners the chest of a player level must still contain. If the config moves a spawner to another level, the player may
/// already have it, or may have passed the new level without getting it.
/// </summary>
public sealed class SpawnersInLevelUpChests(ItemChainManager chains)
{
    /// <summary>Returns the highest level of a spawner in the chests of all completed player levels, or 0 if there is none.</summary>
    public int GetMaxSpawnerLevelInEarlierLevelUpChests(int spawnerSetId) =>
        CurrentGame
            .Balance.LevelRewardsConfig.LevelData.LevelItems.Where(row => row.Level < chains.PlayerSave!.User.Level)
            .SelectMany(row => row.LevelUpReward?.Rewards ?? [])
            .Where(reward => reward.ItemSet == spawnerSetId)
            .Select(reward => reward.ItemLevel)
            .DefaultIfEmpty()
            .Max();

    /// <summary>
    /// Returns the rewards of a chest without the spawners that the player already has. If the player has only lower levels of a spawner,
    /// the chest contains what is missing to merge the promised one. Spawners of a chain's first version always stay in the chest.
    /// </summary>
    public List<LevelUpItemReward> ExcludeOwnedSpawners(List<LevelUpItemReward> chestItems) =>
        [.. chestItems.SelectMany(SubtractOwnedSpawnersFromReward)];

    private List<LevelUpItemReward> SubtractOwnedSpawnersFromReward(LevelUpItemReward reward)
    {
        var isSpawnerOfLaterVersion = chains.FindChainVersionOfSpawner(reward.ItemSet) is { VersionIndex: > 0 };
        if (!isSpawnerOfLaterVersion)
            return [reward];
        var shelvedSpawners = chains.PlayerSave!.GetOwnedItems(ItemPlaces.SpawnerShelf).Where(item => item.SetID == reward.ItemSet);
        var ownedValue =
            new SpawnersToKeep(chains).CountLevelOneItemsInEachOwnedItem(reward.ItemSet).Sum()
            + shelvedSpawners.Sum(item => MergeRules.CountLevelOneItems(item.Level));
        var rewardValue = MergeRules.CountLevelOneItems(reward.ItemLevel) * Math.Max(1, reward.Amount);
        return CreateRewardsForMissingSpawners(rewardValue - ownedValue, reward);
    }

    private static List<LevelUpItemReward> CreateRewardsForMissingSpawners(int missingLevelOneItemCount, LevelUpItemReward reward)
    {
        List<LevelUpItemReward> missingSpawners = [];
        while (missingLevelOneItemCount > 0)
        {
            var highestMissingLevel = int.Log2(missingLevelOneItemCount) + 1;
            var level = Math.Min(reward.ItemLevel, highestMissingLevel);
            missingSpawners.Add(
                new()
                {
                    ItemSet = reward.ItemSet,
                    ItemLevel = level,
                    Amount = 1,
                }
            );
            missingLevelOneItemCount -= MergeRules.CountLevelOneItems(level);
        }
        return missingSpawners;
    }
}
