namespace RibbonRoom;

/// <summary>The home icon of the item collection, with a badge while there is a gem to claim.</summary>
public sealed class ItemCollectionHomeIcon
    : BaseHomeIcon,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<ItemCollectionEvents.DiscoveryStatesChanged>,
        IEventReceiver<ItemCollectionEvents.ItemCollectionUnlocked>
{
    public void OnEvent(BoardEvents.BoardInitialized e) => UpdateBadge();

    public void OnEvent(ItemCollectionEvents.DiscoveryStatesChanged e) => UpdateBadge();

    public void OnEvent(ItemCollectionEvents.ItemCollectionUnlocked e) => UpdateBadge();

    private void UpdateBadge() => SetExclamationMarkVisible(ItemCollectionHandler.Current?.HasClaimableGem() == true);
}
