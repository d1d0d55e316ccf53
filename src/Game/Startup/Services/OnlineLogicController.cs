/*
 * Loads the stored config in OnCreate, or builds a default, and makes itself reachable through
 * Instance. When the remote features are activated, OnEvent copies their values into the same
 * Config object, so code that holds a reference to it sees the change at once. Both paths save the
 * result, which the next OnCreate then loads.
 */
namespace RibbonRoom;

/// <summary>Knows whether the player is reminded to be online. The remote value is stored for the next start.</summary>
public sealed class OnlineLogicController : BaseSubscriber, IEventReceiver<SplashScreenEvent.FeaturesActivated>
{
    public const string OnlineLogicConfigKey = "VeskOnlineLogicConfigKey";

    public static OnlineLogicController? Instance { get; private set; }

    public OnlineLogicConfigModel Config { get; private set; } = null!;

    public void OnEvent(SplashScreenEvent.FeaturesActivated e)
    {
        var remote = RemoteFeatures.OnlineLogic.Value;
        // Without a status text the remote value counts as absent, and the loaded or default
        // config stays in force.
        if (remote is not { OnlineLogicStatus.Length: > 0 })
            return;
        Config.CopyValuesFrom(remote);
        SaveValuesToLocalPrefs();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Instance = this;
        Node.Persistent = true;
        Config = JsonUtils.Load<OnlineLogicConfigModel>(OnlineLogicConfigKey) ?? DefaultConfig();
        SaveValuesToLocalPrefs();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // Instance is null from here until another controller runs OnCreate, so readers must
        // expect null.
        Instance = null;
    }

    private static OnlineLogicConfigModel DefaultConfig()
    {
        var isActive = OnlineLogicAbController.OnlineLogicAbGroupValue < 0;
        var status = isActive ? "active" : "inactive";
        return new()
        {
            IsOnlineLogicActive = isActive,
            OnlineLogicStatus = status,
            PopupShowIntervalSeconds = 120,
        };
    }

    private void SaveValuesToLocalPrefs()
    {
        var json = JsonUtils.ForceSerializeToJson(Config);
        // Writes only if the JSON differs from the stored text by more than letter case.
        if (!json.Equals(Store.GetString(OnlineLogicConfigKey), StringComparison.OrdinalIgnoreCase))
            DataSaveWrapper.SaveString(OnlineLogicConfigKey, json);
    }
}
