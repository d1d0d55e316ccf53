namespace RibbonRoom;

/// <summary>
/// Gets the views of item parts, such as countdowns, from the shared pool, and puts them back after use. Each view file is named after the
/// class of its part.
/// </summary>
public class ItemViewPartFactory(CrossSceneViewPool crossSceneViewPool, ViewPool objectPool)
{
    public static IEnumerable<ViewPoolSettings> ViewPoolSettings =>
        [
            CreateViewPoolSettings<ItemCountdownView>(1),
            CreateViewPoolSettings<ItemSpeechBubbleView>(1),
            CreateViewPoolSettings<ItemCheckMarkView>(1),
            CreateViewPoolSettings<ItemProgressBarView>(0),
            CreateViewPoolSettings<ItemMaxLevelBadgeView>(0),
            CreateViewPoolSettings<ItemDebugTextView>(0),
            CreateViewPoolSettings<ItemBoxView>(0),
            CreateViewPoolSettings<ItemJellyView>(0),
            CreateViewPoolSettings<ItemUnopenedChestMarkView>(0),
            CreateViewPoolSettings<ItemSpawnerEnergyView>(2),
            CreateViewPoolSettings<ItemProgressTextView>(1),
            CreateViewPoolSettings<ItemOpenedChestImageView>(1),
            CreateViewPoolSettings<ItemOpenedChestRaysView>(1),
            CreateViewPoolSettings<ItemBubbleView>(0),
        ];

    /// <returns>The part, or null if it has no view.</returns>
    public T? CreateViewPart<T>(ItemControllerBase itemController, Node parent)
        where T : ItemViewPart
    {
        var viewPart = objectPool.TakeViewCopy<T>(typeof(T).Name, parent) ?? CreateViewPartFromNewPool<T>(parent);
        if (viewPart == null)
            return null;
        viewPart.Node.SetScale(1);
        viewPart.Node.SiblingIndex = parent.Children.Count(sibling =>
            sibling != viewPart.Node && GetSortingIndex(sibling) <= viewPart.SortingIndex
        );
        viewPart.Initialize(itemController);
        return viewPart;
    }

    /// <summary>The pool for a part that belongs to a feature is created when the first such part is needed.</summary>
    private T? CreateViewPartFromNewPool<T>(Node parent)
        where T : ItemViewPart
    {
        if (!ViewFactory.Exists(typeof(T).Name))
        {
            LogManager.LogWarning($"No prefab configured for Item Module type {typeof(T).Name}");
            LogManager.LogWarning($"Get Item Module of type {typeof(T).Name} is failed, prefab is null!");
            return null;
        }
        objectPool.AddPools([CreateViewPoolSettings<T>(0)]);
        return objectPool.TakeViewCopy<T>(typeof(T).Name, parent);
    }

    public void ReturnToPool(ItemViewPart viewPart)
    {
        viewPart.Node.SetParent(crossSceneViewPool.Node, keepWorldTransform: false);
        objectPool.ReturnViewCopy(viewPart.Node);
    }

    private static ViewPoolSettings CreateViewPoolSettings<T>(int initialCount) => new(typeof(T).Name, typeof(T).Name, initialCount);

    private static int GetSortingIndex(Node node) => node.GetComponent<ItemViewPart>()?.SortingIndex ?? 0;
}
