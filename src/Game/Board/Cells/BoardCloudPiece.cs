namespace RibbonRoom;

/// <summary>One picture of a cloud. It covers a rectangle of cells and receives the clicks on them.</summary>
public class BoardCloudPiece : Component, IClickHandler
{
    public Picture Picture = null!;

    /// <summary>How much smaller than its sprite the picture is drawn, so that it does not cover marks on neighboring items.</summary>
    public float PictureSizeReduction = 26;

    private Action? _onTap;

    public void Show(Vector2 center, Coordinate sizeInCells, Action onTap)
    {
        Node.WorldPosition = center;
        Node.SizeRelativeToAnchors = sizeInCells;
        Picture.Sprite = Sprite.Get($"cloud-{sizeInCells.x}x{sizeInCells.y}");
        Picture.Node.Size = Picture.Sprite.Size - new Vector2(PictureSizeReduction);
        _onTap = onTap;
    }

    public void OnClick(PointerEvent pointer) => _onTap?.Invoke();
}
