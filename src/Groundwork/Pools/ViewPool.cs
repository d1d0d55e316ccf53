namespace Groundwork;

/// <param name="ViewName">The name of the view that is copied.</param>
/// <param name="PoolKey">The key of the pool.</param>
/// <param name="InitialCopyCount">The number of copies that are created in advance. More copies are created when they are needed.</param>
public sealed record ViewPoolSettings(string ViewName, string PoolKey, int InitialCopyCount = 0)
{
    public Action<Node>? OnCopyCreated { get; init; }
}

/// <summary>
/// Keeps inactive copies of views for reuse. The copy that was returned first is reused first. Returned copies keep their last parent. The
/// tag of a copy contains the key of its pool.
/// </summary>
public sealed class ViewPool : Component
{
    private readonly Dictionary<string, Pool> _poolsByKey = [],
        _poolsByViewName = [];

    public void Initialize(IEnumerable<ViewPoolSettings> poolSettings)
    {
        _poolsByKey.Clear();
        _poolsByViewName.Clear();
        AddPools(poolSettings);
    }

    public void AddPools(IEnumerable<ViewPoolSettings> poolSettings)
    {
        foreach (var settings in poolSettings)
        {
            var pool = new Pool(settings);
            _poolsByKey.Add(settings.PoolKey, pool);
            _poolsByViewName.Add(settings.ViewName, pool);
            for (int i = 0; i < settings.InitialCopyCount; i++)
                pool.UnusedCopies.Enqueue(CreateCopy(settings));
        }
    }

    /// <param name="poolKeyOrViewName">The pool's key or the name of its view.</param>
    /// <returns>The copy, or null if there is no such pool.</returns>
    public Node? TakeViewCopy(string? poolKeyOrViewName)
    {
        var pool = FindPool(poolKeyOrViewName);
        if (pool is null)
            return null;
        var copy = TakeUnusedCopy(pool) ?? CreateCopy(pool.Settings);
        copy.WorldPosition = Vector2.Zero;
        copy.WorldRotation = 0;
        pool.UsedCopies.Add(copy);
        copy.SetActive(true);
        return copy;
    }

    /// <summary>Takes a copy and adds it to the parent as the last child, at the parent's origin.</summary>
    public Node? TakeViewCopy(string? poolKeyOrViewName, Node parent)
    {
        if (TakeViewCopy(poolKeyOrViewName) is not { } copy)
            return null;
        copy.SetParent(parent, keepWorldTransform: false);
        copy.AnchoredPosition = Vector2.Zero;
        copy.MoveToFront();
        return copy;
    }

    public T? TakeViewCopy<T>(string? poolKeyOrViewName, Node? parent = null)
        where T : class => (parent is null ? TakeViewCopy(poolKeyOrViewName) : TakeViewCopy(poolKeyOrViewName, parent))?.GetComponent<T>();

    /// <summary>Returns a copy to its pool. Objects that don't belong to a pool or were already returned are ignored.</summary>
    public void ReturnViewCopy(Node copy)
    {
        if (!_poolsByKey.TryGetValue(copy.Tag, out var pool))
            return;
        var wasInUse = pool.UsedCopies.Remove(copy);
        if (!wasInUse)
            return;
        copy.SetActive(false);
        pool.UnusedCopies.Enqueue(copy);
    }

    /// <summary>Removes the copies that were destroyed together with their scene.</summary>
    public void RemoveDestroyedCopies()
    {
        foreach (var pool in _poolsByKey.Values)
        {
            pool.UnusedCopies = new(pool.UnusedCopies.Where(copy => copy.IsAlive()));
            pool.UsedCopies.RemoveWhere(copy => !copy.IsAlive());
        }
    }

    private Pool? FindPool(string? poolKeyOrViewName)
    {
        if (poolKeyOrViewName is null)
            return null;
        return _poolsByKey.GetValueOrDefault(poolKeyOrViewName) ?? _poolsByViewName.GetValueOrDefault(poolKeyOrViewName);
    }

    private static Node? TakeUnusedCopy(Pool pool)
    {
        while (pool.UnusedCopies.TryDequeue(out var copy))
        {
            // A copy may have been destroyed together with its last parent.
            if (copy.IsAlive())
                return copy;
        }
        return null;
    }

    private Node CreateCopy(ViewPoolSettings settings)
    {
        var copy = ViewFactory.Create(settings.ViewName, Node);
        copy.SetActive(false);
        copy.Tag = settings.PoolKey;
        settings.OnCopyCreated?.Invoke(copy);
        return copy;
    }

    private sealed class Pool(ViewPoolSettings settings)
    {
        public readonly ViewPoolSettings Settings = settings;
        public readonly HashSet<Node> UsedCopies = [];
        public Queue<Node> UnusedCopies = [];
    }
}
