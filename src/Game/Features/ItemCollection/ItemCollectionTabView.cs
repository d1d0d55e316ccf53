/*
 * Gives a tab button its title and picture from the tab's data and keeps its gem badge current.
 * Initialize stores the handler and index that UpdateBadge reads, so it must run before the first
 * event arrives. The badge asks the handler again at each change and keeps no count itself.
 */
namespace RibbonRoom;

/// <summary>A tab of the item collection, with a badge while there is a gem to claim on its page.</summary>
public sealed class ItemCollectionTabView : GameComponent, IEventReceiver<ItemCollectionEvents.DiscoveryStatesChanged>
{
    public SimpleNotificationBadge GemBadge = null!;

    private ItemCollectionHandler _collectionHandler = null!;
    private int _tabIndex;

    public TabBarItem TabBarItem => Node.GetComponent<TabBarItem>()!;

    public void Initialize(ItemCollectionHandler collectionHandler, int tabIndex)
    {
        _collectionHandler = collectionHandler;
        _tabIndex = tabIndex;
        var data = collectionHandler.CollectionData.ItemCollectionTabList[tabIndex];
        TabBarItem.title.TextKey = data.TitleKey;
        TabBarItem.icon.GetComponent<Picture>()!.Sprite = Sprite.Get(data.Picture);
        // Events report later changes, so the gems already waiting need this first update.
        UpdateBadge();
    }

    public void OnEvent(ItemCollectionEvents.DiscoveryStatesChanged e) => UpdateBadge();

    private void UpdateBadge() => GemBadge.SetBadgeShown(_collectionHandler.HasClaimableGem(_tabIndex), showsText: false);
}
