/*
 * Checks whether a dropped item may be stored, flies it to the inventory button and then stores
 * it. TryStart answers before the flight ends, so storing can still fail later; the item is then
 * sent back to its cell. The flight lock is held from the start of the flight until
 * StoreInInventoryAfterFlight.
 */
namespace RibbonRoom;

/// <summary>Stores an item that the player has dropped on the inventory button.</summary>
public sealed class InventoryDrop(ItemController item, InventoryButton inventoryButton)
{
    /// <summary>Returns false if the item cannot be stored now. It then returns to its cell.</summary>
    public bool TryStart()
    {
        if (item.Board.Tutorial.ActiveStep is { CanStoreItems: false })
            return false;
        switch (item.Board.Inventory.PredictStorageOutcome(item))
        {
            // An item that the tutorial needs on the board fails this condition and reaches the
            // default case, which refuses it without a warning.
            case StorageOutcome.Stored when !item.Board.Tutorial.IsItemNeededOnBoard(item.Entity):
                FlyToInventory();
                return true;
            case StorageOutcome.NotStorable:
                item.ShowWarning(BoardWarningType.CAN_NOT_STORE_INVENTORY);
                return false;
            case StorageOutcome.InventoryFull:
                item.ShowWarning(BoardWarningType.FULL);
                LogManager.Log("Inventory is full");
                PackageOfferPopup.TryOpenInventorySlotOffer(wasShopJustClosed: false);
                return false;
            default:
                return false;
        }
    }

    private void FlyToInventory()
    {
        // Remembered so that the end of the flight can tell whether the controller still shows the
        // same item.
        var data = item.ItemRuntimeData;
        item.Animations.EndLift();
        var flightLock = item.Locks.Lock(ItemLockReason.FlightToInventory);
        item.Sorting.Set(new SortingLayerAndOrder(SortingLayer.TopLayer, 0));
        var flight = item.RunningAnimations.StartAnimationTowards(
            item.StoreInInventoryAnimation,
            item.Node,
            inventoryButton.Node.WorldPosition
        );
        // Without a flight there is no callback to wait for, so the item is stored at once.
        if (flight == null)
        {
            StoreInInventoryAfterFlight(data, flightLock);
            return;
        }
        var inputBlock = InputBlocker.Block(item);
        // Storing happens when the tween is killed. The using statement lifts the input block
        // afterwards, even if storing throws.
        flight.OnKill(() =>
        {
            using (inputBlock)
                StoreInInventoryAfterFlight(data, flightLock);
        });
    }

    private void StoreInInventoryAfterFlight(ItemRuntimeData runtimeData, IDisposable flightLock)
    {
        // Released before the check below, so the lock does not remain when the item has changed
        // in the meantime.
        flightLock.Dispose();
        if (!item.IsStillSameItem(runtimeData))
            return;
        if (!item.Board.Inventory.TryStore(item))
            item.Board.ReturnItemToCell(item);
    }
}
