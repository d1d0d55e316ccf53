namespace Engine;

/// <summary>Addresses, keys and switches of an installation: <c>content/settings.json</c>, overruled by RIBBONROOM_Name in the environment.</summary>
public static class Settings
{
    private static readonly Lazy<Dictionary<string, string>> BuiltInValues = new(() =>
        Assets.ReadJson<Dictionary<string, string>>("settings.json")
    );

    /// <summary>For tests and command lines; wins over everything.</summary>
    public static Dictionary<string, string> Overrides { get; } = [];

    public static string Get(string name, string defaultValue = "") =>
        Overrides.GetValueOrDefault(name)
        ?? Environment.GetEnvironmentVariable("RIBBONROOM_" + name)
        ?? BuiltInValues.Value.GetValueOrDefault(name)
        ?? defaultValue;
}
