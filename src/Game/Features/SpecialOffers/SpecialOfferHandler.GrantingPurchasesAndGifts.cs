namespace RibbonRoom;

// Grants what the player has bought in an offer, or saves it until the offer's event is active again. Gifts that the player has not taken
// are granted when the offer ends.
public sealed partial class SpecialOfferHandler
{
    public (SpecialOfferConfig Offer, int Index)? FindOfferAndPackageIndex(SpecialOfferPackageConfig? package) =>
        package is null ? null : FindOffer(each => each == package);

    /// <summary>Finds the package with a product id, for purchases whose offer was not saved. Active offers are preferred.</summary>
    public (SpecialOfferConfig Offer, int Index)? FindOfferAndPackageIndex(string productID) =>
        FindOffer(package => package.PackageID == productID && !package.IsFree);

    public static SpecialOfferEntity? FindSavedOffer(string offerID) =>
        SavedOffers.Offers.Find(savedOffer => savedOffer.OfferID == offerID);

    /// <summary>True if the offer of a purchase is still active and the package was not bought yet.</summary>
    public bool IsOfferStillAvailable(PendingPurchase pendingPurchase)
    {
        if (FindOfferConfig(pendingPurchase.OfferID) is not { } offer)
            return false;
        var savedOffer = FindSavedOffer(pendingPurchase.OfferID);
        if (savedOffer is not { Ended: false })
            return false;
        var hasOfferStartedAgain = savedOffer.FirstSeenTime != pendingPurchase.OfferRunId;
        if (hasOfferStartedAgain)
            return false;
        // The offer's type, and with it the number of packages, may have changed since the purchase.
        var hasPackageCountChanged =
            pendingPurchase.Gifts.Count != offer.GetGiftCount() || pendingPurchase.Step >= savedOffer.PackageClaimed.Count;
        if (hasPackageCountChanged)
            return false;
        if (savedOffer.PackageClaimed[pendingPurchase.Step])
            return false;
        // Right after the start of the game, the server's time may be unknown. The offer then counts as available.
        var isTimeUnknown = savedOffer.GetCurrentTimeMsForOffer() == 0;
        return isTimeUnknown || savedOffer.IsRunning();
    }

    internal void CompletePurchase(PendingPurchase pendingPurchase)
    {
        FindSavedOffer(pendingPurchase.OfferID)!.SaveGiftsOfPurchase(pendingPurchase.Gifts);
        MarkPackageAsClaimed(FindOfferConfig(pendingPurchase.OfferID)!, pendingPurchase.Step);
    }

    private (SpecialOfferConfig, int)? FindOffer(Predicate<SpecialOfferPackageConfig> isMatch)
    {
        foreach (var offer in ConfiguredOffers.OrderByDescending(offer => FindSavedOffer(offer.OfferID)?.IsRunning() == true))
        {
            var packageIndex = offer.Packages.FindIndex(isMatch);
            if (packageIndex >= 0)
                return (offer, packageIndex);
        }
        return null;
    }

    private void GrantRemainingGifts(SpecialOfferEntity savedOffer)
    {
        if (!savedOffer.HasClaimableGift())
            return;
        // If the offer's type has changed since the purchase, its configured gifts may be different, so only the gifts that were saved at
        // the purchase are granted.
        var configuredOffer = FindOfferConfig(savedOffer.OfferID);
        var offer = configuredOffer?.Type == savedOffer.Type ? configuredOffer : null;
        List<GrantedRewards> grantedGifts = [];
        SaveChanges.ChangeDespiteErrors(CurrentGame.Player!, runStep =>
        {
            grantedGifts.Clear();
            const int firstGift = 1;
            for (int package = firstGift; package < savedOffer.PackageClaimed.Count; package++)
            {
                if (!savedOffer.IsGiftClaimable(package))
                    continue;
                savedOffer.PackageClaimed[package] = true;
                int giftIndex = package;
                runStep(() =>
                {
                    if (TryGrantGift(savedOffer, offer, giftIndex) is { } grantedGift)
                        grantedGifts.Add(grantedGift);
                });
            }
        });

        GrantedRewards
            .CombineGrantedRewards(grantedGifts)
            .ShowWhenPlayerIsIdle(new() { TitleKey = "key_offer_gifts_arrive" })
            .FireAndForget();
    }

    private static GrantedRewards? TryGrantGift(SpecialOfferEntity savedOffer, SpecialOfferConfig? offer, int packageIndex)
    {
        var gift = offer is null ? savedOffer.FindSavedGift(packageIndex) : savedOffer.GetPackageContents(offer, packageIndex);
        if (gift == null)
            return null;
        var reason = offer?.GetGiftReasonForAnalytics(packageIndex) ?? $"purchase_{savedOffer.OfferID}";
        return GrantGift(gift, reason);
    }

    internal static GrantedRewards GrantGift(PackageContents gift, string reason)
    {
        var contents = gift.PickExactContentsToGrant().PostponeItemsOfInactiveEvent();
        var grantedRewards = (contents with { EventCurrency = 0 }).GrantReward(reason);
        ShopSpecialOfferPackage.GrantEventCurrencyAndSaveContentsForNextEventRun(contents, reason);
        return grantedRewards;
    }

    /// <summary>Grants purchased event items whose event is active again.</summary>
    private void GrantPostponedEventItems()
    {
        var grantablePurchases = SavedOffers.WaitingForEvents.FindAll(purchase =>
            purchase.Contents.FindRecurringEvent() is { IsActive: true, IsAvailable: true }
        );
        foreach (var purchase in grantablePurchases)
        {
            SaveChanges.ChangeDespiteErrors(CurrentGame.Player!, runStep =>
            {
                SavedOffers.WaitingForEvents.Remove(purchase);
                var items = new PackageContents { Items = purchase.Contents.SplitIntoSingleItemsOfAlternatingKinds() };
                runStep(() => items.GrantReward(purchase.Trigger));
                runStep(() => ShopSpecialOfferPackage.GrantEventCurrencyOrNotifyOfEventItems(purchase.Contents, purchase.Trigger));
                runStep(SavePlayerData);
            });
        }
    }

    /// <summary>Marks a package as bought, or a gift as taken. If there are gifts left, the offer opens again.</summary>
    public void MarkPackageAsClaimed(SpecialOfferConfig offer, int packageIndex)
    {
        if (FindSavedOffer(offer.OfferID) is not { Ended: false } savedOffer)
            return;
        var isOfferOver = savedOffer.ClaimPackageAndCheckIfOfferEnds(packageIndex, offer.ClaimLimit);
        if (isOfferOver)
            EndOffer(savedOffer);
        else if (savedOffer.HasGifts() && savedOffer.HasClaimablePackage())
            QueueOfferPopup(offer, PopupPriority.RequestedByPlayer, SpecialOfferOpenReason.None);
        SavePlayerData();
    }
}
