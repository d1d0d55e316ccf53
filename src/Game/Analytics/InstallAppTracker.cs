namespace VevazAzovaz.Analytics;

/// <summary>
/// Answers which other apps are on the device. On a computer none counts as installed: what else its owner has is nobody's business.
/// </summary>
public static class InstallAppTracker
{
    public static void Track()
    {
        var asked = Assets.Json<Model>("defaults/default_install_app_tracker.json");
        EventBus<FirebaseEvent.InstalledApps>.Raise(new(asked.CodedNames.ToDictionary(code => code, _ => false)));
    }

    /// <summary>The apps that are asked for, by the short codes that stand for them in the report.</summary>
    private sealed class Model
    {
        public List<string> CodedNames = [];
    }
}
