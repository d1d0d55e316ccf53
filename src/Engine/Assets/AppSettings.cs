namespace Engine;

/// <summary>
/// The settings of an installation from <c>content/settings.json</c>. The environment variable <c>RIBBONROOM_X</c> overrides the setting
/// <c>X</c>.
/// </summary>
public static class AppSettings
{
    private static readonly Lazy<Dictionary<string, string>> SettingsFromFileByName = new(() =>
        Assets.ReadJson<Dictionary<string, string>>("settings.json")
    );

    /// <summary>Settings from tests and command lines. They override the settings file and the environment variables.</summary>
    public static Dictionary<string, string> SettingOverridesByName { get; } = [];

    public static string Get(string settingName, string defaultValue = "") =>
        SettingOverridesByName.GetValueOrDefault(settingName)
        ?? Environment.GetEnvironmentVariable(App.EnvironmentVariablePrefix + settingName)
        ?? SettingsFromFileByName.Value.GetValueOrDefault(settingName)
        ?? defaultValue;
}
