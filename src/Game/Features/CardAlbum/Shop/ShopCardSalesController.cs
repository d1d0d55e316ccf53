namespace RibbonRoom;

/// <summary>The shop's shelf of card packs, which the album names.</summary>
public sealed class ShopCardSalesController : ShelfSection
{
    public Label TitleText = null!;
}
