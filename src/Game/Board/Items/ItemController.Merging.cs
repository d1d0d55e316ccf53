namespace RibbonRoom;

// Machines are fed: a charge is poured in, and a wish that is met brings the next.
public partial class ItemController
{
    public DoMove ChargeMoveBehind = null!;

    /// <summary>A progressive item that was given what it wanted asks for the next thing.</summary>
    public void AdvanceProgressiveGoal()
    {
        if (Data is BoardItemProgressive { Config: var wishes })
            Entity.CurrentTaskIndex =
                Entity.CurrentTaskIndex < wishes.ProgressiveItemGoals[^1].Index ? Entity.CurrentTaskIndex + 1 : wishes.GetLoopStart();
    }

    protected override void Charge(ItemControllerBase machine)
    {
        var candidateItem = (ItemController)machine;
        if (candidateItem.Entity.SetID == ItemSetIDs.VendingMachine)
            SoundRaiser.Raise(SoundController.Sounds.VendingMachine);
        TakeOver(candidateItem);

        // The value arrives and the item leaves the record in one moment, so that no save holds both.
        candidateItem.AddCharge(MergeRules.ChargeOf(this));
        GetPosition().Saved.Clear();
        Board.Save();

        var (charge, fed) = (ItemRuntimeData, candidateItem.ItemRuntimeData);
        AnimationController
            .GetSequence()
            .Join(Node.ScaleTo(0, ChargeMoveBehind.Duration).With(Ease.InQuad))
            .Join(ChargeMoveBehind.GetTween(Node, candidateItem.GetCell().Node.WorldPosition))
            .OnKill(() =>
            {
                fed.MergeTargetLock = false;
                if (!Holds(charge))
                    return;
                Board.MergeParticleController.CreateAfterMergeParticle(this);
                Board.DestroyItemAt(Entity.BoardIndex);
                if (candidateItem.Holds(fed))
                    candidateItem.StartClickLoop();
            });
        EventBus<BoardEvent.MergeCompleted>.Raise(new());
    }

    private void AddCharge(int amount)
    {
        if (Data is BoardItemPerishableSpawner perishable)
        {
            Entity.CurrentCapacity = Math.Min(Entity.CurrentCapacity + amount, perishable.Config.ChargedCapacity);
            SetBarFillAmount((int)Entity.CurrentCapacity);
        }
        else if (Data is BoardItemChargeable chargeable)
        {
            Entity.ChargeAmount += amount;
            ItemControllerProgressText?.SetRatioText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
        }
    }
}
