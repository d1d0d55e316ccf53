using System.Text;

namespace ConfigSdk;

/// <summary>The SDK's clock and Base64 encoding, and the sources from which configs get their values.</summary>
public static class ConfigUtils
{
    public const string UnknownValueSourceName = "unknownFeature";
    public const string ExperimentValueSourceName = "experiment";
    public const string ForcedValueSourceName = "force";
    public const string DefaultValueSourceName = "defaultValue";

    /// <summary>Returns the device's time in Unix milliseconds. It ignores the time offset that testers can set in the game.</summary>
    public static long GetDeviceTimeMs() => new DateTimeOffset(Device.UtcNow).ToUnixTimeMilliseconds();

    public static string Base64Encode(string plainText) => Convert.ToBase64String(Encoding.UTF8.GetBytes(plainText));

    public static string Base64Decode(string base64EncodedData) => Encoding.UTF8.GetString(Convert.FromBase64String(base64EncodedData));

    /// <summary>Returns the size of a text in memory.</summary>
    public static double GetTextSizeInMegabytes(string? text) => text is null ? 0 : (2.0 * text.Length + 22) / (1024 * 1024);

    /// <summary>A change of the source from which a config gets its value.</summary>
    public sealed record ConfigValueSourceChange(string FeatureKey, string RuleOrExperimentName, string Source);
}
