namespace RibbonRoom;

/// <summary>Every coin that the player earns also counts for the studio. One claim pays all steps that the coins cover.</summary>
public partial class ArtStudioHandler(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandler<ArtStudioContent>(boardEntity, config),
        ITaskEventPointsHandler,
        ICoinCurrencyHandler,
        IStepImageHandler
{
    public Sprite? FindStepSprite(int rewardId) => Content.StepImages.ElementAtOrDefault(rewardId - 1);

    /// <summary>Spending takes nothing away, so only gains are reported here.</summary>
    public void OnCurrencyCollected(int amount, string reason)
    {
        if (!IsActive)
            return;
        AddProgress(amount);
        ReportGainedPoints(amount, reason);
        UpdateIconProgress();
    }

    public void UpdateIconProgress()
    {
        if (IsActive)
            TaskStripIcon?.AnimateHitAndPoints(Progress);
    }

    // The event marks its tasks, but what they pay are coins: no points are shown on the cards, and none fly.

    public bool ShouldShowPointsOnTaskCards() => false;

    public Sprite? GetPointsSprite() => Content.PointImage;

    public Node? GetPointsFlightTarget() => null;

    public void OnPointsLanded(RewardPiece piece) { }

    TaskRewardFlight? ITaskRewardFlightHandler.GetTaskRewardFlight(BoardTaskItem task) => null;

    public override void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem)
    {
        if (boardTaskItem.FeatureExtraTaskInfo?.TryGetPoints(ID, out _) == true)
            UpdateIconProgress();
    }

    protected override bool CanEarnPoints() => IsActive;
}
