public sealed partial class DebugOptions
{
    private const string InstalledAppsMenuGroup = "66 - Installed Apps",
        AdAttributionMenuGroup = "70 - Appsflyer";

    /// <summary>
    /// Looked up on each access, so the commands that use it are refused until the controller
    /// exists, and work afterwards without reopening anything.
    /// </summary>
    private static AdAttributionController AttributionController =>
        AdsAndAnalyticsController.Instance?.AttributionController ?? throw new CheatRefusedException("The game has not started yet");

    /// <summary>
    /// Affects only the log. SendReportNow reads it for each report and still sends the report to
    /// the service when it is true.
    /// </summary>
    [Option(UtilityMenuGroup)]
    public bool HideFirebaseEvents { get; set; }

    /// <summary>True if each value of a report is logged on its own line.</summary>
    [Option(UtilityMenuGroup)]
    public bool ReformatFirebaseLogs { get; set; } = true;

    [Option(InstalledAppsMenuGroup)]
    public void LogInstalledApps() => InstalledAppsReporter.LogInstalledApps();

    [Option(InstalledAppsMenuGroup)]
    public void LogInstalledAppsSimForEditor() => InstalledAppsReporter.ReportFakeInstalledApps();

    [Option(AdAttributionMenuGroup)]
    public void SetMediaSourceToApplovin() => AttributionController.SimulateInstallFromAd();

    [Option(AdAttributionMenuGroup)]
    public void SetMediaSourceToOrganic() => AttributionController.SimulateInstallWithoutAd();
}
