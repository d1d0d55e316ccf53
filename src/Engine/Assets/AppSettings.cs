namespace Engine;

/// <summary>
/// The settings of an installation, such as URLs, keys and switches, from <c>content/settings.json</c>. The environment variable
/// RIBBONROOM_Name overrides the setting Name.
/// </summary>
public static class AppSettings
{
    private static readonly Lazy<Dictionary<string, string>> ValuesFromSettingsFile = new(() =>
        Assets.ReadJson<Dictionary<string, string>>("settings.json")
    );

    /// <summary>Settings from tests and command lines. They override the settings file and the environment variables.</summary>
    public static Dictionary<string, string> OverridingValues { get; } = [];

    public static string Get(string name, string defaultValue = "") =>
        OverridingValues.GetValueOrDefault(name)
        ?? Environment.GetEnvironmentVariable("RIBBONROOM_" + name)
        ?? ValuesFromSettingsFile.Value.GetValueOrDefault(name)
        ?? defaultValue;
}
