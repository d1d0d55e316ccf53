/*
 * Carries a config's value with its source and judges whether that value counts as set.
 */
using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>A config's value for the current user, and its source.</summary>
public sealed record RemoteConfigValue(JToken? Value, string Source)
{
    public string? RuleDescription { get; init; }
    public Experiment? Experiment { get; init; }
    public ExperimentVariationResult? VariationResult { get; init; }

    public bool HasValue => !IsNullEmptyZeroOrFalse;

    /// <summary>
    /// The texts "0" and "False" count too; an empty object or array doesn't.
    /// </summary>
    public bool IsNullEmptyZeroOrFalse =>
        Value is null || (Value is JValue scalar && $"{scalar.Value}".ToLowerInvariant() is "" or "0" or "false");
}
