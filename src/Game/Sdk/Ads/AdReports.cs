/*
 * Maps ad events from the event bus to named analytics reports and their fields. The constructor
 * registers one report per event type, and the lambdas given there read each value from the event
 * being reported. AdEventReporter raises most of these events and has already replaced missing ad
 * data with empty texts or zeros. Reports built from ShownAdDetails get their common fields from
 * one helper, and the constructor then appends what is special to each.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class AdReports : AnalyticsReportGroup
{
    private const int MaxReportedTextLength = 100;

    /// <summary>
    /// Keys must equal the failure code exactly, including case. "Unspecified" is also the code
    /// that AdController.LoadAd sets when the network does not accept a load request.
    /// </summary>
    private static readonly IReadOnlyDictionary<string, string> ErrorReasonsByCode = new Dictionary<string, string>
    {
        ["Unspecified"] = "Unknown error. See message field for details",
        ["NoFill"] = "No eligible ads from any network for this app/device",
        ["AdLoadFailed"] = "Eligible ads found, but all failed to load",
        ["AdDisplayFailed"] = "Failed to display ad",
        ["NetworkError"] = "Generic network error. Check message field",
        ["NetworkTimeout"] = "Ad request timed out due to slow connection",
        ["NoNetwork"] = "No internet connection",
        ["FullscreenAdAlreadyShowing"] = "Fullscreen ad already showing",
        ["FullscreenAdNotReady"] = "Fullscreen ad not ready to show",
        ["FullscreenAdAlreadyLoading"] = "Fullscreen ad is already loading",
        ["FullscreenAdLoadWhileShowing"] = "Can't load while fullscreen ad is showing",
        ["DontKeepActivitiesEnabled"] = "\"Don't Keep Activities\" setting is enabled",
        ["InvalidAdUnitId"] = "Invalid ad unit ID. See possible reasons in docs",
    };

    public AdReports()
    {
        // AdEventReporter raises this event when an ad's revenue is reported, not when the ad
        // appears. The imp_trigger field is "rewarded" if the interstitial replaced a rewarded ad,
        // otherwise "interstitial".
        AddShownAdReport<InterstitialShown>("interstitial_shown", e => e.Ad)
            .AddText("imp_trigger", e => e.Ad.AdKindExpectedByPlayer)
            .AddSeasonPassValues();
        AddShownAdReport<InterstitialDismissed>("interstitial_dismiss", e => e.Ad)
            .AddText("imp_trigger", e => e.Ad.AdKindExpectedByPlayer)
            .AddSeasonPassValues();
        AddShownAdReport<RewardedAdShown>("rewarded_shown", e => e.Ad).AddSeasonPassValues();
        // This event has its own fields instead of ShownAdDetails, so the shared helper cannot
        // build the report and the common fields are repeated here.
        AddReport<AdClipClosed>("rewarded_dismiss")
            .AddBoolAsZeroOrOne("is_reward_gained", e => e.IsRewardEarned)
            .AddText("trigger", e => e.ShowReason)
            .AddText("adnetwork", e => e.AdNetwork)
            .AddRealNumber("ecpm", e => e.RevenueUsd)
            .AddPlayerLevelsAndCurrencies()
            .AddText("ad_id", e => e.AdId)
            .AddSeasonPassValues();
        // The error text is the failure's code and message joined by a space, or empty if the
        // network gave no failure.
        AddReport<InterstitialFailedToShow>("interstitial_failtoshown")
            .SendEvenWithoutPlayer()
            .AddText("error", e => e.Error)
            .AddText("adnetwork", e => e.AdNetwork)
            .AddPlayerValues("is_tester")
            .AddText("ad_id", e => e.AdId)
            .AddText("imp_trigger", e => e.AdKindExpectedByPlayer);
        AddReport<RewardedAdFailedToShow>("rewarded_failtoshown")
            .SendEvenWithoutPlayer()
            .AddText("error", e => e.Error)
            .AddText("adnetwork", e => e.AdNetwork)
            .AddPlayerValues("is_tester")
            .AddText("ad_id", e => e.AdId);
        // One report covers all stages from load request to revenue, told apart by ad_stage and
        // status. A plain request, for example, has status "request" and error code "0"; that code
        // is not in the table, so its error_reason is "Unknown error code".
        AddReport<AdStatusChanged>("ad_status")
            .AddText("ad_format", e => $"{e.AdFormat}")
            .AddText("ad_unit_id", e => e.AdUnitId)
            .AddText("ad_stage", e => $"{e.AdStage}")
            .AddText("status", e => e.Status)
            .AddRealNumber("ecpm", e => e.Revenue)
            .AddText("waterfall_name", e => e.AdUnitName)
            .AddRealNumber("load_duration", e => e.LoadSeconds)
            .AddText("trigger", e => e.ShowReason)
            .AddText("adnetwork", e => e.AdNetwork)
            .AddText("ad_id", e => e.AdId)
            .AddText("revenue_precision", e => e.RevenuePrecision)
            .AddPlayerValues("is_tester level coin_balance gem_balance energy_balance")
            .AddText("error_code", e => e.ErrorCode)
            .AddText("error_reason", e => ErrorReasonsByCode.GetValueOrDefault(e.ErrorCode, "Unknown error code"))
            .AddText("error_message", e => TruncateForReport(e.ErrorMessage))
            .AddText("error_mediated_error_code", e => $"{e.MediatedNetworkErrorCode}")
            .AddText("error_mediated_error_message", e => TruncateForReport(e.MediatedNetworkErrorMessage))
            .AddText("ad_load_failure_info", e => TruncateForReport(e.LoadAttemptDetails));
        // Only the exact name "admob" selects the first platform, and any other mediation name
        // gives the second. An empty currency is reported as USD.
        AddReport<AdImpression>("ad_impression")
            .SendEvenWithoutPlayer()
            .SendWhenServiceIsReady()
            .OmitTimestamp()
            .AddText("ad_platform", e => e.MediationName == "admob" ? "AdMob" : "AppLovin")
            .AddText("ad_source", e => e.AdNetwork)
            .AddText("ad_unit_name", e => e.AdUnitId)
            .AddText("ad_format", e => e.AdFormat)
            .AddRealNumber("value", e => e.Revenue)
            .AddText("currency", e => e.Currency == "" ? "USD" : e.Currency);
    }

    /// <summary>
    /// Counts UTF-16 characters: a text of 100 stays whole, one of 101 loses its last. The text
    /// must not be null, which AdEventReporter ensures for a missing failure by sending "".
    /// </summary>
    private static string TruncateForReport(string text) => text.Length > MaxReportedTextLength ? text[..MaxReportedTextLength] : text;

    /// <summary>
    /// The events wrap the same ShownAdDetails in different types, so getAdDetails tells the helper
    /// where to find them. The player also comes from those details, as stored when the event was
    /// raised. A field changed here changes each report built on this helper; the returned report
    /// lets the caller append more.
    /// </summary>
    private AnalyticsReport<T> AddShownAdReport<T>(string name, Func<T, ShownAdDetails> getAdDetails)
        where T : struct, IBusEvent =>
        AddReport<T>(name)
            .TakePlayerFromEvent(e => getAdDetails(e).PlayerSave)
            .AddText("trigger", e => getAdDetails(e).ShowReason)
            .AddText("adnetwork", e => getAdDetails(e).AdNetwork)
            .AddRealNumber("ecpm", e => getAdDetails(e).Revenue)
            .AddPlayerLevelsAndCurrencies()
            .AddText("ad_id", e => getAdDetails(e).AdId)
            .AddText("revenue_precision", e => getAdDetails(e).RevenuePrecision)
            .AddText("waterfall_name", e => getAdDetails(e).AdUnitName)
            .AddText("waterfall_test_name", e => getAdDetails(e).AdNetworkABTestName);
}
