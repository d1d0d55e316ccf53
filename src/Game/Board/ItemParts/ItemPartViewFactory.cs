namespace RibbonRoom;

/// <summary>Hands out item modules from the shared pool and takes them back. A module's view bears the name of its class.</summary>
public class ItemPartViewFactory(CommonFactoryService factoryService, ObjectPoolerBase objectPool)
{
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

    /// <returns>None for a module without a view.</returns>
    public T? CreatePartView<T>(ItemControllerBase itemController, Node parent)
        where T : ItemPartView
    {
        var module = objectPool.TakeCopy<T>(typeof(T).Name, parent);
        if (module == null)
        {
            if (!Views.Exists(typeof(T).Name))
            {
                LogManager.LogWarning($"No prefab configured for Item Module type {typeof(T).Name}");
                LogManager.LogWarning($"Get Item Module of type {typeof(T).Name} is failed, prefab is null!");
                return null;
            }
            // A feature's own kind gets its pool with its first piece.
            objectPool.AddPools([CreatePoolableType<T>(0)]);
            module = objectPool.TakeCopy<T>(typeof(T).Name, parent)!;
        }
        module.Node.SetScale(1);
        module.Node.SiblingIndex = parent.Children.Count(sibling =>
            sibling != module.Node && GetSortingIndex(sibling) <= module.SortingIndex
        );
        module.Initialize(itemController);
        return module;
    }

    public void ReturnToPool(ItemPartView partView)
    {
        partView.Node.SetParent(factoryService.Node, keepWorldTransform: false);
        objectPool.ReturnCopy(partView.Node);
    }

    private static PoolableType CreatePoolableType<T>(int initialCount) => new(typeof(T).Name, typeof(T).Name, initialCount);

    private static int GetSortingIndex(Node sibling) => sibling.GetComponent<ItemPartView>()?.SortingIndex ?? 0;
}
