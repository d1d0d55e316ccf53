namespace RibbonRoom;

// Machines are fed: a charge is poured in, and a wish that is met brings the next.
public partial class ItemController
{
    public DoMove ChargeMoveAnimation = null!;

    /// <summary>A progressive item that was given what it wanted asks for the next thing.</summary>
    public void SelectNextWantedItem()
    {
        if (Data is BoardItemProgressive { Config: var wishes })
            Entity.CurrentTaskIndex =
                Entity.CurrentTaskIndex < wishes.ProgressiveItemGoals[^1].Index ? Entity.CurrentTaskIndex + 1 : wishes.GetLoopStartIndex();
    }

    protected override void ChargeMachine(ItemControllerBase machine)
    {
        var candidateItem = (ItemController)machine;
        if (candidateItem.Entity.SetID == ItemSetIDs.VendingMachine)
            SoundEffects.Play(SoundController.Sounds.VendingMachine);
        LockForMerge(candidateItem);

        // The value arrives and the item leaves the record in one moment, so that no save holds both.
        candidateItem.AddCharge(MergeRules.GetChargeAmount(this));
        GetPosition().SavedPosition.Clear();
        Board.Save();

        var (charge, fed) = (ItemRuntimeData, candidateItem.ItemRuntimeData);
        AnimationController
            .CreateSequence()
            .Join(Node.ScaleTo(0, ChargeMoveAnimation.Duration).SetEase(Ease.InQuad))
            .Join(ChargeMoveAnimation.GetTween(Node, candidateItem.GetCell().Node.WorldPosition))
            .OnKill(() =>
            {
                fed.MergeTargetLock = false;
                if (!IsSameItem(charge))
                    return;
                Board.MergeParticleController.PlayMergeBurst(this);
                Board.DestroyItemAt(Entity.BoardIndex);
                if (candidateItem.IsSameItem(fed))
                    candidateItem.PlayClickAnimation();
            });
        EventBus<BoardEvents.MergeCompleted>.Raise(new());
    }

    private void AddCharge(int amount)
    {
        if (Data is BoardItemPerishableSpawner perishable)
        {
            Entity.CurrentCapacity = Math.Min(Entity.CurrentCapacity + amount, perishable.Config.ChargedCapacity);
            SetProgress((int)Entity.CurrentCapacity);
        }
        else if (Data is BoardItemChargeable chargeable)
        {
            Entity.ChargeAmount += amount;
            ProgressTextView?.SetRatioText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
        }
    }
}
