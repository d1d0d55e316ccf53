namespace Engine;

/// <summary>
/// URLs, keys and switches of an installation from <c>content/settings.json</c>. Environment variables named RIBBONROOM_Name override them.
/// </summary>
public static class Settings
{
    private static readonly Lazy<Dictionary<string, string>> BuiltInValues = new(() =>
        Assets.ReadJson<Dictionary<string, string>>("settings.json")
    );

    /// <summary>Values from tests and command lines, which override all others.</summary>
    public static Dictionary<string, string> OverriddenValues { get; } = [];

    public static string Get(string name, string defaultValue = "") =>
        OverriddenValues.GetValueOrDefault(name)
        ?? Environment.GetEnvironmentVariable("RIBBONROOM_" + name)
        ?? BuiltInValues.Value.GetValueOrDefault(name)
        ?? defaultValue;
}
