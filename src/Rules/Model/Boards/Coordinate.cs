/*
 * Holds two integers and calculates with each separately, so sums, differences and products never
 * mix x and y. It is a mutable value type: the setters, the indexer, Set and Scale change only the
 * copy they are called on. Equality and the hash code depend on both numbers alone, so coordinates
 * with the same x and y are interchangeable as keys.
 */
namespace RibbonRoom;

/// <summary>The position of a cell on a board: column x, row y.</summary>
public partial struct Coordinate(int x, int y) : IEquatable<Coordinate>, IFormattable
{
    public int x { readonly get; set; } = x;
    public int y { readonly get; set; } = y;

    public static Coordinate zero => new(0, 0);
    public static Coordinate one => new(1, 1);
    public static Coordinate up => new(0, 1);
    public static Coordinate down => new(0, -1);
    public static Coordinate left => new(-1, 0);
    public static Coordinate right => new(1, 0);

    /// <summary>
    /// An ordinary value that arithmetic accepts like any other: it equals down + left. Compare
    /// with it before calculating.
    /// </summary>
    public static Coordinate noPosition => new(-1, -1);

    public int this[int index]
    {
        readonly get =>
            index switch
            {
                0 => x,
                1 => y,
                _ => throw CreateIndexException(index),
            };
        // A wrong index throws before the assignment, so the coordinate keeps its value.
        set =>
            this = index switch
            {
                0 => new(value, y),
                1 => new(x, value),
                _ => throw CreateIndexException(index),
            };
    }

    public void Set(int x, int y) => this = new(x, y);

    public readonly float GetMagnitude() => MathF.Sqrt(GetSquaredMagnitude());

    public readonly float GetSquaredMagnitude() => x * x + y * y;

    public void Scale(Coordinate scale) => this *= scale;

    public static float Distance(Coordinate a, Coordinate b) => (a - b).GetMagnitude();

    /// <summary>
    /// Picks x and y independently, so (1,5) and (3,2) give (1,2), which is neither input.
    /// </summary>
    public static Coordinate Min(Coordinate lhs, Coordinate rhs) => new(Math.Min(lhs.x, rhs.x), Math.Min(lhs.y, rhs.y));

    public static Coordinate Max(Coordinate lhs, Coordinate rhs) => new(Math.Max(lhs.x, rhs.x), Math.Max(lhs.y, rhs.y));

    public static Coordinate Scale(Coordinate a, Coordinate b) => a * b;

    public static implicit operator Vector2(Coordinate c) => new(c.x, c.y);

    public static Coordinate operator -(Coordinate c) => new(-c.x, -c.y);

    public static Coordinate operator +(Coordinate a, Coordinate b) => new(a.x + b.x, a.y + b.y);

    public static Coordinate operator -(Coordinate a, Coordinate b) => new(a.x - b.x, a.y - b.y);

    public static Coordinate operator *(Coordinate a, Coordinate b) => new(a.x * b.x, a.y * b.y);

    public static Coordinate operator *(Coordinate c, int factor) => new(c.x * factor, c.y * factor);

    public static Coordinate operator *(int factor, Coordinate c) => c * factor;

    /// <summary>
    /// Rounds each part toward zero, so (-3,5) / 2 is (-1,2). A zero divisor gives (0,0) instead of
    /// an exception.
    /// </summary>
    public static Coordinate operator /(Coordinate c, int divisor) => divisor == 0 ? zero : new(c.x / divisor, c.y / divisor);

    public static bool operator ==(Coordinate a, Coordinate b) => a.Equals(b);

    public static bool operator !=(Coordinate a, Coordinate b) => !a.Equals(b);

    public readonly bool Equals(Coordinate other) => x == other.x && y == other.y;

    public override readonly bool Equals(object? obj) => obj is Coordinate other && Equals(other);

    /// <summary>
    /// Different cells can share a hash, as (4,0) and (0,1) both give 4; Equals then tells them
    /// apart.
    /// </summary>
    public override readonly int GetHashCode() => x ^ (y << 2);

    public override readonly string ToString() => FormattableString.Invariant($"[{x},{y}]");

    /// <summary>
    /// Ignores both arguments, so the text is the same in every culture.
    /// </summary>
    public readonly string ToString(string? format, IFormatProvider? formatProvider = null) => ToString();

    private static IndexOutOfRangeException CreateIndexException(int index) => new($"Invalid Coordinate index addressed: {index}");
}
