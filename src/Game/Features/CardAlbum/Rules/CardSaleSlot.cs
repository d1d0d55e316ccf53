namespace RibbonRoom;

/// <summary>A card pack on sale, with its saved stock.</summary>
public sealed class CardSaleSlot(CardSalesConfig sales, CardSalesItemConfig config, SlotStock stock) : ConfiguredShelfSlot(config, stock)
{
    public GameItemReward PackReward => config.ItemReward!;

    public override RewardEntry RewardOnSale => PackReward.GetValidEntries()[0];

    public override string ReasonForReports => "card_sales";

    /// <summary>Without a time limit, the stock would never be renewed. So it is unlimited, and no remaining stock is shown.</summary>
    public override bool ShowsRemainingStock => sales.HasTimeLimit;

    public override Action ShowInfoAction =>
        () =>
        {
            if (CardAlbumManager.Current?.CurrentAlbum is { } album)
                CardPackChancesPopup.Open(album, PackReward.ToItemInfo());
        };

    public override void ReportRewardShown() => EventBus<ReportEvents.CardSaleShown>.Raise(new(this));

    protected override void ReportSale() => EventBus<ReportEvents.CardSaleBought>.Raise(new(this));

    protected override void GrantReward()
    {
        RewardOnSale.GrantReward(
            PriceType == ShelfSlotPriceType.Gem ? ReasonForReports : $"{ReasonForReports}_{PriceType}".ToLowerInvariant()
        );
        if (ShowsRemainingStock)
            ReduceStock();
    }
}
