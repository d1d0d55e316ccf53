// Configuration, language, and what is stored.
public sealed partial class DebugOptions
{
    /// <summary>
    /// The number at the start of each name places the group, because DebugOption.SortOptions
    /// compares group names by ordinal character order: "24-Vesk" comes before "25-DeleteData", and
    /// both before "31-Developer". Two digits are needed, since "9-" would sort after "31-".
    /// </summary>
    private const string Configuration = "24-Vesk",
        DeleteDataGroup = "25-DeleteData",
        Developer = "31-Developer",
        StaticInfo = "32-SetStaticInfo";

    /// <summary>
    /// Changing this switch stores nothing; UpdateVeskInitParameters reads it when pressed.
    /// </summary>
    [Option(Configuration)]
    public bool UseFastApi { get; set; }

    [Option(Configuration)]
    public bool UseDevelopmentEnvironment { get; set; }

    [Option(Configuration)]
    public bool UseQAEnvironment { get; set; }

    /// <summary>
    /// Held in memory until UpdateInstallVersion hands it on.
    /// </summary>
    [Option(Configuration)]
    public string InstallVersion { get; set; } = "";

    /// <summary>Shows off after every start, whatever is stored.</summary>
    [Option(Developer)]
    public bool OpenDeveloperLogs
    {
        get;
        // The assignment yields the new value, so one expression fills the backing field and
        // stores 1 for true or 0 for false. The getter reads the field, not the store.
        set => DataSaveWrapper.SaveInt(JsonUtils.DeveloperLogs, (field = value) ? 1 : 0);
    }

    [Option(Developer)]
    public int CustomInteger { get; set; }

    [Option(Developer)]
    public float CustomFloat1 { get; set; }

    [Option(Developer)]
    public float CustomFloat2 { get; set; }

    /// <summary>
    /// Has no setter, so the panel treats it as a Reading that testers cannot change. It reads the
    /// stored number, while CustomFloat1 holds what was typed in.
    /// </summary>
    [Option(Developer)]
    public float SavedCustomFloat1 => Store.GetFloat(JsonUtils.DebugCustomFloat1);

    [Option(Developer)]
    public float SavedCustomFloat2 => Store.GetFloat(JsonUtils.DebugCustomFloat2);

    /// <summary>A language's code, such as de.</summary>
    [Option(StaticInfo)]
    public string SetLanguage { get; set; } = "";

    [Option(Configuration)]
    public void UpdateInstallVersion() => SaveCheats.ChangeInstallVersion(InstallVersion);

    /// <summary>Takes effect at the next start.</summary>
    [Option(Configuration)]
    public void UpdateVeskInitParameters()
    {
        // Both switches can be on at once, and the development one is tested first. Development
        // and QA on gives ClientKeyDev; both off gives ClientKeyProd.
        var key =
            UseDevelopmentEnvironment ? ConfigClient.ClientKeyDev
            : UseQAEnvironment ? ConfigClient.ClientKeyQA
            : ConfigClient.ClientKeyProd;
        // Each press writes the key and the address together, so a switch that is off overwrites
        // an earlier choice too.
        DataSaveWrapper.SaveString(ConfigClient.PrefsKeyClientKey, key);
        DataSaveWrapper.SaveString(ConfigClient.PrefsKeyApiUrl, UseFastApi ? ConfigClient.DomainRaw : ConfigClient.DomainProxy);
    }

    /// <summary>
    /// Without an engine instance the null adds nothing to the text, and just the prefix is logged.
    /// </summary>
    [Option(Configuration)]
    public void PrintFetchedFeatures() => LogManager.LogToAll("Fetched features " + ConfigEngine.GetInstance()?.FetchedFeatures);

    [Option(DeleteDataGroup)]
    public void DeleteAccountAndClearPrefs() => SaveCheats.DeleteEverything().Forget();

    [Option(DeleteDataGroup)]
    public void DeleteAccount() => SaveCheats.DeleteAccount().Forget();

    [Option(DeleteDataGroup)]
    public void ClearPrefs() => SaveCheats.ClearStore();

    [Option(DeleteDataGroup)]
    public void DeleteVeskLocalSaveConfigData() => SaveCheats.DeleteFetchedConfiguration();

    /// <summary>
    /// Typing a number changes the property alone; this button stores all three. A value left at 0
    /// replaces the stored one with 0.
    /// </summary>
    [Option(Developer)]
    public void SetCustomValues()
    {
        DataSaveWrapper.SaveInt(JsonUtils.DebugCustomInteger, CustomInteger);
        DataSaveWrapper.SaveFloat(JsonUtils.DebugCustomFloat1, CustomFloat1);
        DataSaveWrapper.SaveFloat(JsonUtils.DebugCustomFloat2, CustomFloat2);
    }

    /// <summary>Takes effect at the next start.</summary>
    [Option(StaticInfo)]
    public void UpdateStaticInfo()
    {
        // Both checks come before the save, so a refused entry leaves the stored language as it
        // was.
        if (string.IsNullOrWhiteSpace(SetLanguage))
            throw new CheatRefusedException("Language empty!");
        if (!Localizer.Languages.Contains(SetLanguage))
            throw new CheatRefusedException("Language not supported!");
        DataSaveWrapper.SaveString(Localizer.TesterLanguageKey, SetLanguage);
    }
}

public sealed partial class DebugController
{
    /// <summary>For whoever tries something out: a value that a tester can set without a new build.</summary>
    public static int GetCustomInteger => Store.GetInt(JsonUtils.DebugCustomInteger);

    /// <summary>
    /// Reads the store instead of the panel's property, so a typed number counts here after
    /// SetCustomValues has saved it.
    /// </summary>
    public static float GetCustomFloat1 => Store.GetFloat(JsonUtils.DebugCustomFloat1);

    public static float GetCustomFloat2 => Store.GetFloat(JsonUtils.DebugCustomFloat2);
}
