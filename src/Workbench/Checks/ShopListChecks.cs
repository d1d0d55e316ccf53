/*
 * Reports shop balance entries that have no effect, and listed gem packs that are not packs of
 * gems. UnreadEntries goes through the lists of each shop record and looks up the package of each
 * entry in the catalogue. Which lists a package reads is not written down here: ListsReadBy finds
 * out by putting a test price into one list at a time and asking the package for its price. These
 * probes replace the shop config in the shared Live.Balance.
 */
using System.Collections;
using System.Reflection;
using Newtonsoft.Json.Linq;
using static RibbonRoom.BalanceShopConfigModel;

namespace Workbench;

/// <summary>Each kind of package looks for its price in one list of the balance. What stands for it in another changes nothing.</summary>
internal static class ShopListChecks
{
    /// <summary>
    /// Must differ from the price a package gives when it finds no entry, or ListsReadBy would
    /// count every list as read.
    /// </summary>
    private const int AnyPrice = 1;

    /// <summary>
    /// Found by reflection, so a new public list field joins both the check and the probes without
    /// a change here. Its elements must be BalanceShopPackageModel or derived from it, or the Cast
    /// in UnreadEntries throws.
    /// </summary>
    private static readonly FieldInfo[] Lists =
    [
        .. typeof(BalanceShopConfigModel).GetFields().Where(field => field.FieldType.IsAssignableTo(typeof(IEnumerable))),
    ];

    [ContentCheck]
    internal static IEnumerable<string> UnreadEntries()
    {
        var catalogue = CatalogueReader.Read(Assets.Text(CatalogueReader.File));
        foreach (int id in catalogue.ShopGemPackageIDs)
            if (catalogue.Packages.Find(package => package.ID == id) is not ShopGemPackage)
                yield return $"{CatalogueReader.File}: ShopGemPackageIDs names {id}, which is no pack of gems";
        foreach (var record in BalanceChecks.Records.Where(record => record.Type == typeof(BalanceShopConfigModel)))
        foreach (var list in Lists)
        {
            var entries = ((IEnumerable)list.GetValue(record.Read())!).Cast<BalanceShopPackageModel>().ToList();
            foreach (var entry in entries)
            {
                string subject = $"content/{record.Place}.json: the entry for package {entry.ID} in {list.Name}";
                // An entry gets at most one message, for the first case that fits. Find returns
                // the first entry with an ID, so of two with the same ID only the later one is
                // reported.
                if (catalogue.Packages.Find(package => package.ID == entry.ID) is not { } package)
                    yield return $"{subject} changes nothing, as there is no such package";
                else if (entries.Find(other => other.ID == entry.ID) != entry)
                    yield return $"{subject} changes nothing, as another stands before it";
                else if (!NamesProducts(entry, package) && ListsReadBy(package).ToList() is var read && !read.Contains(list.Name))
                    yield return $"{subject} changes nothing: it belongs in {string.Join(" or ", read)}";
            }
        }
    }

    /// <summary>What is bought for good finds the products that stand for it in the common list, whatever its kind.</summary>
    private static bool NamesProducts(BalanceShopPackageModel entry, ShopBasePackage package) =>
        package.IsNonConsumable && entry.GetType() == typeof(BalanceShopPackageModel) && entry.PriceCent is null;

    private static IEnumerable<string> ListsReadBy(ShopBasePackage package)
    {
        foreach (var list in Lists)
        {
            var entry = new JObject { [nameof(package.ID)] = package.ID, [nameof(package.PriceCent)] = AnyPrice };
            // Only the list under test is filled, so the test price can come from nowhere else.
            Live.Balance.BalanceShopConfig = new JObject { [list.Name] = new JArray(entry) }.ToObject<BalanceShopConfigModel>()!;
            if (package.GetPriceCent() == AnyPrice)
                yield return list.Name;
        }
    }
}
