namespace RibbonRoom;

// Points fill the current step. A claim pays it, and what is left over counts for the next.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>What the player plays for.</summary>
    public virtual RecurringRewardData? TopPrize => Rewards.LastOrDefault();

    public virtual bool IsAllRewardsClaimed() => Step > Rewards.Count;

    public bool IsLastStep() => Step == Rewards.Count;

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

    /// <summary>All that can be claimed now reaches to the end.</summary>
    public bool IsGoingToMaxOut() => CalculateClaimableStepProgress().Step > Rewards.Count;

    /// <summary>
    /// The player takes what she has reached, wherever she taps: the last step is paid with the goodbye, which waits at home, and any other at
    /// once.
    /// </summary>
    public virtual void Claim()
    {
        if (!IsLastClaim)
        {
            ClaimCurrentStep();
            return;
        }
        FinishEvent(FeatureEndType.MaxReached);
        if (CurrentGame.IsBoardShown)
            SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        else
            GetMasterFeatureHandler().SayGoodbye(this);
    }

    /// <summary>A tap on the icon at home claims; else it opens the popup.</summary>
    public virtual bool IsClaimedFromHomeIcon => false;

    /// <summary>The next claim ends the turn.</summary>
    protected virtual bool IsLastClaim => IsLastStep();

    /// <summary>Pays the current step and shows what it paid.</summary>
    public virtual void ClaimCurrentStep()
    {
        var (step, points) = (CurrentRewardData!, Progress);
        var payment = PaySteps(1);
        if (IsAllRewardsClaimed())
        {
            // Its bar stays full.
            RecurringEventEntity.Progress = points;
            FinishEvent(FeatureEndType.MaxReached);
        }
        SaveBoard();
        ShowRewardsArea(step, payment);
    }

    /// <summary>
    /// Pays so many steps, if the points cover them: their items, currencies and boosters. The record moves on before anything is paid.
    /// </summary>
    protected virtual GrantedRewards PaySteps(int most)
    {
        List<GrantedRewards> paid = [];
        for (; most > 0 && CanCurrentRewardClaimable(); most--)
        {
            var (step, trigger) = (CurrentRewardData!, GetMainRewardTrigger());
            RecurringEventEntity.Progress -= step.NeededPoint;
            IncrementStep(1);
            paid.Add(step.Pay(trigger));
        }
        return GrantedRewards.Join(paid);
    }

    /// <summary>False while points count for nothing.</summary>
    protected virtual bool IsChangeProgress() => true;

    /// <summary>True for an event in which no point goes beyond the current step.</summary>
    protected virtual bool LimitProgress() => false;
}
