namespace RibbonRoom;

/// <summary>Served customers pay miles. They are driven, and what lies by the road is paid, when the player opens the map.</summary>
public partial class RushHandler(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandler<RushContent>(boardEntity, config),
        IEventPointsOnBoardTaskHandler
{
    public Sprite? GetBoardTaskEventSprite() => Content.BoardTaskSprite;

    public Node? GetAnimationTarget() => StripIcon?.GetParticleTarget();

    public RewardBurst GetBurst() => Content.AnimationParameters;

    /// <summary>The first mile that arrives brings the new count.</summary>
    public void PieceArrived(RewardPiece piece)
    {
        if (piece.IsFirst)
            StripIcon?.ShowPoints(Progress);
        StripIcon?.Hit();
    }

    public override void OnBoardTaskDoneClicked(BoardTaskItem boardTaskItem)
    {
        if (!KeepsPromises || boardTaskItem.FeatureExtraTaskInfo?.TryGetTaskInfoItemPoint(ID, out var miles) != true)
            return;
        ChangeProgress(miles);
        SendFeatureCurrencyGetEvent(miles, GetTaskClaimTriggerParameter(boardTaskItem));
    }

    /// <summary>The map is tall: its first look must not have to wait for it.</summary>
    protected override void FinishInitialize() => Sprite.WarmUp("events/rush");
}
