using System.Diagnostics;
using SDL;
using static SDL.SDL3;

namespace Engine;

public sealed unsafe partial class GameWindow
{
    private const double DefaultFrameRate = 60,
        UnthrottledFrameRate = 250,
        SecondsBetweenStillPausedNotices = 5;

    private readonly FrameScheduler _frameScheduler = new();

    /// <summary>For trying the pace of a display that is not at hand; 0 is that of the window's own.</summary>
    public float RefreshRateOverride { get; set; }

    /// <summary>Plays in real time until the window is closed or the game asks for it.</summary>
    public void RunUntilClosed()
    {
        if (!App.UsesVirtualTime)
            NetworkState.StartTracking();
        UpdateRefreshRate();
        var (last, shown, away) = (Stopwatch.GetTimestamp(), 0L, 0L);
        while (PollEvents() && !App.IsQuitRequested)
        {
            var now = Stopwatch.GetTimestamp();
            var seconds = Stopwatch.GetElapsedTime(last, now).TotalSeconds;
            last = now;
            PauseWhileHidden();
            if (App.IsPaused)
            {
                SDL_WaitEventTimeout(null, 250);
                last = Stopwatch.GetTimestamp();
                if (Stopwatch.GetElapsedTime(away, last).TotalSeconds >= SecondsBetweenStillPausedNotices)
                {
                    away = last;
                    App.NotifyStillPaused();
                }
                continue;
            }
            TrackPlacement();
            // On some systems the steady clock goes on in sleep.
            App.RunFrame((float)(App.TryPauseForSleep() ? _frameScheduler.FrameSeconds : _frameScheduler.SmoothElapsedSeconds(seconds)));
            State.SetHandCursor(Pointer.HoveredNode is not null);
            if (!App.RunsAtMaxSpeed || Stopwatch.GetElapsedTime(shown, now).TotalSeconds >= 1 / DefaultFrameRate)
            {
                DrawFrame();
                shown = now;
            }
            WaitForNextFrame(now);
        }
        SavePlacement();
        // For the player it has ended. What the game still writes and hears may take a moment.
        UserFolders.MarkAsClosing();
        SDL_HideWindow(_window);
        _soundDevice?.SetPaused(true);
    }

    private void UpdateRefreshRate()
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
        var rate =
            RefreshRateOverride > 0 ? RefreshRateOverride
            : mode is null ? 0
            : mode->refresh_rate;
        _frameScheduler.SetRefreshRate(rate);
        _frameScheduler.IsPacedByDisplay = _waitsForDisplay && _presenter.TrySetRefreshesPerFrame(_frameScheduler.RefreshesPerFrame);
        Log.Info($"Refresh rate: {rate:0}");
    }

    // Where the display does not hold us back, a board game need not heat the room.
    private void WaitForNextFrame(long frameStart)
    {
        var (start, now) = (ToSeconds(frameStart), ToSeconds(Stopwatch.GetTimestamp()));
        var chosen = App.RunsAtMaxSpeed ? UnthrottledFrameRate : App.TargetFrameRate;
        var rest = chosen > 0 ? start + 1 / chosen - now : _frameScheduler.ScheduleNextFrame(start, now);
        if (rest > 0)
            SDL_DelayNS((ulong)(rest * SDL_NS_PER_SECOND));
    }

    private static double ToSeconds(long timestamp) => (double)timestamp / Stopwatch.Frequency;
}
