using VevazAzovaz.RecurringEvents;

namespace VevazAzovaz.Shop;

/// <summary>A package of a special offer, which says what is in it.</summary>
public sealed partial class ShopTieredOfferPackage : ShopBaseSpecialOffer
{
    public override PackageContents Contents => Offered is var (offer, index) ? ContentsOf(offer, index) : new();

    /// <summary>What an event's offer gives can only be used there, so an order that comes too late waits for the next turn.</summary>
    public override bool IsGrantable =>
        Offered is var (offer, index)
        && offer.Packages[index].Rewards is var rewards
        && (rewards.EventCurrency == 0 || offer.FindEvent() is { IsActive: true } and IEventCurrencyHandler)
        && (offer.FindEvent() is null or { IsActive: true } || rewards.BundleItemsExtra.TrueForAll(IsOfTheMainBoard));

    public override string OfferTrigger => Offered is var (offer, index) ? offer.GetOfferTrigger(index) : "";

    private (AddressableOfferItemConfig, int)? Offered => AddressableSpecialOfferHandler.FindPackage(SerializedAndroidPackageID);

    private static bool IsOfTheMainBoard(BundleItemExtra item) => Live.MainBoard.BoardItemDictionary?.ContainsKey(item.SetID) == true;

    public static PackageContents ContentsOf(AddressableOfferItemConfig offer, int index)
    {
        var rewards = offer.Packages[index].Rewards;
        return new(rewards.GemAmount, rewards.EnergyAmount)
        {
            Boosters = PackageContents.BoostersOf(rewards.BoosterCountById),
            Items = rewards.BundleItemsExtra,
            EventCurrency = rewards.EventCurrency,
            EventCurrencyPicture = (offer.FindEvent() as IEventCurrencyHandler)?.GetOfferEventCurrencySprite(),
        };
    }

    /// <summary>Pays the currency of the offer's event. Its things are with the event already; its icon is told of either.</summary>
    public static void PayEvent(AddressableOfferItemConfig offer, PackageContents contents, string trigger)
    {
        if (offer.FindEvent() is not { } turn)
            return;
        int flights = Math.Sign(contents.Gems) + Math.Sign(contents.Energy);
        if (contents.EventCurrency > 0 && turn is IEventCurrencyHandler currency)
        {
            EventBus<RecurringEvent.GoodsBought>.Raise(
                new(turn.ID, contents.EventCurrency, currency.GetOfferEventCurrencySprite(), flights)
            );
            currency.IncreaseEventCurrency(contents.EventCurrency, trigger, updateBoardIcon: true);
        }
        else if (
            turn is IPurchaseRewardAreaHandler area
            && contents.Items.FirstOrDefault(item => area.IsPurchaseRewardItemExists(item.SetID)) is { } thing
        )
            EventBus<RecurringEvent.GoodsBought>.Raise(
                new(turn.ID, thing.Amount, Live.MainBoard.GetBoardItemData(thing.SetID, thing.LevelID, true)?.Image, flights)
            );
    }

    public override void Book(BoardEntity player)
    {
        if (Offered is not var (offer, index))
            return;
        PayEvent(offer, Contents, $"purchase_{GetPlatformBasedPackageID()}{OfferTrigger}");
        AddressableSpecialOfferHandler.Current?.Claim(offer, index);
    }
}
