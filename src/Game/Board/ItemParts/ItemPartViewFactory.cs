/*
 * Hands out part views from the pool by class name and takes them back. CreatePartView fetches a
 * copy, adding a pool first if the type has none, sorts it in among its siblings and only then
 * initializes it for the item. ReturnToPool moves the node away from the item before the pool
 * receives it.
 */
namespace RibbonRoom;

/// <summary>Takes item parts from the shared pool and returns them to it. The view of a part has the name of its class.</summary>
public class ItemPartViewFactory(CommonFactoryService factoryService, ObjectPoolerBase objectPool)
{
    /// <summary>
    /// A part missing from this list can still be created, because CreatePartView adds its pool on
    /// first use.
    /// </summary>
    public static IEnumerable<PoolableType> PoolableTypes =>
        [
            CreatePoolableType<ItemCountdownView>(1),
            CreatePoolableType<ItemDialogueView>(1),
            CreatePoolableType<ItemCheckMarkView>(1),
            CreatePoolableType<ItemProgressBarView>(0),
            CreatePoolableType<ItemMaxLevelBadgeView>(0),
            CreatePoolableType<ItemDebugTextView>(0),
            CreatePoolableType<ItemBoxView>(0),
            CreatePoolableType<ItemJellyView>(0),
            CreatePoolableType<ItemUnopenedChestView>(0),
            CreatePoolableType<ItemSpawnerEnergyView>(2),
            CreatePoolableType<ItemProgressTextView>(1),
            CreatePoolableType<ItemOpenChestImageView>(1),
            CreatePoolableType<ItemOpenChestRaysView>(1),
            CreatePoolableType<ItemBubbleView>(0),
        ];

    /// <returns>The part, or null if it has no view.</returns>
    public T? CreatePartView<T>(ItemControllerBase itemController, Node parent)
        where T : ItemPartView
    {
        var partView = objectPool.TakeCopy<T>(typeof(T).Name, parent);
        if (partView == null)
        {
            // A null copy can mean that the type has no pool yet or no view at all, and only the
            // second case gives up.
            if (!ViewFactory.Exists(typeof(T).Name))
            {
                LogManager.LogWarning($"No prefab configured for Item Module type {typeof(T).Name}");
                LogManager.LogWarning($"Get Item Module of type {typeof(T).Name} is failed, prefab is null!");
                return null;
            }
            // Parts that belong to a feature have no pool until the first one is created.
            objectPool.AddPools([CreatePoolableType<T>(0)]);
            partView = objectPool.TakeCopy<T>(typeof(T).Name, parent)!;
        }
        // A returned part can still be at scale 0, as the countdown is after shrinking away. This
        // has to precede Initialize, which may set the scale to 0 itself to start the appear
        // animation.
        partView.Node.SetScale(1);
        // Places the part after siblings with a lower or equal index: among siblings with 0, 2 and
        // 5, a part with 2 gets position 2. Siblings that are not item parts count as 0.
        partView.Node.SiblingIndex = parent.Children.Count(sibling =>
            sibling != partView.Node && GetSortingIndex(sibling) <= partView.SortingIndex
        );
        partView.Initialize(itemController);
        return partView;
    }

    public void ReturnToPool(ItemPartView partView)
    {
        partView.Node.SetParent(factoryService.Node, keepWorldTransform: false);
        objectPool.ReturnCopy(partView.Node);
    }

    private static PoolableType CreatePoolableType<T>(int initialCount) => new(typeof(T).Name, typeof(T).Name, initialCount);

    private static int GetSortingIndex(Node sibling) => sibling.GetComponent<ItemPartView>()?.SortingIndex ?? 0;
}
