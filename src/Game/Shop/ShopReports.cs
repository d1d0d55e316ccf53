using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What the shop's shelves show and sell.</summary>
internal sealed class ShopReports : ReportTable
{
    public ShopReports()
    {
        Sale(Row<HotSalesShow>("hot_sales_shown"), e => (e.Slot, e.Location));
        Sale(Row<HotSalesGet>("hot_sales_get"), e => (e.Slot, e.Location));
        Supply(Row<DailySupplyShown>("daily_supply_shown"), e => e.Slot);
        Supply(Row<DailySupplyClaim>("daily_supply_claim"), e => e.Slot);
    }

    /// <summary>How well a sale suits the open tasks. The very item that one asks for outranks a relative of it.</summary>
    public static string GetMatchDegree(ItemInfo item, IEnumerable<BoardTaskItem> openTasks)
    {
        var goals = openTasks.SelectMany(task => task.GetTakenItems()).ToList();
        return goals.Contains(item) ? "active_task_item_match"
            : goals.Exists(goal => goal.SetID == item.SetID) ? "active_task_item_set_match"
            : "no_match";
    }

    public static string GetRewardID(RewardEntry prize) =>
        prize.Kind switch
        {
            GameRewardType.Item => $"{prize.Id}_{prize.Level}",
            GameRewardType.Booster => $"booster_{prize.Id}",
            _ => $"{(CollectableType)prize.Id}_{prize.Amount}".ToLowerInvariant(),
        };

    private static void Sale<T>(Report<T> row, Func<T, (HotSalesSlot Slot, HotSalesSlot.Place Place)> sale)
        where T : struct, IEvent =>
        row.Player(PlayerReportValues.Balances)
            .Text("item_id", e => $"{sale(e).Slot.ItemInfo}")
            .Whole("remaining_stock", e => sale(e).Slot.RemainingCount)
            .Whole("total_stock", e => sale(e).Slot.InitialStock)
            .Whole("position_in_list", e => sale(e).Slot.Order + 1)
            .Whole("hot_sales_price", e => sale(e).Slot.GemCost)
            .Text("hot_sales_type", e => sale(e).Slot.IsRewarded() ? "rewarded" : "gem")
            .Text("hot_sales_location", e => sale(e).Place switch
                {
                    HotSalesSlot.Place.ItemTree => "itemtree",
                    HotSalesSlot.Place.TaskArea => "task_area",
                    _ => "shop",
                })
            .Text("hot_sales_degree", e => GetMatchDegree(sale(e).Slot.ItemInfo, CurrentGame.Player!.BoardTask.ActiveTasks));

    private static void Supply<T>(Report<T> row, Func<T, DailySupplySlot> slot)
        where T : struct, IEvent =>
        row.Text("claim_type", e => $"{slot(e).SlotType}".ToLowerInvariant())
            .Whole("daily_supply_price", e => slot(e).GemCost)
            .Player(
                "coin_balance gem_balance energy_balance item_task_max level level_balance meta_level meta_task_max total_level_balance"
            )
            .Text("reward_id", e => GetRewardID(slot(e).Prize))
            .Player("booster_balance")
            .Whole("remaining_stock", e => slot(e).RemainingCount)
            .Whole("total_stock", e => slot(e).InitialStock)
            .Whole("position_in_list", e => slot(e).SlotID)
            .Whole("amount", e => slot(e).Prize.Amount)
            .Season();
}
