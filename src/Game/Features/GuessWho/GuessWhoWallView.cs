/*
 * Draws a GuessWhoWall as layers of holes, hidden items and tiles, all laid out from one tile
 * size. Initialize must run before anything else, because it sets the wall, the tile size and the
 * tile views that the other members read. The broken state lives in the wall's cells, not here, so
 * a change to a cell becomes visible only through UpdateTileAndNeighbors. BreakAllTiles does both
 * steps itself.
 */
namespace RibbonRoom;

public sealed class GuessWhoWallView : Component
{
    private const float MaxTileSize = 230,
        FrameWidth = 22;

    public Node Background = null!;
    public Node HoleParent = null!;
    public Node HiddenItemParent = null!;
    public Node TileParent = null!;

    /// <summary>
    /// Holds the items that were not yet found at Initialize; an entry leaves when
    /// MoveItemNodeToParent gives its node away.
    /// </summary>
    private readonly Dictionary<GuessWhoWall.Item, Node> _nodesByItem = [];
    private GuessWhoWall _wall = null!;
    private GuessWhoTileView[,] _tileViews = null!;
    private float _tileSize;

    /// <summary>The tile that the tutorial points at. There is an item behind it, unless all items were found.</summary>
    public Node? TutorialTile
    {
        get
        {
            var cellsWithItems = _wall.Items.SelectMany(item => item.Cells);
            // Cells with items come first, so another whole tile is chosen only when none of them
            // is left. The result is null once the entire wall is broken.
            var cell = cellsWithItems.Concat(_wall.Cells).FirstOrDefault(cell => !cell.IsTileBroken);
            return cell == null ? null : _tileViews[cell.Position.x, cell.Position.y].Node;
        }
    }

    public void Initialize(GuessWhoWall wall, Vector2 availableSize, Action<GuessWhoTileView> onTileClicked)
    {
        _wall = wall;
        // Needs _wall for the column and row counts, and must precede the calls below, which scale
        // by _tileSize.
        _tileSize = GetLargestFittingTileSize(availableSize);
        ResizeWall();
        foreach (var item in wall.Items.Where(item => !item.IsFound))
            _nodesByItem[item] = CreateItemNode(item);
        CreateTiles(onTileClicked);
    }

    /// <summary>
    /// The frame is subtracted on both sides first. An area of 1000 x 800 with 5 columns and 4 rows
    /// allows 191.2 by 189, so tiles are 189 wide; the cap is 230.
    /// </summary>
    private float GetLargestFittingTileSize(Vector2 availableSize)
    {
        var maxTileWidth = (availableSize.X - 2 * FrameWidth) / _wall.ColumnCount;
        var maxTileHeight = (availableSize.Y - 2 * FrameWidth) / _wall.RowCount;
        return MathF.Floor(Math.Min(MaxTileSize, Math.Min(maxTileWidth, maxTileHeight)));
    }

    private void ResizeWall()
    {
        var size = new Vector2(_wall.ColumnCount, _wall.RowCount) * _tileSize;
        foreach (var layer in (Node[])[HoleParent, HiddenItemParent, TileParent])
            layer.SizeRelativeToAnchors = size;
        Background.SizeRelativeToAnchors = size + new Vector2(2 * FrameWidth);
    }

    private void CreateTiles(Action<GuessWhoTileView> onTileClicked)
    {
        _tileViews = new GuessWhoTileView[_wall.ColumnCount, _wall.RowCount];
        foreach (var cell in _wall.Cells)
        {
            MoveNodeToCell(ViewFactory.Create("GuessWhoCavity", HoleParent), cell);
            var tile = ViewFactory.Create<GuessWhoTileView>(nameof(GuessWhoTileView), TileParent);
            MoveNodeToCell(tile.Node, cell);
            tile.Initialize(this, cell, onTileClicked);
            _tileViews[cell.Position.x, cell.Position.y] = tile;
        }
        foreach (var tile in _tileViews)
            tile.UpdateTilePictures(_wall);
    }

    /// <summary>Updates the tile and its neighbors, whose edges are visible in the hole.</summary>
    public void UpdateTileAndNeighbors(GuessWhoTileView tile)
    {
        var at = tile.Cell.Position;
        // Diagonal neighbors count too, because a quarter's picture also depends on the tile
        // across its corner. The limits keep the indexes on the wall: a corner tile of a larger
        // wall updates 4 views, an inner one 9.
        for (var x = Math.Max(0, at.x - 1); x <= Math.Min(_wall.ColumnCount - 1, at.x + 1); x++)
        for (var y = Math.Max(0, at.y - 1); y <= Math.Min(_wall.RowCount - 1, at.y + 1); y++)
            _tileViews[x, y].UpdateTilePictures(_wall);
    }

    /// <summary>Moves the node of a found item to a new parent, without changing its place on the screen.</summary>
    public Node MoveItemNodeToParent(GuessWhoWall.Item item, Node newParent)
    {
        // The item must still have a node here, so it may not have been found before Initialize or
        // moved already.
        _nodesByItem.Remove(item, out var thing);
        thing!.SetParent(newParent);
        return thing;
    }

    /// <summary>Breaks the remaining tiles after all items were found.</summary>
    public async Task BreakAllTiles()
    {
        foreach (var tile in _tileViews)
        {
            if (tile.Cell.IsTileBroken)
                continue;
            // The cell changes before the redraw, which reads this flag. Tiles go column by
            // column, each from top to bottom, and 30 whole tiles take about 0.75 s plus the final
            // pause.
            tile.Cell.IsTileBroken = true;
            UpdateTileAndNeighbors(tile);
            VisualEffects.Play("TileBurst", tile.Node.WorldPosition, TileParent);
            await Async.Delay(0.025f, DestroyToken);
        }
        await Async.Delay(0.35f, DestroyToken);
    }

    private Node CreateItemNode(GuessWhoWall.Item item)
    {
        var itemNode = ViewFactory.Create("GuessWhoTileItemView", HiddenItemParent);
        itemNode.GetComponent<Picture>()!.Sprite = item.ItemKind.Sprite;
        // This is the size before rotation, since the rotation below turns the node. The center
        // instead uses the rotated counts: an item 2 columns wide at column 1 is centered at 1.5.
        itemNode.SizeRelativeToAnchors = new Vector2(item.ItemKind.Columns, item.ItemKind.Rows) * _tileSize;
        var centerColumn = item.TopLeftPosition.x + (item.ColumnCount - 1) / 2f;
        var centerRow = item.TopLeftPosition.y + (item.RowCount - 1) / 2f;
        itemNode.AnchoredPosition = GetTilePosition(centerColumn, centerRow);
        itemNode.Rotation = -90 * item.ClockwiseQuarterTurns;
        return itemNode;
    }

    private void MoveNodeToCell(Node node, GuessWhoWall.Cell cell)
    {
        node.SizeRelativeToAnchors = new(_tileSize);
        node.AnchoredPosition = GetTilePosition(cell.Position.x, cell.Position.y);
    }

    /// <summary>
    /// Positions are measured from the middle of the wall, with y pointing up while rows count
    /// down. With 5 columns and 4 rows, column 0 and row 0 give -2 and +1.5 tiles. Fractions are
    /// allowed for the centers of items.
    /// </summary>
    private Vector2 GetTilePosition(float column, float row) =>
        new Vector2(column - (_wall.ColumnCount - 1) / 2f, (_wall.RowCount - 1) / 2f - row) * _tileSize;
}
