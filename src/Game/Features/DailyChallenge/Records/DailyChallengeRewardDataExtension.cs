/*
 * Turns a configured reward into rewards with fixed amounts by one weighted random draw for each
 * part. The public Draw flattens the contents of chests into the same list as the loose parts,
 * while a reward box stays an item and its choices are not drawn. Every amount comes from
 * CalculateQuantity, which first fills the gaps between the configured amounts and then walks
 * along the weights.
 */
namespace VevazAzovaz.DailyChallenge;

/// <summary>Draws what a reward gives this time.</summary>
public static class DailyChallengeRewardDataExtension
{
    /// <summary>All parts, those of chests included, with fixed amounts.</summary>
    public static List<IReward> Draw(this DailyChallengeRewardData reward) =>
        [
            .. Draw(reward.Items, reward.Collectables, reward.Boosters),
            .. reward.RangeBasedItems.SelectMany(chest => Draw(chest.Items, chest.Collectables, chest.Boosters)),
            .. reward.RewardBoxItems.Select(box => Item(box.SetId, box.Level, box.QuantityWeightList)),
        ];

    /// <summary>The amounts between two configured ones can be drawn as well; their weights lie on the line between the two.</summary>
    /// <param name="roll">From 0 to 1.</param>
    public static int CalculateQuantity(List<QuantityWeight>? weights, float roll)
    {
        // With weight 1 for amount 1 and weight 3 for amount 3, amount 2 is filled in with weight
        // 2. The sum is 6, so a roll of 0.5 looks for 3, which the running sum 1, 3, 6 reaches at
        // amount 2.
        var amounts = FillItemsLinearly(weights ?? []);
        float sum = 0,
            target = roll * amounts.Sum(point => point.Weight);
        // The last amount stands in if rounding keeps the running sum just below the target.
        // Without any weights the result is 0.
        return (amounts.Find(point => (sum += point.Weight) >= target) ?? amounts.LastOrDefault())?.Amount ?? 0;
    }

    private static List<QuantityWeight> FillItemsLinearly(List<QuantityWeight> points)
    {
        List<QuantityWeight> filled = [.. points.Take(1)];
        foreach (var (from, to) in points.Zip(points.Skip(1)))
        {
            // Two equal amounts give 0 steps, so nothing is filled in between them, but both keep
            // their weight.
            int steps = Math.Abs(to.Amount - from.Amount);
            for (int step = 1; step < steps; step++)
                filled.Add(
                    new()
                    {
                        Amount = from.Amount + step * Math.Sign(to.Amount - from.Amount),
                        Weight = Maths.Lerp(from.Weight, to.Weight, (float)step / steps),
                    }
                );
            filled.Add(to);
        }
        return filled;
    }

    private static IEnumerable<IReward> Draw(List<ItemReward> items, List<CollectableReward> currencies, List<BoosterReward> boosters) =>
        [
            .. items.Select(item => Item(item.SetId, item.Level, item.QuantityWeightList)),
            .. currencies.Select(currency => new GameCollectableReward { Id = currency.Id, Quantity = Draw(currency.QuantityWeightList) }),
            .. boosters.Select(booster => new GameBoosterReward { Id = booster.Id, Quantity = Draw(booster.QuantityWeightList) }),
        ];

    private static GameItemReward Item(int setID, int level, List<QuantityWeight>? weights) =>
        new() { SetIDLevel = $"{setID}_{level}", Quantity = Draw(weights) };

    /// <summary>
    /// Rolls anew on each call, so the parts of a reward are drawn independently of each other.
    /// </summary>
    private static int Draw(List<QuantityWeight>? weights) => CalculateQuantity(weights, Rng.Value);
}
