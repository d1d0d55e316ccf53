namespace RibbonRoom;

/// <summary>Every coin that the player earns also counts for the studio. One claim pays all steps that the coins cover.</summary>
public partial class ArtStudioHandler(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandler<ArtStudioContent>(boardEntity, config),
        IEventPointsOnBoardTaskHandler,
        ICoinCurrencyHandler,
        IStepImagesForRewardsHandler
{
    public Sprite? GetStepSpriteFromRewardID(int id) => Content.StepImages.ElementAtOrDefault(id - 1);

    /// <summary>Spending takes nothing away, so only gains are reported here.</summary>
    public void CollectableCollect(int amount, string trigger)
    {
        if (!IsActive)
            return;
        ChangeProgress(amount);
        SendFeatureCurrencyGetEvent(amount, trigger);
        CurrencyCollectVisualUpdate();
    }

    public void CurrencyCollectVisualUpdate()
    {
        if (IsActive)
            StripIcon?.ShowPoints(Progress);
    }

    // The event marks its tasks, but what they pay are coins: no points are shown on the cards, and none fly.

    public bool IsCurrencyShowOnBoardTask() => false;

    public Sprite? GetBoardTaskEventSprite() => Content.PointImage;

    public Node? GetAnimationTarget() => null;

    public void PieceArrived(RewardPiece piece) { }

    TaskRewardFlight? ITaskRewardFlightHandler.PlanTaskReward(BoardTaskItem task) => null;

    public override void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem)
    {
        if (boardTaskItem.FeatureExtraTaskInfo?.TryGetTaskInfoItemPoint(ID, out _) == true)
            CurrencyCollectVisualUpdate();
    }

    protected override bool IsChangeProgress() => IsActive;
}
