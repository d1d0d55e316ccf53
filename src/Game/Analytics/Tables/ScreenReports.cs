using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What the player sees and answers outside the board.</summary>
internal sealed class ScreenReports : ReportTable
{
    // Whoever opens a view pays or counts in the same breath; the report shows the balances after that.
    private const float ShownDelay = 0.2f;

    public ScreenReports()
    {
        Screen("screen_shown").If(e => !e.IsDismiss).After(ShownDelay).Common().Player("shop_tier").Season();
        Screen("screen_dismiss")
            .If(e => e.IsDismiss)
            .Whole("duration", e => e.Duration)
            .Whole("scroll", e => e.ScrollRate)
            .Common()
            .Player("shop_tier user_id")
            .Season();
        Row<PopUpResponse>("pop_up_response")
            .Player(
                "meta_level meta_task_max level level_balance coin_balance gem_balance energy_balance item_task_max total_level_balance"
            )
            .Season()
            .Text("pop_up_name", e => e.PopUpName)
            .Text("pop_up_response", e => e.Response);
        Row<ScreenTap>("screen_tap")
            .Player("meta_level meta_task_max level coin_balance gem_balance energy_balance item_task_max total_level_balance")
            .Season()
            .Text("type", e => e.TapType)
            .Whole("item_id", e => e.SetId);
        Row<PopupFunnel>("popup_funnel")
            .Player("level")
            .Text("type", e => e.PopupType)
            .Whole("funnel_length", e => e.Length)
            .Text("funnel_step", e => e.PopupFunnelState switch
                {
                    PopupFunnelState.Tracking => "start",
                    PopupFunnelState.Paused => "app_pause",
                    PopupFunnelState.Finished => "finish",
                    _ => "",
                });
    }

    private Report<ScreenStatus> Screen(string name) =>
        Row<ScreenStatus>(name)
            .Text("type", e => e.Name)
            .Text("trigger", e => EventTag == "" ? e.Trigger : $"{TriggerPrefix.Event.Value}_{EventTag}_{e.Trigger}")
            .Text("detail", e => e.Detail);
}
