namespace RibbonRoom;

/// <summary>
/// Asks the attribution service which advertisement brought the player, and passes the answer to the remote config, whose rules may depend
/// on it.
/// </summary>
public sealed partial class AdAttributionController : GameComponent
{
    public const string OrganicMediaSource = "Organic";
    public const int MaxPlayerLevelForMediaSourceChange = 5;
    private const string MediaSourceKey = "media_source",
        AttributionStatusKey = "af_status";

    private readonly PlatformPlugin<IAdAttributionService> _attributionService = new(() =>
        PlatformServices.Current.AttributionServiceFactory?.Invoke()
    );

    /// <summary>Reports that are sent when the attribution service has responded. Null after that.</summary>
    private List<Action>? _pendingReports = [];
    private InstallAdAttributionEntity? _attributionEntity;
    private bool _isServiceConnected,
        _isAttributionRequestFinished;

    /// <summary>The keys of the values that are saved from the service's response.</summary>
    public static IReadOnlyList<string> SavedAttributionKeys { get; } =
    [
        "ad_group_name",
        "ad_id",
        "adgroup",
        "adgroup_id",
        "af_ad",
        "af_ad_id",
        "af_adset",
        "af_adset_id",
        "af_c_id",
        "af_cost_value",
        "af_siteid",
        "campaign",
        "campaign_id",
        MediaSourceKey,
        "af_cpi",
        AttributionStatusKey,
        "af_channel",
        "pid",
        "adset",
        "adset_id",
    ];

    /// <summary>
    /// The values that are saved for a player who did not come from an advertisement. Used for all players if there is no attribution
    /// service.
    /// </summary>
    public static IReadOnlyDictionary<string, string> OrganicAttributionData { get; } =
        new Dictionary<string, string> { [AttributionStatusKey] = OrganicMediaSource, ["af_channel"] = "organic" };

    private static InstallationSave AnalyticsSave => Installation.SavedData!;

    private bool CanSendReports => _isServiceConnected || _pendingReports != null;

    private static bool HasSavedAttribution => CurrentGame.Player?.AttributionEntity?.IsProcessed == true;

    /// <summary>True if the start of the game no longer has to wait for the attribution.</summary>
    public bool IsAttributionKnown() => HasSavedAttribution || _isAttributionRequestFinished;

    public async Task Initialize()
    {
        long startMs = DateUtils.GetCurrentUnixMilliseconds();
        var conversionData =
            PlatformServices.Current.AttributionServiceFactory == null ? OrganicAttributionData : await RequestAttributionData();
        SendPendingReports();
        if (conversionData != null)
            SaveOrRestoreAttributionOnce(conversionData, DateUtils.GetCurrentUnixMilliseconds() - startMs);
        else
            ReportMissingAttributionData(startMs);
    }

    private void ReportMissingAttributionData(long requestStartMs)
    {
        _isAttributionRequestFinished = true;
        var error = _attributionService.LastFailure?.Message ?? "not connected";
        LogManager.Log($"Appsflyer onConversionDataFail : {error}");
        ReportAttributionData(isSuccess: false, error, [], DateUtils.GetCurrentUnixMilliseconds() - requestStartMs);
    }

    /// <summary>
    /// Returns the response of the attribution service, or null if the service cannot be reached. Null does not mean that the player came
    /// without an advertisement.
    /// </summary>
    private async Task<IReadOnlyDictionary<string, string>?> RequestAttributionData()
    {
        _isServiceConnected = await _attributionService.CallPluginAndLogErrors(service => service.ConnectToService());
        if (!_isServiceConnected)
            return null;
        _attributionService.TryCallPlugin(service => service.SetPlayerId(AnalyticsSave.IdentifierEntity.DeviceID));
        ReportReachedRetentionDays();
        ReportFirstDayMilestones().FireAndForget();
        SendPendingReports();
        return await _attributionService.CallPluginAndLogErrors(service => service.GetAttributionData());
    }

    /// <summary>For testers: behaves as if the player came from an advertisement.</summary>
    public void SimulateInstallFromAd() =>
        SaveAndReportAttributionData(
            new Dictionary<string, string>
            {
                [AttributionStatusKey] = "Non-organic",
                [MediaSourceKey] = "applovin_int",
                ["campaign"] = "test_campaign",
                ["adgroup"] = "test_adgroup",
                ["af_channel"] = "video",
                ["af_ad"] = "test_ad",
                ["af_siteid"] = "12345",
            },
            0
        );

    /// <summary>For testers: behaves as if the player came without an advertisement.</summary>
    public void SimulateInstallWithoutAd() => SaveAndReportAttributionData(OrganicAttributionData, 0);

    private static void ReportAttributionData(bool isSuccess, string error, Dictionary<string, string> data, long durationMs) =>
        EventBus<AnalyticsEvents.AttributionDataReceived>.Raise(new(isSuccess, error, data, durationMs, HasSavedAttribution));
}
