using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>The settings that the game passes to the SDK.</summary>
public class ConfigSdkOptions
{
    public bool AreExperimentsEnabled = true;

    /// <summary>The variation that all users get, for each experiment key.</summary>
    public JObject ForcedVariationsByExperiment = [];

    /// <summary>True to prevent experiments from assigning variations.</summary>
    public bool IsQaMode;

    public Action<ExperimentEnrollment>? ExperimentEnteredCallback;
    public Action<ConfigUtils.ConfigValueSourceChange>? ConfigValueSourceChangedCallback;

    /// <summary>Adds missing values to a fetched config before it is used.</summary>
    public Func<string, JToken, JToken>? FillMissingValues;

    /// <summary>Checks a value, and throws if the game could not read it.</summary>
    public Action<string, JToken?>? ThrowIfValueIsInvalid;

    /// <summary>All configs that the game knows, with their default values. Other configs of the service are ignored.</summary>
    public IReadOnlyDictionary<string, RemoteConfigDefinition> DefaultConfigDefinitions = new Dictionary<string, RemoteConfigDefinition>();
}
