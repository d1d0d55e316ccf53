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
        var ownedItems = player.GetOwnedItems(ItemPlaces.Board | ItemPlaces.Inventory | ItemPlaces.RewardsArea);
        RemovedItems = [.. ownedItems.Where(item => itemSetIds.Contains(item.SetID))];
        foreach (int setID in itemSetIds)
        {
            player.User.RemoveWonItemsOfSet(setID);
            player.Inventory.RemoveItemsOfSet(setID);
            RemoveItemsFromMainBoard(player, setID);
        }
        EventRaiser.RequestRewardsAreaUpdate();
    }

    private static void RemoveItemsFromMainBoard(PlayerSave player, int itemSetId)
    {
        // A loaded board must remove the items from the screen, too.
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
