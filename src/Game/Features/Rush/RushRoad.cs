namespace RibbonRoom;

/// <summary>A reward along the road, granted when the van reaches it.</summary>
/// <param name="SmallReward">The small reward, or null for the reward at the end of a step.</param>
/// <param name="SmallRewardNumberInStep">The number of the small reward within its step, from 1.</param>
public sealed record RushRoadReward(
    TravelingFigurePosition RoadPosition,
    RecurringEventStepData StepData,
    SmallRewardWithinStep? SmallReward = null,
    int SmallRewardNumberInStep = 0
)
{
    public IReward Reward => (IReward?)SmallReward ?? StepData;
}

/// <summary>All steps of the event as one road, with the rewards along it.</summary>
public sealed class RushRoad(List<RecurringEventStepData> steps, RushContent content)
{
    public Spline RoadCurve { get; } = new([.. content.Road.Select(knot => new Vector2(knot[0], knot[1]))]);

    /// <summary>The rewards, in the order in which the van reaches them.</summary>
    public IReadOnlyList<RushRoadReward> RoadRewards { get; } =
    [.. steps.Index().SelectMany(step => CreateStepRewards(step.Index + 1, step.Item))];

    /// <summary>Returns the rewards after the first position, up to and including the second one.</summary>
    public IEnumerable<RushRoadReward> GetRewardsBetween(TravelingFigurePosition from, TravelingFigurePosition to) =>
        RoadRewards.Where(reward => reward.RoadPosition.CompareTo(from) > 0 && reward.RoadPosition.CompareTo(to) <= 0);

    /// <summary>Returns a position as a fraction of the road's length. Points after the last step are ignored.</summary>
    public float GetRoadFractionAtPosition(TravelingFigurePosition position)
    {
        if (position.Step > steps.Count)
            return GetRoadFractionAtStepEnd(steps.Count);
        var part = (float)position.PointsInStep / steps[position.Step - 1].NeededPoint;
        return Maths.Lerp(GetRoadFractionAtStepEnd(position.Step - 1), GetRoadFractionAtStepEnd(position.Step), Math.Clamp(part, 0, 1));
    }

    /// <summary>Steps for which the road has no position use the last one.</summary>
    private float GetRoadFractionAtStepEnd(int stepNumber) =>
        content.ChestPositionPercentages[Math.Min(stepNumber, content.ChestPositionPercentages.Count - 1)];

    private static IEnumerable<RushRoadReward> CreateStepRewards(int stepNumber, RecurringEventStepData step)
    {
        var miles = 0;
        foreach (var (i, smallReward) in (step.SupRewards ?? []).Index())
        {
            miles += smallReward.NeededPoint;
            yield return new(new(stepNumber, miles), step, smallReward, i + 1);
        }
        yield return new(new(stepNumber, step.NeededPoint), step);
    }
}
