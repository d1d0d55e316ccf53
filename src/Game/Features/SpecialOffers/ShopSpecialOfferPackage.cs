namespace RibbonRoom;

/// <summary>A package whose contents are defined by a special offer.</summary>
public sealed partial class ShopSpecialOfferPackage : ShopPackage
{
    public override PackageContents Contents => OfferAndPackageIndex is var (offer, index) ? GetPackageContents(offer, index) : new();

    private (SpecialOfferConfig, int)? OfferAndPackageIndex => SpecialOfferHandler.FindOfferAndPackageIndex(GetProductId());

    /// <summary>The package that the player clicked last. It is known even if its offer is no longer in the configuration.</summary>
    private SpecialOfferPackageConfig? LastClickedPackage =>
        CurrentGame.Player?.PopupOffersEntity?.LastClickedOfferPackage is { } clicked && clicked.PackageID == GetProductId()
            ? clicked
            : null;

    public static PackageContents GetPackageContents(SpecialOfferConfig offer, int packageIndex) =>
        offer.Packages[packageIndex].Rewards.ConfiguredContents with
        {
            EventID = offer.FindEventHandler()?.ID ?? 0,
        };

    /// <summary>Grants the bought currency of an event. Contents for an event that is not running are saved until it runs again.</summary>
    public static void GrantEventCurrencyAndSavePostponedContents(PackageContents contents, string reason)
    {
        if (contents.PostponedEventContents is { } postponedContents)
            CurrentGame.Player!.GetPopupOffersEntity().WaitingForEvents.Add(new() { Contents = postponedContents, Trigger = reason });
        GrantEventCurrencyOrNotifyOfEventItems(contents, reason);
    }

    /// <summary>
    /// If the offer's event is active, grants the bought event currency, or reports the bought event items, which were already granted.
    /// </summary>
    internal static void GrantEventCurrencyOrNotifyOfEventItems(PackageContents contents, string reason)
    {
        if (contents.FindRecurringEvent() is not { IsActive: true } recurringEvent)
            return;
        if (contents.EventCurrency > 0 && recurringEvent is IEventWithOwnCurrency currency)
        {
            EventBus<RecurringEvent.EventItemsBought>.Raise(
                new(recurringEvent.ID, contents.EventCurrency, currency.GetEventCurrencySprite())
            );
            currency.AddEventCurrency(contents.EventCurrency, reason);
        }
        else if (recurringEvent is IFeatureSavingPurchasedItems itemHandler)
            NotifyOfGrantedEventItems(contents, recurringEvent.ID, itemHandler);
    }

    private static void NotifyOfGrantedEventItems(PackageContents contents, int eventID, IFeatureSavingPurchasedItems itemHandler)
    {
        var eventItem = contents.Items.FirstOrDefault(item => itemHandler.IsItemSetOfFeature(item.SetID));
        if (eventItem == null)
            return;
        var itemData = CurrentGame.MainBoardData.GetItemInCurrentChainVersion(eventItem.SetID, eventItem.LevelID, skipWarning: true);
        EventBus<RecurringEvent.EventItemsBought>.Raise(new(eventID, eventItem.Amount, itemData?.Image));
    }

    public override bool IsKnown => OfferAndPackageIndex != null || LastClickedPackage != null;

    public override bool IsOfferUnchangedSince(PendingPurchase pendingPurchase) =>
        SpecialOfferHandler.IsOfferStillAvailable(pendingPurchase);

    public override void AddOfferDetailsToPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        var clickedPackage = click.SpecialOfferPackage ?? LastClickedPackage;
        var offerWithPackageIndex = SpecialOfferHandler.FindOfferAndPackageIndex(clickedPackage) ?? OfferAndPackageIndex;
        if (offerWithPackageIndex == null)
        {
            pendingPurchase.Contents = clickedPackage?.Rewards.ConfiguredContents.PickExactContentsToGrant() ?? new();
            return;
        }

        var (offer, index) = offerWithPackageIndex.Value;
        pendingPurchase.Contents = GetPackageContents(offer, index).PickExactContentsToGrant();
        pendingPurchase.Offer = CreateOfferReportValues(offer, index);
        pendingPurchase.OfferTrigger = offer.GetReportedPurchaseReason(index);
        pendingPurchase.OfferID = offer.OfferID;
        pendingPurchase.Step = index;
        pendingPurchase.Turn = SpecialOfferHandler.FindSavedOffer(offer.OfferID)?.FirstSeenTime ?? 0;
        pendingPurchase.Gifts = offer.GetGiftsUnlockedByPackage(index);
    }

    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents) =>
        SpecialOfferHandler.Current!.CompletePurchase(pendingPurchase);
}
