using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>A remote config. Its value comes from its rules, or is the default value if no rule applies.</summary>
public class RemoteConfigDefinition
{
    public JToken? DefaultValue;

    public List<RemoteConfigRule> Rules = [];
}

/// <summary>
/// A rule of a config. It either sets a value for all matching users or assigns them to the variations of an experiment.
/// </summary>
public class RemoteConfigRule
{
    public JObject? Condition;
    public double Coverage = 1;
    public JToken? Force;
    public JArray? Variations;
    public string? Key;
    public List<double>? Weights;
    public ExperimentNamespace? Namespace;
    public string HashAttribute = Experiment.DefaultNameOfHashedAttribute;

    /// <summary>The name that identifies a forced value in analytics.</summary>
    public string? Description;
}
