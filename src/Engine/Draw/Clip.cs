namespace Engine;

/// <summary>Hides the parts of the node's content that lie outside its rectangle, and ignores the pointer there.</summary>
public sealed class Clip : Component
{
    public float Radius { get; set; }

    /// <summary>Extends the visible area on each side.</summary>
    public EdgeDistances Outset { get; set; }

    internal Rect VisibleArea => new(Node.Rect.Min - new Vector2(Outset.Left, Outset.Bottom), Node.Size + Outset.TotalWidthAndHeight);
}
