namespace VevazAzovaz.Board;

/// <summary>One drawn cloud over a rectangle of cells; it takes the taps on them.</summary>
public class CloudPiece : Component, IClickHandler
{
    public Picture Picture = null!;

    private Action? _tapped;

    public void Show(Vector2 center, Coordinate cells, Action tapped)
    {
        Node.WorldPosition = center;
        Node.SizeDelta = cells;
        Picture.Sprite = Sprite.Get($"cloud-{cells.x}x{cells.y}");
        Picture.UseOwnSize();
        _tapped = tapped;
    }

    public void OnClick(PointerEvent pointer) => _tapped?.Invoke();
}
