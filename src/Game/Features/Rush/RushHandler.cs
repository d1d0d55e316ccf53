namespace RibbonRoom;

/// <summary>
/// An event in which completed tasks grant miles. When the player opens the map, a van drives these miles and collects rewards.
/// </summary>
public partial class RushHandler(PlayerSave playerSave, RecurringEventMainConfig config)
    : RecurringEventHandler<RushContent>(playerSave, config),
        IEventWithFlyingTaskPoints
{
    public Sprite? GetPointsSprite() => Content.BoardTaskSprite;

    public Node? GetPointsFlightTarget() => TaskStripIcon?.GetFlightTarget();

    public TaskRewardBurstOptions GetVisualEffectOfLandedPoints() => Content.AnimationParameters;

    /// <summary>Shows the new miles on the event's icon when the first flying piece arrives there.</summary>
    public void OnPointsLanded(FlyingRewardPiece piece)
    {
        if (piece.IsFirst)
            TaskStripIcon?.PlayArrivalSoundAndShowPoints(Progress.PointsInCurrentStep);
        TaskStripIcon?.OnFlyingPieceArrived();
    }

    public void OnTaskWithPointsCompleted(CustomerTask task, int points)
    {
        AddEventPoints(points);
        ReportGainedPoints(points, task.GetRewardReasonForAnalytics());
    }

    /// <summary>Loads the large map in advance, so that it opens without a delay.</summary>
    protected override void OnInitialized() => Sprite.PreloadInBackground("events/rush");
}
