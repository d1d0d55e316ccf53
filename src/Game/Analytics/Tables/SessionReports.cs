using System.Runtime.InteropServices;
using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>A run of the game: its start, its device, and what the run before it was like.</summary>
internal sealed class SessionReports : ReportTable
{
    public SessionReports()
    {
        Row<SDKEvents.SessionSummaryEvent>("device_info")
            .WaitsForPlayer()
            .Player("level")
            .Text("deviceModel", _ => Device.Model)
            // A computer's own name is often its owner's.
            .Text("deviceName", _ => Device.OperatingSystem)
            .Text("deviceType", _ => "Desktop")
            .Text("graphicsMemorySize", _ => "0")
            .Text("processorType", _ => $"{RuntimeInformation.ProcessArchitecture} x{Environment.ProcessorCount}")
            .Text("supportsVibration", _ => "False")
            .Text("systemMemorySize", _ => $"{Device.MemoryMegabytes}")
            .Text("batteryLevel", _ => "-1")
            .Text("screen_size", _ => $"{Device.DisplaySize.Width}x{Device.DisplaySize.Height}");
        Opened(Row<SDKEvents.SessionSummaryEvent>("splash_open"));
        Opened(Row<BoardEnter>("board_enter")).Text("board_type", e => e.BoardType);
        Row<SDKEvents.SessionSummaryEvent>("session_start_summary")
            .After(1)
            .Waits()
            .Of(e => e.BoardEntity)
            .Player("meta_level level coin_balance gem_balance booster_balance energy_balance meta_task_max item_task_max is_tester")
            .Whole("last_session_duration", e => e.LastSessionTime)
            .Text("cnt_dezov", e => e.Summary.GetMergeString())
            .Text("cnt_spawn", e => e.Summary.GetSpawnString())
            .Text("cnt_remove", e => e.Summary.GetRemoveString())
            .Text("cnt_inventory", e => e.Summary.GetInventoryString())
            .Text("ad_load_result", e => e.Summary.GetAdLoadResultString())
            .Text("ad_show_result", e => e.Summary.GetAdShowResultString())
            .Text("slot_full", e => e.Summary.GetSlotCountersString())
            .Whole("splash_time", e => e.SplashTime)
            .Real("task_progress", e => ActiveTaskProgress.Of(e.BoardEntity).Ratio)
            .Text("active_task", e => ActiveTaskProgress.Of(e.BoardEntity).Tasks)
            .Text("active_task_progress", e => ActiveTaskProgress.Of(e.BoardEntity).Progresses)
            .Player("user_id")
            .Then(_ => LogManager.LogToAll("RibbonRoom session started."));

        Row<ScreenLoadFinished>("first_scene_load")
            .Waits()
            .OfNobody()
            .If(e => e.Duration > 0)
            .Once(ReportController.FirstLoadSentKey)
            .Whole("duration", e => e.Duration)
            .Whole("is_tester", _ => PlayerReportValues.IsTester);
        Row<BoardEvent.MergeCompleted>("first_dezov")
            .Waits()
            .OfNobody()
            .Once("is_sent_first_dezov")
            .Whole("is_tester", _ => PlayerReportValues.IsTester);
        Row<ScreenView>("screen_view").Waits().OfNobody().Text("screen_class", e => e.ScreenName).Text("screen_name", e => e.ScreenName);

        Row<SessionStartFunnel>("app_session_start_funnel")
            .Waits()
            .OfNobody()
            .Text("step_name", e => $"{e.Status}")
            .Whole("step_rank", e => e.StatusRank)
            .Whole("step_duration", e => e.StepDurationMs)
            .Text("status", e => $"{e.State}");
        Row<ConfigStartFunnel>("vesk_session_start_funnel")
            .Waits()
            .OfNobody()
            .Each("int", e => e.StatusDurations.Select(step => new ReportController.EventParam(step.Key, step.Value)));
        Row<ConfigFetchSuccessful>("vesk_config_fetch_successful")
            .Waits()
            .OfNobody()
            .Text("environment", _ => ConfigEnvironment)
            .Flag("is_local", e => e.IsLocal);
        Row<PreDefinedAttributes>("pre_defined_attributes")
            .WaitsForPlayer()
            .Player("level")
            .Text("environment", _ => ConfigEnvironment)
            .Each("text", e => e.EventParams);
        Row<ABTestEvent>("ab_test")
            .Waits()
            .OfNobody()
            .Text("name", e => e.TestName)
            .Text("group", e => e.TestGroup)
            .Text("is_tester", e => $"{e.IsTester}")
            .Text("old_group", e => e.OldGroup)
            .Whole("item_task_max", _ => SystemReports.TaskMax)
            .Whole("level", _ => CurrentGame.PlayerLevel)
            .Text("country", _ => SystemReports.Country)
            .Whole("variant_id", e => e.TestVariant)
            .Flag("is_new_user", _ => SystemReports.TaskMax < 1);
    }

    private static string ConfigEnvironment =>
        ConfigClient.ActiveClientKey is var key && key == ConfigClient.ClientKeyProd ? "production"
        : key == ConfigClient.ClientKeyDev ? "dev"
        : "qa";

    private static Report<T> Opened<T>(Report<T> row)
        where T : struct, IEvent =>
        row.WaitsForPlayer()
            .Player("meta_level level level_balance total_level_balance coin_balance gem_balance")
            .Player("energy_balance meta_task_max item_task_max is_tester booster_balance");
}
