/*
 * Moves items from board positions into the inventory and back, and freezes a running charge in
 * between. PredictOutcome only reports what storing would do, while TryStore moves the item and
 * checks nothing but room, so level and item state must be checked beforehand. PauseCharging saves
 * the time left as a duration, and TakeOut turns it back into a finish time.
 */
namespace RibbonRoom;

public enum StorageOutcome
{
    Stored,
    /// <summary>
    /// Covers both a player below the unlock level and an item in jelly, a bubble or a box.
    /// </summary>
    Refused,

    /// <summary>The item can never be stored in this state.</summary>
    NotStorable,
    InventoryFull,
}

/// <summary>Moves items between a board and its inventory, in the save. A stored item does not charge.</summary>
public sealed class ItemStorage(ISavedBoard board, BoardData boardData, PlayerSave player)
{
    public const int UnlockLevel = 2;
    private const long RemainingChargeMsIfNotCharging = -1;

    public bool IsUnlocked => player.User.Level >= UnlockLevel;

    private InventoryEntity Inventory => board.Inventory;

    /// <summary>Returns what would happen if the player stored this item now.</summary>
    public StorageOutcome PredictOutcome(ItemEntity item, BoardItemData data)
    {
        if (!IsUnlocked)
            return StorageOutcome.Refused;
        // Tested before the jelly, bubble and box check, so an item to which both apply gives
        // NotStorable.
        if (data.PreventsStoringInInventory(item))
            return StorageOutcome.NotStorable;
        if (item.IsInJellyOrBubbleOrBox())
            return StorageOutcome.Refused;
        return HasRoomFor(data) ? StorageOutcome.Stored : StorageOutcome.InventoryFull;
    }

    /// <summary>Moves the item on this position to the spawner shelf or to a free slot. Returns false if there is no room for it.</summary>
    public bool TryStore(BoardPositionEntity position, BoardItemData data)
    {
        var item = position.Item!;
        // The shelf is tried first, so a slot is used only if the shelf does not take the item.
        if (!TryPutOnSpawnerShelf(position, data) && !TryPutIntoSlot(position))
            return false;
        PauseCharging(item, data);
        return true;
    }

    public void TakeOut(ItemEntity item, BoardItemData data, BoardPositionEntity newPosition)
    {
        // Must precede Initialize, which would treat a charging chest as charged if its old finish
        // time had passed during storage.
        ResumeCharging(item, data);
        ItemStartState.Initialize(item, boardData);
        Inventory.MoveToBoard(item, newPosition);
    }

    private bool HasRoomFor(BoardItemData data) => Inventory.CanAddToSpawnerShelf(data) || !Inventory.IsFull();

    private bool TryPutOnSpawnerShelf(BoardPositionEntity position, BoardItemData data)
    {
        if (!Inventory.CanAddToSpawnerShelf(data))
            return false;
        var chains = CurrentGame.ItemChains;
        return Inventory.TryAddToSpawnerShelf(position.Item!, chains.FindChainVersionOfItemSet(data.SetID)!, chains, position);
    }

    private bool TryPutIntoSlot(BoardPositionEntity position)
    {
        if (Inventory.IsFull())
            return false;
        Inventory.AddToInventory(position.Item!, position);
        return true;
    }

    /// <summary>
    /// A chest with 90 seconds left saves 90000. Taken out an hour later, it finishes 90 seconds
    /// after that.
    /// </summary>
    private static void PauseCharging(ItemEntity item, BoardItemData data)
    {
        var remainingChargeMs = item.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds();
        var keepsRemainingTime = IsCharging(item, data) && remainingChargeMs > 0;
        item.NextRechargeAt = 0;
        item.InventoryRemainingChargingTick = keepsRemainingTime ? remainingChargeMs : RemainingChargeMsIfNotCharging;
    }

    private static void ResumeCharging(ItemEntity item, BoardItemData data)
    {
        // Without a saved remainder the old finish time stays, so a chest whose time was up when
        // stored is opened by Initialize.
        if (!IsCharging(item, data) || item.InventoryRemainingChargingTick <= 0)
            return;
        item.ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + item.InventoryRemainingChargingTick;
        item.InventoryRemainingChargingTick = RemainingChargeMsIfNotCharging;
    }

    /// <summary>
    /// Where the data does not pause charging, the finish time is left alone and keeps running by
    /// the clock.
    /// </summary>
    private static bool IsCharging(ItemEntity item, BoardItemData data) =>
        data.PausesChargingInInventory() && (item.ChestState == ChestState.CHARGING || item.SpawnerState == SpawnerState.NO_CAPACITY);
}
