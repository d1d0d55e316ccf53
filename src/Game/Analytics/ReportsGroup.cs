// How reports look in the log, and what other services might answer.
public sealed partial class DebugOptions
{
    private const string InstalledApps = "66 - Installed Apps",
        MediaSource = "70 - Appsflyer";

    private static AttributionController Attribution =>
        SDKController.Instance?.AttributionController ?? throw new CheatRefusedException("The game has not started yet");

    [Option(Utility)]
    public bool HideFirebaseEvents { get; set; }

    /// <summary>Each value of a report on a line of its own.</summary>
    [Option(Utility)]
    public bool ReformatFirebaseLogs { get; set; } = true;

    [Option(InstalledApps)]
    public void LogInstalledApps() => InstallAppTracker.Log();

    [Option(InstalledApps)]
    public void LogInstalledAppsSimForEditor() => InstallAppTracker.SimEditor();

    [Option(MediaSource)]
    public void SetMediaSourceToApplovin() => Attribution.SetConversionDataOfAd();

    [Option(MediaSource)]
    public void SetMediaSourceToOrganic() => Attribution.SetConversationDataOrganic();
}
