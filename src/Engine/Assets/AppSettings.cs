namespace Engine;

/// <summary>
/// URLs, keys and switches of an installation from <c>content/settings.json</c>. Environment variables named RIBBONROOM_Name override them.
/// </summary>
public static class AppSettings
{
    private static readonly Lazy<Dictionary<string, string>> ValuesFromSettingsFile = new(() =>
        Assets.ReadJson<Dictionary<string, string>>("settings.json")
    );

    /// <summary>Values from tests and command lines, which override all others.</summary>
    public static Dictionary<string, string> OverridingValues { get; } = [];

    public static string Get(string name, string defaultValue = "") =>
        OverridingValues.GetValueOrDefault(name)
        ?? Environment.GetEnvironmentVariable("RIBBONROOM_" + name)
        ?? ValuesFromSettingsFile.Value.GetValueOrDefault(name)
        ?? defaultValue;
}
