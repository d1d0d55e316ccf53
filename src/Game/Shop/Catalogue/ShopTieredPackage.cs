/*
 * Sells a bundle whose amounts come from its balance entry when there is one, and from its own
 * fields otherwise. Contents is put together from the Fetched properties, which make that choice
 * value by value through Remote. After a purchase, Book does what the tag calls for.
 */
using static RibbonRoom.BalanceShopConfigModel;

namespace RibbonRoom;

/// <summary>A daily bundle or the starter pack; its tag says which.</summary>
public sealed class ShopTieredPackage : ShopBaseSpecialOffer
{
    public int GemAmount;
    public int EnergyAmount;
    public List<int> BoosterCountById = [];
    public string Tag = "";
    public int Version;
    public int TierNo;
    public int TierIndex;

    /// <summary>How many tiers the daily bundles climb after this one is bought.</summary>
    public int TierIncrementCount;

    public List<BundleItemExtra> BundleItemsExtra = [];

    public int FetchedGemAmount => Remote?.GemAmount ?? GemAmount;
    public int FetchedEnergyAmount => Remote?.EnergyAmount ?? EnergyAmount;
    public List<int> FetchedBoosterCountById => Remote?.BoosterCountById ?? BoosterCountById;
    public int FetchedTierNo => Remote?.TierNo ?? TierNo;
    public int FetchedTierIndex => Remote?.TierIndex ?? TierIndex;
    public List<BundleItemExtra> FetchedBundleItemsExtra => Remote?.BundleItemsExtra ?? BundleItemsExtra;

    public override PackageContents Contents =>
        new(FetchedGemAmount, FetchedEnergyAmount)
        {
            Boosters = PackageContents.BoostersOf(FetchedBoosterCountById),
            Items = FetchedBundleItemsExtra,
        };

    /// <summary>
    /// A match in TieredPackageList wins, and BoardEventPackageList is searched only without one.
    /// Null makes the package fall back on its own fields.
    /// </summary>
    protected override BalanceTieredPackageModel? Remote => EntryIn(Balance.TieredPackageList) ?? EntryIn(Balance.BoardEventPackageList);

    /// <summary>
    /// Only the two tags below leave a record here; a bundle with another tag books nothing. An
    /// event offer whose event is not found is passed over.
    /// </summary>
    public override void Book(BoardEntity player, OrderSlip slip, PackageContents paid)
    {
        if (Tag == IAPPackagesConfig.StarterPackTag)
        {
            player.GetShopEntity().SetStarterPackDisabled();
            player.RunOut?.StarterPack = null;
        }
        else if (Tag == IAPPackagesConfig.BoardEventOfferPopupTag)
            slip.FindEvent(player)?.Turn.AddToPurchasedPackages(GetPlatformBasedPackageID());
    }
}
