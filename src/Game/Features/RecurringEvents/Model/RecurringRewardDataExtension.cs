using UIInfo = VevazAzovaz.RewardFx.BaseRewardImage.UIInfo;

namespace VevazAzovaz.RecurringEvents;

/// <summary>The parts of a step's reward in the order in which they are shown, and how a reward widget shows them.</summary>
public static class RecurringRewardDataExtension
{
    public static List<IRecurringEventReward> GetSortedMainRewardListWithoutSupReward(this RecurringRewardData step) =>
        Sorted(step.Items, step.Boosters, step.Collectables);

    public static List<IRecurringEventReward> GetSortedListSupReward(this SupReward sup) =>
        Sorted(sup.Items, sup.Boosters, sup.Collectables);

    /// <param name="step">None gives no pictures.</param>
    /// <param name="eventCurrency">The picture of the event's own currency, to show that part, too.</param>
    public static UIInfo[] GetRewardImageInfos(this RecurringRewardData? step, Sprite? eventCurrency = null) =>
        step == null ? [] : Show(step.GetSortedMainRewardListWithoutSupReward(), step.EventCurrencyReward, eventCurrency);

    public static UIInfo[] GetRewardImageInfos(this SupReward sup, Sprite? eventCurrency = null) =>
        Show(sup.GetSortedListSupReward(), sup.EventCurrencyReward, eventCurrency);

    /// <summary>One widget for each.</summary>
    /// <param name="tellsMore">Whether a tap opens the bubble of what has one; otherwise they are there to look at.</param>
    public static List<BaseRewardImage> ShowIn(this IEnumerable<UIInfo> infos, Node parent, float size, bool tellsMore = false) =>
        [
            .. infos.Select(info =>
            {
                var image = Views.Create<BaseRewardImage>(nameof(BaseRewardImage), parent);
                image.Node.SizeDelta = new(size);
                image.Init(info with { UseForceXAmount = true, DisableInfoButton = !tellsMore });
                return image;
            }),
        ];

    private static List<IRecurringEventReward> Sorted(
        List<ItemReward>? items,
        List<BoosterReward>? boosters,
        List<CollectableReward>? currencies
    )
    {
        // Equal places keep this order; a configuration may leave gaps, and is never renumbered.
        IEnumerable<(int Sorting, IRecurringEventReward Part)> parts =
        [
            .. (items ?? []).Select(item => (item.Sorting, (IRecurringEventReward)item)),
            .. (boosters ?? []).Select(booster => (booster.Sorting, (IRecurringEventReward)booster)),
            .. (currencies ?? []).Select(currency => (currency.Sorting, (IRecurringEventReward)currency)),
        ];
        return [.. parts.OrderBy(part => part.Sorting).Select(part => part.Part)];
    }

    private static UIInfo[] Show(List<IRecurringEventReward> parts, EventCurrencyReward? own, Sprite? eventCurrency)
    {
        var infos = RewardDataConverter.Convert(parts).Select(part => part.GetRewardImageInfoForSingle()).ToList();
        if (own is { Quantity: > 0 } && eventCurrency != null)
            infos.Insert(
                parts.TakeWhile(part => SortingOf(part) <= own.Sorting).Count(),
                RewardDataConverter.Convert(own).GetRewardImageInfoForSingle(eventCurrency)
            );
        return [.. infos];

        static int SortingOf(IRecurringEventReward part) =>
            part switch
            {
                ItemReward item => item.Sorting,
                BoosterReward booster => booster.Sorting,
                CollectableReward currency => currency.Sorting,
                _ => 0,
            };
    }
}
