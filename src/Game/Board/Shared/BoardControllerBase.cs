namespace RibbonRoom;

/// <summary>
/// What the main board and smaller ones have in common: what items may ask of their board, and how they come to rest on it. Two boards can be
/// alive at once, at the same place in the world, so an item looks only at what is its own board's.
/// </summary>
public abstract partial class BoardControllerBase : GameComponentService
{
    public Node BoardContent = null!;
    public ObjectPooler ObjectPool = null!;

    private CellControllerBase? _highlightedCell;

    public BoardParticleData BoardParticleData { get; private set; } = null!;
    public MergeParticleController MergeParticleController { get; private set; } = null!;
    public BoardPlacementAnimation BoardPlacementAnimation { get; private set; } = null!;

    public WarningTextFactory WarningTextFactory => MasterController.Instance.CommonFactoryService.WarningTextFactory;
    public ItemPartViewFactory ItemPartViewFactory => MasterController.Instance.CommonFactoryService.ItemPartViewFactory;

    public abstract MergeHintControllerBase MergeHints { get; }
    public abstract float ItemDefaultScale { get; }
    public abstract float ItemJellyScale { get; }
    public abstract ItemControllerBase? SelectedItem { get; }

    /// <summary>From the middle of the first cell to that of the last.</summary>
    public abstract float DiagonalLength { get; }

    public abstract ItemControllerBase? FindItemOnCell(CellControllerBase cell);

    public abstract CellControllerBase? FindNearestFreeCell(Node from);

    /// <summary>What two of them become; none for an item that doesn't merge.</summary>
    public abstract BoardItemData? GetMergedItemData(ItemControllerBase item);

    /// <summary>It bears the star of its set's last level.</summary>
    public abstract bool HasMaxLevelBadge(ItemControllerBase item);

    public abstract bool IsMaxLevel(ItemControllerBase item);

    public abstract Sprite? GetBoxSprite(ItemEntityBase item);

    /// <summary>Where the board has a jelly of its own, and how far that sits above the middle of its cell.</summary>
    public virtual Sprite? JellySprite => null;

    public virtual float JellyOffset => 0;

    /// <summary>What is seen when it breaks.</summary>
    public virtual string JellyBurst => "JellyBurst";

    /// <summary>The level at which the box opens, where the player has to know it.</summary>
    public virtual int GetShownBoxLevel(ItemEntityBase item) => 0;

    /// <summary>Where this board draws an item of so high an order.</summary>
    public abstract SortingData GetItemSorting(int order);

    // What an item asks for.

    public abstract void MoveItem(ItemControllerBase item, CellControllerBase cell);

    public abstract void SwapItems(ItemControllerBase item, ItemControllerBase other);

    /// <summary>Sends the item back to its cell, at the size it has there.</summary>
    public abstract void ReturnItemToCell(ItemControllerBase item);

    public abstract void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged);

    /// <summary>The item in the player's hand is the selected one, without the frame.</summary>
    public abstract void SelectDraggedItem(ItemControllerBase item);

    // What an item tells.

    public abstract void OnDragStarted(ItemControllerBase item);

    public abstract void OnDragging(ItemControllerBase item);

    public abstract void OnDragStopped(ItemControllerBase item);

    public abstract void OnMergeStarted(ItemControllerBase item, ItemControllerBase target, BoardItemData merged);

    /// <summary>Rings the item that the dragged one would merge with.</summary>
    public void HighlightMergePartner(ItemControllerBase? partner)
    {
        if (partner == null)
            MergeParticleController.HideMergePartnerRing();
        else
            MergeParticleController.ShowMergePartnerRing(partner);
    }

    /// <summary>Lights the cell under the dragged item.</summary>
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
        BoardPlacementAnimation = new BoardPlacementAnimation(this);
    }
}
