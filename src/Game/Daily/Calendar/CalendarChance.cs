/*
 * Turns a chest's probability tables into prizes: one table gives the number of rewards, another
 * their kinds, and the rest the amount or ID for each kind. Draw runs these steps and relies on
 * DrawKinds for distinct kinds.
 */
namespace RibbonRoom.Daily;

/// <summary>What a chest of the calendar's track holds is drawn when it opens.</summary>
public static class CalendarChance
{
    /// <summary>
    /// The order is the index into ProbabilityTierList, so it must match the config.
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
    /// The numbers are the values in the kinds table and also set the order in which Draw returns
    /// the prizes.
    /// </summary>
    private enum ChanceKind
    {
        Gem,
        Energy,
        UnlimitedEnergy,
        Booster,
        Item,
    }

    /// <summary>
    /// Runs lazily: the random picks happen during enumeration, and enumerating the result twice
    /// draws twice.
    /// </summary>
    public static IEnumerable<Prize> Draw(BalanceProbabilityMechanicModel data)
    {
        foreach (int kind in DrawKinds(data, Pick(data, ChanceTable.Count)).Order())
            yield return (ChanceKind)kind switch
            {
                ChanceKind.Gem => Prize.Currency((int)CollectableType.Gem, Pick(data, ChanceTable.Gems)),
                ChanceKind.Energy => Prize.Currency((int)CollectableType.Energy, Pick(data, ChanceTable.Energy)),
                ChanceKind.UnlimitedEnergy => Prize.UnlimitedEnergy(Pick(data, ChanceTable.UnlimitedMinutes) * 60),
                ChanceKind.Booster => Prize.Booster(Pick(data, ChanceTable.Booster), 1),
                _ => Prize.Item(Pick(data, ChanceTable.ItemSet), Pick(data, ChanceTable.ItemLevel), 1),
            };
    }

    /// <summary>Certain kinds come first, no kind comes twice, and a draw that meets a kind already taken moves on to the next.</summary>
    public static List<int> DrawKinds(BalanceProbabilityMechanicModel data, int rewardCount)
    {
        var entries = data.ProbabilityTierList[(int)ChanceTable.Kinds].GenericProbabilityList.OrderByDescending(e => e.Percentage).ToList();
        var picked = entries.Where(entry => entry.Percentage >= 1).Take(rewardCount).ToList();
        entries.RemoveAll(entry => entry.Percentage >= 1);
        // Ends early when the kinds run out, so the result may be shorter than rewardCount.
        while (picked.Count < rewardCount && entries.Exists(entry => !picked.Contains(entry)))
        {
            float draw = Rng.Value,
                sum = 0;
            // The sum includes kinds already taken. With chances 0.5, 0.3 and 0.2, a draw of 0.6
            // hits the second kind (0.8), or the third if the second is taken. If nothing free
            // follows, the last free kind is used.
            var hit = entries.Find(entry => ((sum += entry.Percentage) >= draw || entry == entries[^1]) && !picked.Contains(entry));
            picked.Add(hit ?? entries.FindLast(entry => !picked.Contains(entry))!);
        }
        return picked.ConvertAll(entry => (int)entry.Value);
    }

    private static int Pick(BalanceProbabilityMechanicModel data, ChanceTable table) =>
        (int)data.ProbabilityTierList[(int)table].PickValueByProbability();
}
