namespace RibbonRoom;

/// <summary>
/// The popup of the item collection. Each tab has a page of item sets, and each new item is a sticker that the player removes for a gem.
/// </summary>
public sealed partial class ItemCollectionPopup : BasePopup, IParentRecycleScrollModel
{
    private const string StickerPoolName = "item";

    public Node UnlockedView = null!;
    public Node LockedView = null!;
    public Label UnlockLevelText = null!;

    /// <summary>Texts and pictures that announce a gem for each new item.</summary>
    public List<Node> GemRewardHints = [];
    public ScrollSnapBehaviour Pager = null!;
    public TabBar TabBar = null!;
    public ObjectPooler StickerObjectPool = null!;

    private readonly List<MultiRecyclingController> _pages = [];

    public ItemCollectionHandler CollectionHandler { get; private set; } = null!;

    public int ActiveTabIndex { get; private set; }

    public MultiRecyclingController ActivePage => _pages[ActiveTabIndex];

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
        ShowGemCounterAboveDim();
        UnlockedView.SetActive(collection.IsUnlocked);
        LockedView.SetActive(!collection.IsUnlocked);
        GemRewardHints.ForEach(hint => hint.SetActive(collection.AreGemsEnabled));
        if (collection.IsUnlocked)
            InitializeTabs();
        else
            UnlockLevelText.Text = Localizer.GetText("key_reach_item_collection", collection.UnlockLevel);
    }

    public ItemCollectionElementView TakeStickerFromPool(Node parent)
    {
        var sticker = StickerObjectPool.TakeCopy<ItemCollectionElementView>(StickerPoolName, parent)!;
        sticker.Node.MoveToFront();
        return sticker;
    }

    public void ReturnStickerToPool(ItemCollectionElementView sticker) => StickerObjectPool.ReturnCopy(sticker.Node);

    public void ClaimGem(ItemCollectionElementView sticker)
    {
        var user = CurrentGame.Player!.User;
        int gemsBefore = user.Gem;
        CollectionHandler.SetDiscoveryState(sticker.Element, ItemCollectionElement.Type.Discovered);
        SoundEffects.Play(SoundController.Sounds.CardOpen);
        sticker.PlayStickerPeel();
        MasterController.Instance.RewardFlights.FlyCurrencyPieces(
            CollectableType.Gem,
            RewardPiece.SplitAmount(user.Gem - gemsBefore, count: 1),
            sticker.Node.WorldPosition
        );
        ScheduleAutoScroll(CollectionHandler.Data.AutoScrollDelayAfterCollect);
    }

    private void InitializeTabs()
    {
        StickerObjectPool.Initialize([new(nameof(ItemCollectionElementView), StickerPoolName)]);
        for (int tab = 0; tab < CollectionHandler.GetTabCount(); tab++)
            AddTab(tab);
        ActiveTabIndex = Math.Max(0, CollectionHandler.GetFirstTabWithClaimableGem());
        TabBar.startingPage = ActiveTabIndex;
        Pager.startingPage = ActiveTabIndex;
        Pager.ScrollView.CanDragFromButtons = true;
        Pager.ScrollEnded += (page, _) => SwitchToTab(page);
        ScheduleAutoScroll(CollectionHandler.Data.AutoScrollInitialWait);
    }

    private void AddTab(int index)
    {
        var tab = ViewFactory.Create<ItemCollectionTabView>(nameof(ItemCollectionTabView), TabBar.Node);
        tab.Initialize(CollectionHandler, index);
        tab.Tab.Button.Clicked += () => OnTabClicked(index);
        TabBar.buttons.Add(tab.Tab);

        var page = ViewFactory.Create<MultiRecyclingController>("ItemCollectionPage", Pager.ScrollView.Content);
        // Uses the exact sets of the list. An archived set keeps its own stickers, even if another set has replaced it on the board.
        var sets = CollectionHandler
            .GetItemSetIdsOfTab(index)
            .Select(id => CollectionHandler.BoardData.GetExactItemSet(id))
            .OfType<BoardItemSetData>();
        page.Initialize([.. sets.Select(set => new ItemCollectionRowModel(set))], this);
        _pages.Add(page);
    }

    private void OnTabClicked(int index)
    {
        if (index != ActiveTabIndex)
        {
            _pages[index].ReloadFromFirstRow();
            SwitchToTab(index);
        }
        else if (CollectionHandler.HasClaimableGem(index))
            ScrollToNextGem();
        else
        {
            StopAutoScroll();
            ActivePage.ReloadFromFirstRow();
        }
    }

    private void SwitchToTab(int index)
    {
        if (index == ActiveTabIndex)
            return;
        ActiveTabIndex = index;
        SoundEffects.Play(SoundController.Sounds.CardCollectionPageTurn);
        ScheduleAutoScroll(CollectionHandler.Data.AutoScrollTabChangeDelay);
    }
}
