/*
 * Checks how a list moves under drags, flings, wheel turns and pulls beyond its ends. Each test
 * starts with 1600 of content in a window of 600, so the offset runs from 0 at the top to 1000 at
 * the bottom while VerticalPosition runs from 1 to 0. Pull and Bench move the pointer, and Top
 * tells where the list has got to.
 */
namespace Tests.EngineTests;

public sealed class ScrollViewTests : EngineTest
{
    private readonly ScrollView _list;

    public ScrollViewTests()
    {
        var node = new Node("List", Probe.NewScreen()) { Size = new(400, 600) };
        _ = new Node("Content", node) { Size = new(400, 1600) };
        _list = node.AddComponent<ScrollView>();
        Bench.RunFrames();
    }

    private float Top => _list.Offset.Y;

    [Fact]
    public void ItFollowsTheFingerAndGoesOnAfterAFling()
    {
        // Held still for half a second before the release, the list has no speed left and must
        // stay where it is.
        Pull(200, 0.5f, hold: 0.5f);
        // A slip of the hand does not move it yet.
        var pulled = Top;
        Assert.InRange(pulled, 170, 200);
        Assert.Equal(1 - pulled / 1000, _list.VerticalPosition, 0.001f);
        Bench.RunFor(1);
        Assert.Equal(pulled, Top, 2f);

        Pull(200, 0.1f);
        // Let go in motion, it has moved by no more than the finger, then passes that mark by
        // itself within 0.2 seconds.
        Assert.True(Top < pulled + 230);
        Bench.RunFor(0.2f);
        var soon = Top;
        Assert.True(soon > pulled + 230, $"{soon}");
        Bench.RunFor(4);
        Assert.InRange(Top, soon, 1000);
        Assert.Equal(Vector2.Zero, _list.Velocity);
    }

    [Theory]
    [InlineData(300, 40, 200)]
    [InlineData(0, 0, 0)]
    public void BeyondItsEndsItGivesALittleAndComesBack(float overshoot, float least, float most)
    {
        _list.MaxOverscroll = overshoot;
        foreach (var end in new[] { 0, 1000 })
        {
            _list.VerticalPosition = end == 0 ? 1 : 0;
            Assert.Equal(end, Top);
            Bench.Press(Middle);
            Bench.MoveTo(Middle + new Vector2(0, end == 0 ? -250 : 250));
            Assert.InRange(MathF.Abs(Top - end), least, most);
            // With no overscroll allowed the list must not leave its end at all; otherwise it has
            // to yield, but by less than the 250 pulled.
            Assert.Equal(overshoot > 0, end == 0 ? Top < 0 : Top > end);
            Bench.Release();
            Bench.RunFor(2);
            Assert.Equal(end, Top, 0.01f);
        }
    }

    [Fact]
    public void ItIsLetGoWithThePointerOrItsPopupAndAFlingEndsAtAHardEnd()
    {
        Bench.Press(Middle);
        Bench.MoveTo(Middle + new Vector2(0, 200), 0.5f);
        Pointer.QueueAction(PointerAction.Cancel, Pointer.Position);
        Bench.RunFrames();
        Assert.False(_list.IsDragging);

        Bench.Press(Middle);
        Bench.MoveTo(Middle + new Vector2(0, 100), 0.1f);
        Assert.True(_list.IsDragging);
        // No frame runs before the check, so switching the node off must end drag and speed at
        // once.
        _list.Node.SetActive(false);
        Assert.Equal((false, Vector2.Zero), (_list.IsDragging, _list.Velocity));
        Bench.Release();
        _list.Node.SetActive(true);

        (_list.MaxOverscroll, _list.Velocity) = (0, new(0, 9000));
        // At 9000 a second the end is reached in a fraction of a second; each frame is checked,
        // since an overshoot might last for just one.
        for (var i = 0; i < 60; i++)
        {
            Bench.RunFrames();
            Assert.InRange(Top, 0, 1000.01f);
        }
        Assert.Equal(1000, Top, 0.01f);
    }

    [Fact]
    public void AWheelTurnedTowardsThePlayerShowsWhatLiesBelowAndTellsWhere()
    {
        // Also in a popup that holds the game.
        Time.TimeScale = 0;
        var told = Vector2.Zero;
        _list.Scrolled += position => told = position;
        Bench.ScrollWheel("List", -1);
        Bench.RunFor(3);
        Assert.InRange(Top, 100, 900);
        Assert.Equal(_list.VerticalPosition, told.Y);
        Bench.ScrollWheel("List", 3);
        Bench.RunFor(3);
        Assert.Equal(0, Top, 0.01f);
    }

    [Fact]
    public void WhatFitsStaysAtTheTopAndGrowsDownwards()
    {
        // Half the window's height leaves nothing to scroll, and the position then reads 1, the
        // top.
        _list.Content.Size = new(400, 300);
        Bench.RunFor(1);
        Assert.Equal((0, 1), (Top, _list.VerticalPosition));
        Pull(200, 0.2f);
        Bench.RunFor(2);
        Assert.Equal(0, Top, 0.01f);
    }

    private void Pull(float up, float seconds, float hold = 0)
    {
        Bench.Press(Middle);
        Bench.MoveTo(Middle + new Vector2(0, up), seconds);
        Bench.RunFor(hold);
        Bench.Release();
    }
}
