namespace RibbonRoom;

/// <summary>The album's button at home, with a badge for as long as a gem waits in it.</summary>
public sealed class ItemCollectionIconView
    : BaseHomeIcon,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<ItemCollectionEvents.ModifyListsOnChangeType>,
        IEventReceiver<ItemCollectionEvents.Unlocked>
{
    public void OnEvent(BoardEvent.InitializeBoard e) => UpdateView();

    public void OnEvent(ItemCollectionEvents.ModifyListsOnChangeType e) => UpdateView();

    public void OnEvent(ItemCollectionEvents.Unlocked e) => UpdateView();

    private void UpdateView() => ShowExclamationMark(ItemCollectionHandler.Current?.HasRewardClaimable() == true);
}
