namespace RibbonRoom;

/// <summary>The object pool that survives scene changes, with the factories for toasts and for the small views on board items.</summary>
public sealed partial class CrossSceneViewPool : Component
{
    private const string WarningTextViewName = "WarningText";

    public ViewPool ObjectPool { get; private set; } = null!;

    public WarningTextPresenter WarningTextPresenter { get; private set; } = null!;

    public ItemViewPartFactory ItemViewPartFactory { get; private set; } = null!;

    public void Initialize()
    {
        ObjectPool = Node.GetOrAddComponent<ViewPool>();
        ObjectPool.Initialize([new(WarningTextViewName, ObjectPoolKeys.WarningTextPoolKey)]);
        WarningTextPresenter = new(ObjectPool, WarningTextViewName);
        ObjectPool.AddPools(ItemViewPartFactory.ViewPoolSettings);
        ItemViewPartFactory = new(this, ObjectPool);
    }

    /// <summary>Removes the objects from the pool that were destroyed with the previous scene.</summary>
    public void RemoveDestroyedObjectsFromPool() => ObjectPool.RemoveDestroyedCopies();
}
