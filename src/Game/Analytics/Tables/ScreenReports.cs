using static RibbonRoom.ReportEvents;

namespace RibbonRoom;

/// <summary>Reports about screens and popups outside the board.</summary>
internal sealed class ScreenReports : ReportTable
{
    // The code that opens a screen often changes balances immediately afterwards. The report should contain the new balances.
    private const float ScreenShownDelaySeconds = 0.2f;

    public ScreenReports()
    {
        AddScreenReport("screen_shown")
            .SendOnlyIf(e => !e.IsClosed)
            .DelayBySeconds(ScreenShownDelaySeconds)
            .AddCommonPlayerValues()
            .AddPlayerValues("shop_tier")
            .AddSeasonValues();
        AddScreenReport("screen_dismiss")
            .SendOnlyIf(e => e.IsClosed)
            .AddWholeNumber("duration", e => e.DurationMs)
            .AddWholeNumber("scroll", e => e.MaxScrollPercent)
            .AddCommonPlayerValues()
            .AddPlayerValues("shop_tier user_id")
            .AddSeasonValues();
        AddReport<PopupAnswered>("pop_up_response")
            .AddPlayerValues(
                "meta_level meta_task_max level level_balance coin_balance gem_balance energy_balance item_task_max total_level_balance"
            )
            .AddSeasonValues()
            .AddText("pop_up_name", e => e.PopUpName)
            .AddText("pop_up_response", e => e.Response);
        AddReport<ScreenTapped>("screen_tap")
            .AddPlayerValues("meta_level meta_task_max level coin_balance gem_balance energy_balance item_task_max total_level_balance")
            .AddSeasonValues()
            .AddText("type", e => e.TapType)
            .AddWholeNumber("item_id", e => e.ItemSetId);
        AddReport<PopupStepReached>("popup_funnel")
            .AddPlayerValues("level")
            .AddText("type", e => e.PopupType)
            .AddWholeNumber("funnel_length", e => e.OpenedPopupCount)
            .AddText("funnel_step", e => e.PopupFunnelState switch
                {
                    PopupFunnelState.Tracking => "start",
                    PopupFunnelState.Paused => "app_pause",
                    PopupFunnelState.Finished => "finish",
                    _ => "",
                });
    }

    private Report<PopupStatusChanged> AddScreenReport(string name) =>
        AddReport<PopupStatusChanged>(name)
            .AddText("type", e => e.PopupName)
            .AddText("trigger", e => EventTag == "" ? e.Reason : $"{ReasonPrefix.Event.Value}_{EventTag}_{e.Reason}")
            .AddText("detail", e => e.Detail);
}
