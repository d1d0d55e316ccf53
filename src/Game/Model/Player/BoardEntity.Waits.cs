namespace RibbonRoom;

// All times at which something falls due or runs out. The schedules of events and the days of the calendar are not the player's own.
public partial class BoardEntity
{
    private IEnumerable<ItemEntity> TimedItems =>
        ItemsOf(Positions, Inventory).Concat((BoardEventEntities ?? []).SelectMany(turn => ItemsOf(turn.Positions, turn.Inventory)));

    /// <summary>Keeps every wait as long as it was when the clock is set by so much.</summary>
    public void MoveWaits(long milliseconds)
    {
        MoveEnds(milliseconds);
        Move(ref User.NextEnergyUpdatesAt, milliseconds);
        if (GetShopEntity()?.StarterPackEntity is { } pack)
            Move(ref pack.StarterPackLastShowTimeMs, milliseconds);
        foreach (var item in TimedItems)
        {
            Move(ref item.ChargingFinishAtTick, milliseconds);
            Move(ref item.NextRechargeAt, milliseconds);
        }
        foreach (var turn in BoardEventEntities ?? [])
            Move(ref turn.NextEnergyUpdatesAt, milliseconds);
        foreach (var tasks in (BoardEventEntities ?? []).Select(turn => turn.BoardTask).Append(BoardTask).OfType<BoardTaskEntity>())
        {
            Move(ref tasks.BackupRefillEndTime, milliseconds);
            Move(ref tasks.BoardTimeTrackingStartMs, milliseconds);
            foreach (var slot in tasks.SlotCooldowns ?? [])
            {
                Move(ref slot.StartTime, milliseconds);
                Move(ref slot.EndTime, milliseconds);
            }
        }
    }

    /// <summary>Only what she would lose when it runs out.</summary>
    public void MoveEnds(long milliseconds)
    {
        foreach (var thing in RunningAndRunOut)
            thing.EndsAt += thing.DoubtfulTime?.Follow(milliseconds) ?? milliseconds;
        foreach (var item in TimedItems)
            Move(ref item.BubbleFinishAtTick, milliseconds);
    }

    private static IEnumerable<ItemEntity> ItemsOf(List<BoardPositionEntity>? positions, InventoryEntity? bag) =>
        (positions ?? [])
            .Select(position => position?.Item)
            .Concat(bag?.InventoryItems ?? [])
            .Concat((bag?.SpawnerItems ?? []).Select(shelved => shelved.ItemEntity))
            .OfType<ItemEntity>();

    // None runs while its time is 0 or below.
    private static void Move(ref long time, long milliseconds) => time += time > 0 ? milliseconds : 0;
}
