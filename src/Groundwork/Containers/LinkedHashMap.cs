using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Groundwork;

/// <summary>A map that remembers the order of its keys and can be walked from either end, node by node.</summary>
public sealed class LinkedHashMap<TKey, TValue> : IDictionary<TKey, TValue>
    where TKey : notnull
{
    private readonly LinkedList<TKey> _items = [];
    private readonly Dictionary<TKey, (TValue Value, LinkedListNode<TKey> Node)> _valueByKey = [];

    public int Count => _valueByKey.Count;
    public bool IsReadOnly => false;
    public LinkedListNode<TKey>? First => _items.First;
    public LinkedListNode<TKey>? Last => _items.Last;
    public ICollection<TKey> Keys => _valueByKey.Keys;
    public ICollection<TValue> Values => _valueByKey.Values.Select(entry => entry.Value).ToArray();

    /// <summary>Writing to a key that is present also moves it to the end.</summary>
    public TValue this[TKey key]
    {
        get => _valueByKey[key].Value;
        set
        {
            if (_valueByKey.TryGetValue(key, out var entry))
            {
                _valueByKey[key] = (value, entry.Node);
                UpdateKey(key);
            }
            else
                Add(key, value);
        }
    }

    /// <summary>Appends an entry; a key that is already there keeps its value and its place.</summary>
    public void Add(TKey key, TValue value)
    {
        if (key is null)
            LogManager.DeveloperLog("LinkedHashMap key is null");
        else if (ContainsKey(key))
            LogManager.DeveloperLog("LinkedHashMap Key is already presented");
        else
            _valueByKey.Add(key, (value, _items.AddLast(key)));
    }

    public bool Remove(TKey key)
    {
        if (!_valueByKey.Remove(key, out var entry))
            return false;
        _items.Remove(entry.Node);
        return true;
    }

    /// <summary>Moves a key to the end of the order.</summary>
    public void UpdateKey(TKey key)
    {
        if (!_valueByKey.TryGetValue(key, out var entry))
            return;
        _items.Remove(entry.Node);
        _items.AddLast(entry.Node);
    }

    public bool ContainsKey(TKey key) => _valueByKey.ContainsKey(key);

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        var found = _valueByKey.TryGetValue(key, out var entry);
        value = entry.Value;
        return found;
    }

    public void Clear()
    {
        _items.Clear();
        _valueByKey.Clear();
    }

    public void Add(KeyValuePair<TKey, TValue> item) => Add(item.Key, item.Value);

    public bool Remove(KeyValuePair<TKey, TValue> item) => Remove(item.Key);

    public bool Contains(KeyValuePair<TKey, TValue> item) =>
        TryGetValue(item.Key, out var value) && EqualityComparer<TValue>.Default.Equals(value, item.Value);

    public void CopyTo(KeyValuePair<TKey, TValue>[] array, int arrayIndex)
    {
        foreach (var pair in this)
            array[arrayIndex++] = pair;
    }

    /// <summary>The walk is live: it reaches keys appended on the way, and ends when the current key is removed.</summary>
    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator()
    {
        for (var node = First; node != null; node = node.Next)
            yield return new(node.Value, this[node.Value]);
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
