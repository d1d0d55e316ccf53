namespace RibbonRoom;

/// <summary>
/// A place of the wall, drawn in quarters: a whole tile, or the broken edges that its neighbours leave round a hole.
/// </summary>
public sealed class GuessWhoTileView : Component
{
    /// <summary>Upper left, upper right, lower left, lower right.</summary>
    public List<Picture> QuarterPictures = [];
    public Button ClickButton = null!;

    private Action<GuessWhoTileView>? _onClicked;

    public GuessWhoTileArea.Cell Cell { get; private set; } = null!;

    public GuessWhoWallView Wall { get; private set; } = null!;

    /// <summary>The picture of a quarter, without its number; none in the middle of a larger hole.</summary>
    public static string? GetQuarterPictureName(GuessWhoTileArea area, GuessWhoTileArea.Cell cell, int quarter)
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

    public void Initialize(GuessWhoWallView wall, GuessWhoTileArea.Cell cell, Action<GuessWhoTileView> onClicked) =>
        (Wall, Cell, _onClicked) = (wall, cell, onClicked);

    public void OnClicked() => _onClicked?.Invoke(this);

    public void UpdatePictures(GuessWhoTileArea area)
    {
        foreach (var (i, quarter) in QuarterPictures.Index())
        {
            var picture = GetQuarterPictureName(area, Cell, i);
            quarter.Node.SetActive(picture != null);
            if (picture != null)
                quarter.Sprite = Sprite.Get($"events/guess/tiles#{picture}-{i}");
        }
        ClickButton.Node.SetActive(!Cell.IsDestroyed);
    }
}
