namespace RibbonRoom;

// What was paid for reaches the player: at once, or as soon as its event can take it. Gifts that she leaves come when the offer ends.
public sealed partial class SpecialOfferHandler
{
    public static (SpecialOfferConfig Offer, int Index)? FindPackage(SpecialOfferPackage? package) =>
        package is null ? null : Find(each => each == package);

    /// <summary>For an order that nobody noted down. Several offers may sell the product; one that runs is the likelier.</summary>
    public static (SpecialOfferConfig Offer, int Index)? FindPackage(string productID) =>
        Find(package => package.PackageID == productID && !package.IsFree);

    public static SpecialOfferEntity? FindSavedOffer(string offerID) => SavedOffers.Offers.Find(record => record.OfferID == offerID);

    /// <summary>Whether the turn of the offer that sold it still runs and has not been paid for, so that its gifts can be taken there.</summary>
    public static bool IsOfferOpenForPurchase(PendingPurchase pendingPurchase) =>
        Current != null
        && FindOfferConfig(pendingPurchase.OfferID) is { } offer
        && FindSavedOffer(pendingPurchase.OfferID) is { Ended: false } record
        && record.FirstSeenTime == pendingPurchase.Turn
        // It may have become one of another kind since.
        && pendingPurchase.Gifts.Count == offer.GetGiftCount()
        && pendingPurchase.Step < record.PackageClaimed.Count
        && !record.PackageClaimed[pendingPurchase.Step]
        // At a start the server may not have told the time yet.
        && (record.GetOfferClockTime() == 0 || record.IsRunning());

    internal void CompletePurchase(PendingPurchase pendingPurchase)
    {
        FindSavedOffer(pendingPurchase.OfferID)!.AddPromisedGifts(pendingPurchase.Gifts);
        ClaimPackage(FindOfferConfig(pendingPurchase.OfferID)!, pendingPurchase.Step);
    }

    private static (SpecialOfferConfig, int)? Find(Predicate<SpecialOfferPackage> match)
    {
        foreach (var offer in ConfiguredOffers.OrderByDescending(offer => FindSavedOffer(offer.OfferID)?.IsRunning() == true))
            if (offer.Packages.FindIndex(match) is >= 0 and var index)
                return (offer, index);
        return null;
    }

    private static void GrantRemainingGifts(SpecialOfferEntity savedOffer)
    {
        if (!savedOffer.HasClaimableGift())
            return;
        // Of a plan that has changed its kind only the promise is left.
        var offer = FindOfferConfig(savedOffer.OfferID) is { } planned && planned.Type == savedOffer.Type ? planned : null;
        List<GrantedRewards> gifts = [];
        for (int package = 1; package < savedOffer.PackageClaimed.Count; package++)
        {
            if (!savedOffer.IsGiftClaimable(package))
                continue;
            savedOffer.PackageClaimed[package] = true;
            if ((offer is null ? savedOffer.FindPromisedGift(package) : savedOffer.GetPackageContents(offer, package)) is { } gift)
                gifts.Add(GrantGift(gift, offer?.GetGiftReason(package) ?? $"purchase_{savedOffer.OfferID}"));
        }

        GrantedRewards.Combine(gifts).ShowWhenPlayerIsIdle(new() { TitleKey = "key_offer_gifts_arrive" }).FireAndForget();
    }

    internal static GrantedRewards GrantGift(PackageContents gift, string reason)
    {
        var contents = gift.ResolveRandomAmounts().PostponeEventItems();
        var payment = (contents with { EventCurrency = 0 }).GrantReward(reason);
        ShopSpecialOfferPackage.GrantEventContents(contents, reason);
        return payment;
    }

    /// <summary>An event that has begun again takes what was bought for it.</summary>
    private void GrantWaitingEventItems()
    {
        foreach (
            var goods in SavedOffers.WaitingForEvents.FindAll(goods =>
                goods.Contents.FindRecurringEvent() is { IsActive: true, IsInitialized: true }
            )
        )
        {
            SavedOffers.WaitingForEvents.Remove(goods);
            new PackageContents { Items = goods.Contents.GetInterleavedItems() }.GrantReward(goods.Trigger);
            ShopSpecialOfferPackage.GrantEventContents(goods.Contents, goods.Trigger);
            SaveBoard();
        }
    }
}
