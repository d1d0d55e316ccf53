/*
 * Registers the reports on popups, answers, taps, shown elements and popup sequences.
 * AddPopupReport starts the two reports that share the PopupOpenedOrClosed event and gives them
 * their common values, and the constructor then adds the filter and values that differ.
 * Registration happens once, while the lambdas run later for a concrete event.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>Reports about screens, popups and the elements shown on them.</summary>
internal sealed class ScreenReports : AnalyticsReportGroup
{
    // The delay before a screen is reported. The code that opens a screen often changes balances immediately afterwards, and the report
    // should contain the new values.
    private const float PopupReportDelaySeconds = 0.2f;

    public ScreenReports()
    {
        // The IsClosed filter divides one event type between this report and the next. Without it,
        // closing a popup would also be sent as showing it.
        AddPopupReport("screen_shown")
            .SendOnlyIf(e => !e.IsClosed)
            .DelayBySeconds(PopupReportDelaySeconds)
            .AddPlayerLevelsAndCurrencies()
            .AddPlayerValues("shop_tier")
            .AddSeasonPassValues();
        // Open duration and scroll depth are added only to this report, as they describe a popup
        // that has already been closed. It is not delayed, unlike the report on showing.
        AddPopupReport("screen_dismiss")
            .SendOnlyIf(e => e.IsClosed)
            .AddWholeNumber("duration", e => e.OpenDurationMs)
            .AddWholeNumber("scroll", e => e.MaxScrollPercent)
            .AddPlayerLevelsAndCurrencies()
            .AddPlayerValues("shop_tier user_id")
            .AddSeasonPassValues();
        AddReport<PopupQuestionAnswered>("pop_up_response")
            .AddPlayerValues(
                "meta_level meta_task_max level level_balance coin_balance gem_balance energy_balance item_task_max total_level_balance"
            )
            .AddSeasonPassValues()
            .AddText("pop_up_name", e => e.PopUpName)
            .AddText("pop_up_response", e => e.Response);
        AddReport<ScreenTapped>("screen_tap")
            .AddPlayerValues("meta_level meta_task_max level coin_balance gem_balance energy_balance item_task_max total_level_balance")
            .AddSeasonPassValues()
            .AddText("type", e => e.TappedElementType)
            .AddWholeNumber("item_id", e => e.ItemSetId);
        AddReport<ScreenElementShown>("element_shown")
            .AddPlayerValues("meta_level meta_task_max level level_balance coin_balance gem_balance energy_balance")
            .AddText("element_type", e => e.Element.Type)
            .AddText("element_name", e => e.Element.Name)
            .AddPlayerValues("item_task_max")
            .AddSeasonPassValues();
        // A state other than the three named ones gives an empty funnel_step. Without the last
        // arm, the switch expression would throw for such a state.
        AddReport<PopupSequenceStateChanged>("popup_funnel")
            .AddPlayerValues("level")
            .AddText("type", e => e.CurrentPopupName)
            .AddWholeNumber("funnel_length", e => e.OpenedPopupCount)
            .AddText("funnel_step", e => e.NewState switch
                {
                    PopupSequenceState.Tracking => "start",
                    PopupSequenceState.Paused => "app_pause",
                    PopupSequenceState.Finished => "finish",
                    _ => "",
                });
    }

    /// <summary>
    /// With a timed event tag the trigger has three parts: tag "ev3" and reason "shop" give the
    /// event prefix followed by "_ev3_shop". Otherwise the open reason stands alone. The report is
    /// returned so that the caller can chain its own filter and values.
    /// </summary>
    private AnalyticsReport<PopupOpenedOrClosed> AddPopupReport(string name) =>
        AddReport<PopupOpenedOrClosed>(name)
            .AddText("type", e => e.PopupName)
            .AddText("trigger", e =>
                TimedEventTagOfShownBoard == ""
                    ? e.OpenReason
                    : $"{AnalyticsReasonPrefix.Event.Text}_{TimedEventTagOfShownBoard}_{e.OpenReason}"
            )
            .AddText("detail", e => e.PopupDetail);
}
