namespace RibbonRoom;

// A challenge removes its items when it ends. If only a wrong clock has ended it, the player gets them back.
public partial class DailyChallengeDayEntity
{
    [JsonProperty("PackedThings")]
    public List<ItemInfo> RemovedItems = [];

    /// <param name="itemSetIds">The item sets of the challenge.</param>
    public void FinishDayAndRemoveChallengeItems(IReadOnlyCollection<int> itemSetIds)
    {
        IsFinishedCompletely = true;
        if (itemSetIds.Count == 0)
            return;
        var player = CurrentGame.Player!;
        RemovedItems = GetAllOwnedItems(player).FindAll(item => itemSetIds.Contains(item.SetID));
        foreach (int setID in itemSetIds)
        {
            player.User.RemoveWonItemsOfSet(setID);
            player.Inventory.RemoveItemsOfSet(setID);
            RemoveItemsFromMainBoard(player, setID);
        }
        EventRaiser.RequestRewardsAreaUpdate();
    }

    private static List<ItemInfo> GetAllOwnedItems(PlayerSave player)
    {
        var boardItems = player.Positions.Select(position => position.Item);
        var boardAndInventoryItems = boardItems.Concat(player.Inventory.InventoryItems).OfType<ItemEntity>();
        return
        [
            .. boardAndInventoryItems.Select(item => item.ToItemInfo()),
            .. player.User.ActiveRewards.Select(reward => new ItemInfo(reward.SetID, reward.Level)),
        ];
    }

    private static void RemoveItemsFromMainBoard(PlayerSave player, int itemSetId)
    {
        if (CurrentGame.View?.Board is { IsEventBoard: false } board)
        {
            board.RemoveItemsOfSet(itemSetId);
            return;
        }
        foreach (var position in player.Positions.Where(position => position.Item?.SetID == itemSetId))
            position.RemoveItemAndItemUnderCloud();
    }

    public void ReturnRemovedItemsToPlayer()
    {
        RemovedItems.ForEach(item => CurrentGame.Player!.User.AddWonItem(item.SetID, item.Level, "daily_challenge"));
        RemovedItems.Clear();
    }
}
