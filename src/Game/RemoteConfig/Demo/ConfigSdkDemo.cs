namespace RibbonRoom;

/// <summary>A test page for the config SDK. Each method belongs to a button and reads the text fields next to it.</summary>
public class ConfigSdkDemo : Component
{
    private const int MaxShownLines = 16;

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
    private int _gemCount;

    private int EnteredSeconds => GetNumber(SecondsValue) + 60 * GetNumber(MinutesValue) + 3600 * GetNumber(HoursValue);

    public void InitializeConfig() => DemoClient.InitializeConfig();

    public void FetchFeatures() => DemoClient.FetchFeatures(activateDirectly: false);

    public void FetchChangedFeatures() => DemoClient.FetchChangedFeatures(activateDirectly: false);

    public void FetchAndActivateFeatures() => DemoClient.FetchFeatures(activateDirectly: true);

    public void FetchAndActivateChangedFeatures() => DemoClient.FetchChangedFeatures(activateDirectly: true);

    public void ActivateFeatures() => ConfigEngine.GetInstance()?.ActivateFeatures(printFeatures: true);

    public void AddAttribute() => UserAttributes.SetAttribute(GetText(AttributeKey), GetText(AttributeValue));

    public void RemoveAttribute() => UserAttributes.RemoveAttribute(GetText(AttributeKey));

    public void SetUserProperty() => EventCollectorService.SetUserProperty(GetText(UserPropertyKey), GetText(UserPropertyValue));

    public void SetSessionProperty() =>
        EventCollectorService.SetSessionProperty(GetText(SessionPropertyKey), GetText(SessionPropertyValue));

    public void LogEvent() => EventCollectorService.LogEvent("test_event", [new("test", "event"), new("event_ts", "tsts")]);

    public void LogCriticalEvent() =>
        EventCollectorService.LogEvent("critical_event", [new("test", "critical"), new("event_ts", "tsts")], isCritical: true);

    public void UpdateBatchLimits() => EventCollectorService.UpdateBatchLimits(5, 25, sendIntervalMillis: null, 100, 1);

    public void AddUptime() => TimeCorrectionService.ActiveHandler?.AddUptime(EnteredSeconds);

    public void AddStartUptime() => TimeCorrectionService.ActiveHandler?.AddStartUptime(EnteredSeconds);

    public void AddLocalTime() => TimeCorrectionService.ActiveHandler?.AddLocalTime(EnteredSeconds);

    public void AddStartLocalTime() => TimeCorrectionService.ActiveHandler?.AddStartLocalTime(EnteredSeconds);

    public void AddRemoteTime() => TimeCorrectionService.ActiveHandler?.AddRemoteTime(EnteredSeconds);

    public void RecalculateTime() => TimeCorrectionService.ActiveHandler?.RecalculateTime();

    public void GetFeatureValue()
    {
        ConfigLogger.Log(
            "BalanceFeature " + JsonConvert.SerializeObject(DemoClient.GetFeatureValue<BalanceFeature>(DemoClient.KeyBalanceFeature))
        );
        ConfigLogger.Log("Feature2 " + JsonConvert.SerializeObject(DemoClient.GetFeatureValue<TestFeature2>(DemoClient.KeyFeature2)));
        if (GetText(FeatureKey) is { Length: > 0 } key)
            ConfigLogger.Log($"{key} {DemoClient.GetFeatureValue<Newtonsoft.Json.Linq.JToken>(key)?.ToString(Formatting.None)}");
    }

    public void IncreaseLevel()
    {
        _level++;
        UserAttributes.SetAttribute(UserAttributes.LEVEL, _level);
        ShowCounters();
    }

    public void IncreaseGems()
    {
        _gemCount++;
        UserAttributes.SetAttribute("gem_balance", _gemCount);
        ShowCounters();
    }

    public void DeleteSavedData()
    {
        Store.DeleteAll();
        DataSaveWrapper.FlushStoreInBackground().FireAndForget();
        ConfigStore.DeleteCacheFile();
        ConfigEngine.Destroy();
    }

    public void ShowLogMessage(string message)
    {
        _lines.Enqueue(message);
        if (_lines.Count > MaxShownLines)
            _lines.Dequeue();
        ValueArea?.Text = string.Join('\n', _lines);
    }

    protected override void OnStart()
    {
        ConfigLogger.MessageLogged += ShowLogMessage;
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

    protected override void OnDestroy() => ConfigLogger.MessageLogged -= ShowLogMessage;

    private static string GetText(TextField? field) => field?.Text ?? "";

    private static int GetNumber(TextField? field) => int.TryParse(GetText(field), out var number) ? number : 0;

    private void ShowCounters()
    {
        LevelText?.Text = $"level: {_level}";
        GemText?.Text = $"gem: {_gemCount}";
    }
}
