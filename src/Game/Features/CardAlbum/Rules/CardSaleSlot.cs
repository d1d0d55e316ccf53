namespace RibbonRoom;

/// <summary>One thing on the shelf of card packs, and its saved stock.</summary>
public sealed class CardSaleSlot(CardSalesItemConfig config, CardSalesSlotEntity entity) : StockedSlot(config, entity)
{
    public GameItemReward Reward => config.ItemReward!;

    public Prize Prize => Reward.Read()[0];
}
