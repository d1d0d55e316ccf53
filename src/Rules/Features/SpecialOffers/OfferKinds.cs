using System.Collections.Frozen;

namespace RibbonRoom;

/// <summary>The kinds of special offers, by the names that configs and saves contain.</summary>
public static class OfferKinds
{
    private static readonly FrozenDictionary<string, (int PackageCount, bool HasGifts)> KindsByName = new Dictionary<
        string,
        (int PackageCount, bool HasGifts)
    >
    {
        // A single package, without gifts or with one or two.
        ["1+0"] = (1, HasGifts: false),
        ["1+1"] = (2, HasGifts: true),
        ["1+2"] = (3, HasGifts: true),
        // The player chooses one of the packages.
        ["pickone"] = (3, HasGifts: false),
        ["pickonebuyall"] = (4, HasGifts: false),
    }.ToFrozenDictionary();

    public static IReadOnlyCollection<string> Names => KindsByName.Keys;

    /// <summary>Returns the number of packages, including gifts. An unknown kind has one.</summary>
    public static int GetPackageCount(string kind) => KindsByName.TryGetValue(kind, out var known) ? known.PackageCount : 1;

    /// <summary>True if the player gets gifts after buying the first package.</summary>
    public static bool HasGifts(string? kind) => kind != null && KindsByName.TryGetValue(kind, out var known) && known.HasGifts;
}
