namespace RibbonRoom;

// Manages the player's progress. When a step has enough points, the player can claim its rewards. Surplus points count for the next step.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>The step whose rewards the popups show as the event's main reward.</summary>
    public virtual RecurringEventStepData? StepWithTopReward => Steps.LastOrDefault();

    public virtual bool AreAllRewardsClaimed() => CurrentStepNumber > Steps.Count;

    public bool IsAtLastStep() => CurrentStepNumber == Steps.Count;

    public void AddEventPoints(int points)
    {
        if (!CanEarnPoints())
            return;
        SavedEvent.Progress += points;
        if (LosesSurplusPoints() && CurrentStepData is { } step)
            SavedEvent.Progress = Math.Min(PointsInCurrentStep, step.NeededPoint);
        SavePlayerData();
    }

    public void IncreaseStepNumber(int stepCount)
    {
        if (stepCount < 1)
            return;
        LogManager.Log($"IncrementStep called {ID}");
        SavedEvent.Step += stepCount;
    }

    public virtual bool IsRewardClaimable(RecurringEventStepData? step) =>
        step != null && !AreAllRewardsClaimed() && PointsInCurrentStep >= step.NeededPoint;

    public bool IsCurrentRewardClaimable() => IsRewardClaimable(CurrentStepData);

    /// <summary>Returns the step and points that the player would have after claiming everything.</summary>
    public (int Step, int Progress) GetProgressAfterClaimingEarnedRewards() => SavedEvent.GetProgressAfterClaimingEarnedSteps(Steps);

    public virtual int GetClaimableRewardCount() => GetProgressAfterClaimingEarnedRewards().Step - CurrentStepNumber;

    /// <summary>True if the player can claim all steps up to the last one.</summary>
    public bool CanClaimAllRemainingRewards() => GetProgressAfterClaimingEarnedRewards().Step > Steps.Count;

    /// <summary>Claims the current step. The last step is granted on the home screen, together with the end popup.</summary>
    public virtual void ClaimCurrentReward()
    {
        if (WillNextClaimEndEvent)
            FinishEventAndGrantLastRewardAtHome();
        else
            GrantAndShowCurrentReward();
    }

    private void FinishEventAndGrantLastRewardAtHome()
    {
        FinishEvent(EventEndReason.MaxReached);
        if (CurrentGame.IsBoardShown)
            BoardSceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        else
            GetFeatureManager().EndEvent(this);
    }

    /// <summary>True if a tap on the home screen icon claims the step instead of opening the popup.</summary>
    public virtual bool CanClaimFromHomeIcon => false;

    protected virtual bool WillNextClaimEndEvent => IsAtLastStep();

    public virtual void GrantAndShowCurrentReward()
    {
        var claimedStep = CurrentStepData!;
        var grantedRewards = CurrentGame.ChangeSaveOrRestore(() =>
        {
            var pointsBeforeClaim = PointsInCurrentStep;
            var granted = GrantRewardsOfClaimableSteps(maxStepCount: 1);
            if (AreAllRewardsClaimed())
            {
                // Keeps the progress bar of the last step full.
                SavedEvent.Progress = pointsBeforeClaim;
                FinishEvent(EventEndReason.MaxReached);
            }
            SavePlayerData();
            return granted;
        });
        ShowClaimedStepRewards(claimedStep, grantedRewards);
    }

    /// <summary>
    /// Grants as many steps as the player's points allow, up to the given number. Each step is marked as claimed before its rewards are
    /// granted.
    /// </summary>
    protected virtual GrantedRewards GrantRewardsOfClaimableSteps(int maxStepCount)
    {
        List<GrantedRewards> rewardsByStep = [];
        while (rewardsByStep.Count < maxStepCount && IsCurrentRewardClaimable())
        {
            var step = CurrentStepData!;
            var rewardReason = GetStepRewardReasonForAnalytics();
            SavedEvent.Progress -= step.NeededPoint;
            IncreaseStepNumber(1);
            rewardsByStep.Add(step.GrantReward(rewardReason));
        }
        return GrantedRewards.CombineGrantedRewards(rewardsByStep);
    }

    protected virtual bool CanEarnPoints() => true;

    protected virtual bool LosesSurplusPoints() => false;

    /// <summary>Shows the rewards of a claimed step, and then the next step on the icon.</summary>
    protected virtual void ShowClaimedStepRewards(RecurringEventStepData step, GrantedRewards grantedRewards) =>
        grantedRewards.ShowThenFly(new(), onAllLanded: OnRewardsLanded);

    protected void OnRewardsLanded()
    {
        TaskStripIcon?.ShowNextStepAndOpenPopup().FireAndForget();
    }
}
