namespace VevazAzovaz.Startup;

/// <summary>Knows whether the player is reminded to be online. The remote value is stored, to hold from the next start's first frame.</summary>
public sealed class OnlineLogicController : BaseSubscriber, IEventReceiver<SplashScreenEvent.VeskFeaturesActivated>
{
    public const string VeskOnlineLogicConfigKey = "VeskOnlineLogicConfigKey";

    public static OnlineLogicController? Instance { get; private set; }

    public VeskOnlineLogicConfigModel Config { get; private set; } = null!;

    public void OnEvent(SplashScreenEvent.VeskFeaturesActivated e)
    {
        if (VeskClient.GetFeatureValue<VeskOnlineLogicConfigModel>(Features.KeyOnlineLogicConfig) is not { OnlineLogicStatus.Length: > 0 } remote)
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
        return new() { IsOnlineLogicActive = isActive, OnlineLogicStatus = isActive ? "active" : "inactive", PopupShowIntervalSeconds = 120 };
    }

    private void SaveValuesToLocalPrefs()
    {
        var json = JsonUtils.ForceSerializeToJson(Config);
        if (!json.Equals(JsonUtils.GetString(VeskOnlineLogicConfigKey), StringComparison.OrdinalIgnoreCase))
            JsonUtils.SaveString(VeskOnlineLogicConfigKey, json, true);
    }
}
