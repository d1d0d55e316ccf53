// Options for configuration, language and saved data.
public sealed partial class DebugOptions
{
    private const string ConfigMenuGroup = "24-Vesk",
        DeleteDataMenuGroup = "25-DeleteData",
        DeveloperMenuGroup = "31-Developer",
        LanguageChoiceMenuGroup = "32-SetStaticInfo";

    /// <summary>
    /// This switch and the two below it only hold a choice. Nothing is saved until
    /// UpdateVeskInitParameters runs.
    /// </summary>
    [Option(ConfigMenuGroup)]
    public bool UseFastApi { get; set; }

    [Option(ConfigMenuGroup)]
    public bool UseDevelopmentEnvironment { get; set; }

    [Option(ConfigMenuGroup)]
    public bool UseQAEnvironment { get; set; }

    [Option(ConfigMenuGroup)]
    public string InstallVersion { get; set; } = "";

    /// <summary>After a start of the game, the panel shows this option as off, even if the saved value is on.</summary>
    [Option(DeveloperMenuGroup)]
    public bool OpenDeveloperLogs
    {
        get;
        set
        {
            // Keeps the value for the panel to show; the getter returns this field and doesn't
            // read the store.
            field = value;
            // The flag is saved as an integer, so whoever reads this key must expect 1 for on and
            // 0 for off.
            KeyValueStoreWriter.SaveInt(LogManager.DeveloperLogsEnabledKey, value ? 1 : 0);
        }
    }

    [Option(DeveloperMenuGroup)]
    public int CustomInteger { get; set; }

    [Option(DeveloperMenuGroup)]
    public float CustomFloat1 { get; set; }

    [Option(DeveloperMenuGroup)]
    public float CustomFloat2 { get; set; }

    /// <summary>
    /// Reads the stored value, while CustomFloat1 holds the entered one. The two can differ until
    /// SetCustomValues runs, and again after a restart, when the entered one is back at 0.
    /// </summary>
    [Option(DeveloperMenuGroup)]
    public float SavedCustomFloat1 => KeyValueStore.GetFloat(DebugPanelController.CustomDebugFloat1Key);

    [Option(DeveloperMenuGroup)]
    public float SavedCustomFloat2 => KeyValueStore.GetFloat(DebugPanelController.CustomDebugFloat2Key);

    /// <summary>The code of the language to switch to, such as "de".</summary>
    [Option(LanguageChoiceMenuGroup)]
    public string SetLanguage { get; set; } = "";

    [Option(ConfigMenuGroup)]
    public void UpdateInstallVersion() => SaveCheats.ChangeInstallVersion(InstallVersion);

    /// <summary>Takes effect at the next start.</summary>
    [Option(ConfigMenuGroup)]
    public void UpdateVeskInitParameters()
    {
        // The development switch wins if both switches are on. With both off the production key is
        // chosen, so pressing the button with untouched switches leads back to production.
        var key =
            UseDevelopmentEnvironment ? ConfigClient.DevClientKey
            : UseQAEnvironment ? ConfigClient.QAClientKey
            : ConfigClient.ProdClientKey;
        // The key and the service address are saved together, so each press replaces both, even if
        // only one switch was changed.
        KeyValueStoreWriter.SaveString(ConfigClient.ClientKeyStoreKey, key);
        KeyValueStoreWriter.SaveString(
            ConfigClient.ServiceUrlStoreKey,
            UseFastApi ? ConfigClient.ServiceUrlBypassingCache : ConfigClient.ServiceCacheUrl
        );
    }

    /// <summary>
    /// Without an engine instance the null adds nothing to the text, and the line ends after
    /// "Fetched features".
    /// </summary>
    [Option(ConfigMenuGroup)]
    public void PrintFetchedFeatures() => LogManager.LogAlways("Fetched features " + RemoteConfigEngine.GetInstance()?.LastFetchReason);

    /// <summary>
    /// The deletion is a task that is not awaited here, so the button can return before the
    /// deletion is done.
    /// </summary>
    [Option(DeleteDataMenuGroup)]
    public void DeleteAccountAndClearPrefs() => SaveCheats.DeleteAccountAndLocalData().FireAndForget();

    [Option(DeleteDataMenuGroup)]
    public void DeleteAccount() => SaveCheats.DeleteAccount().FireAndForget();

    [Option(DeleteDataMenuGroup)]
    public void ClearPrefs() => SaveCheats.ClearStore();

    [Option(DeleteDataMenuGroup)]
    public void DeleteVeskLocalSaveConfigData() => SaveCheats.DeleteFetchedConfiguration();

    /// <summary>
    /// Writes all three values at once. A field left at 0 therefore overwrites its stored value: to
    /// change one number, enter the other two again.
    /// </summary>
    [Option(DeveloperMenuGroup)]
    public void SetCustomValues()
    {
        KeyValueStoreWriter.SaveInt(DebugPanelController.CustomDebugIntegerKey, CustomInteger);
        KeyValueStoreWriter.SaveFloat(DebugPanelController.CustomDebugFloat1Key, CustomFloat1);
        KeyValueStoreWriter.SaveFloat(DebugPanelController.CustomDebugFloat2Key, CustomFloat2);
    }

    /// <summary>Takes effect at the next start.</summary>
    [Option(LanguageChoiceMenuGroup)]
    public void UpdateStaticInfo()
    {
        // Tested before the list of languages, so that an empty field gets its own message. Both
        // refusals come before the save, so a refused entry leaves the stored language as it was.
        if (string.IsNullOrWhiteSpace(SetLanguage))
            throw new CheatRefusedException("Language empty!");
        if (!Localizer.LanguageCodes.Contains(SetLanguage))
            throw new CheatRefusedException("Language not supported!");
        KeyValueStoreWriter.SaveString(Localizer.TesterLanguageStoreKey, SetLanguage);
    }
}

public sealed partial class DebugPanelController
{
    /// <summary>
    /// DebugOptions writes under these keys and the properties below read them. Under a changed
    /// key, values that testers saved before are no longer found.
    /// </summary>
    internal const string CustomDebugIntegerKey = "zq_developer_custom_integer",
        CustomDebugFloat1Key = "zq_developer_custom_float_1",
        CustomDebugFloat2Key = "zq_developer_custom_float_2";

    /// <summary>For experiments: a value that testers can change without a new build.</summary>
    public static int GeneralPurposeDebugInteger => KeyValueStore.GetInt(CustomDebugIntegerKey);

    /// <summary>
    /// Goes to the store at each call, so a value saved with SetCustomValues is seen at the next
    /// read.
    /// </summary>
    public static float GeneralPurposeDebugFloat1 => KeyValueStore.GetFloat(CustomDebugFloat1Key);

    public static float GeneralPurposeDebugFloat2 => KeyValueStore.GetFloat(CustomDebugFloat2Key);
}
