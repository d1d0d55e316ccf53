namespace VevazAzovaz.Board;

public partial class ItemController
{
    /// <summary>The share of the disappearance after which the two items become one.</summary>
    private const float MergeMoment = 0.8f;
    private const int VendingMachineSet = 95;

    public DoScale DezovDisappear = null!;
    public DoMove DezovMoveBehind = null!;
    public DoMove ChargeMoveBehind = null!;

    public bool PreventDezov() =>
        ItemRuntimeData.DezovTargetLock
        || ItemRuntimeData.IsFlyingToTask
        || Movable.GetInteractionStatus is Movable.InteractionStatus.NONCLICKABLE or Movable.InteractionStatus.TUTORIAL_NONCLICKABLE;

    /// <summary>Finds the partner among the items under this one, nearest first, and with <paramref name="performDezov"/> acts.</summary>
    public ItemController? IsDezovAvailable(bool performDezov)
    {
        if (!IsOnBoard)
            return null;
        foreach (var collider in Movable.GetNearestCollidingComponents<CellDezovCollider>().OrderBy(DistanceTo))
        {
            var cell = collider.CellController;
            if (cell.CellEntity.IsLocked || Board.GetPosition(cell.CellEntity.BoardIndex)?.Item is not { } candidate)
                continue;
            var outcome = DezovRules.Judge(this, candidate);
            if (outcome == DezovOutcome.AlreadyFull && performDezov)
                ThrowWarning(WarningType.FULLY_CHARGED);
            if (outcome is DezovOutcome.Refused or DezovOutcome.AlreadyFull)
                continue;
            if (!performDezov)
                return candidate;
            if (outcome == DezovOutcome.Charge)
                ChargeIt(cell, candidate);
            else
                DezovIt(candidate, cell, Board.GetMergedItemData(candidate)!);
            return candidate;
        }
        return null;
    }

    public void DezovIt(ItemController targetItem, CellController nearestCollidingCell, BoardItemData mergedItemData)
    {
        EventBus<HapticEvent.PlayHaptic>.Raise(new(CustomHapticController.Haptics.Dezov));
        Board.SendBoardActionAnalyticEvent(
            Movable.BoardActionType.Dezov,
            Entity.BoardIndex.ToString(),
            targetItem.Entity.BoardIndex.ToString(),
            Data,
            null
        );
        EventBus<BoardEvent.DezovStart>.Raise(new(this, targetItem, mergedItemData));
        TakeOver(targetItem);
        targetItem.SetColliderState(false);
        SetSortingData(new SortingData(SortingData.Layer, -1));
        DezovTweenAction(targetItem, mergedItemData, nearestCollidingCell).Forget();
    }

    /// <summary>Pours this charge item into a machine.</summary>
    public void ChargeIt(CellController nearestCollidingCell, ItemController candidateItem)
    {
        EventBus<HapticEvent.PlayHaptic>.Raise(new(CustomHapticController.Haptics.Dezov));
        if (candidateItem.Entity.SetID == VendingMachineSet)
            SoundHapticRaiser.Raise(SoundController.Sounds.VendingMachine);
        if (candidateItem.Data is BoardItemChargeable)
            EventBus<BoardEvent.DezovChargeWithChargeable>.Raise(new(this, candidateItem));
        TakeOver(candidateItem);

        // The value arrives and the item leaves the record in one moment, so that no save holds both.
        candidateItem.AddCharge(DezovRules.ChargeOf(this));
        Board.DestroyItemEntitySave(Entity.BoardIndex);

        var (charge, machine) = (ItemRuntimeData, candidateItem.ItemRuntimeData);
        AnimationController
            .GetSequence()
            .Join(Node.ScaleTo(0, ChargeMoveBehind.Duration).With(Ease.InQuad))
            .Join(ChargeMoveBehind.GetTween(Node, nearestCollidingCell.Node.WorldPosition))
            .OnKill(() =>
            {
                machine.DezovTargetLock = false;
                if (!Holds(charge))
                    return;
                Board.DezovParticleController.CreateAfterDezovParticle(this);
                Board.DestroyItem(Entity.BoardIndex, true, true);
                if (candidateItem.Holds(machine))
                    candidateItem.StartClickLoop();
            });
        EventBus<BoardEvent.DezovCompleted>.Raise(new());
    }

    private void AddCharge(int amount)
    {
        if (Data is BoardItemPerishableSpawner perishable)
        {
            Entity.CurrentCapacity = Math.Min(Entity.CurrentCapacity + amount, DezovRules.CapacityOf(perishable));
            SetBarFillAmount((int)Entity.CurrentCapacity);
        }
        else if (Data is BoardItemChargeable chargeable)
        {
            Entity.ChargeAmount += amount;
            ItemControllerProgressText?.SetRatioText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
        }
    }

    /// <summary>Locks both items, so that no second merge, tap or sale can use them while this one disappears.</summary>
    private void TakeOver(ItemController partner)
    {
        partner.Settle();
        Kill(ref _lift, false);
        LiftShadow.Alpha = 0;
        SetColliderState(false);
        ItemRuntimeData.SpawnLock = true;
        ItemRuntimeData.DezovTargetLock = true;
        partner.ItemRuntimeData.DezovTargetLock = true;
    }

    private async Task DezovTweenAction(ItemController targetItem, BoardItemData mergedItemData, CellController cell)
    {
        var (source, target) = (ItemRuntimeData, targetItem.ItemRuntimeData);
        try
        {
            _ = AnimationController
                .GetSequence()
                .Join(DezovDisappear.StartSingle(Node))
                .Join(DezovMoveBehind.GetTween(Node, cell.Node.WorldPosition));
            if (!target.ItemEntity.IsJelly)
                _ = targetItem.AnimationController.GetSequence().Join(DezovDisappear.StartSingle(targetItem.Node));
            await Async.Delay(DezovDisappear.Duration * MergeMoment, Life);
            if (!Holds(source) || !targetItem.Holds(target) || source.IsFlyingToTask || target.IsFlyingToTask)
                return;
            targetItem.AdvanceProgressiveGoal();
            EventBus<BoardEvent.Dezov>.Raise(new(this, targetItem, mergedItemData));
        }
        finally
        {
            // After a merge neither item exists any more; whichever still does must not stay locked.
            targetItem.ReleaseFromMerge(target);
            ReleaseFromMerge(source);
        }
    }

    private void ReleaseFromMerge(ItemRuntimeData data)
    {
        if (!Holds(data) || data.IsFlyingToTask)
            return;
        KillAnimationActiveLoops();
        data.DezovTargetLock = false;
        data.PreviousPosition = GetCell().Node.WorldPosition;
        SetColliderState(true);
        EventBusRaiser.BoardRevertMove(this, true);
    }

    private void AdvanceProgressiveGoal()
    {
        if (Data is not BoardItemProgressive progressive || progressive.GetConfigAdaptor() is not { } adaptor)
            return;
        Entity.CurrentTaskIndex =
            Entity.CurrentTaskIndex < adaptor.GetProgressiveGoalData()[^1].Index
                ? Entity.CurrentTaskIndex + 1
                : adaptor.GetTaskLoopStartIndex();
    }
}
