/*
 * Brings an item's charges and charging state in line with its saved entity, choosing the steps by
 * the type of Data. Spawners and chests have methods of their own, while perishable spawners and
 * support chests are filled in the switch. Values that are already saved are kept, apart from a
 * chest whose charging time has run out.
 */
namespace RibbonRoom;

// Sets the capacity of an item that is added to the board. Only new items are filled.
public partial class ItemController
{
    private void InitializeCapacity()
    {
        switch (Data)
        {
            case RechargingSpawnerBoardItem spawner:
                InitializeSpawnerCapacity(spawner);
                break;
            case ChestBoardItem chest:
                InitializeChestCapacity(chest);
                break;
            case PerishableSpawnerBoardItem box:
                if (Entity.CurrentCapacity == 0)
                    Entity.CurrentCapacity = box.Config.Capacity;
                Entity.Contents ??= box.Config.GetItemsInFixedOrder();
                AnimateProgressBar((int)Entity.CurrentCapacity);
                break;
            // The guard is part of the case, so a support chest with charges left matches nothing
            // here and stays as it is.
            case TaskSupportChestBoardItem chest when Entity.CurrentCapacity == 0:
                Entity.CurrentCapacity = chest.Config.Capacity;
                break;
        }
    }

    private void InitializeSpawnerCapacity(RechargingSpawnerBoardItem spawner)
    {
        var config = spawner.Config;
        var isNew = Entity.SpawnerState == SpawnerState.NON_INITIALIZED;
        Entity.SkippedState = config.SpawnerSkippedState;
        ItemRuntimeData.FullChargingTimeMs = spawner.GetChargeTimeMs();
        if (Entity.CurrentCapacity < config.BigCapacity && Entity.NextRechargeAt == 0)
        {
            // For example, a start at 1,000,000 ms with 60,000 ms per item gives a next recharge
            // at 1,060,000 ms.
            var rechargeStartMs = isNew ? DateUtils.GetCurrentUnixMilliseconds() : Board.SpawnerControl.DefaultRechargeStartTimeMs;
            Entity.NextRechargeAt = rechargeStartMs + spawner.GetMsToRechargeOneItem();
        }
        // Only the start capacity is reserved for new spawners; the skipped state and the full
        // charging time above are refreshed from the config for saved ones too.
        if (!isNew)
            return;
        var startCapacity = spawner.GetStartCapacity(config.SpawnerStartState);
        if (startCapacity == 0)
            StartCharging();
        ChangeSpawnerCapacity(startCapacity, "newly created");
    }

    private void InitializeChestCapacity(ChestBoardItem chest)
    {
        ItemRuntimeData.FullChargingTimeMs = chest.GetChargeTimeMs();
        var isNew = Entity.CurrentCapacity == 0;
        if (isNew)
        {
            Entity.CurrentCapacity = chest.Config.Capacity;
            Entity.ChargingFinishAtTick = FinishTimeIfNotCharging;
            SetChestState(ChestState.WAITING);
        }
        else if (Entity.ChestState == ChestState.CHARGING)
        {
            // The chest may have finished charging while the game was closed.
            var isStillCharging = Entity.ChargingFinishAtTick > DateUtils.GetCurrentUnixMilliseconds();
            // A finish time equal to the current time already counts as charged, because the
            // comparison is strict.
            SetChestState(isStillCharging ? ChestState.CHARGING : ChestState.CHARGED);
        }
        else if (Entity.ChestState == ChestState.CHARGED)
            ShowAsOpenedChest();
    }
}
