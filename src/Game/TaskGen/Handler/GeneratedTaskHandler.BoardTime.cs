namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    private const long InactivityTimeoutMs = 120_000;

    private bool _isBoardTimeTrackingActive;
    private long _lastActivityTimeMs,
        _lastTouchMs;

    public void PauseBoardTimeTracking()
    {
        if (_isBoardTimeTrackingActive)
            _glickoRatingHandler!.PauseBoardTimeTracking(0);
        _isBoardTimeTrackingActive = false;
    }

    public void OnLevelCompleted(int completedLevel)
    {
        if (TaskState is not { } entity)
            return;
        _glickoRatingHandler?.SendLevelRating(_glickoRatingHandler.TakeLevelStatistics(completedLevel), (xpRating, taskRating) =>
        {
            (entity.XpRating, entity.TaskRating) = (xpRating, taskRating);
            UpdateLevelConfig();
            LogManager.Log($"Ratings updated: XP={xpRating}, Task={taskRating}");
        });
        _isBoardTimeTrackingActive = false;
        UpdateBoardTimeTracking();
        entity.LevelStartConfigEnabled = AreGeneratedTasksEnabled;
    }

    public string GetRatingsForReport() =>
        TaskState is { DynamicTaskEnabled: true } entity && _glickoRatingHandler is { } ratings
            ? $"xp_{entity.XpRating}_task_{entity.TaskRating}_xptier_{ratings.CalculateTier(User.Level, entity.XpRating, isXpRating: true)}"
                + $"_tasktier_{ratings.CalculateTier(User.Level, entity.TaskRating, isXpRating: false)}"
            : "";

    /// <summary>Only time counts in which the board is in view, uncovered, and was touched not long ago.</summary>
    private void UpdateBoardTimeTracking()
    {
        if (_glickoRatingHandler == null)
            return;
        var now = DateUtils.GetCurrentLocalMilliseconds();
        if (MasterController.Instance?.IdleDetector?.LastPressStartTime is { } touch && touch != _lastTouchMs)
            _lastActivityTimeMs = _lastTouchMs = touch;
        // The clock may have been set back since.
        _lastActivityTimeMs = Math.Min(_lastActivityTimeMs, now);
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
            _glickoRatingHandler.PauseBoardTimeTracking(isAway ? _lastActivityTimeMs : 0);
        EventBusRaiser.SaveBoard();
    }
}
