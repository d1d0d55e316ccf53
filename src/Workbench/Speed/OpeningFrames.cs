using System.Diagnostics;

namespace Workbench;

/// <summary>What each frame takes while a popup opens. Frames are numbered so that the same one has the same number in every run.</summary>
internal sealed class OpeningFrames
{
    private const double OpeningSeconds = 1;

    private readonly ThreadWatch _watch = new();
    private readonly Stopwatch _clock = Stopwatch.StartNew();
    private readonly List<string> _lines = [],
        _opened = [];
    private BasePopup? _popup;
    private double _openedAt;
    private bool _isWaiting;
    private int _step,
        _frame;

    public void Note()
    {
        var (cpu, time) = (_watch.Restart(), _clock.Elapsed.TotalMilliseconds);
        _clock.Restart();
        var popup = PopupManager.GetLastActivePopup<BasePopup>();
        // One that comes back from behind another has long been open.
        if (popup != _popup && popup is not { IsOpeningAnimationFinished: true })
        {
            (_popup, _openedAt, _step, _frame) = (popup, Time.RealNow, 0, 0);
            _opened.Add(popup?.GetType().Name ?? "");
        }
        if (popup is null || popup != _popup || (!popup.IsOpening && Time.RealNow > _openedAt + OpeningSeconds))
            return;
        // How long it waits for its pixels differs from run to run.
        if (_isWaiting != PixelPreloader.IsBusy)
            (_isWaiting, _step, _frame) = (PixelPreloader.IsBusy, _step + 1, 0);
        var (name, times) = (_opened[^1], _opened.Count(name => name == _opened[^1]));
        _lines.Add(FormattableString.Invariant($"{name}\t{times}.{_step}.{_frame++}\t{cpu:0.0}\t{time:0.0}"));
    }

    public void Print() => _lines.ForEach(Console.WriteLine);
}
