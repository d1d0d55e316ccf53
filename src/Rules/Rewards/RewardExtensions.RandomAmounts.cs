namespace RibbonRoom;

public static partial class RewardExtensions
{
    /// <summary>
    /// Returns a list of the configured amounts and all amounts between them, whose weights are interpolated. The configured amounts are
    /// listed twice, which doubles their weight.
    /// </summary>
    public static List<RewardAmountWeight>? AddInterpolatedAmounts(List<RewardAmountWeight> amountWeights)
    {
        if (amountWeights.Count < 2)
            return null;
        List<RewardAmountWeight> allAmounts = [];
        foreach (var (from, to) in amountWeights.Zip(amountWeights.Skip(1)))
        {
            allAmounts.Add(from);
            int steps = Math.Abs(to.Amount - from.Amount);
            int direction = Math.Sign(to.Amount - from.Amount);
            float weightPerStep = (to.Weight - from.Weight) / steps;
            for (int step = 1; step < steps; step++)
                allAmounts.Add(new() { Amount = from.Amount + step * direction, Weight = from.Weight + weightPerStep * step });
        }
        allAmounts.Add(amountWeights[^1]);
        List<RewardAmountWeight> withDoubleWeightForConfiguredAmounts = [.. amountWeights, .. allAmounts];
        return withDoubleWeightForConfiguredAmounts;
    }

    public static int PickRandomAmount(IReadOnlyList<RewardAmountWeight> amountWeights)
    {
        // Adds up the weights in the same order as the loop below. Otherwise the two sums could be rounded differently, and the highest
        // roll would match no amount.
        float totalWeight = amountWeights.Aggregate(0f, (total, point) => total + point.Weight);
        float roll = Rng.PickInRange(0f, totalWeight);
        float sum = 0;
        foreach (var point in amountWeights)
        {
            sum += point.Weight;
            if (sum >= roll)
                return point.Amount;
        }
        return 0;
    }

    public static ItemInfo ToItemInfo(this ConfiguredItemReward reward) => ItemKeyConverter.ParseItemInfo(reward.SetIDLevel);

    public static long GetDurationMs(this ConfiguredUnlimitedEnergyReward reward) =>
        reward.Level > 0 ? CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel.GetValueOrDefault(reward.Level) : reward.Seconds * 1000;
}
