namespace RibbonRoom;

/// <summary>An item that gives others and fills up again with time.</summary>
public abstract class BoardItemSpawnerData : BoardItemData
{
    private static bool StartsWithBigCapacity => CurrentGame.Balance.BalanceItemSetConfig.SpawnersUseBigCapacity;

    public SpawnerConfig Config => FindConfig<SpawnerConfig>();

    public override List<SpawnedItem> GetSpawnedItems() => CreateSpawnedItems(Config.SpawnedItems);

    public SpawnedItem? PickRandomItem() => ReplaceByWaitingEventCurrency(SpawnTable.PickRandom(GetSpawnedItems()));

    /// <summary>The configured charge time is that of a big filling; a small one takes its share of it.</summary>
    public override int GetChargeTimeMs() => GetStartCapacity(SpawnerState.SMALL_CAPACITY) * GetRechargeIntervalMs();

    public int GetMsFromSmallToBigCapacity() => Config.ChargeTime * 1000 - GetChargeTimeMs();

    public int GetStartCapacity(SpawnerState startState) =>
        startState switch
        {
            SpawnerState.SMALL_CAPACITY when !StartsWithBigCapacity => Config.SmallCapacity,
            SpawnerState.SMALL_CAPACITY or SpawnerState.BIG_CAPACITY => Config.BigCapacity,
            _ => 0,
        };

    /// <summary>The next scripted item of a lesson. The first lessons each stop at the items they teach with.</summary>
    public SpawnedItem? TakeTutorialItem(ItemEntity itemEntity, TutorialStepId activeTutorialStep)
    {
        if (!itemEntity.IsInTutorialState())
            return null;
        var items = CreateSpawnedItems(Config.TutorialItems);
        int index = itemEntity.TutorialState!.TutorialItemIndex;
        int limit = activeTutorialStep switch
        {
            TutorialStepId.FirstSpawner => 4,
            TutorialStepId.SpawnHairThings => 8,
            TutorialStepId.FirstJelly => 9,
            _ => int.MaxValue,
        };
        if (index >= Math.Min(limit, items.Count))
            return null;

        AdvanceToNextTutorialItem(itemEntity);
        LogManager.LogDebug("Tutorial item spawned");
        return items[index];
    }

    public void AdvanceToNextTutorialItem(ItemEntity itemEntity)
    {
        if (itemEntity.TutorialState is not { IsTutorialActive: true } state)
            return;

        // Gives back what the spawn is about to take: scripted items cost no capacity.
        itemEntity.CurrentCapacity++;
        state.TutorialItemIndex++;
        if (state.TutorialItemIndex < Config.TutorialItems.Count)
            return;
        state.IsTutorialActive = false;
        state.TutorialItemIndex = -1;
        LogManager.Log("Tutorial consumed!");
    }

    /// <summary>In which it gets one item back.</summary>
    public int GetRechargeIntervalMs()
    {
        var config = Config;
        return Math.Max(1, (int)((float)config.ChargeTime / Math.Max(1, config.BigCapacity) * 1000f));
    }
}

/// <summary>A spawner that gives one item for each tap.</summary>
public class BoardItemTapSpawner : BoardItemSpawnerData;
