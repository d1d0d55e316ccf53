namespace RibbonRoom;

// Points fill the current step. A claim pays it, and what is left over counts for the next.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>What the player plays for.</summary>
    public virtual RecurringRewardData? TopPrize => Rewards.LastOrDefault();

    public virtual bool IsAllRewardsClaimed() => Step > Rewards.Count;

    public bool IsLastStep() => Step == ModelData.GetRewardCount();

    public void SetCurrentRewardData() => CurrentRewardData = ModelData.GetReward(Step);

    public void ChangeProgress(int addedProgress)
    {
        if (!IsChangeProgress())
            return;
        RecurringEventEntity.Progress += addedProgress;
        if (LimitProgress() && CurrentRewardData is { } step)
            RecurringEventEntity.Progress = Math.Min(Progress, step.NeededPoint);
        SaveBoard();
    }

    public void IncrementStep(int stepCount)
    {
        if (stepCount < 1)
            return;
        LogManager.Log($"IncrementStep called {ID}");
        RecurringEventEntity.Step += stepCount;
    }

    public virtual bool CanRewardClaimable(RecurringRewardData? step) =>
        step != null && !IsAllRewardsClaimed() && Progress >= step.NeededPoint;

    public bool CanCurrentRewardClaimable() => CanRewardClaimable(CurrentRewardData);

    /// <summary>Whether the icon at home pays the last step, too.</summary>
    public virtual bool CanRewardClaimableOnMeta() => true;

    /// <summary>Where the player would stand after claiming all that can be claimed now, and with how many points.</summary>
    public (int Step, int Progress) CalculateClaimableStepProgress()
    {
        var (step, progress) = (Step, Progress);
        while (step <= Rewards.Count && progress >= Rewards[step - 1].NeededPoint)
            progress -= Rewards[step++ - 1].NeededPoint;
        return (step, progress);
    }

    /// <summary>How much the player could take now; the event's icon at home says so.</summary>
    public virtual int CalculateClaimableStepCount() => CalculateClaimableStepProgress().Step - Step;

    public virtual bool IsGoingToMaxOut() => CalculateClaimableStepProgress().Step > Rewards.Count;

    /// <summary>Pays the current step and shows what it paid. The last one ends the turn.</summary>
    public void ClaimCurrentStep()
    {
        var step = CurrentRewardData!;
        ShowRewardsArea(step, UpdateEntityOnClaim());
    }

    /// <summary>The last step is paid with the goodbye.</summary>
    public virtual void ClaimAtHome()
    {
        if (!IsLastStep())
        {
            ClaimCurrentStep();
            return;
        }
        FinishEvent(FeatureEndType.MaxReached);
        GetMasterFeatureHandler().SayGoodbye(this);
    }

    /// <summary>Pays the current step into the record and moves on to the next.</summary>
    protected virtual Payment UpdateEntityOnClaim()
    {
        var step = CurrentRewardData!;
        var payment = ReceiveMainReward(step);
        var wasLast = IsLastStep();
        IncrementStep(1);
        if (wasLast)
            FinishEvent(FeatureEndType.MaxReached);
        else
            MoveOnFrom(step);
        SaveBoard();
        return payment;
    }

    /// <summary>Pays a step's items, currencies and boosters. Its event currency and smaller rewards are for the event to pay.</summary>
    protected virtual Payment ReceiveMainReward(RecurringRewardData step) => step.Pay(GetMainRewardTrigger());

    protected Payment ReceiveSupReward(SupReward sup) => sup.Pay(GetSupRewardTrigger(0));

    /// <summary>False while points count for nothing.</summary>
    protected virtual bool IsChangeProgress() => true;

    /// <summary>True for an event in which no point goes beyond the current step.</summary>
    protected virtual bool LimitProgress() => false;

    private void MoveOnFrom(RecurringRewardData step)
    {
        RecurringEventEntity.Progress -= step.NeededPoint;
        SetCurrentRewardData();
    }
}
