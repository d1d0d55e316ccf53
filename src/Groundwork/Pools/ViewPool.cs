namespace Groundwork;

/// <summary>An object pool that stores the pool's key in the tag of each copy.</summary>
public sealed class ViewPool : ViewPoolBase
{
    protected override string GetPoolKeyOfCopy(Node copy) => copy.Tag;

    protected override void SetPoolKeyOfCopy(Node copy, string key) => copy.Tag = key;
}
