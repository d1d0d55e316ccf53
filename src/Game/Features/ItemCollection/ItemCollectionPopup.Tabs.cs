/*
 * Builds a tab button and a page for each tab that the handler counts, and switches between them.
 * The popup calls InitializeTabs when the collection is unlocked. After that, tab clicks and the
 * pager's ScrollEnded both lead to SwitchToTab, which moves ActiveTabIndex and schedules the
 * scroll to a gem. ActiveTabIndex is an index into _tabPages, so pages must be added in tab order.
 */
namespace RibbonRoom;

// The tabs of the collection, each with a page of item sets.
public sealed partial class ItemCollectionPopup
{
    private void InitializeTabs()
    {
        // The pool comes before the pages, because their rows take item views from it.
        ItemViewPool.Initialize([new(nameof(ItemCollectionItemView), ItemViewPoolKey)]);
        for (int tab = 0; tab < CollectionHandler.GetTabCount(); tab++)
            AddTab(tab);
        // The search gives -1 if no tab has a gem; Math.Max turns that into the first tab.
        ActiveTabIndex = Math.Max(0, CollectionHandler.FindTabIndexWithClaimableGem());
        TabBar.startingPage = ActiveTabIndex;
        TabPager.startingPage = ActiveTabIndex;
        TabPager.ScrollView.CanScrollByDraggingButtons = true;
        TabPager.ScrollEnded += (page, _) => SwitchToTab(page);
        ScheduleScrollToNextGem(CollectionHandler.CollectionData.AutoScrollInitialWait);
    }

    private void AddTab(int index)
    {
        var tab = ViewFactory.Create<ItemCollectionTabView>(nameof(ItemCollectionTabView), TabBar.Node);
        tab.Initialize(CollectionHandler, index);
        // The lambda captures this method's parameter, so each button keeps its own index.
        // Captured from the loop in InitializeTabs, the variable would have its final value in all
        // of them.
        tab.TabBarItem.Button.Clicked += () => OnTabClicked(index);
        TabBar.buttons.Add(tab.TabBarItem);

        var page = ViewFactory.Create<MultiTemplateRecyclingList>("ItemCollectionPage", TabPager.ScrollView.Content);
        // Shows the item sets that the tab lists, even if newer sets have replaced them on the board. An archived set keeps its own
        // stickers.
        var sets = CollectionHandler
            .GetItemSetIdsOfTab(index)
            .Select(id => CollectionHandler.BoardData.GetItemSet(id))
            .OfType<BoardItemSetData>();
        // OfType skips null, so an id without item set data adds no row.
        page.Initialize([.. sets.Select(set => new ItemCollectionRowModel(set))], this);
        _tabPages.Add(page);
    }

    private void OnTabClicked(int index)
    {
        if (index != ActiveTabIndex)
        {
            // ActiveTabIndex still names the old tab here, hence the explicit index.
            _tabPages[index].ReloadAndJumpToStart();
            SwitchToTab(index);
        }
        else if (CollectionHandler.HasClaimableGem(index))
            ScrollToNextGem();
        else
        {
            StopAutoScroll();
            ActiveTabPage.ReloadAndJumpToStart();
        }
    }

    private void SwitchToTab(int index)
    {
        // After a click the index is already set when the pager reports the same page, so the
        // sound and the delay do not start twice.
        if (index == ActiveTabIndex)
            return;
        ActiveTabIndex = index;
        SoundEffects.Play(SoundController.Sounds.CardCollectionPageTurn);
        ScheduleScrollToNextGem(CollectionHandler.CollectionData.AutoScrollTabChangeDelay);
    }
}
