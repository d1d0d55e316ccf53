/*
 * Reports shop balance data that changes nothing: IDs listed as gem packages that are something
 * else, and package entries that are overruled or match no package. FindPackageValuesWithoutEffect
 * parses the catalogue once and hands it with each ShopPackagesConfig to
 * FindPackageEntriesWithoutEffect, then puts the config's place before each error.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Finds balance values of packages that have no effect.</summary>
internal static class UnusedShopPackageValueChecks
{
    [ContentCheck]
    internal static IEnumerable<string> FindPackageValuesWithoutEffect()
    {
        var catalogue = ShopCatalogueReader.ParseCatalogue(Assets.ReadText(ShopCatalogueReader.FileName));
        // Find returns null for an unknown ID, which is not a ShopGemPackage either, so IDs
        // without a package are reported too.
        foreach (int id in catalogue.ShopGemPackageIDs)
            if (catalogue.Packages.Find(package => package.ID == id) is not ShopGemPackage)
                yield return $"content/{ShopCatalogueReader.FileName}: ShopGemPackageIDs contains {id}, which is not a gem package";
        foreach (var record in BalanceChecks.AllConfigs.Where(record => record.Type == typeof(ShopPackagesConfig)))
        foreach (var error in FindPackageEntriesWithoutEffect((ShopPackagesConfig)record.Read()!, catalogue))
            yield return $"content/{record.Place}.json: {error}";
    }

    private static IEnumerable<string> FindPackageEntriesWithoutEffect(ShopPackagesConfig config, IAPPackagesConfig catalogue)
    {
        // Lives for one config only, so two configs may set the same member of a package.
        var seenMembers = new HashSet<(int Package, string Member)>();
        foreach (var entry in config.Packages)
        {
            string subject = $"the entry for package {entry.ID}";
            if (!catalogue.Packages.Exists(package => package.ID == entry.ID))
                yield return $"{subject} has no effect, because there is no such package";
            foreach (var member in JObject.FromObject(entry).Properties())
            {
                // A null member sets nothing, so it is not reported and does not make a later
                // entry's value a duplicate.
                if (member.Name == nameof(entry.ID) || member.Value.Type == JTokenType.Null)
                    continue;
                var isFirst = seenMembers.Add((entry.ID, member.Name));
                if (!isFirst)
                    yield return $"the {member.Name} in {subject} has no effect, because an earlier entry already sets it";
            }
        }
    }
}
