using static RibbonRoom.DraggableItem;
using static Tests.BoardTests.ItemCodes;

namespace Tests.BoardTests;

public sealed class DraggableItemTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ATapCountsAsClickOnAMovableOrALockedItemByItsTwoStatuses()
    {
        var draggable = _game.PutItem(Makeup1, 3, 3).Node.GetComponent<DraggableItem>()!;
        var (clicks, clicksOnLockedItem) = (new RecordedEvents<ItemClicked>(), new RecordedEvents<LockedItemClicked>());
        (DragStatus, InteractionStatus, int Clicks, int ClicksOnLockedItem)[] cases =
        [
            (DragStatus.DEFAULT, InteractionStatus.ACTIVE, 1, 0),
            (DragStatus.DEFAULT, InteractionStatus.TUTORIAL_CLICKABLE, 1, 0),
            (DragStatus.DEFAULT, InteractionStatus.CLICKABLE, 0, 1),
            (DragStatus.LOCKED, InteractionStatus.ACTIVE, 0, 1),
            (DragStatus.DRAGGING, InteractionStatus.ACTIVE, 0, 0),
        ];
        foreach (var (dragStatus, interactionStatus, expectedClicks, expectedClicksOnLockedItem) in cases)
        {
            clicks.Clear();
            clicksOnLockedItem.Clear();
            draggable.SetDragStatus(dragStatus);
            draggable.SetInteractionStatus(interactionStatus);
            _game.Tap("3,3");
            Assert.Equal((expectedClicks, expectedClicksOnLockedItem), (clicks.Count, clicksOnLockedItem.Count));
        }
    }

    [Fact]
    public void ADragThatTheGameInterruptsDropsTheItemOnlyOnce()
    {
        var item = _game.PutItem(Makeup1, 3, 3);
        var draggable = item.Node.GetComponent<DraggableItem>()!;
        _game.PutItem(Makeup1, 4, 3);
        var merges = new RecordedEvents<BoardEvents.MergeStarted>();
        _game.Press(_game.GetCellScreenPosition(3, 3));
        _game.MoveTo(_game.GetCellScreenPosition(4, 3));
        draggable.SetInteractionStatus(InteractionStatus.NONCLICKABLE);
        Assert.Single(merges);

        draggable.SetInteractionStatus(InteractionStatus.ACTIVE);
        _game.Release();
        _game.RunFor(1);
        Assert.Single(merges);
        Assert.Equal(2, _game.FindItem(4, 3)!.Entity.Level);
    }
}
