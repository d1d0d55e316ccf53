/*
 * Holds one package of a special offer as configuration data; PackageID is left out of JSON and
 * rebuilt at each read by putting the platform's prefix before SerializedPackageID, so configs
 * hold only the unprefixed id.
 */
namespace RibbonRoom;

public class SpecialOfferPackageConfig
{
    [ContentReference(ContentReferenceKind.Product)]
    public string SerializedPackageID = "";
    public int BadgeDiscount;
    public bool UseOffInsteadOfMore;
    public bool IsFree;
    public PackageConfig Rewards = new();
    public List<SpecialOfferRewardKind> RewardTypeOrder = [];

    /// <summary>The product id in the payment store of this platform.</summary>
    [JsonIgnore]
    public string PackageID => BuildConfig.Instance.GetShopPackageIdPrefix(GeneralUtils.GetPlatformName()) + SerializedPackageID;
}

public enum SpecialOfferRewardKind
{
    EventCurrency,
    Gem,
    Energy,
    Coin,
    Booster,
    Item,
}
