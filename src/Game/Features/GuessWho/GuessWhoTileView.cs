namespace RibbonRoom;

/// <summary>
/// One position of the wall. Its picture consists of four quarters, which show a whole tile or, if the tile is broken, a hole with the
/// edges of the neighboring tiles.
/// </summary>
public sealed class GuessWhoTileView : Component
{
    /// <summary>The pictures of the four quarters, in the order upper left, upper right, lower left, lower right.</summary>
    public List<Picture> TileQuarterPictures = [];
    public Button TileButton = null!;

    private Action<GuessWhoTileView>? _onClicked;

    public GuessWhoWall.Cell Cell { get; private set; } = null!;

    public GuessWhoWallView WallView { get; private set; } = null!;

    /// <summary>
    /// Returns the name of a quarter's picture without the quarter's number, or null if the quarter is in the middle of a larger hole. The
    /// names describe the upper left quarter. For the other quarters, "left" also means the edge at the side, and "top" the edge above or
    /// below.
    /// </summary>
    public static string? GetTileQuarterPictureName(GuessWhoWall wall, GuessWhoWall.Cell cell, int quarterIndex)
    {
        if (!cell.IsTileBroken)
            return "centre";
        var x = cell.Position.x;
        var y = cell.Position.y;
        var isLeftQuarter = quarterIndex % 2 == 0;
        var isUpperQuarter = quarterIndex < 2;
        // The positions of the neighbors that touch this quarter.
        var neighborX = isLeftQuarter ? x - 1 : x + 1;
        var neighborY = isUpperQuarter ? y - 1 : y + 1;
        var isSideWhole = !wall.IsTileBroken(neighborX, y);
        var isTopOrBottomWhole = !wall.IsTileBroken(x, neighborY);
        var isDiagonalWhole = !wall.IsTileBroken(neighborX, neighborY);
        return (isSideWhole, isTopOrBottomWhole, isDiagonalWhole) switch
        {
            (false, false, false) => null,
            (true, true, _) => "corner",
            (true, false, true) => "left",
            (true, false, false) => "left-end",
            (false, true, true) => "top",
            (false, true, false) => "top-end",
            (false, false, true) => "nub",
        };
    }

    public void Initialize(GuessWhoWallView wallView, GuessWhoWall.Cell cell, Action<GuessWhoTileView> onClicked)
    {
        WallView = wallView;
        Cell = cell;
        _onClicked = onClicked;
    }

    public void OnClicked() => _onClicked?.Invoke(this);

    public void UpdateTilePictures(GuessWhoWall wall)
    {
        foreach (var (i, quarter) in TileQuarterPictures.Index())
        {
            var picture = GetTileQuarterPictureName(wall, Cell, i);
            quarter.Node.SetActive(picture != null);
            if (picture != null)
                quarter.Sprite = Sprite.Get($"events/guess/tiles#{picture}-{i}");
        }
        TileButton.Node.SetActive(!Cell.IsTileBroken);
    }
}
