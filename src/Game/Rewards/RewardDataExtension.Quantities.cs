namespace VevazAzovaz.Rewards;

public static partial class RewardDataExtension
{
    /// <summary>Draws anew at every call: what is shown after a grant must be the amount that was granted.</summary>
    public static int GetAmount(this IReward? reward) =>
        reward switch
        {
            GameItemReward or GameCollectableReward or GameBoosterReward => Draw((ICountedReward)reward),
            GameRecurringEventCurrencyReward currency => currency.Quantity,
            _ => 0,
        };

    public static bool IsRandomRangeQuantity(this IReward? reward) =>
        reward is ICountedReward { QuantityWeightList.Count: > 1 } and not GameRewardBoxReward;

    public static int CalculateQuantity(List<GameQuantityWeight> weights) =>
        FillItemsLinearly(weights) is { } filled ? GetWeightedRandomElement(filled) : weights[0].Amount;

    /// <summary>Adds the amounts between the points. The given points stand in the result twice, and so weigh double.</summary>
    public static List<GameQuantityWeight>? FillItemsLinearly(List<GameQuantityWeight> points)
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

    public static int GetWeightedRandomElement(IReadOnlyList<GameQuantityWeight> points)
    {
        // Summed as below, in single precision, so that the highest roll still meets the last point.
        float roll = Rng.Range(0f, points.Aggregate(0f, (total, point) => total + point.Weight)),
            sum = 0;
        foreach (var point in points)
        {
            sum += point.Weight;
            if (sum >= roll)
                return point.Amount;
        }
        return 0;
    }

    /// <summary>Sums items, currencies and boosters of the same kind. Everything else comes first, unchanged.</summary>
    public static List<IReward> AggregateRewards(this IEnumerable<IReward> rewards)
    {
        List<IReward> parts = [.. rewards.SelectMany(reward => reward is GameMainReward main ? PartsOf(main) : [reward])];
        return
        [
            .. parts.Where(part => part is not (GameItemReward or GameCollectableReward or GameBoosterReward)),
            .. parts
                .OfType<GameItemReward>()
                .GroupBy(part => part.SetIDLevel)
                .Select(same => new GameItemReward { SetIDLevel = same.Key, Quantity = same.Sum(part => part.Quantity) }),
            .. parts
                .OfType<GameCollectableReward>()
                .GroupBy(part => part.Id)
                .Select(same => new GameCollectableReward { Id = same.Key, Quantity = same.Sum(part => part.Quantity) }),
            .. parts
                .OfType<GameBoosterReward>()
                .GroupBy(part => part.Id)
                .Select(same => new GameBoosterReward { Id = same.Key, Quantity = same.Sum(part => part.Quantity) }),
        ];
    }

    /// <summary>The parts in the order of showing, as copies whose Sorting runs 1, 2, 3 and so on. Boxes have none and go ahead.</summary>
    public static List<IReward> GetSortedReward(this IRewardBundle reward)
    {
        var parts = PartsOf(reward);
        if (reward is GameMainReward main)
        {
            if (main.EventCurrencyReward != null)
                parts.Add(main.EventCurrencyReward);
            parts.AddRange([.. main.RangeBasedChests ?? [], .. main.RewardBoxItems ?? []]);
        }

        List<IReward> sorted = [.. parts.Order(new RewardDataSorter()).Select(part => (part as ISortedReward)?.Copy() ?? part)];
        foreach (var (position, part) in sorted.OfType<ISortedReward>().Index())
            part.Sorting = position + 1;
        return sorted;
    }

    public static ItemInfo ToItemInfo(this GameItemReward reward) => StringUtils.ParseSetIDAndLevelItemInfo(reward.SetIDLevel);

    /// <summary>Milliseconds.</summary>
    public static long DurationMs(this GameUnlimitedEnergyReward reward) =>
        reward.Level > 0 ? Live.MainBoard.UnlimitedEnergyDurationByLevel.GetValueOrDefault(reward.Level) : reward.Seconds * 1000;

    public static int DrawQuantity(this ICountedReward reward) => Draw(reward);

    private static int Draw(ICountedReward reward) =>
        reward.QuantityWeightList is { Count: > 0 } weights ? CalculateQuantity(weights) : reward.Quantity;

    private static List<IReward> PartsOf(IRewardBundle bundle)
    {
        List<IReward> parts = [.. bundle.Items ?? [], .. bundle.Boosters ?? [], .. bundle.Collectables ?? []];
        parts.RemoveAll(part => part == null);
        return parts;
    }
}

/// <summary>Orders rewards by their Sorting; those without one come first.</summary>
public class RewardDataSorter : IComparer<IReward>
{
    public int Compare(IReward? x, IReward? y) => ((x as ISortedReward)?.Sorting ?? 0).CompareTo((y as ISortedReward)?.Sorting ?? 0);
}
