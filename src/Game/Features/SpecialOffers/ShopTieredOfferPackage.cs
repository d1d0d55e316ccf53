using static RibbonRoom.BalanceShopConfigModel;

namespace RibbonRoom;

/// <summary>A package of a special offer, which says what is in it. Several offers may sell the same one.</summary>
public sealed partial class ShopTieredOfferPackage : ShopBaseSpecialOffer
{
    public override PackageContents Contents => Offered is var (offer, index) ? ContentsOf(offer, index) : new();

    protected override BalanceShopPackageModel? Remote =>
        EntryIn(Balance.TieredPackageList) ?? EntryIn(Balance.BoardEventPackageList) ?? base.Remote;

    private (SpecialOfferConfig, int)? Offered => SpecialOfferHandler.FindPackage(GetPlatformBasedPackageID());

    /// <summary>All that is left of an offer that the configuration has dropped.</summary>
    private SpecialOfferPackage? LastClicked =>
        Live.Player?.PopupOffersEntity?.LastClickedOfferPackage is { } clicked && clicked.PackageID == GetPlatformBasedPackageID()
            ? clicked
            : null;

    public static PackageContents ContentsOf(SpecialOfferConfig offer, int index) =>
        ContentsOf(offer.Packages[index]) with
        {
            EventID = offer.FindEvent()?.ID ?? 0,
        };

    /// <summary>Pays what belongs to the offer's event, or keeps it. Its things are with the event already; its icon is told of either.</summary>
    public static void PayEvent(PackageContents contents, string trigger)
    {
        if (contents.Later is { } later)
            Live.Player!.GetOffers().WaitingForEvents.Add(new() { Contents = later, Trigger = trigger });
        if (contents.FindEvent() is not { IsActive: true } turn)
            return;
        if (contents.EventCurrency > 0 && turn is IEventCurrencyHandler currency)
        {
            EventBus<RecurringEvent.GoodsBought>.Raise(new(turn.ID, contents.EventCurrency, currency.GetOfferEventCurrencySprite()));
            currency.IncreaseEventCurrency(contents.EventCurrency, trigger);
        }
        else if (
            turn is IPurchaseRewardAreaHandler area
            && contents.Items.FirstOrDefault(item => area.IsPurchaseRewardItemExists(item.SetID)) is { } thing
        )
            EventBus<RecurringEvent.GoodsBought>.Raise(
                new(turn.ID, thing.Amount, Live.MainBoard.GetBoardItemData(thing.SetID, thing.LevelID, skipWarning: true)?.Image)
            );
    }

    public override bool IsKnown => Offered != null || LastClicked != null;

    public override bool IsAwaited(OrderSlip slip) => SpecialOfferHandler.IsAwaited(slip);

    public override void Describe(OrderSlip slip, PurchaseClick click)
    {
        var clicked = click.OfferItemPackage ?? LastClicked;
        if ((SpecialOfferHandler.FindPackage(clicked) ?? Offered) is not var (offer, index))
        {
            slip.Contents = clicked is null ? new() : ContentsOf(clicked).Settle();
            return;
        }

        slip.Contents = ContentsOf(offer, index).Settle();
        (slip.Offer, slip.OfferTrigger) = (Describe(offer, index), offer.GetOfferTrigger(index));
        (slip.OfferID, slip.Step) = (offer.OfferID, index);
        slip.Turn = SpecialOfferHandler.FindRecord(offer.OfferID)?.FirstSeenTime ?? 0;
        if (offer.HasGifts())
            slip.Gifts = [.. Enumerable.Range(1, offer.GetPackageCount() - 1).Select(gift => ContentsOf(offer, gift).Settle())];
    }

    public override void Book(BoardEntity player, OrderSlip slip, PackageContents paid) => SpecialOfferHandler.Current!.Book(slip);

    private static PackageContents ContentsOf(SpecialOfferPackage package) =>
        new(package.Rewards.GemAmount ?? 0, package.Rewards.EnergyAmount ?? 0)
        {
            Boosters = PackageContents.BoostersOf(package.Rewards.BoosterCountById ?? []),
            Items = package.Rewards.BundleItemsExtra ?? [],
            EventCurrency = package.Rewards.EventCurrency ?? 0,
        };
}
