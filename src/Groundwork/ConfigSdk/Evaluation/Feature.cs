using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>One remote feature. Values reach the host through its rules only; where none decides, the local default applies.</summary>
public class Feature
{
    public JToken? DefaultValue;

    /// <summary>The value as converted by the first typed read.</summary>
    [JsonIgnore]
    public object? ConvertedValue;

    /// <summary>Of an activated value: see <see cref="ConfigEngine.IsFallback"/>.</summary>
    [JsonIgnore]
    public bool IsFallback;

    public List<FeatureRule> Rules = [];
}

/// <summary>Forces a value on the users it matches, or divides them among the variations of an experiment.</summary>
public class FeatureRule
{
    public JObject? Condition;
    public double Coverage = 1;
    public JToken? Force;
    public JArray? Variations;
    public string? Key;
    public List<double>? Weights;
    public Namespace? Namespace;
    public string HashAttribute = Experiment.DefaultHashAttribute;

    /// <summary>The name under which a forced value is tracked.</summary>
    public string? Description;
}
