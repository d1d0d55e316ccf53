namespace RibbonRoom;

/// <summary>The main settings: update prompts, the splash image, the backend version and the ad mediation.</summary>
public class MainConfig
{
    public const string AppLovinMediationName = "max";
    public const string AdMobMediationName = "admob";

    public string max_version = "";
    public string force_version = "";
    public string update_desc = "";
    public bool use_concept_splash;
    public string concept_splash = "";
    public int input_block_threshold;
    public bool use_new_leaderboard;
    public string Mediation = "";

    [JsonIgnore]
    public bool UsesAdMobMediation => AdMobMediationName.Equals(Mediation, StringComparison.OrdinalIgnoreCase);

    public bool IsUpdateRequired() => IsNewerThanApp(force_version);

    public bool IsUpdateAvailable() => IsUpdateRequired() || IsNewerThanApp(max_version);

    // Returns true if the version is newer than the app. A mistyped version counts as older, so that it cannot lock players out.
    private static bool IsNewerThanApp(string version) =>
        Version.TryParse(version, out _) && GeneralUtils.CompareAppVersions(App.Version, version) < 0;
}
