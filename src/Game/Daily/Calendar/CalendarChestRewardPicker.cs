namespace RibbonRoom;

/// <summary>Picks the contents of a calendar chest when it opens.</summary>
public static class CalendarChestRewardPicker
{
    private enum ProbabilityTable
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

    private enum ChestRewardKind
    {
        Gem,
        Energy,
        UnlimitedEnergy,
        Booster,
        Item,
    }

    public static bool HasAllProbabilityTables(RandomRewardConfig? rewardConfig) =>
        rewardConfig?.ProbabilityTierList is { } tables && GetRequiredTables(tables).All(table => (int)table < tables.Count);

    /// <summary>
    /// True if a table may return an amount or ID below 1. The table for the kinds of rewards is not checked, because the kinds are
    /// numbered from 0.
    /// </summary>
    public static bool CanGiveEmptyReward(RandomRewardConfig rewardConfig)
    {
        var tables = rewardConfig.ProbabilityTierList;
        var amountTables = GetRequiredTables(tables).Where(table => table != ProbabilityTable.Kinds);
        return amountTables.Any(table => GetTableValues(tables, table).DefaultIfEmpty().Min() < 1);
    }

    public static IEnumerable<RewardEntry> PickRewards(RandomRewardConfig rewardConfig)
    {
        var rewardCount = PickValueFromTable(rewardConfig, ProbabilityTable.Count);
        var kinds = PickRewardKinds(rewardConfig, rewardCount);
        foreach (int kind in kinds.Order())
            yield return (ChestRewardKind)kind switch
            {
                ChestRewardKind.Gem => RewardEntry.CreateForCurrency(
                    (int)CollectableType.Gem,
                    PickValueFromTable(rewardConfig, ProbabilityTable.Gems)
                ),
                ChestRewardKind.Energy => RewardEntry.CreateForCurrency(
                    (int)CollectableType.Energy,
                    PickValueFromTable(rewardConfig, ProbabilityTable.Energy)
                ),
                ChestRewardKind.UnlimitedEnergy => RewardEntry.CreateForUnlimitedEnergy(
                    PickValueFromTable(rewardConfig, ProbabilityTable.UnlimitedMinutes) * 60
                ),
                ChestRewardKind.Booster => RewardEntry.CreateForBooster(PickValueFromTable(rewardConfig, ProbabilityTable.Booster), 1),
                _ => RewardEntry.CreateForItem(
                    PickValueFromTable(rewardConfig, ProbabilityTable.ItemSet),
                    PickValueFromTable(rewardConfig, ProbabilityTable.ItemLevel),
                    1
                ),
            };
    }

    /// <summary>
    /// Picks different kinds of rewards. Kinds with a probability of 1 come first, and the next free kind replaces a taken one.
    /// </summary>
    public static List<int> PickRewardKinds(RandomRewardConfig rewardConfig, int rewardCount)
    {
        var kinds = rewardConfig
            .ProbabilityTierList[(int)ProbabilityTable.Kinds]
            .GenericProbabilityList.OrderByDescending(kind => kind.Percentage)
            .ToList();
        var certainKinds = kinds.FindAll(kind => kind.Percentage >= 1);
        kinds.RemoveAll(certainKinds.Contains);
        var pickedKinds = certainKinds.Take(rewardCount).ToList();
        while (pickedKinds.Count < rewardCount && kinds.Exists(kind => !pickedKinds.Contains(kind)))
            pickedKinds.Add(PickAnotherRewardKind(kinds, pickedKinds));
        return pickedKinds.ConvertAll(kind => (int)kind.Value);
    }

    private static WeightedValue PickAnotherRewardKind(List<WeightedValue> kinds, List<WeightedValue> pickedKinds)
    {
        var lastUnpickedIndex = kinds.FindLastIndex(kind => !pickedKinds.Contains(kind));
        var roll = GetHighestRoll(kinds, lastUnpickedIndex) * Rng.NextFloat;
        float sum = 0;
        foreach (var kind in kinds.Take(lastUnpickedIndex))
        {
            sum += kind.Percentage;
            if (sum >= roll && !pickedKinds.Contains(kind))
                return kind;
        }
        return kinds[lastUnpickedIndex];
    }

    /// <summary>
    /// Returns the highest random number for picking a kind. It is usually 1, and the last kind in the list gets the rest of the
    /// probability. Once this kind was picked, the limit is the sum up to the last unpicked kind, so that no other kind gets the rest.
    /// </summary>
    private static float GetHighestRoll(List<WeightedValue> kinds, int lastUnpickedIndex)
    {
        var isLastKindPicked = lastUnpickedIndex < kinds.Count - 1;
        return isLastKindPicked ? Math.Min(1, kinds.Take(lastUnpickedIndex + 1).Sum(kind => kind.Percentage)) : 1;
    }

    private static IEnumerable<long> GetTableValues(List<WeightedValueTable> tables, ProbabilityTable table) =>
        tables.ElementAtOrDefault((int)table)?.GenericProbabilityList.Select(item => item.Value) ?? [];

    private static IEnumerable<ProbabilityTable> GetRequiredTables(List<WeightedValueTable> tables)
    {
        var kinds = tables.ElementAtOrDefault((int)ProbabilityTable.Kinds)?.GenericProbabilityList ?? [];
        var kindsWithChance = kinds.FindAll(kind => kind.Percentage > 0);
        var maxRewardCount = GetTableValues(tables, ProbabilityTable.Count).DefaultIfEmpty().Max();
        // Kinds with a probability of 0 are picked only if there are too few others.
        var possibleKinds = kindsWithChance.Count < maxRewardCount ? kinds : kindsWithChance;
        return possibleKinds
            .SelectMany(kind => GetTablesOfRewardKind((ChestRewardKind)kind.Value))
            .Concat([ProbabilityTable.Count, ProbabilityTable.Kinds]);
    }

    private static ProbabilityTable[] GetTablesOfRewardKind(ChestRewardKind kind) =>
        kind switch
        {
            ChestRewardKind.Gem => [ProbabilityTable.Gems],
            ChestRewardKind.Energy => [ProbabilityTable.Energy],
            ChestRewardKind.UnlimitedEnergy => [ProbabilityTable.UnlimitedMinutes],
            ChestRewardKind.Booster => [ProbabilityTable.Booster],
            _ => [ProbabilityTable.ItemSet, ProbabilityTable.ItemLevel],
        };

    private static int PickValueFromTable(RandomRewardConfig rewardConfig, ProbabilityTable table) =>
        (int)rewardConfig.ProbabilityTierList[(int)table].PickRandomValue();
}
