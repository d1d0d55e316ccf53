/*
 * Answers questions about the board's layout from the list _positions, which the rest of the
 * controller shares. Coordinates are turned into list indexes by BoardData, so the list must keep
 * the order that GetCellIndex expects. The searches for free cells build on GetFreePositions and
 * differ in how they sort: by grid distance, by world distance, or with straight neighbors first.
 * New cells are also created here and placed by the same coordinate system.
 */
namespace RibbonRoom;

// Finds cells and positions. A position consists of a cell and the item on it. Positions are stored column by column; y increases
// downwards.
public partial class BoardController
{
    /// <summary>
    /// Measured between the nodes of the first and last cell, so the positions must exist before
    /// this is read.
    /// </summary>
    public override float BoardDiagonalLength =>
        Vector2.Distance(GetTopLeftBoardPosition().Cell.Node.WorldPosition, GetBottomRightBoardPosition().Cell.Node.WorldPosition);

    public int GetPositionIndex(Coordinate coordinate) => BoardData.GetCellIndex(coordinate);

    public int GetPositionIndex(ItemController item) => GetPositionIndex(item.Entity.BoardIndex);

    /// <summary>
    /// An index outside the list throws here, whereas the overload that takes a coordinate logs a
    /// warning and returns null.
    /// </summary>
    public BoardPosition GetBoardPosition(int index) => _positions[index];

    public BoardPosition GetTopLeftBoardPosition() => _positions[0];

    public BoardPosition GetBottomRightBoardPosition() => _positions[^1];

    public Vector2 GetWorldPosition(Coordinate coordinate) => BoardItemsParent.LocalToWorld(GetLocalPosition(coordinate));

    public BoardPosition? GetBoardPosition(Coordinate index)
    {
        var listIndex = GetPositionIndex(index);
        if (listIndex >= 0 && listIndex < _positions.Count)
            return _positions[listIndex];
        LogManager.LogWarning($"GetPosition index: {listIndex},error: outside the board");
        return null;
    }

    public List<BoardCellEntity> GetFreeCells() => [.. GetFreePositions().Select(position => position.Cell.CellEntity)];

    /// <summary>
    /// An empty position list also counts as full, because no free position exists in it.
    /// </summary>
    public bool IsFull() => !_positions.Exists(position => position.IsFree);

    /// <summary>Returns the free cells, sorted by their distance from the given cell.</summary>
    public List<Coordinate> GetFreeCoordinatesNearestFirst(Coordinate origin) =>
        [.. GetFreePositions().Select(position => position.Coordinate).OrderBy(index => (index - origin).GetSquaredMagnitude())];

    /// <param name="otherFreePosition">A position whose item is about to leave it.</param>
    private BoardPosition? FindFreePositionNearestTo(Coordinate coordinate, BoardPosition otherFreePosition) =>
        _positions
            .Where(position => position.IsFree || position == otherFreePosition)
            .MinBy(position => (position.Coordinate - coordinate).GetSquaredMagnitude());

    /// <summary>Returns the free cells among the eight neighbors.</summary>
    public List<Coordinate> GetFreeNeighborCoordinatesDiagonalsLast(Coordinate coordinate)
    {
        // This loop avoids LINQ to save time, because it runs in every tick for a blocked auto spawner.
        var free = new List<Coordinate>();
        // Straight neighbors go to the front and diagonal ones to the end. Around (2, 2), the scan
        // meets (1, 1), (1, 2), (1, 3) and (2, 1) in this order, which gives (2, 1), (1, 2), (1,
        // 1), (1, 3). Straight neighbors therefore end up in reverse scan order.
        foreach (var position in _positions)
        {
            if (!position.IsFree || !AreNeighborCells(position.Coordinate, coordinate))
                continue;
            var isDiagonal = position.Coordinate.x != coordinate.x && position.Coordinate.y != coordinate.y;
            if (isDiagonal)
                free.Add(position.Coordinate);
            else
                free.Insert(0, position.Coordinate);
        }
        return free;
    }

    /// <summary>
    /// Distances are measured in world space, because the source node need not stand on a cell.
    /// </summary>
    public List<CellController> GetFreeCellsNearestFirst(Node sourceNode) =>
        [
            .. GetFreePositions()
                .Select(position => position.Cell)
                .OrderBy(cell => Vector2.Distance(cell.Node.WorldPosition, sourceNode.WorldPosition)),
        ];

    /// <summary>
    /// An empty position does not match either pattern, so it counts as not moving.
    /// </summary>
    public bool IsAnyItemMoving() =>
        _positions.Exists(static position => position.Item?.ItemRuntimeData is { IsFlyingToCell: true } or { IsFlyingToTask: true });

    /// <summary>
    /// An unknown set gives null, which is not equal to 1, so the result is false.
    /// </summary>
    public bool DoesItemSetHaveOnlyOneItem(ItemInfo itemInfo) => BoardData.GetItemSet(itemInfo.SetID)?.Items.Count == 1;

    public List<BoardItemData>? FindItemDataOfSameSet(ItemControllerBase itemController)
    {
        // Sets of main board items may belong to a feature, which then supplies the items. Without
        // such a handler, and for items of other boards, the set is looked up in the board data.
        var data = itemController.Data;
        var feature = data.BelongsToMainBoard() ? Features.GetHandler<IFeatureWithItemSets>(data.FeatureID) : null;
        return feature != null ? feature.GetItemsOfSet(data.SetID) : BoardData.FindItems(data.SetID);
    }

    public List<int> GetDiscoveryBoxSetIds() =>
        [
            .. Balance.LevelRewardsConfig.DiscoveryBoxConfig.BoxConfigsAvailableToPlayer.Select(reward => reward.ItemSetID),
            ItemSetIDs.SportsDiscoveryBox,
        ];

    /// <summary>
    /// Before initialization the answer is false, and the positions are not searched.
    /// </summary>
    public bool IsAnyMergeHintAvailable() => IsInitialized && MergeHintController.FindMergeHintsOnBoard(_positions).Count > 0;

    /// <summary>
    /// The squared distance is 1 for a straight neighbor and 1 + 1 = 2 for a diagonal one. The cell
    /// itself gives 0 and a cell two steps away at least 4, so both are excluded.
    /// </summary>
    private static bool AreNeighborCells(Coordinate a, Coordinate b) => (a - b).GetSquaredMagnitude() is 1 or 2;

    public IEnumerable<BoardPosition> GetFreePositions() => _positions.Where(position => position.IsFree);

    /// <summary>
    /// Cells are one local unit apart. The y coordinate is negated because rows count downwards
    /// while local y grows upwards: (2, 3) lies 2 to the right of the first cell and 3 below it.
    /// </summary>
    private Vector2 GetLocalPosition(Coordinate coordinate) =>
        BoardData.GetFirstCellLocalPosition() + new Vector2(coordinate.x, -coordinate.y);

    /// <summary>
    /// The position is local to BoardItemsParent, so it must come from GetLocalPosition and not
    /// from GetWorldPosition.
    /// </summary>
    private CellController CreateCell(BoardCellEntity cellEntity, Vector2 position)
    {
        var cell = ViewFactory.Create<CellController>("BoardCell", BoardItemsParent);
        cell.Node.Position = position;
        cell.Initialize(this, cellEntity);
        return cell;
    }

    /// <summary>
    /// Null means either that the cell is empty or that its index lies outside the board.
    /// </summary>
    public override ItemControllerBase? FindItemOnCell(CellControllerBase cell) => GetBoardPosition(cell.CellEntity.BoardIndex)?.Item;

    /// <summary>
    /// Returns null if the board is full.
    /// </summary>
    public override CellControllerBase? FindNearestFreeCell(Node from) => GetFreeCellsNearestFirst(from).FirstOrDefault();
}
