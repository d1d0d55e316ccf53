using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The value of a feature for this user, and where it came from.</summary>
public sealed record FeatureResult(JToken? Value, string Source)
{
    public string? Description { get; init; }
    public Experiment? Experiment { get; init; }
    public ExperimentResult? ExperimentResult { get; init; }

    public bool HasValue => !IsEmpty;

    /// <summary>Nothing, the empty text, 0 and false all read as "no value".</summary>
    public bool IsEmpty => Value is null || (Value is JValue scalar && $"{scalar.Value}".ToLowerInvariant() is "" or "0" or "false");
}
