namespace RibbonRoom;

// Points fill the current step. A claim pays it, and what is left over counts for the next.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>What the player plays for.</summary>
    public virtual RecurringRewardData? TopReward => Rewards.LastOrDefault();

    public virtual bool AreAllRewardsClaimed() => Step > Rewards.Count;

    public bool IsLastStep() => Step == Rewards.Count;

    public void AddProgress(int points)
    {
        if (!CanEarnPoints())
            return;
        RecurringEventEntity.Progress += points;
        if (IsProgressLimitedToStep() && CurrentRewardData is { } step)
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

    public virtual bool IsRewardClaimable(RecurringRewardData? step) =>
        step != null && !AreAllRewardsClaimed() && Progress >= step.NeededPoint;

    public bool IsCurrentRewardClaimable() => IsRewardClaimable(CurrentRewardData);

    /// <summary>Where the player would stand after claiming all that can be claimed now, and with how many points.</summary>
    public (int Step, int Progress) GetProgressAfterClaimingAll()
    {
        var step = Step;
        var progress = Progress;
        while (step <= Rewards.Count && progress >= Rewards[step - 1].NeededPoint)
        {
            progress -= Rewards[step - 1].NeededPoint;
            step++;
        }
        return (step, progress);
    }

    /// <summary>How much the player could take now; the event's icon at home says so.</summary>
    public virtual int GetClaimableStepCount() => GetProgressAfterClaimingAll().Step - Step;

    /// <summary>All that can be claimed now reaches to the end.</summary>
    public bool CanClaimAllRemainingSteps() => GetProgressAfterClaimingAll().Step > Rewards.Count;

    /// <summary>
    /// The player takes what she has reached, wherever she taps: the last step is paid with the goodbye, which waits at home, and any other at
    /// once.
    /// </summary>
    public virtual void ClaimReward()
    {
        if (!WillNextClaimEndEvent)
        {
            ClaimCurrentStep();
            return;
        }
        FinishEvent(FeatureEndType.MaxReached);
        if (CurrentGame.IsBoardShown)
            SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        else
            GetMasterFeatureHandler().EndEvent(this);
    }

    /// <summary>A tap on the icon at home claims; else it opens the popup.</summary>
    public virtual bool CanClaimFromHomeIcon => false;

    /// <summary>The next claim ends the turn.</summary>
    protected virtual bool WillNextClaimEndEvent => IsLastStep();

    /// <summary>Pays the current step and shows what it paid.</summary>
    public virtual void ClaimCurrentStep()
    {
        var claimedStep = CurrentRewardData!;
        var progressBeforeClaim = Progress;
        var grantedRewards = GrantClaimableSteps(1);
        if (AreAllRewardsClaimed())
        {
            // Its bar stays full.
            RecurringEventEntity.Progress = progressBeforeClaim;
            FinishEvent(FeatureEndType.MaxReached);
        }
        SaveBoard();
        ShowClaimedStepRewards(claimedStep, grantedRewards);
    }

    /// <summary>
    /// Pays so many steps, if the points cover them: their items, currencies and boosters. The record moves on before anything is paid.
    /// </summary>
    protected virtual GrantedRewards GrantClaimableSteps(int maxSteps)
    {
        List<GrantedRewards> rewardsByStep = [];
        while (rewardsByStep.Count < maxSteps && IsCurrentRewardClaimable())
        {
            var step = CurrentRewardData!;
            var rewardReason = GetStepRewardReason();
            RecurringEventEntity.Progress -= step.NeededPoint;
            IncrementStep(1);
            rewardsByStep.Add(step.GrantReward(rewardReason));
        }
        return GrantedRewards.Combine(rewardsByStep);
    }

    /// <summary>False while points count for nothing.</summary>
    protected virtual bool CanEarnPoints() => true;

    /// <summary>True for an event in which no point goes beyond the current step.</summary>
    protected virtual bool IsProgressLimitedToStep() => false;
}
