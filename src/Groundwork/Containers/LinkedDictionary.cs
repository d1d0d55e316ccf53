/*
 * Combines a linked list, which holds the key order, with a dictionary that maps each key to its
 * value and its list node. The stored node lets removal and moving work without a search through
 * the list. Both collections must always hold the same keys, so every change updates both.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Groundwork;

/// <summary>A dictionary with ordered keys, which can be visited from either end.</summary>
public sealed class LinkedDictionary<TKey, TValue> : IDictionary<TKey, TValue>
    where TKey : notnull
{
    private readonly LinkedList<TKey> _keys = [];
    private readonly Dictionary<TKey, (TValue Value, LinkedListNode<TKey> Node)> _valuesByKey = [];

    public int Count => _valuesByKey.Count;
    public bool IsReadOnly => false;
    /// <summary>
    /// Callers may walk from these nodes, but must not change the list through them, because the
    /// dictionary would not follow.
    /// </summary>
    public LinkedListNode<TKey>? FirstKeyNode => _keys.First;
    public LinkedListNode<TKey>? LastKeyNode => _keys.Last;
    /// <summary>
    /// Keys and Values follow the inner dictionary, whose order is not guaranteed. Enumerate this
    /// object or walk the nodes when order matters. Values is a new array at each call.
    /// </summary>
    public ICollection<TKey> Keys => _valuesByKey.Keys;
    public ICollection<TValue> Values => _valuesByKey.Values.Select(entry => entry.Value).ToArray();

    /// <summary>Setting the value of an existing key also moves the key to the end.</summary>
    public TValue this[TKey key]
    {
        get => _valuesByKey[key].Value;
        set
        {
            if (_valuesByKey.TryGetValue(key, out var entry))
            {
                // The node is kept, and MoveToEnd then relinks it: with keys a, b, c, setting a
                // gives b, c, a.
                _valuesByKey[key] = (value, entry.Node);
                MoveToEnd(key);
            }
            else
                Add(key, value);
        }
    }

    /// <summary>Adds an entry at the end. If the key already exists, nothing changes.</summary>
    public void Add(TKey key, TValue value)
    {
        // Unlike Dictionary, a null or repeated key is only logged, and no exception is thrown.
        if (key is null)
            LogManager.LogIfDeveloperLogsEnabled("LinkedHashMap key is null");
        else if (ContainsKey(key))
            LogManager.LogIfDeveloperLogsEnabled("LinkedHashMap Key is already presented");
        else
            _valuesByKey.Add(key, (value, _keys.AddLast(key)));
    }

    public bool Remove(TKey key)
    {
        if (!_valuesByKey.Remove(key, out var entry))
            return false;
        _keys.Remove(entry.Node);
        return true;
    }

    public void MoveToEnd(TKey key)
    {
        if (!_valuesByKey.TryGetValue(key, out var entry))
            return;
        // The node must leave the list before AddLast, which throws for a node that still belongs
        // to one.
        _keys.Remove(entry.Node);
        _keys.AddLast(entry.Node);
    }

    public bool ContainsKey(TKey key) => _valuesByKey.ContainsKey(key);

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        var found = _valuesByKey.TryGetValue(key, out var entry);
        // When the key is missing, entry is the default tuple, so value becomes the default of its
        // type.
        value = entry.Value;
        return found;
    }

    public void Clear()
    {
        _keys.Clear();
        _valuesByKey.Clear();
    }

    public void Add(KeyValuePair<TKey, TValue> item) => Add(item.Key, item.Value);

    /// <summary>
    /// Only the key decides; the value of the pair is not compared, although Contains does compare
    /// it.
    /// </summary>
    public bool Remove(KeyValuePair<TKey, TValue> item) => Remove(item.Key);

    public bool Contains(KeyValuePair<TKey, TValue> item) =>
        TryGetValue(item.Key, out var value) && EqualityComparer<TValue>.Default.Equals(value, item.Value);

    public void CopyTo(KeyValuePair<TKey, TValue>[] array, int arrayIndex)
    {
        foreach (var pair in this)
            array[arrayIndex++] = pair;
    }

    /// <summary>Entries can be added during the iteration, but removing the current key ends it.</summary>
    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator()
    {
        // Next is read after the caller has handled the pair. Moving the current key to the end,
        // also by setting its value, therefore ends the iteration early: at a in a, b, c, setting
        // a skips b and c.
        for (var node = FirstKeyNode; node != null; node = node.Next)
            yield return new(node.Value, this[node.Value]);
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
