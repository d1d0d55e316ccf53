/*
 * Measures how long the player really plays on the board and passes this, level by level, to the
 * rating handler. UpdateBoardTimeTracking compares the present situation with
 * _isBoardTimeTrackingActive and starts or pauses the measurement only when the two differ. When a
 * level is completed, its statistics are taken and sent, the measurement starts afresh, and the
 * ratings that come back lead to a new choice of configuration.
 */
namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    private const long InactivityTimeoutMs = 120_000;

    private bool _isBoardTimeTrackingActive;
    /// <summary>
    /// The first is the time that idleness is counted from and can be lowered. The second keeps the
    /// raw value of the last touch seen, so that the same touch is not taken for a new one.
    /// </summary>
    private long _lastActivityTimeMs,
        _lastTouchMs;

    public void PauseBoardTimeTracking()
    {
        // UpdateBoardTimeTracking sets the flag only after it has found a rating handler, so the
        // handler is there whenever the flag is set.
        if (_isBoardTimeTrackingActive)
            _glickoRatingHandler!.PauseBoardTimeTracking(0);
        _isBoardTimeTrackingActive = false;
    }

    public void OnLevelCompleted(int completedLevel)
    {
        var entity = TaskState;
        if (entity == null)
            return;
        if (_glickoRatingHandler != null)
        {
            // Must come before the restart below, so that the time measured so far counts for the
            // completed level. The ratings arrive through a callback, which writes them to the
            // entity captured here.
            var levelStatistics = _glickoRatingHandler.TakeLevelStatistics(completedLevel);
            _glickoRatingHandler.SendLevelStatistics(levelStatistics, (xpRating, taskRating) =>
            {
                entity.XpRating = xpRating;
                entity.TaskRating = taskRating;
                UpdateLevelConfig();
                LogManager.Log($"Ratings updated: XP={xpRating}, Task={taskRating}");
            });
        }
        RestartBoardTimeTracking();
        entity.LevelStartConfigEnabled = AreGeneratedTasksEnabled;
    }

    public string GetRatingsForReport()
    {
        if (TaskState is not { DynamicTaskEnabled: true } entity || _glickoRatingHandler == null)
            return "";
        int xpTier = _glickoRatingHandler.CalculateTier(User.Level, entity.XpRating, isXpRating: true);
        int taskTier = _glickoRatingHandler.CalculateTier(User.Level, entity.TaskRating, isXpRating: false);
        return $"xp_{entity.XpRating}_task_{entity.TaskRating}_xptier_{xpTier}_tasktier_{taskTier}";
    }

    private void RestartBoardTimeTracking()
    {
        // Clearing the flag makes the update see a change and start again if the player is on the
        // board. If not, both values are false and nothing happens.
        _isBoardTimeTrackingActive = false;
        UpdateBoardTimeTracking();
    }

    /// <summary>Measures the time in which the player uses the board: no popup covers it, and the last touch was not long ago.</summary>
    private void UpdateBoardTimeTracking()
    {
        if (_glickoRatingHandler == null)
            return;
        var now = DateUtils.GetCurrentLocalMilliseconds();
        UpdateLastActivityTime(now);
        // A last activity at 1,000,000 and a present time of 1,120,000 reach the limit. The pause
        // is then dated back to 1,000,000, so the two idle minutes do not count. A value of 0
        // means that no touch was seen yet, which is not treated as being away.
        bool isAway = _lastActivityTimeMs > 0 && now - _lastActivityTimeMs >= InactivityTimeoutMs;
        bool isPlaying =
            !_isPaused
            && !isAway
            && SceneController.Instance?.ScreenNavigator?.CurrentScreen == ScreenType.Gameplay
            && !PopupManager.IsAnyPopupActive();
        if (isPlaying == _isBoardTimeTrackingActive)
            return;
        _isBoardTimeTrackingActive = isPlaying;
        if (isPlaying)
            _glickoRatingHandler.StartBoardTimeTracking();
        else
            _glickoRatingHandler.PauseBoardTimeTracking(endTimeMs: isAway ? _lastActivityTimeMs : 0);
        EventBusRaiser.SaveBoard();
    }

    private void UpdateLastActivityTime(long now)
    {
        var lastTouchMs = MasterController.Instance?.IdleDetector?.LastPressStartTime;
        // If the clock goes back from 5,000,000 to 3,000,000, the activity time is lowered to
        // 3,000,000. Without this comparison the old touch would raise it again on each call, and
        // the player would not count as away until the clock had caught up.
        if (lastTouchMs != null && lastTouchMs != _lastTouchMs)
        {
            _lastTouchMs = lastTouchMs.Value;
            _lastActivityTimeMs = lastTouchMs.Value;
        }
        // The system clock may have been set back since the last activity.
        _lastActivityTimeMs = Math.Min(_lastActivityTimeMs, now);
    }
}
