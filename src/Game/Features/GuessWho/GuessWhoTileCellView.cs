namespace RibbonRoom;

/// <summary>
/// A place of the wall, drawn in quarters: a whole tile, or the broken edges that its neighbours leave round a hole.
/// </summary>
public sealed class GuessWhoTileCellView : Component
{
    /// <summary>Upper left, upper right, lower left, lower right.</summary>
    public List<Picture> Quarters = [];
    public Button ClickButton = null!;

    private Action<GuessWhoTileCellView>? _clicked;

    public TileArea.Cell Cell { get; private set; } = null!;

    public GuessWhoWall Wall { get; private set; } = null!;

    /// <summary>The picture of a quarter, without its number; none in the middle of a larger hole.</summary>
    public static string? GetTileUIData(TileArea area, TileArea.Cell cell, int quarter)
    {
        if (!cell.IsDestroyed)
            return "centre";
        var (x, y) = (cell.Position.x, cell.Position.y);
        var (dx, dy) = (quarter % 2 == 0 ? -1 : 1, quarter < 2 ? -1 : 1);
        var (beside, above, across) = (!area.IsDestroyed(x + dx, y), !area.IsDestroyed(x, y + dy), !area.IsDestroyed(x + dx, y + dy));
        return (beside, above, across) switch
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

    public void Initialize(GuessWhoWall wall, TileArea.Cell cell, Action<GuessWhoTileCellView> clicked) =>
        (Wall, Cell, _clicked) = (wall, cell, clicked);

    public void OnClicked() => _clicked?.Invoke(this);

    public void Show(TileArea area)
    {
        foreach (var (i, quarter) in Quarters.Index())
        {
            var picture = GetTileUIData(area, Cell, i);
            quarter.Node.SetActive(picture != null);
            if (picture != null)
                quarter.Sprite = Sprite.Get($"events/guess/tiles#{picture}-{i}");
        }
        ClickButton.Node.SetActive(!Cell.IsDestroyed);
    }
}
