namespace RibbonRoom;

public partial class BoardController
{
    /// <summary>The number of charging chests on the board and in the inventory.</summary>
    public int ChargingChestCount =>
        SavedPositions.Count(saved => IsChargingChest(saved.Item)) + GetInventoryEntity().InventoryItems.Count(IsChargingChest);

    /// <summary>
    /// Shows a mark on each chest that the player can start to open. No chest is marked while any chest is charging in the inventory, or
    /// while a chest that can be opened early for gems is charging on the board.
    /// </summary>
    /// <param name="newChest">A chest that is being created and is not on a position yet.</param>
    public void UpdateUnopenedChestMarks(ItemController? newChest = null)
    {
        var chests = Items.Append(newChest).OfType<ItemController>().Where(item => item.Data is ChestBoardItem).ToList();
        var isBlockedByStoredChest = GetInventoryEntity().InventoryItems.Exists(IsChargingChest);
        var isBlockedByChestOnBoard = chests.Exists(IsChargingChestWithGemPrice);
        var canStartCharging = !isBlockedByStoredChest && !isBlockedByChestOnBoard;
        foreach (var chest in chests)
        {
            if (canStartCharging && chest.Entity.ChestState == ChestState.WAITING)
                chest.MarkAsUnopenedChest();
            else
                chest.HideUnopenedChestMark();
        }
    }

    // True if the player can pay gems to open this charging chest immediately.
    private static bool IsChargingChestWithGemPrice(ItemController chest) =>
        IsChargingChest(chest.Entity) && ((ChestBoardItem)chest.Data).Config.GemSkipAmount > 0;

    private static bool IsChargingChest(ItemEntity? item) => item?.ChestState == ChestState.CHARGING;
}
