namespace RibbonRoom;

// Adds charge items to machines.
public partial class ItemController
{
    public DoMove MoveIntoMachineAnimation = null!;

    protected override void ChargeMachine(ItemControllerBase machine)
    {
        var machineItem = (ItemController)machine;
        if (machineItem.Entity.SetID == ItemSetIDs.VendingMachine)
            SoundEffects.Play(SoundController.Sounds.VendingMachine);
        var ownData = ItemRuntimeData;
        var machineData = machineItem.ItemRuntimeData;
        var (capacity, charge) = MergeRules.GetCapacityAndChargeAfterAdding(Data, machineItem.Data, machineItem.Entity);

        GetBoardPosition().SavedPosition.RemoveItemAndItemUnderCloud();
        (machineItem.Entity.CurrentCapacity, machineItem.Entity.ChargeAmount) = (capacity, charge);

        Board.SavePlayerData();
        FollowUp.Run(() => LockForMerge(machineItem));
        FollowUp.Run(machineItem.ShowCharge);
        try
        {
            RunningAnimations
                .CreateSequence()
                .AppendInParallel(Node.ScaleTo(0, MoveIntoMachineAnimation.Duration).SetEase(Ease.InQuad))
                .AppendInParallel(MoveIntoMachineAnimation.CreateTween(Node, machineItem.GetCell().Node.WorldPosition))
                .OnKill(() => UnlockMachineAndDestroyInsertedItem(machineItem, machineData, ownData));
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("The charge of a machine is not animated", failure);
            UnlockMachineAndDestroyInsertedItem(machineItem, machineData, ownData);
        }
        EventBus<BoardEvents.MergeCompleted>.Raise(new());
    }

    private void UnlockMachineAndDestroyInsertedItem(
        ItemController machineItem,
        ItemRuntimeData machineData,
        ItemRuntimeData insertedItemData
    )
    {
        machineData.MergeTargetLock = false;
        if (!IsStillSameItem(insertedItemData))
            return;
        Board.MergeParticleController.PlayMergeBurst(this);
        Board.Placer.RemoveItemAt(Entity.BoardIndex);
        if (machineItem.IsStillSameItem(machineData))
            machineItem.PlayClickAnimation();
    }

    private void ShowCharge()
    {
        if (Data is PerishableSpawnerBoardItem)
            AnimateProgressBar((int)Entity.CurrentCapacity);
        else if (Data is ChargeableBoardItem chargeable)
            ProgressTextView?.SetProgressText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
    }
}
