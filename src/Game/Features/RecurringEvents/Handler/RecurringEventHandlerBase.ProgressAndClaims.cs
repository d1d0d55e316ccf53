namespace RibbonRoom;

// Points fill the current step. Claiming the step grants its rewards, and the remaining points count for the next step.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>The main reward of the event, which its popups show.</summary>
    public virtual RecurringRewardData? TopReward => Rewards.LastOrDefault();

    public virtual bool AreAllRewardsClaimed() => Step > Rewards.Count;

    public bool IsCurrentStepLast() => Step == Rewards.Count;

    public void AddProgress(int points)
    {
        if (!CanEarnPoints())
            return;
        RecurringEventEntity.Progress += points;
        if (IsProgressLimitedToStep() && CurrentRewardData is { } step)
            RecurringEventEntity.Progress = Math.Min(Progress, step.NeededPoint);
        SaveBoard();
    }

    public void AdvanceSteps(int stepCount)
    {
        if (stepCount < 1)
            return;
        LogManager.Log($"IncrementStep called {ID}");
        RecurringEventEntity.Step += stepCount;
    }

    public virtual bool IsRewardClaimable(RecurringRewardData? step) =>
        step != null && !AreAllRewardsClaimed() && Progress >= step.NeededPoint;

    public bool IsCurrentRewardClaimable() => IsRewardClaimable(CurrentRewardData);

    /// <summary>Returns the step and points that the player would have after claiming everything that can be claimed now.</summary>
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

    /// <summary>Returns how many steps can be claimed now, for the badge on the home screen.</summary>
    public virtual int GetClaimableStepCount() => GetProgressAfterClaimingAll().Step - Step;

    /// <summary>True if the player can claim all steps up to the last one.</summary>
    public bool CanClaimAllRemainingSteps() => GetProgressAfterClaimingAll().Step > Rewards.Count;

    /// <summary>
    /// Claims the current step. Most steps are granted at once; the last one is granted on the home screen, together with the end popup.
    /// </summary>
    public virtual void ClaimCurrentReward()
    {
        if (!WillNextClaimEndEvent)
        {
            ClaimCurrentRewardImmediately();
            return;
        }
        FinishEvent(FeatureEndType.MaxReached);
        if (CurrentGame.IsBoardShown)
            SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        else
            GetMasterFeatureHandler().EndEvent(this);
    }

    /// <summary>True if a tap on the icon on the home screen claims the step, instead of opening the popup.</summary>
    public virtual bool CanClaimFromHomeIcon => false;

    protected virtual bool WillNextClaimEndEvent => IsCurrentStepLast();

    /// <summary>Grants the rewards of the current step and shows them.</summary>
    public virtual void ClaimCurrentRewardImmediately()
    {
        var claimedStep = CurrentRewardData!;
        var progressOfFullBar = Progress;
        var grantedRewards = GrantRewardsOfClaimableSteps(maxSteps: 1);
        if (AreAllRewardsClaimed())
        {
            // Keeps the progress bar of the last step full.
            RecurringEventEntity.Progress = progressOfFullBar;
            FinishEvent(FeatureEndType.MaxReached);
        }
        SaveBoard();
        ShowClaimedStepRewards(claimedStep, grantedRewards);
    }

    /// <summary>
    /// Grants up to the given number of steps, as far as the points are sufficient. Each step is marked as claimed before its rewards are
    /// granted.
    /// </summary>
    protected virtual GrantedRewards GrantRewardsOfClaimableSteps(int maxSteps)
    {
        List<GrantedRewards> rewardsByStep = [];
        while (rewardsByStep.Count < maxSteps && IsCurrentRewardClaimable())
        {
            var step = CurrentRewardData!;
            var rewardReason = GetStepRewardReason();
            RecurringEventEntity.Progress -= step.NeededPoint;
            AdvanceSteps(1);
            rewardsByStep.Add(step.GrantReward(rewardReason));
        }
        return GrantedRewards.Combine(rewardsByStep);
    }

    protected virtual bool CanEarnPoints() => true;

    /// <summary>True if points beyond the current step are lost.</summary>
    protected virtual bool IsProgressLimitedToStep() => false;
}
