/*
 * Describes where a new board item comes from by collecting location tags on top of
 * LocationHandler. A caller starts with GetItemCreationHandler, chains Set methods that each add a
 * tag to the same object, and fills in the discovery properties separately.
 */
namespace RibbonRoom.Rewards;

/// <summary>The origin of a new item on the board, with what the board needs to greet a discovery.</summary>
public class ItemCreationHandler : LocationHandler
{
    private ItemCreationHandler() { }

    public bool NewItem { get; set; }

    public TutorialIndex TutorialIndex { get; set; }

    public ItemController? ItemController { get; set; }

    public bool TutorialActive => TutorialIndex != 0;

    public static ItemCreationHandler GetItemCreationHandler() => new();

    public ItemCreationHandler SetBubble() => With<BubbleLocation>();

    public ItemCreationHandler SetInventory() => With<InventoryLocation>();

    public ItemCreationHandler SetTrash() => With<TrashLocation>();

    public ItemCreationHandler SetPerishableSpawnerLocation() => With<PerishableSpawnerLocation>();

    public ItemCreationHandler SetJellyLocation() => With<JellyLocation>();

    public ItemCreationHandler SetLevelBoosterLocation() => With<LevelBoosterLocation>();

    public ItemCreationHandler SetRewardsAreaLocation() => With<RewardsAreaLocation>();

    public ItemCreationHandler SetMerge() => With<MergeLocation>();

    public ItemCreationHandler SetRecurringEventSpawner() => With<RecurringEventSpawnerLocation>();

    /// <summary>
    /// Uses AddLocationSelf because the index is written to the tag itself. A second call adds
    /// another tag, and GetLocation would still find the first.
    /// </summary>
    public ItemCreationHandler SetSplitSpawnItemIndex(int itemIndex)
    {
        AddLocationSelf<SplitBoosterLocation>().ItemIndex = itemIndex;
        return this;
    }

    /// <summary>
    /// The cast holds because AddLocation returns the handler that the tag was added to, which is
    /// this very object.
    /// </summary>
    private ItemCreationHandler With<T>()
        where T : LocationBase, new() => (ItemCreationHandler)AddLocation<T>();
}
