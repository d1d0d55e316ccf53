namespace RibbonRoom;

/// <summary>One thing on the shelf of card packs, and its saved stock.</summary>
public sealed class CardSaleSlot(CardSalesConfig sales, CardSalesItemConfig config, SlotStock stock) : StockedSlot(config, stock)
{
    public GameItemReward Reward => config.ItemReward!;

    public override RewardEntry Prize => Reward.Read()[0];

    public override string Trigger => "card_sales";

    /// <summary>Without a clock nothing would ever be restocked.</summary>
    public override bool IsCounted => sales.HasClock;

    public override Action Explain =>
        () =>
        {
            if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler is { } album)
                CardCollectionCardProbabilityPopup.Open(album, Reward.ToItemInfo());
        };

    public override void ReportShown() => EventBus<ReportEvent.CardCollectionCardSalesShown>.Raise(new(this));

    protected override void ReportSold() => EventBus<ReportEvent.CardCollectionCardSalesGet>.Raise(new(this));

    protected override void HandOver()
    {
        Prize.Pay(SlotType == SupplyPriceType.Gem ? Trigger : $"{Trigger}_{SlotType}".ToLowerInvariant());
        if (IsCounted)
            TakeOne();
    }
}
