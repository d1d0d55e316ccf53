namespace RibbonRoom;

/// <summary>The object pool that survives scene changes, with the factories for toasts and for the small views on board items.</summary>
public sealed partial class PersistentObjectPoolService : Component
{
    private const string WarningTextViewName = "WarningText";

    public ViewPoolBase ObjectPool { get; private set; } = null!;

    public WarningTextFactory WarningTextFactory { get; private set; } = null!;

    public ItemPartViewFactory ItemPartViewFactory { get; private set; } = null!;

    public void Initialize()
    {
        ObjectPool = Node.GetOrAddComponent<ViewPoolWithTags>();
        ObjectPool.Initialize([new(WarningTextViewName, BoardTagsAndPoolKeys.WarningTextPoolKey)]);
        WarningTextFactory = new(ObjectPool, WarningTextViewName);
        ObjectPool.AddPools(ItemPartViewFactory.ViewPoolSettings);
        ItemPartViewFactory = new(this, ObjectPool);
    }

    /// <summary>
    /// Removes the objects that the previous scene had taken from the pool and that were destroyed with it. Called by every new scene.
    /// </summary>
    public void RemoveDestroyedObjects() => ObjectPool.RemoveDestroyedCopies();
}
