namespace RibbonRoom;

/// <summary>A tab of the album, with a badge for as long as a gem waits on its page.</summary>
public sealed class ItemCollectionTabView : BaseSubscriber, IEventReceiver<ItemCollectionEvents.ModifyListsOnChangeType>
{
    public NotificationBadgeNonLoop NotificationIcon = null!;

    private ItemCollectionHandler _album = null!;
    private int _tabIndex;

    public TabBarItem Tab => Node.Get<TabBarItem>()!;

    public void Initialize(ItemCollectionHandler album, int tabIndex)
    {
        (_album, _tabIndex) = (album, tabIndex);
        var data = album.Data.ItemCollectionTabList[tabIndex];
        Tab.title.Key = data.TitleKey;
        Tab.icon.Get<Picture>()!.Sprite = Sprite.Get(data.Picture);
        UpdateNotifView();
    }

    public void OnEvent(ItemCollectionEvents.ModifyListsOnChangeType e) => UpdateNotifView();

    private void UpdateNotifView() => NotificationIcon.SetNotificationState(_album.HasRewardClaimable(_tabIndex), isText: false);
}
