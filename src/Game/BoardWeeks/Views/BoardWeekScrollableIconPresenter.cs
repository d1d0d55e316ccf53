/*
 * Delays the display of new points until their flying images reach the star. LevelXPUpdate marks
 * progress as due, and the first arriving point or a timer draws it. If a level was gained,
 * _levelupWaiting holds the drawing back, the last point fills the circle, and only dismissing the
 * level-up shows the new level. ShowLevel is the common reset, used by Initialize as well, which
 * must run before the tick reads _event.
 */
namespace RibbonRoom;

/// <summary>The event's icon on the task strip: its level, the points towards the next one, and the time that is left.</summary>
public class BoardWeekScrollableIconPresenter
    : ScrollableItem,
        IEventReceiver<EntityUpdateEvent.LevelXPUpdate>,
        IEventReceiver<EntityUpdateEvent.LevelUpdateEntity>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<CollectibleEvent.GetCollectibleImages>,
        IEventReceiver<TaskEvent.BoardEventPointAnimationComplete>
{
    private const float SparkDelay = 2,
        NewLevelDelay = 1,
        LongestFlight = 3;

    public Button Button = null!;
    public Picture StarImage = null!;
    public Label LevelText = null!;
    public CircleFillHandler CircleFillHandler = null!;
    public CountdownBackgroundController Countdown = null!;
    public AnimationLoop ScrollableItemHitLoop = null!;
    public string PhaseUpdateParticle = "";

    private EventEntity _event = null!;
    private LevelData _levels = null!;
    /// <summary>
    /// True from the level-up until the last point arrives or ShowLevel runs.
    /// </summary>
    private bool _levelupWaiting,
        _isProgressDue;

    public void Initialize(EventEntity eventEntity, BoardData boardData)
    {
        (_event, _levels) = (eventEntity, boardData.GetLevelData());
        ShowLevel();
    }

    public void OnIconClick() => PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());

    public void OnEvent(CollectibleEvent.GetCollectibleImages e)
    {
        // Answers the request for a flight target with the star, but only for event points.
        if (e.Type == CounterKind.BoardEventPoint)
            e.CollectableTarget(StarImage.Node);
    }

    public void OnEvent(TaskEvent.BoardEventPointAnimationComplete e)
    {
        // A single point can be both first and last, so the two cases are checked one after the
        // other.
        if (e.IsFirst)
        {
            PlayPhaseUpdateParticle();
            UpdateProgressBar();
        }
        if (!e.IsLast)
            return;
        // The run already counts towards the next level, so the circle is filled to its maximum
        // instead of to Progress.
        if (_levelupWaiting)
            CircleFillHandler.SetMaxValue();
        _levelupWaiting = false;
        ScrollableItemHitLoop.StartAnim(StarImage.Node);
    }

    public void OnEvent(EntityUpdateEvent.LevelXPUpdate e)
    {
        // Updates without an event entity don't concern this icon.
        if (e.EventEntity == null)
            return;
        // Makes the drawing happen once: if the first point lands after 1 second, it draws and
        // clears the flag, and the timer at 3 seconds changes nothing.
        _isProgressDue = true;
        // The points are on their way, and may get lost there.
        Tween.After(LongestFlight, UpdateProgressBar, Node);
    }

    public void OnEvent(EntityUpdateEvent.LevelUpdateEntity e) => _levelupWaiting = true;

    public void OnEvent(TaskEvent.LevelUpDismissed e) => ProcessLevelupDismiss().Forget();

    protected override void UpdateTick() => Countdown.Show(_event.EventEndUnix - DateUtils.CurrentMillisecond());

    private async Task ProcessLevelupDismiss()
    {
        EventBus<BoardEvent.UpdateScrollableUI>.Raise(new());
        // Scrolling is locked for the whole sequence and released at its end, so the icon stays in
        // place while the new level is presented.
        EventBus<BoardEvent.UpdateScrollableAreaScrollStatus>.Raise(new(Scrollable: false));
        await Async.Delay(SparkDelay, Life);
        PlayPhaseUpdateParticle();
        await Async.Delay(NewLevelDelay, Life);
        // Switches the number and the circle only after the particle has played for NewLevelDelay.
        ShowLevel();
        await ScrollableItemHitLoop.StartAnim(StarImage.Node).Wait(Life);
        EventBus<BoardEvent.UpdateScrollableAreaScrollStatus>.Raise(new(Scrollable: true));
    }

    private void UpdateProgressBar()
    {
        // With a new level in sight the record counts anew already: the old one is filled up by the last point.
        if (_isProgressDue && !_levelupWaiting)
            CircleFillHandler.SetValue(_event.Progress, animate: true);
        // Cleared even when a level-up held the drawing back, so the timer can't draw the new
        // level's points early.
        _isProgressDue = false;
    }

    private void ShowLevel()
    {
        // Points that got lost on their way must not fill the new level.
        _levelupWaiting = _isProgressDue = false;
        LevelText.Text = $"{_event.Step}";
        // Starts the circle with the points needed for the current level and those already gained
        // in it, for example 30 of 100.
        CircleFillHandler.Reset(_levels.GetCurrentLevelData(_event).TotalXP, _event.Progress);
    }

    private void PlayPhaseUpdateParticle() => Effects.Attach(PhaseUpdateParticle, StarImage.Node);
}
