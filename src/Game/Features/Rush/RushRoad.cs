namespace RibbonRoom;

/// <summary>A prize by the road, which is the player's when the van has come to its place.</summary>
/// <param name="Small">A small one on the way; none for the case at the end of a step.</param>
/// <param name="Number">The small prize's number within its step, from 1.</param>
public sealed record RushPrize(TravelPlace Place, RecurringRewardData Step, SupReward? Small = null, int Number = 0)
{
    public IReward Reward => (IReward?)Small ?? Step;
}

/// <summary>The steps as stretches of one long road, with all prizes on it.</summary>
public sealed class RushRoad(List<RecurringRewardData> steps, RushContent content)
{
    public Spline Way { get; } = new([.. content.Road.Select(knot => new Vector2(knot[0], knot[1]))]);

    /// <summary>In the order of the road.</summary>
    public IReadOnlyList<RushPrize> Prizes { get; } = [.. steps.Index().SelectMany(step => PrizesOf(step.Index + 1, step.Item))];

    /// <summary>The prizes after one place, up to and with another.</summary>
    public IEnumerable<RushPrize> GetClaimedRewards(TravelPlace from, TravelPlace to) =>
        Prizes.Where(prize => prize.Place.CompareTo(from) > 0 && prize.Place.CompareTo(to) <= 0);

    /// <summary>The share of the road's length. After the last step it ends at the last case, however many miles are over.</summary>
    public float GetCarPercentage(TravelPlace place)
    {
        if (place.Step > steps.Count)
            return GetMainRewardPositionPercentage(steps.Count);
        var part = (float)place.Points / steps[place.Step - 1].NeededPoint;
        return Maths.Lerp(
            GetMainRewardPositionPercentage(place.Step - 1),
            GetMainRewardPositionPercentage(place.Step),
            Math.Clamp(part, 0, 1)
        );
    }

    /// <summary>Steps that a newer balance has added share the place of the last one drawn.</summary>
    private float GetMainRewardPositionPercentage(int stepNumber) =>
        content.ChestPositionPercentages[Math.Min(stepNumber, content.ChestPositionPercentages.Count - 1)];

    private static IEnumerable<RushPrize> PrizesOf(int number, RecurringRewardData step)
    {
        var miles = 0;
        foreach (var (i, small) in (step.SupRewards ?? []).Index())
            yield return new(new(number, miles += small.NeededPoint), step, small, i + 1);
        yield return new(new(number, step.NeededPoint), step);
    }
}
