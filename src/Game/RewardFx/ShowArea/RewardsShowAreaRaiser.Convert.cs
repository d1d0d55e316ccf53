/*
 * Turns the reward records of the game and of recurring events into flat lists of Prize, the one
 * form that shows take. The daily reward is read field by field; all else goes through a type
 * switch, which unpacks compound rewards by way of ConvertAll and so calls itself for what they
 * hold. Null lists and null entries simply add nothing.
 */
namespace VevazAzovaz.RewardFx;

// Every feature has reward records of its own; shows and flights know only episode rewards. Conversions always make fresh ones.
public static partial class RewardsShowAreaRaiser
{
    public static List<Prize> Convert(BoardItemData item) => [Prize.Item(item.SetID, item.Level, 1)];

    public static List<Prize> Convert(DailyRewardData day)
    {
        // Amounts below 1 are dropped, so a currency with quantity 0 gives no empty prize. The
        // order here is the order of the result: currencies, boosters, energy, item, box.
        List<Prize> rewards =
        [
            .. Present(day.Currencies).Where(entry => entry.Quantity >= 1).Select(entry => Prize.Currency(entry.Id, entry.Quantity)),
            .. Present(day.GameplayBoosters).Where(entry => entry.Quantity >= 1).Select(entry => Prize.Booster(entry.Id, entry.Quantity)),
        ];
        // Prize.UnlimitedEnergy is given seconds: a Duration of 30 becomes 1800. The switch below
        // divides milliseconds by 1000 to reach the same unit.
        if (day.UnlimitedEnergy is { Duration: > 0 } unlimited)
            rewards.Add(Prize.UnlimitedEnergy(unlimited.Duration * 60L));
        if (day.Item is { Quantity: > 0 } item)
            rewards.Add(Prize.Item(item.Id, item.Level, item.Quantity));
        // The box depends on the running board. With no scene, board or box at hand, the day's
        // other rewards are still returned.
        if (day.SurpriseBox && SceneController.Instance?.BoardController?.GetSurpriseBox() is { } box)
            rewards.Add(Prize.Item(box.SetID, 1, 1));
        return rewards;
    }

    /// <summary>In a list, supplementary blocks and chests are not opened.</summary>
    public static List<Prize> Convert(IEnumerable<IReward?> rewards) =>
        [.. rewards.Where(reward => reward is not (GameSupReward or GameRangeBasedChestReward)).SelectMany(Convert)];

    /// <summary>
    /// A block or chest passed by itself is opened, unlike one in a list. Null and unknown types
    /// fall to the last arm and give an empty list, so a new reward type stays invisible until it
    /// gets an arm here.
    /// </summary>
    public static List<Prize> Convert(IReward? reward) =>
        reward switch
        {
            GameMainReward main => ConvertAll(main.Items, main.Collectables, main.Boosters),
            GameSupReward block => ConvertAll(block.Items, block.Collectables, block.Boosters),
            GameRangeBasedChestReward chest => ConvertAll(chest.Items, chest.Collectables, chest.Boosters),
            GameItemReward item when StringUtils.ParseSetIDAndLevelItemInfo(item.SetIDLevel) is var kind =>
            [
                Prize.Item(kind.SetID, kind.Level, item.Quantity),
            ],
            GameBoosterReward booster => [Prize.Booster(booster.Id, booster.Quantity)],
            GameCollectableReward currency => [Prize.Currency(currency.Id, currency.Quantity)],
            GameUnlimitedEnergyReward energy => [Prize.UnlimitedEnergy(energy.DurationMs() / 1000)],
            RecurringEvents.RecurringRewardData step => ConvertAll(step.Items, step.Collectables, step.Boosters),
            RecurringEvents.SupReward block => ConvertAll(block.Items, block.Collectables, block.Boosters),
            RecurringEvents.ItemReward item => [Prize.Item(item.SetId, item.Level, item.Quantity)],
            RecurringEvents.BoosterReward booster => [Prize.Booster(booster.Id, booster.Quantity)],
            RecurringEvents.CollectableReward currency => [Prize.Currency(currency.Id, currency.Quantity)],
            _ => [],
        };

    /// <summary>
    /// Entries go straight to the single-reward overload, past the list filter, so a block nested
    /// in another is opened too.
    /// </summary>
    private static List<Prize> ConvertAll(params IEnumerable<IReward>?[] lists) => [.. lists.SelectMany(Present).SelectMany(Convert)];

    private static IEnumerable<T> Present<T>(IEnumerable<T>? list) => list?.Where(entry => entry is not null) ?? [];
}
