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
    public static bool CanDraw(BalanceProbabilityMechanicModel? data) =>
        data?.ProbabilityTierList is { } tables && TablesOf(tables).All(table => (int)table < tables.Count);

    /// <summary>Only a kind can be number 0.</summary>
    public static bool MayGiveNothing(BalanceProbabilityMechanicModel data) =>
        TablesOf(data.ProbabilityTierList)
            .Any(table => table != ChanceTable.Kinds && Values(data.ProbabilityTierList, table).DefaultIfEmpty().Min() < 1);

    public static IEnumerable<RewardEntry> Draw(BalanceProbabilityMechanicModel data)
    {
        foreach (int kind in DrawKinds(data, Pick(data, ChanceTable.Count)).Order())
            yield return (ChanceKind)kind switch
            {
                ChanceKind.Gem => RewardEntry.Currency((int)CollectableType.Gem, Pick(data, ChanceTable.Gems)),
                ChanceKind.Energy => RewardEntry.Currency((int)CollectableType.Energy, Pick(data, ChanceTable.Energy)),
                ChanceKind.UnlimitedEnergy => RewardEntry.UnlimitedEnergy(Pick(data, ChanceTable.UnlimitedMinutes) * 60),
                ChanceKind.Booster => RewardEntry.Booster(Pick(data, ChanceTable.Booster), 1),
                _ => RewardEntry.Item(Pick(data, ChanceTable.ItemSet), Pick(data, ChanceTable.ItemLevel), 1),
            };
    }

    /// <summary>Certain kinds come first, no kind comes twice, and a draw that meets a kind already taken moves on to the next.</summary>
    public static List<int> DrawKinds(BalanceProbabilityMechanicModel data, int rewardCount)
    {
        var entries = data.ProbabilityTierList[(int)ChanceTable.Kinds].GenericProbabilityList.OrderByDescending(e => e.Percentage).ToList();
        var picked = entries.Where(entry => entry.Percentage >= 1).Take(rewardCount).ToList();
        entries.RemoveAll(entry => entry.Percentage >= 1);
        while (picked.Count < rewardCount && entries.FindLastIndex(entry => !picked.Contains(entry)) is >= 0 and var last)
        {
            // What the shares leave is the last kind's. Once that is taken, only a draw up to the last free kind counts.
            float reach = last == entries.Count - 1 ? 1 : Math.Min(1, entries.Take(last + 1).Sum(entry => entry.Percentage)),
                draw = reach * Rng.Value,
                sum = 0;
            picked.Add(entries.Find(entry => ((sum += entry.Percentage) >= draw || entry == entries[last]) && !picked.Contains(entry))!);
        }
        return picked.ConvertAll(entry => (int)entry.Value);
    }

    private static IEnumerable<long> Values(List<GenericRewardProbability> tables, ChanceTable table) =>
        tables.ElementAtOrDefault((int)table)?.GenericProbabilityList.Select(item => item.Value) ?? [];

    private static IEnumerable<ChanceTable> TablesOf(List<GenericRewardProbability> tables)
    {
        var kinds = tables.ElementAtOrDefault((int)ChanceTable.Kinds)?.GenericProbabilityList ?? [];
        var usual = kinds.FindAll(kind => kind.Percentage > 0);
        // One without a share comes only where there are too few others.
        return (usual.Count < Values(tables, ChanceTable.Count).DefaultIfEmpty().Max() ? kinds : usual)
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

    private static int Pick(BalanceProbabilityMechanicModel data, ChanceTable table) =>
        (int)data.ProbabilityTierList[(int)table].PickValueByProbability();
}
