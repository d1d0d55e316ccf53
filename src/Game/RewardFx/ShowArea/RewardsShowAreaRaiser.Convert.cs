namespace VevazAzovaz.RewardFx;

// Every feature has reward records of its own; shows and flights know only episode rewards. Conversions always make fresh ones.
public static partial class RewardsShowAreaRaiser
{
    public static List<IEpisodeReward> Convert(BoardItemData item) => [new ItemEpisodeReward(item.SetID, item.Level, 1)];

    public static List<IEpisodeReward> Convert(DailyRewardData day)
    {
        List<IEpisodeReward> rewards =
        [
            .. Present(day.Currencies)
                .Where(entry => entry.Quantity >= 1)
                .Select(entry => new CurrencyEpisodeReward(entry.Id, entry.Quantity)),
            .. Present(day.GameplayBoosters)
                .Where(entry => entry.Quantity >= 1)
                .Select(entry => new GameplayBoosterEpisodeReward(entry.Id, entry.Quantity)),
        ];
        if (day.UnlimitedEnergy is { Duration: > 0 } unlimited)
            rewards.Add(new UnlimitedEnergyReward(unlimited.Duration * 60L));
        if (day.Item is { Quantity: > 0 } item)
            rewards.Add(new ItemEpisodeReward(item.Id, item.Level, item.Quantity));
        if (day.SurpriseBox && SceneController.Instance?.BoardController?.GetSurpriseBox() is { } box)
            rewards.Add(new ItemEpisodeReward(box.SetID, 1, 1));
        return rewards;
    }

    /// <summary>In a list, supplementary blocks and chests are not opened.</summary>
    public static List<IEpisodeReward> Convert(IEnumerable<IReward?> rewards) =>
        [.. rewards.Where(reward => reward is not (GameSupReward or GameRangeBasedChestReward)).SelectMany(Convert)];

    public static List<IEpisodeReward> Convert(IReward? reward) =>
        reward switch
        {
            GameMainReward main => ConvertAll(main.Items, main.Collectables, main.Boosters),
            GameSupReward block => ConvertAll(block.Items, block.Collectables, block.Boosters),
            GameRangeBasedChestReward chest => ConvertAll(chest.Items, chest.Collectables, chest.Boosters),
            GameItemReward item when StringUtils.ParseSetIDAndLevelItemInfo(item.SetIDLevel) is var kind =>
            [
                new ItemEpisodeReward(kind.SetID, kind.Level, item.Quantity),
            ],
            GameBoosterReward booster => [new GameplayBoosterEpisodeReward(booster.Id, booster.Quantity)],
            GameCollectableReward currency => [new CurrencyEpisodeReward(currency.Id, currency.Quantity)],
            RecurringEvents.RecurringRewardData step => ConvertAll(step.Items, step.Collectables, step.Boosters),
            RecurringEvents.SupReward block => ConvertAll(block.Items, block.Collectables, block.Boosters),
            RecurringEvents.ItemReward item => [new ItemEpisodeReward(item.SetId, item.Level, item.Quantity)],
            RecurringEvents.BoosterReward booster => [new GameplayBoosterEpisodeReward(booster.Id, booster.Quantity)],
            RecurringEvents.CollectableReward currency => [new CurrencyEpisodeReward(currency.Id, currency.Quantity)],
            _ => [],
        };

    /// <summary>
    /// Adds equal rewards up in the first of them. That entry belongs to the input as well,
    /// so whoever needs the single amounts takes them before packing.
    /// </summary>
    public static List<IEpisodeReward> PackEpisodeRewards(IEnumerable<IEpisodeReward?> rewards)
    {
        List<IEpisodeReward> packed = [];
        foreach (var reward in rewards)
        {
            switch (reward)
            {
                case CurrencyEpisodeReward added:
                    Pack(added, known => known.Id == added.Id)?.Quantity += added.Quantity;
                    break;
                case GameplayBoosterEpisodeReward added:
                    Pack(added, known => known.Id == added.Id)?.Quantity += added.Quantity;
                    break;
                case ItemEpisodeReward added:
                    Pack(added, known => known.Id == added.Id && known.Level == added.Level)?.Quantity += added.Quantity;
                    break;
                case UnlimitedEnergyReward added:
                    Pack(added, _ => true)?.Seconds += added.Seconds;
                    break;
            }
        }

        return packed;

        // The entry to add to, or none when the reward is the first of its kind and has become an entry itself.
        T? Pack<T>(T reward, Func<T, bool> isSame)
            where T : class, IEpisodeReward
        {
            var known = packed.OfType<T>().FirstOrDefault(isSame);
            if (known is null)
                packed.Add(reward);
            return known;
        }
    }

    private static List<IEpisodeReward> ConvertAll(params IEnumerable<IReward>?[] lists) =>
        [.. lists.SelectMany(Present).SelectMany(Convert)];

    private static IEnumerable<T> Present<T>(IEnumerable<T>? list) => list?.Where(entry => entry is not null) ?? [];
}
