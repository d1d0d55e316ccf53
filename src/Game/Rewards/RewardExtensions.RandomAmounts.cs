namespace RibbonRoom;

public static partial class RewardExtensions
{
    /// <summary>Returns the points with all amounts between them. The given points are listed twice, so their weight is doubled.</summary>
    public static List<GameQuantityWeight>? InterpolateWeights(List<GameQuantityWeight> points)
    {
        if (points.Count < 2)
            return null;
        List<GameQuantityWeight> filled = [.. points];
        foreach (var (from, to) in points.Zip(points.Skip(1)))
        {
            filled.Add(from);
            int steps = Math.Abs(to.Amount - from.Amount),
                direction = Math.Sign(to.Amount - from.Amount);
            for (int i = 1; i < steps; i++)
                filled.Add(new() { Amount = from.Amount + i * direction, Weight = from.Weight + (to.Weight - from.Weight) / steps * i });
        }
        filled.Add(points[^1]);
        return filled;
    }

    public static int PickWeightedAmount(IReadOnlyList<GameQuantityWeight> points)
    {
        // Adds up floats like the loop below. Otherwise the total could be rounded differently, and the highest roll would find no point.
        float totalWeight = points.Aggregate(0f, (total, point) => total + point.Weight);
        float roll = Rng.PickInRange(0f, totalWeight);
        float sum = 0;
        foreach (var point in points)
        {
            sum += point.Weight;
            if (sum >= roll)
                return point.Amount;
        }
        return 0;
    }

    public static ItemInfo ToItemInfo(this GameItemReward reward) => ItemKeyParser.ParseItemInfo(reward.SetIDLevel);

    /// <summary>Returns the duration in milliseconds.</summary>
    public static long GetDurationMs(this GameUnlimitedEnergyReward reward) =>
        reward.Level > 0 ? CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel.GetValueOrDefault(reward.Level) : reward.Seconds * 1000;
}
