using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The settings that the host hands to the SDK.</summary>
public class Context
{
    /// <summary>Experiments run only while this is set.</summary>
    public bool Enabled = true;

    /// <summary>Experiment key to the variation that every user gets.</summary>
    public JObject ForcedVariations = [];

    /// <summary>Experiments never assign a variation.</summary>
    public bool QaMode;

    public Action<ConfigUtils.TestDetail>? ExperimentTrackingCallback;
    public Action<ConfigUtils.ForcedValueTrackingDetail>? ForcedValueTrackingCallback;

    /// <summary>What the host makes of a value that the service delivers, before anybody reads it.</summary>
    public Func<string, JToken, JToken>? Completion;

    /// <summary>Reads a value as the host will, and fails where the host could not.</summary>
    public Action<string, JToken?>? Read;

    /// <summary>Every feature the host knows, with its local default. Whatever else the service sends is ignored.</summary>
    public IReadOnlyDictionary<string, Feature> StaticFeatures = new Dictionary<string, Feature>();
}
