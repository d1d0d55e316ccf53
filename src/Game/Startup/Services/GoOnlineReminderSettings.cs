/*
 * Keeps the reminder config of the current game in memory and in the key-value store. OnCreate
 * loads the stored config or builds a default, and OnEvent overwrites its fields when the remote
 * config is activated; both then call SaveConfig. NoConnectionPopup reads Config through Instance
 * and works on its own copy, so values that arrive after it has copied them do not affect it.
 */
namespace RibbonRoom;

/// <summary>
/// Holds the config of the reminder to go online. The remote config arrives too late for the current start of the game, so it is saved for
/// the next one.
/// </summary>
public sealed class GoOnlineReminderSettings : GameComponent, IEventReceiver<SplashScreenEvents.RemoteConfigActivated>
{
    public const string OnlineReminderConfigKey = "VeskOnlineLogicConfigKey";

    private static readonly PerGame<GoOnlineReminderSettings?> CurrentInstance = new(static () => null);

    public static GoOnlineReminderSettings? Instance
    {
        get => CurrentInstance.Value;
        private set => CurrentInstance.Value = value;
    }

    public OnlineReminderConfig Config { get; private set; } = null!;

    public void OnEvent(SplashScreenEvents.RemoteConfigActivated e)
    {
        var remote = RemoteFeatures.GoOnlineReminder.Value;
        // A missing remote value, or one with a null or empty status, leaves both the current
        // config and the stored one as they are.
        if (remote is not { OnlineLogicStatus.Length: > 0 })
            return;
        // The active flag is derived from the status text and not taken from the remote flag:
        // "Active" gives true, "inactive" gives false.
        Config.CopyValuesFrom(remote);
        SaveConfig();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Instance = this;
        Node.SurvivesSceneChange = true;
        Config = StoredSaves.LoadSave<OnlineReminderConfig>(OnlineReminderConfigKey) ?? CreateDefaultConfig();
        SaveConfig();
    }

    private static OnlineReminderConfig CreateDefaultConfig()
    {
        var isActive = RandomValueForExperiments.SavedValue < 0;
        var status = isActive ? "active" : "inactive";
        return new()
        {
            IsOnlineLogicActive = isActive,
            OnlineLogicStatus = status,
            PopupShowIntervalSeconds = 120,
        };
    }

    private void SaveConfig()
    {
        var json = JsonUtils.SerializeWithRetries(Config);
        // Skips the write if the stored text already matches, ignoring case, as when a start loads
        // a config and changes nothing.
        if (!json.Equals(KeyValueStore.GetString(OnlineReminderConfigKey), StringComparison.OrdinalIgnoreCase))
            KeyValueStoreWriter.SaveString(OnlineReminderConfigKey, json);
    }
}
