/*
 * Measures the active time on the board and passes it to the skill rating handler, which also
 * receives the statistics of each completed level. UpdateBoardTimeTracking runs on every task
 * update, derives from app state, screen, popups and last touch whether the player is playing, and
 * calls the handler only when that changes. When a level ends, the statistics are sent, and the
 * returned ratings lead to a new selection of task configs.
 */
namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    /// <summary>
    /// Two minutes in milliseconds.
    /// </summary>
    private const long MsWithoutInputBeforeBoardTimePauses = 120_000;

    private bool _isBoardTimeTrackingActive;
    /// <summary>
    /// The last press is stored apart from the activity time, because startup and resume also set
    /// the latter. Comparing presses with it could not show whether a press is new.
    /// </summary>
    private long _lastActivityTimeMs,
        _lastHandledPointerPressStartMs;

    /// <summary>
    /// Can be called repeatedly, as the handler is paused only while tracking is active. The flag
    /// is set after a null check on the handler, which the ! relies on.
    /// </summary>
    public void PauseBoardTimeTracking()
    {
        if (_isBoardTimeTrackingActive)
            _skillRatingHandler!.PauseBoardTimeTracking();
        _isBoardTimeTrackingActive = false;
    }

    public void OnPlayerLevelCompleted(int completedLevel)
    {
        var entity = SavedTasks;
        if (entity == null)
            return;
        if (_skillRatingHandler != null)
        {
            _skillRatingHandler.PauseBoardTimeTracking();
            // The statistics are captured before the reset, which would otherwise discard the
            // completed level. The callback stores the new ratings before it selects the configs,
            // because the tier depends on them.
            var levelStatistics = _skillRatingHandler.CreatePlayerLevelStatistics(completedLevel);
            _skillRatingHandler.ResetPlayerLevelStatistics();
            _skillRatingHandler.SendPlayerLevelStatistics(levelStatistics, (xpRating, taskRating) =>
            {
                entity.XpRating = xpRating;
                entity.TaskRating = taskRating;
                SelectTaskConfigsForPlayerLevelAndSkillRating();
                LogManager.Log($"Ratings updated: XP={xpRating}, Task={taskRating}");
            });
        }
        RestartBoardTimeTracking();
        entity.LevelStartConfigEnabled = AreGeneratedTasksEnabled;
    }

    public string DescribeSkillRatingsForReport()
    {
        if (SavedTasks is not { DynamicTaskEnabled: true } entity || _skillRatingHandler == null)
            return "";
        int xpTier = _skillRatingHandler.GetSkillRatingTier(User.Level, entity.XpRating, isXpRating: true);
        int taskTier = _skillRatingHandler.GetSkillRatingTier(User.Level, entity.TaskRating, isXpRating: false);
        return $"xp_{entity.XpRating}_task_{entity.TaskRating}_xptier_{xpTier}_tasktier_{taskTier}";
    }

    /// <summary>
    /// Clears the flag first, because OnPlayerLevelCompleted pauses the handler directly and leaves
    /// the flag set. UpdateBoardTimeTracking would then see no change and would not start the time
    /// again.
    /// </summary>
    private void RestartBoardTimeTracking()
    {
        _isBoardTimeTrackingActive = false;
        UpdateBoardTimeTracking();
    }

    /// <summary>
    /// Measures how long the player plays on the board. Time does not count while a popup covers the board, or when the last touch was too
    /// long ago.
    /// </summary>
    private void UpdateBoardTimeTracking()
    {
        if (_skillRatingHandler == null)
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        UpdateLastActivityTime(now);
        // An activity time of 0 means that none is known and does not count as away. When the
        // player is away, the time ends at the last activity: after a touch at 10:00, the pause is
        // noticed at 10:02, but the two idle minutes are not counted.
        bool isAway = _lastActivityTimeMs > 0 && now - _lastActivityTimeMs >= MsWithoutInputBeforeBoardTimePauses;
        bool isPlaying = !_isAppPaused && !isAway && CurrentGame.View is { Screen: ScreenType.Gameplay, IsAnyPopupActive: false };
        if (isPlaying == _isBoardTimeTrackingActive)
            return;
        _isBoardTimeTrackingActive = isPlaying;
        if (isPlaying)
            _skillRatingHandler.StartBoardTimeTracking();
        else
            _skillRatingHandler.PauseBoardTimeTracking(endTimeMs: isAway ? _lastActivityTimeMs : null);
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
