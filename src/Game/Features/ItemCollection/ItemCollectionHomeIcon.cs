namespace RibbonRoom;

/// <summary>The album's button at home, with a badge for as long as a gem waits in it.</summary>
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
