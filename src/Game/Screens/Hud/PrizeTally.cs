/*
 * Merges the prizes of several endless treasure offers into one list of rewards. Quantities are
 * first summed in tables keyed by set and level, by booster id or by currency set, and each table
 * is then turned into rewards. The list runs items, boosters, gems, energy, coins, and ends with a
 * single unlimited energy reward if at least one offer grants it.
 */
namespace VevazAzovaz.Screens;

/// <summary>Adds up prizes by kind, so that each kind flies once.</summary>
public sealed class PrizeTally
{
    private const int LastBoosterID = 4;

    /// <summary>
    /// Keeps the order in which items are first met in the offers, while boosters come out sorted
    /// by id.
    /// </summary>
    private readonly OrderedDictionary<(int Set, int Level), int> _items = [];
    private readonly SortedDictionary<int, int> _boosters = [];
    private readonly Dictionary<int, int> _currencies = [];
    private readonly BoardData _board;

    private PrizeTally(BoardData board) => _board = board;

    public static List<RewardData> OfEndlessOffers(BoardData board, List<EndlessTreasureOfferData> offers)
    {
        var tally = new PrizeTally(board);
        int[] currencies = [board.GemSetID, board.EnergySetID, board.CoinSetID];
        foreach (var item in offers.SelectMany(offer => offer.Items))
        {
            // Currencies are summed without regard to level: coin entries of 20 and 30 become one
            // reward of 50. ForceAsItem keeps such an entry among the items, where different
            // levels stay apart.
            if (!item.ForceAsItem && currencies.Contains(item.SetId))
                Add(tally._currencies, item.SetId, item.Quantity);
            else
                Add(tally._items, (item.SetId, item.Level), item.Quantity);
        }

        foreach (var booster in offers.SelectMany(offer => offer.Boosters))
            Add(tally._boosters, booster.Id, booster.Quantity);

        List<RewardData>[] kinds = [tally.Items(), tally.Boosters(), .. currencies.Select(tally.Currency)];
        kinds.FirstOrDefault(kind => kind.Count > 0)?[^1].Last = true;
        List<RewardData> rewards = [.. kinds.SelectMany(kind => kind)];
        if (offers.Exists(offer => offer.UnlimitedEnergy?.Level > 0))
            rewards.Add(new RewardData(unlimitedEnergy: true));
        return rewards;
    }

    private static void Add<T>(IDictionary<T, int> totals, T key, int amount) =>
        totals[key] = amount + (totals.TryGetValue(key, out var total) ? total : 0);

    private List<RewardData> Currency(int set) =>
        _currencies.GetValueOrDefault(set) is > 0 and var amount
            ? [RewardData.GetCollectableRewardData(_board, set, 1, amount, false)]
            : [];

    /// <summary>
    /// Ids outside 1 to 4 and totals of zero or less give no reward.
    /// </summary>
    private List<RewardData> Boosters() =>
        [
            .. _boosters
                .Where(booster => booster is { Key: >= 1 and <= LastBoosterID, Value: > 0 })
                .Select(booster => RewardData.GetBoosterRewardData(booster.Key, booster.Value, false)),
        ];

    private List<RewardData> Items() =>
        [.. _items.Select(item => RewardData.GetItemRewardData(_board, item.Key.Set, item.Key.Level, item.Value, false, true))];
}
