namespace RibbonRoom;

// All times at which something falls due or runs out. The schedules of events and the days of the calendar are not the player's own.
public partial class BoardEntity
{
    private IEnumerable<ItemEntity> TimedItems =>
        GetItems(Positions, Inventory)
            .Concat((BoardEventEntities ?? []).SelectMany(boardWeek => GetItems(boardWeek.Positions, boardWeek.Inventory)));

    /// <summary>Keeps every wait as long as it was when the clock is set by so much.</summary>
    public void ShiftAllTimers(long milliseconds)
    {
        ShiftExpiryTimes(milliseconds);
        ShiftTime(ref User.NextEnergyUpdatesAt, milliseconds);
        if (GetShopEntity()?.StarterPackEntity is { } pack)
            ShiftTime(ref pack.StarterPackLastShowTimeMs, milliseconds);
        foreach (var item in TimedItems)
        {
            ShiftTime(ref item.ChargingFinishAtTick, milliseconds);
            ShiftTime(ref item.NextRechargeAt, milliseconds);
        }
        foreach (var boardWeek in BoardEventEntities ?? [])
            ShiftTime(ref boardWeek.NextEnergyUpdatesAt, milliseconds);
        var tasksOfAllBoards = (BoardEventEntities ?? []).Select(boardWeek => boardWeek.BoardTask).Append(BoardTask);
        foreach (var tasks in tasksOfAllBoards.OfType<BoardTaskEntity>())
        {
            ShiftTime(ref tasks.BackupRefillEndTime, milliseconds);
            ShiftTime(ref tasks.BoardTimeTrackingStartMs, milliseconds);
            foreach (var slot in tasks.SlotCooldowns ?? [])
            {
                ShiftTime(ref slot.StartTime, milliseconds);
                ShiftTime(ref slot.EndTime, milliseconds);
            }
        }
    }

    /// <summary>Only what she would lose when it runs out.</summary>
    public void ShiftExpiryTimes(long milliseconds)
    {
        foreach (var thing in ActiveAndExpiredEntities)
            thing.EndsAt += thing.DoubtfulTime?.ApplyClockChange(milliseconds) ?? milliseconds;
        foreach (var item in TimedItems)
            ShiftTime(ref item.BubbleFinishAtTick, milliseconds);
    }

    private static IEnumerable<ItemEntity> GetItems(List<BoardPositionEntity>? positions, InventoryEntity? inventory) =>
        (positions ?? [])
            .Select(position => position?.Item)
            .Concat(inventory?.InventoryItems ?? [])
            .Concat((inventory?.SpawnerItems ?? []).Select(shelved => shelved.ItemEntity))
            .OfType<ItemEntity>();

    // None runs while its time is 0 or below.
    private static void ShiftTime(ref long time, long milliseconds) => time += time > 0 ? milliseconds : 0;
}
