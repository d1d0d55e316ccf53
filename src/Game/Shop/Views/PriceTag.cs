/*
 * Sets the background, content and gem cost of a price button from one slot's price type and
 * stock. It keeps no link to the slot, so Show must be called again after either changes.
 */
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

    public void Show(ShelfSlot slot)
    {
        bool forGems = slot.SlotType == SupplyPriceType.Gem,
            inStock = slot.HasCount();
        Face.Sprite =
            !inStock ? SoldOutSprite
            : forGems ? GemSprite
            : FreeSprite;
        // Exactly one of the free, gem and sold-out nodes is on after each call: the first two
        // need stock and exclude each other, and the third needs its absence.
        GemContent.SetActive(inStock && forGems);
        FreeContent.SetActive(inStock && !forGems);
        AdMark.SetActive(slot.SlotType == SupplyPriceType.Rewarded);
        SoldOut.SetActive(!inStock);
        GemCost.Text = slot.GemCost.ToString();
    }
}
