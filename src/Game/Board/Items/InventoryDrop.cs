namespace RibbonRoom;

/// <summary>Stores an item that the player has dropped on the inventory button.</summary>
public sealed class InventoryDrop(ItemController item, Button inventoryButton)
{
    /// <summary>Returns false if the item cannot be stored now. It then returns to its cell.</summary>
    public bool TryStart()
    {
        if (item.Board.Tutorial.ActiveStep is { CanStoreItems: false } || item.Board.PlayerSave.User.Level < 2)
            return false;
        if (item.Data.PreventsStoringInInventory(item.Entity))
        {
            item.ShowWarning(BoardWarningType.CAN_NOT_STORE_INVENTORY);
            return false;
        }
        if (item.Entity.IsInJellyOrBubbleOrBox())
            return false;
        var inventory = item.Board.Session.GetInventoryEntity();
        if (!inventory.CanAddToSpawnerShelf(item.Data) && inventory.IsFull())
        {
            item.ShowWarning(BoardWarningType.FULL);
            LogManager.Log("Inventory is full");
            PackageOfferPopup.TryOpenInventorySlotOffer(wasShopJustClosed: false);
            return false;
        }
        if (item.Board.Tutorial.IsItemNeededOnBoard(item.Entity))
            return false;
        FlyToInventory();
        return true;
    }

    private void FlyToInventory()
    {
        var data = item.ItemRuntimeData;
        item.Animations.EndLift();
        data.MergeTargetLock = true;
        item.SetSorting(new SortingLayerAndOrder(SortingLayer.TopLayer, 0));
        var flight = item.RunningAnimations.StartAnimationTowards(
            item.StoreInInventoryAnimation,
            item.Node,
            inventoryButton.Node.WorldPosition
        );
        if (flight == null)
        {
            StoreInInventoryAfterFlight(data);
            return;
        }
        var inputBlock = InputBlocker.Block(item);
        flight.OnKill(() =>
        {
            using (inputBlock)
                StoreInInventoryAfterFlight(data);
        });
    }

    private void StoreInInventoryAfterFlight(ItemRuntimeData runtimeData)
    {
        if (!item.IsStillSameItem(runtimeData))
            return;
        runtimeData.MergeTargetLock = false;
        EventBus<BoardEvents.AddItemToInventory>.Raise(new(item, item.Data, IsInventoryAlreadyUpdated: false));
        var isStored = !item.IsStillSameItem(runtimeData);
        if (!isStored)
            item.Board.Mover.ReturnItemToCell(item);
    }
}
