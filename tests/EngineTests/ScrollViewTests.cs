/*
 * Checks how a scroll view reacts to drags, the mouse wheel and direct changes of its speed or
 * position. xUnit runs the constructor anew for each test, so each one starts with a fresh list at
 * its top; it then simulates input, lets engine time pass and reads the offset through
 * ScrolledDistance. Moving the pointer up, toward positive Y, scrolls toward the end at an offset
 * of 1000, and an offset below 0 lies beyond the start. DragListUp releases the pointer itself,
 * while DragListBeyondStart and DragListBeyondEnd leave it pressed, so that their callers can
 * check the held list before they release it.
 */
namespace Tests.EngineTests;

public sealed class ScrollViewTests : EngineTestBase
{
    /// <summary>The list has a height of 1600, of which 600 are visible.</summary>
    private const float MaxScrollDistance = 1000;

    private readonly ScrollView _list;

    public ScrollViewTests()
    {
        // MaxScrollDistance is the difference of these two heights, 1600 - 600, and must change
        // with them.
        var node = new Node("List", ComponentCallRecorder.CreateScreenRoot()) { Size = new(400, 600) };
        _ = new Node("Content", node) { Size = new(400, 1600) };
        _list = node.AddComponent<ScrollView>();
        Engine.RunFrames();
    }

    private float ScrolledDistance => _list.ScrollOffset.Y;

    [Fact]
    public void AListFollowsASlowDragAndStopsWithIt()
    {
        // Holding the pointer still for half a second lets the speed of the drag fade. Without the
        // hold, the list would glide on after the release, as it does after a fast drag.
        DragListUp(200, dragSeconds: 0.5f, holdSeconds: 0.5f);
        // The first few units of the drag could still belong to a click.
        var distance = ScrolledDistance;
        Assert.InRange(distance, 170, 200);
        // The position is 1 at the top and 0 at the end.
        Assert.Equal(1 - distance / MaxScrollDistance, _list.NormalizedVerticalPosition, 0.001f);
        Engine.RunFor(1);
        Assert.Equal(distance, ScrolledDistance, 2f);
    }

    [Fact]
    public void AListContinuesToScrollAfterAFastDragUntilItStops()
    {
        const float DragDistance = 200,
            DistanceClearlyBeyondDrag = DragDistance + 30;
        // The pointer covers 200 units in 0.1 seconds and is released without a hold, so the list
        // keeps its speed.
        DragListUp(DragDistance, dragSeconds: 0.1f);
        // Without this check, a list that jumps too far during the drag itself would also pass the
        // check after the release.
        Assert.True(ScrolledDistance < DistanceClearlyBeyondDrag);
        Engine.RunFor(0.2f);
        var distanceAfterRelease = ScrolledDistance;
        Assert.True(distanceAfterRelease > DistanceClearlyBeyondDrag, $"{distanceAfterRelease}");
        Engine.RunFor(4);
        // The list may glide on or rest, but it may neither turn back nor leave its range. The
        // speed must end at exactly zero, not just close to it.
        Assert.InRange(ScrolledDistance, distanceAfterRelease, MaxScrollDistance);
        Assert.Equal(Vector2.Zero, _list.Velocity);
    }

    [Fact]
    public void AListCanBeDraggedALittleBeyondItsStartAndSpringsBack()
    {
        _list.MaxOverscroll = 300;
        // The pointer moves 250 units, less than the allowed 300, so the resistance of the list is
        // what shortens its way and not the limit.
        DragListBeyondStart(250);
        // Beyond its start, the list moves less than the pointer.
        Assert.InRange(ScrolledDistance, -200, -40);
        Engine.ReleasePointer();
        Engine.RunFor(2);
        Assert.Equal(0, ScrolledDistance, 0.01f);
    }

    [Fact]
    public void AListCanBeDraggedALittleBeyondItsEndAndSpringsBack()
    {
        _list.MaxOverscroll = 300;
        DragListBeyondEnd(250);
        // Beyond its end, the list moves less than the pointer.
        Assert.InRange(ScrolledDistance, MaxScrollDistance + 40, MaxScrollDistance + 200);
        Engine.ReleasePointer();
        Engine.RunFor(2);
        Assert.Equal(MaxScrollDistance, ScrolledDistance, 0.01f);
    }

    [Fact]
    public void AListWithoutOverscrollStopsAtItsStart()
    {
        _list.MaxOverscroll = 0;
        DragListBeyondStart(250);
        // The pointer is still pressed here, so the list must already stop during the drag and not
        // only return after it.
        Assert.Equal(0, ScrolledDistance);
        Engine.ReleasePointer();
        Engine.RunFor(2);
        Assert.Equal(0, ScrolledDistance, 0.01f);
    }

    [Fact]
    public void AListWithoutOverscrollStopsAtItsEnd()
    {
        _list.MaxOverscroll = 0;
        DragListBeyondEnd(250);
        Assert.Equal(MaxScrollDistance, ScrolledDistance);
        Engine.ReleasePointer();
        Engine.RunFor(2);
        Assert.Equal(MaxScrollDistance, ScrolledDistance, 0.01f);
    }

    private void DragListBeyondStart(float distance)
    {
        // The assertion follows without a frame in between, so setting the position has to change
        // the offset at once.
        _list.NormalizedVerticalPosition = 1;
        Assert.Equal(0, ScrolledDistance);
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + new Vector2(0, -distance));
    }

    private void DragListBeyondEnd(float distance)
    {
        _list.NormalizedVerticalPosition = 0;
        Assert.Equal(MaxScrollDistance, ScrolledDistance);
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + new Vector2(0, distance));
    }

    [Fact]
    public void CancelingThePointerEndsTheDragOfAList()
    {
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + new Vector2(0, 200), 0.5f);
        // The cancellation is only queued here and takes effect in a frame, so one has to run
        // before the check.
        Pointer.QueueAction(PointerAction.Cancel, Pointer.Position);
        Engine.RunFrames();
        Assert.False(_list.IsDragging);
    }

    [Fact]
    public void HidingAListEndsItsDragAndMovement()
    {
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + new Vector2(0, 100), 0.1f);
        // This makes sure that a drag is going on. Otherwise, the checks after hiding the list
        // would prove nothing.
        Assert.True(_list.IsDragging);
        // No frame runs before the next checks, so hiding the list has to end the drag and clear
        // the speed immediately.
        _list.Node.SetActive(false);
        Assert.False(_list.IsDragging);
        Assert.Equal(Vector2.Zero, _list.Velocity);
    }

    [Fact]
    public void AFastListWithoutOverscrollStopsAtItsEnd()
    {
        // At this speed, the list would cross all of its 1000 units in about 0.11 seconds.
        const float HighSpeed = 9000;
        _list.MaxOverscroll = 0;
        _list.Velocity = new(0, HighSpeed);
        for (var i = 0; i < 60; i++)
        {
            // The offset is checked after each step, because a list that shoots past its end and
            // comes back would look right at the end of the loop.
            Engine.RunFrames();
            Assert.InRange(ScrolledDistance, 0, MaxScrollDistance + 0.01f);
        }
        Assert.Equal(MaxScrollDistance, ScrolledDistance, 0.01f);
    }

    [Fact]
    public void TheMouseWheelScrollsAListEvenWhileTheGameTimeIsStopped()
    {
        Time.TimeScale = 0;
        Engine.ScrollWheel("List", notches: -1);
        Engine.RunFor(3);
        // One notch has to move the list clearly, but not to its end. The three notches back are
        // therefore more than the way to the start, and the list has to stop there.
        Assert.InRange(ScrolledDistance, 100, MaxScrollDistance - 100);

        Engine.ScrollWheel("List", notches: 3);
        Engine.RunFor(3);
        Assert.Equal(0, ScrolledDistance, 0.01f);
    }

    [Fact]
    public void AScrollingListReportsItsPositionEvenWhileTheGameTimeIsStopped()
    {
        Time.TimeScale = 0;
        var reportedPosition = Vector2.Zero;
        _list.Scrolled += position => reportedPosition = position;
        // One notch leaves the list between its ends, where the normalized position is neither 0
        // nor 1. The initial zero of reportedPosition thus can't pass for a report.
        Engine.ScrollWheel("List", notches: -1);
        Engine.RunFor(3);
        Assert.Equal(_list.NormalizedVerticalPosition, reportedPosition.Y);
    }

    [Fact]
    public void AListWhoseContentFitsStaysAtItsTop()
    {
        // With 300 units of content in 600 units of list, there is no distance to divide by for a
        // position, yet the list has to report its top.
        const float HalfOfListHeight = 300;
        _list.Content.Size = new(400, HalfOfListHeight);
        Engine.RunFor(1);
        Assert.Equal(0, ScrolledDistance);
        const float Top = 1;
        Assert.Equal(Top, _list.NormalizedVerticalPosition);
        DragListUp(200, dragSeconds: 0.2f);
        Engine.RunFor(2);
        Assert.Equal(0, ScrolledDistance, 0.01f);
    }

    /// <summary>
    /// The drag starts at the center of the screen, where the list lies. A holdSeconds above 0
    /// keeps the pointer pressed and still before the release.
    /// </summary>
    private void DragListUp(float distance, float dragSeconds, float holdSeconds = 0)
    {
        Engine.PressPointer(ScreenCenter);
        Engine.MovePointerTo(ScreenCenter + new Vector2(0, distance), dragSeconds);
        Engine.RunFor(holdSeconds);
        Engine.ReleasePointer();
    }
}
