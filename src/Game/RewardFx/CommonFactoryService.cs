namespace RibbonRoom;

/// <summary>The pool that outlives every scene: toasts, and the small things that lie on board items.</summary>
public sealed partial class CommonFactoryService : Component
{
    private const string WarningTextPrefab = "WarningText";

    public ObjectPoolerBase ObjectPool { get; private set; } = null!;

    public WarningTextFactory WarningTextFactory { get; private set; } = null!;

    public ItemControllerFactory ItemControllerFactory { get; private set; } = null!;

    public void Initialize()
    {
        ObjectPool = Node.GetOrAdd<ObjectPooler>();
        ObjectPool.Initialize([new(WarningTextPrefab, BoardTags.WarningText)]);
        WarningTextFactory = new(ObjectPool, WarningTextPrefab);
        ObjectPool.AddPool(ItemControllerFactory.Pools);
        ItemControllerFactory = new(this, ObjectPool);
    }

    /// <summary>Every new scene calls it first: what the last one had taken went with it.</summary>
    public void CheckNull() => ObjectPool.CheckNulls();
}
