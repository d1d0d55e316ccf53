namespace RibbonRoom;

/// <summary>An event whose points fly from the card of a completed task to the event's icon.</summary>
public interface IEventWithFlyingTaskPoints : IEventWithTaskPoints, IFeatureWithTaskRewardFlight
{
    bool ShouldShowPointsOnTaskCards() => true;

    Sprite? GetPointsSprite();

    Node? GetPointsFlightTarget();

    void OnPointsLanded(FlyingRewardPiece piece);

    TaskRewardBurstOptions GetVisualEffectOfLandedPoints() => CurrentGame.GameConfig.TaskRecurringEventPointAnimationParameters;

    TaskRewardFlight? IFeatureWithTaskRewardFlight.GetTaskRewardFlight(CustomerTask task)
    {
        int points = task.FeatureExtraTaskInfo?.GetPointsOfFeature(ID) ?? 0;
        if (points <= 0 || EventState != RecurringEventState.Active)
            return null;
        return new(
            TaskRewardFlightOrder.RecurringEvent,
            points,
            GetPointsSprite(),
            GetPointsFlightTarget,
            OnPointsLanded,
            GetVisualEffectOfLandedPoints()
        );
    }
}
