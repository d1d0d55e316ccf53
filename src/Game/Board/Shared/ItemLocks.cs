namespace RibbonRoom;

/// <summary>What an item is doing. Each value forbids some other uses of the item.</summary>
public enum ItemLockReason
{
    /// <summary>The player drags the item.</summary>
    Drag,
    ClickAnimation,

    /// <summary>The item merges with another item, or charges a machine. The other item or the machine is locked, too.</summary>
    Merge,
    FlightToInventory,
    FlightToTask,
}

/// <summary>
/// What an item on the board is doing, and what is possible meanwhile. Popups, tutorial steps and boosters restrict the player's input with
/// <see cref="ItemInputBlocks"/> instead.
/// </summary>
public sealed class ItemLocks
{
    private readonly List<ItemLock> _locks = [];

    /// <summary>True until the item lands on its cell, and after it has left the cell: to return there, to merge or to leave the board.</summary>
    public bool IsAwayFromCell { get; private set; } = true;

    /// <summary>True while the item is thrown to its cell.</summary>
    public bool IsFlyingToCell { get; private set; }

    public bool IsDragged => IsLockedFor(ItemLockReason.Drag);
    public bool IsFlyingToTask => IsLockedFor(ItemLockReason.FlightToTask);
    public bool IsMergingOrFlyingToInventory => IsLockedFor(ItemLockReason.Merge) || IsLockedFor(ItemLockReason.FlightToInventory);

    /// <summary>True unless the item rests on its cell. It may play a click animation or a hint there.</summary>
    public bool IsBusy => IsAwayFromCell || IsDragged || !CanMerge;

    public bool CanMerge => !IsMergingOrFlyingToInventory && !IsFlyingToTask;

    /// <summary>True if a hint can animate the item. This is possible even while another item merges into it.</summary>
    public bool CanPlayHint => !IsAwayFromCell && !IsDragged && !IsLockedFor(ItemLockReason.ClickAnimation);

    /// <summary>Returns whether the item can be sold. If not, logs the reason by its older name.</summary>
    public bool CanSell()
    {
        var loggedReason =
            IsAwayFromCell ? "SpawnLock"
            : IsDragged ? "DragLock"
            : IsMergingOrFlyingToInventory ? "DezovTargetLock"
            : IsLockedFor(ItemLockReason.ClickAnimation) ? "ClickDownLock"
            : null;
        if (loggedReason != null)
            LogManager.Log("PreventSell " + loggedReason);
        return loggedReason == null && !IsFlyingToTask;
    }

    public void LeaveCell() => IsAwayFromCell = true;

    public void StartFlightToCell() => (IsAwayFromCell, IsFlyingToCell) = (true, true);

    public void ArriveAtCell() => (IsAwayFromCell, IsFlyingToCell) = (false, false);

    /// <summary>Locks the item until the returned lock is disposed. Other locks of the item stay.</summary>
    public IDisposable Lock(ItemLockReason reason) => new ItemLock(reason, this);

    /// <summary>Locks two items that merge until the returned lock is disposed.</summary>
    public IDisposable LockForMerge(ItemLocks partner) => new ItemLock(ItemLockReason.Merge, this, partner);

    private bool IsLockedFor(ItemLockReason reason)
    {
        foreach (var itemLock in _locks)
            if (itemLock.Reason == reason)
                return true;
        return false;
    }

    private sealed class ItemLock : IDisposable
    {
        private readonly ItemLocks[] _items;

        public ItemLock(ItemLockReason reason, params ItemLocks[] items)
        {
            Reason = reason;
            _items = items;
            foreach (var item in items)
                item._locks.Add(this);
        }

        public ItemLockReason Reason { get; }

        public void Dispose()
        {
            foreach (var item in _items)
                item._locks.Remove(this);
        }
    }
}
