namespace VevazAzovaz.Model;

// All times at which something falls due or runs out. The schedules of events and the days of the calendar are not the player's own.
public partial class BoardEntity
{
    /// <summary>Keeps every wait as long as it was when the clock is set by so much.</summary>
    public void MoveWaits(long milliseconds)
    {
        Move(ref User.NextEnergyUpdatesAt);
        if (User.UnlimitedEnergyEntity is { Active: true } unlimited)
            Move(ref unlimited.StartedTimeStampMs);
        if (GetShopEntity()?.StarterPackEntity is { } pack)
        {
            Move(ref pack.StarterPackFinishTime);
            Move(ref pack.StarterPackLastShowTimeMs);
        }
        if (User.PiggyBankEntity is { } safe)
            Move(ref safe.FullPiggyBankPopupEndTime);
        foreach (var trade in Inventory?.ArchiveTaskItems ?? [])
            trade.EndTimeSeconds += trade.EndTimeSeconds > 0 ? milliseconds / 1000 : 0;
        MoveBoard(Positions, Inventory, BoardTask);
        foreach (var turn in BoardEventEntities ?? [])
        {
            Move(ref turn.NextEnergyUpdatesAt);
            MoveBoard(turn.Positions, turn.Inventory, turn.BoardTask);
        }

        void MoveBoard(List<BoardPositionEntity>? positions, InventoryEntity? bag, BoardTaskEntity? tasks)
        {
            var lying = (positions ?? []).Select(position => position?.Item);
            var kept = (bag?.InventoryItems ?? []).Concat((bag?.SpawnerItems ?? []).Select(shelved => shelved.ItemEntity));
            foreach (var item in lying.Concat(kept).OfType<ItemEntity>())
            {
                Move(ref item.ChargingFinishAtTick);
                Move(ref item.BubbleFinishAtTick);
            }
            if (tasks == null)
                return;
            Move(ref tasks.BackupRefillEndTime);
            Move(ref tasks.BoardTimeTrackingStartMs);
            foreach (var slot in tasks.SlotCooldowns ?? [])
            {
                Move(ref slot.StartTime);
                Move(ref slot.EndTime);
            }
            if (tasks.TimeLimitedTaskEntity is { } timed)
                Move(ref timed.TaskEndTime);
        }

        // None runs while its time is 0 or below.
        void Move(ref long time) => time += time > 0 ? milliseconds : 0;
    }
}
