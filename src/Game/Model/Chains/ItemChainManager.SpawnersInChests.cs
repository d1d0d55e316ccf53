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
        if (_links.Find(link => link.SpawnerSetId == reward.ItemSet) is not { LinkIndex: > 0 })
            return [reward];
        var shelf = Player!.Inventory.GetShelvedSpawners().FindAll(item => item.SetID == reward.ItemSet);
        int held = GetMergePointsOfOwnedItems(reward.ItemSet).Sum() + shelf.Sum(item => GetMergePoints(item.Level)),
            missing = GetMergePoints(reward.ItemLevel) * Math.Max(1, reward.Amount) - held;
        List<RegularReward> pieces = [];
        while (missing > 0)
        {
            int level = Math.Min(reward.ItemLevel, int.Log2(missing) + 1);
            pieces.Add(
                new()
                {
                    ItemSet = reward.ItemSet,
                    ItemLevel = level,
                    Amount = 1,
                }
            );
            missing -= GetMergePoints(level);
        }
        return pieces;
    }
}
