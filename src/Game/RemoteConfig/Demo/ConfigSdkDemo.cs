/*
 * Connects the controls of a test page to the config engine, user attributes, analytics and the
 * tester clock. OnStart subscribes to the log and then sets up the engine through
 * ConfigSdkDemoClient, so the other methods can be tried at once. Fetching and activating can be
 * done in two steps or in one. Results appear as log lines on the page, while the level and gem
 * counters live only in this component and are copied to the user attributes.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>A test page for the config SDK.</summary>
public class ConfigSdkDemo : Component
{
    private const int MaxShownLines = 16;

    /// <summary>
    /// The controls may be absent: a missing text field reads as empty text, and a missing label is
    /// not updated.
    /// </summary>
    public TextField? AttributeKeyField,
        AttributeValueField;
    public TextField? UserPropertyKeyField,
        UserPropertyValueField;
    public TextField? SessionPropertyKeyField,
        SessionPropertyValueField;
    public TextField? DurationSecondsField,
        DurationMinutesField,
        DurationHoursField;
    public TextField? FeatureKey;
    public Label? LogText,
        LevelText,
        GemText;

    private readonly Queue<string> _logLines = [];
    private int _playerLevel;
    private int _gemCount;

    /// <summary>
    /// Empty or unreadable fields count as 0. For example, 5 seconds, 2 minutes and 1 hour give 5 +
    /// 120 + 3600 = 3725. A negative entry is accepted and lowers the sum.
    /// </summary>
    private int EnteredDurationSeconds =>
        GetEnteredNumber(DurationSecondsField) + 60 * GetEnteredNumber(DurationMinutesField) + 3600 * GetEnteredNumber(DurationHoursField);

    public void InitializeConfig() => ConfigSdkDemoClient.InitializeConfig();

    public void FetchFeatures() => ConfigSdkDemoClient.FetchFeatures(activateAfterFetch: false);

    public void FetchChangedFeatures() => ConfigSdkDemoClient.FetchChangedFeatures(activateAfterFetch: false);

    public void FetchAndActivateFeatures() => ConfigSdkDemoClient.FetchFeatures(activateAfterFetch: true);

    public void FetchAndActivateChangedFeatures() => ConfigSdkDemoClient.FetchChangedFeatures(activateAfterFetch: true);

    /// <summary>
    /// Second step after FetchFeatures or FetchChangedFeatures, which leave the fetched definitions
    /// inactive. It does nothing if there is no engine.
    /// </summary>
    public void ActivateFeatures() => RemoteConfigEngine.GetInstance()?.ActivateConfigDefinitions(logsConfigValues: true);

    public void AddAttribute() =>
        UserAttributes.Current.SetAttribute(GetEnteredText(AttributeKeyField), GetEnteredText(AttributeValueField));

    public void RemoveAttribute() => UserAttributes.Current.RemoveAttribute(GetEnteredText(AttributeKeyField));

    public void SetUserProperty() =>
        AnalyticsEventCollector.SetUserProperty(GetEnteredText(UserPropertyKeyField), GetEnteredText(UserPropertyValueField));

    public void SetSessionProperty() =>
        AnalyticsEventCollector.SetSessionProperty(GetEnteredText(SessionPropertyKeyField), GetEnteredText(SessionPropertyValueField));

    public void LogEvent() => AnalyticsEventCollector.LogEvent("test_event", [new("test", "event"), new("event_ts", "tsts")]);

    public void LogCriticalEvent() =>
        AnalyticsEventCollector.LogEvent("critical_event", [new("test", "critical"), new("event_ts", "tsts")], isCritical: true);

    public void UpdateEventBatchLimits() => AnalyticsEventCollector.UpdateBatchLimits(5, 25, sendIntervalMillis: null, 100, 1);

    /// <summary>
    /// The duration is read from the fields at each call, and nothing happens while no time handler
    /// is active. The same holds for the other Advance methods.
    /// </summary>
    public void AdvanceUptime() => TimeCorrectionService.ActiveHandler?.AdvanceUptimeForTester(EnteredDurationSeconds);

    public void AdvanceSessionStartUptime() =>
        TimeCorrectionService.ActiveHandler?.AdvanceSessionStartUptimeForTester(EnteredDurationSeconds);

    public void AdvanceDeviceTime() => TimeCorrectionService.ActiveHandler?.AdvanceDeviceTimeForTester(EnteredDurationSeconds);

    public void AdvanceSessionStartDeviceTime() =>
        TimeCorrectionService.ActiveHandler?.AdvanceSessionStartAndDeviceTimeForTester(EnteredDurationSeconds);

    public void AdvanceServerTime() => TimeCorrectionService.ActiveHandler?.AdvanceServerTimeForTester(EnteredDurationSeconds);

    public void RecalculateSessionTimes() => TimeCorrectionService.ActiveHandler?.RecalculateSessionTimes();

    public void LogFeatureValues()
    {
        // Read as a typed record and written back as JSON, so the log shows what the game's types
        // make of the value. A missing record appears as null.
        ConfigLogger.Log(
            "BalanceFeature "
                + JsonConvert.SerializeObject(
                    ConfigSdkDemoClient.GetFeatureValue<DemoBalanceConfig>(ConfigSdkDemoClient.DemoBalanceConfigKey)
                )
        );
        ConfigLogger.Log(
            "Feature2 "
                + JsonConvert.SerializeObject(
                    ConfigSdkDemoClient.GetFeatureValue<DemoNumberConfig>(ConfigSdkDemoClient.DemoNumberConfigKey)
                )
        );
        // The entered key is read as plain JSON, so that a config can be shown without naming its
        // type. An empty field skips this step.
        if (GetEnteredText(FeatureKey) is { Length: > 0 } key)
            ConfigLogger.Log($"{key} {ConfigSdkDemoClient.GetFeatureValue<JToken>(key)?.ToString(Formatting.None)}");
    }

    public void IncreasePlayerLevel()
    {
        // The counter starts at 0 for a new page and is independent of the level 20 that
        // InitializeConfig sets, so the first call sends level 1.
        _playerLevel++;
        UserAttributes.Current.SetAttribute(UserAttributes.LEVEL, _playerLevel);
        ShowPlayerLevelAndGemCount();
    }

    public void IncreaseGems()
    {
        _gemCount++;
        UserAttributes.Current.SetAttribute("gem_balance", _gemCount);
        ShowPlayerLevelAndGemCount();
    }

    public void DeleteSavedData()
    {
        KeyValueStore.DeleteAllValues();
        // The write is not awaited, so the method can return before the deletion has reached the
        // disk.
        KeyValueStoreWriter.WriteStoreInBackground().FireAndForget();
        ConfigSdkKeyValueStore.DeleteConfigCacheFile();
        // The engine goes as well, because it could still hold configs in memory. InitializeConfig
        // creates a new one.
        RemoteConfigEngine.Destroy();
    }

    public void ShowLogMessage(string message)
    {
        _logLines.Enqueue(message);
        // Each call adds one message, so removing one is enough to keep the limit: the 17th
        // message pushes out the first.
        if (_logLines.Count > MaxShownLines)
            _logLines.Dequeue();
        LogText?.Text = string.Join('\n', _logLines);
    }

    protected override void OnStart()
    {
        // Subscribed before InitializeConfig, because the messages of the engine's start would
        // otherwise be missing from the page.
        ConfigLogger.MessageLogged += ShowLogMessage;
        InitializeConfig();
        AnalyticsEventCollector.InitializeCollector(
            "veskUserTest",
            "ribbonroom",
            "333",
            "dfvgPjuuHhbuymwepdmSa",
            enabled: true,
            AppSettings.Get("VeskDemoSecret")
        );
        ShowPlayerLevelAndGemCount();
    }

    /// <summary>
    /// The event is static and would otherwise keep this component alive and go on calling it after
    /// its end.
    /// </summary>
    protected override void OnDestroy() => ConfigLogger.MessageLogged -= ShowLogMessage;

    private static string GetEnteredText(TextField? field) => field?.Text ?? "";

    private static int GetEnteredNumber(TextField? field) => int.TryParse(GetEnteredText(field), out var number) ? number : 0;

    private void ShowPlayerLevelAndGemCount()
    {
        LevelText?.Text = $"level: {_playerLevel}";
        GemText?.Text = $"gem: {_gemCount}";
    }
}
