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
    public static bool CanGiveEmptyReward(BalanceProbabilityMechanicModel data) =>
        GetRequiredTables(data.ProbabilityTierList)
            .Any(table => table != ChanceTable.Kinds && GetValues(data.ProbabilityTierList, table).DefaultIfEmpty().Min() < 1);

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
        var entries = data.ProbabilityTierList[(int)ChanceTable.Kinds].GenericProbabilityList.OrderByDescending(e => e.Percentage).ToList();
        var picked = entries.Where(entry => entry.Percentage >= 1).Take(rewardCount).ToList();
        entries.RemoveAll(entry => entry.Percentage >= 1);
        while (picked.Count < rewardCount && entries.FindLastIndex(entry => !picked.Contains(entry)) is >= 0 and var last)
        {
            // What the shares leave is the last kind's. Once that is taken, only a draw up to the last free kind counts.
            float reach = last == entries.Count - 1 ? 1 : Math.Min(1, entries.Take(last + 1).Sum(entry => entry.Percentage)),
                draw = reach * Rng.NextFloat,
                sum = 0;
            picked.Add(entries.Find(entry => ((sum += entry.Percentage) >= draw || entry == entries[last]) && !picked.Contains(entry))!);
        }
        return picked.ConvertAll(entry => (int)entry.Value);
    }

    private static IEnumerable<long> GetValues(List<WeightedValueTable> tables, ChanceTable table) =>
        tables.ElementAtOrDefault((int)table)?.GenericProbabilityList.Select(item => item.Value) ?? [];

    private static IEnumerable<ChanceTable> GetRequiredTables(List<WeightedValueTable> tables)
    {
        var kinds = tables.ElementAtOrDefault((int)ChanceTable.Kinds)?.GenericProbabilityList ?? [];
        var usual = kinds.FindAll(kind => kind.Percentage > 0);
        // One without a share comes only where there are too few others.
        return (usual.Count < GetValues(tables, ChanceTable.Count).DefaultIfEmpty().Max() ? kinds : usual)
            .SelectMany(kind =>
                (ChanceKind)kind.Value switch
                {
                    ChanceKind.Gem => (ChanceTable[])[ChanceTable.Gems],
                    ChanceKind.Energy => [ChanceTable.Energy],
                    ChanceKind.UnlimitedEnergy => [ChanceTable.UnlimitedMinutes],
                    ChanceKind.Booster => [ChanceTable.Booster],
                    _ => [ChanceTable.ItemSet, ChanceTable.ItemLevel],
                }
            )
            .Concat([ChanceTable.Count, ChanceTable.Kinds]);
    }

    private static int PickValue(BalanceProbabilityMechanicModel data, ChanceTable table) =>
        (int)data.ProbabilityTierList[(int)table].PickRandomValue();
}
