namespace VevazAzovaz.Ui;

/// <summary>A pool whose copies carry their key as their tag.</summary>
public sealed class ObjectPooler : ObjectPoolerBase
{
    protected override string GetKey(Node copy) => copy.Tag;

    protected override void SetKey(Node copy, string key) => copy.Tag = key;
}

/// <summary>A pool that leaves the tags of its copies alone.</summary>
public sealed class TavrelObjectPooler : ObjectPoolerBase
{
    protected override string GetKey(Node copy) => copy.Get<ITavrelPoolItem>()?.PoolKey ?? "";

    protected override void SetKey(Node copy, string key) => (copy.Get<ITavrelPoolItem>() ?? copy.Add<TavrelPoolComponent>()).PoolKey = key;
}

/// <summary>Holds the key of the pool that a copy belongs to.</summary>
public interface ITavrelPoolItem
{
    string PoolKey { get; set; }
}

/// <summary>The key holder of a copy that has none of its own.</summary>
public sealed class TavrelPoolComponent : Component, ITavrelPoolItem
{
    public string PoolKey { get; set; } = "";
}
