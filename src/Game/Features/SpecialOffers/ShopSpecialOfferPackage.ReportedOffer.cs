/*
 * Builds the analytics report of a special offer package from its offer's config, with contents
 * and items as JSON. ReportedOffer is null when no offer and index are known for the package.
 */
namespace RibbonRoom;

public sealed partial class ShopSpecialOfferPackage
{
    public override OfferReportValues? ReportedOffer =>
        OfferAndPackageIndex is var (offer, index) ? CreateOfferReportValues(offer, index) : null;

    public override string FindNameOfExtraReportAfterPurchase(string productId) => $"purchase_{productId}";

    private static OfferReportValues CreateOfferReportValues(SpecialOfferConfig offer, int packageIndex)
    {
        var rewards = offer.Packages[packageIndex].Rewards;
        // Two or more paid packages make a choice. The type then carries the package's index, so
        // index 1 of type Pick is reported as Pick1, and all prices are added.
        bool isChoice = offer.Packages.Count(package => !package.IsFree) > 1;
        var content = new
        {
            EventCurrency = rewards.EventCurrency ?? 0,
            Coin = 0,
            Gem = rewards.GemAmount ?? 0,
            Energy = rewards.EnergyAmount ?? 0,
            Boosters = GetValuesByListPositionForAnalytics(rewards.BoosterCountById ?? []),
        };
        // Entries of the same set and level are summed: amounts 2 and 3 of set 12, level 4 become
        // 5 under 12_4.
        var items = (rewards.BundleItemsExtra ?? [])
            .GroupBy(item => $"{item.SetID}_{item.LevelID}")
            .ToDictionary(kind => kind.Key, kind => $"{kind.Sum(item => item.Amount)}");
        return new(
            Type: isChoice ? $"{offer.Type}{packageIndex}" : offer.Type,
            Coating: offer.FeatureName,
            Content: JsonConvert.SerializeObject(content),
            OtherContent: JsonConvert.SerializeObject(new { items }),
            AllPrices: isChoice
                ? JsonConvert.SerializeObject(GetValuesByListPositionForAnalytics(offer.Packages.Select(GetOfferPriceCents)))
                : null
        );
    }

    /// <summary>
    /// A package without a shop product counts as 0, so the prices after it keep their positions.
    /// </summary>
    private static int GetOfferPriceCents(SpecialOfferPackageConfig package) =>
        package.IsFree ? 0 : package.FindShopPackage()?.GetPriceInCents() ?? 0;

    /// <summary>
    /// Keys are positions from 1, not IDs.
    /// </summary>
    private static Dictionary<string, string> GetValuesByListPositionForAnalytics(IEnumerable<int> values) =>
        values.Index().ToDictionary(entry => $"{entry.Index + 1}", entry => $"{entry.Item}");
}
