namespace RibbonRoom;

/// <summary>Served customers pay miles. They are driven, and what lies by the road is paid, when the player opens the map.</summary>
public partial class RushHandler(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandler<RushContent>(boardEntity, config),
        ITaskEventPointsHandler
{
    public Sprite? GetPointsSprite() => Content.BoardTaskSprite;

    public Node? GetPointsFlightTarget() => TaskStripIcon?.GetFlightTarget();

    public RewardBurst GetPointsBurst() => Content.AnimationParameters;

    /// <summary>The first mile that arrives brings the new count.</summary>
    public void OnPointsLanded(RewardPiece piece)
    {
        if (piece.IsFirst)
            TaskStripIcon?.AnimateHitAndPoints(Progress);
        TaskStripIcon?.OnPieceArrived();
    }

    public override void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem)
    {
        if (!AcceptsTaskPoints || boardTaskItem.FeatureExtraTaskInfo?.TryGetPoints(ID, out var miles) != true)
            return;
        AddProgress(miles);
        ReportGainedPoints(miles, GetTaskReason(boardTaskItem));
    }

    /// <summary>The map is tall: its first look must not have to wait for it.</summary>
    protected override void OnInitialized() => Sprite.PreloadInBackground("events/rush");
}
