/*
 * Finds, counts and removes items on the board, in the inventory and among the won rewards.
 * RemoveAllItemsOfSet clears a set from all three places: RemoveStoredAndWonItems handles the last
 * two, and it goes through the board positions itself.
 */
namespace RibbonRoom;

public partial class PlayerSave
{
    /// <summary>
    /// Both numbers must be 0, so an item with level 0 but another set ID does not count as empty.
    /// </summary>
    public bool IsItemNullOrEmpty(ItemEntity? item) => item is null or { Level: 0, SetID: 0 };

    public List<BoardPositionEntity> FindPositionsOfUnboxedItems(int[] setIDs) =>
        Positions.FindAll(at => !IsItemNullOrEmpty(at.Item) && !at.Item!.IsBoxed && setIDs.Contains(at.Item.SetID));

    public string GetItemAndSlotCountsForAnalytics() =>
        $"board_{Positions.Count(at => at.Item != null)}_{Positions.Count}_inv_{Inventory.InventoryItems.Count}_{Inventory.InventorySize}";

    /// <returns>The number of removed items.</returns>
    public int RemoveStoredAndWonItems(int itemSetId)
    {
        var removedRewardCount = User.ActiveRewards.RemoveAll(reward => reward.SetID == itemSetId);
        var removedItemCount = Inventory.InventoryItems.RemoveAll(item => item.SetID == itemSetId);
        return removedRewardCount + removedItemCount;
    }

    public void RemoveAllItemsOfSet(int itemSetId)
    {
        var onBoard = Positions.FindAll(position => position.Item?.SetID == itemSetId);
        int count = RemoveStoredAndWonItems(itemSetId) + onBoard.Count;
        onBoard.ForEach(position => position.RemoveItemAndItemUnderCloud());
        // The save is requested even if nothing was removed; only the warning depends on the
        // count.
        EventRaiser.RequestPlayerDataSave();
        if (count > 0)
            LogManager.LogWarning($"Set {itemSetId} is removed from game with count {count}");
    }
}
