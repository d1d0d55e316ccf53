namespace Groundwork;

/// <summary>A dictionary in a config. In JSON, it is an "Items" array of keys and values.</summary>
[JsonObject(MemberSerialization.OptIn)]
public abstract class JsonDictionary<TKey, TValue>
    where TKey : notnull
{
    [JsonProperty("Items")]
    private List<JsonDictionaryItem>? _items = null;

    private Dictionary<TKey, TValue>? _valuesByKey;

    /// <summary>The entries in the order of the items. If a key is repeated, its first value is used.</summary>
    public Dictionary<TKey, TValue> Dict =>
        _valuesByKey ??= _items?.DistinctBy(item => item.Key).ToDictionary(item => item.Key, item => item.Value) ?? [];

    /// <summary>Returns the keys that the JSON contains more than once by mistake.</summary>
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

public sealed class JsonDictionaryWithIntKeys<T> : JsonDictionary<int, T>;

/// <summary>A dictionary in a config, with case-sensitive text keys.</summary>
public sealed class JsonDictionaryWithStringKeys<T> : JsonDictionary<string, T>;
