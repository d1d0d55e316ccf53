namespace RibbonRoom;

/// <summary>Picks the contents of a calendar chest when it opens.</summary>
public static class CalendarChestRewardPicker
{
    private enum ProbabilityTableIndex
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
        rewardConfig?.ProbabilityTierList is { } tables && GetIndexesOfRequiredTables(tables).All(table => (int)table < tables.Count);

    /// <summary>
    /// True if the chest may give a reward with an amount or ID below 1. The table for the kinds of rewards is not checked, because the
    /// kinds are numbered from 0.
    /// </summary>
    public static bool CanGiveEmptyReward(RandomRewardConfig rewardConfig)
    {
        var tables = rewardConfig.ProbabilityTierList;
        var amountTables = GetIndexesOfRequiredTables(tables).Where(table => table != ProbabilityTableIndex.Kinds);
        return amountTables.Any(table => GetPossibleValuesInTable(tables, table).DefaultIfEmpty().Min() < 1);
    }

    public static IEnumerable<RewardEntry> PickRewards(RandomRewardConfig rewardConfig)
    {
        var rewardCount = PickValueFromTable(rewardConfig, ProbabilityTableIndex.Count);
        var kinds = PickRewardKinds(rewardConfig, rewardCount);
        foreach (int kind in kinds.Order())
            yield return (ChestRewardKind)kind switch
            {
                ChestRewardKind.Gem => RewardEntry.CreateForCurrency(
                    (int)CollectableType.Gem,
                    PickValueFromTable(rewardConfig, ProbabilityTableIndex.Gems)
                ),
                ChestRewardKind.Energy => RewardEntry.CreateForCurrency(
                    (int)CollectableType.Energy,
                    PickValueFromTable(rewardConfig, ProbabilityTableIndex.Energy)
                ),
                ChestRewardKind.UnlimitedEnergy => RewardEntry.CreateForUnlimitedEnergy(
                    PickValueFromTable(rewardConfig, ProbabilityTableIndex.UnlimitedMinutes) * 60
                ),
                ChestRewardKind.Booster => RewardEntry.CreateForBooster(PickValueFromTable(rewardConfig, ProbabilityTableIndex.Booster), 1),
                _ => RewardEntry.CreateForItem(
                    PickValueFromTable(rewardConfig, ProbabilityTableIndex.ItemSet),
                    PickValueFromTable(rewardConfig, ProbabilityTableIndex.ItemLevel),
                    1
                ),
            };
    }

    /// <summary>
    /// Picks different kinds of rewards. Kinds with a probability of 1 come first. If a random pick hits a kind that was already picked,
    /// the next unpicked kind is used.
    /// </summary>
    public static List<int> PickRewardKinds(RandomRewardConfig rewardConfig, int rewardCount)
    {
        var kinds = rewardConfig
            .ProbabilityTierList[(int)ProbabilityTableIndex.Kinds]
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
        var roll = GetMaxRandomNumberForRewardKind(kinds, lastUnpickedIndex) * Rng.NextFloat;
        var rolledIndex = GetRolledIndex(kinds, roll);
        var nextUnpickedKind = kinds.Skip(rolledIndex).FirstOrDefault(kind => !pickedKinds.Contains(kind));
        return nextUnpickedKind ?? kinds[lastUnpickedIndex];
    }

    /// <summary>
    /// Returns the index of the first kind at which the sum of the probabilities reaches the random number <paramref name="roll"/>, or the
    /// number of kinds if the sum stays lower.
    /// </summary>
    private static int GetRolledIndex(List<WeightedValue> kinds, float roll)
    {
        float sumOfPercentages = 0;
        for (int index = 0; index < kinds.Count; index++)
        {
            sumOfPercentages += kinds[index].Percentage;
            if (sumOfPercentages >= roll)
                return index;
        }
        return kinds.Count;
    }

    /// <summary>
    /// Returns the upper limit of the random number that picks a kind. The limit is 1 until the last kind in the list is picked, so this
    /// kind also gets the rest if the probabilities add up to less than 1. After that, the limit is the sum of the probabilities up to the
    /// last unpicked kind, so that no other kind gets the rest.
    /// </summary>
    private static float GetMaxRandomNumberForRewardKind(List<WeightedValue> kinds, int lastUnpickedIndex)
    {
        var isLastKindPicked = lastUnpickedIndex < kinds.Count - 1;
        return isLastKindPicked ? Math.Min(1, kinds.Take(lastUnpickedIndex + 1).Sum(kind => kind.Percentage)) : 1;
    }

    private static IEnumerable<long> GetPossibleValuesInTable(List<WeightedValueTable> tables, ProbabilityTableIndex tableIndex) =>
        tables.ElementAtOrDefault((int)tableIndex)?.GenericProbabilityList.Select(item => item.Value) ?? [];

    private static IEnumerable<ProbabilityTableIndex> GetIndexesOfRequiredTables(List<WeightedValueTable> tables)
    {
        var kinds = tables.ElementAtOrDefault((int)ProbabilityTableIndex.Kinds)?.GenericProbabilityList ?? [];
        var kindsWithChance = kinds.FindAll(kind => kind.Percentage > 0);
        var maxRewardCount = GetPossibleValuesInTable(tables, ProbabilityTableIndex.Count).DefaultIfEmpty().Max();
        // Kinds with a probability of 0 are picked only if there are too few others.
        var possibleKinds = kindsWithChance.Count < maxRewardCount ? kinds : kindsWithChance;
        return possibleKinds
            .SelectMany(kind => GetTableIndexesOfRewardKind((ChestRewardKind)kind.Value))
            .Concat([ProbabilityTableIndex.Count, ProbabilityTableIndex.Kinds]);
    }

    private static ProbabilityTableIndex[] GetTableIndexesOfRewardKind(ChestRewardKind kind) =>
        kind switch
        {
            ChestRewardKind.Gem => [ProbabilityTableIndex.Gems],
            ChestRewardKind.Energy => [ProbabilityTableIndex.Energy],
            ChestRewardKind.UnlimitedEnergy => [ProbabilityTableIndex.UnlimitedMinutes],
            ChestRewardKind.Booster => [ProbabilityTableIndex.Booster],
            _ => [ProbabilityTableIndex.ItemSet, ProbabilityTableIndex.ItemLevel],
        };

    private static int PickValueFromTable(RandomRewardConfig rewardConfig, ProbabilityTableIndex tableIndex) =>
        (int)rewardConfig.ProbabilityTierList[(int)tableIndex].PickRandomValue();
}
