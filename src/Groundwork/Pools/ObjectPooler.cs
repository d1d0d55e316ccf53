namespace Groundwork;

/// <summary>An object pool that stores the pool's key in the tag of each copy.</summary>
public sealed class ObjectPooler : ObjectPoolerBase
{
    protected override string GetKey(Node copy) => copy.Tag;

    protected override void SetKey(Node copy, string key) => copy.Tag = key;
}
