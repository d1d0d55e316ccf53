namespace Tavrel;

/// <summary>Orders coordinates by their distance from the origin.</summary>
public sealed class CoordinateComparator : IComparer<Coordinate>
{
    public int Compare(Coordinate item1, Coordinate item2) => item1.GetSqrtMagnitude().CompareTo(item2.GetSqrtMagnitude());
}
