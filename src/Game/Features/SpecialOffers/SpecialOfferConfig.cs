namespace RibbonRoom;

// The settings of an offer, and its times, gifts and names. An offer that is tied to an event ends with the event.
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

    /// <summary>One of the <see cref="OfferKinds"/>.</summary>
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

    public bool IsForRecurringEvent() => int.TryParse(FeatureID, out _);

    /// <summary>Returns the event that the offer is tied to, even between two event runs.</summary>
    public RecurringEventHandlerBase? FindEventHandler() =>
        int.TryParse(FeatureID, out int id) ? CurrentGame.Features?.FindRecurringEvent<RecurringEventHandlerBase>(id) : null;

    public long GetOfferEndTimeMs(OfferTimeWindow window) =>
        UseFeatureTime ? FindEventHandler()?.CurrentRun.Schedule.EndMs ?? 0 : window.GetEndTimeMs();

    /// <summary>True if the player gets gifts after buying the first package.</summary>
    public bool HasGifts() => OfferKinds.HasGifts(Type);

    /// <summary>Returns the number of packages after the first one, or 0 for an offer without gifts.</summary>
    public int GetGiftCount() => HasGifts() ? GetPackageCount() - 1 : 0;

    /// <summary>
    /// Returns the gifts for buying a package: all free packages up to the next one with a price. The list has one entry for each package
    /// after the first, and the entries of packages that are not unlocked are empty.
    /// </summary>
    public List<PackageContents> GetGiftsUnlockedByPackage(int packageIndex)
    {
        var unlockedCount = Packages.Skip(packageIndex + 1).TakeWhile(package => package.IsFree).Count();
        List<PackageContents> gifts = [];
        for (var giftIndex = 1; giftIndex <= GetGiftCount(); giftIndex++)
        {
            var isUnlocked = giftIndex > packageIndex && giftIndex <= packageIndex + unlockedCount;
            gifts.Add(isUnlocked ? ShopSpecialOfferPackage.GetPackageContents(this, giftIndex).PickExactContentsToGrant() : new());
        }
        return gifts;
    }

    /// <summary>Returns the type for display, such as "1 +1", or an empty text for an offer without gifts.</summary>
    public string GetPackageAndGiftCountText() => HasGifts() ? Type.Replace("+", " +") : "";

    /// <summary>Returns the name of the popup's view: the short version if it is configured and exists.</summary>
    public string GetPopupViewName()
    {
        var shortPopupName = $"{ContentLabel}ShortPopup";
        return ShortPopup && ViewFactory.Exists(shortPopupName) ? shortPopupName : $"{ContentLabel}Popup";
    }

    public string GetTitleTextKey() => $"key_offer_{OfferID}";

    public string GetDescriptionTextKey() => $"{GetTitleTextKey()}_desc";

    /// <summary>True if this version of the game has the views that the offer needs.</summary>
    public bool HasPopupAndIconViews() =>
        ViewFactory.Exists(GetPopupViewName()) && (!IsSpecial || ViewFactory.Exists($"{ContentLabel}Icon"));

    public int GetPackageCount() => OfferKinds.GetPackageCount(Type);

    private bool HasSeveralPaidPackages => Packages.Count(each => !each.IsFree) > 1;

    public string GetPurchaseReasonForAnalytics(int packageIndex) =>
        HasSeveralPaidPackages
            ? $"_{Type}{packageIndex + 1}_{FeatureName}_{packageIndex + 1}"
            : $"_{Type}_{FeatureName}_{packageIndex + 1}";

    /// <summary>
    /// Returns the reason with which a gift is reported. It contains the package that unlocks the gift, or the gift's own package if the
    /// offer has several paid ones.
    /// </summary>
    public string GetGiftReasonForAnalytics(int packageIndex) =>
        HasSeveralPaidPackages
            ? $"purchase_{Packages[packageIndex].PackageID}_{Type}{packageIndex + 1}_{FeatureName}"
            : $"purchase_{Packages[0].PackageID}{GetPurchaseReasonForAnalytics(packageIndex)}";
}

public class SpecialOffersConfig
{
    public List<string> PackageIDList = [];
    public List<SpecialOfferConfig> SpecialOffers = [];
    public List<SpecialOfferConfig> FeatureOffers = [];
    public int DownloadLevel;
    public int FeatureOfferIntervalSeconds;
}
