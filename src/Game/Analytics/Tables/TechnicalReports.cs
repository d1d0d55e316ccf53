/*
 * Defines the reports about errors, failed async operations, input blocks, permissions, installed
 * apps, remote config and app pauses. The constructor does the registration: each AddReport call
 * ties an event type to a report name, and the calls chained to it set the sending conditions and
 * the values. Most values are lambdas over the event, while some ignore it and read the current
 * game or installation instead. The static methods and properties below supply values that need
 * formatting or a fallback for missing data.
 */
using System.Globalization;
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>Reports about errors, performance and remote config.</summary>
internal sealed class TechnicalReports : AnalyticsReportGroup
{
    public TechnicalReports()
    {
        // An error whose type is null, empty or only whitespace is not reported.
        AddReport<ErrorOccurred>("game_error")
            .SendOnlyIf(e => !string.IsNullOrWhiteSpace(e.Type))
            .AddPlayerValues("coin_balance energy_balance gem_balance booster_balance item_task_max")
            .AddPlayerValues("level level_balance meta_level meta_task_max total_level_balance")
            .AddText("type", e => e.Type)
            // The name "00" is kept, because existing database queries use it.
            .AddText("00", e => e.Location)
            .AddText("message", e => e.Message)
            .AddWholeNumber("code", e => e.Code)
            .AddSeasonPassValues();
        AddReport<AsyncOperationFailed>("async_task_exception")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddText("exception", e => e.ExceptionMessage);
        // Both reports listen to the same event type with opposite filters, so one event matches
        // exactly one of the two names.
        AddInputBlockReport("input_block", isBlocked: true);
        AddInputBlockReport("input_enabled", isBlocked: false);

        AddReport<NotificationPermissionChanged>("notification_opt_in")
            .AddBoolAsZeroOrOne("opt_in_status", e => e.IsAllowed)
            .AddPlayerValues("level meta_level");
        // The number of values depends on the event: an empty dictionary gives an empty text,
        // which splits into no pieces and so adds no batch value.
        AddReport<InstalledAppsFound>("installed_apps")
            .SendEvenWithoutPlayer()
            .AddNamedValuesFromEvent("text", e => CreateInstalledAppsValues(e.InstalledStateByAppCode));

        // Since this report can go out without a player, the task number and country come from
        // properties that fall back to 0 and an empty text. The tester flag is written as "True"
        // or "False", not as 0 or 1.
        AddReport<RemoteConfigValueUsed>("feature_value_enter")
            .SendCapturedValuesWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddText("tracker_name", e => e.RuleOrExperimentName)
            .AddText("value_source", e => e.ValueSource)
            .AddText("is_tester", e => $"{e.IsTester}")
            .AddWholeNumber("item_task_max", _ => HighestCompletedTaskNumber)
            .AddWholeNumber("level", _ => CurrentGame.PlayerLevel)
            .AddText("country", _ => PlayerCountry);
        AddReport<PlayerAssignedToExperimentNamespace>("namespace_enter")
            .SendWhenPlayerExists()
            .AddText("namespace", e => e.PlayerPositionInNamespace.NamespaceName)
            .AddRealNumber("namespace_value", e => e.PlayerPositionInNamespace.NamespaceValue)
            .AddPlayerValues(PlayerReportValues.FeatureReportValueNames);

        // The lambda for nth_app_pause changes state: each evaluation raises the session's pause
        // count before returning it. Evaluating it more than once per report would skip numbers.
        AddReport<AppPaused>("app_pause")
            .AddText("fps", e => BuildFpsJson(e.FpsMeasurement.FpsEntity))
            .AddText("fps_ext", e => BuildFpsMedianAndStuttersJson(e.FpsMeasurement))
            .AddText("energy_spends", e => BuildSpentEnergyJson(e.PlayerSave.FeatureEntity.EnergyMultiplierEntity.EnergySpends))
            .AddRealNumber("total_time", e => e.FpsMeasurementSeconds)
            .AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddWholeNumber("nth_app_pause", _ => ++CurrentGame.ProgramSession.PauseCount)
            .AddText("fill_rates", e => e.PlayerSave.GetItemAndSlotCountsForAnalytics());
    }

    /// <summary>
    /// Length in characters of one piece of the installed apps text. A text of 250 characters
    /// becomes batch_0 and batch_1 with 100 each and batch_2 with 50. The cut ignores entry
    /// borders, so the pieces must be joined in index order before they are parsed.
    /// </summary>
    private const int MaxReportValueLength = 100;

    public static int HighestCompletedTaskNumber => CurrentGame.Player?.BoardTask.GetHighestCompletedTaskNumber() ?? 0;

    public static string PlayerCountry => Installation.SavedData?.RemoteConfigEntity?.Country ?? "";

    /// <summary>
    /// The invariant culture keeps the decimal point on devices whose language uses a comma, so
    /// 59.944 is always written as "59.94". The casts to int cut off fractions instead of rounding,
    /// and all values are JSON strings.
    /// </summary>
    public static string BuildFpsJson(SessionFpsEntity fps) =>
        JsonConvert.SerializeObject(
            new Dictionary<string, string>
            {
                ["mean"] = fps.FpsMean.ToString("F2", CultureInfo.InvariantCulture),
                ["max"] = fps.FpsMax.ToString("F2", CultureInfo.InvariantCulture),
                ["50_b"] = $"{(int)fps.FpsBelow50}",
                ["40_b"] = $"{(int)fps.FpsBelow40}",
                ["30_b"] = $"{(int)fps.FpsBelow30}",
                ["20_b"] = $"{(int)fps.FpsBelow20}",
            }
        );

    public static string BuildFpsMedianAndStuttersJson(FpsMeasurement result)
    {
        // Sorting by threshold keeps the order of the keys independent of the dictionary. A
        // threshold of 50 with 3 stutters becomes "sttr_50" : "3".
        var stutters = result
            .StutterCountsByThreshold.OrderBy(drop => drop.Key)
            .Select(drop => $"\"sttr_{(int)drop.Key}\" : \"{drop.Value.StutterCount}\"");
        // The casts cut off the fraction, so a median of 59.9 is reported as 59.
        var (median, deviation) = ((int)result.FpsEntity.FpsMedian, (int)result.FpsEntity.FpsStandardDeviation);
        // Doubled braces stand for literal ones in an interpolated string. A median of 60, a
        // deviation of 4 and the stutter entry above give {"med":"60","stdev":"4","sttr_50" :
        // "3"}.
        return $"{{\"med\":\"{median}\",\"stdev\":\"{deviation}\",{string.Join(", ", stutters)}}}";
    }

    /// <summary>Returns the energy spent since the last report as JSON, grouped by the energy that each tap cost.</summary>
    public static string BuildSpentEnergyJson(Dictionary<int, int> spentEnergyByMultiplier) =>
        JsonConvert.SerializeObject(
            new[] { 1, 2, 4, 8, 16 }.ToDictionary(tap => $"x{tap}", tap => $"{spentEnergyByMultiplier.GetValueOrDefault(tap)}")
        );

    /// <summary>
    /// Returns which apps are installed as a text such as "ab:1_cd:0", split into several values if it is too long for one.
    /// </summary>
    public static IEnumerable<AnalyticsController.ReportValue> CreateInstalledAppsValues(
        Dictionary<string, bool> installedStateByAppCode
    ) =>
        string.Join('_', installedStateByAppCode.Select(app => $"{app.Key}:{(app.Value ? 1 : 0)}"))
            .Chunk(MaxReportValueLength)
            .Select((piece, index) => new AnalyticsController.ReportValue($"batch_{index}", new string(piece)));

    /// <summary>
    /// Shared by both input block reports so that their values stay the same; only the name and the
    /// expected block state differ.
    /// </summary>
    private void AddInputBlockReport(string name, bool isBlocked) =>
        AddReport<LongInputBlockStartedOrEnded>(name)
            .SendOnlyIf(e => e.IsInputBlocked == isBlocked)
            .SendWhenPlayerExists()
            .AddPlayerLevelsAndCurrencies()
            .AddText("trigger", e => e.Reason)
            .AddSeasonPassValues();
}
