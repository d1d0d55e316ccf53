/*
 * Resolves the package to an offer by the platform's package id and sells what that offer
 * configures. Describe settles the contents and writes them on the purchase slip with the offer's
 * details, and Book passes the slip to the offer handler. PayEvent needs no package: it takes paid
 * contents and deals with the part that belongs to a recurring event.
 */
namespace RibbonRoom;

/// <summary>A package of a special offer, which says what is in it. Several offers may sell the same one.</summary>
public sealed partial class ShopTieredOfferPackage : ShopBasePackage
{
    public override PackageContents Contents => Offered is var (offer, index) ? ContentsOf(offer, index) : new();

    private (SpecialOfferConfig, int)? Offered => SpecialOfferHandler.FindPackage(GetPlatformBasedPackageID());

    /// <summary>All that is left of an offer that the configuration has dropped.</summary>
    private SpecialOfferPackage? LastClicked =>
        CurrentGame.Player?.PopupOffersEntity?.LastClickedOfferPackage is { } clicked && clicked.PackageID == GetPlatformBasedPackageID()
            ? clicked
            : null;

    /// <summary>
    /// Copies the configured goods before it sets the event, so the configuration stays unchanged.
    /// An offer without an event gets 0.
    /// </summary>
    public static PackageContents ContentsOf(SpecialOfferConfig offer, int index) =>
        offer.Packages[index].Rewards.Goods with
        {
            EventID = offer.FindEvent()?.ID ?? 0,
        };

    /// <summary>Pays what belongs to the offer's event, or keeps it. Its things are with the event already; its icon is told of either.</summary>
    public static void PayEvent(PackageContents contents, string trigger)
    {
        // This comes before the check for an active event, so that the contents for later are kept
        // even if no event is running now.
        if (contents.Later is { } later)
            CurrentGame.Player!.GetOffers().WaitingForEvents.Add(new() { Contents = later, Trigger = trigger });
        if (contents.FindEvent() is not { IsActive: true } turn)
            return;
        // At most one announcement is raised. Currency goes first if the event handles it;
        // otherwise it is the first item that the event accepts, and further items are not
        // announced.
        if (contents.EventCurrency > 0 && turn is IEventCurrencyHandler currency)
        {
            EventBus<RecurringEvent.GoodsBought>.Raise(new(turn.ID, contents.EventCurrency, currency.GetEventCurrencySprite()));
            currency.IncreaseEventCurrency(contents.EventCurrency, trigger);
        }
        else if (
            turn is IPurchaseRewardAreaHandler area
            && contents.Items.FirstOrDefault(item => area.IsPurchaseRewardItemExists(item.SetID)) is { } thing
        )
            EventBus<RecurringEvent.GoodsBought>.Raise(
                new(turn.ID, thing.Amount, CurrentGame.MainBoard.GetBoardItemData(thing.SetID, thing.LevelID, skipWarning: true)?.Image)
            );
    }

    public override bool IsKnown => Offered != null || LastClicked != null;

    public override bool IsAwaited(PendingPurchase slip) => SpecialOfferHandler.IsAwaited(slip);

    public override void Describe(PendingPurchase slip, PurchaseClick click)
    {
        // The clicked package is looked up before the package id. Several offers may sell the same
        // id, and the click tells which of them was meant.
        var clicked = click.OfferItemPackage ?? LastClicked;
        if ((SpecialOfferHandler.FindPackage(clicked) ?? Offered) is not var (offer, index))
        {
            // Without an offer the slip only gets contents: those of the clicked package, or empty
            // ones if there is none.
            slip.Contents = clicked?.Rewards.Goods.Settle() ?? new();
            return;
        }

        slip.Contents = ContentsOf(offer, index).Settle();
        (slip.Offer, slip.OfferTrigger) = (Describe(offer, index), offer.GetOfferTrigger(index));
        (slip.OfferID, slip.Step) = (offer.OfferID, index);
        // The time when the offer was first seen tells one run of it from another. It is 0 if the
        // offer has no record.
        slip.Turn = SpecialOfferHandler.FindRecord(offer.OfferID)?.FirstSeenTime ?? 0;
        slip.Gifts = offer.GetGiftsBehind(index);
    }

    public override void Book(BoardEntity player, PendingPurchase slip, PackageContents paid) => SpecialOfferHandler.Current!.Book(slip);
}
