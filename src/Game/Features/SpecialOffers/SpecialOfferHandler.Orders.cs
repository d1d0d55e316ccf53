namespace RibbonRoom;

// What was paid for reaches the player: at once, or as soon as its event can take it. Gifts that she leaves come when the offer ends.
public sealed partial class SpecialOfferHandler
{
    public static (SpecialOfferConfig Offer, int Index)? FindPackage(SpecialOfferPackage? package) =>
        package is null ? null : Find(each => each == package);

    /// <summary>For an order that nobody noted down. Several offers may sell the product; one that runs is the likelier.</summary>
    public static (SpecialOfferConfig Offer, int Index)? FindPackage(string productID) =>
        Find(package => package.PackageID == productID && !package.IsFree);

    public static SpecialOfferEntity? FindRecord(string offerID) => Record.Offers.Find(record => record.OfferID == offerID);

    /// <summary>Whether the turn of the offer that sold it still runs and has not been paid for, so that its gifts can be taken there.</summary>
    public static bool IsAwaited(PendingPurchase slip) =>
        Current != null
        && FindConfig(slip.OfferID) is { } offer
        && FindRecord(slip.OfferID) is { Ended: false } record
        && record.FirstSeenTime == slip.Turn
        // It may have become one of another kind since.
        && slip.Gifts.Count == offer.GetGiftCount()
        && slip.Step < record.PackageClaimed.Count
        && !record.PackageClaimed[slip.Step]
        // At a start the server may not have told the time yet.
        && (record.GetCorrectCurrentTime() == 0 || record.IsRunning());

    internal void Book(PendingPurchase slip)
    {
        FindRecord(slip.OfferID)!.Promise(slip.Gifts);
        Claim(FindConfig(slip.OfferID)!, slip.Step);
    }

    private static (SpecialOfferConfig, int)? Find(Predicate<SpecialOfferPackage> match)
    {
        foreach (var offer in Offers.OrderByDescending(offer => FindRecord(offer.OfferID)?.IsRunning() == true))
            if (offer.Packages.FindIndex(match) is >= 0 and var index)
                return (offer, index);
        return null;
    }

    private static void HandOverGifts(SpecialOfferEntity record)
    {
        if (!record.IsGiftWaiting())
            return;
        // Of a plan that has changed its kind only the promise is left.
        var offer = FindConfig(record.OfferID) is { } planned && planned.Type == record.Type ? planned : null;
        List<GrantedRewards> gifts = [];
        for (int package = 1; package < record.PackageClaimed.Count; package++)
        {
            if (!record.IsGift(package))
                continue;
            record.PackageClaimed[package] = true;
            if ((offer is null ? record.PromiseOf(package) : record.ContentsOf(offer, package)) is { } gift)
                gifts.Add(PayGift(gift, offer?.GetGiftTrigger(package) ?? $"purchase_{record.OfferID}"));
        }

        GrantedRewards.Join(gifts).ShowWhenFree(new() { Title = "key_offer_gifts_arrive" }).Forget();
    }

    internal static GrantedRewards PayGift(PackageContents gift, string trigger)
    {
        var contents = gift.Settle().SetAsideForEvent();
        var payment = (contents with { EventCurrency = 0 }).Pay(trigger);
        ShopTieredOfferPackage.PayEvent(contents, trigger);
        return payment;
    }

    /// <summary>An event that has begun again takes what was bought for it.</summary>
    private void SupplyEvents()
    {
        foreach (
            var goods in Record.WaitingForEvents.FindAll(goods => goods.Contents.FindEvent() is { IsActive: true, IsInitialized: true })
        )
        {
            Record.WaitingForEvents.Remove(goods);
            new PackageContents { Items = goods.Contents.ItemsInTurn() }.Pay(goods.Trigger);
            ShopTieredOfferPackage.PayEvent(goods.Contents, goods.Trigger);
            SaveBoard();
        }
    }
}
