namespace Tavrel;

/// <summary>Sorted insertion and shuffling.</summary>
public static class EnumerableUtils
{
    /// <summary>Inserts into a list kept in ascending order; an item not below the last entry goes to the end.</summary>
    public static void InsertSorted<T>(this IList<T> collection, T item)
        where T : IComparable<T>
    {
        if (collection.Count == 0 || collection[^1].CompareTo(item) <= 0)
            collection.Add(item);
        else if (collection[0].CompareTo(item) >= 0)
            collection.Insert(0, item);
        else
            collection.Insert(FindPlace(collection, item), item);
    }

    /// <summary>A new list with the entries in random order.</summary>
    public static List<T> Shuffle<T>(this IReadOnlyCollection<T> source)
    {
        var shuffled = source.ToList();
        for (var n = shuffled.Count; n > 1; n--)
        {
            var k = Rng.Range(0, n);
            (shuffled[k], shuffled[n - 1]) = (shuffled[n - 1], shuffled[k]);
        }
        return shuffled;
    }

    private static int FindPlace<T>(IList<T> collection, T item)
        where T : IComparable<T>
    {
        int low = 0,
            high = collection.Count - 1;
        while (low <= high)
        {
            var middle = low + (high - low) / 2;
            var order = collection[middle].CompareTo(item);
            if (order == 0)
                return middle;
            if (order < 0)
                low = middle + 1;
            else
                high = middle - 1;
        }
        return low;
    }
}
