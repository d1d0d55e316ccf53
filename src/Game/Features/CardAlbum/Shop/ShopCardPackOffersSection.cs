namespace RibbonRoom;

/// <summary>The shop section with card packs. Its title comes from the album.</summary>
public sealed class ShopCardPackOffersSection : ShelfSection
{
    public Label TitleText = null!;
}
