namespace RibbonRoom;

/// <summary>
/// The popup of the item collection. Each tab has a page of item sets, and each new item is a sticker that the player removes for a gem.
/// </summary>
public sealed partial class ItemCollectionPopup : BasePopup, IRecyclingListOwner
{
    private const string ItemViewPoolKey = "item";

    public Node UnlockedCollectionView = null!;
    public Node LockedCollectionView = null!;
    public Label UnlockLevelText = null!;

    /// <summary>Texts and pictures that announce a gem for each new item.</summary>
    public List<Node> GemRewardHints = [];
    public PagedScroller TabPager = null!;
    public TabBar TabBar = null!;
    public ViewPool ItemViewPool = null!;

    private readonly List<MultiTemplateRecyclingList> _tabPages = [];

    public ItemCollectionHandler CollectionHandler { get; private set; } = null!;

    public int ActiveTabIndex { get; private set; }

    public MultiTemplateRecyclingList ActiveTabPage => _tabPages[ActiveTabIndex];

    public override string GetReportedName() => "item_collection_popup";

    public override bool HasDimBackground() => true;

    public void Initialize()
    {
        var collection = ItemCollectionHandler.Current;
        if (collection == null)
        {
            Close();
            return;
        }
        CollectionHandler = collection;
        ShowGemCounterAboveBackground();
        UnlockedCollectionView.SetActive(collection.IsUnlocked);
        LockedCollectionView.SetActive(!collection.IsUnlocked);
        GemRewardHints.ForEach(hint => hint.SetActive(collection.AreDiscoveryGemsEnabled));
        if (collection.IsUnlocked)
            InitializeTabs();
        else
            UnlockLevelText.Text = Localizer.GetText("key_reach_item_collection", collection.UnlockLevel);
    }

    public ItemCollectionItemView TakeItemViewFromPool(Node parent)
    {
        var sticker = ItemViewPool.TakeViewCopy<ItemCollectionItemView>(ItemViewPoolKey, parent)!;
        sticker.Node.MoveToFront();
        return sticker;
    }

    public void ReturnItemViewToPool(ItemCollectionItemView itemView) => ItemViewPool.ReturnViewCopy(itemView.Node);

    public void ClaimGem(ItemCollectionItemView itemView)
    {
        int grantedGems = CollectionHandler.SetDiscoveryStateAndGrantGemIfDue(itemView.ShownItem, DiscoverableItem.Type.Discovered);
        SoundEffects.Play(SoundController.Sounds.CardOpen);
        itemView.PlayStickerPeelAnimation();
        GameRoot.Instance.RewardFlights.FlyCurrencyPieces(
            CollectableType.Gem,
            RewardPiece.SplitIntoPieces(grantedGems, pieceCount: 1),
            itemView.Node.WorldPosition
        );
        ScheduleScrollToNextGem(CollectionHandler.CollectionData.AutoScrollDelayAfterCollect);
    }

    private void InitializeTabs()
    {
        ItemViewPool.Initialize([new(nameof(ItemCollectionItemView), ItemViewPoolKey)]);
        for (int tab = 0; tab < CollectionHandler.GetTabCount(); tab++)
            AddTab(tab);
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
        tab.TabBarItem.Button.Clicked += () => OnTabClicked(index);
        TabBar.buttons.Add(tab.TabBarItem);

        var page = ViewFactory.Create<MultiTemplateRecyclingList>("ItemCollectionPage", TabPager.ScrollView.Content);
        // Shows the item sets that the tab lists, even if newer sets have replaced them on the board. An archived set keeps its own
        // stickers.
        var sets = CollectionHandler
            .GetItemSetIdsOfTab(index)
            .Select(id => CollectionHandler.BoardData.GetItemSetWithExactId(id))
            .OfType<BoardItemSetData>();
        page.Initialize([.. sets.Select(set => new ItemCollectionRowModel(set))], this);
        _tabPages.Add(page);
    }

    private void OnTabClicked(int index)
    {
        if (index != ActiveTabIndex)
        {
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
        if (index == ActiveTabIndex)
            return;
        ActiveTabIndex = index;
        SoundEffects.Play(SoundController.Sounds.CardCollectionPageTurn);
        ScheduleScrollToNextGem(CollectionHandler.CollectionData.AutoScrollTabChangeDelay);
    }
}
