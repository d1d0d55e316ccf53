namespace Groundwork;

/// <summary>A lookup table of a configuration record, stored as an "Items" array of key and value pairs.</summary>
[JsonObject(MemberSerialization.OptIn)]
public abstract class JsonDictionary<TKey, TValue>
    where TKey : notnull
{
    [JsonProperty("Items")]
    private List<JsonDictionaryItem>? _items = null;

    private Dictionary<TKey, TValue>? _valuesByKey;

    /// <summary>The lookup, built at first use; it enumerates in the order of the items. Of two with the same key the first counts.</summary>
    public Dictionary<TKey, TValue> Dict =>
        _valuesByKey ??= _items?.DistinctBy(item => item.Key).ToDictionary(item => item.Key, item => item.Value) ?? [];

    /// <summary>Keys that stand there more than once, by mistake.</summary>
    public IEnumerable<TKey> FindRepeatedKeys() =>
        _items?.CountBy(item => item.Key).Where(count => count.Value > 1).Select(count => count.Key) ?? [];

    public List<TKey> Keys => [.. Dict.Keys];

    public List<TValue> Values => [.. Dict.Values];

    private sealed class JsonDictionaryItem
    {
        [JsonProperty(Required = Required.Always)]
        public TKey Key = default!;

        [JsonProperty(Required = Required.Always)]
        public TValue Value = default!;
    }
}

/// <summary>A configured table keyed by whole numbers.</summary>
public sealed class JsonIntDictionary<T> : JsonDictionary<int, T>;

/// <summary>A configured table keyed by case-sensitive texts.</summary>
public sealed class JsonStringDictionary<T> : JsonDictionary<string, T>;
