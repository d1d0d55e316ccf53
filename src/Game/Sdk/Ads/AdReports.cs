using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>How ads are reported.</summary>
internal sealed class AdReports : ReportTable
{
    private const int LongestText = 100;

    /// <summary>The failures that have a name, and what they mean.</summary>
    private static readonly Dictionary<string, string> Reasons = new()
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
        ShowRow<InterstitialShown>("interstitial_shown", e => e.Ad).Text("imp_trigger", e => e.Ad.ImpTrigger).Season();
        ShowRow<InterstitialDismiss>("interstitial_dismiss", e => e.Ad).Text("imp_trigger", e => e.Ad.ImpTrigger).Season();
        ShowRow<RewardedShown>("rewarded_shown", e => e.Ad).Season();
        Row<RewardedDismiss>("rewarded_dismiss")
            .Of(e => e.BoardEntity)
            .Flag("is_reward_gained", e => e.IsRewardGained)
            .Text("trigger", e => e.Trigger)
            .Text("adnetwork", e => e.AdNetwork)
            .Real("ecpm", e => e.Revenue)
            .Common()
            .Text("ad_id", e => e.AdId)
            .Season();
        Row<InterstitialFailToShown>("interstitial_failtoshown")
            .OfNobody()
            .Text("error", e => e.Error)
            .Text("adnetwork", e => e.AdNetwork)
            .Player("is_tester")
            .Text("ad_id", e => e.AdId)
            .Text("imp_trigger", e => e.ImpTrigger);
        Row<RewardedFailToShown>("rewarded_failtoshown")
            .OfNobody()
            .Text("error", e => e.Error)
            .Text("adnetwork", e => e.AdNetwork)
            .Player("is_tester")
            .Text("ad_id", e => e.AdId);
        Row<AdStatus>("ad_status")
            .Of(e => e.BoardEntity)
            .Text("ad_format", e => $"{e.AdFormat}")
            .Text("ad_unit_id", e => e.AdUnitId)
            .Text("ad_stage", e => $"{e.AdStage}")
            .Text("status", e => e.Status)
            .Real("ecpm", e => e.Revenue)
            .Text("waterfall_name", e => e.WaterfallName)
            .Real("load_duration", e => e.LoadDuration)
            .Text("trigger", e => e.Trigger)
            .Text("adnetwork", e => e.AdNetwork)
            .Text("ad_id", e => e.AdId)
            .Text("revenue_precision", e => e.RevenuePrecision)
            .Player("is_tester level coin_balance gem_balance energy_balance")
            .Text("error_code", e => e.ErrorCode)
            .Text("error_reason", e => Reasons.GetValueOrDefault(e.ErrorCode, "Unknown error code"))
            .Text("error_message", e => Truncate(e.ErrorMessage))
            .Text("error_mediated_error_code", e => $"{e.MediatedNetworkErrorCode}")
            .Text("error_mediated_error_message", e => Truncate(e.MediatedNetworkErrorMessage))
            .Text("ad_load_failure_info", e => Truncate(e.AdLoadFailureInfo));
        Row<AdImpression>("ad_impression")
            .OfNobody()
            .Waits()
            .Bare()
            .Text("ad_platform", e => e.MediationName == "admob" ? "AdMob" : "AppLovin")
            .Text("ad_source", e => e.AdNetwork)
            .Text("ad_unit_name", e => e.AdUnitId)
            .Text("ad_format", e => e.AdFormat)
            .Real("value", e => e.Revenue)
            .Text("currency", e => e.Currency == "" ? "USD" : e.Currency);
    }

    private static string Truncate(string text) => text.Length > LongestText ? text[..LongestText] : text;

    private Report<T> ShowRow<T>(string name, Func<T, AdShow> ad)
        where T : struct, IEvent =>
        Row<T>(name)
            .Of(e => ad(e).BoardEntity)
            .Text("trigger", e => ad(e).Trigger)
            .Text("adnetwork", e => ad(e).AdNetwork)
            .Real("ecpm", e => ad(e).Revenue)
            .Common()
            .Text("ad_id", e => ad(e).AdId)
            .Text("revenue_precision", e => ad(e).RevenuePrecision)
            .Text("waterfall_name", e => ad(e).WaterfallName)
            .Text("waterfall_test_name", e => ad(e).WaterfallTestName);
}
