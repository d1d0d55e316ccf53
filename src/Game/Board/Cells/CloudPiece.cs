namespace RibbonRoom;

/// <summary>One drawn cloud over a rectangle of cells; it takes the taps on them.</summary>
public class CloudPiece : Component, IClickHandler
{
    public Picture Picture = null!;

    /// <summary>How much smaller than drawn it is shown, so that it leaves the marks of the items beside it in sight.</summary>
    public float Tuck = 26;

    private Action? _tapped;

    public void Show(Vector2 center, Coordinate cells, Action tapped)
    {
        Node.WorldPosition = center;
        Node.SizeDelta = cells;
        Picture.Sprite = Sprite.Get($"cloud-{cells.x}x{cells.y}");
        Picture.Node.Size = Picture.Sprite.Size - new Vector2(Tuck);
        _tapped = tapped;
    }

    public void OnClick(PointerEvent pointer) => _tapped?.Invoke();
}
