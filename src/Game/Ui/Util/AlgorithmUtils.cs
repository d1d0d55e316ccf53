namespace VevazAzovaz.Ui;

/// <summary>Orders in which to visit a row of slots, outward from one of them.</summary>
public static class AlgorithmUtils
{
    /// <summary>Alternates between the sides and wraps round the ends.</summary>
    public static List<int> CycleTraverse(int n, int startIndex, bool isDecreasingPriority)
    {
        var order = new List<int>(n);
        int side = isDecreasingPriority ? -1 : 1;
        for (int distance = 0; order.Count < n; distance++)
        {
            Visit(order, n, MathUtils.Modulo(startIndex + side * distance, n));
            Visit(order, n, MathUtils.Modulo(startIndex - side * distance, n));
        }
        return order;
    }

    /// <summary>Alternates without wrapping, and sweeps up what is left once both ends are near.</summary>
    public static List<int> CycleTraverseWithBoundaryPriority(int n, int startIndex, bool isDecreasingPriority, int boundaryDelta)
    {
        var order = new List<int>(n);
        int low = startIndex,
            high = startIndex;
        Visit(order, n, startIndex);
        while (order.Count < n)
        {
            if (isDecreasingPriority && low > 0)
                Visit(order, n, --low);
            if (high < n - 1)
                Visit(order, n, ++high);
            if (!isDecreasingPriority && low > 0)
                Visit(order, n, --low);
            if (low >= boundaryDelta || high <= n - 1 - boundaryDelta)
                continue;
            for (int index = 0; index < n; index++)
                Visit(order, n, index);
        }
        return order;
    }

    private static void Visit(List<int> order, int n, int index)
    {
        if (index >= 0 && index < n && !order.Contains(index))
            order.Add(index);
    }
}
