namespace RibbonRoom;

/// <summary>The album: a page of item sets for each tab, where every find is a sticker worth a gem.</summary>
public sealed partial class ItemCollectionPopup : BasePopup, IParentRecycleScrollModel
{
    private const string StickerPool = "item";

    public Node UnlockedView = null!;
    public Node LockedView = null!;
    public Label ReachText = null!;

    /// <summary>Promise a gem for each find.</summary>
    public List<Node> GemHints = [];
    public ScrollSnapBehaviour Pager = null!;
    public TabBar TabBar = null!;
    public ObjectPooler ItemCollectionPool = null!;

    private readonly List<MultiRecyclingController> _pages = [];

    public ItemCollectionHandler Album { get; private set; } = null!;

    public int ActiveTabIndex { get; private set; }

    public MultiRecyclingController ActiveList => _pages[ActiveTabIndex];

    public override string GetName() => "item_collection_popup";

    public override bool UseBackground() => true;

    public void Initialize()
    {
        if (ItemCollectionHandler.Current is not { } album)
        {
            Close();
            return;
        }
        Album = album;
        LiftGemCounter();
        UnlockedView.SetActive(album.IsUnlocked);
        LockedView.SetActive(!album.IsUnlocked);
        GemHints.ForEach(hint => hint.SetActive(album.GemActive));
        if (album.IsUnlocked)
            InitializeUnlocked();
        else
            ReachText.Text = Localizer.Text("key_reach_item_collection", album.UnlockedLevel);
    }

    public ItemCollectionElementView GetSticker(Node parent)
    {
        var sticker = ItemCollectionPool.Generate<ItemCollectionElementView>(StickerPool, parent)!;
        sticker.Node.MoveToFront();
        return sticker;
    }

    public void Restore(ItemCollectionElementView sticker) => ItemCollectionPool.Restore(sticker.Node);

    public void Claim(ItemCollectionElementView sticker)
    {
        var user = CurrentGame.Player!.User;
        int before = user.Gem;
        Album.SetState(sticker.Element, ItemCollectionElement.Type.Discovered);
        SoundRaiser.Raise(SoundController.Sounds.CardOpen);
        sticker.PlayStickerOpenAnimation();
        MasterController.Instance.Flights.FlyPieces(
            CollectableType.Gem,
            RewardPiece.Split(user.Gem - before, 1),
            sticker.Node.WorldPosition
        );
        AutoScrollAfter(Album.Data.AutoScrollDelayAfterCollect);
    }

    private void InitializeUnlocked()
    {
        ItemCollectionPool.Initialize([new(nameof(ItemCollectionElementView), StickerPool)]);
        for (int tab = 0; tab < Album.GetTabCount(); tab++)
            AddTab(tab);
        Pager.startingPage = TabBar.startingPage = ActiveTabIndex = Math.Max(0, Album.GetFirstTabIndex());
        Pager.ScrollView.DragsFromButtons = true;
        Pager.onScrollEnded += (page, _) => SwitchTabs(page);
        AutoScrollAfter(Album.Data.AutoScrollInitialWait);
    }

    private void AddTab(int index)
    {
        var tab = Views.Create<ItemCollectionTabView>(nameof(ItemCollectionTabView), TabBar.Node);
        tab.Initialize(Album, index);
        tab.Tab.Button.Clicked += () => TabClick(index);
        TabBar.buttons.Add(tab.Tab);

        var page = Views.Create<MultiRecyclingController>("ItemCollectionPage", Pager.ScrollView.Content);
        // The sets as listed: a retired one keeps its own stickers, whatever has taken its place on the board.
        var sets = Album.GetTabSetIdsSetIds(index).Select(id => Album.BoardData.GetExactItemSet(id)).OfType<BoardItemSetData>();
        page.Initialize([.. sets.Select(set => new CollectionItemModel(set))], this);
        _pages.Add(page);
    }

    private void TabClick(int index)
    {
        if (index != ActiveTabIndex)
            _pages[index].RefillCells();
        else if (Album.HasRewardClaimable(index))
            ScrollToNextGem();
        else
        {
            StopAutoScroll();
            ActiveList.RefillCells();
        }
        SwitchTabs(index);
    }

    private void SwitchTabs(int index)
    {
        if (index == ActiveTabIndex)
            return;
        ActiveTabIndex = index;
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionPageTurn);
        AutoScrollAfter(Album.Data.AutoScrollTabChangeDelay);
    }
}
