namespace Groundwork;

public static class EnumerableExtensions
{
    /// <summary>Returns a new list with the same elements in random order.</summary>
    public static List<T> ToShuffledList<T>(this IReadOnlyCollection<T> source)
    {
        var shuffled = source.ToList();
        for (var n = shuffled.Count; n > 1; n--)
        {
            var k = Rng.PickInRange(0, n);
            (shuffled[k], shuffled[n - 1]) = (shuffled[n - 1], shuffled[k]);
        }
        return shuffled;
    }
}
