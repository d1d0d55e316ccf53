namespace RibbonRoom;

/// <summary>The config of a slot in a shop section with limited stock.</summary>
public abstract class ShelfSlotConfig
{
    [RequiredContent("the slot shares its stock with another slot")]
    public int SlotID;
    public ShelfSlotPriceType Type;
    public int InitialStock = 1;
    public int GemCost;

    /// <summary>False if the item is sold for gems but has no gem price. It would otherwise be free.</summary>
    [JsonIgnore]
    public bool IsPriceValid => Type != ShelfSlotPriceType.Gem || GemCost > 0;
}

public enum ShelfSlotPriceType
{
    Free,
    Rewarded,
    Gem,
}
