namespace RibbonRoom;

// A new generation's spawner comes with the chest of a level. That chest may have lain elsewhere when the player passed it, or not at all.
public partial class ItemChainManager
{
    /// <summary>The level that a spawner has in a chest which lies behind the player; 0 if none held it.</summary>
    public int GetSpawnerLevelInPassedChests(int setID) =>
        CurrentGame
            .Balance.BalanceLevelRewardConfig.LevelData.LevelItems.Where(row => row.Level < Player!.User.Level)
            .SelectMany(row => row.LevelUpReward?.Rewards ?? [])
            .Where(thing => thing.ItemSet == setID)
            .Select(thing => thing.ItemLevel)
            .DefaultIfEmpty()
            .Max();

    /// <summary>Of the spawners that a chest brings, only so much as the player is still without.</summary>
    public List<RegularReward> ExcludeOwnedSpawners(List<RegularReward> chest) => [.. chest.SelectMany(GetMissingSpawners)];

    private List<RegularReward> GetMissingSpawners(RegularReward reward)
    {
        var rewardLink = _links.Find(link => link.SpawnerSetId == reward.ItemSet);
        if (rewardLink is not { LinkIndex: > 0 })
            return [reward];
        var shelvedSpawners = Player!.Inventory.GetShelvedSpawners().FindAll(item => item.SetID == reward.ItemSet);
        var ownedPoints = GetMergePointsOfOwnedItems(reward.ItemSet).Sum() + shelvedSpawners.Sum(item => GetMergePoints(item.Level));
        var rewardPoints = GetMergePoints(reward.ItemLevel) * Math.Max(1, reward.Amount);
        var missingPoints = rewardPoints - ownedPoints;
        List<RegularReward> missingSpawners = [];
        while (missingPoints > 0)
        {
            var highestMissingLevel = int.Log2(missingPoints) + 1;
            var level = Math.Min(reward.ItemLevel, highestMissingLevel);
            missingSpawners.Add(
                new()
                {
                    ItemSet = reward.ItemSet,
                    ItemLevel = level,
                    Amount = 1,
                }
            );
            missingPoints -= GetMergePoints(level);
        }
        return missingSpawners;
    }
}
