using System.Diagnostics;
using SDL;
using static SDL.SDL3;

namespace Engine;

public sealed unsafe partial class GameWindow
{
    private const double UsualFrameRate = 60,
        HurriedFrameRate = 250,
        AwaySeconds = 5;

    private readonly FrameScheduler _pace = new();

    /// <summary>For trying the pace of a display that is not at hand; 0 is that of the window's own.</summary>
    public float PretendedRefreshRate { get; set; }

    /// <summary>Plays in real time until the window is closed or the game asks for it.</summary>
    public void Run()
    {
        if (!App.IsVirtual)
            NetworkState.Follow();
        FollowDisplay();
        var (last, shown, away) = (Stopwatch.GetTimestamp(), 0L, 0L);
        while (PollEvents() && !App.QuitRequested)
        {
            var now = Stopwatch.GetTimestamp();
            var seconds = Stopwatch.GetElapsedTime(last, now).TotalSeconds;
            last = now;
            FollowVisibility();
            if (App.IsPaused)
            {
                SDL_WaitEventTimeout(null, 250);
                last = Stopwatch.GetTimestamp();
                if (Stopwatch.GetElapsedTime(away, last).TotalSeconds >= AwaySeconds)
                {
                    away = last;
                    App.StayAway();
                }
                continue;
            }
            FollowPlace();
            // On some systems the steady clock goes on in sleep.
            App.Step((float)(App.NoticeSleep() ? _pace.Period : _pace.Step(seconds)));
            State.ShowHand(Pointer.Hovered is not null);
            if (!App.IsInHurry || Stopwatch.GetElapsedTime(shown, now).TotalSeconds >= 1 / UsualFrameRate)
            {
                Show();
                shown = now;
            }
            Rest(now);
        }
        KeepPlace();
        // For the player it has ended. What the game still writes and hears may take a moment.
        UserFolders.TellEnd();
        SDL_HideWindow(_window);
        _sound?.SetPaused(true);
    }

    private void FollowDisplay()
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
        var rate =
            PretendedRefreshRate > 0 ? PretendedRefreshRate
            : mode is null ? 0
            : mode->refresh_rate;
        _pace.Follow(rate);
        _pace.DisplayWaits = _waitForDisplay && _presenter.WaitForDisplay(_pace.RefreshesPerFrame);
        Log.Info($"Refresh rate: {rate:0}");
    }

    // Where the display does not hold us back, a board game need not heat the room.
    private void Rest(long frameStart)
    {
        var (start, now) = (Seconds(frameStart), Seconds(Stopwatch.GetTimestamp()));
        var chosen = App.IsInHurry ? HurriedFrameRate : App.TargetFrameRate;
        var rest = chosen > 0 ? start + 1 / chosen - now : _pace.Rest(start, now);
        if (rest > 0)
            SDL_DelayNS((ulong)(rest * SDL_NS_PER_SECOND));
    }

    private static double Seconds(long timestamp) => (double)timestamp / Stopwatch.Frequency;
}
