namespace Groundwork;

/// <summary>A map that keeps its entries in the order they were added; in JSON, an object with one member for each entry.</summary>
public class SerializableDictionary<TKey, TValue> : OrderedDictionary<TKey, TValue>
    where TKey : notnull;
