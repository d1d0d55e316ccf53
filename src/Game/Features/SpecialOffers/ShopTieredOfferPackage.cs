using VevazAzovaz.RecurringEvents;

namespace VevazAzovaz.Shop;

/// <summary>A package of a special offer, which says what is in it.</summary>
public sealed partial class ShopTieredOfferPackage : ShopBaseSpecialOffer
{
    public override PackageContents Contents => Offered is var (offer, index) ? ContentsOf(offer, index) : new();

    /// <summary>What an event's offer gives can only be used there, so an order that comes too late waits for the next turn.</summary>
    public override bool IsGrantable =>
        Offered is var (offer, index)
        && (offer.Packages[index].Rewards.EventCurrency == 0 || offer.FindEvent() is { IsActive: true } and IEventCurrencyHandler);

    public override string OfferTrigger => Offered is var (offer, index) ? offer.GetOfferTrigger(index) : "";

    private (AddressableOfferItemConfig, int)? Offered => AddressableSpecialOfferHandler.FindPackage(SerializedAndroidPackageID);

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

    public static void PayEventCurrency(AddressableOfferItemConfig offer, PackageContents contents, string trigger)
    {
        if (contents.EventCurrency < 1 || offer.FindEvent() is not { } turn || turn is not IEventCurrencyHandler currency)
            return;
        EventBus<RecurringEvent.CurrencyBought>.Raise(new(turn.ID, contents.EventCurrency));
        currency.IncreaseEventCurrency(contents.EventCurrency, trigger, updateBoardIcon: true);
    }

    public override void Book(BoardEntity player)
    {
        if (Offered is not var (offer, index))
            return;
        PayEventCurrency(offer, Contents, $"purchase_{GetPlatformBasedPackageID()}{OfferTrigger}");
        AddressableSpecialOfferHandler.Current?.Claim(offer, index);
    }
}
