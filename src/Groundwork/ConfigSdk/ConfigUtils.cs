using System.Text;
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The SDK's clock and the records it hands to the host's tracking callbacks.</summary>
public static class ConfigUtils
{
    public const string FeatureSourceUnknown = "unknownFeature";
    public const string FeatureSourceExperiment = "experiment";
    public const string FeatureSourceForce = "force";
    public const string FeatureSourceDefaultValue = "defaultValue";

    /// <summary>The device's own UTC time, free of any offset that the host adds for testing.</summary>
    public static long GetDeviceTimeMs() => new DateTimeOffset(Device.UtcNow).ToUnixTimeMilliseconds();

    public static string Base64Encode(string plainText) => Convert.ToBase64String(Encoding.UTF8.GetBytes(plainText));

    public static string Base64Decode(string base64EncodedData) => Encoding.UTF8.GetString(Convert.FromBase64String(base64EncodedData));

    /// <summary>How an assignment compares with the one on record.</summary>
    public enum TestEnterStatus
    {
        NOT_ENTER,
        ALREADY_ENTERED,
        NEW_ENTER,
        UPDATE,
    }

    /// <summary>The user's entry into a variation of a test.</summary>
    public sealed record TestDetail(string TestName, int VariationID, TestEnterStatus TestEnterStatus, JToken? Value)
    {
        public static string GetVariationName(int variationID) => variationID is >= 0 and < 26 ? $"{(char)('A' + variationID)}" : "";
    }

    /// <summary>A feature's value has begun to come from the named tracker.</summary>
    public sealed record ForcedValueTrackingDetail(string Key, string TrackerName, string Source);
}
