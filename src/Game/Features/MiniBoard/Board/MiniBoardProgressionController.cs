namespace RibbonRoom;

/// <summary>
/// The merge board of the doll's house, which shows one of its rooms. When a room is completed, the save already contains the next room,
/// and <see cref="AreItemMovesBlocked"/> is true until <see cref="ShowSavedRoom"/> shows it.
/// </summary>
public sealed partial class MiniBoardProgressionController : BoardControllerBase
{
    /// <summary>The sorting order of items within the popup.</summary>
    private const int ItemSortingOrder = 11;
    private const float BoardAreaMargin = 0.3f;

    public MiniBoardHintManager HintManager = null!;
    public MiniBoardFurnitureShelf FurnitureShelf = null!;

    /// <summary>The frame around the board, and the area inside it.</summary>
    public Node BoardFrame = null!;
    public Node BoardArea = null!;
    public Picture WallPicture = null!;

    /// <summary>The parent of effects that must outlive their item.</summary>
    public Node EffectsParent = null!;

    public MiniBoardProgressionHandler Handler { get; private set; } = null!;
    public MiniBoardGrid Grid { get; private set; } = new(columnCount: 0, rowCount: 0);
    public MiniBoardPosition? SelectedPosition { get; private set; }

    /// <summary>
    /// True while the board shows a room that the player has already left. Its items must not change, because the save holds the next room.
    /// </summary>
    public bool AreItemMovesBlocked { get; private set; } = true;

    public override MergeHintControllerBase MergeHints => HintManager.MergeHintController;
    public override float DefaultItemScale => CurrentGame.MainBoardData.ItemDefaultScale.X;
    public override float ScaleOfItemInJelly => CurrentGame.MainBoardData.ItemJellyScale.X;
    public MiniBoardItemController? SelectedItem => SelectedPosition?.Item;
    public override float BoardDiagonalLength => Grid.DiagonalLength;

    private MiniBoardData MiniBoardData => Handler.MiniBoardData;
    private MiniBoardProgressAnimations ProgressAnimations => Node.GetComponent<MiniBoardProgressAnimations>()!;

    public void Initialize(MiniBoardProgressionHandler handler)
    {
        Handler = handler;
        ObjectPool.Initialize([new("MiniBoardItem", ObjectPoolKeys.MiniBoardItemPoolKey, handler.InitialLayout.RowCount * 5)]);
        ShowSavedRoom();
    }

    public void UnblockItemMoves() => AreItemMovesBlocked = false;

    public override ItemControllerBase? FindItemOnCell(CellControllerBase cell) => Grid.GetPosition(cell.CellEntity.BoardIndex)?.Item;

    public override CellControllerBase? FindNearestFreeCell(Node from) =>
        Grid.GetFreePositions().MinBy(position => Vector2.DistanceSquared(position.Cell.Node.WorldPosition, from.WorldPosition))?.Cell;

    public override BoardItemData? GetMergedItemData(ItemControllerBase item) =>
        item.Data.IsMergeable(item.Entity) ? MiniBoardData.GetMergedItemData(item.Entity.ToItemInfo()) : null;

    public override bool ShouldShowMaxLevelBadge(ItemControllerBase item) =>
        item.Data.ShowsMaxLevelBadge() && MiniBoardData.IsItemAtMaxLevel(item.Entity.ToItemInfo());

    public override bool IsMaxLevel(ItemControllerBase item) => MiniBoardData.IsItemAtMaxLevel(item.Entity.ToItemInfo());

    public override Sprite? GetBoxSprite(ItemEntityBase item) => Handler.Content.BoxSprite;

    public override SortingLayerAndOrder GetItemSorting(int order) => new(Layer: null, ItemSortingOrder + order);

    /// <summary>
    /// True if a cheat may add the item. Furniture above the goal's level is not allowed, because only the goal opens the door.
    /// </summary>
    public bool CanItemBeAddedByCheat(ItemInfo itemInfo) =>
        Handler.SavedProgress.IsLastBoardCompleted
        || itemInfo.SetID != Handler.RoomsAndItemsConfig.MainItemSetID
        || itemInfo.Level <= Handler.GoalFurnitureLevel;

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (!AreItemMovesBlocked)
            StartCrateHintAnimations();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (!AreItemMovesBlocked)
            EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// Starts the hint animations of all crates at the same time, but only when no crate is still playing the previous one.
    /// </summary>
    private void StartCrateHintAnimations()
    {
        foreach (var position in Grid.Positions)
            if (position.Item is { ItemRuntimeData.IsSpawnerHintPlaying: true })
                return;
        foreach (var position in Grid.Positions)
            if (position.Item is { Data: PerishableSpawnerBoardItem } crate)
                crate.Animations.TryStartSpawnerHint();
    }
}
