namespace RibbonRoom;

/// <summary>The shop section with card packs. Its title comes from the album.</summary>
public sealed class ShopCardPackOffersSection : ShopShelfSection
{
    public Label TitleText = null!;
}
