// Options for reports in the log, and for simulated responses of other services.
public sealed partial class DebugOptions
{
    private const string InstalledAppsGroup = "66 - Installed Apps",
        MediaSourceGroup = "70 - Appsflyer";

    private static AttributionController Attribution =>
        SDKController.Instance?.AttributionController ?? throw new CheatRefusedException("The game has not started yet");

    [Option(UtilityGroup)]
    public bool HideFirebaseEvents { get; set; }

    /// <summary>True if each value of a report is logged on its own line.</summary>
    [Option(UtilityGroup)]
    public bool ReformatFirebaseLogs { get; set; } = true;

    [Option(InstalledAppsGroup)]
    public void LogInstalledApps() => InstalledAppsReporter.LogInstalledApps();

    [Option(InstalledAppsGroup)]
    public void LogInstalledAppsSimForEditor() => InstalledAppsReporter.SimulateInstalledApps();

    [Option(MediaSourceGroup)]
    public void SetMediaSourceToApplovin() => Attribution.SimulateAdConversion();

    [Option(MediaSourceGroup)]
    public void SetMediaSourceToOrganic() => Attribution.SimulateOrganicConversion();
}
