namespace Groundwork;

/// <summary>One kind of pooled object.</summary>
/// <param name="Prefab">The name of the view that is copied.</param>
/// <param name="SortingTag">The pool's key.</param>
/// <param name="Max">How many are built up front; no upper bound.</param>
public sealed record PoolableType(string Prefab, string SortingTag, int Max = 0)
{
    public Action<Node>? CreatePoolAction { get; init; }
}

/// <summary>Keeps sleeping copies of views and hands them out, oldest first. A copy that is given back keeps its last parent.</summary>
public abstract class ObjectPoolerBase : Component
{
    private readonly Dictionary<string, Pool> _byKey = [],
        _byPrefab = [];

    public void Initialize(IEnumerable<PoolableType> poolableTypes)
    {
        _byKey.Clear();
        _byPrefab.Clear();
        AddPool(poolableTypes);
    }

    public void AddPool(IEnumerable<PoolableType> poolableTypes)
    {
        foreach (var type in poolableTypes)
        {
            var pool = new Pool(type);
            _byKey.Add(type.SortingTag, pool);
            _byPrefab.Add(type.Prefab, pool);
            for (int i = 0; i < type.Max; i++)
                pool.Sleeping.Enqueue(CreatePoolItem(type));
        }
    }

    /// <param name="identifier">A pool's key or the name of its view.</param>
    /// <returns>Nothing for an unknown pool.</returns>
    public Node? Generate(string? identifier)
    {
        if (identifier is null || !(_byKey.TryGetValue(identifier, out var pool) || _byPrefab.TryGetValue(identifier, out pool)))
            return null;
        Node? copy;
        while (pool.Sleeping.TryDequeue(out copy) && !copy.IsAlive()) { }
        copy ??= CreatePoolItem(pool.Type);
        (copy.WorldPosition, copy.WorldRotation) = (Vector2.Zero, 0);
        pool.Active.Add(copy);
        copy.SetActive(true);
        return copy;
    }

    /// <summary>Puts the copy at the origin of <paramref name="parent"/>, as its last child.</summary>
    public Node? Generate(string? identifier, Node parent)
    {
        if (Generate(identifier) is not { } copy)
            return null;
        copy.SetParent(parent, keepWorld: false);
        copy.AnchoredPosition = Vector2.Zero;
        copy.MoveToFront();
        return copy;
    }

    public T? Generate<T>(string? identifier, Node? parent = null)
        where T : class => (parent is null ? Generate(identifier) : Generate(identifier, parent))?.Get<T>();

    /// <summary>What is not from here, or is back already, is ignored.</summary>
    public void Restore(Node obj)
    {
        if (!_byKey.TryGetValue(GetKey(obj), out var pool) || !pool.Active.Remove(obj))
            return;
        obj.SetActive(false);
        pool.Sleeping.Enqueue(obj);
    }

    /// <summary>Forgets the copies that were destroyed with their scene.</summary>
    public void CheckNulls()
    {
        foreach (var pool in _byKey.Values)
        {
            pool.Sleeping = new(pool.Sleeping.Where(copy => copy.IsAlive()));
            pool.Active.RemoveWhere(copy => !copy.IsAlive());
        }
    }

    protected abstract string GetKey(Node copy);

    protected abstract void SetKey(Node copy, string key);

    private Node CreatePoolItem(PoolableType type)
    {
        var copy = Views.Create(type.Prefab, Node);
        copy.SetActive(false);
        SetKey(copy, type.SortingTag);
        type.CreatePoolAction?.Invoke(copy);
        return copy;
    }

    private sealed class Pool(PoolableType type)
    {
        public readonly PoolableType Type = type;
        public readonly HashSet<Node> Active = [];
        public Queue<Node> Sleeping = [];
    }
}
