/*
 * Checks which update methods a component gets in each frame and how the pointer's idle time is
 * counted, all in the simulated time of a HeadlessGame. A nested component records a word for
 * every update call, and the tests run frames of chosen lengths and compare the recorded words.
 * xUnit creates a new instance of the class for each test, so every test starts with its own game,
 * which Dispose ends.
 */
namespace Tests.GroundworkTests;

public sealed class ComponentTickTests : IDisposable
{
    private sealed class TickRecorder : GameComponent
    {
        public readonly List<string> RecordedTicks = [];

        protected override void UpdateWhilePlaying() => RecordedTicks.Add("play");

        protected override void UpdateWhilePaused() => RecordedTicks.Add("pause");

        protected override void UpdateDuringTutorial() => RecordedTicks.Add("tutorial");

        protected override void UpdateEveryFrame() => RecordedTicks.Add("frame");
    }

    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AfterALongFrameAComponentCatchesUpWithOneUpdatePerFrame()
    {
        var ticker = new Node().AddComponent<TickRecorder>();
        // The long frame lasts for three updates of 0.1 seconds. One happens in this frame, and one in each of the next two.
        _game.RunFrames(1, 0.35f);
        // The four frames add up to 0.35 + 3 * 0.01 = 0.38 seconds. That is enough for three
        // updates but not for a fourth at 0.4, so the last frame has none.
        _game.RunFrames(3, 0.01f);

        string[] frameWithUpdate = ["play", "frame"];
        string[] frameWithoutUpdate = ["frame"];
        Assert.Equal([.. frameWithUpdate, .. frameWithUpdate, .. frameWithUpdate, .. frameWithoutUpdate], ticker.RecordedTicks);
    }

    [Fact]
    public void ComponentsGetADifferentUpdateCallWhileTheBoardIsPausedOrATutorialIsActive()
    {
        // The state of the board scene decides which update method is called.
        new Node().AddComponent<BoardSceneController>();
        var ticker = new Node().AddComponent<TickRecorder>();

        EventBus<ScreenEvents.BoardInteractivityChanged>.Raise(new(IsInteractive: false));
        Assert.Equal("pause", RunUntilNextTick());
        // The pause continues during a tutorial that keeps the state of the scene.
        EventBus<ScreenEvents.TutorialStepStartedOrEnded>.Raise(new(IsTutorialActive: true, LeavesBoardSceneStateUnchanged: true));
        Assert.Equal("pause", RunUntilNextTick());
        EventBus<ScreenEvents.TutorialStepStartedOrEnded>.Raise(new(IsTutorialActive: true));
        Assert.Equal("tutorial", RunUntilNextTick());

        string RunUntilNextTick()
        {
            ticker.RecordedTicks.Clear();
            // A frame of 0.11 seconds is just longer than the update interval of 0.1, so it holds
            // exactly one update. Assert.Single fails on none or several and returns the one it
            // finds.
            _game.RunFrames(1, 0.11f);
            return Assert.Single(ticker.RecordedTicks, tick => tick != "frame");
        }
    }

    [Fact]
    public void APlayerIsIdleThreeSecondsAfterReleasingThePointer()
    {
        var detector = new PointerPressTracker();
        _game.FrameCompleted = detector.UpdatePressTimes;

        Pointer.QueueAction(PointerAction.Press, new(100, 100));
        _game.RunFor(4);
        // Holding the pointer counts as activity here, although the press began four seconds ago.
        Assert.False(detector.IsIdleForSeconds(3));

        Pointer.QueueAction(PointerAction.Release, new(100, 100));
        _game.RunFor(3.1f);
        Assert.True(detector.IsIdleForSeconds(3));
    }

    [Fact]
    public void TheIdleTimeInMillisecondsIsMeasuredFromTheLastPressEvenWhileThePointerIsHeld()
    {
        var detector = new PointerPressTracker();
        _game.FrameCompleted = detector.UpdatePressTimes;
        Pointer.QueueAction(PointerAction.Press, new(100, 100));
        _game.RunFor(4);
        Assert.True(detector.HasNotClickedForMilliseconds(3000));
    }
}
