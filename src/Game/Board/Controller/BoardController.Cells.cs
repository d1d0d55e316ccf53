namespace RibbonRoom;

// Positions lie in one list, column by column; x grows to the right and y downwards.
public partial class BoardController : IEventReceiver<BoardEvent.BoardItemPositionUpdate>
{
    public int GetListPosition(Coordinate boardIndex) => BoardData.GetListPosition(boardIndex);

    public int GetListPosition(ItemController item) => GetListPosition(item.Entity.BoardIndex);

    public BoardPosition GetPosition(int index) => _positions[index];

    public BoardPosition GetFirstPosition() => _positions[0];

    public BoardPosition GetLastPosition() => _positions[^1];

    public Vector2 GetWorldPosition(Coordinate boardIndex) => BoardInsideParent.ToWorld(LocalPositionOf(boardIndex));

    public BoardPosition? GetPosition(Coordinate index)
    {
        var listIndex = GetListPosition(index);
        if (listIndex >= 0 && listIndex < _positions.Count)
            return _positions[listIndex];
        LogManager.LogWarning($"GetPosition index: {listIndex},error: outside the board");
        return null;
    }

    public List<CellEntity> GetAvailableCells() => [.. FreePositions().Select(position => position.Cell.CellEntity)];

    public bool IsFull() => !_positions.Exists(position => position.IsFree);

    /// <summary>The free cells, the nearest first.</summary>
    public List<Coordinate> GetAvailableCellCoordinates(Coordinate targetIndex) =>
        [.. FreePositions().Select(position => position.Index).OrderBy(index => (index - targetIndex).GetSqrtMagnitude())];

    /// <summary>The free cells among the eight around, the straight ones before the diagonal ones.</summary>
    public List<Coordinate> GetAvailableNeighborCellPositions(Coordinate boardIndex)
    {
        // A hemmed-in auto spawner asks this in every tick, so it is kept cheap.
        var free = new List<Coordinate>();
        foreach (var position in _positions)
        {
            if (!position.IsFree || !AreNeighbours(position.Index, boardIndex))
                continue;
            var straight = position.Index.x == boardIndex.x || position.Index.y == boardIndex.y;
            free.Insert(straight ? 0 : free.Count, position.Index);
        }
        return free;
    }

    public List<CellController> FreeCellsNear(Node sourceTransform) =>
        [
            .. FreePositions()
                .Select(position => position.Cell)
                .OrderBy(cell => Vector2.Distance(cell.Node.WorldPosition, sourceTransform.WorldPosition)),
        ];

    public bool IsAnyItemMoving() =>
        _positions.Exists(static position => position.Item?.ItemRuntimeData is { SpawnAnimating: true } or { IsFlyingToTask: true });

    public bool IsSingleItemOnSet(ItemInfo itemInfo) => BoardData.GetExactItemSet(itemInfo.SetID)?.Items.Count == 1;

    public List<BoardItemData>? GetBoardItemSetItems(ItemControllerBase itemController)
    {
        var data = itemController.Data;
        return data.IsDefaultBoardFeature() && Features.GetHandler<IBoardItemHandler>(data.FeatureID) is { } feature
            ? feature.GetBoardItemSetItems(data.SetID)
            : BoardData.GetBoardItemSetItems(data.SetID);
    }

    public List<int> GetDiscoveryBoxIds() =>
        [.. Balance.BalanceLevelRewardConfig.DiscoveryBoxConfig.DiscoveryRewardListGetter.Select(reward => reward.ItemSetID), 201];

    public bool HasMergeHintItems() => IsInitialized && MergeHintController.GetMergeHints(_positions).Count > 0;

    public void OnEvent(BoardEvent.BoardItemPositionUpdate e) => LightDoneableCells();

    /// <summary>Lights the cells of the items with which a task can be completed now.</summary>
    public void LightDoneableCells()
    {
        if (!IsInitialized)
            return;
        var tasks = GetBoardTaskController();
        foreach (var position in _positions)
            position.Cell.SetDoneableBackground(!_isLevelingUp && UsableItemAt(position) is { } item && tasks?.IsDoneable(item) == true);
    }

    public void LightItemsFor(BoardTaskItemController boardTaskItemController)
    {
        foreach (var position in _positions)
            if (UsableItemAt(position) is { } item && boardTaskItemController.BoardTaskItem.Takes(item))
                position.Cell.EnableDoneableBackground();
    }

    private static bool AreNeighbours(Coordinate a, Coordinate b) => (a - b).GetSqrtMagnitude() is 1 or 2;

    public IEnumerable<BoardPosition> FreePositions() => _positions.Where(position => position.IsFree);

    private Vector2 LocalPositionOf(Coordinate index) => BoardData.GetFirstCellPosition() + new Vector2(index.x, -index.y);

    private static ItemEntity? UsableItemAt(BoardPosition position) =>
        position.Saved.Item is { } item && !item.IsInactiveItem() && position.Item?.ItemRuntimeData.DragLock != true ? item : null;

    private CellController SpawnCell(CellEntity cellEntity, Vector2 position)
    {
        var cell = Views.Create<CellController>("BoardCell", BoardInsideParent);
        cell.Node.Position = position;
        cell.Initialize(this, cellEntity);
        return cell;
    }
}
