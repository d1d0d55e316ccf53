/*
 * Plays single touches against a movable item in a headless game and counts the events they raise.
 * xUnit makes a new instance per test, so every test has its own started game, which Dispose ends.
 * One test sets both statuses by hand before each tap; the other breaks into a held drag and
 * counts the merges.
 */
using static RibbonRoom.DraggableItem;

namespace Tests.BoardTests;

public sealed class MovableTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_tap_counts_as_one_on_a_movable_item_only_when_both_statuses_allow_it()
    {
        var touch = _game.PutItem("11_1", 3, 3).Node.GetComponent<DraggableItem>()!;
        var (movable, fixedInPlace) = (new Heard<ItemClicked>(), new Heard<LockedItemClicked>());
        (DragStatus, InteractionStatus, int, int)[] cases =
        [
            (DragStatus.DEFAULT, InteractionStatus.ACTIVE, 1, 0),
            (DragStatus.DEFAULT, InteractionStatus.TUTORIAL_CLICKABLE, 1, 0),
            (DragStatus.DEFAULT, InteractionStatus.CLICKABLE, 0, 1),
            (DragStatus.LOCKED, InteractionStatus.ACTIVE, 0, 1),
            (DragStatus.DRAGGING, InteractionStatus.ACTIVE, 0, 0),
        ];
        foreach (var (status, interaction, clicks, refusals) in cases)
        {
            // One item and one pair of listeners serve all cases. Without clearing, the second
            // case would read (2, 0) instead of (1, 0).
            movable.Clear();
            fixedInPlace.Clear();
            touch.SetDragStatus(status);
            touch.SetInteractionStatus(interaction);
            _game.Tap("3,3");
            Assert.Equal((clicks, refusals), (movable.Count, fixedInPlace.Count));
        }
    }

    [Fact]
    public void A_drag_that_is_cut_short_drops_the_item_once()
    {
        var item = _game.PutItem("11_1", 3, 3);
        _game.PutItem("11_1", 4, 3);
        var merges = new Heard<BoardEvents.MergeStarted>();
        _game.Press(_game.GetCellScreenPosition(3, 3));
        _game.MoveTo(_game.GetCellScreenPosition(4, 3));
        // Losing its clickable status while the pointer is still down already drops the item on
        // its equal, so the merge starts before Release.
        item.Node.GetComponent<DraggableItem>()!.SetInteractionStatus(InteractionStatus.NONCLICKABLE);
        Assert.Single(merges);
        item.Node.GetComponent<DraggableItem>()!.SetInteractionStatus(InteractionStatus.ACTIVE);
        _game.Release();
        _game.RunFor(1);
        // The late release must find nothing left to drop. One merge of two level 1 items leaves a
        // single level 2 item.
        Assert.Single(merges);
        Assert.Equal(2, _game.FindItem(4, 3)!.Entity.Level);
    }
}
