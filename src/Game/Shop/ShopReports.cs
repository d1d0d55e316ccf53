/*
 * Registers the analytics reports for what is shown and taken on the hot sales and daily supplies
 * shelves. The constructor pairs each event type with a selector that finds the slot in the event.
 * One generic helper per shelf then adds the same values to its shown and its taken report, so a
 * value added there reaches both. The static methods turn an item or a reward into the text that
 * the reports carry.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>Reports what the shop's shelves show and sell.</summary>
internal sealed class ShopReports : AnalyticsReportGroup
{
    public ShopReports()
    {
        // The helper knows T just as a bus event struct, so the selector is what gives it access
        // to the slot and the location.
        AddHotSaleValues(AddReport<HotSalesItemShown>("hot_sales_shown"), e => (e.Slot, e.Location));
        AddHotSaleValues(AddReport<HotSalesItemBought>("hot_sales_get"), e => (e.Slot, e.Location));
        AddDailySupplyValues(AddReport<DailySupplyShown>("daily_supply_shown"), e => e.Slot);
        AddDailySupplyValues(AddReport<DailySupplyClaimed>("daily_supply_claim"), e => e.Slot);
    }

    /// <summary>Describes, for reports, how an item on sale matches the open tasks.</summary>
    public static string DescribeHowItemMatchesTasks(ItemInfo item, IEnumerable<CustomerTask> openTasks)
    {
        // Kept as a list because it may be searched twice. The exact item is tested first, since
        // it would also pass the set test; with no open tasks the result is no_match.
        var goals = openTasks.SelectMany(task => task.GetRequiredItems()).ToList();
        return goals.Contains(item) ? "active_task_item_match"
            : goals.Exists(goal => goal.SetID == item.SetID) ? "active_task_item_set_match"
            : "no_match";
    }

    /// <summary>
    /// Every kind other than items and boosters is read as a currency, its id cast to
    /// CollectableType and the whole text lowercased: 50 gems give gem_50. Item and booster ids
    /// keep their case.
    /// </summary>
    public static string GetRewardIdForAnalytics(RewardEntry reward) =>
        reward.Kind switch
        {
            RewardKind.Item => $"{reward.Id}_{reward.ItemLevel}",
            RewardKind.Booster => $"booster_{reward.Id}",
            _ => $"{(CollectableType)reward.Id}_{reward.Amount}".ToLowerInvariant(),
        };

    /// <summary>
    /// The selector runs again for each value, so it should stay a plain read of the event. An
    /// IndexOnShelf of 0 is reported as position 1, and a location other than the item tree or the
    /// task area as shop.
    /// </summary>
    private static void AddHotSaleValues<T>(AnalyticsReport<T> report, Func<T, (HotSalesSlot Slot, HotSalesSlot.SaleLocation Place)> sale)
        where T : struct, IBusEvent =>
        report
            .AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddText("item_id", e => $"{sale(e).Slot.ItemInfo}")
            .AddWholeNumber("remaining_stock", e => sale(e).Slot.RemainingStock)
            .AddWholeNumber("total_stock", e => sale(e).Slot.InitialStock)
            .AddWholeNumber("position_in_list", e => sale(e).Slot.IndexOnShelf + 1)
            .AddWholeNumber("hot_sales_price", e => sale(e).Slot.GemPrice)
            .AddText("hot_sales_type", e => sale(e).Slot.IsPaidByWatchingAd() ? "rewarded" : "gem")
            .AddText("hot_sales_location", e => sale(e).Place switch
                {
                    HotSalesSlot.SaleLocation.ItemTree => "itemtree",
                    HotSalesSlot.SaleLocation.TaskArea => "task_area",
                    _ => "shop",
                })
            .AddText("hot_sales_degree", e =>
                DescribeHowItemMatchesTasks(sale(e).Slot.ItemInfo, CurrentGame.Player!.BoardTask.ActiveTasks)
            );

    /// <summary>
    /// The position is SlotID as it stands, with nothing added, unlike the hot sales index. The
    /// claim type is the lowercased name of the enum member, so renaming a member changes the
    /// reported text.
    /// </summary>
    private static void AddDailySupplyValues<T>(AnalyticsReport<T> report, Func<T, DailySupplySlot> slot)
        where T : struct, IBusEvent =>
        report
            .AddText("claim_type", e => $"{slot(e).PriceType}".ToLowerInvariant())
            .AddWholeNumber("daily_supply_price", e => slot(e).GemPrice)
            .AddPlayerValues(
                "coin_balance gem_balance energy_balance item_task_max level level_balance meta_level meta_task_max total_level_balance"
            )
            .AddText("reward_id", e => GetRewardIdForAnalytics(slot(e).OfferedReward))
            .AddPlayerValues("booster_balance")
            .AddWholeNumber("remaining_stock", e => slot(e).RemainingStock)
            .AddWholeNumber("total_stock", e => slot(e).InitialStock)
            .AddWholeNumber("position_in_list", e => slot(e).SlotID)
            .AddWholeNumber("amount", e => slot(e).OfferedReward.Amount)
            .AddSeasonPassValues();
}
