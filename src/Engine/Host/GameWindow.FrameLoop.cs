using System.Diagnostics;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

public sealed unsafe partial class GameWindow
{
    private const double DefaultFrameRate = 60,
        FrameRateAtMaxSpeed = 250,
        SecondsBetweenUpdatesWhilePaused = 5;

    // While the player is idle, small movements are shown only in every second frame, and very slow movements such as breathing only in
    // every fourth frame.
    private const double IdleSecondsBeforeSkippingFrames = 4;
    private const float MaxRedrawnScreenShareToSkipFrames = 0.4f,
        MinVisibleMovementPixels = 1;
    private const int FramesPerRedrawOfSmallMovements = 2,
        FramesPerRedrawOfTinyMovements = 4;

    private const int PollIntervalWhilePausedMs = 250;
    private readonly FrameScheduler _frameScheduler = new();

    /// <summary>Simulates a display with another refresh rate; 0 uses the rate of the real display.</summary>
    public float SimulatedDisplayRefreshRate { get; set; }

    public void RunUntilClosed()
    {
        if (!App.UsesVirtualTime)
            NetworkStateTracker.StartTracking();
        UpdateRefreshRate();
        var lastFrameTime = Stopwatch.GetTimestamp();
        var lastDrawTime = 0L;
        var lastStillPausedNotice = 0L;
        while (true)
        {
            var isOpen = PollEvents();
            if (!isOpen || App.IsQuitRequested)
                break;
            var now = Stopwatch.GetTimestamp();
            var elapsedSeconds = Stopwatch.GetElapsedTime(lastFrameTime, now).TotalSeconds;
            lastFrameTime = now;
            PauseWhileHidden();
            if (App.IsPaused)
            {
                SDL_WaitEventTimeout(null, PollIntervalWhilePausedMs);
                lastFrameTime = Stopwatch.GetTimestamp();
                if (Stopwatch.GetElapsedTime(lastStillPausedNotice, lastFrameTime).TotalSeconds >= SecondsBetweenUpdatesWhilePaused)
                {
                    lastStillPausedNotice = lastFrameTime;
                    App.UpdateListenersWhilePaused();
                }
                continue;
            }
            _placement.RememberIfStable(MsBeforeRememberingPlacement);
            // If the computer was asleep, the elapsed time is ignored, because on some systems it includes the sleep.
            var hasSlept = App.TryNotifyListenersOfComputerSleep();
            var frameSeconds = hasSlept ? _frameScheduler.SecondsPerFrame : _frameScheduler.RoundElapsedSecondsToFrames(elapsedSeconds);
            App.RunFrame((float)frameSeconds);
            WindowState.SetHandCursor(Pointer.HoveredNode is not null);
            var isDrawingDue = Stopwatch.GetElapsedTime(lastDrawTime, now).TotalSeconds >= 1 / DefaultFrameRate;
            if (isDrawingDue || !App.RunsAtMaxSpeed)
            {
                DrawFrame();
                lastDrawTime = now;
            }
            WaitForNextFrame(now);
        }
        _placement.Save();
        // The window is hidden before the game closes, because saving and the last requests to servers may take a moment.
        DataFolderLock.MarkThisProcessAsClosing();
        SDL_HideWindow(_window);
        _soundDevice?.SetPaused(true);
    }

    private void UpdateRefreshRate()
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
        var rate = mode is null ? 0 : mode->refresh_rate;
        if (SimulatedDisplayRefreshRate > 0)
            rate = SimulatedDisplayRefreshRate;
        _frameScheduler.SetRefreshRate(rate);
        _frameScheduler.IsPacedByDisplay =
            _waitsForDisplayRefresh && _framePresenter.TrySetDisplayRefreshesPerFrame(_frameScheduler.DisplayRefreshesPerFrame);
        Log.Info($"Refresh rate: {rate:0}");
    }

    // Waits before the next frame if the display does not pace the frames.
    private void WaitForNextFrame(long frameStartTimestamp)
    {
        var frameStart = StopwatchTimestampToSeconds(frameStartTimestamp);
        var now = StopwatchTimestampToSeconds(Stopwatch.GetTimestamp());
        var targetFrameRate = App.RunsAtMaxSpeed ? FrameRateAtMaxSpeed : App.TargetFrameRate;
        var secondsToWait =
            targetFrameRate > 0 ? frameStart + 1 / targetFrameRate - now : _frameScheduler.ScheduleNextFrame(frameStart, now);
        if (secondsToWait > 0)
            SDL_DelayNS((ulong)(secondsToWait * SDL_NS_PER_SECOND));
    }

    private static double StopwatchTimestampToSeconds(long timestamp) => (double)timestamp / Stopwatch.Frequency;

    // True if a frame with small changes need not be shown.
    private bool CanSkipFrame(SKSizeI size, SKRect gameArea)
    {
        if (Time.RealSeconds <= Pointer.LastInputTime + IdleSecondsBeforeSkippingFrames)
            return false;
        var frameInterval =
            _visualMovementPixelsSinceLastShownFrame < MinVisibleMovementPixels
                ? FramesPerRedrawOfTinyMovements
                : FramesPerRedrawOfSmallMovements;
        if (_framesSinceLastShownFrame >= frameInterval)
            return false;
        var pixelsToRedraw = _renderer.ScreenTilesToRedraw.FractionToRedraw * size.Width * size.Height;
        return pixelsToRedraw < MaxRedrawnScreenShareToSkipFrames * gameArea.Width * gameArea.Height;
    }
}
