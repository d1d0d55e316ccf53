namespace Groundwork;

/// <param name="Prefab">The name of the view that is copied.</param>
/// <param name="PoolKey">The key of the pool.</param>
/// <param name="InitialCount">The number of copies that are created in advance. More copies are created when they are needed.</param>
public sealed record PoolableType(string Prefab, string PoolKey, int InitialCount = 0)
{
    public Action<Node>? CopyCreated { get; init; }
}

/// <summary>
/// Keeps inactive copies of views for reuse. The copy that was returned first is used first. Returned copies keep their last parent.
/// </summary>
public abstract class ObjectPoolerBase : Component
{
    private readonly Dictionary<string, Pool> _poolsByKey = [],
        _poolsByPrefab = [];

    public void Initialize(IEnumerable<PoolableType> poolableTypes)
    {
        _poolsByKey.Clear();
        _poolsByPrefab.Clear();
        AddPools(poolableTypes);
    }

    public void AddPools(IEnumerable<PoolableType> poolableTypes)
    {
        foreach (var type in poolableTypes)
        {
            var pool = new Pool(type);
            _poolsByKey.Add(type.PoolKey, pool);
            _poolsByPrefab.Add(type.Prefab, pool);
            for (int i = 0; i < type.InitialCount; i++)
                pool.FreeCopies.Enqueue(CreateCopy(type));
        }
    }

    /// <param name="identifier">The pool's key or the name of its view.</param>
    /// <returns>The copy, or null if there is no such pool.</returns>
    public Node? TakeCopy(string? identifier)
    {
        var pool = FindPool(identifier);
        if (pool is null)
            return null;
        var copy = TakeFreeCopy(pool) ?? CreateCopy(pool.Type);
        copy.WorldPosition = Vector2.Zero;
        copy.WorldRotation = 0;
        pool.UsedCopies.Add(copy);
        copy.SetActive(true);
        return copy;
    }

    /// <summary>Takes a copy and adds it to the parent as the last child, at the parent's origin.</summary>
    public Node? TakeCopy(string? identifier, Node parent)
    {
        if (TakeCopy(identifier) is not { } copy)
            return null;
        copy.SetParent(parent, keepWorldTransform: false);
        copy.AnchoredPosition = Vector2.Zero;
        copy.MoveToFront();
        return copy;
    }

    public T? TakeCopy<T>(string? identifier, Node? parent = null)
        where T : class => (parent is null ? TakeCopy(identifier) : TakeCopy(identifier, parent))?.GetComponent<T>();

    /// <summary>Returns a copy to its pool. Objects that don't belong to a pool or were already returned are ignored.</summary>
    public void ReturnCopy(Node obj)
    {
        if (!_poolsByKey.TryGetValue(GetKey(obj), out var pool))
            return;
        var wasInUse = pool.UsedCopies.Remove(obj);
        if (!wasInUse)
            return;
        obj.SetActive(false);
        pool.FreeCopies.Enqueue(obj);
    }

    /// <summary>Removes the copies that were destroyed together with their scene.</summary>
    public void RemoveDestroyedCopies()
    {
        foreach (var pool in _poolsByKey.Values)
        {
            pool.FreeCopies = new(pool.FreeCopies.Where(copy => copy.IsAlive()));
            pool.UsedCopies.RemoveWhere(copy => !copy.IsAlive());
        }
    }

    protected abstract string GetKey(Node copy);

    protected abstract void SetKey(Node copy, string key);

    private Pool? FindPool(string? identifier)
    {
        if (identifier is null)
            return null;
        return _poolsByKey.GetValueOrDefault(identifier) ?? _poolsByPrefab.GetValueOrDefault(identifier);
    }

    private static Node? TakeFreeCopy(Pool pool)
    {
        while (pool.FreeCopies.TryDequeue(out var copy))
        {
            // A copy may have been destroyed together with its last parent.
            if (copy.IsAlive())
                return copy;
        }
        return null;
    }

    private Node CreateCopy(PoolableType type)
    {
        var copy = ViewFactory.Create(type.Prefab, Node);
        copy.SetActive(false);
        SetKey(copy, type.PoolKey);
        type.CopyCreated?.Invoke(copy);
        return copy;
    }

    private sealed class Pool(PoolableType type)
    {
        public readonly PoolableType Type = type;
        public readonly HashSet<Node> UsedCopies = [];
        public Queue<Node> FreeCopies = [];
    }
}
