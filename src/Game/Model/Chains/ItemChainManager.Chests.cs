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
    public List<RegularReward> GetMissing(List<RegularReward> chest) => [.. chest.SelectMany(Missing)];

    private List<RegularReward> Missing(RegularReward thing)
    {
        if (_links.Find(link => link.SpawnerSetId == thing.ItemSet) is not { LinkIndex: > 0 })
            return [thing];
        var shelf = Player!.Inventory.GetSpawnerInventoryItemEntities().FindAll(item => item.SetID == thing.ItemSet);
        int held = PointsHeld(thing.ItemSet).Sum() + shelf.Sum(item => PointsOf(item.Level)),
            missing = PointsOf(thing.ItemLevel) * Math.Max(1, thing.Amount) - held;
        List<RegularReward> pieces = [];
        while (missing > 0)
        {
            int level = Math.Min(thing.ItemLevel, int.Log2(missing) + 1);
            pieces.Add(
                new()
                {
                    ItemSet = thing.ItemSet,
                    ItemLevel = level,
                    Amount = 1,
                }
            );
            missing -= PointsOf(level);
        }
        return pieces;
    }
}
