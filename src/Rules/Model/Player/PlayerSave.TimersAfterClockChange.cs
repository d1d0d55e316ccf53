namespace RibbonRoom;

// Moves the player's timers when the system clock has changed. Events and calendar days are not moved, because they are the same for all
// players.
public partial class PlayerSave
{
    private IEnumerable<ItemEntity> ItemsWithTimers =>
        GetItems(Positions, Inventory)
            .Concat((BoardEventEntities ?? []).SelectMany(boardWeek => GetItems(boardWeek.Positions, boardWeek.Inventory)));

    /// <summary>Shifts all timers by the amount by which the clock was changed.</summary>
    public void ShiftAllTimersByClockChange(long milliseconds)
    {
        ShiftExpiryTimes(milliseconds);
        ShiftTimestamp(ref User.NextEnergyUpdatesAt, milliseconds);
        if (GetShopEntity()?.StarterPackEntity is { } pack)
            ShiftTimestamp(ref pack.StarterPackLastShowTimeMs, milliseconds);
        foreach (var item in ItemsWithTimers)
        {
            ShiftTimestamp(ref item.ChargingFinishAtTick, milliseconds);
            ShiftTimestamp(ref item.NextRechargeAt, milliseconds);
        }
        foreach (var boardWeek in BoardEventEntities ?? [])
            ShiftTimestamp(ref boardWeek.NextEnergyUpdatesAt, milliseconds);
        var tasksOfAllBoards = (BoardEventEntities ?? []).Select(boardWeek => boardWeek.BoardTask).Append(BoardTask);
        foreach (var tasks in tasksOfAllBoards.OfType<SavedTasksEntity>())
            ShiftTaskTimers(tasks, milliseconds);
    }

    private static void ShiftTaskTimers(SavedTasksEntity tasks, long milliseconds)
    {
        ShiftTimestamp(ref tasks.BackupRefillEndTime, milliseconds);
        ShiftTimestamp(ref tasks.BoardTimeTrackingStartMs, milliseconds);
        foreach (var slot in tasks.SlotCooldowns ?? [])
        {
            ShiftTimestamp(ref slot.StartTime, milliseconds);
            ShiftTimestamp(ref slot.EndTime, milliseconds);
        }
    }

    /// <summary>Shifts only the end times of things that expire, such as offers.</summary>
    public void ShiftExpiryTimes(long milliseconds)
    {
        foreach (var entity in ActiveAndExpiredEntities)
            entity.EndsAtMs += entity.DoubtfulTime?.ApplyClockChangeAndGetExpiryShiftMs(milliseconds) ?? milliseconds;
        foreach (var item in ItemsWithTimers)
            ShiftTimestamp(ref item.BubbleFinishAtTick, milliseconds);
    }

    private static IEnumerable<ItemEntity> GetItems(List<BoardPositionEntity>? positions, InventoryEntity? inventory) =>
        (positions ?? [])
            .Select(position => position?.Item)
            .Concat(inventory?.InventoryItems ?? [])
            .Concat((inventory?.SpawnerItems ?? []).Select(shelved => shelved.ItemEntity))
            .OfType<ItemEntity>();

    // A time of 0 or below means that the timer is not running.
    private static void ShiftTimestamp(ref long time, long milliseconds) => time += time > 0 ? milliseconds : 0;
}
