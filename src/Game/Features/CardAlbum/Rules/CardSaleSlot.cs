namespace VevazAzovaz.TimedFeatures;

/// <summary>One thing on the shelf of card packs, and its saved stock.</summary>
public sealed class CardSaleSlot(VeskCardSalesItemConfig config, CardSalesSlotEntity entity) : IShelfSlot
{
    public GameItemReward Reward => config.ItemReward!;
    public int SlotID => config.SlotID;
    public SupplyPriceType SlotType => config.Type;
    public int InitialStock => config.InitialStock;
    public int RemainingCount => entity.RemainingCount;
    public int GemCost => SlotType == SupplyPriceType.Gem ? config.GemCost : 0;

    public bool HasCount() => RemainingCount > 0;

    public void DecrementRemainingCount() => entity.RemainingCount--;
}
