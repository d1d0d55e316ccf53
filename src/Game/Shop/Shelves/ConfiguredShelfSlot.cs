/*
 * Takes price and full stock from the configuration but the remaining count from the stock record
 * it was given, so ReduceStock changes that record directly.
 */
namespace RibbonRoom;

/// <summary>A slot whose price and stock are configured.</summary>
public abstract class ConfiguredShelfSlot(ShelfSlotConfig config, ShelfSlotStock stock) : ShelfSlot
{
    public int SlotID => config.SlotID;
    public override ShelfSlotPriceType PriceType => config.Type;
    /// <summary>
    /// A gem cost configured for a free or ad slot is ignored.
    /// </summary>
    public override int GemPrice => PriceType == ShelfSlotPriceType.Gem ? config.GemCost : 0;
    public override int InitialStock => config.InitialStock;
    public override int RemainingStock => stock.RemainingCount;

    protected void ReduceStock() => stock.RemainingCount--;
}
