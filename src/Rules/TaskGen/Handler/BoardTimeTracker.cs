namespace RibbonRoom;

/// <summary>
/// Measures how long the player plays on the board, for the skill rating. Time does not count while a popup covers the board, or when the
/// last touch was too long ago.
/// </summary>
internal sealed class BoardTimeTracker
{
    private const long MsWithoutInputBeforeTimePauses = 120_000;

    private bool _isTracking;
    private long _lastActivityTimeMs,
        _lastHandledPointerPressStartMs;

    private static long CurrentUnixMs => DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>Starts to measure time, as if the player had just touched the screen.</summary>
    public void OnPlayerReturned(SkillRatingHandler ratings, bool isAppPaused)
    {
        _lastActivityTimeMs = CurrentUnixMs;
        Update(ratings, isAppPaused);
    }

    public void Pause(SkillRatingHandler? ratings)
    {
        if (_isTracking)
            ratings!.PauseBoardTimeTracking();
        _isTracking = false;
    }

    /// <summary>Starts to measure the time of a new level.</summary>
    public void Restart(SkillRatingHandler ratings, bool isAppPaused)
    {
        _isTracking = false;
        Update(ratings, isAppPaused);
    }

    public void Update(SkillRatingHandler ratings, bool isAppPaused)
    {
        long now = CurrentUnixMs;
        UpdateLastActivityTime(now);
        bool isAway = _lastActivityTimeMs > 0 && now - _lastActivityTimeMs >= MsWithoutInputBeforeTimePauses;
        bool isPlaying = !isAppPaused && !isAway && CurrentGame.View is { Screen: ScreenType.Gameplay, IsAnyPopupActive: false };
        if (isPlaying == _isTracking)
            return;
        _isTracking = isPlaying;
        if (isPlaying)
            ratings.StartBoardTimeTracking();
        else
            ratings.PauseBoardTimeTracking(endTimeMs: isAway ? _lastActivityTimeMs : null);
        EventRaiser.RequestPlayerDataSave();
    }

    private void UpdateLastActivityTime(long nowMs)
    {
        var lastTouchMs = CurrentGame.View?.LastPressStartedAtMs;
        if (lastTouchMs != null && lastTouchMs != _lastHandledPointerPressStartMs)
        {
            _lastHandledPointerPressStartMs = lastTouchMs.Value;
            _lastActivityTimeMs = lastTouchMs.Value;
        }
        // If the system clock was set back, the time of the last activity would otherwise be in the future.
        _lastActivityTimeMs = Math.Min(_lastActivityTimeMs, nowMs);
    }
}
