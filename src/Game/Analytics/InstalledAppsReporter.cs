namespace RibbonRoom;

/// <summary>
/// Reports which apps are installed. On a computer, every app is reported as not installed, to protect the player's privacy.
/// </summary>
public static class InstalledAppsReporter
{
    public static void ReportInstalledApps()
    {
        if (EventBus<AnalyticsEvents.InstalledAppsFound>.HasReceivers)
            RaiseInstalledAppsFound(GetInstalledStateOfEachApp(() => false));
    }

    public static void LogInstalledApps() => LogInstalledApps(GetInstalledStateOfEachApp(() => false));

    /// <summary>For testers: reports random apps as installed.</summary>
    public static void ReportFakeInstalledApps()
    {
        var apps = GetInstalledStateOfEachApp(() => Random.Shared.Next(2) == 0);
        LogInstalledApps(apps);
        RaiseInstalledAppsFound(apps);
    }

    private static Dictionary<string, bool> GetInstalledStateOfEachApp(Func<bool> getInstalledState) =>
        Assets
            .ReadJson<ReportedAppCodes>("defaults/default_install_app_tracker.json")
            .CodedNames.ToDictionary(code => code, _ => getInstalledState());

    private static void RaiseInstalledAppsFound(Dictionary<string, bool> installedStateByAppCode) =>
        EventBus<AnalyticsEvents.InstalledAppsFound>.Raise(new(installedStateByAppCode));

    private static void LogInstalledApps(Dictionary<string, bool> installedStateByAppCode) =>
        LogManager.LogAlways(
            $"Install App Tracker: {(installedStateByAppCode.Count == 0 ? "no app is asked for" : string.Concat(installedStateByAppCode.Select(app => $"\n  {app.Key} => {app.Value}")))}"
        );

    /// <summary>The apps to check, as the short codes that are used in the report.</summary>
    internal sealed class ReportedAppCodes
    {
        public List<string> CodedNames = [];
    }
}
