namespace RibbonRoom;

public partial class SpecialOfferEntity
{
    /// <summary>What the player was promised as she paid, whatever the offer says by now: by the place of each package after the first.</summary>
    public List<PackageContents>? Gifts;

    public SpecialOfferEntity() { }

    public SpecialOfferEntity(SpecialOfferConfig offer, OfferWindow window, long end)
    {
        OfferID = offer.OfferID;
        FeatureID = offer.FeatureID;
        IsSpecialOffer = offer.IsSpecial;
        UseFeatureTime = offer.UseFeatureTime;
        UsesNonWeeklySchedule = !window.UseWeeklySchedule && !offer.UseFeatureTime;
        WeekOfYear = GetCurrentWeek();
        CalculatedEndTimeMillis = end;
        SetOfferType(offer);
        SetTimeWindow(window);
    }

    public long GetOfferClockTime() => SpecialOfferConfig.GetOfferClockTime(UseFeatureTime);

    public int GetCurrentWeek() => DateUtils.GetWeekOfYear(DateUtils.FromUnixMilliseconds(GetOfferClockTime()));

    public long GetRemainingMs() => Math.Max(0, CalculatedEndTimeMillis - GetOfferClockTime());

    /// <summary>Gifts wait for their turn; of the other kinds one choice is made.</summary>
    public bool HasClaimablePackage() => HasGifts() ? PackageClaimed.Contains(false) : !PackageClaimed.Contains(true);

    public bool CanBeShownAgain() => ShownCount < Cap;

    public bool IsRunning()
    {
        if (Ended)
            return false;
        var now = GetOfferClockTime();
        return FirstSeenTime <= now && now <= CalculatedEndTimeMillis;
    }

    /// <summary>In "1+1" and "1+2" gifts follow what was bought.</summary>
    public bool HasGifts() => Type is "1+1" or "1+2";

    public bool HasClaimableGift() => Enumerable.Range(0, PackageClaimed.Count).Any(IsGiftClaimable);

    /// <summary>Whether it was promised with what stands before it. Older records don't tell, and meant all that follows.</summary>
    public bool IsGiftClaimable(int packageIndex)
    {
        if (!HasGifts() || packageIndex < 1)
            return false;
        var isNext = PackageClaimed[packageIndex - 1] && !PackageClaimed[packageIndex];
        return isNext && (Gifts is null || FindPromisedGift(packageIndex) != null);
    }

    public PackageContents GetPackageContents(SpecialOfferConfig offer, int packageIndex) =>
        FindPromisedGift(packageIndex) ?? ShopSpecialOfferPackage.GetPackageContents(offer, packageIndex);

    public PackageContents? FindPromisedGift(int packageIndex) =>
        packageIndex > 0 && Gifts?.ElementAtOrDefault(packageIndex - 1) is { IsEmpty: false } gift ? gift : null;

    /// <summary>Of a later purchase in the same offer, too.</summary>
    public void AddPromisedGifts(List<PackageContents> gifts) =>
        Gifts = Gifts is null ? gifts : [.. Gifts.Zip(gifts, (earlier, gift) => gift.IsEmpty ? earlier : gift)];

    /// <summary>Only while nothing in it is bought.</summary>
    public void SetOfferType(SpecialOfferConfig offer)
    {
        Type = offer.Type;
        PackageClaimed = [.. Enumerable.Repeat(false, offer.GetPackageCount())];
    }

    /// <summary>A changed plan does not change how long the player was promised the offer.</summary>
    public void SetTimeWindow(OfferWindow window)
    {
        TimeStart = window.TimeStart;
        TimeEnd = window.TimeEnd;
        Cap = window.Cap;
        if (long.TryParse(window.TimeEnd, out long absolute))
            TimeEndNonWeekly = absolute;
    }

    /// <summary>From the first showing on the offer lasts no longer than planned.</summary>
    public void SaveFirstSeenTime(long endTime)
    {
        if (FirstSeenTime > 0)
            return;
        FirstSeenTime = GetOfferClockTime();
        CalculatedEndTimeMillis = Math.Min(CalculatedEndTimeMillis, endTime);
        EventBusRaiser.SaveBoard();
    }

    /// <summary>A showing that the player did not ask for counts when she has put it away.</summary>
    public void CountAutomaticShowing()
    {
        ShownCount++;
        if (ShownCount >= Cap)
            LogManager.Log($"Special Offer with offer ID {OfferID} will be prevented because of cap: {Cap}");
        EventBusRaiser.SaveBoard();
    }

    /// <summary>Books a package that was bought or given.</summary>
    /// <returns>Whether the offer is over.</returns>
    public bool ClaimPackage(int packageIndex, int claimLimit)
    {
        if (HasGifts())
        {
            PackageClaimed[packageIndex] = true;
            var areGiftsLeft = HasClaimablePackage();
            if (areGiftsLeft)
                return false;
        }
        OfferClaimCount++;
        if (OfferClaimCount < claimLimit)
            return false;
        PackageClaimed[packageIndex] = true;
        return true;
    }
}
