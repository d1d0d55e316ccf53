/*
 * Sets charges, states and recharge times according to the type of Data. PrepareCapacity deals
 * with perishable spawners and support chests itself and hands spawners and chests to their own
 * methods. A spawner counts as new by its NON_INITIALIZED state, the other kinds by a capacity of
 * zero.
 */
namespace RibbonRoom;

// What an item holds as it comes onto the board. A new one is filled; any other goes on where its record says.
public partial class ItemController
{
    private void PrepareCapacity()
    {
        switch (Data)
        {
            case BoardItemSpawnerData spawner:
                PrepareSpawner(spawner);
                break;
            case BoardItemChestSpawner chest:
                PrepareChest(chest);
                break;
            case BoardItemPerishableSpawner box:
                if (Entity.CurrentCapacity == 0)
                    Entity.CurrentCapacity = box.Config.Capacity;
                // Contents that are already saved are kept, so a partly used box goes on with the
                // same items.
                Entity.Contents ??= box.Config.GetContents();
                SetBarFillAmount((int)Entity.CurrentCapacity);
                break;
            case BoardItemTaskSupportChest chest when Entity.CurrentCapacity == 0:
                Entity.CurrentCapacity = chest.Config.Capacity;
                break;
        }
    }

    private void PrepareSpawner(BoardItemSpawnerData spawner)
    {
        var config = spawner.Config;
        var isNew = Entity.SpawnerState == SpawnerState.NON_INITIALIZED;
        Entity.SkippedState = config.SpawnerSkippedState;
        ItemRuntimeData.FullWait = spawner.GetTimeRequiredToExitCharging();
        // A recharge time that is already set is kept. Otherwise a new spawner counts one step
        // from now and an older one from Board.RechargesFrom. This runs before a new spawner is
        // filled, so its capacity is judged as it was saved.
        if (Entity.CurrentCapacity < config.BigCapacity && Entity.NextRechargeAt == 0)
            Entity.NextRechargeAt = (isNew ? DateUtils.CurrentMillisecond() : Board.RechargesFrom) + spawner.GetUpdateStepMs();
        if (!isNew)
            return;
        var amount = spawner.GetStartCapacity(config.SpawnerStartState);
        if (amount == 0)
            BeginWait();
        ChangeCurrentCapacity(amount, "newly created");
    }

    private void PrepareChest(BoardItemChestSpawner chest)
    {
        ItemRuntimeData.FullWait = chest.GetTimeRequiredToExitCharging();
        // Zero charges mean a new chest whatever its saved state: it gets its full capacity and
        // waits.
        if (Entity.CurrentCapacity == 0)
        {
            Entity.CurrentCapacity = chest.Config.Capacity;
            Entity.ChargingFinishAtTick = -1;
            SetChestState(ChestState.WAITING);
        }
        else if (Entity.ChestState == ChestState.CHARGING)
        {
            // It may have opened while the game was shut.
            if (Entity.ChargingFinishAtTick > DateUtils.CurrentMillisecond())
                SetChestState(ChestState.CHARGING);
            else
                SetChestState(ChestState.CHARGED);
        }
        else if (Entity.ChestState == ChestState.CHARGED)
            ArrangeOpenChestSpawnerState();
    }
}
