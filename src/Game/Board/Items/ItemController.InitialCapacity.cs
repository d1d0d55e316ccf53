namespace RibbonRoom;

// What an item holds as it comes onto the board. A new one is filled; any other goes on where its record says.
public partial class ItemController
{
    private void InitializeCapacity()
    {
        switch (Data)
        {
            case BoardItemSpawnerData spawner:
                InitializeSpawner(spawner);
                break;
            case BoardItemChestSpawner chest:
                InitializeChest(chest);
                break;
            case BoardItemPerishableSpawner box:
                if (Entity.CurrentCapacity == 0)
                    Entity.CurrentCapacity = box.Config.Capacity;
                Entity.Contents ??= box.Config.GetContents();
                SetProgress((int)Entity.CurrentCapacity);
                break;
            case BoardItemTaskSupportChest chest when Entity.CurrentCapacity == 0:
                Entity.CurrentCapacity = chest.Config.Capacity;
                break;
        }
    }

    private void InitializeSpawner(BoardItemSpawnerData spawner)
    {
        var config = spawner.Config;
        var isNew = Entity.SpawnerState == SpawnerState.NON_INITIALIZED;
        Entity.SkippedState = config.SpawnerSkippedState;
        ItemRuntimeData.FullChargeMs = spawner.GetChargeTimeMs();
        if (Entity.CurrentCapacity < config.BigCapacity && Entity.NextRechargeAt == 0)
        {
            var rechargeStartMs = isNew ? DateUtils.GetCurrentMilliseconds() : Board.RechargeStartTimeMs;
            Entity.NextRechargeAt = rechargeStartMs + spawner.GetRechargeIntervalMs();
        }
        if (!isNew)
            return;
        var startCapacity = spawner.GetStartCapacity(config.SpawnerStartState);
        if (startCapacity == 0)
            StartCharging();
        ChangeCurrentCapacity(startCapacity, "newly created");
    }

    private void InitializeChest(BoardItemChestSpawner chest)
    {
        ItemRuntimeData.FullChargeMs = chest.GetChargeTimeMs();
        if (Entity.CurrentCapacity == 0)
        {
            Entity.CurrentCapacity = chest.Config.Capacity;
            Entity.ChargingFinishAtTick = -1;
            SetChestState(ChestState.WAITING);
        }
        else if (Entity.ChestState == ChestState.CHARGING)
        {
            // It may have opened while the game was shut.
            if (Entity.ChargingFinishAtTick > DateUtils.GetCurrentMilliseconds())
                SetChestState(ChestState.CHARGING);
            else
                SetChestState(ChestState.CHARGED);
        }
        else if (Entity.ChestState == ChestState.CHARGED)
            ShowAsOpenChest();
    }
}
