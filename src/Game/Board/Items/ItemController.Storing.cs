/*
 * Sends an item to the inventory button and stores it when it arrives. TryFlyToInventory goes
 * through the reasons to refuse, then locks the item against merging and holds input during the
 * flight. Store releases both, offers the item through an event and returns it to its place on the
 * board if nobody took it.
 */
namespace RibbonRoom;

public partial class ItemController
{
    public AnimationLoop MoveDisappearLoop = null!;

    /// <summary>
    /// True means that the item is on its way or already stored; false means that it was refused
    /// and nothing was moved.
    /// </summary>
    private bool TryFlyToInventory(Button button)
    {
        if (Board.IsStepActive(TutorialIndex.RemoveItem) || Board.BoardEntity.User.Level < 2)
            return false;
        if (Data.PreventStoreToInventory(Entity))
        {
            ThrowWarning(WarningType.CAN_NOT_STORE_INVENTORY);
            return false;
        }
        if (Entity.IsInactiveItem())
            return false;
        var inventory = Board.GetInventoryEntity();
        // An item that goes on the shelf is let through even if the inventory is full.
        if (!inventory.GoesOnShelf(Data) && inventory.IsFull())
        {
            ThrowWarning(WarningType.FULL);
            LogManager.Log("Inventory is full");
            SpecialOfferBundlePopup.TryOfferSlots(followsShop: false);
            return false;
        }
        if (IsKeptForTutorial())
            return false;

        // Remembered so that Store can tell whether the controller still holds the same item after
        // the flight.
        var data = ItemRuntimeData;
        EndLift();
        data.MergeTargetLock = true;
        var hold = ScreenInput.Hold(this);
        SetSortingData(new SortingData(SortingLayerManager.TopLayer, 0));
        var flight = AnimationController.StartLoopTargetPosition(MoveDisappearLoop, Node, button.Node.WorldPosition);
        // Without a flight there is no end to wait for, so the item is stored at once; otherwise
        // lock and input hold would remain.
        if (flight == null)
            Store(data, hold);
        else
            flight.OnKill(() => Store(data, hold));
        return true;
    }

    /// <summary>The tutorial still needs these items on the board. No warning says so, as later on they do go in.</summary>
    private bool IsKeptForTutorial() =>
        !Board.IsEventBoard
        && Entity.Level == 1
        && Entity.SetID switch
        {
            ItemSetIDs.BigEnergyBox => !Board.IsStepDone(TutorialIndex.EnergyBoxHint),
            ItemSetIDs.SewingMachine => !Board.IsStepDone(TutorialIndex.SewingMachineStartsOver),
            // Between its charge and its bar she learns about tokens, and may have to wait for them.
            ItemSetIDs.VendingMachine => !Board.IsStepDone(TutorialIndex.VendingMachineCharge)
                || (Board.IsStepDone(TutorialIndex.TopUpVendingMachine) && !Board.IsStepDone(TutorialIndex.VendingMachineBar)),
            _ => false,
        };

    private void Store(ItemRuntimeData data, InputBlock hold)
    {
        // Disposing the hold at the end of the method frees input on each way out, including the
        // early returns.
        using var _ = hold;
        if (!Holds(data))
            return;
        data.MergeTargetLock = false;
        EventBus<BoardEvent.AddToInventory>.Raise(new(this, Data, IsDone: false));
        // The item counts as taken if the controller no longer holds its data after the event.
        if (!Holds(data))
            return;

        // The inventory did not take it after all.
        Board.Revert(this);
    }
}
