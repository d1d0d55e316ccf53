namespace RibbonRoom;

/// <summary>Shows a wall: the dark behind it, the things in there, and the tiles that are left.</summary>
public sealed class GuessWhoWall : Component
{
    private const float LargestCell = 230,
        Frame = 22;

    public Node Back = null!;
    public Node CavityParent = null!;
    public Node TileItemParent = null!;
    public Node TileParent = null!;

    private readonly Dictionary<TileArea.Item, Node> _things = [];
    private TileArea _area = null!;
    private GuessWhoTileCellView[,] _tiles = null!;
    private float _cell;

    /// <summary>A tile with something behind it; any other one where all was found.</summary>
    public Node? GetTutorialCell =>
        (
            _area.Items.SelectMany(item => item.Cells).FirstOrDefault(cell => !cell.IsDestroyed)
            ?? _area.Cells.FirstOrDefault(cell => !cell.IsDestroyed)
        )
            is { } cell
            ? _tiles[cell.Position.x, cell.Position.y].Node
            : null;

    public void Initialize(TileArea area, Vector2 room, Action<GuessWhoTileCellView> clicked)
    {
        _area = area;
        _cell = MathF.Floor(Math.Min(LargestCell, Math.Min((room.X - 2 * Frame) / area.Col, (room.Y - 2 * Frame) / area.Row)));
        var size = new Vector2(area.Col, area.Row) * _cell;
        foreach (var layer in (Node[])[CavityParent, TileItemParent, TileParent])
            layer.SizeDelta = size;
        Back.SizeDelta = size + new Vector2(2 * Frame);
        foreach (var item in area.Items.Where(item => !item.IsFound))
            _things[item] = CreateThing(item);
        _tiles = new GuessWhoTileCellView[area.Col, area.Row];
        foreach (var cell in area.Cells)
        {
            Place(Views.Create("GuessWhoCavity", CavityParent), cell);
            var tile = Views.Create<GuessWhoTileCellView>(nameof(GuessWhoTileCellView), TileParent);
            Place(tile.Node, cell);
            tile.Initialize(this, cell, clicked);
            _tiles[cell.Position.x, cell.Position.y] = tile;
        }
        foreach (var tile in _tiles)
            tile.Show(_area);
    }

    /// <summary>The neighbours lose a part of their rim as well.</summary>
    public void Break(GuessWhoTileCellView tile)
    {
        var at = tile.Cell.Position;
        for (var x = Math.Max(0, at.x - 1); x <= Math.Min(_area.Col - 1, at.x + 1); x++)
        for (var y = Math.Max(0, at.y - 1); y <= Math.Min(_area.Row - 1, at.y + 1); y++)
            _tiles[x, y].Show(_area);
    }

    /// <summary>Hands a found thing over where it lies.</summary>
    public Node TakeThing(TileArea.Item item, Node newParent)
    {
        _things.Remove(item, out var thing);
        thing!.SetParent(newParent);
        return thing;
    }

    /// <summary>Nothing is left to find: what still stands comes down.</summary>
    public async Task BreakAllTiles()
    {
        foreach (var tile in _tiles)
        {
            if (tile.Cell.IsDestroyed)
                continue;
            tile.Cell.IsDestroyed = true;
            Break(tile);
            Effects.Play("TileBurst", tile.Node.WorldPosition, TileParent);
            await Async.Delay(0.025f, Life);
        }
        await Async.Delay(0.35f, Life);
    }

    private Node CreateThing(TileArea.Item item)
    {
        var thing = Views.Create("GuessWhoTileItemView", TileItemParent);
        thing.Get<Picture>()!.Sprite = item.Thing.Sprite;
        thing.SizeDelta = new Vector2(item.Thing.Columns, item.Thing.Rows) * _cell;
        thing.AnchoredPosition = PlaceOf(item.LeftTopPosition.x + (item.Columns - 1) / 2f, item.LeftTopPosition.y + (item.Rows - 1) / 2f);
        thing.Rotation = -90 * item.Rotation;
        return thing;
    }

    private void Place(Node node, TileArea.Cell cell)
    {
        node.SizeDelta = new(_cell);
        node.AnchoredPosition = PlaceOf(cell.Position.x, cell.Position.y);
    }

    private Vector2 PlaceOf(float column, float row) => new Vector2(column - (_area.Col - 1) / 2f, (_area.Row - 1) / 2f - row) * _cell;
}
