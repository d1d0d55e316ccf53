/*
 * Turns a table of chances into paid rewards: it draws how many kinds to give, then which kinds,
 * and then an amount, id or level for each kind drawn. Every draw reads one tier of
 * ProbabilityTierList, chosen by the number of a ChanceTable member. The resulting rewards go
 * through Pay, which adds the prizes to the caller's list.
 */
namespace VevazAzovaz.Ui;

public static partial class AnimationHelper
{
    /// <summary>
    /// A member's number is its index in ProbabilityTierList, so the order here must match the
    /// order of the tiers.
    /// </summary>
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

    /// <summary>
    /// The values of the Kinds tier are compared with these numbers, so reordering the members
    /// would pay other rewards.
    /// </summary>
    private enum ChanceKind
    {
        Gem,
        Energy,
        UnlimitedEnergy,
        Booster,
        Item,
    }

    /// <summary>Draws and grants the rewards of a gift of chance, and answers how many were to be drawn.</summary>
    public static int GetProbabilisticRewards(BalanceProbabilityMechanicModel data, List<Prize> granted, bool addWaitingAnimation)
    {
        int count = GetProbabilisticRewardCount(data);
        var kinds = GetProbabilisticRewardTypes(data, count);
        if (Drawn(ChanceKind.Gem))
            Give(new GameCollectableReward { Id = (int)CollectableType.Gem, Quantity = Pick(data, ChanceTable.Gems) });
        if (Drawn(ChanceKind.Energy))
            Give(new GameCollectableReward { Id = (int)CollectableType.Energy, Quantity = Pick(data, ChanceTable.Energy) });
        // The tier holds minutes and the reward takes seconds: a pick of 30 becomes 1800.
        if (Drawn(ChanceKind.UnlimitedEnergy))
            Give(new GameUnlimitedEnergyReward { Seconds = Pick(data, ChanceTable.UnlimitedMinutes) * 60 });
        if (Drawn(ChanceKind.Booster))
            Give(new GameBoosterReward { Id = Pick(data, ChanceTable.Booster), Quantity = 1 });
        if (Drawn(ChanceKind.Item))
            Give(
                new GameItemReward { SetIDLevel = $"{Pick(data, ChanceTable.ItemSet)}_{Pick(data, ChanceTable.ItemLevel)}", Quantity = 1 }
            );
        return count;

        void Give(IReward reward) => Pay(reward, CalendarTrigger, granted, addWaitingAnimation);

        bool Drawn(ChanceKind kind) => kinds.Contains((int)kind);
    }

    public static int GetProbabilisticRewardCount(BalanceProbabilityMechanicModel data) => Pick(data, ChanceTable.Count);

    /// <summary>Certain kinds come first, no kind comes twice, and a draw that meets a kind already taken moves on to the next.</summary>
    public static List<int> GetProbabilisticRewardTypes(BalanceProbabilityMechanicModel data, int rewardCount)
    {
        var entries = data.ProbabilityTierList[(int)ChanceTable.Kinds].GenericProbabilityList.OrderByDescending(e => e.Percentage).ToList();
        // Certain kinds beyond rewardCount are dropped here, and the next step keeps them out of
        // the draw as well.
        var picked = entries.Where(entry => entry.Percentage >= 1).Take(rewardCount).ToList();
        entries.RemoveAll(entry => entry.Percentage >= 1);
        while (picked.Count < rewardCount && entries.Exists(entry => !picked.Contains(entry)))
        {
            float draw = Rng.Value,
                sum = 0;
            // Taken entries still add to the sum. With 0.5, 0.3 and 0.2, a draw of 0.6 stops at
            // the second (0.8), or at the third if the second is taken. The last entry matches
            // whatever the sum; if it is taken too, the line below picks the last free one.
            var hit = entries.Find(entry => ((sum += entry.Percentage) >= draw || entry == entries[^1]) && !picked.Contains(entry));
            picked.Add(hit ?? entries.FindLast(entry => !picked.Contains(entry))!);
        }
        return picked.ConvertAll(entry => (int)entry.Value);
    }

    private static int Pick(BalanceProbabilityMechanicModel data, ChanceTable table) =>
        (int)data.ProbabilityTierList[(int)table].PickValueByProbability();
}
