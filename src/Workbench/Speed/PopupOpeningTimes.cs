using System.Diagnostics;

namespace Workbench;

/// <summary>
/// Records the time of each frame while a popup opens. Frames are numbered so that the same frame has the same number in every run.
/// </summary>
internal sealed class PopupOpeningTimes
{
    private const double OpeningSeconds = 1;

    private readonly ThreadCpuTimer _cpuTimer = new();
    private readonly Stopwatch _stopwatch = Stopwatch.StartNew();
    private readonly List<string> _lines = [],
        _openedPopups = [];
    private BasePopup? _popup;
    private double _openedTime;
    private bool _isLoadingPixels;
    private int _phase,
        _frameInPhase;

    public void OnFrame()
    {
        var cpuMilliseconds = _cpuTimer.TakeElapsedMilliseconds();
        var milliseconds = _stopwatch.Elapsed.TotalMilliseconds;
        _stopwatch.Restart();
        var popup = PopupManager.FindTopLayerPopup<BasePopup>();
        if (popup != _popup)
        {
            // A popup that was only covered by another one has already finished its opening animation.
            var wasOnlyCovered = popup is { IsOpeningAnimationFinished: true };
            if (wasOnlyCovered)
                return;
            StartMeasuring(popup);
        }
        if (popup is null)
            return;
        var hasOpened = !popup.IsOpening && Time.RealSeconds > _openedTime + OpeningSeconds;
        if (hasOpened)
            return;
        // The number of frames until the pixels are loaded differs between runs, so the frame number starts at 0 again after the loading.
        if (_isLoadingPixels != PixelPreloader.HasPendingRequests)
        {
            _isLoadingPixels = PixelPreloader.HasPendingRequests;
            _phase++;
            _frameInPhase = 0;
        }
        var name = _openedPopups[^1];
        var openingCount = _openedPopups.Count(openedPopup => openedPopup == name);
        _lines.Add(
            FormattableString.Invariant($"{name}\t{openingCount}.{_phase}.{_frameInPhase}\t{cpuMilliseconds:0.0}\t{milliseconds:0.0}")
        );
        _frameInPhase++;
    }

    private void StartMeasuring(BasePopup? popup)
    {
        _popup = popup;
        _openedTime = Time.RealSeconds;
        _phase = 0;
        _frameInPhase = 0;
        _openedPopups.Add(popup?.GetType().Name ?? "");
    }

    public void Print() => _lines.ForEach(Console.WriteLine);
}
