namespace RibbonRoom;

/// <summary>What a chest of the calendar's track holds is drawn when it opens.</summary>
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

    /// <summary>Whether it has every table that it can come to.</summary>
    public static bool HasAllTables(BalanceProbabilityMechanicModel? data) =>
        data?.ProbabilityTierList is { } tables && GetRequiredTables(tables).All(table => (int)table < tables.Count);

    /// <summary>Only a kind can be number 0.</summary>
    public static bool CanGiveEmptyReward(BalanceProbabilityMechanicModel data)
    {
        var tables = data.ProbabilityTierList;
        var amountTables = GetRequiredTables(tables).Where(table => table != ChanceTable.Kinds);
        return amountTables.Any(table => GetValues(tables, table).DefaultIfEmpty().Min() < 1);
    }

    public static IEnumerable<RewardEntry> PickRewards(BalanceProbabilityMechanicModel data)
    {
        foreach (int kind in PickRewardKinds(data, PickValue(data, ChanceTable.Count)).Order())
            yield return (ChanceKind)kind switch
            {
                ChanceKind.Gem => RewardEntry.CreateCurrency((int)CollectableType.Gem, PickValue(data, ChanceTable.Gems)),
                ChanceKind.Energy => RewardEntry.CreateCurrency((int)CollectableType.Energy, PickValue(data, ChanceTable.Energy)),
                ChanceKind.UnlimitedEnergy => RewardEntry.CreateUnlimitedEnergy(PickValue(data, ChanceTable.UnlimitedMinutes) * 60),
                ChanceKind.Booster => RewardEntry.CreateBooster(PickValue(data, ChanceTable.Booster), 1),
                _ => RewardEntry.CreateItem(PickValue(data, ChanceTable.ItemSet), PickValue(data, ChanceTable.ItemLevel), 1),
            };
    }

    /// <summary>Certain kinds come first, no kind comes twice, and a draw that meets a kind already taken moves on to the next.</summary>
    public static List<int> PickRewardKinds(BalanceProbabilityMechanicModel data, int rewardCount)
    {
        var kinds = data.ProbabilityTierList[(int)ChanceTable.Kinds]
            .GenericProbabilityList.OrderByDescending(kind => kind.Percentage)
            .ToList();
        var pickedKinds = kinds.Where(kind => kind.Percentage >= 1).Take(rewardCount).ToList();
        kinds.RemoveAll(kind => kind.Percentage >= 1);
        while (pickedKinds.Count < rewardCount)
        {
            var lastFreeIndex = kinds.FindLastIndex(kind => !pickedKinds.Contains(kind));
            if (lastFreeIndex < 0)
                break;
            // What the shares leave is the last kind's. Once that is taken, only a draw up to the last free kind counts.
            var isLastKindFree = lastFreeIndex == kinds.Count - 1;
            var highestRoll = isLastKindFree ? 1 : Math.Min(1, kinds.Take(lastFreeIndex + 1).Sum(kind => kind.Percentage));
            var roll = highestRoll * Rng.NextFloat;
            pickedKinds.Add(FindFreeKindAtRoll(kinds, pickedKinds, lastFreeIndex, roll));
        }
        return pickedKinds.ConvertAll(kind => (int)kind.Value);
    }

    private static WeightedValue FindFreeKindAtRoll(
        List<WeightedValue> kinds,
        List<WeightedValue> pickedKinds,
        int lastFreeIndex,
        float roll
    )
    {
        float sum = 0;
        foreach (var kind in kinds.Take(lastFreeIndex))
        {
            sum += kind.Percentage;
            if (sum >= roll && !pickedKinds.Contains(kind))
                return kind;
        }
        return kinds[lastFreeIndex];
    }

    private static IEnumerable<long> GetValues(List<WeightedValueTable> tables, ChanceTable table) =>
        tables.ElementAtOrDefault((int)table)?.GenericProbabilityList.Select(item => item.Value) ?? [];

    private static IEnumerable<ChanceTable> GetRequiredTables(List<WeightedValueTable> tables)
    {
        var kinds = tables.ElementAtOrDefault((int)ChanceTable.Kinds)?.GenericProbabilityList ?? [];
        var kindsWithChance = kinds.FindAll(kind => kind.Percentage > 0);
        var maxRewardCount = GetValues(tables, ChanceTable.Count).DefaultIfEmpty().Max();
        // One without a share comes only where there are too few others.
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
