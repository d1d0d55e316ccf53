using System.Web;

namespace ConfigSdk;

/// <summary>Calculates hashes and assigns users to variations.</summary>
public static partial class ConfigRuleEvaluator
{
    /// <summary>Calculates the FNV-1a hash. It uses 16-bit units instead of bytes, like the service's other clients.</summary>
    public static uint GetFnv1aHash(string value)
    {
        var hash = 2166136261;
        foreach (var unit in value)
            hash = unchecked((hash ^ unit) * 16777619);
        return hash;
    }

    /// <summary>Returns a number from 0 to 0.999 that depends only on the text.</summary>
    public static double GetHashAsFraction(string text) => GetFnv1aHash(text) % 1000 / 1000.0;

    public static double GetUserHashFractionInNamespace(string userId, ExperimentNamespace experimentNamespace) =>
        GetHashAsFraction($"{userId}__{experimentNamespace.Id}");

    public static bool IsUserInNamespace(string userId, ExperimentNamespace experimentNamespace)
    {
        var value = GetUserHashFractionInNamespace(userId, experimentNamespace);
        return experimentNamespace.Start <= value && value < experimentNamespace.End;
    }

    public static List<double> GetEqualVariationWeights(int variationCount) =>
        [.. Enumerable.Repeat(1.0 / variationCount, Math.Max(0, variationCount))];

    /// <summary>
    /// Returns the hash range of each variation. If the coverage is below 1, each range is shortened at its end, so that a later increase
    /// of the coverage moves no user to another variation.
    /// </summary>
    public static List<ExperimentVariationHashRange> GetVariationHashRanges(int variationCount, double coverage, List<double>? weights)
    {
        if (weights?.Count != variationCount || !DoWeightsSumToOne(weights))
            weights = GetEqualVariationWeights(variationCount);
        var ranges = new List<ExperimentVariationHashRange>();
        var start = 0.0;
        foreach (var weight in weights)
        {
            ranges.Add(new(start, start + Math.Clamp(coverage, 0, 1) * weight));
            start += weight;
        }
        return ranges;
    }

    private static bool DoWeightsSumToOne(List<double> weights) => weights.Sum() is not (< 0.99 or > 1.01f);

    public static int FindVariationId(double hashFraction, List<ExperimentVariationHashRange> ranges) =>
        ranges.FindIndex(range => range.Start <= hashFraction && hashFraction < range.End);

    /// <summary>Returns the variation that the query of a URL specifies for an experiment, or null if there is none.</summary>
    public static int? FindVariationIdInUrl(string experimentKey, string? url, int variationCount)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address))
            return null;
        var named = HttpUtility.ParseQueryString(address.Query)[experimentKey];
        return int.TryParse(named, out var index) && index >= 0 && index < variationCount ? index : null;
    }
}
