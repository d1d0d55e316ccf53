namespace VevazAzovaz.TimedFeatures;

// The party's own items are known only on its day.
public sealed partial class DailyChallengeDayHandler : IBoardItemHandler
{
    public SerializableDictionary<int, BoardItemSetData> GetBoardItemDictionary() => Concept.ItemSets;

    public void AddSpawnerRecords(VeskSpawnerManager spawners) => spawners.ReadDailyChallengeConfig(Config, Live.MainBoard);

    internal List<ItemInfo> FindItems()
    {
        var player = Live.Player!;
        return
        [
            .. player
                .Positions.Select(position => position.Item)
                .Concat(player.Inventory.InventoryItems)
                .OfType<ItemEntity>()
                .Select(item => item.ToItemInfo())
                .Concat(player.User.ActiveRewards.Select(reward => new ItemInfo(reward.SetID, reward.Level)))
                .Where(item => Concept.ItemSets.ContainsKey(item.SetID)),
        ];
    }

    /// <summary>Only a wrong clock ends a party before its time. Its things come back among the won ones.</summary>
    internal static void GoOn(List<ItemInfo> items) =>
        items.ForEach(item => Live.Player!.User.ChangeActiveRewards(item.SetID, item.Level, "daily_challenge"));

    private void DestroyBoardItems()
    {
        var player = Live.Player!;
        foreach (int setID in Concept.ItemSets.Keys)
        {
            player.User.RemoveActiveRewards(setID);
            player.Inventory.RemoveFromInventory(setID);
            if (Live.ShownBoard is { IsEventBoard: false } board)
                board.Sweep(item => item.Entity.SetID == setID);
            else
                foreach (var position in player.Positions.Where(position => position.Item?.SetID == setID))
                    position.Clear();
        }
        EventBusRaiser.RewardAreaUIUpdate();
    }
}
