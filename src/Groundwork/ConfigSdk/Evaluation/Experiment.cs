using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>An experiment. The hash of a user attribute determines which variation a user gets.</summary>
public class Experiment
{
    public const string DefaultNameOfHashedAttribute = "id";

    public string Key = "";
    public JArray Variations = [];
    public List<double>? Weights;
    public bool Active = true;
    public double Coverage = 1;
    public JObject? Condition;
    public ExperimentNamespace? Namespace;
    public int? ForcedVariationIndex;
    public string? NameOfHashedAttribute = DefaultNameOfHashedAttribute;
}

/// <summary>The result of an experiment for one user. A user outside the experiment gets the first variation.</summary>
public sealed record ExperimentVariationResult(
    bool IsInExperiment,
    int VariationId,
    JToken? Value,
    bool WasAssignedByHash,
    string NameOfHashedAttribute,
    string ValueOfHashedAttribute
);

public sealed record ExperimentAssignment(Experiment Experiment, ExperimentVariationResult VariationResult);

/// <summary>The range of user hashes, between 0 and 1, for one variation. The end is not included.</summary>
public readonly record struct ExperimentVariationHashRange(double Start, double End);

/// <summary>Whether the user has entered an experiment, and whether the variation is new or changed.</summary>
public enum ExperimentEnrollmentStatus
{
    NOT_ENTER,
    ALREADY_ENTERED,
    NEW_ENTER,
    UPDATE,
}

/// <summary>A user's entry into a variation of an experiment.</summary>
public sealed record ExperimentEnrollment(string ExperimentName, int VariationID, ExperimentEnrollmentStatus Status, JToken? VariationValue)
{
    public static string GetVariationLetter(int variationID) => variationID is >= 0 and < 26 ? $"{(char)('A' + variationID)}" : "";
}
