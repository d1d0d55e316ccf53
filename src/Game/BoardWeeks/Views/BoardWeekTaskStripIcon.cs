/*
 * Shows an event's level, ring progress and countdown, and holds ring changes back until the
 * flying points land. Added event XP marks an update as pending, and the first arriving piece, or
 * a timeout, moves the ring. A level increase makes the last piece fill the ring instead, and the
 * finished level-up then starts ShowNewLevel, which brings in the new level's numbers. Initialize
 * must run first, because the frame update and the level display read the entity it stores.
 */
namespace RibbonRoom;

/// <summary>The event's icon on the task strip, with the event level, its progress and the remaining time.</summary>
public class BoardWeekTaskStripIcon
    : TaskStripEntry,
        IEventReceiver<PlayerDataEvents.XpAddedWithinLevel>,
        IEventReceiver<PlayerDataEvents.PlayerOrEventLevelIncreased>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>
{
    private const float SecondsBeforeLevelUpEffect = 2,
        SecondsFromEffectToNewLevel = 1,
        PointFlightTimeoutSeconds = 3;

    public Button Button = null!;
    public Picture StarImage = null!;
    public Label LevelText = null!;
    public ProgressRing ProgressRing = null!;
    public FeatureCountdownView Countdown = null!;
    public AnimationPreset PointArrivalAnimation = null!;
    public string PointArrivalEffectName = "";

    private BoardWeekEntity _boardWeekEntity = null!;
    private LevelData _levelData = null!;
    /// <summary>
    /// _mustRingFillUp lasts from a level increase until the last piece lands or UpdateLevel runs.
    /// _isProgressUpdatePending lets only the first of arrival and timeout move the ring.
    /// </summary>
    private bool _mustRingFillUp,
        _isProgressUpdatePending;

    public void Initialize(BoardWeekEntity eventEntity, BoardData boardData)
    {
        _boardWeekEntity = eventEntity;
        _levelData = boardData.GetPlayerOrEventLevelData();
        UpdateLevel();
    }

    public void OnIconClick() => PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());

    public void OnPointsArrived(bool isFirstPiece, bool isLastPiece)
    {
        // A single piece can be both first and last, so both parts of this method may run in one
        // call.
        if (isFirstPiece)
        {
            PlayPointArrivalEffect();
            UpdateProgressRing();
        }
        if (!isLastPiece)
            return;
        // On a level-up, the first piece cleared the pending flag without moving the ring. The
        // later timeout therefore finds nothing to do, and the full ring stays until UpdateLevel.
        if (_mustRingFillUp)
            ProgressRing.AnimateToMaxValue();
        _mustRingFillUp = false;
        PointArrivalAnimation.StartAnimation(StarImage.Node);
    }

    public void OnEvent(PlayerDataEvents.XpAddedWithinLevel e)
    {
        // XP without an event entity does not count towards this icon.
        if (e.EventEntity == null)
            return;
        _isProgressUpdatePending = true;
        // Updates the bar even if the flying points never arrive.
        Tween.CallAfter(PointFlightTimeoutSeconds, UpdateProgressRing, Node);
    }

    public void OnEvent(PlayerDataEvents.PlayerOrEventLevelIncreased e) => _mustRingFillUp = true;

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => ShowNewLevel().FireAndForget();

    /// <summary>
    /// Both times are in Unix milliseconds, and the difference is taken again on each frame.
    /// </summary>
    protected override void UpdateEveryFrame() =>
        Countdown.ShowCountdownOrFinishedText(_boardWeekEntity.EventEndUnix - DateUtils.GetCurrentUnixMilliseconds());

    /// <summary>
    /// The new level appears after 2 + 1 = 3 seconds, with the effect starting at second 2.
    /// Scrolling stays locked until the star animation has ended.
    /// </summary>
    private async Task ShowNewLevel()
    {
        CurrentGame.TaskStrip?.UpdatePlaces();
        CurrentGame.TaskStrip?.SetScrollable(false);
        await Async.Delay(SecondsBeforeLevelUpEffect, DestroyToken);
        PlayPointArrivalEffect();
        await Async.Delay(SecondsFromEffectToNewLevel, DestroyToken);
        UpdateLevel();
        await PointArrivalAnimation.StartAnimation(StarImage.Node).WaitForEnd(DestroyToken);
        CurrentGame.TaskStrip?.SetScrollable(true);
    }

    private void UpdateProgressRing()
    {
        // During a level-up, the saved progress already belongs to the new level, so the bar does not show it yet.
        if (_isProgressUpdatePending && !_mustRingFillUp)
            ProgressRing.SetValue(_boardWeekEntity.Progress, animate: true);
        _isProgressUpdatePending = false;
    }

    private void UpdateLevel()
    {
        // Both flags are reset, because the bar now shows the saved progress and needs no further update.
        _mustRingFillUp = false;
        _isProgressUpdatePending = false;
        LevelText.Text = $"{_boardWeekEntity.Step}";
        // The maximum and the value change together, because the saved progress counts within the
        // new level's TotalXP.
        ProgressRing.SetMaxAndCurrentValue(_levelData.GetCurrentLevelRow(_boardWeekEntity).TotalXP, _boardWeekEntity.Progress);
    }

    private void PlayPointArrivalEffect() => VisualEffects.PlayAttachedTo(PointArrivalEffectName, StarImage.Node);
}
