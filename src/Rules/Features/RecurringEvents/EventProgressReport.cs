namespace RibbonRoom;

/// <summary>Describes the progress in a recurring event for reports.</summary>
public static class EventProgressReport
{
    /// <summary>
    /// Returns the event's name, the gained points, the points in the step, the missing points, the step number, and the progress within the
    /// step's smaller rewards. If all steps are reached, the missing points are replaced by the surplus points.
    /// </summary>
    public static string DescribeProgress(
        string eventName,
        int gainedPoints,
        EventStepProgress progress,
        (int Number, int Points) step,
        (int RewardNumber, int PointsIntoReward, int MissingPoints) smallReward = default
    )
    {
        var missingPoints = (progress.GetStepOrLast(step.Number)?.NeededPoint ?? 0) - step.Points;
        var areAllStepsReached = step.Number > progress.Steps.Count;
        return string.Join(
            "_",
            eventName,
            gainedPoints,
            step.Points,
            areAllStepsReached ? -missingPoints : missingPoints,
            step.Number,
            smallReward.RewardNumber,
            smallReward.PointsIntoReward,
            smallReward.MissingPoints
        );
    }
}
