namespace RibbonRoom;

public class SpecialOffersConfig
{
    public List<string> PackageIDList = [];
    public List<SpecialOfferConfig> SpecialOffers = [];
    public List<SpecialOfferConfig> FeatureOffers = [];
    public int DownloadLevel;
    public int FeatureOfferIntervalSeconds;
}

public partial class SpecialOfferConfig
{
    public bool Active;
    public bool IsSpecial;
    public string OfferID = "";
    public string FeatureID = "";
    public string FeatureName = "";
    public int UnlockLevel;

    [JsonProperty("AddressableLabel")]
    public string ContentLabel = "";
    public ConfigTextInAllLanguages? Title;
    public ConfigTextInAllLanguages? Description;

    /// <summary>
    /// The type of the offer. "1+0" is a single package; "1+1" and "1+2" have one or two gifts. In "pickone" the player chooses one of
    /// three packages, and in "pickonebuyall" one of four.
    /// </summary>
    [ContentReference(ContentReferenceKind.OfferKind)]
    public string Type = "";

    public bool ShowPacksLeft;
    public int ClaimLimit;
    public bool ShortPopup;
    public bool UseFeatureTime;
    public bool ShowButtonOnFeature;
    public bool NoCurrencyTriggerAuto;
    public bool NoCurrencyTriggerTap;
    public List<SpecialOfferPackageConfig> Packages = [];
    public bool ShowLastChance;
    public bool ShowTimeLeft;
    public List<int> StepTrigger = [];
    public OfferSchedule? OfferSchedule;
}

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

    /// <summary>Returns the shop's package with this product id, or null for a gift.</summary>
    public ShopPackage? FindShopPackage() => IAPController.GetPackagesConfig().FindPackageByProductId(PackageID);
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
