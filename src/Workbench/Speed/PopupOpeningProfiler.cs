using System.Diagnostics;

namespace Workbench;

/// <summary>
/// Records the time of each frame while a popup opens. Frames are numbered so that the same frame has the same number in every run.
/// </summary>
internal sealed class PopupOpeningProfiler
{
    private const double MinMeasuredSeconds = 1;

    private readonly ThreadCpuTimer _cpuTimer = new();
    private readonly Stopwatch _stopwatch = Stopwatch.StartNew();
    private readonly List<string> _measurementLines = [],
        _openedPopupNames = [];
    private BasePopup? _measuredPopup;
    private double _popupOpenedTime;
    private bool _isLoadingPixels;
    private int _loadingPhaseNumber,
        _frameNumberInPhase;

    public void MeasureFrame()
    {
        var cpuMilliseconds = _cpuTimer.GetMillisecondsSinceLastCall();
        var milliseconds = _stopwatch.Elapsed.TotalMilliseconds;
        _stopwatch.Restart();
        var popup = PopupManager.FindTopLayerPopup<BasePopup>();
        if (popup != _measuredPopup)
        {
            // If the popup has already finished its opening animation, it did not open now, but was only covered by another popup.
            var wasOnlyCovered = popup is { IsOpeningAnimationFinished: true };
            if (wasOnlyCovered)
                return;
            StartMeasuring(popup);
        }
        if (popup is null)
            return;
        var hasOpened = !popup.IsOpening && Time.RealSeconds > _popupOpenedTime + MinMeasuredSeconds;
        if (hasOpened)
            return;
        UpdateLoadingPhase();
        AddMeasurement(cpuMilliseconds, milliseconds);
        _frameNumberInPhase++;
    }

    private void UpdateLoadingPhase()
    {
        // The number of frames until the popup's pictures are loaded differs between runs, so the frame number starts at 0 again after the
        // loading.
        if (_isLoadingPixels == PixelPreloader.HasPendingRequests)
            return;
        _isLoadingPixels = PixelPreloader.HasPendingRequests;
        _loadingPhaseNumber++;
        _frameNumberInPhase = 0;
    }

    private void AddMeasurement(double cpuMilliseconds, double milliseconds)
    {
        var name = _openedPopupNames[^1];
        var openingCount = _openedPopupNames.Count(openedPopup => openedPopup == name);
        _measurementLines.Add(
            FormattableString.Invariant(
                $"{name}\t{openingCount}.{_loadingPhaseNumber}.{_frameNumberInPhase}\t{cpuMilliseconds:0.0}\t{milliseconds:0.0}"
            )
        );
    }

    private void StartMeasuring(BasePopup? popup)
    {
        _measuredPopup = popup;
        _popupOpenedTime = Time.RealSeconds;
        _loadingPhaseNumber = 0;
        _frameNumberInPhase = 0;
        _openedPopupNames.Add(popup?.GetType().Name ?? "");
    }

    public void PrintMeasurements() => _measurementLines.ForEach(Console.WriteLine);
}
