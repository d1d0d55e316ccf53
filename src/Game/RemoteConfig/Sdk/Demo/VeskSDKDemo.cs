/*
 * Drives the SDK by hand and shows its log on screen. OnStart hooks SetToValueArea to the logger,
 * sets up the SDK through DemoClient and starts the event collector; after that each public method
 * is one operation that takes its input from the text fields. Results come back mostly as log
 * lines, which end up in ValueArea. Calls that need an SDK instance or an active time service do
 * nothing while there is none.
 */
using VeskSDK.Demo.DemoModels;

namespace VeskSDK.Demo;

/// <summary>A test bench for the SDK: each operation is meant for a button, and reads the fields beside it.</summary>
public class VeskSDKDemo : Component
{
    /// <summary>
    /// Counts messages, not rows: a message with line breaks takes one place and several rows.
    /// </summary>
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

    /// <summary>
    /// The three fields add up: 30 seconds, 2 minutes and 1 hour give 30 + 120 + 3600 = 3750. A
    /// negative entry is accepted and lowers the sum.
    /// </summary>
    private int EnteredSeconds => Number(SecondsValue) + 60 * Number(MinutesValue) + 3600 * Number(HoursValue);

    public void InitializeVesk() => DemoClient.InitializeVesk();

    public void FetchFeatures() => DemoClient.FetchFeatures(false);

    public void FetchFeaturesOptimized() => DemoClient.FetchFeaturesOptimized(false);

    public void FetchAndActivateFeatures() => DemoClient.FetchFeatures(true);

    public void FetchAndActivateFeaturesOptimized() => DemoClient.FetchFeaturesOptimized(true);

    public void ActivateFeatures() => Vesk.GetInstance()?.ActivateFeatures(true);

    public void AddAttribute() => VeskAttribute.SetAttribute(Entered(AttributeKey), Entered(AttributeValue));

    public void RemovAttribute() => VeskAttribute.RemoveAttribute(Entered(AttributeKey));

    public void SetUserProperty() => EventCollectorService.SetUserProperty(Entered(UserPropertyKey), Entered(UserPropertyValue));

    public void SetSessionProperty() =>
        EventCollectorService.SetSessionProperty(Entered(SessionPropertyKey), Entered(SessionPropertyValue));

    public void LogEvent() => EventCollectorService.LogEvent("test_event", [new("test", "event"), new("event_ts", "tsts")]);

    public void LogCriticalEvent() =>
        EventCollectorService.LogEvent("critical_event", [new("test", "critical"), new("event_ts", "tsts")], true);

    public void UpdateBatchConstants() => EventCollectorService.UpdateBatchConstants(5, 25, null, 100, 1);

    public void AddUptime() => TimeCorrectionService.Active?.AddUptime(EnteredSeconds);

    public void AddStartUptime() => TimeCorrectionService.Active?.AddStartUptime(EnteredSeconds);

    public void AddLocalTime() => TimeCorrectionService.Active?.AddLocalTime(EnteredSeconds);

    public void AddStartLocalTime() => TimeCorrectionService.Active?.AddStartLocalTime(EnteredSeconds);

    public void AddRemoteTime() => TimeCorrectionService.Active?.AddRemoteTime(EnteredSeconds);

    public void RecalculateTime() => TimeCorrectionService.Active?.Recalculate();

    public void GetFeatureValue()
    {
        VeskLogger.Log(
            "BalanceFeature " + JsonConvert.SerializeObject(DemoClient.GetFeatureValue<BalanceFeature>(DemoClient.KeyBalanceFeature))
        );
        VeskLogger.Log("Feature2 " + JsonConvert.SerializeObject(DemoClient.GetFeatureValue<TestFeature2>(DemoClient.KeyFeature2)));
        // An empty key field skips this step. Reading the value as a JToken lets it print a
        // feature of any shape, and a null value leaves nothing after the key.
        if (Entered(FeatureKey) is { Length: > 0 } key)
            VeskLogger.Log($"{key} {DemoClient.GetFeatureValue<Newtonsoft.Json.Linq.JToken>(key)?.ToString(Formatting.None)}");
    }

    /// <summary>
    /// The counter starts at 0 and is raised before it is sent, so the first press sends 1,
    /// although the setup had set the level to 20.
    /// </summary>
    public void SetLevel()
    {
        VeskAttribute.SetAttribute(VeskAttribute.LEVEL, ++_level);
        ShowCounters();
    }

    public void SetGem()
    {
        VeskAttribute.SetAttribute("gem_balance", ++_gem);
        ShowCounters();
    }

    /// <summary>
    /// Destroys the instance as well, so fetching and activating do nothing until InitializeVesk is
    /// called again. The counters and the shown lines are kept.
    /// </summary>
    public void ClearPrefs()
    {
        Store.DeleteAll();
        VeskDataSaveWrapper.SavePrefs();
        VeskDataSaveWrapper.RemoveFeaturesFile();
        Vesk.Destroy();
    }

    /// <summary>
    /// Each call adds one message and drops at most one, so the 17th pushes out the first. The
    /// queue is kept even without a label to show it.
    /// </summary>
    public void SetToValueArea(string message)
    {
        _lines.Enqueue(message);
        if (_lines.Count > LinesShown)
            _lines.Dequeue();
        ValueArea?.Text = string.Join('\n', _lines);
    }

    protected override void OnStart()
    {
        // Subscribed before the setup, so that the setup's own messages reach the screen.
        VeskLogger.Written += SetToValueArea;
        InitializeVesk();
        EventCollectorService.Init("veskUserTest", "ribbonroom", "333", "dfvgPjuuHhbuymwepdmSa", true, Settings.Get("VeskDemoSecret"));
        ShowCounters();
    }

    /// <summary>
    /// The logger's event is static and would otherwise keep this component alive and go on calling
    /// it after its end.
    /// </summary>
    protected override void OnDestroy() => VeskLogger.Written -= SetToValueArea;

    private static string Entered(TextField? field) => field?.Text ?? "";

    /// <summary>
    /// A missing field, an empty one, or text that is no int counts as 0, so the time fields need
    /// not all be filled.
    /// </summary>
    private static int Number(TextField? field) => int.TryParse(Entered(field), out var number) ? number : 0;

    private void ShowCounters()
    {
        LevelText?.Text = $"level: {_level}";
        GemText?.Text = $"gem: {_gem}";
    }
}
