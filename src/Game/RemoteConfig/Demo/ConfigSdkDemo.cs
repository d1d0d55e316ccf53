namespace RibbonRoom;

/// <summary>A test bench for the SDK: each operation is meant for a button, and reads the fields beside it.</summary>
public class ConfigSdkDemo : Component
{
    private const int LinesShown = 16;

    public TextField? AttributeKey,
        AttributeValue;
    public TextField? UserPropertyKey,
        UserPropertyValue;
    public TextField? SessionPropertyKey,
        SessionPropertyValue;
    public TextField? SecondsValue,
        MinutesValue,
        HoursValue;
    public TextField? FeatureKey;
    public Label? ValueArea,
        LevelText,
        GemText;

    private readonly Queue<string> _lines = [];
    private int _level;
    private int _gem;

    private int EnteredSeconds => Number(SecondsValue) + 60 * Number(MinutesValue) + 3600 * Number(HoursValue);

    public void InitializeConfig() => DemoClient.InitializeConfig();

    public void FetchFeatures() => DemoClient.FetchFeatures(activateDirectly: false);

    public void FetchFeaturesOptimized() => DemoClient.FetchFeaturesOptimized(activateDirectly: false);

    public void FetchAndActivateFeatures() => DemoClient.FetchFeatures(activateDirectly: true);

    public void FetchAndActivateFeaturesOptimized() => DemoClient.FetchFeaturesOptimized(activateDirectly: true);

    public void ActivateFeatures() => ConfigEngine.GetInstance()?.ActivateFeatures(printFeatures: true);

    public void AddAttribute() => UserAttributes.SetAttribute(Entered(AttributeKey), Entered(AttributeValue));

    public void RemovAttribute() => UserAttributes.RemoveAttribute(Entered(AttributeKey));

    public void SetUserProperty() => EventCollectorService.SetUserProperty(Entered(UserPropertyKey), Entered(UserPropertyValue));

    public void SetSessionProperty() =>
        EventCollectorService.SetSessionProperty(Entered(SessionPropertyKey), Entered(SessionPropertyValue));

    public void LogEvent() => EventCollectorService.LogEvent("test_event", [new("test", "event"), new("event_ts", "tsts")]);

    public void LogCriticalEvent() =>
        EventCollectorService.LogEvent("critical_event", [new("test", "critical"), new("event_ts", "tsts")], isCritical: true);

    public void UpdateBatchConstants() => EventCollectorService.UpdateBatchConstants(5, 25, sendIntervalMillis: null, 100, 1);

    public void AddUptime() => TimeCorrectionService.Active?.AddUptime(EnteredSeconds);

    public void AddStartUptime() => TimeCorrectionService.Active?.AddStartUptime(EnteredSeconds);

    public void AddLocalTime() => TimeCorrectionService.Active?.AddLocalTime(EnteredSeconds);

    public void AddStartLocalTime() => TimeCorrectionService.Active?.AddStartLocalTime(EnteredSeconds);

    public void AddRemoteTime() => TimeCorrectionService.Active?.AddRemoteTime(EnteredSeconds);

    public void RecalculateTime() => TimeCorrectionService.Active?.Recalculate();

    public void GetFeatureValue()
    {
        ConfigLogger.Log(
            "BalanceFeature " + JsonConvert.SerializeObject(DemoClient.GetFeatureValue<BalanceFeature>(DemoClient.KeyBalanceFeature))
        );
        ConfigLogger.Log("Feature2 " + JsonConvert.SerializeObject(DemoClient.GetFeatureValue<TestFeature2>(DemoClient.KeyFeature2)));
        if (Entered(FeatureKey) is { Length: > 0 } key)
            ConfigLogger.Log($"{key} {DemoClient.GetFeatureValue<Newtonsoft.Json.Linq.JToken>(key)?.ToString(Formatting.None)}");
    }

    public void SetLevel()
    {
        UserAttributes.SetAttribute(UserAttributes.LEVEL, ++_level);
        ShowCounters();
    }

    public void SetGem()
    {
        UserAttributes.SetAttribute("gem_balance", ++_gem);
        ShowCounters();
    }

    public void ClearPrefs()
    {
        Store.DeleteAll();
        DataSaveWrapper.SavePrefsInBackground().Forget();
        ConfigStore.RemoveFeaturesFile();
        ConfigEngine.Destroy();
    }

    public void SetToValueArea(string message)
    {
        _lines.Enqueue(message);
        if (_lines.Count > LinesShown)
            _lines.Dequeue();
        ValueArea?.Text = string.Join('\n', _lines);
    }

    protected override void OnStart()
    {
        ConfigLogger.Written += SetToValueArea;
        InitializeConfig();
        EventCollectorService.Init(
            "veskUserTest",
            "ribbonroom",
            "333",
            "dfvgPjuuHhbuymwepdmSa",
            enabled: true,
            Settings.Get("VeskDemoSecret")
        );
        ShowCounters();
    }

    protected override void OnDestroy() => ConfigLogger.Written -= SetToValueArea;

    private static string Entered(TextField? field) => field?.Text ?? "";

    private static int Number(TextField? field) => int.TryParse(Entered(field), out var number) ? number : 0;

    private void ShowCounters()
    {
        LevelText?.Text = $"level: {_level}";
        GemText?.Text = $"gem: {_gem}";
    }
}
