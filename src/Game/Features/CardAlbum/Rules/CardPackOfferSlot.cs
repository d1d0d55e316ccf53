/*
 * Puts one configured card pack on sale by answering the questions of the shelf slot base class:
 * which reward it offers, how sales are reported and what happens on a purchase. Stock goes down
 * only if the sale has a time limit.
 */
namespace RibbonRoom;

/// <summary>A card pack on sale, with its saved stock.</summary>
public sealed class CardPackOfferSlot(CardSalesConfig sales, CardPackOfferConfig config, ShelfSlotStock stock)
    : ShelfSlotFromConfig(config, stock)
{
    public GameItemReward OfferedCardPack => config.ItemReward!;

    /// <summary>
    /// The config must yield at least one valid reward, and just the first is shown and granted.
    /// </summary>
    public override RewardEntry OfferedReward => OfferedCardPack.GetValidRewards()[0];

    public override string PurchaseReasonInReports => "card_sales";

    /// <summary>Without a time limit, the stock would never be renewed, so it is unlimited.</summary>
    public override bool ShowsRemainingStock => sales.HasTimeLimit;

    public override Action ShowInfoAction =>
        () =>
        {
            // The album is looked up on the click, so nothing opens if none is current by then.
            if (CardAlbumManager.Current?.CurrentAlbum is { } album)
                CardPackChancesPopup.Open(album, OfferedCardPack.ToItemInfo());
        };

    public override void ReportRewardShown() => EventBus<AnalyticsEvents.CardPackOfferShown>.Raise(new(this));

    protected override void ReportSale() => EventBus<AnalyticsEvents.CardPackOfferBought>.Raise(new(this));

    protected override void GrantReward()
    {
        OfferedReward.GrantReward(
            PriceType == ShelfSlotPriceType.Gem ? PurchaseReasonInReports : $"{PurchaseReasonInReports}_{PriceType}".ToLowerInvariant()
        );
        if (ShowsRemainingStock)
            ReduceStock();
    }
}
