namespace RibbonRoom;

/// <summary>
/// An event whose items are granted for completed tasks. When a step has enough points, the player claims its rewards by tapping the
/// event's icon.
/// </summary>
public abstract class RecurringEventHandlerWithItemsFromTasks<T>(PlayerSave playerSave, RecurringEventMainConfig config)
    : RecurringEventHandlerWithCurrencyItems<T>(playerSave, config),
        IEventWithFlyingTaskPoints
    where T : RecurringEventContentBase
{
    protected override bool ShouldReportZeroPointsAtEnd => true;

    public void OnTaskWithPointsCompleted(CustomerTask task, int points)
    {
        // Added one by one, because each item is reported separately.
        for (int i = 0; i < points; i++)
            playerSave.User.AddWonItem(GetCurrencyItemSetId(), 1, Progress.GetRewardReasonForAnalytics(Content.CodeName), featureID: ID);
        SavePlayerData();
        var item = CurrentGame.ShownBoardData.GetItemData(GetCurrencyItemSetId(), 1);
        EventBus<AnalyticsEvents.RewardAddedToRewardsArea>.Raise(new(playerSave, item, task.GetRewardReasonForAnalytics(), points));
    }

    public Sprite? GetPointsSprite() => GetCurrencyItemSet().Items[0].Image;

    public Node? GetPointsFlightTarget() => CurrentGame.RewardFlights.FlightTargets.BoardRewardsArea;

    public void OnPointsLanded(FlyingRewardPiece piece) => EventRaiser.RaiseRewardAnimationStartedOrEnded(isPlaying: false);

    public override void ShowEndPopup(GrantedRewards remainingRewards)
    {
        if (HasResultToShowBeforeEndPopup)
            ClaimCurrentStep();
        else
            base.ShowEndPopup(remainingRewards);
    }

    /// <summary>Claims the current step. The last step is granted on the home screen, together with the end popup.</summary>
    public override void ClaimRewards()
    {
        if (Progress.IsAtLastStep)
            FinishEventAndGrantLastRewardAtHome();
        else
            ClaimCurrentStep();
    }

    public void ClaimCurrentStep()
    {
        var claimedStep = Progress.CurrentStep!;
        var grantedRewards = CurrentGame.ChangeSaveOrRestore(() =>
        {
            var granted = Progress.ClaimSteps(Content.CodeName, maxStepCount: 1);
            if (Progress.AreAllStepsCompleted)
            {
                Progress.FillLastStep();
                FinishEvent(EventEndReason.MaxReached);
            }
            SavePlayerData();
            return granted;
        });
        ShowClaimedStepRewards(claimedStep, grantedRewards);
    }

    /// <summary>Shows the rewards of a claimed step, and then the next step on the icon.</summary>
    protected virtual void ShowClaimedStepRewards(RecurringEventStepData step, GrantedRewards grantedRewards) =>
        grantedRewards.ShowThenFly(new(), onAllLanded: OnRewardsLanded);

    protected void OnRewardsLanded() => TaskStripIcon?.ShowNextStepAndOpenPopup().FireAndForget();

    /// <summary>The player claims the last step on the home screen before the end popup opens.</summary>
    protected override bool HasResultToShowBeforeEndPopup => Progress.IsAtLastStep && Progress.IsCurrentStepClaimable;
}
