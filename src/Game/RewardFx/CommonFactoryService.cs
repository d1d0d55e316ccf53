namespace RibbonRoom;

/// <summary>The pool that outlives every scene: toasts, and the small things that lie on board items.</summary>
public sealed partial class CommonFactoryService : Component
{
    private const string WarningTextViewName = "WarningText";

    public ObjectPoolerBase ObjectPool { get; private set; } = null!;

    public WarningTextFactory WarningTextFactory { get; private set; } = null!;

    public ItemPartViewFactory ItemPartViewFactory { get; private set; } = null!;

    public void Initialize()
    {
        ObjectPool = Node.GetOrAddComponent<ObjectPooler>();
        ObjectPool.Initialize([new(WarningTextViewName, BoardTags.WarningTextPoolKey)]);
        WarningTextFactory = new(ObjectPool, WarningTextViewName);
        ObjectPool.AddPools(ItemPartViewFactory.PoolableTypes);
        ItemPartViewFactory = new(this, ObjectPool);
    }

    /// <summary>Every new scene calls it first: what the last one had taken went with it.</summary>
    public void RemoveDestroyedObjects() => ObjectPool.RemoveDestroyedCopies();
}
