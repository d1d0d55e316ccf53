/*
 * Describes rectangles by lower left corner and size, deriving the other corner and the center on
 * each access, and scales or sums distances per side. Negative sizes are not rejected.
 */
namespace Engine;

/// <summary>A rectangle that is not rotated. <see cref="Min"/> is its lower left corner.</summary>
public readonly record struct Rect(Vector2 Min, Vector2 Size)
{
    public Rect(float x, float y, float width, float height)
        : this(new Vector2(x, y), new Vector2(width, height)) { }

    public Vector2 Max => Min + Size;
    public Vector2 Center => Min + Size / 2;
    public float Width => Size.X;
    public float Height => Size.Y;

    /// <summary>
    /// The corners may come in any order: (3, 1) and (1, 4) give Min (1, 1) and Size (2, 3).
    /// </summary>
    public static Rect FromCorners(Vector2 a, Vector2 b) => new(Vector2.Min(a, b), Vector2.Abs(b - a));

    /// <summary>
    /// Points on all four edges count as inside, whereas Overlaps needs more than a shared edge.
    /// </summary>
    public bool Contains(Vector2 point) => point.X >= Min.X && point.Y >= Min.Y && point.X <= Max.X && point.Y <= Max.Y;

    public bool Overlaps(Rect other) => Min.X < other.Max.X && other.Min.X < Max.X && Min.Y < other.Max.Y && other.Min.Y < Max.Y;

    public Rect Expand(float by) => new(Min - new Vector2(by), Size + new Vector2(2 * by));

    /// <summary>Returns the bounds of this rectangle after a transformation.</summary>
    public Rect Transform(in Matrix3x2 matrix)
    {
        var center = Vector2.Transform(Center, matrix);
        // Adds the absolute extents of both transformed sides: a 4 by 2 rectangle turned by 90
        // degrees gets |(0, 4)| + |(-2, 0)| = (2, 4).
        var size = Vector2.Abs(new Vector2(matrix.M11, matrix.M12) * Width) + Vector2.Abs(new Vector2(matrix.M21, matrix.M22) * Height);
        return new Rect(center - size / 2, size);
    }
}

/// <summary>A distance for each side of a rectangle.</summary>
public readonly record struct EdgeDistances(float Left, float Top, float Right, float Bottom)
{
    public Vector2 TotalWidthAndHeight => new(Left + Right, Top + Bottom);

    public static EdgeDistances operator *(EdgeDistances edges, float factor) =>
        new(edges.Left * factor, edges.Top * factor, edges.Right * factor, edges.Bottom * factor);
}
