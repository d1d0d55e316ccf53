namespace RibbonRoom;

public partial class BoardController
{
    /// <summary>On the board and in the inventory. Counted when asked, so that no way of losing a chest can leave it wrong.</summary>
    public int ChargingChestCount =>
        SavedPositions.Count(saved => IsChargingChest(saved.Item)) + GetInventoryEntity().InventoryItems.Count(IsChargingChest);

    /// <summary>Waiting chests ask to be opened, but only while no other one is being opened.</summary>
    /// <param name="newChest">It is being made and stands on no position yet.</param>
    public void UpdateUnopenedChestMarks(ItemController? newChest = null)
    {
        var chests = Items.Append(newChest).OfType<ItemController>().Where(item => item.Data is BoardItemChestSpawner).ToList();
        var isStoredChestCharging = GetInventoryEntity().InventoryItems.Exists(IsChargingChest);
        var isBoardChestCharging = chests.Exists(chest =>
            IsChargingChest(chest.Entity) && ((BoardItemChestSpawner)chest.Data).Config.GemSkipAmount > 0
        );
        var canStartCharging = !isStoredChestCharging && !isBoardChestCharging;
        foreach (var chest in chests)
        {
            if (canStartCharging && chest.Entity.ChestState == ChestState.WAITING)
                chest.MarkAsUnopenedChest();
            else
                chest.HideUnopenedChestMark();
        }
    }

    private static bool IsChargingChest(ItemEntity? item) => item?.ChestState == ChestState.CHARGING;
}
