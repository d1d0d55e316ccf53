/*
 * Checks which click event a tap on an item raises for a given drag status and allowed input, and
 * that an interrupted drag drops its item only once. The tap tests share TapItemAndGetEventNames.
 * xUnit creates a new instance of the class for each test, so each has its own game, which Dispose
 * ends.
 */
using static RibbonRoom.ItemPointerInput;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public sealed class DraggableItemTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ATapOnAMovableItemIsAClick()
    {
        Assert.Equal([nameof(ItemClicked)], TapItemAndGetEventNames(DragStatus.DEFAULT, AllowedItemInput.Drag));
        Assert.Equal([nameof(ItemClicked)], TapItemAndGetEventNames(DragStatus.DEFAULT, AllowedItemInput.Use));
    }

    [Fact]
    public void ATapOnAnItemThatCannotBeMovedIsAClickOnALockedItem()
    {
        Assert.Equal([nameof(LockedItemClicked)], TapItemAndGetEventNames(DragStatus.DEFAULT, AllowedItemInput.Select));
        Assert.Equal([nameof(LockedItemClicked)], TapItemAndGetEventNames(DragStatus.LOCKED, AllowedItemInput.Drag));
    }

    [Fact]
    public void ATapOnADraggedItemIsNoClick() => Assert.Empty(TapItemAndGetEventNames(DragStatus.DRAGGING, AllowedItemInput.Drag));

    /// <summary>
    /// Returns one name per recorded event, so a tap that raised two events would give two entries.
    /// An empty list means that neither kind was raised.
    /// </summary>
    private List<string> TapItemAndGetEventNames(DragStatus dragStatus, AllowedItemInput allowedInput)
    {
        var draggable = _game.PutItem(MakeupLevel1, 3, 3).Node.GetComponent<ItemPointerInput>()!;
        // The recorders must exist before the tap to hear its events.
        var (clicks, clicksOnLockedItem) = (new RecordedBusEvents<ItemClicked>(), new RecordedBusEvents<LockedItemClicked>());
        draggable.SetDragStatus(dragStatus);
        // The block is held until the method returns, so it covers the whole tap.
        using var block = _game.Board.ItemInputBlocks.Block(_game.Board, _ => allowedInput);
        _game.Tap("3,3");
        return [.. clicks.Select(_ => nameof(ItemClicked)), .. clicksOnLockedItem.Select(_ => nameof(LockedItemClicked))];
    }

    [Fact]
    public void ADragThatTheGameInterruptsDropsTheItemOnlyOnce()
    {
        var item = _game.PutItem(MakeupLevel1, 3, 3);
        _game.PutItem(MakeupLevel1, 4, 3);
        var merges = new RecordedBusEvents<BoardEvents.ItemsAboutToMerge>();
        _game.PressPointer(_game.GetCellScreenPosition(3, 3));
        // The item is now held over its equal, so ending the drag here counts as a drop on a merge
        // partner.
        _game.MovePointerTo(_game.GetCellScreenPosition(4, 3));
        // The block interrupts the drag, so the items merge.
        using (_game.Board.ItemInputBlocks.BlockItem(item))
            Assert.True(item.Locks.IsMergingOrFlyingToInventory);

        // Releasing the pointer must not merge the items again.
        _game.ReleasePointer();
        // A second merge would get time to happen before the events are counted.
        _game.RunFor(1);
        Assert.Single(merges);
        Assert.Equal(MakeupLevel2, $"{_game.FindItem(4, 3)!.Entity}");
    }
}
