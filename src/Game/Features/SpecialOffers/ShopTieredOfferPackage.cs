namespace VevazAzovaz.Shop;

/// <summary>A package of a special offer, which says what is in it.</summary>
public sealed partial class ShopTieredOfferPackage : ShopBaseSpecialOffer
{
    public override PackageContents Contents =>
        AddressableSpecialOfferHandler.FindPackage(SerializedAndroidPackageID) is var (offer, index)
            ? ContentsOf(offer.Packages[index])
            : new();

    public override bool IsGrantable => AddressableSpecialOfferHandler.FindPackage(SerializedAndroidPackageID) != null;

    public static PackageContents ContentsOf(AddressableOfferItemPackage package) =>
        new(package.Rewards.GemAmount, package.Rewards.EnergyAmount)
        {
            Boosters = PackageContents.BoostersOf(package.Rewards.BoosterCountById),
            Items = package.Rewards.BundleItemsExtra,
        };

    public override void Book(BoardEntity player)
    {
        if (AddressableSpecialOfferHandler.FindPackage(SerializedAndroidPackageID) is var (offer, index))
            AddressableSpecialOfferHandler.Current?.Claim(offer, index);
    }
}
