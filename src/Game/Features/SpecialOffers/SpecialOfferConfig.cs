namespace RibbonRoom;

// When an offer runs. One that is tied to an event lives as long as the event.
public partial class SpecialOfferConfig
{
    private const long MsPerMinute = 60_000;

    public bool IsTiedToEvent() => int.TryParse(FeatureID, out _);

    /// <summary>The event that the offer is tied to, whatever its state.</summary>
    public RecurringEventHandlerBase? FindEvent() =>
        int.TryParse(FeatureID, out int id) ? CurrentGame.Features?.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(id) : null;

    /// <summary>0 until the server has told it.</summary>
    public static long ServerTime => SDKController.Instance?.GetLastServerTimeMs() ?? 0;

    /// <summary>The calendar's windows are the server's, an event's are the game's.</summary>
    public static long GetOfferClockTime(bool useFeatureTime) => useFeatureTime ? DateUtils.GetCurrentMilliseconds() : ServerTime;

    public OfferWindow? FindActiveWindow() => OfferSchedule?.FindActiveWindow(UseFeatureTime, !UseFeatureTime);

    public long GetEndTime(OfferWindow window) =>
        UseFeatureTime ? FindEvent()?.Config.EndTime ?? 0 : window.GetEndTime(useServerTime: true);

    /// <summary>When the offer ends for a player who sees it now; null outside its days.</summary>
    public long? GetEndTimeIfShownNow() =>
        FindActiveWindow() is { } window ? GetOfferClockTime(UseFeatureTime) + window.Duration * MsPerMinute : null;

    /// <summary>Whether gifts follow what is bought.</summary>
    public bool HasGifts() => Type is "1+1" or "1+2";

    /// <summary>How many packages may be one.</summary>
    public int GetGiftCount() => HasGifts() ? GetPackageCount() - 1 : 0;

    /// <summary>What becomes free with a package, up to the next that has a price. Each lies in its own place, and nothing in the others.</summary>
    public List<PackageContents> GetGiftsUnlockedBy(int packageIndex)
    {
        var unlockedCount = Packages.Skip(packageIndex + 1).TakeWhile(package => package.IsFree).Count();
        List<PackageContents> gifts = [];
        for (var giftIndex = 1; giftIndex <= GetGiftCount(); giftIndex++)
        {
            var isUnlocked = giftIndex > packageIndex && giftIndex <= packageIndex + unlockedCount;
            gifts.Add(isUnlocked ? ShopSpecialOfferPackage.GetPackageContents(this, giftIndex).ResolveRandomAmounts() : new());
        }
        return gifts;
    }

    /// <summary>What is bought and what is given, in a word that needs no language.</summary>
    public string GetOfferTypeText() => HasGifts() ? Type.Replace("+", " +") : "";

    /// <summary>The view of its popup: the short one if it is asked for and there is one.</summary>
    public string GetPopupViewName()
    {
        var shortPopupName = $"{ContentLabel}ShortPopup";
        return ShortPopup && Views.Exists(shortPopupName) ? shortPopupName : $"{ContentLabel}Popup";
    }

    /// <summary>The text that stands for a title of the record's own.</summary>
    public string GetTitleKey() => $"key_offer_{OfferID}";

    public string GetDescriptionKey() => $"{GetTitleKey()}_desc";

    /// <summary>An older game may be offered something that it cannot show.</summary>
    public bool HasRequiredViews() => Views.Exists(GetPopupViewName()) && (!IsSpecial || Views.Exists($"{ContentLabel}Icon"));

    public int GetPackageCount() =>
        Type switch
        {
            "1+1" => 2,
            "1+2" or "pickone" => 3,
            "pickonebuyall" => 4,
            _ => 1,
        };

    private bool HasSeveralPaidPackages => Packages.Count(each => !each.IsFree) > 1;

    /// <summary>What sold a package, as reports name it.</summary>
    public string GetPurchaseReason(int packageIndex) =>
        HasSeveralPaidPackages
            ? $"_{Type}{packageIndex + 1}_{FeatureName}_{packageIndex + 1}"
            : $"_{Type}_{FeatureName}_{packageIndex + 1}";

    /// <summary>Reports know a gift by the package that it came with, or by its own name where it may have come with several.</summary>
    public string GetGiftReason(int packageIndex) =>
        HasSeveralPaidPackages
            ? $"purchase_{Packages[packageIndex].PackageID}_{Type}{packageIndex + 1}_{FeatureName}"
            : $"purchase_{Packages[0].PackageID}{GetPurchaseReason(packageIndex)}";
}
