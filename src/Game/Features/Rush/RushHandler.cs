namespace RibbonRoom;

/// <summary>
/// An event in which completed tasks grant miles. When the player opens the map, a van drives these miles, and the rewards along the road
/// are granted.
/// </summary>
public partial class RushHandler(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandler<RushContent>(boardEntity, config),
        ITaskEventPointsHandler
{
    public Sprite? GetPointsSprite() => Content.BoardTaskSprite;

    public Node? GetPointsFlightTarget() => TaskStripIcon?.GetFlightTarget();

    public RewardBurst GetPointsBurst() => Content.AnimationParameters;

    /// <summary>Shows the new miles when the first piece arrives.</summary>
    public void OnPointsLanded(RewardPiece piece)
    {
        if (piece.IsFirst)
            TaskStripIcon?.PlayHitAndPointsAnimation(Progress);
        TaskStripIcon?.OnPieceArrived();
    }

    public override void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem)
    {
        if (!AcceptsTaskPoints || boardTaskItem.FeatureExtraTaskInfo?.TryGetPoints(ID, out var miles) != true)
            return;
        AddProgress(miles);
        ReportGainedPoints(miles, GetTaskReportReason(boardTaskItem));
    }

    /// <summary>Loads the large map in advance, so that it opens without a delay.</summary>
    protected override void OnInitialized() => Sprite.PreloadInBackground("events/rush");
}
