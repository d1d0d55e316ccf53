namespace RibbonRoom;

public partial class PlayerSave
{
    public bool IsItemNullOrEmpty(ItemEntity? item) => item is null or { Level: 0, SetID: 0 };

    public int GetAccessibleBoardItemCount(int level, int itemSetId) =>
        Positions.CountAccessibleItems(new ItemInfo(itemSetId, level).ToSavedItem());

    public int GetOwnedItemCount(int level, int itemSetId)
    {
        var kind = new ItemInfo(itemSetId, level).ToSavedItem();
        int count = Positions.CountAccessibleItems(kind);
        foreach (var item in Inventory.InventoryItems)
            count += item.ToItemInfo() == kind ? 1 : 0;
        foreach (var reward in User.ActiveRewards)
            count += reward.ToItemInfo() == kind ? 1 : 0;
        return count;
    }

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
        EventRaiser.RequestPlayerDataSave();
        if (count > 0)
            LogManager.LogWarning($"Set {itemSetId} is removed from game with count {count}");
    }
}
