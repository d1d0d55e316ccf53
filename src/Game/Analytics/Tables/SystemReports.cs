/*
 * Registers reports on errors, blocked input, notification permission, installed apps, feature
 * values and performance at a pause. The constructor opens a row per report with Row and chains
 * its conditions and values, while Blocked builds the two rows on blocked input. The static
 * methods turn measurements into JSON text or short pieces for those rows, and run when an event
 * is reported.
 */
using System.Globalization;
using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>How well the game runs, and what it was told from outside.</summary>
internal sealed class SystemReports : ReportTable
{
    public SystemReports()
    {
        // Errors whose type is null, empty or only white space are not reported.
        Row<GenericErrorEvent>("game_error")
            .If(e => !string.IsNullOrWhiteSpace(e.Type))
            .Player("coin_balance energy_balance gem_balance booster_balance item_task_max")
            .Player("level level_balance meta_level meta_task_max total_level_balance")
            .Text("type", e => e.Type)
            // The place. Its readers have always known it by this name.
            .Text("00", e => e.Place)
            .Text("message", e => e.Message)
            .Whole("code", e => e.Code)
            .Season();
        Row<AsyncTaskException>("async_task_exception").Waits().OfNobody().Text("exception", e => e.ExceptionMessage);
        Blocked("input_block", isBlocked: true);
        Blocked("input_enabled", isBlocked: false);

        Row<NotificationPermission>("notification_opt_in").Flag("opt_in_status", e => e.IsAllowed).Player("level meta_level");
        // InBatches joins the apps into one text and cuts it at 100 characters: 250 characters
        // give batch_0 and batch_1 with 100 each and batch_2 with 50. A cut can fall inside an app
        // name, so a reader has to join the pieces in index order. No apps give no pieces.
        Row<InstalledApps>("installed_apps").OfNobody().Each("text", e => InBatches(e.Apps));

        Row<FeatureValueEnter>("feature_value_enter")
            .WaitsAsBuilt()
            .OfNobody()
            .Text("tracker_name", e => e.TrackerName)
            .Text("value_source", e => e.Source)
            .Text("is_tester", e => $"{e.IsTester}")
            .Whole("item_task_max", _ => TaskMax)
            .Whole("level", _ => CurrentGame.PlayerLevel)
            .Text("country", _ => Country);
        Row<NamespaceEnter>("namespace_enter")
            .WaitsForPlayer()
            .Text("namespace", e => e.Item.NamespaceName)
            .Real("namespace_value", e => e.Item.NamespaceValue)
            .Player(PlayerReportValues.Balances);

        // Reading nth_app_pause also increments the session's PauseCount: a count of 2 is sent as
        // 3 and stays 3. It must therefore be evaluated exactly once for each report. In
        // energy_spends only the keys 1, 2, 4, 8 and 16 appear, and a missing one counts as "0",
        // so { 4: 7 } gives "x4":"7" and "0" for the others.
        Row<AppPause>("app_pause")
            .Of(e => e.BoardEntity)
            .Text("fps", e => BuildFpsJson(e.FpsAnalysisResult.FpsEntity))
            .Text("fps_ext", e => BuildFpsExtJson(e.FpsAnalysisResult))
            .Text("energy_spends", e => BuildEnergySpendsJson(e.BoardEntity.FeatureEntity.EnergyMultiplierEntity.EnergySpends))
            .Real("total_time", e => e.ElapsedTime)
            .Player(PlayerReportValues.Balances)
            .Whole("nth_app_pause", _ => ++CurrentGame.Session.PauseCount)
            .Text("fill_rates", e => e.BoardEntity.GetFillRateString());
    }

    // No value of a report may be longer.
    private const int LongestText = 100;

    /// <summary>
    /// Gives 0 when there is no player, so rows that do not require one can use it.
    /// </summary>
    public static int TaskMax => CurrentGame.Player?.BoardTask.GetMaxCompletedBoardTask() ?? 0;

    public static string Country => ConfigClient.AnalyticsEntity?.RemoteConfigEntity?.Country ?? "";

    /// <summary>
    /// Mean and maximum keep two decimals with a point whatever the system language, so 59.876
    /// becomes "59.88". The four other values lose their fraction through the cast: 12.9 becomes
    /// "12".
    /// </summary>
    public static string BuildFpsJson(FpsEntity fps) =>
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

    public static string BuildFpsExtJson(FpsAnalysisResult result)
    {
        // Sorting by threshold gives the names a fixed order. Thresholds are cut to whole numbers
        // for the name, so 100 and 100.5 would produce the same name and must not occur together.
        var stutters = result
            .StutterThresholdData.OrderBy(drop => drop.Key)
            .Select(drop => $"\"sttr_{(int)drop.Key}\" : \"{drop.Value.Count}\"");
        var (median, deviation) = ((int)result.FpsEntity.FpsMedian, (int)result.FpsEntity.FpsStandardDeviation);
        // Doubled braces stand for single ones in the result. Median 60, deviation 4 and three
        // stutters at threshold 100 give {"med":"60","stdev":"4","sttr_100" : "3"}.
        return $"{{\"med\":\"{median}\",\"stdev\":\"{deviation}\",{string.Join(", ", stutters)}}}";
    }

    /// <summary>The energy spent since the last report, by energy for each tap.</summary>
    public static string BuildEnergySpendsJson(Dictionary<int, int> spends) =>
        JsonConvert.SerializeObject(new[] { 1, 2, 4, 8, 16 }.ToDictionary(tap => $"x{tap}", tap => $"{spends.GetValueOrDefault(tap)}"));

    /// <summary>Such as "ab:1_cd:0", cut into values that are short enough.</summary>
    public static IEnumerable<ReportController.EventParam> InBatches(Dictionary<string, bool> apps) =>
        string.Join('_', apps.Select(app => $"{app.Key}:{(app.Value ? 1 : 0)}"))
            .Chunk(LongestText)
            .Select((piece, index) => new ReportController.EventParam($"batch_{index}", new string(piece)));

    /// <summary>
    /// Both rows listen to the same event, and the comparison with isBlocked lets each event
    /// through to just one of them.
    /// </summary>
    private void Blocked(string name, bool isBlocked) =>
        Row<InputBlockedAboveThreshold>(name)
            .If(e => e.BlockEnabled == isBlocked)
            .WaitsForPlayer()
            .Common()
            .Text("trigger", e => e.Trigger)
            .Season();
}
