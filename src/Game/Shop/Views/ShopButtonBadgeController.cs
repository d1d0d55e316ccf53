/*
 * Keeps the badge on this node in step with free goods in the daily supplies and in the card packs
 * of the current album. Nothing in the four events is read; each just triggers a full
 * recomputation in UpdateBadge, so neither their order nor a repeated event changes the result.
 */
namespace RibbonRoom;

/// <summary>Shows the badge of a shop button while the shop has a free item.</summary>
public sealed class ShopButtonBadgeController
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<ShopShelfEvents.ShelfAvailabilityChanged>,
        IEventReceiver<ShopShelfEvents.ShelfRestocked>,
        IEventReceiver<ShopShelfEvents.ShelfItemSold>
{
    public void OnEvent(BoardEvents.BoardInitialized e) => UpdateBadge();

    public void OnEvent(ShopShelfEvents.ShelfAvailabilityChanged e) => UpdateBadge();

    public void OnEvent(ShopShelfEvents.ShelfRestocked e) => UpdateBadge();

    public void OnEvent(ShopShelfEvents.ShelfItemSold e) => UpdateBadge();

    private void UpdateBadge()
    {
        var badge = Node.GetComponent<NotificationBadge>()!;
        // A missing handler, album or offer makes its whole chain null, and null == true is false,
        // so it counts as nothing free.
        if (
            DailySuppliesHandler.Current?.HasFreeItemInStock() == true
            || CardAlbumManager.Current?.CurrentAlbum?.CardPackOffers?.HasFreePackInStock() == true
        )
            badge.ShowHoppingBadge(showsText: false);
        else
            badge.HideBadge();
    }
}
