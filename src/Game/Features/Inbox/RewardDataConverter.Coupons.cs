/*
 * Converts the contents of a coupon to rewards, each with a sorting number that follows its place
 * in the combined list.
 */
using Coupons = Tavrel.CouponSystem.Core;

namespace VevazAzovaz.Rewards;

public static partial class RewardDataConverter
{
    public static IReward Convert(Coupons.Item item, int sorting) => Item(item.SetId, item.Level, item.Quantity, sorting);

    public static IReward Convert(Coupons.Booster booster, int sorting) => Booster(booster.Id, booster.Quantity, sorting);

    public static IReward Convert(Coupons.Currency currency, int sorting) => Currency(currency.Id, currency.Quantity, sorting);

    /// <summary>Items, boosters, currencies, numbered in this order.</summary>
    public static List<IReward> Convert(Coupons.CouponModel coupon)
    {
        // Holds conversions instead of rewards, because a part's number is known only once the
        // three lists are joined.
        List<Func<int, IReward>> parts =
        [
            .. coupon.Items.Select(item => (Func<int, IReward>)(sorting => Convert(item, sorting))),
            .. coupon.Boosters.Select(booster => (Func<int, IReward>)(sorting => Convert(booster, sorting))),
            .. coupon.Currencies.Select(currency => (Func<int, IReward>)(sorting => Convert(currency, sorting))),
        ];
        // Two items, a booster and a currency get the numbers 0 and 1, 2, and 3. An empty coupon
        // gives an empty list.
        return [.. parts.Select((convert, position) => convert(position))];
    }
}
