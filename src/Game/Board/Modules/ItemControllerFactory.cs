/*
 * Lends modules to items and puts them back in the shared pool, with the class name as the key
 * throughout. GetItemModule makes a missing pool on demand, places the module among its siblings
 * by SortingIndex and initializes it for the item.
 */
namespace RibbonRoom;

/// <summary>Hands out item modules from the shared pool and takes them back. A module's view bears the name of its class.</summary>
public class ItemControllerFactory(CommonFactoryService factoryService, ObjectPoolerBase objectPool)
{
    public static IEnumerable<PoolableType> Pools =>
        [
            Pool<SpawnerCountdownController>(1),
            Pool<ItemControllerDialogue>(1),
            Pool<ItemControllerCheckMark>(1),
            Pool<ItemControllerProgressBar>(0),
            Pool<ItemControllerMaxBadge>(0),
            Pool<ItemControllerDebug>(0),
            Pool<ItemControllerBox>(0),
            Pool<ItemControllerLock>(0),
            Pool<ItemControllerTreasureBoxUnlock>(0),
            Pool<ItemControllerSpawnerEnergy>(2),
            Pool<ItemControllerProgressText>(1),
            Pool<ItemControllerTreasureBoxOpenSprite>(1),
            Pool<ItemControllerTreasureBoxOpened>(1),
            Pool<ItemControllerBubble>(0),
        ];

    /// <returns>None for a module without a view.</returns>
    public T? GetItemModule<T>(ItemControllerBase itemController, Node parent)
        where T : ItemControllerModuleBase
    {
        // A null result leads to one retry, after a pool has been added for a class that has a
        // view.
        var module = objectPool.Generate<T>(typeof(T).Name, parent);
        if (module == null)
        {
            if (!Views.Exists(typeof(T).Name))
            {
                LogManager.LogWarning($"No prefab configured for Item Module type {typeof(T).Name}");
                LogManager.LogWarning($"Get Item Module of type {typeof(T).Name} is failed, prefab is null!");
                return null;
            }
            // A feature's own kind gets its pool with its first piece.
            objectPool.AddPool([Pool<T>(0)]);
            module = objectPool.Generate<T>(typeof(T).Name, parent)!;
        }
        // A reused node may have been scaled down to 0. The reset comes before Initialize, which
        // may start a pop-in from 0.
        module.Node.SetScale(1);
        // Counts the siblings that belong beneath. With siblings of index 0, 2 and 5, a module of
        // index 2 gets place 2, above its equal and below 5.
        module.Node.SiblingIndex = parent.Children.Count(sibling => sibling != module.Node && IndexOf(sibling) <= module.SortingIndex);
        module.Initialize(itemController);
        return module;
    }

    public void DestroyItemModule(ItemControllerModuleBase module)
    {
        // Leaves the item's node first, so the pooled module does not share that node's fate.
        module.Node.SetParent(factoryService.Node, keepWorld: false);
        objectPool.Restore(module.Node);
    }

    private static PoolableType Pool<T>(int ready) => new(typeof(T).Name, typeof(T).Name, ready);

    /// <summary>
    /// Nodes that carry no module count as index 0.
    /// </summary>
    private static int IndexOf(Node sibling) => sibling.Get<ItemControllerModuleBase>()?.SortingIndex ?? 0;
}
