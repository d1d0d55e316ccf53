/*
 * Puts an item into a machine in two stages. Start changes and saves the data at once, then locks
 * the items and starts the animation. UnlockMachineAndDestroyInsertedItem ends the visible part,
 * called either when the sequence is killed or when the animation cannot be started.
 */
namespace RibbonRoom;

/// <summary>Charges a machine with an item, which moves into the machine and disappears.</summary>
public sealed class MachineCharging(ItemController insertedItem, ItemController machine)
{
    /// <summary>
    /// Taken at construction so that the cleanup, which runs later, can tell whether each
    /// controller still stands for the same item.
    /// </summary>
    private readonly ItemRuntimeData _insertedItemData = insertedItem.ItemRuntimeData,
        _machineData = machine.ItemRuntimeData;
    private IDisposable? _mergeLock;

    public void Start()
    {
        if (machine.Entity.SetID == ItemSetIDs.VendingMachine)
            SoundEffects.Play(SoundController.Sounds.VendingMachine);
        // The save is changed before anything is shown, so the charge counts even if the animation
        // fails or is cut short.
        insertedItem.Board.Session.SavedBoardMerger.ChargeMachine(insertedItem.GetBoardPosition().SavedPosition, machine.Entity);

        insertedItem.Board.SavePlayerData();
        Log.RunAndLogErrors(() => _mergeLock = insertedItem.LockForMerge(machine));
        Log.RunAndLogErrors(machine.MachineProgress.UpdateCharge);
        try
        {
            AnimateInsertion();
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("The charge of a machine is not animated", failure);
            UnlockMachineAndDestroyInsertedItem();
        }
        // Raised without waiting for the animation, so the inserted item may still be visible at
        // this point.
        EventBus<BoardEvents.MergeCompleted>.Raise(new());
    }

    private void AnimateInsertion()
    {
        var move = insertedItem.MoveIntoMachineAnimation;
        // The cleanup is tied to the kill of the sequence, so stopping the animation early still
        // unlocks the machine.
        insertedItem
            .RunningAnimations.CreateSequence()
            .AppendInParallel(insertedItem.Node.ScaleTo(0, move.Duration).SetEase(Ease.InQuad))
            .AppendInParallel(move.CreateTween(insertedItem.Node, machine.GetCell().Node.WorldPosition))
            .OnKill(UnlockMachineAndDestroyInsertedItem);
    }

    private void UnlockMachineAndDestroyInsertedItem()
    {
        // Released before the check below, or the lock would remain when the inserted item has
        // already been replaced. It is null if locking failed.
        _mergeLock?.Dispose();
        if (!insertedItem.IsStillSameItem(_insertedItemData))
            return;
        var board = insertedItem.Board;
        board.MergeParticleController.PlayMergeBurst(insertedItem);
        board.Placer.RemoveItemAt(insertedItem.Entity.BoardIndex);
        if (machine.IsStillSameItem(_machineData))
            machine.Animations.PlayClick();
    }
}
