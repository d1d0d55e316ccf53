/*
 * Shows either the tabs of the unlocked collection or the level that unlocks it, and serves the
 * rows inside the pages. Initialize must run first, since it sets CollectionHandler, which the
 * tabs, rows and automatic scrolling read. The row views borrow item views through
 * TakeItemViewFromPool, give them back through ReturnItemViewToPool, and pass ClaimGem on as the
 * click callback.
 */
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

    /// <summary>
    /// Needs the pages from InitializeTabs. While the collection is locked the list is empty, and
    /// the index would throw.
    /// </summary>
    public MultiTemplateRecyclingList ActiveTabPage => _tabPages[ActiveTabIndex];

    public override string GetNameForAnalytics() => "item_collection_popup";

    public override bool HasDimBackground() => true;

    public void Initialize()
    {
        var collection = ItemCollectionHandler.Current;
        // Without a handler CollectionHandler stays unset, so the popup closes before any tab is
        // built.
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
        // A reused view can have any place among its siblings. Moving each one to the same end
        // puts them in the order in which they were taken, which is the order of the levels.
        sticker.Node.MoveToFront();
        return sticker;
    }

    public void ReturnItemViewToPool(ItemCollectionItemView itemView) => ItemViewPool.ReturnViewCopy(itemView.Node);

    public void ClaimGem(ItemCollectionItemView itemView)
    {
        // The state changes and the gem is granted before any animation starts, so the reward does
        // not depend on the popup staying open. The returned amount is what flies to the counter.
        int grantedGems = CollectionHandler.SetDiscoveryStateAndGrantGemIfDue(itemView.ShownItem, DiscoverableItem.Type.Discovered);
        SoundEffects.Play(SoundController.Sounds.CardOpen);
        itemView.PlayStickerPeelAnimation();
        CurrentGame.RewardFlights.FlyCurrencyPieces(
            CollectableType.Gem,
            FlyingRewardPiece.SplitIntoPieces(grantedGems, pieceCount: 1),
            itemView.Node.WorldPosition
        );
        // Scheduling cancels a pending scroll, so quick claims in a row keep postponing it. When
        // the delay ends, the list moves only if no claimable sticker is in view.
        ScheduleScrollToNextGem(CollectionHandler.CollectionData.AutoScrollDelayAfterCollect);
    }
}
