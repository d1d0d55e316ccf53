namespace RibbonRoom;

/// <summary>A spawner whose items are refilled over time.</summary>
public abstract class RechargingSpawnerBoardItem : BoardItemData
{
    public SpawnerConfig Config => FindItemConfig<SpawnerConfig>();

    /// <summary>The config of the board to which the spawner belongs.</summary>
    public ItemSetsConfig ItemSetsConfig => CurrentGame.Balance.GetItemSetsConfig(FeatureID);

    public override List<SpawnableItem> GetSpawnableItems() => CreateSpawnableItems(Config.SpawnedItems);

    public SpawnableItem? PickRandomItem() =>
        ReplacePickedItemIfEventCurrencyIsDue(RandomSpawnedItemPicker.PickRandomItem(GetSpawnableItems()));

    /// <summary>
    /// Returns the time in which the spawner's small capacity is refilled. The config contains the time for the big capacity.
    /// </summary>
    public override int GetChargeTimeMs() => GetStartCapacity(SpawnerState.SMALL_CAPACITY) * GetMsToRechargeOneItem();

    public int GetMsToRechargeFromSmallToBigCapacity() => Config.ChargeTime * 1000 - GetChargeTimeMs();

    public int GetStartCapacity(SpawnerState startState) =>
        startState switch
        {
            SpawnerState.SMALL_CAPACITY when !ItemSetsConfig.SpawnersUseBigCapacity => Config.SmallCapacity,
            SpawnerState.SMALL_CAPACITY or SpawnerState.BIG_CAPACITY => Config.BigCapacity,
            _ => 0,
        };

    /// <summary>Returns the next item that the tutorial prescribes for this spawner, or null if there is none.</summary>
    /// <param name="maxItemCount">The spawner gives no tutorial item after this many.</param>
    public SpawnableItem? PickNextTutorialItem(ItemEntity spawner, int maxItemCount)
    {
        if (!spawner.SpawnsTutorialItems())
            return null;
        var items = CreateSpawnableItems(Config.TutorialItems);
        int index = spawner.TutorialState!.TutorialItemIndex;
        if (index >= Math.Min(maxItemCount, items.Count))
            return null;

        AdvanceToNextTutorialItem(spawner);
        LogManager.LogDebug("Tutorial item spawned");
        return items[index];
    }

    public void AdvanceToNextTutorialItem(ItemEntity spawner)
    {
        if (spawner.TutorialState is not { IsTutorialActive: true } state)
            return;

        // Tutorial items must not use up capacity. The capacity is raised by one here, because the spawn will reduce it by one.
        const int extraCapacityForTutorialItem = 1;
        spawner.CurrentCapacity += extraCapacityForTutorialItem;
        state.TutorialItemIndex++;
        if (state.TutorialItemIndex < Config.TutorialItems.Count)
            return;
        state.IsTutorialActive = false;
        state.TutorialItemIndex = -1;
        LogManager.Log("Tutorial consumed!");
    }

    public int GetMsToRechargeOneItem()
    {
        var config = Config;
        return Math.Max(1, (int)((float)config.ChargeTime / Math.Max(1, config.BigCapacity) * 1000f));
    }
}

/// <summary>A spawner that gives one item for each tap.</summary>
public class TapSpawnerBoardItem : RechargingSpawnerBoardItem;
