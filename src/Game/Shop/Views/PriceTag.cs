namespace RibbonRoom;

/// <summary>The face of a button that asks for nothing, for an ad or for gems.</summary>
public sealed class PriceTag : Component
{
    public Picture Face = null!;
    public Node FreeContent = null!,
        AdMark = null!,
        GemContent = null!,
        SoldOut = null!;
    public Label GemCost = null!;
    public Sprite GemSprite = null!,
        FreeSprite = null!,
        SoldOutSprite = null!;

    public void Show(SupplyPriceType type, int gemCost, bool inStock)
    {
        bool forGems = type == SupplyPriceType.Gem;
        Face.Sprite =
            !inStock ? SoldOutSprite
            : forGems ? GemSprite
            : FreeSprite;
        GemContent.SetActive(inStock && forGems);
        FreeContent.SetActive(inStock && !forGems);
        AdMark.SetActive(type == SupplyPriceType.Rewarded);
        SoldOut.SetActive(!inStock);
        GemCost.Text = gemCost.ToString();
    }
}
