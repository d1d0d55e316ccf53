namespace RibbonRoom;

/// <summary>An event whose points fly from the card of a completed task to the event's icon.</summary>
public interface IEventWithFlyingTaskPoints : IEventWithTaskPoints, IFeatureWithTaskRewardFlight
{
    Sprite? GetPointsSprite();

    Node? GetPointsFlightTarget();

    void OnPointsLanded(FlyingRewardPiece piece);

    TaskRewardBurstOptions GetVisualEffectOfLandedPoints() => CurrentGame.GameConfig.TaskRecurringEventPointAnimationParameters;

    TaskPointsOnCard? IFeatureWithTaskRewardFlight.FindPointsOnCard(CustomerTask task, BoardData board)
    {
        int points = task.FeatureExtraTaskInfo?.GetPointsOfFeature(ID) ?? 0;
        bool canAddPoints = CanAddPointsToTask(task);
        // An active event grants the points that were added to the task earlier, even if new tasks get none at the moment.
        bool grantsPointsAddedEarlier = EventState == RecurringEventState.Active;
        if (points > 0 && (canAddPoints || grantsPointsAddedEarlier))
            return new(TaskRewardFlightOrder.RecurringEvent, points, GetPointsSprite());
        if (canAddPoints)
            LogMissingPoints(task);
        return null;
    }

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

    // Logs a warning, because the points should have been added before the task's card was shown.
    private static void LogMissingPoints(CustomerTask task) =>
        LogManager.LogWarning(
            task.FeatureExtraTaskInfo == null ? "WARNING: Task should have feature info object" : "WARNING: Task should have event point"
        );
}
