using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The value that a remote config has for this user until the game is closed.</summary>
public sealed class ActivatedConfigValue
{
    public JToken? Value;

    /// <summary>Stored when the value is read for the first time.</summary>
    public object? ConvertedValue;

    /// <summary>True if the default value is only used because the service's value is missing or cannot be read.</summary>
    public bool IsServerValueUnavailable;
}
