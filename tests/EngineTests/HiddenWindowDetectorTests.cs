namespace Tests.EngineTests;

/// <summary>
/// The game asks the desktop for a callback when a new frame can be drawn. The desktop calls back only while the window is visible, so a
/// missing callback means that the window is hidden.
/// </summary>
public sealed class HiddenWindowDetectorTests
{
    private const ulong MsPerFrame = 16;

    private readonly HiddenWindowDetector _detector;
    private readonly List<Action> _callbacksWaitingForNextFrame = [],
        _callbacksDueAfterShownFrames = [];
    private bool _isWindowVisible = true;
    private ulong _nowMs = 5000;

    public HiddenWindowDetectorTests() =>
        _detector = new(callback =>
        {
            _callbacksWaitingForNextFrame.Add(callback);
            return true;
        });

    /// <param name="isAnimated">
    /// Whether the game shows new frames all the time. Otherwise it shows an unchanged frame now and then, only to request a callback.
    /// </param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AWindowCountsAsHiddenWhileItIsNotVisible(bool isAnimated)
    {
        const int OneMinute = 60,
            MaxSecondsUntilDetection = 5;
        Assert.Equal(0, SimulateWindowAndGetDetectedHiddenSeconds(OneMinute, isAnimated));
        _isWindowVisible = false;
        Assert.InRange(
            SimulateWindowAndGetDetectedHiddenSeconds(OneMinute, isAnimated),
            OneMinute - MaxSecondsUntilDetection,
            OneMinute - 1
        );
        _isWindowVisible = true;
        Assert.Equal(0, SimulateWindowAndGetDetectedHiddenSeconds(OneMinute, isAnimated));
    }

    /// <summary>During a long frame, the game cannot process the callback of the desktop.</summary>
    [Fact]
    public void AWindowDoesNotCountAsHiddenAfterALongFrame()
    {
        SimulateWindowAndGetDetectedHiddenSeconds(1, isAnimated: true);
        const ulong LongFrameMs = 10_000;
        _nowMs += LongFrameMs;
        Assert.Equal(0, SimulateWindowAndGetDetectedHiddenSeconds(1, isAnimated: true));
    }

    private double SimulateWindowAndGetDetectedHiddenSeconds(double seconds, bool isAnimated)
    {
        var hiddenMs = 0UL;
        for (var end = _nowMs + (ulong)(seconds * 1000); _nowMs < end; _nowMs += MsPerFrame)
        {
            if (_isWindowVisible)
            {
                _callbacksDueAfterShownFrames.ForEach(callback => callback());
                _callbacksDueAfterShownFrames.Clear();
            }
            if (_detector.IsHidden(_nowMs))
                hiddenMs += MsPerFrame;
            else if (isAnimated || _detector.MustShowUnchangedFrame(_nowMs))
                ShowFrame();
        }
        return hiddenMs / 1000.0;
    }

    private void ShowFrame()
    {
        _callbacksDueAfterShownFrames.AddRange(_callbacksWaitingForNextFrame);
        _callbacksWaitingForNextFrame.Clear();
        _detector.OnFrameShown(_nowMs);
    }
}
