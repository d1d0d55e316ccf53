namespace VevazAzovaz.Startup;

/// <summary>Knows whether the player is reminded to be online. The remote value is stored for the next start.</summary>
public sealed class OnlineLogicController : BaseSubscriber, IEventReceiver<SplashScreenEvent.VeskFeaturesActivated>
{
    public const string VeskOnlineLogicConfigKey = "VeskOnlineLogicConfigKey";

    public static OnlineLogicController? Instance { get; private set; }

    public VeskOnlineLogicConfigModel Config { get; private set; } = null!;

    public void OnEvent(SplashScreenEvent.VeskFeaturesActivated e)
    {
        var remote = Features.OnlineLogic.Value;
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
        Config = JsonUtils.Load<VeskOnlineLogicConfigModel>(VeskOnlineLogicConfigKey) ?? DefaultConfig();
        SaveValuesToLocalPrefs();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Instance = null;
    }

    private static VeskOnlineLogicConfigModel DefaultConfig()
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
        if (!json.Equals(Store.GetString(VeskOnlineLogicConfigKey), StringComparison.OrdinalIgnoreCase))
            DataSaveWrapper.SaveString(VeskOnlineLogicConfigKey, json);
    }
}
