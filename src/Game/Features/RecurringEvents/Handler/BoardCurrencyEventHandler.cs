namespace RibbonRoom;

/// <summary>Finished tasks bring the event's things, and every full step is claimed by a tap on the event's icon.</summary>
public abstract class BoardCurrencyEventHandler<T>(BoardEntity boardEntity, RecurringEventConfigItem config)
    : BoardItemEventHandler<T>(boardEntity, config),
        ITaskEventPointsHandler
    where T : RecurringEventContentBase
{
    protected override bool ShouldReportNoRemainingItems => true;

    public override void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem)
    {
        if (!AcceptsTaskPoints || boardTaskItem.FeatureExtraTaskInfo?.TryGetPoints(ID, out var points) != true)
            return;
        AddCurrencyItemsToActiveRewards(GetCurrencyItemSetId(), points);
        ReportTaskReward(boardTaskItem, GetCurrencyItemSetId(), points);
    }

    public Sprite? GetPointsSprite() => GetCurrencyItemSet().Items[0].Image;

    /// <summary>The things land among the won items.</summary>
    public Node? GetPointsFlightTarget() => MasterController.Instance.RewardFlights.Targets.BoardRewardsArea;

    public void OnPointsLanded(RewardPiece piece) => EventBusRaiser.RaiseRewardAnimationToggled(isStarted: false);

    public override void ShowEndPopup(GrantedRewards remainingRewards)
    {
        if (HasFinalResultToShow)
            ClaimCurrentStep();
        else
            base.ShowEndPopup(remainingRewards);
    }

    /// <summary>The last step is claimed at home, with the show that every claim has.</summary>
    protected override bool HasFinalResultToShow => IsLastStep() && IsCurrentRewardClaimable();
}
