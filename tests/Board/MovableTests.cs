using static RibbonRoom.DraggableItem;

namespace Tests.BoardTests;

public sealed class MovableTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_tap_counts_as_one_on_a_movable_item_only_when_both_statuses_allow_it()
    {
        var touch = _game.Put("11_1", 3, 3).Node.Get<DraggableItem>()!;
        var (movable, fixedInPlace) = (new Heard<ItemClick>(), new Heard<NonMovableItemClick>());
        (Status, InteractionStatus, int, int)[] cases =
        [
            (Status.DEFAULT, InteractionStatus.ACTIVE, 1, 0),
            (Status.DEFAULT, InteractionStatus.TUTORIAL_CLICKABLE, 1, 0),
            (Status.DEFAULT, InteractionStatus.CLICKABLE, 0, 1),
            (Status.LOCKED, InteractionStatus.ACTIVE, 0, 1),
            (Status.DRAGGING, InteractionStatus.ACTIVE, 0, 0),
        ];
        foreach (var (status, interaction, clicks, refusals) in cases)
        {
            movable.Clear();
            fixedInPlace.Clear();
            touch.SetStatus(status);
            touch.SetInteractionStatus(interaction);
            _game.Tap("3,3");
            Assert.Equal((clicks, refusals), (movable.Count, fixedInPlace.Count));
        }
    }

    [Fact]
    public void A_drag_that_is_cut_short_drops_the_item_once()
    {
        var item = _game.Put("11_1", 3, 3);
        _game.Put("11_1", 4, 3);
        var merges = new Heard<BoardEvent.MergeStart>();
        _game.Press(_game.Cell(3, 3));
        _game.MoveTo(_game.Cell(4, 3));
        item.Node.Get<DraggableItem>()!.SetInteractionStatus(InteractionStatus.NONCLICKABLE);
        Assert.Single(merges);
        item.Node.Get<DraggableItem>()!.SetInteractionStatus(InteractionStatus.ACTIVE);
        _game.Release();
        _game.Step(1);
        Assert.Single(merges);
        Assert.Equal(2, _game.ItemAt(4, 3)!.Entity.Level);
    }
}
