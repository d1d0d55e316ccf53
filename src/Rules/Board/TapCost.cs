namespace RibbonRoom;

/// <summary>Why a tap on a spawner gives no item.</summary>
public enum TapRefusal
{
    ChestLocked,
    SpawnerEmpty,
    EnergyTooLow,
}

/// <summary>What a tap on a spawner costs: energy of the player, and capacity of the spawner.</summary>
/// <param name="isFreeInTutorial">True if the active tutorial step lets spawners give items without energy.</param>
public sealed class TapCost(
    ItemEntity spawner,
    BoardItemData data,
    IShownBoard board,
    IRunningFeatures features,
    bool isFreeInTutorial = false
)
{
    public bool NeedsEnergy =>
        !isFreeInTutorial
        && !IsNextSpawnEventCurrency
        && data switch
        {
            PerishableSpawnerBoardItem perishable => perishable.Config.UsesEnergy,
            TapSpawnerBoardItem tapSpawner => tapSpawner.Config.UsesEnergy,
            ChestBoardItem chest => chest.Config.UsesEnergy,
            TaskSupportChestBoardItem => true,
            _ => false,
        };

    /// <summary>The energy that a tap costs with the chosen multiplier, even if this tap is free.</summary>
    public int FullEnergy => CurrentGame.EnergyMultiplier.GetEnergyCostOfSpawn(spawner.SetID, board.IsEventBoard);

    /// <summary>
    /// The capacity that a tap uses up. Null if the spawner is about to give the currency of an event. Only chests use up capacity for that.
    /// </summary>
    public float? Capacity
    {
        get
        {
            var givesEventCurrencyForFree = data is RechargingSpawnerBoardItem or PerishableSpawnerBoardItem;
            return givesEventCurrencyForFree && IsNextSpawnEventCurrency
                ? null
                : CurrentGame.EnergyMultiplier.GetSpawnerCapacityUsedPerSpawn(spawner.SetID, board.IsEventBoard);
        }
    }

    private bool IsNextSpawnEventCurrency =>
        features.GetHandlers<IEventWithSpawnedCurrency>().Exists(handler => handler.IsCurrencyNextFrom(spawner.SetID));

    public bool CanAfford(int energy) => board.PlayerSave.Wallet.CanAfford(CollectableType.Energy, energy, board.EventEntity);

    /// <summary>Returns why the spawner gives no item for this energy, or null if it gives one.</summary>
    public TapRefusal? FindRefusal(int energy) =>
        SpawnerRules.FindReadiness(data, spawner) switch
        {
            SpawnerReadiness.Locked or SpawnerReadiness.Unlocking => TapRefusal.ChestLocked,
            SpawnerReadiness.Empty => TapRefusal.SpawnerEmpty,
            _ when !CanAfford(energy) => TapRefusal.EnergyTooLow,
            _ => null,
        };

    /// <summary>Spends the spawner's capacity and the player's energy.</summary>
    /// <param name="refillIntervalMs">The time in which the player gets one new energy.</param>
    public void Pay(int energy, long refillIntervalMs)
    {
        if (Capacity is { } capacity)
            SpendCapacity(capacity);
        if (energy > 0)
            SpendEnergy(energy, refillIntervalMs);
    }

    private void SpendCapacity(float capacity)
    {
        if (data is RechargingSpawnerBoardItem rechargingSpawner)
        {
            new SpawnerCharge(rechargingSpawner, spawner).ChangeCapacity(-capacity, "spawn");
            return;
        }
        spawner.CurrentCapacity = Math.Max(0, spawner.CurrentCapacity - capacity);
        ChargingRules.LogCapacityChange(spawner, -capacity, "spawn");
    }

    private void SpendEnergy(int energy, long refillIntervalMs)
    {
        StartRefillTimerIfEnergyIsFull(DateUtils.GetCurrentUnixMilliseconds() + refillIntervalMs);
        board.PlayerSave.Wallet.TrySpend(
            CollectableType.Energy,
            energy,
            AnalyticsEvents.AnalyticsReasonPrefix.Spawner.Text,
            board.EventEntity
        );
    }

    private void StartRefillTimerIfEnergyIsFull(long nextEnergyAtMs)
    {
        var user = board.PlayerSave.User;
        if (board.EventEntity is { UseDefaultEnergy: false } eventRun)
        {
            if (eventRun.SpecialEnergy >= board.BoardData.GetMaxEnergy())
                eventRun.NextEnergyUpdatesAt = nextEnergyAtMs;
        }
        else if (user.Energy >= CurrentGame.MainBoardData.GetMaxEnergy())
            user.NextEnergyUpdatesAt = nextEnergyAtMs;
    }
}
