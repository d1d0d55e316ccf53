namespace RibbonRoom;

/// <summary>A prize by the road, which is the player's when the van has come to its place.</summary>
/// <param name="SmallReward">A small one on the way; none for the case at the end of a step.</param>
/// <param name="SmallRewardNumber">The small prize's number within its step, from 1.</param>
public sealed record RoadReward(
    TravelPosition RoadPosition,
    RecurringRewardData Step,
    SupReward? SmallReward = null,
    int SmallRewardNumber = 0
)
{
    public IReward Reward => (IReward?)SmallReward ?? Step;
}

/// <summary>The steps as stretches of one long road, with all prizes on it.</summary>
public sealed class RushRoad(List<RecurringRewardData> steps, RushContent content)
{
    public Spline RoadCurve { get; } = new([.. content.Road.Select(knot => new Vector2(knot[0], knot[1]))]);

    /// <summary>In the order of the road.</summary>
    public IReadOnlyList<RoadReward> RoadRewards { get; } =
    [.. steps.Index().SelectMany(step => CreateStepRewards(step.Index + 1, step.Item))];

    /// <summary>The prizes after one place, up to and with another.</summary>
    public IEnumerable<RoadReward> GetRewardsBetween(TravelPosition from, TravelPosition to) =>
        RoadRewards.Where(reward => reward.RoadPosition.CompareTo(from) > 0 && reward.RoadPosition.CompareTo(to) <= 0);

    /// <summary>The share of the road's length. After the last step it ends at the last case, however many miles are over.</summary>
    public float GetRoadFraction(TravelPosition position)
    {
        if (position.Step > steps.Count)
            return GetStepEndFraction(steps.Count);
        var part = (float)position.PointsIntoStep / steps[position.Step - 1].NeededPoint;
        return Maths.Lerp(GetStepEndFraction(position.Step - 1), GetStepEndFraction(position.Step), Math.Clamp(part, 0, 1));
    }

    /// <summary>Steps that a newer balance has added share the place of the last one drawn.</summary>
    private float GetStepEndFraction(int stepNumber) =>
        content.ChestPositionPercentages[Math.Min(stepNumber, content.ChestPositionPercentages.Count - 1)];

    private static IEnumerable<RoadReward> CreateStepRewards(int number, RecurringRewardData step)
    {
        var miles = 0;
        foreach (var (i, smallReward) in (step.SupRewards ?? []).Index())
        {
            miles += smallReward.NeededPoint;
            yield return new(new(number, miles), step, smallReward, i + 1);
        }
        yield return new(new(number, step.NeededPoint), step);
    }
}
