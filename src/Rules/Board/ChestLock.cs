namespace RibbonRoom;

/// <summary>How a chest opens: the player unlocks it, which takes a while.</summary>
/// <param name="Item">The saved chest, which the methods change.</param>
public readonly record struct ChestLock(ChestBoardItem Chest, ItemEntity Item)
{
    private const long FinishTimeIfNotCharging = -1;

    /// <summary>Counts the charging chests on the board and in its inventory.</summary>
    public static int CountChargingChests(ISavedBoard board) =>
        board.Positions.Count(position => IsCharging(position.Item)) + board.Inventory.InventoryItems.Count(IsCharging);

    public static bool CanUnlockAnotherChest(ISavedBoard board, BoardData boardData) =>
        CountChargingChests(board) < boardData.MaxChargingChestCount;

    public static bool IsCharging(ItemEntity? item) => item?.ChestState == ChestState.CHARGING;

    /// <summary>Prepares a chest that is placed on the board. A new chest is filled.</summary>
    public void Initialize()
    {
        var isNew = Item.CurrentCapacity == 0;
        if (isNew)
        {
            Item.CurrentCapacity = Chest.Config.Capacity;
            Item.ChargingFinishAtTick = FinishTimeIfNotCharging;
            Item.ChestState = ChestState.WAITING;
        }
        // The chest may have finished charging while the game was closed.
        if (HasCharged())
            SkipCharging();
    }

    public bool HasCharged() =>
        Item.ChestState == ChestState.CHARGING && Item.ChargingFinishAtTick <= DateUtils.GetCurrentUnixMilliseconds();

    public void SetState(ChestState state)
    {
        var isNewState = state != Item.ChestState;
        if (isNewState && state == ChestState.CHARGED)
            Item.ChargingFinishAtTick = FinishTimeIfNotCharging;
        if (isNewState && state == ChestState.CHARGING)
            ChargingRules.StartCharging(Chest, Item);
        Item.ChestState = state;
    }

    /// <summary>Opens the chest at once.</summary>
    public void SkipCharging() => (Item.ChestState, Item.ChargingFinishAtTick) = (ChestState.CHARGED, FinishTimeIfNotCharging);
}
