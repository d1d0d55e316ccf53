namespace RibbonRoom;

/// <summary>Picks the contents of a calendar chest when it opens.</summary>
public static class CalendarChestPicker
{
    private enum ChanceTable
    {
        Count,
        Kinds,
        UnlimitedMinutes,
        Gems,
        Energy,
        Booster,
        ItemSet,
        ItemLevel,
    }

    private enum ChanceKind
    {
        Gem,
        Energy,
        UnlimitedEnergy,
        Booster,
        Item,
    }

    /// <summary>True if the config has all tables that may be needed.</summary>
    public static bool HasAllChanceTables(BalanceProbabilityMechanicModel? data) =>
        data?.ProbabilityTierList is { } tables && GetRequiredTables(tables).All(table => (int)table < tables.Count);

    /// <summary>
    /// True if a table may return an amount or ID below 1. Only the table for the kinds of rewards may return 0, because the kinds are
    /// numbered from 0.
    /// </summary>
    public static bool CanGiveEmptyReward(BalanceProbabilityMechanicModel data)
    {
        var tables = data.ProbabilityTierList;
        var amountTables = GetRequiredTables(tables).Where(table => table != ChanceTable.Kinds);
        return amountTables.Any(table => GetTableValues(tables, table).DefaultIfEmpty().Min() < 1);
    }

    public static IEnumerable<RewardEntry> PickRewards(BalanceProbabilityMechanicModel data)
    {
        var rewardCount = PickValue(data, ChanceTable.Count);
        var kinds = PickRewardKinds(data, rewardCount);
        foreach (int kind in kinds.Order())
            yield return (ChanceKind)kind switch
            {
                ChanceKind.Gem => RewardEntry.CreateCurrency((int)CollectableType.Gem, PickValue(data, ChanceTable.Gems)),
                ChanceKind.Energy => RewardEntry.CreateCurrency((int)CollectableType.Energy, PickValue(data, ChanceTable.Energy)),
                ChanceKind.UnlimitedEnergy => RewardEntry.CreateUnlimitedEnergy(PickValue(data, ChanceTable.UnlimitedMinutes) * 60),
                ChanceKind.Booster => RewardEntry.CreateBooster(PickValue(data, ChanceTable.Booster), 1),
                _ => RewardEntry.CreateItem(PickValue(data, ChanceTable.ItemSet), PickValue(data, ChanceTable.ItemLevel), 1),
            };
    }

    /// <summary>
    /// Picks different kinds of rewards. Kinds with a probability of 1 come first, and if a random kind is already taken, the next free one
    /// is picked.
    /// </summary>
    public static List<int> PickRewardKinds(BalanceProbabilityMechanicModel data, int rewardCount)
    {
        var kinds = data.ProbabilityTierList[(int)ChanceTable.Kinds]
            .GenericProbabilityList.OrderByDescending(kind => kind.Percentage)
            .ToList();
        var certainKinds = kinds.FindAll(kind => kind.Percentage >= 1);
        kinds.RemoveAll(certainKinds.Contains);
        var pickedKinds = certainKinds.Take(rewardCount).ToList();
        while (pickedKinds.Count < rewardCount)
        {
            var lastUnpickedIndex = kinds.FindLastIndex(kind => !pickedKinds.Contains(kind));
            if (lastUnpickedIndex < 0)
                break;
            // The last kind gets the rest of the probability. If the last kind is already picked, the roll must not reach this rest, so it
            // is limited to the sum up to the last unpicked kind.
            var isLastKindPicked = lastUnpickedIndex < kinds.Count - 1;
            var chanceUpToLastUnpicked = kinds.Take(lastUnpickedIndex + 1).Sum(kind => kind.Percentage);
            var highestRoll = isLastKindPicked ? Math.Min(1, chanceUpToLastUnpicked) : 1;
            var roll = highestRoll * Rng.NextFloat;
            pickedKinds.Add(FindUnpickedKindForRoll(kinds, pickedKinds, lastUnpickedIndex, roll));
        }
        return pickedKinds.ConvertAll(kind => (int)kind.Value);
    }

    private static WeightedValue FindUnpickedKindForRoll(
        List<WeightedValue> kinds,
        List<WeightedValue> pickedKinds,
        int lastUnpickedIndex,
        float roll
    )
    {
        float sum = 0;
        foreach (var kind in kinds.Take(lastUnpickedIndex))
        {
            sum += kind.Percentage;
            if (sum >= roll && !pickedKinds.Contains(kind))
                return kind;
        }
        return kinds[lastUnpickedIndex];
    }

    private static IEnumerable<long> GetTableValues(List<WeightedValueTable> tables, ChanceTable table) =>
        tables.ElementAtOrDefault((int)table)?.GenericProbabilityList.Select(item => item.Value) ?? [];

    private static IEnumerable<ChanceTable> GetRequiredTables(List<WeightedValueTable> tables)
    {
        var kinds = tables.ElementAtOrDefault((int)ChanceTable.Kinds)?.GenericProbabilityList ?? [];
        var kindsWithChance = kinds.FindAll(kind => kind.Percentage > 0);
        var maxRewardCount = GetTableValues(tables, ChanceTable.Count).DefaultIfEmpty().Max();
        // Kinds with a probability of 0 are picked only if there are too few other kinds.
        var possibleKinds = kindsWithChance.Count < maxRewardCount ? kinds : kindsWithChance;
        return possibleKinds.SelectMany(kind => GetTablesOfKind((ChanceKind)kind.Value)).Concat([ChanceTable.Count, ChanceTable.Kinds]);
    }

    private static ChanceTable[] GetTablesOfKind(ChanceKind kind) =>
        kind switch
        {
            ChanceKind.Gem => [ChanceTable.Gems],
            ChanceKind.Energy => [ChanceTable.Energy],
            ChanceKind.UnlimitedEnergy => [ChanceTable.UnlimitedMinutes],
            ChanceKind.Booster => [ChanceTable.Booster],
            _ => [ChanceTable.ItemSet, ChanceTable.ItemLevel],
        };

    private static int PickValue(BalanceProbabilityMechanicModel data, ChanceTable table) =>
        (int)data.ProbabilityTierList[(int)table].PickRandomValue();
}
