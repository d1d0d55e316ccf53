/*
 * Draws the price button of a shelf slot as sold out, priced in gems or free. An ad slot in stock
 * uses the free face, with the ad icon switched on.
 */
namespace RibbonRoom;

public sealed class PriceButtonContent : Component
{
    public Picture ButtonBackground = null!;
    public Node FreeContent = null!,
        AdIcon = null!,
        GemContent = null!,
        SoldOutContent = null!;
    public Label GemPriceText = null!;
    public Sprite GemButtonSprite = null!,
        FreeButtonSprite = null!,
        SoldOutButtonSprite = null!;

    public void ShowPrice(ShelfSlot slot)
    {
        bool forGems = slot.PriceType == ShelfSlotPriceType.Gem,
            inStock = slot.IsInStock();
        // Stock is tested before price, so a gem slot with nothing left gets the sold-out sprite
        // and not the gem one.
        ButtonBackground.Sprite =
            !inStock ? SoldOutButtonSprite
            : forGems ? GemButtonSprite
            : FreeButtonSprite;
        GemContent.SetActive(inStock && forGems);
        FreeContent.SetActive(inStock && !forGems);
        AdIcon.SetActive(slot.PriceType == ShelfSlotPriceType.Rewarded);
        SoldOutContent.SetActive(!inStock);
        GemPriceText.Text = NumberFormatter.Format(slot.GemPrice);
    }
}
