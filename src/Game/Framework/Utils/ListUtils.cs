namespace Tavrel;

/// <summary>List look-ups.</summary>
public static class ListUtils
{
    /// <summary>Reads a list whose last <paramref name="endloop"/> entries repeat for ever after its end.</summary>
    public static T GetCircularElement<T>(this List<T> list, int index, int endloop)
    {
        if (index < list.Count)
            return list[index];
        var loop = Math.Clamp(endloop, 1, Math.Max(1, list.Count));
        return list[list.Count - loop + (index - list.Count) % loop];
    }
}
