using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>Divides users among variations by the hash of one of their attributes.</summary>
public class Experiment
{
    public const string DefaultHashAttribute = "id";

    public string Key = "";
    public JArray Variations = [];
    public List<double>? Weights;
    public bool Active = true;
    public double Coverage = 1;
    public JObject? Condition;
    public Namespace? Namespace;
    public int? Force;
    public string? HashAttribute = DefaultHashAttribute;
}

/// <summary>What an experiment gave one user. Outside the experiment it still carries the first variation.</summary>
public sealed record ExperimentResult(
    bool IsInExperiment,
    int VariationId,
    JToken? Value,
    bool WasHashUsed,
    string HashAttribute,
    string HashValue
);

/// <summary>The last result of an experiment.</summary>
public sealed record ExperimentAssignment(Experiment Experiment, ExperimentResult Result);

/// <summary>The half-open part of the hash line that belongs to one variation.</summary>
public readonly record struct BucketRange(double Start, double End);
