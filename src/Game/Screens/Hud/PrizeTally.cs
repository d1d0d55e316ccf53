namespace VevazAzovaz.Screens;

/// <summary>Adds up prizes by kind, so that each kind flies once.</summary>
public sealed class PrizeTally
{
    private const int LastBoosterID = 4;

    private readonly OrderedDictionary<(int Set, int Level), int> _items = [];
    private readonly SortedDictionary<int, int> _boosters = [];
    private readonly Dictionary<int, int> _currencies = [];
    private readonly BoardData _board;

    private PrizeTally(BoardData board) => _board = board;

    public static List<RewardData> OfJackpot(
        BoardData board,
        List<DailyJackpotItemData> prizes,
        List<BalanceJackpotConfigModel.BalanceJackpotHitModel> hits
    )
    {
        var tally = new PrizeTally(board);
        foreach (var prize in prizes)
        {
            if (prize.GemAmount >= 1)
                Add(tally._currencies, board.GemSetID, prize.GemAmount);
            else if (prize.EnergyAmount >= 1)
                Add(tally._currencies, board.EnergySetID, prize.EnergyAmount);
            else if (prize.SpawnerSetID >= 1)
                Add(tally._items, (prize.SpawnerSetID, prize.SpawnerLevelID), 1);
            else if (prize.BoosterID >= 1)
                Add(tally._boosters, prize.BoosterID, prize.BoosterAmount);
            else if (prize.JackpotLevel >= 1 && hits.Find(hit => hit.Level == prize.JackpotLevel) is { } hit)
                tally.AddHit(hit);
        }

        List<RewardData>[] kinds = [tally.Currency(board.EnergySetID), tally.Currency(board.GemSetID), tally.Boosters(), tally.Items()];
        kinds.LastOrDefault(kind => kind.Count > 0)?.ForEach(reward => reward.Last = true);
        return [.. kinds.SelectMany(kind => kind)];
    }

    public static List<RewardData> OfEndlessOffers(BoardData board, List<EndlessTreasureOfferData> offers)
    {
        var tally = new PrizeTally(board);
        int[] currencies = [board.GemSetID, board.EnergySetID, board.CoinSetID];
        foreach (var item in offers.SelectMany(offer => offer.Items))
        {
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

    private void AddHit(BalanceJackpotConfigModel.BalanceJackpotHitModel hit)
    {
        Add(_currencies, _board.GemSetID, hit.GemReward);
        Add(_currencies, _board.EnergySetID, hit.EnergyReward);
        foreach (var booster in hit.BoosterRewards)
            Add(_boosters, booster.ID, booster.Amount);
        foreach (var item in hit.ItemRewards)
            Add(_items, (item.Id, item.Level), item.Quantity);
    }

    private List<RewardData> Currency(int set) =>
        _currencies.GetValueOrDefault(set) is > 0 and var amount
            ? [RewardData.GetCollectableRewardData(_board, set, 1, amount, false)]
            : [];

    private List<RewardData> Boosters() =>
        [
            .. _boosters
                .Where(booster => booster is { Key: >= 1 and <= LastBoosterID, Value: > 0 })
                .Select(booster => RewardData.GetBoosterRewardData(booster.Key, booster.Value, false)),
        ];

    private List<RewardData> Items() =>
        [.. _items.Select(item => RewardData.GetItemRewardData(_board, item.Key.Set, item.Key.Level, item.Value, false, true))];
}
