namespace Groundwork;

/// <summary>A pool whose copies carry their key as their tag.</summary>
public sealed class ObjectPooler : ObjectPoolerBase
{
    protected override string GetKey(Node copy) => copy.Tag;

    protected override void SetKey(Node copy, string key) => copy.Tag = key;
}
