namespace RibbonRoom;

/// <summary>
/// The merge board of an event that is played in a popup. The board shows one of the event's rooms. When a room is completed, the save
/// already contains the next room, and <see cref="AreItemMovesBlocked"/> is true until <see cref="ShowSavedRoom"/> shows it.
/// </summary>
public partial class BaseMiniBoardController : BoardControllerBase
{
    /// <summary>The sorting order of items within the popup.</summary>
    private const int ItemSortingOrder = 11;
    private const float BoardAreaMargin = 0.3f;

    public MiniBoardHintManager HintManager = null!;

    /// <summary>The frame around the board, and the area inside it.</summary>
    public Node BoardFrame = null!;
    public Node BoardArea = null!;

    /// <summary>The parent of effects that must outlive their item.</summary>
    public Node EffectsParent = null!;

    private readonly List<MiniBoardPosition> _positions = [];

    public MiniBoardHandlerBase MiniBoardHandler { get; private set; } = null!;
    public IReadOnlyList<MiniBoardPosition> Positions => _positions;
    public MiniBoardPosition? SelectedPosition { get; private set; }
    public int RowCount { get; private set; }
    public int ColumnCount { get; private set; }

    /// <summary>
    /// True while the board shows a room that the player has already left. Its items must not change, because the save holds the next room.
    /// </summary>
    public bool AreItemMovesBlocked { get; protected set; } = true;

    public IEnumerable<MiniBoardItemController> Items => _positions.Select(position => position.Item).OfType<MiniBoardItemController>();

    public override MergeHintControllerBase MergeHints => HintManager.MergeHintController;
    public override float DefaultItemScale => CurrentGame.MainBoardData.ItemDefaultScale.X;
    public override float ScaleOfItemInJelly => CurrentGame.MainBoardData.ItemJellyScale.X;
    public override ItemControllerBase? SelectedItem => SelectedPosition?.Item;
    public override float BoardDiagonalLength =>
        Vector2.Distance(_positions[0].Cell.Node.WorldPosition, _positions[^1].Cell.Node.WorldPosition);

    private MiniBoardData MiniBoardData => MiniBoardHandler.MiniBoardData;

    public void Initialize(MiniBoardHandlerBase handler)
    {
        MiniBoardHandler = handler;
        ObjectPool.Initialize([new("MiniBoardItem", NodeTagsAndPoolKeys.MiniBoardItemPoolKey, handler.InitialLayout.RowCount * 5)]);
        ShowSavedRoom();
    }

    /// <summary>Shows the room that is in the save.</summary>
    public virtual void ShowSavedRoom()
    {
        DestroyItemsAndCells();
        var layout = MiniBoardHandler.InitialLayout;
        var area = MiniBoardHandler.SavedMiniBoard.MiniBoardAreaEntity;
        var isNewRoom = area.Positions.Count == 0;
        // A room that the player has begun keeps its size, even if the configuration has changed.
        var bottomRightCorner = isNewRoom ? new(layout.ColumnCount - 1, layout.RowCount - 1) : area.Positions[^1].Index;
        RowCount = bottomRightCorner.y + 1;
        ColumnCount = bottomRightCorner.x + 1;
        ResizeBoardArea();
        CreatePositions(area, initialLayout: isNewRoom ? layout : null);
        AreItemMovesBlocked = false;
        foreach (var position in _positions)
            if (position.SavedPosition.Item is { } item)
                ShowSavedItem(position, item);
        HintManager.Initialize(this);
    }

    private void ResizeBoardArea()
    {
        var size = new Vector2(ColumnCount, RowCount);
        BoardArea.SizeDelta = size + new Vector2(BoardAreaMargin);
        BoardFrame.SizeDelta = size * BoardItemsParent.Scale;
    }

    /// <param name="initialLayout">The layout of a new room, or null if the room is already saved.</param>
    private void CreatePositions(MiniBoardRoomEntity savedRoom, MiniBoardInitialLayout? initialLayout)
    {
        for (var x = 0; x < ColumnCount; x++)
        for (var y = 0; y < RowCount; y++)
        {
            var positionIndex = y + RowCount * x;
            if (initialLayout != null)
                savedRoom.Positions.Add(
                    CreatePositionEntity(new(x, y), initialLayout.InitialPositionData.ElementAtOrDefault(positionIndex))
                );
            _positions.Add(CreatePositionWithCell(savedRoom.Positions[positionIndex]));
        }
    }

    private void DestroyItemsAndCells()
    {
        foreach (var item in Items.ToList())
            item.DestroyItem();
        foreach (var position in _positions)
            position.Cell.Node.Destroy();
        _positions.Clear();
        SelectedPosition = null;
    }

    public MiniBoardPosition? GetPosition(Coordinate coordinate)
    {
        var isOnBoard = coordinate.x >= 0 && coordinate.y >= 0 && coordinate.x < ColumnCount && coordinate.y < RowCount;
        return isOnBoard ? _positions.ElementAtOrDefault(coordinate.y + RowCount * coordinate.x) : null;
    }

    public override ItemControllerBase? FindItemOnCell(CellControllerBase cell) => GetPosition(cell.CellEntity.BoardIndex)?.Item;

    public override CellControllerBase? FindNearestFreeCell(Node from) =>
        _positions
            .Where(position => position.IsFree)
            .MinBy(position => Vector2.DistanceSquared(position.Cell.Node.WorldPosition, from.WorldPosition))
            ?.Cell;

    /// <summary>Returns the free positions, nearest first.</summary>
    public List<MiniBoardPosition> GetFreePositionsNear(Coordinate coordinate) =>
        [.. _positions.Where(position => position.IsFree).OrderBy(position => (position.Coordinate - coordinate).GetSquaredMagnitude())];

    public override BoardItemData? GetMergedItemData(ItemControllerBase item) =>
        item.Data.IsMergeable(item.Entity) ? MiniBoardData.GetMergedItemData(item.Entity.ToItemInfo()) : null;

    public override bool ShouldShowMaxLevelBadge(ItemControllerBase item) =>
        item.Data.ShowsMaxLevelBadge() && MiniBoardData.IsItemAtMaxLevel(item.Entity.ToItemInfo());

    public override bool IsMaxLevel(ItemControllerBase item) => MiniBoardData.IsItemAtMaxLevel(item.Entity.ToItemInfo());

    public override Sprite? GetBoxSprite(ItemEntityBase item) => MiniBoardHandler.Content.BoxSprite;

    public override SortingLayerAndOrder GetItemSorting(int order) => new(LayerName: null, ItemSortingOrder + order);

    /// <summary>True if a new item on the board is reported to analytics.</summary>
    protected virtual bool ShouldReportNewItem(BoardItemData boardItemData) => true;

    /// <summary>Called when an item was put on the board or created by a merge.</summary>
    protected virtual void OnItemCreated(MiniBoardItemController item) { }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (!AreItemMovesBlocked)
            StartCrateHintAnimations();
    }

    protected void SavePlayerData() => EventBusRaiser.SavePlayerData();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (!AreItemMovesBlocked)
            SavePlayerData();
    }

    /// <summary>
    /// Starts the hint animations of all crates at the same time, but only when no crate is still playing the previous one.
    /// </summary>
    private void StartCrateHintAnimations()
    {
        foreach (var position in _positions)
            if (position.Item is { ItemRuntimeData.IsSpawnerHintPlaying: true })
                return;
        foreach (var position in _positions)
            if (position.Item is { Data: PerishableSpawnerBoardItem } crate)
                crate.TryStartSpawnerHint();
    }

    private static MiniBoardPositionEntity CreatePositionEntity(Coordinate coordinate, InitialCellData? initialCell)
    {
        var saved = new MiniBoardPositionEntity { Index = coordinate, Cell = new(coordinate) };
        if (initialCell == null)
            return saved;
        if (initialCell.IsCellLocked)
            saved.Cell = CreateLockedCell(coordinate, initialCell);
        else if (initialCell.ContainsItem())
            saved.Item = new(new(initialCell.SetID, initialCell.LevelID), coordinate)
            {
                IsJelly = initialCell.IsItemLocked,
                IsBoxed = initialCell.IsItemBoxed,
                UnboxLevel = initialCell.IsItemBoxed ? initialCell.CellUnlockLevel : 0,
            };
        return saved;
    }

    private static BoardCellEntity CreateLockedCell(Coordinate coordinate, InitialCellData initialCell)
    {
        var itemLevel = initialCell.IsItemPresent ? initialCell.LevelID : 0;
        var itemSetID = initialCell.IsItemPresent ? initialCell.SetID : 0;
        return new(initialCell.UnlockLevel, coordinate, itemLevel, itemSetID, initialCell.IsItemLocked, initialCell.IsItemBoxed);
    }

    private MiniBoardPosition CreatePositionWithCell(MiniBoardPositionEntity savedPosition)
    {
        var cell = ViewFactory.Create<MiniBoardCellController>("MiniBoardCell", BoardItemsParent);
        cell.Node.Position = new Vector2((1 - ColumnCount) / 2f + savedPosition.Index.x, (RowCount - 1) / 2f - savedPosition.Index.y);
        cell.Initialize(this, savedPosition.Cell);
        return new(savedPosition, cell);
    }

    /// <summary>Shows an item that was loaded with the save.</summary>
    private void ShowSavedItem(MiniBoardPosition position, MiniBoardItemEntity entity)
    {
        if (position.SavedPosition.Cell.IsLocked || entity.HasNeitherSetNorLevel())
            return;
        entity.BoardIndex = position.Coordinate;
        var item = CreateItem(entity);
        position.Item = item;
        item.SetScale(1);
        FinishItemPlacement(item);
    }
}
