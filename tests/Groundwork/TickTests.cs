/*
 * Checks how frame time is turned into game ticks, which kind of tick the game state selects, and
 * how idle time is measured. Ticker records its callbacks in order, and each test advances its own
 * HeadlessEngine by frames of chosen length.
 */
namespace Tests.GroundworkTests;

public sealed class TickTests : IDisposable
{
    private sealed class Ticker : BaseSubscriber
    {
        public readonly List<string> Ticks = [];

        protected override void UpdatePlayingTick() => Ticks.Add("play");

        protected override void UpdatePausedTick() => Ticks.Add("pause");

        protected override void UpdateTutorialTick() => Ticks.Add("tutorial");

        protected override void UpdateTick() => Ticks.Add("frame");
    }

    private readonly HeadlessEngine _bench = new();

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void ALongFrameIsWorkedOffATenthAtATime()
    {
        var ticker = new Node().Add<Ticker>();
        _bench.Frames(1, 0.35f);
        // One tenth is taken per frame: 0.35 leaves 0.25, then 0.26 leaves 0.16, then 0.17 leaves
        // 0.07. The fourth frame has only 0.08 and gets no play tick.
        _bench.Frames(3, 0.01f);

        Assert.Equal(["play", "frame", "play", "frame", "play", "frame", "frame"], ticker.Ticks);
    }

    [Fact]
    public void TheTickFollowsTheGameState()
    {
        new Node().Add<SceneController>();
        var ticker = new Node().Add<Ticker>();

        EventBus<CanvasEvent.GameplayStatusUpdate>.Raise(new(EnableGameplay: false));
        _bench.Frames(1, 0.11f);
        EventBus<CanvasEvent.TutorialScreenStatusChange>.Raise(new(IsTutorialActive: true, PreserveState: true));
        _bench.Frames(1, 0.1f);
        // Without PreserveState the tutorial replaces the pause, which the event before had kept.
        EventBus<CanvasEvent.TutorialScreenStatusChange>.Raise(new(IsTutorialActive: true));
        _bench.Frames(1, 0.1f);

        Assert.Equal(["pause", "pause", "tutorial"], ticker.Ticks.Where(tick => tick != "frame"));
    }

    [Fact]
    public void HoldingThePointerIsNotIdleButIsNoNewPress()
    {
        var input = new IdleDetector();
        _bench.AfterFrame = input.Process;

        Pointer.Queue(PointerAction.Press, new(100, 100));
        _bench.Step(4);
        // After four seconds of holding, the first method still sees activity, while the second
        // counts from the press.
        Assert.Equal((false, true), (input.IsDeltaTimePassed(3), input.IsDeltaTimePassedMs(3000)));

        Pointer.Queue(PointerAction.Release, new(100, 100));
        _bench.Step(3.1f);
        Assert.True(input.IsDeltaTimePassed(3));
    }
}
