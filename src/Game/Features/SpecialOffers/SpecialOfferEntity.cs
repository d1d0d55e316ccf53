namespace RibbonRoom;

public partial class SpecialOfferEntity
{
    /// <summary>What the player was promised as she paid, whatever the offer says by now: by the place of each package after the first.</summary>
    public List<PackageContents>? Gifts;

    public SpecialOfferEntity() { }

    public SpecialOfferEntity(SpecialOfferConfig offer, OfferWindow window, long end)
    {
        (OfferID, FeatureID, IsSpecialOffer) = (offer.OfferID, offer.FeatureID, offer.IsSpecial);
        (UseFeatureTime, UsesNonWeeklySchedule) = (offer.UseFeatureTime, !window.UseWeeklySchedule && !offer.UseFeatureTime);
        WeekOfYear = GetCurrentWeek();
        CalculatedEndTimeMillis = end;
        TakeKind(offer);
        TakeWindow(window);
    }

    public long GetCorrectCurrentTime() => SpecialOfferConfig.GetCorrectCurrentTime(UseFeatureTime);

    public int GetCurrentWeek() => DateUtils.GetWeekOfYear(DateUtils.UnixTimeStampMsToDateTime(GetCorrectCurrentTime()));

    public long GetRemainingTime() => Math.Max(0, CalculatedEndTimeMillis - GetCorrectCurrentTime());

    /// <summary>Gifts wait for their turn; of the other kinds one choice is made.</summary>
    public bool HasAnythingLeft() => HasGifts() ? PackageClaimed.Contains(false) : !PackageClaimed.Contains(true);

    public bool IsBelowCap() => ShownCount < Cap;

    public bool IsRunning() => !Ended && GetCorrectCurrentTime() is var now && now <= CalculatedEndTimeMillis && now >= FirstSeenTime;

    /// <summary>In "1+1" and "1+2" gifts follow what was bought.</summary>
    public bool HasGifts() => Type is "1+1" or "1+2";

    public bool IsGiftWaiting() => Enumerable.Range(0, PackageClaimed.Count).Any(IsGift);

    /// <summary>Whether it was promised with what stands before it. Older records don't tell, and meant all that follows.</summary>
    public bool IsGift(int package) =>
        HasGifts()
        && package > 0
        && (PackageClaimed[package - 1], PackageClaimed[package]) == (true, false)
        && (Gifts is null || PromiseOf(package) != null);

    public PackageContents ContentsOf(SpecialOfferConfig offer, int package) =>
        PromiseOf(package) ?? ShopTieredOfferPackage.ContentsOf(offer, package);

    public PackageContents? PromiseOf(int package) =>
        package > 0 && Gifts?.ElementAtOrDefault(package - 1) is { IsEmpty: false } gift ? gift : null;

    /// <summary>Of a later purchase in the same offer, too.</summary>
    public void Promise(List<PackageContents> gifts) =>
        Gifts = Gifts is null ? gifts : [.. Gifts.Zip(gifts, (earlier, gift) => gift.IsEmpty ? earlier : gift)];

    /// <summary>Only while nothing in it is bought.</summary>
    public void TakeKind(SpecialOfferConfig offer) =>
        (Type, PackageClaimed) = (offer.Type, [.. Enumerable.Repeat(false, offer.GetPackageCount())]);

    /// <summary>A changed plan does not change how long the player was promised the offer.</summary>
    public void TakeWindow(OfferWindow window)
    {
        (TimeStart, TimeEnd, Cap) = (window.TimeStart, window.TimeEnd, window.Cap);
        if (long.TryParse(window.TimeEnd, out long absolute))
            TimeEndNonWeekly = absolute;
    }

    /// <summary>From the first showing on the offer lasts no longer than planned.</summary>
    public void PopupSeen(long endTime)
    {
        if (FirstSeenTime > 0)
            return;
        FirstSeenTime = GetCorrectCurrentTime();
        CalculatedEndTimeMillis = Math.Min(CalculatedEndTimeMillis, endTime);
        EventBusRaiser.SaveBoard();
    }

    /// <summary>A showing that the player did not ask for counts when she has put it away.</summary>
    public void PopupDismissedViaAutoPopup()
    {
        if (++ShownCount >= Cap)
            LogManager.Log($"Special Offer with offer ID {OfferID} will be prevented because of cap: {Cap}");
        EventBusRaiser.SaveBoard();
    }

    /// <summary>Books a package that was bought or given.</summary>
    /// <returns>Whether the offer is over.</returns>
    public bool Claim(int package, int claimLimit)
    {
        if (HasGifts())
            PackageClaimed[package] = true;
        if (HasGifts() && HasAnythingLeft())
            return false;
        OfferClaimCount++;
        if (OfferClaimCount < claimLimit)
            return false;
        return PackageClaimed[package] = true;
    }
}
