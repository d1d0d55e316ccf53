using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What the player gains, spends and uses up.</summary>
internal sealed class CurrencyReports : ReportTable
{
    public CurrencyReports()
    {
        Row<CoinGet>("coin_get").Of(e => e.BoardEntity).Text("trigger", e => e.Trigger).Real("amount", e => e.Amount).Common().Season();
        Row<CoinSpend>("coin_spend")
            .Of(e => e.BoardEntity)
            .Text("trigger", e => e.Trigger)
            .Whole("amount", e => e.Amount)
            .Common()
            .Season();
        Row<GemGet>("gem_get").Of(e => e.BoardEntity).Text("trigger", e => e.Trigger).Real("amount", e => e.Amount).Common().Season();
        Row<GemSpend>("gem_spend")
            .Of(e => e.BoardEntity)
            .Text("trigger", e => EventTag == "" ? e.Trigger : $"{e.Trigger}_{EventTag}")
            .Whole("amount", e => e.Amount)
            .Common()
            .Season();
        Row<XPGet>("xp_get").Of(e => e.BoardEntity).Text("trigger", e => e.Trigger).Real("amount", e => e.Amount).Common().Season();
        Row<MissingXPFix>("missing_xp_fix").Of(e => e.BoardEntity).Whole("xp_added", e => e.MissingXP).Common().Season();

        Row<EnergyGet>("energy_get")
            .Of(e => e.BoardEntity)
            .If(e => e.EventEntity is null)
            .Text("trigger", e => e.Trigger)
            .Real("amount", e => e.Amount)
            .Player(PlayerReportValues.CommonEnergyFirst)
            .Season();
        // Its name says more than it does: it comes whenever the counter is refreshed without a gain or a loss.
        Row<EntityUpdateEvent.EnergyUpdateUI>("energy_finished")
            .If(e => e.ChangeAmount == 0 && CurrentGame.ShownBoard is not null)
            .Player(PlayerReportValues.CommonMetaFirst)
            .Text("energy_type", e => !e.IsEventEnergy ? "main_board"
                : EventTag == "" ? "event_name_error"
                : EventTag)
            .Season();

        Row<BoosterUse>("booster_use")
            .Of(e => e.BoardEntity)
            .Whole("id", e => e.BoosterItemData?.ID ?? -1)
            .Text("item", e => e.BoardItemData is { } item ? ActiveItem(item) : "")
            .Common()
            .Season();
        Row<BoosterGet>("booster_get")
            .Whole("id", e => e.Id)
            .Whole("amount", e => e.Amount)
            .Player("coin_balance energy_balance gem_balance booster_balance item_task_max")
            .Player("level level_balance meta_level meta_task_max total_level_balance")
            .Text("trigger", e => e.Trigger)
            .Season();

        Row<RewardGet>("reward_get")
            .Of(e => e.BoardEntity)
            .Text("item", e => ActiveItem(e.BoardItemData))
            .Player(PlayerReportValues.CommonMetaFirst)
            .Season();
        Row<RewardSpawn>("reward_spawn")
            .Waits()
            .Of(e => e.BoardEntity)
            .If(e => e.BoardItemData is not null)
            .Text("trigger", e => e.Trigger)
            .Text("item", e => ActiveItem(e.BoardItemData))
            .Player(PlayerReportValues.CommonMetaFirst)
            .Whole("amount", e => e.Amount == 0 ? 1 : e.Amount)
            .Season();

        Row<EditClick>("edit_click").Of(e => e.BoardEntity).Text("trigger", e => e.Trigger).Player("meta_level").Common().Season();
        Row<SDKEvents.HomeClick>("home_click")
            .Of(e => e.BoardEntity)
            .Whole("active_meta_task", e => e.AvailableMetaTaskCount)
            .Player(PlayerReportValues.CommonMetaFirst)
            .Season();
    }
}
