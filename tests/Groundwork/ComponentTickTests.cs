namespace Tests.GroundworkTests;

public sealed class ComponentTickTests : IDisposable
{
    private sealed class Ticker : GameComponent
    {
        public readonly List<string> Ticks = [];

        protected override void UpdateWhilePlaying() => Ticks.Add("play");

        protected override void UpdateWhilePaused() => Ticks.Add("pause");

        protected override void UpdateDuringTutorial() => Ticks.Add("tutorial");

        protected override void UpdateEveryFrame() => Ticks.Add("frame");
    }

    private readonly HeadlessEngine _engine = new();

    public void Dispose() => _engine.Dispose();

    [Fact]
    public void AComponentIsUpdatedTenTimesASecondAndCatchesUpAfterALongFrame()
    {
        var ticker = new Node().AddComponent<Ticker>();
        _engine.RunFrames(1, 0.35f);
        _engine.RunFrames(3, 0.01f);

        Assert.Equal(["play", "frame", "play", "frame", "play", "frame", "frame"], ticker.Ticks);
    }

    [Fact]
    public void ComponentsGetADifferentTickWhileTheBoardIsPausedOrATutorialIsActive()
    {
        new Node().AddComponent<SceneController>();
        var ticker = new Node().AddComponent<Ticker>();

        EventBus<CanvasEvents.GameplayEnabledChanged>.Raise(new(IsEnabled: false));
        _engine.RunFrames(1, 0.11f);
        EventBus<CanvasEvents.TutorialScreenChanged>.Raise(new(IsTutorialActive: true, KeepsSceneState: true));
        _engine.RunFrames(1, 0.1f);
        EventBus<CanvasEvents.TutorialScreenChanged>.Raise(new(IsTutorialActive: true));
        _engine.RunFrames(1, 0.1f);

        Assert.Equal(["pause", "pause", "tutorial"], ticker.Ticks.Where(tick => tick != "frame"));
    }

    [Fact]
    public void APlayerWhoHoldsThePointerIsNotIdleButHasNotPressedItAgain()
    {
        var detector = new IdleDetector();
        _engine.FrameCompleted = detector.UpdatePressTimes;

        Pointer.QueueAction(PointerAction.Press, new(100, 100));
        _engine.RunFor(4);
        Assert.False(detector.IsIdleForSeconds(3));
        // This method measures the time since the last press.
        Assert.True(detector.IsIdleForMilliseconds(3000));

        Pointer.QueueAction(PointerAction.Release, new(100, 100));
        _engine.RunFor(3.1f);
        Assert.True(detector.IsIdleForSeconds(3));
    }
}
