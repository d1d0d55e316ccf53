// Options for configuration, language and saved data.
public sealed partial class DebugOptions
{
    /// <summary>
    /// One name per group, used by entry fields and buttons alike, so that a renamed group stays
    /// together.
    /// </summary>
    private const string ConfigGroup = "24-Vesk",
        DeleteDataGroup = "25-DeleteData",
        DeveloperGroup = "31-Developer",
        StaticInfoGroup = "32-SetStaticInfo";

    [Option(ConfigGroup)]
    public bool UseFastApi { get; set; }

    /// <summary>
    /// Takes precedence over UseQAEnvironment; turning on both has the same effect as this one
    /// alone.
    /// </summary>
    [Option(ConfigGroup)]
    public bool UseDevelopmentEnvironment { get; set; }

    [Option(ConfigGroup)]
    public bool UseQAEnvironment { get; set; }

    [Option(ConfigGroup)]
    public string InstallVersion { get; set; } = "";

    /// <summary>After a start, the option is always shown as off, even if the saved value is on.</summary>
    [Option(DeveloperGroup)]
    public bool OpenDeveloperLogs
    {
        get;
        set
        {
            // The setter does two things: this line updates what the panel shows, and the next one
            // makes the choice outlast the session.
            field = value;
            // Stored as 1 or 0, so a reader of the key has to ask for an integer.
            DataSaveWrapper.SaveInt(JsonUtils.DeveloperLogsKey, value ? 1 : 0);
        }
    }

    [Option(DeveloperGroup)]
    public int CustomInteger { get; set; }

    [Option(DeveloperGroup)]
    public float CustomFloat1 { get; set; }

    [Option(DeveloperGroup)]
    public float CustomFloat2 { get; set; }

    /// <summary>
    /// Lets a tester check what is really stored. If 1.5 is typed into CustomFloat1, this still
    /// shows the old number until SetCustomValues is pressed.
    /// </summary>
    [Option(DeveloperGroup)]
    public float SavedCustomFloat1 => Store.GetFloat(JsonUtils.CustomFloat1Key);

    [Option(DeveloperGroup)]
    public float SavedCustomFloat2 => Store.GetFloat(JsonUtils.CustomFloat2Key);

    /// <summary>A language code such as "de".</summary>
    [Option(StaticInfoGroup)]
    public string SetLanguage { get; set; } = "";

    /// <summary>
    /// Hands over the text as entered, which is an empty string if the field was never filled.
    /// </summary>
    [Option(ConfigGroup)]
    public void UpdateInstallVersion() => SaveCheats.ChangeInstallVersion(InstallVersion);

    /// <summary>Takes effect at the next start.</summary>
    [Option(ConfigGroup)]
    public void UpdateVeskInitParameters()
    {
        // Read from top to bottom: development, then QA, then production as the fallback. With
        // only the QA switch on, the QA key is chosen.
        var key =
            UseDevelopmentEnvironment ? ConfigClient.ClientKeyDev
            : UseQAEnvironment ? ConfigClient.ClientKeyQA
            : ConfigClient.ClientKeyProd;
        DataSaveWrapper.SaveString(ConfigClient.ClientKeyStoreKey, key);
        // Depends on UseFastApi alone, so either address can be combined with any of the three
        // keys.
        DataSaveWrapper.SaveString(
            ConfigClient.ServiceUrlStoreKey,
            UseFastApi ? ConfigClient.DirectServiceUrl : ConfigClient.CachedServiceUrl
        );
    }

    /// <summary>
    /// The engine may not exist yet; the text is then logged without a decision at its end.
    /// </summary>
    [Option(ConfigGroup)]
    public void PrintFetchedFeatures() => LogManager.LogAlways("Fetched features " + ConfigEngine.GetInstance()?.LastFetchDecision);

    [Option(DeleteDataGroup)]
    public void DeleteAccountAndClearPrefs() => SaveCheats.DeleteAccountAndLocalData().FireAndForget();

    /// <summary>
    /// Starts the task and doesn't wait for it, so a return from this method doesn't mean that the
    /// account is gone.
    /// </summary>
    [Option(DeleteDataGroup)]
    public void DeleteAccount() => SaveCheats.DeleteAccount().FireAndForget();

    [Option(DeleteDataGroup)]
    public void ClearPrefs() => SaveCheats.ClearStore();

    [Option(DeleteDataGroup)]
    public void DeleteVeskLocalSaveConfigData() => SaveCheats.DeleteFetchedConfiguration();

    /// <summary>
    /// Saves the three fields together, including untouched ones. Entering only CustomFloat2 = 2
    /// and pressing this sets the other two stored values to 0.
    /// </summary>
    [Option(DeveloperGroup)]
    public void SetCustomValues()
    {
        DataSaveWrapper.SaveInt(JsonUtils.CustomIntegerKey, CustomInteger);
        DataSaveWrapper.SaveFloat(JsonUtils.CustomFloat1Key, CustomFloat1);
        DataSaveWrapper.SaveFloat(JsonUtils.CustomFloat2Key, CustomFloat2);
    }

    /// <summary>Takes effect at the next start.</summary>
    [Option(StaticInfoGroup)]
    public void UpdateStaticInfo()
    {
        // Catches null, an empty text and mere spaces, and names the cause more exactly than the
        // next check would.
        if (string.IsNullOrWhiteSpace(SetLanguage))
            throw new CheatRefusedException("Language empty!");
        // Only codes from the Localizer's own list get past this point, so an unknown code never
        // reaches the store through this option.
        if (!Localizer.LanguageCodes.Contains(SetLanguage))
            throw new CheatRefusedException("Language not supported!");
        DataSaveWrapper.SaveString(Localizer.TesterLanguageKey, SetLanguage);
    }
}

public sealed partial class DebugController
{
    /// <summary>For experiments: a value that testers can change without a new build.</summary>
    public static int CustomInteger => Store.GetInt(JsonUtils.CustomIntegerKey);

    /// <summary>
    /// Reads the key that DebugOptions.SetCustomValues writes, and does so at each call, so a new
    /// value needs no restart to be seen here.
    /// </summary>
    public static float CustomFloat1 => Store.GetFloat(JsonUtils.CustomFloat1Key);

    public static float CustomFloat2 => Store.GetFloat(JsonUtils.CustomFloat2Key);
}
