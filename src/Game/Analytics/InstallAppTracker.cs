namespace RibbonRoom;

/// <summary>
/// Answers which other apps are on the device. On a computer none counts as installed: what else its owner has is nobody's business.
/// </summary>
public static class InstallAppTracker
{
    public static void Track()
    {
        if (EventBus<ReportEvent.InstalledApps>.IsHeard)
            Report(Check(() => false));
    }

    public static void Log() => Log(Check(() => false));

    /// <summary>For testers of the report: some of the apps are there, by chance.</summary>
    public static void SimEditor()
    {
        var apps = Check(() => Random.Shared.Next(2) == 0);
        Log(apps);
        Report(apps);
    }

    private static Dictionary<string, bool> Check(Func<bool> isInstalled) =>
        Assets.Json<Model>("defaults/default_install_app_tracker.json").CodedNames.ToDictionary(code => code, _ => isInstalled());

    private static void Report(Dictionary<string, bool> apps) => EventBus<ReportEvent.InstalledApps>.Raise(new(apps));

    private static void Log(Dictionary<string, bool> apps) =>
        LogManager.LogToAll(
            $"Install App Tracker: {(apps.Count == 0 ? "no app is asked for" : string.Concat(apps.Select(app => $"\n  {app.Key} => {app.Value}")))}"
        );

    /// <summary>The apps that are asked for, by the short codes that stand for them in the report.</summary>
    private sealed class Model
    {
        public List<string> CodedNames = [];
    }
}
