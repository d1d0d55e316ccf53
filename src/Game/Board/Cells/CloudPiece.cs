namespace RibbonRoom;

/// <summary>One drawn cloud over a rectangle of cells; it takes the taps on them.</summary>
public class CloudPiece : Component, IClickHandler
{
    public Picture Picture = null!;

    /// <summary>How much smaller than drawn it is shown, so that it leaves the marks of the items beside it in sight.</summary>
    public float SizeReduction = 26;

    private Action? _onTap;

    public void Show(Vector2 center, Coordinate sizeInCells, Action onTap)
    {
        Node.WorldPosition = center;
        Node.SizeDelta = sizeInCells;
        Picture.Sprite = Sprite.Get($"cloud-{sizeInCells.x}x{sizeInCells.y}");
        Picture.Node.Size = Picture.Sprite.Size - new Vector2(SizeReduction);
        _onTap = onTap;
    }

    public void OnClick(PointerEvent pointer) => _onTap?.Invoke();
}
