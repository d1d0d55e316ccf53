/*
 * Registers the reports on the start of a session: device, startup steps, configuration,
 * experiments, first load and first merge, as well as entered boards and viewed screens. The
 * constructor sets up each report with its conditions for sending, since many of these events can
 * come before a player or the service is there. One event, PreviousSessionSummarized, feeds three
 * reports. ConfigEnvironmentName and the local AddPlayerLevelsAndCurrencies hold what several
 * reports share.
 */
using System.Runtime.InteropServices;
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class SessionReports : AnalyticsReportGroup
{
    public SessionReports()
    {
        // Values are sent as text, numbers included. Device type, graphics memory, vibration and
        // battery level are fixed texts, not measurements. The processor text joins architecture
        // and logical processor count, such as "X64 x8", and the screen size looks like
        // "1920x1080".
        AddReport<SessionAndAdEvents.PreviousSessionSummarized>("device_info")
            .SendWhenPlayerExists()
            .AddPlayerValues("level")
            .AddText("deviceModel", _ => Device.Model)
            // The name of a computer often contains the name of its owner, so it is not reported.
            .AddText("deviceName", _ => Device.OperatingSystem)
            .AddText("deviceType", _ => "Desktop")
            .AddText("graphicsMemorySize", _ => "0")
            .AddText("processorType", _ => $"{RuntimeInformation.ProcessArchitecture} x{Environment.ProcessorCount}")
            .AddText("supportsVibration", _ => "False")
            .AddText("systemMemorySize", _ => $"{Device.MemoryMegabytes}")
            .AddText("batteryLevel", _ => "-1")
            .AddText("screen_size", _ => $"{Device.DisplaySize.Width}x{Device.DisplaySize.Height}");
        // Listens to the same event as device_info and session_start_summary, so one summarized
        // session leads to all three reports. It has no values beyond the shared ones.
        AddPlayerLevelsAndCurrencies(AddReport<SessionAndAdEvents.PreviousSessionSummarized>("splash_open"));
        AddPlayerLevelsAndCurrencies(AddReport<BoardEntered>("board_enter")).AddText("board_type", e => e.BoardType);
        // The player is taken from the event's PlayerSave. The three task values are also
        // calculated from that save, not from CurrentGame, so that they describe the same player
        // as the rest of the report. Each of them runs ActiveTaskProgress.Calculate anew, so the
        // save should not change between them.
        AddReport<SessionAndAdEvents.PreviousSessionSummarized>("session_start_summary")
            .DelayBySeconds(1)
            .SendWhenServiceIsReady()
            .TakePlayerFromEvent(e => e.PlayerSave)
            .AddPlayerValues(
                "meta_level level coin_balance gem_balance booster_balance energy_balance meta_task_max item_task_max is_tester"
            )
            .AddWholeNumber("last_session_duration", e => e.PreviousSessionSeconds)
            .AddText("cnt_dezov", e => e.Summary.GetMergeCountsText())
            .AddText("cnt_spawn", e => e.Summary.GetSpawnCountsText())
            .AddText("cnt_remove", e => e.Summary.GetSaleAndUndoCountsText())
            .AddText("cnt_inventory", e => e.Summary.GetStoredItemCountsText())
            .AddText("ad_load_result", e => e.Summary.GetAdLoadResultsText())
            .AddText("ad_show_result", e => e.Summary.GetAdShowResultsText())
            .AddText("slot_full", e => e.Summary.GetTimesBoardOrInventoryWasFullText())
            .AddWholeNumber("splash_time", e => e.StartupMilliseconds)
            .AddRealNumber("task_progress", e => ActiveTaskProgress.Calculate(e.PlayerSave).TotalProgress)
            .AddText("active_task", e => ActiveTaskProgress.Calculate(e.PlayerSave).TaskNumbersText)
            .AddText("active_task_progress", e => ActiveTaskProgress.Calculate(e.PlayerSave).TaskProgressText)
            .AddPlayerValues("user_id")
            .CallAfterSending(_ => LogManager.LogAlways("RibbonRoom session started."));

        // Durations of 0 or less are filtered out. The key under which the sending is remembered
        // is a constant of AnalyticsController, so other code can refer to the same entry.
        AddReport<ScreenLoadFinished>("first_scene_load")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .SendOnlyIf(e => e.DurationMs > 0)
            .SendOncePerPlayer(AnalyticsController.FirstLoadTimeReportStoreKey)
            .AddWholeNumber("duration", e => e.DurationMs)
            .AddWholeNumber("is_tester", _ => PlayerReportValues.IsTesterAsNumber);
        // The first completed merge is reported once. The key must differ from that of
        // first_scene_load, or one report could suppress the other.
        AddReport<BoardEvents.MergeCompleted>("first_dezov")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .SendOncePerPlayer("is_sent_first_dezov")
            .AddWholeNumber("is_tester", _ => PlayerReportValues.IsTesterAsNumber);
        AddReport<ScreenViewed>("screen_view")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddText("screen_class", e => e.ScreenName)
            .AddText("screen_name", e => e.ScreenName);

        AddReport<StartupStepChanged>("app_session_start_funnel")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddText("step_name", e => $"{e.Step}")
            .AddWholeNumber("step_rank", e => e.StepNumber)
            .AddWholeNumber("step_duration", e => e.StepDurationMs)
            .AddText("status", e => $"{e.State}");
        // The value names are not fixed here: each entry of DurationMsByStep becomes one value
        // named after its step, so an entry "load" with 120 is sent as load = 120. An event
        // without entries adds no values.
        AddReport<ConfigLoadingStepsFinished>("vesk_session_start_funnel")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddNamedValuesFromEvent("int", e =>
                e.DurationMsByStep.Select(step => new AnalyticsController.ReportValue(step.Key, step.Value))
            );
        AddReport<ConfigFetched>("vesk_config_fetch_successful")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddText("environment", _ => ConfigEnvironmentName)
            .AddBoolAsZeroOrOne("is_local", e => e.WasCacheUpToDate);
        // As with the loading steps, the names of the experiment values come from the event, so
        // the set can differ from one sending to the next. Only level and environment are fixed.
        AddReport<EnteredExperimentsReported>("pre_defined_attributes")
            .SendWhenPlayerExists()
            .AddPlayerValues("level")
            .AddText("environment", _ => ConfigEnvironmentName)
            .AddNamedValuesFromEvent("text", e => e.ExperimentValues);
        // A group can be assigned before a player exists, so task number, level and country are
        // read through static members instead of AddPlayerValues. A player counts as new until the
        // first task is completed: highest task number 0 gives is_new_user 1, and number 1 gives
        // 0.
        AddReport<ABTestGroupAssigned>("ab_test")
            .SendWhenServiceIsReady()
            .SendEvenWithoutPlayer()
            .AddText("name", e => e.TestName)
            .AddText("group", e => e.TestGroup)
            .AddText("is_tester", e => $"{e.IsTester}")
            .AddText("old_group", e => e.PreviousTestGroup)
            .AddWholeNumber("item_task_max", _ => TechnicalReports.HighestCompletedTaskNumber)
            .AddWholeNumber("level", _ => CurrentGame.PlayerLevel)
            .AddText("country", _ => TechnicalReports.PlayerCountry)
            .AddWholeNumber("variant_id", e => e.TestVariantId)
            .AddBoolAsZeroOrOne("is_new_user", _ => TechnicalReports.HighestCompletedTaskNumber < 1);
    }

    /// <summary>
    /// Names the configuration environment by comparing the active client key with the two known
    /// ones. A key that matches neither is reported as "qa", so a further environment would need
    /// its own case here.
    /// </summary>
    private static string ConfigEnvironmentName
    {
        get
        {
            if (ConfigClient.ActiveClientKey == ConfigClient.ProdClientKey)
                return "production";
            return ConfigClient.ActiveClientKey == ConfigClient.DevClientKey ? "dev" : "qa";
        }
    }

    /// <summary>
    /// Adds the shared player values and also makes the report wait for a player, so callers need
    /// not ask for that themselves. It returns the report, which lets board_enter append its board
    /// type.
    /// </summary>
    private static AnalyticsReport<T> AddPlayerLevelsAndCurrencies<T>(AnalyticsReport<T> report)
        where T : struct, IBusEvent =>
        report
            .SendWhenPlayerExists()
            .AddPlayerValues("meta_level level level_balance total_level_balance coin_balance gem_balance")
            .AddPlayerValues("energy_balance meta_task_max item_task_max is_tester booster_balance");
}
