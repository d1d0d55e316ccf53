namespace RibbonRoom;

// Adds charge items to machines, and selects the next item that a machine wants.
public partial class ItemController
{
    public DoMove MoveIntoMachineAnimation = null!;

    public void SelectNextItemWantedByMachine()
    {
        if (Data is not MachineBoardItem progressive)
            return;
        var goals = progressive.Config;
        var isLastGoal = Entity.CurrentTaskIndex >= goals.ProgressiveItemGoals[^1].Index;
        Entity.CurrentTaskIndex = isLastGoal ? goals.GetGoalNumberWhereLoopStarts() : Entity.CurrentTaskIndex + 1;
    }

    protected override void ChargeMachine(ItemControllerBase machine)
    {
        var machineItem = (ItemController)machine;
        if (machineItem.Entity.SetID == ItemSetIDs.VendingMachine)
            SoundEffects.Play(SoundController.Sounds.VendingMachine);
        LockForMerge(machineItem);

        // The charge is added and the charge item is removed before the next save, so that no save contains both.
        machineItem.AddCharge(MergeRules.GetMachineChargeFromItem(this));
        GetBoardPosition().SavedPosition.RemoveItemAndItemUnderCloud();
        Board.SavePlayerData();

        var ownData = ItemRuntimeData;
        var machineData = machineItem.ItemRuntimeData;
        RunningAnimations
            .CreateSequence()
            .AppendInParallel(Node.ScaleTo(0, MoveIntoMachineAnimation.Duration).SetEase(Ease.InQuad))
            .AppendInParallel(MoveIntoMachineAnimation.CreateTween(Node, machineItem.GetCell().Node.WorldPosition))
            .OnKill(() => UnlockMachineAndDestroyInsertedItem(machineItem, machineData, ownData));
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
        Board.RemoveItemAt(Entity.BoardIndex);
        if (machineItem.IsStillSameItem(machineData))
            machineItem.PlayClickAnimation();
    }

    private void AddCharge(int chargeAmount)
    {
        if (Data is PerishableSpawnerBoardItem perishable)
        {
            Entity.CurrentCapacity = Math.Min(Entity.CurrentCapacity + chargeAmount, perishable.Config.ChargedCapacity);
            AnimateProgressBar((int)Entity.CurrentCapacity);
        }
        else if (Data is ChargeableBoardItem chargeable)
        {
            Entity.ChargeAmount += chargeAmount;
            ProgressTextView?.SetProgressText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
        }
    }
}
