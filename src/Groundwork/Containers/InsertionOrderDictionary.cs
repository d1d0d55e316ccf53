namespace Groundwork;

/// <summary>
/// A dictionary that keeps the order in which entries were added. In JSON, it is an object with one member for each entry.
/// </summary>
public class InsertionOrderDictionary<TKey, TValue> : OrderedDictionary<TKey, TValue>
    where TKey : notnull;
