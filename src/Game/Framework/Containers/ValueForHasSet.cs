/*
 * Keeps its keys in a hash set and answers each of them with the constructor's value; any other
 * key gets false and the type's default.
 */
namespace VevazAzovaz.Model;

/// <summary>One value that many keys share.</summary>
public sealed class ValueForHasSet<TValueType, TSetKey>(TValueType value)
    where TValueType : struct
{
    private readonly HashSet<TSetKey> _set = [];

    public void Add(TSetKey key) => _set.Add(key);

    public bool TryGetValue(TSetKey key, out TValueType found)
    {
        var isMember = _set.Contains(key);
        found = isMember ? value : default;
        return isMember;
    }
}
