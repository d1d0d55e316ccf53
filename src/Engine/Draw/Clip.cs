namespace Engine;

/// <summary>Hides what reaches beyond its node's rectangle, from the eye and from the pointer.</summary>
public sealed class Clip : Component
{
    public float Radius { get; set; }

    /// <summary>Lets so much more through on each side.</summary>
    public Edges Outset { get; set; }

    internal Rect VisibleArea => new(Node.Rect.Min - new Vector2(Outset.Left, Outset.Bottom), Node.Size + Outset.TotalSize);
}
