namespace RibbonRoom;

/// <summary>A wall of tiles, and the items behind it. Columns are counted from the left, rows from the top.</summary>
public sealed class GuessWhoWall
{
    private readonly Cell[,] _cells;

    /// <param name="wallConfig">The config of the wall. Items that cannot be found are left out.</param>
    /// <param name="brokenTiles">The positions of tiles that are already broken.</param>
    public GuessWhoWall(
        GuessWhoWallConfig wallConfig,
        IReadOnlyList<GuessWhoHiddenItemKind> hiddenItemKinds,
        IReadOnlyCollection<Coordinate> brokenTiles
    )
    {
        (ColumnCount, RowCount) = GetWallSizeOrOneTileIfInvalid(wallConfig);
        _cells = new Cell[ColumnCount, RowCount];
        for (var x = 0; x < ColumnCount; x++)
        for (var y = 0; y < RowCount; y++)
            _cells[x, y] = new(new(x, y)) { IsTileBroken = brokenTiles.Contains(new(x, y)) };
        foreach (var hidden in wallConfig.Items)
        {
            var item = new Item(hidden, hiddenItemKinds);
            var error = FindItemPlacementError(item);
            if (error != null)
                LogManager.LogWarning($"Guess Who leaves a thing out: {error}");
            else
                AddItem(item);
        }
    }

    public int ColumnCount { get; }
    public int RowCount { get; }

    public List<Item> Items { get; } = [];

    public Cell GetCell(int x, int y) => _cells[x, y];

    public IEnumerable<Cell> Cells => _cells.Cast<Cell>();

    /// <summary>Returns the errors that make items of a wall impossible to find.</summary>
    public static IEnumerable<string> FindWallConfigErrors(
        GuessWhoWallConfig wallConfig,
        IReadOnlyList<GuessWhoHiddenItemKind> hiddenItemKinds
    )
    {
        if (wallConfig.BoardDimension is not [> 0, > 0])
            yield return "BoardDimension must be two numbers above 0: columns and rows";
        if (wallConfig.Items is not { Length: > 0 })
        {
            yield return "no items are hidden behind the wall, so players cannot complete it: fill Items";
            yield break;
        }
        var (columns, rows) = GetWallSizeOrOneTileIfInvalid(wallConfig);
        var wallWithCheckedItems = new GuessWhoWall(new() { BoardDimension = [columns, rows] }, hiddenItemKinds, []);
        foreach (var item in wallConfig.Items.Select(hidden => new Item(hidden, hiddenItemKinds)))
        {
            var error = wallWithCheckedItems.FindItemPlacementError(item);
            if (error != null)
                yield return error;
            else
                wallWithCheckedItems.AddItem(item);
        }
    }

    public int GetFoundItemCount() => Items.Count(item => item.IsFound);

    public bool AreAllItemsFound() => Items.TrueForAll(item => item.IsFound);

    /// <summary>False for positions outside the wall.</summary>
    public bool IsTileBroken(int x, int y) => IsInsideWall(x, y) && _cells[x, y].IsTileBroken;

    private static (int Columns, int Rows) GetWallSizeOrOneTileIfInvalid(GuessWhoWallConfig wall) =>
        wall.BoardDimension is [> 0 and var columns, > 0 and var rows] ? (columns, rows) : (1, 1);

    private bool IsInsideWall(int x, int y) => x >= 0 && x < ColumnCount && y >= 0 && y < RowCount;

    private string? FindItemPlacementError(Item item)
    {
        if (item.CellPositions.Exists(at => !IsInsideWall(at.x, at.y)))
            return $"item {item.ID} does not fit on the wall at {item.TopLeftPosition}";
        if (item.CellPositions.Exists(at => _cells[at.x, at.y].Item != null))
            return $"item {item.ID} overlaps another item at {item.TopLeftPosition}";
        return null;
    }

    private void AddItem(Item item)
    {
        Items.Add(item);
        foreach (var at in item.CellPositions)
        {
            var cell = _cells[at.x, at.y];
            cell.Item = item;
            item.Cells.Add(cell);
        }
    }

    /// <summary>One position of the wall.</summary>
    public sealed class Cell(Coordinate position)
    {
        public Coordinate Position { get; } = position;
        public bool IsTileBroken { get; set; }

        /// <summary>The item behind the tile.</summary>
        public Item? Item { get; set; }

        /// <summary>Returns the name that reports use for the result of breaking the tile.</summary>
        public string GetTileBreakResultForAnalytics() =>
            Item == null ? "empty"
            : Item.IsFound ? "all_item"
            : "partial_item";
    }

    /// <summary>A hidden item. It is found when all its tiles are broken.</summary>
    public sealed class Item
    {
        public Item(GuessWhoHiddenItemPlacement hidden, IReadOnlyList<GuessWhoHiddenItemKind> hiddenItemKinds)
        {
            // An item with an unknown id becomes an item of the first kind.
            ID = hidden.ID >= 1 && hidden.ID <= hiddenItemKinds.Count ? hidden.ID : 1;
            ItemKind = hiddenItemKinds[ID - 1];
            ClockwiseQuarterTurns = hidden.Rotation;
            var isUpright = ClockwiseQuarterTurns % 2 == 0;
            ColumnCount = isUpright ? ItemKind.Columns : ItemKind.Rows;
            RowCount = isUpright ? ItemKind.Rows : ItemKind.Columns;
            TopLeftPosition = new(hidden.LeftTopPosition.ElementAtOrDefault(0), hidden.LeftTopPosition.ElementAtOrDefault(1));
            for (var y = 0; y < RowCount; y++)
            for (var x = 0; x < ColumnCount; x++)
                CellPositions.Add(new(TopLeftPosition.x + x, TopLeftPosition.y + y));
        }

        public int ID { get; }
        public GuessWhoHiddenItemKind ItemKind { get; }

        /// <summary>The clockwise rotation in quarter turns.</summary>
        public int ClockwiseQuarterTurns { get; }
        public Coordinate TopLeftPosition { get; }

        /// <summary>The size of the rotated item, in tiles.</summary>
        public int ColumnCount { get; }
        public int RowCount { get; }
        public List<Coordinate> CellPositions { get; } = [];
        public List<Cell> Cells { get; } = [];
        public bool IsFound => Cells.TrueForAll(cell => cell.IsTileBroken);
    }
}
