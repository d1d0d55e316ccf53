/*
 * Shows drop targets during a drag and carries an item into the inventory when it is dropped on
 * the button. TryFlyToInventory goes through the refusals before FlyToInventory changes any state.
 * After the flight, StoreInInventoryAfterFlight raises the event that asks for the item to be
 * stored. MergeTargetLock is held from take-off until that moment.
 */
namespace RibbonRoom;

// The player stores an item by dropping it on the inventory button.
public partial class ItemController
{
    public AnimationPreset StoreInInventoryAnimation = null!;

    protected override void UpdateDropHighlights()
    {
        var hasMergePartner = ItemEffectsController.TryHighlightMergePartnerDuringDrag();
        if (hasMergePartner)
        {
            Board.HighlightDropTarget(null);
            return;
        }
        ItemEffectsController.UpdateInventoryButtonHighlightDuringDrag(PointerInput.FindNearestComponentUnderItem<Button>());
        Board.HighlightDropTarget(FindCellUnderDraggedItem());
    }

    protected override bool TryDropItem()
    {
        if (MustReturnToOwnCell)
            return false;
        var button = PointerInput.FindNearestComponentUnderItem<Button>();
        if (button == null || !NodeTagsAndPoolKeys.IsInventoryButton(button.Node))
            return base.TryDropItem();
        if (IsBoardSceneInTutorial())
            return false;
        return TryFlyToInventory(button);
    }

    private bool TryFlyToInventory(Button inventoryButton)
    {
        if (Board.Tutorial.ActiveStep is { CanStoreItems: false } || Board.PlayerSave.User.Level < 2)
            return false;
        if (Data.PreventsStoringInInventory(Entity))
        {
            ShowWarning(BoardWarningType.CAN_NOT_STORE_INVENTORY);
            return false;
        }
        if (Entity.IsInJellyOrBubbleOrBox())
            return false;
        var inventory = Board.Session.GetInventoryEntity();
        // A full inventory is no obstacle if the spawner shelf can take the item; both must fail
        // before the warning and the slot offer appear.
        if (!inventory.CanAddToSpawnerShelf(Data) && inventory.IsFull())
        {
            ShowWarning(BoardWarningType.FULL);
            LogManager.Log("Inventory is full");
            PackageOfferPopup.TryOpenInventorySlotOffer(wasShopJustClosed: false);
            return false;
        }
        if (Board.Tutorial.IsItemNeededOnBoard(Entity))
            return false;
        FlyToInventory(inventoryButton);
        return true;
    }

    private void FlyToInventory(Button inventoryButton)
    {
        // Kept in a local so that the callback compares against the item that took off, even if
        // this pooled object has been given other data by then.
        var data = ItemRuntimeData;
        Animations.EndLift();
        data.MergeTargetLock = true;
        SetSorting(new SortingLayerAndOrder(SortingLayer.TopLayer, 0));
        var flight = RunningAnimations.StartAnimationTowards(StoreInInventoryAnimation, Node, inventoryButton.Node.WorldPosition);
        // With no flight there is no kill callback to wait for, so the item is stored at once and
        // input is not blocked.
        if (flight == null)
        {
            StoreInInventoryAfterFlight(data);
            return;
        }
        var inputBlock = InputBlocker.Block(this);
        flight.OnKill(() =>
        {
            // The using statement releases the input block even if storing throws.
            using (inputBlock)
                StoreInInventoryAfterFlight(data);
        });
    }

    private void StoreInInventoryAfterFlight(ItemRuntimeData runtimeData)
    {
        if (!IsStillSameItem(runtimeData))
            return;
        runtimeData.MergeTargetLock = false;
        EventBus<BoardEvents.AddItemToInventory>.Raise(new(this, Data, IsInventoryAlreadyUpdated: false));
        // Raising the event returns no result, so success is read from the object: if it still
        // holds the same item, nothing took it and it goes back to its cell.
        var isStored = !IsStillSameItem(runtimeData);
        if (!isStored)
            Board.Mover.ReturnItemToCell(this);
    }
}
