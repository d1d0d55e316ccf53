namespace RibbonRoom;

/// <summary>The state of an offer that has started.</summary>
public partial class SpecialOfferEntity
{
    public string? Type;
    public string? OfferID;
    public string? FeatureID;
    public int WeekOfYear;

    [SavedTime(SavedTimeKind.Date)]
    public long FirstSeenTime;

    [SavedTime(SavedTimeKind.Date)]
    public long CalculatedEndTimeMillis;
    public string? TimeStart;
    public string? TimeEnd;

    [SavedTime(SavedTimeKind.Date)]
    public long TimeEndNonWeekly;
    public int Cap;
    public int ShownCount;
    public bool Ended;
    public List<bool> PackageClaimed = [];
    public int OfferClaimCount;
    public bool IsSpecialOffer;
    public bool UsesNonWeeklySchedule;
    public bool UseFeatureTime;

    /// <summary>
    /// The gifts that the player was promised at the purchase, saved because the configuration may change. The list has one entry for each
    /// package after the first.
    /// </summary>
    public List<PackageContents>? Gifts;

    /// <summary>Returns the system time for offers that follow an event, and otherwise the server's time.</summary>
    public static long GetCurrentTimeMsForOffer(bool followsEventTimes) =>
        followsEventTimes ? DateUtils.GetCurrentUnixMilliseconds() : Installation.LastKnownServerTimeMs;

    public long GetCurrentTimeMsForOffer() => GetCurrentTimeMsForOffer(UseFeatureTime);

    public int GetCurrentWeekOfYear() => DateUtils.GetWeekOfYear(DateUtils.FromUnixMilliseconds(GetCurrentTimeMsForOffer()));

    public long GetRemainingMs() => Math.Max(0, CalculatedEndTimeMillis - GetCurrentTimeMsForOffer());

    /// <summary>True if the player can still claim a package. In offers without gifts, the player chooses only one.</summary>
    public bool HasClaimablePackage() => HasGifts() ? PackageClaimed.Contains(false) : !PackageClaimed.Contains(true);

    public bool CanPopupOpenAutomaticallyAgain() => ShownCount < Cap;

    public bool IsRunning()
    {
        if (Ended)
            return false;
        var now = GetCurrentTimeMsForOffer();
        return FirstSeenTime <= now && now <= CalculatedEndTimeMillis;
    }

    /// <summary>True if the player gets gifts after buying the first package.</summary>
    public bool HasGifts() => OfferKinds.HasGifts(Type);

    public bool HasClaimableGift() => Enumerable.Range(0, PackageClaimed.Count).Any(IsGiftClaimable);

    /// <summary>
    /// True if the player can take the gift now. In older saves without promised gifts, each claimed package unlocks the next one.
    /// </summary>
    public bool IsGiftClaimable(int packageIndex)
    {
        if (!HasGifts() || packageIndex < 1)
            return false;
        var isNext = PackageClaimed[packageIndex - 1] && !PackageClaimed[packageIndex];
        return isNext && (Gifts is null || FindSavedGift(packageIndex) != null);
    }

    public PackageContents? FindSavedGift(int packageIndex) =>
        packageIndex > 0 && Gifts?.ElementAtOrDefault(packageIndex - 1) is { IsEmpty: false } gift ? gift : null;

    /// <summary>Adds the gifts of a purchase to those of earlier purchases in the same offer.</summary>
    public void SaveGiftsOfPurchase(List<PackageContents> gifts) =>
        Gifts = Gifts is null ? gifts : [.. Gifts.Zip(gifts, (earlier, gift) => gift.IsEmpty ? earlier : gift)];

    /// <summary>Saves when the player first saw the offer, and limits its end to the given time.</summary>
    public void StartOfferCountdown(long maxEndTimeMs)
    {
        if (FirstSeenTime > 0)
            return;
        FirstSeenTime = GetCurrentTimeMsForOffer();
        CalculatedEndTimeMillis = Math.Min(CalculatedEndTimeMillis, maxEndTimeMs);
        EventRaiser.RequestPlayerDataSave();
    }

    public void IncrementAutomaticPopupCount()
    {
        ShownCount++;
        if (ShownCount >= Cap)
            LogManager.Log($"Special Offer with offer ID {OfferID} will be prevented because of cap: {Cap}");
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Marks a package as bought, or a gift as taken.</summary>
    /// <returns>True if the offer is over.</returns>
    public bool ClaimPackageAndCheckIfOfferEnds(int packageIndex, int claimLimit)
    {
        if (HasGifts())
        {
            PackageClaimed[packageIndex] = true;
            var areGiftsLeft = HasClaimablePackage();
            if (areGiftsLeft)
                return false;
            OfferClaimCount++;
            return OfferClaimCount >= claimLimit;
        }

        OfferClaimCount++;
        var canBuyAgain = OfferClaimCount < claimLimit;
        if (canBuyAgain)
            return false;
        PackageClaimed[packageIndex] = true;
        return true;
    }
}
