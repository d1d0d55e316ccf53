/*
 * Turns the frames of a running game into one line of text for each frame in which a popup opens.
 * MeasureFrame has to be called after every frame; it finds the popup on top, decides whether it
 * is new and records the frame if its measurement is still going on. Each line carries a number
 * made of the opening, the loading phase and the frame, by which the same frame can be found in
 * several runs. PrintMeasurements writes the lines at the end.
 */
using System.Diagnostics;
using System.Globalization;

namespace Workbench;

/// <summary>Records the time of each frame while a popup opens.</summary>
internal sealed class PopupOpeningProfiler
{
    /// <summary>
    /// A popup is recorded for at least this long, and longer if it is still opening.
    /// </summary>
    private const double MinMeasuredSecondsPerPopup = 1;

    private readonly ThreadCpuTimer _cpuTimer = new();
    private readonly Stopwatch _stopwatch = Stopwatch.StartNew();
    private readonly List<string> _measurementLines = [],
        _openedPopupNames = [];
    private BasePopup? _measuredPopup;
    private double _measuringStartTime;
    private bool _isLoadingPopupPictures;
    private int _loadingPhaseNumber,
        _frameNumberInPhase;

    public void MeasureFrame()
    {
        // Both timers are read before any return. Otherwise the time of unrecorded frames would be
        // added to the next recorded one.
        var cpuMilliseconds = _cpuTimer.GetCpuMillisecondsSinceLastCall();
        var milliseconds = _stopwatch.Elapsed.TotalMilliseconds;
        _stopwatch.Restart();
        var popup = PopupManager.FindPopupInTopLayer<BasePopup>();
        if (popup != _measuredPopup)
        {
            // A popup whose opening animation has finished is not new: it was only covered by another popup.
            var wasOnlyCovered = popup is { IsOpeningAnimationFinished: true };
            // The measured popup stays unchanged, so the uncovered one is skipped again in each
            // later frame.
            if (wasOnlyCovered)
                return;
            // This also runs when no popup is left. The same popup then counts as new when it
            // opens again.
            StartMeasuring(popup);
        }
        if (popup is null)
            return;
        var isMeasuredCompletely = !popup.IsOpening && Time.RealSeconds > _measuringStartTime + MinMeasuredSecondsPerPopup;
        if (isMeasuredCompletely)
            return;
        // Has to come before the line is added, so that the frame in which loading starts or ends
        // already gets the new phase. Three frames and then a start of loading give 1.0.0, 1.0.1,
        // 1.0.2 and 1.1.0.
        StartNewPhaseIfLoadingStartedOrEnded();
        AddMeasurement(cpuMilliseconds, milliseconds);
        _frameNumberInPhase++;
    }

    private void StartNewPhaseIfLoadingStartedOrEnded()
    {
        // Frames are numbered from 0 again when the popup's pictures start or finish loading, because the loading takes a different number
        // of frames in each run.
        if (_isLoadingPopupPictures == PixelPreloader.HasPendingRequests)
            return;
        _isLoadingPopupPictures = PixelPreloader.HasPendingRequests;
        _loadingPhaseNumber++;
        _frameNumberInPhase = 0;
    }

    private void AddMeasurement(double cpuMilliseconds, double milliseconds)
    {
        // StartMeasuring added the current popup last. Counting its name gives the number of this
        // opening, so a second opening of the same type starts with 2.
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
        _measuringStartTime = Time.RealSeconds;
        _loadingPhaseNumber = 0;
        _frameNumberInPhase = 0;
        // The empty name stands for no popup. It never reaches a line, because MeasureFrame
        // returns before that.
        _openedPopupNames.Add(popup?.GetType().Name ?? "");
    }

    public void PrintMeasurements() => _measurementLines.ForEach(Console.WriteLine);
}
