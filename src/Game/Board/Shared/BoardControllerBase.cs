namespace RibbonRoom;

/// <summary>
/// The base of all boards, with the methods that items call on their board. Two boards can be at the same world position, so an item must
/// only interact with items and cells of its own board.
/// </summary>
public abstract partial class BoardControllerBase : GameComponent
{
    public Node BoardItemsParent = null!;
    public ViewPool ObjectPool = null!;

    private CellControllerBase? _highlightedCell;

    public ItemInputBlocks ItemInputBlocks { get; } = new();
    public BoardParticleData BoardParticleData { get; private set; } = null!;
    public MergeParticleController MergeParticleController { get; private set; } = null!;
    public ItemPlacementAnimation ItemPlacementAnimation { get; private set; } = null!;

    public WarningTextPresenter WarningTextPresenter => CurrentGame.WarningTexts;
    public ItemViewPartFactory ItemViewPartFactory => GameRoot.Instance.CrossSceneViewPool.ItemViewPartFactory;

    public abstract MergeHintControllerBase MergeHints { get; }
    public abstract float DefaultItemScale { get; }
    public abstract float ScaleOfItemInJelly { get; }

    /// <summary>The distance between the centers of two opposite corner cells.</summary>
    public abstract float BoardDiagonalLength { get; }

    public abstract ItemControllerBase? FindItemOnCell(CellControllerBase cell);

    public abstract CellControllerBase? FindNearestFreeCell(Node from);

    /// <summary>Returns the item that results from merging two items of this kind, or null if they cannot be merged.</summary>
    public abstract BoardItemData? GetMergedItemData(ItemControllerBase item);

    /// <summary>Returns true if the item shows the badge for the highest level of its item set.</summary>
    public abstract bool ShouldShowMaxLevelBadge(ItemControllerBase item);

    public abstract bool IsMaxLevel(ItemControllerBase item);

    public abstract Sprite? GetBoxSprite(ItemEntityBase item);

    /// <summary>The board's own jelly sprite, or null for the default one.</summary>
    public virtual Sprite? JellySprite => null;

    public virtual float JellyOffsetY => 0;

    public virtual string JellyBurstEffectName => "JellyBurst";

    /// <summary>Returns the event level at which the box opens, or 0 if the box does not show a level.</summary>
    public virtual int GetEventLevelThatOpensBox(ItemEntityBase item) => 0;

    /// <summary>Returns the layer and order in which this board draws an item.</summary>
    public abstract SortingLayerAndOrder GetItemSorting(int order);

    // Called by items to change the board:

    public abstract void MoveItem(ItemControllerBase item, CellControllerBase cell);

    public abstract void SwapItems(ItemControllerBase item, ItemControllerBase other);

    /// <summary>Returns the item to its cell and to its normal size.</summary>
    public abstract void ReturnItemToCell(ItemControllerBase item);

    public abstract void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged);

    public abstract void SelectItemWithoutFrame(ItemControllerBase item);

    // Called by items to report what happens:

    public abstract void OnItemDragStarted(ItemControllerBase item);

    public abstract void OnItemDragged(ItemControllerBase item);

    public abstract void OnItemDragStopped(ItemControllerBase item);

    public abstract void OnMergeStarted(ItemControllerBase item, ItemControllerBase target);

    /// <summary>Shows a ring around the item that the dragged item would merge with.</summary>
    public void HighlightMergePartner(ItemControllerBase? partner)
    {
        if (partner == null)
            MergeParticleController.HideMergePartnerRing();
        else
            MergeParticleController.ShowMergePartnerRing(partner);
    }

    public void HighlightDropTarget(CellControllerBase? cell)
    {
        if (cell == _highlightedCell)
            return;
        _highlightedCell?.SetHoverHighlightShown(false);
        _highlightedCell = cell;
        cell?.SetHoverHighlightShown(true);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        BoardParticleData = BoardParticleData.Load();
        MergeParticleController = new MergeParticleController(this, BoardParticleData);
        ItemPlacementAnimation = new ItemPlacementAnimation(this);
    }
}
