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
        Assert.Equal([nameof(ItemClicked)], TapItemAndGetEventNames(DragStatus.DEFAULT, InteractionStatus.ACTIVE));
        // Movable items have this interaction status during a tutorial.
        Assert.Equal([nameof(ItemClicked)], TapItemAndGetEventNames(DragStatus.DEFAULT, InteractionStatus.TUTORIAL_CLICKABLE));
    }

    [Fact]
    public void ATapOnAnItemThatCannotBeMovedIsAClickOnALockedItem()
    {
        // CLICKABLE items can be tapped, but not dragged.
        Assert.Equal([nameof(LockedItemClicked)], TapItemAndGetEventNames(DragStatus.DEFAULT, InteractionStatus.CLICKABLE));
        Assert.Equal([nameof(LockedItemClicked)], TapItemAndGetEventNames(DragStatus.LOCKED, InteractionStatus.ACTIVE));
    }

    [Fact]
    public void ATapOnADraggedItemIsNoClick() => Assert.Empty(TapItemAndGetEventNames(DragStatus.DRAGGING, InteractionStatus.ACTIVE));

    private List<string> TapItemAndGetEventNames(DragStatus dragStatus, InteractionStatus interactionStatus)
    {
        var draggable = _game.PutItem(MakeupLevel1, 3, 3).Node.GetComponent<ItemPointerInput>()!;
        var (clicks, clicksOnLockedItem) = (new RecordedBusEvents<ItemClicked>(), new RecordedBusEvents<LockedItemClicked>());
        draggable.SetDragStatus(dragStatus);
        draggable.SetInteractionStatus(interactionStatus);
        _game.Tap("3,3");
        return [.. clicks.Select(_ => nameof(ItemClicked)), .. clicksOnLockedItem.Select(_ => nameof(LockedItemClicked))];
    }

    [Fact]
    public void ADragThatTheGameInterruptsDropsTheItemOnlyOnce()
    {
        var item = _game.PutItem(MakeupLevel1, 3, 3);
        var draggable = item.Node.GetComponent<ItemPointerInput>()!;
        _game.PutItem(MakeupLevel1, 4, 3);
        var merges = new RecordedBusEvents<BoardEvents.MergeAnimationStarted>();
        _game.PressPointer(_game.GetCellScreenPosition(3, 3));
        _game.MovePointerTo(_game.GetCellScreenPosition(4, 3));
        // The new status interrupts the drag, so the items merge.
        draggable.SetInteractionStatus(InteractionStatus.NONCLICKABLE);
        Assert.Single(merges);

        draggable.SetInteractionStatus(InteractionStatus.ACTIVE);
        // Releasing the pointer must not merge the items again.
        _game.ReleasePointer();
        _game.RunFor(1);
        Assert.Single(merges);
        Assert.Equal(MakeupLevel2, $"{_game.FindItem(4, 3)!.Entity}");
    }
}
