/*
 * Checks which actions an `ItemLocks` object permits while locks are held on it. Each lock lasts
 * until its handle is disposed, and an action is open only if no remaining lock forbids it.
 * `GetAnswers` reads the four answers as one tuple, so that a test compares them together.
 */
namespace Tests.BoardTests;

public sealed class ItemLocksTests
{
    private readonly ItemLocks _locks = new();

    /// <summary>
    /// A new object counts as still on its way to a cell, so it must arrive before the tests can
    /// start from an idle item.
    /// </summary>
    public ItemLocksTests() => _locks.ArriveAtCell();

    [Theory]
    [InlineData(ItemLockReason.Drag, true, true, false, false)]
    [InlineData(ItemLockReason.ClickAnimation, false, true, false, false)]
    [InlineData(ItemLockReason.Merge, true, false, true, false)]
    [InlineData(ItemLockReason.FlightToInventory, true, false, true, false)]
    [InlineData(ItemLockReason.FlightToTask, true, false, true, false)]
    public void EachReasonForbidsSomeActionsUntilItsLockIsDisposed(
        ItemLockReason reason,
        bool isBusy,
        bool canMerge,
        bool canPlayHint,
        bool canSell
    )
    {
        var itemLock = _locks.Lock(reason);
        Assert.Equal((isBusy, canMerge, canPlayHint, canSell), GetAnswers(_locks));
        itemLock.Dispose();
        Assert.Equal((false, true, true, true), GetAnswers(_locks));
    }

    [Fact]
    public void AnItemIsBusyUntilItLandsOnItsCell()
    {
        ItemLocks newItem = new();
        Assert.Equal((true, true, false, false), GetAnswers(newItem));
        newItem.StartFlightToCell();
        Assert.True(newItem.IsFlyingToCell);
        newItem.ArriveAtCell();
        Assert.Equal((false, true, true, true), GetAnswers(newItem));
        Assert.False(newItem.IsFlyingToCell);
    }

    [Fact]
    public void TheEndOfOneActionDoesNotUnlockAnItemThatAnotherActionStillUses()
    {
        ItemLocks insertedItem = new();
        // One handle locks both objects. After its disposal the inserted item is free, while
        // `_locks` stays closed to merges because of the flight.
        var chargeOfMachine = insertedItem.LockForMerge(_locks);
        var flight = _locks.Lock(ItemLockReason.FlightToInventory);
        Assert.False(insertedItem.CanMerge);
        chargeOfMachine.Dispose();
        Assert.Equal((true, false), (insertedItem.CanMerge, _locks.CanMerge));
        flight.Dispose();
        Assert.True(_locks.CanMerge);
    }

    private static (bool IsBusy, bool CanMerge, bool CanPlayHint, bool CanSell) GetAnswers(ItemLocks locks) =>
        (locks.IsBusy, locks.CanMerge, locks.CanPlayHint, locks.CanSell());
}
