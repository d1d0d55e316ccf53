using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The settings that the host hands to the SDK.</summary>
public class ConfigSdkOptions
{
    /// <summary>Experiments run only while this is set.</summary>
    public bool AreExperimentsEnabled = true;

    /// <summary>Experiment key to the variation that every user gets.</summary>
    public JObject ForcedVariationsByExperiment = [];

    /// <summary>Experiments never assign a variation.</summary>
    public bool IsQaMode;

    public Action<ConfigUtils.TestDetail>? ExperimentTrackingCallback;
    public Action<ConfigUtils.ForcedValueTrackingDetail>? ForcedValueTrackingCallback;

    /// <summary>What the host makes of a value that the service delivers, before anybody reads it.</summary>
    public Func<string, JToken, JToken>? FillMissingValues;

    /// <summary>Reads a value as the host will, and fails where the host could not.</summary>
    public Action<string, JToken?>? ValidateValue;

    /// <summary>Every feature the host knows, with its local default. Whatever else the service sends is ignored.</summary>
    public IReadOnlyDictionary<string, Feature> DefaultFeatures = new Dictionary<string, Feature>();
}
