namespace RibbonRoom;

/// <summary>A package of a special offer, which says what is in it. Several offers may sell the same one.</summary>
public sealed partial class ShopSpecialOfferPackage : ShopBasePackage
{
    public override PackageContents Contents => OfferWithPackageIndex is var (offer, index) ? GetPackageContents(offer, index) : new();

    private (SpecialOfferConfig, int)? OfferWithPackageIndex => SpecialOfferHandler.FindPackage(GetProductId());

    /// <summary>All that is left of an offer that the configuration has dropped.</summary>
    private SpecialOfferPackage? LastClickedPackage =>
        CurrentGame.Player?.PopupOffersEntity?.LastClickedOfferPackage is { } clicked && clicked.PackageID == GetProductId()
            ? clicked
            : null;

    public static PackageContents GetPackageContents(SpecialOfferConfig offer, int packageIndex) =>
        offer.Packages[packageIndex].Rewards.OwnContents with
        {
            EventID = offer.FindEvent()?.ID ?? 0,
        };

    /// <summary>Pays what belongs to the offer's event, or keeps it. Its things are with the event already; its icon is told of either.</summary>
    public static void GrantEventContents(PackageContents contents, string reason)
    {
        if (contents.PostponedContents is { } later)
            CurrentGame.Player!.GetOffers().WaitingForEvents.Add(new() { Contents = later, Trigger = reason });
        if (contents.FindRecurringEvent() is not { IsActive: true } turn)
            return;
        if (contents.EventCurrency > 0 && turn is IEventCurrencyHandler currency)
        {
            EventBus<RecurringEvent.EventItemsBought>.Raise(new(turn.ID, contents.EventCurrency, currency.GetEventCurrencySprite()));
            currency.AddEventCurrency(contents.EventCurrency, reason);
        }
        else if (turn is IPurchasedItemHandler area && contents.Items.FirstOrDefault(item => area.IsOwnItemSet(item.SetID)) is { } thing)
            EventBus<RecurringEvent.EventItemsBought>.Raise(
                new(turn.ID, thing.Amount, CurrentGame.MainBoardData.GetBoardItemData(thing.SetID, thing.LevelID, skipWarning: true)?.Image)
            );
    }

    public override bool IsKnown => OfferWithPackageIndex != null || LastClickedPackage != null;

    public override bool IsOfferUnchanged(PendingPurchase pendingPurchase) => SpecialOfferHandler.IsOfferOpenForPurchase(pendingPurchase);

    public override void FillPendingPurchase(PendingPurchase pendingPurchase, PurchaseClick click)
    {
        var clicked = click.SpecialOfferPackage ?? LastClickedPackage;
        if ((SpecialOfferHandler.FindPackage(clicked) ?? OfferWithPackageIndex) is not var (offer, index))
        {
            pendingPurchase.Contents = clicked?.Rewards.OwnContents.ResolveRandomAmounts() ?? new();
            return;
        }

        pendingPurchase.Contents = GetPackageContents(offer, index).ResolveRandomAmounts();
        (pendingPurchase.Offer, pendingPurchase.OfferTrigger) = (CreateReportedOffer(offer, index), offer.GetPurchaseReason(index));
        (pendingPurchase.OfferID, pendingPurchase.Step) = (offer.OfferID, index);
        pendingPurchase.Turn = SpecialOfferHandler.FindSavedOffer(offer.OfferID)?.FirstSeenTime ?? 0;
        pendingPurchase.Gifts = offer.GetGiftsUnlockedBy(index);
    }

    public override void OnGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents) =>
        SpecialOfferHandler.Current!.CompletePurchase(pendingPurchase);
}
