/*
 * Builds the values with which a sale of this package is reported, with the goods, the bundled
 * items and the prices as JSON texts. ReportedOffer describes the offer that lists the package
 * now, and the private Describe does the work for any given offer and index.
 */
namespace RibbonRoom;

public sealed partial class ShopTieredOfferPackage
{
    public override ReportedOffer? ReportedOffer => Offered is var (offer, index) ? Describe(offer, index) : null;

    public override string NameSale(string product) => $"purchase_{product}";

    private static ReportedOffer Describe(SpecialOfferConfig offer, int index)
    {
        var rewards = offer.Packages[index].Rewards;
        // More than one paid package makes the offer a choice. Only then does the type carry the
        // index, and the prices of all packages are added.
        bool isChoice = offer.Packages.Count(package => !package.IsFree) > 1;
        var content = new
        {
            EventCurrency = rewards.EventCurrency ?? 0,
            Coin = 0,
            Gem = rewards.GemAmount ?? 0,
            Energy = rewards.EnergyAmount ?? 0,
            Boosters = Numbered(rewards.BoosterCountById ?? []),
        };
        // Items of the same set and level are merged: amounts 2 and 3 of set 7, level 1 become
        // "7_1": "5".
        var items = (rewards.BundleItemsExtra ?? [])
            .GroupBy(item => $"{item.SetID}_{item.LevelID}")
            .ToDictionary(kind => kind.Key, kind => $"{kind.Sum(item => item.Amount)}");
        return new(
            isChoice ? $"{offer.Type}{index}" : offer.Type,
            offer.FeatureName,
            JsonConvert.SerializeObject(content),
            JsonConvert.SerializeObject(new { items }),
            isChoice ? JsonConvert.SerializeObject(Numbered(offer.Packages.Select(PriceCentOf))) : null
        );
    }

    private static int PriceCentOf(SpecialOfferPackage package) => package.IsFree ? 0 : package.GetBasePackage()?.GetPriceCent() ?? 0;

    /// <summary>
    /// The keys count from 1, so the values 40 and 0 become {"1": "40", "2": "0"}.
    /// </summary>
    private static Dictionary<string, string> Numbered(IEnumerable<int> values) =>
        values.Index().ToDictionary(entry => $"{entry.Index + 1}", entry => $"{entry.Item}");
}
