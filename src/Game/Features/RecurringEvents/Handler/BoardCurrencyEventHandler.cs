namespace RibbonRoom;

/// <summary>Finished tasks bring the event's things, and every full step is claimed by a tap on the event's icon.</summary>
public abstract class BoardCurrencyEventHandler<T>(BoardEntity boardEntity, RecurringEventConfigItem config)
    : BoardItemEventHandler<T>(boardEntity, config),
        IEventPointsOnBoardTaskHandler
    where T : RecurringEventContentBase
{
    protected override bool ReportsNothingLeft => true;

    public override void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem)
    {
        if (!KeepsPromises || boardTaskItem.FeatureExtraTaskInfo?.TryGetTaskInfoItemPoint(ID, out var points) != true)
            return;
        AddBoardItemCurrencyToActiveRewards(GetCurrencySetID(), points);
        SendEventTaskRewardSpawnEvent(boardTaskItem, GetCurrencySetID(), points);
    }

    public Sprite? GetBoardTaskEventSprite() => GetCurrencySet().Items[0].Image;

    /// <summary>The things land among the won items.</summary>
    public Node? GetAnimationTarget() => MasterController.Instance.Flights.AnimationEndTargets.GameplayActiveRewards;

    public void PieceArrived(RewardPiece piece) => EventBusRaiser.RewardAnimationStatusChange(isStart: false);

    public override void SayGoodbye(GrantedRewards paid)
    {
        if (HasLastShow)
            ClaimCurrentStep();
        else
            base.SayGoodbye(paid);
    }

    /// <summary>The last step is claimed at home, with the show that every claim has.</summary>
    protected override bool HasLastShow => IsLastStep() && CanCurrentRewardClaimable();
}
