/*
 * Shows the claimable season rewards and the remaining time on the strip icon, and plays effects
 * when points land on it. A served task may set a flag that a phase is being completed; the first
 * landing point triggers the hit effects, and the last one redraws the pill, plays the phase
 * effects and clears the flag. Between these events the per-tick update keeps the pill current,
 * but pauses while the handler reports a phase update. All redraws go through one method, which
 * compares against the state drawn last.
 */
namespace RibbonRoom;

/// <summary>The season's icon on the strip, where the points of finished tasks land.</summary>
public sealed class SeasonPassScrollableIconPresenter
    : FeatureStripIcon,
        IEventReceiver<TaskEvent.TaskServed>,
        IEventReceiver<TaskEvent.SeasonPassPointAnimationComplete>,
        IEventReceiver<CameraEvent.CameraChangeCompleted>
{
    public Picture SeasonImage = null!;
    public Picture Pill = null!;
    public Label ClockText = null!;

    /// <summary>
    /// Collected with "or" over several served tasks, so one that completes a phase is not
    /// forgotten when a later one does not. Only the last landing point resets it.
    /// </summary>
    private bool _isPhaseUpdate;
    private (int Count, long Seconds, bool IsOver)? _shown;

    public void OnEvent(TaskEvent.TaskServed e) => _isPhaseUpdate |= SeasonPassHandler.Current?.IsPhaseUpdating == true;

    /// <summary>What is new shows when the points have landed, not before.</summary>
    public void OnEvent(TaskEvent.SeasonPassPointAnimationComplete e)
    {
        if (e.IsFirst)
        {
            SoundRaiser.Raise(SoundController.Sounds.SeasonPassIconHit);
            Effects.Play("CounterStars", SeasonImage.Node.WorldPosition);
            AnimationLoop.Named("Punch").StartAnim(SeasonImage.Node);
        }
        if (!e.IsLast)
            return;
        ShowUnclaimed();
        if (_isPhaseUpdate)
        {
            SoundRaiser.Raise(SoundController.Sounds.SeasonPassIconProgressBar);
            Effects.Play("StarShower", SeasonImage.Node.WorldPosition);
        }
        _isPhaseUpdate = false;
    }

    public void OnEvent(CameraEvent.CameraChangeCompleted e)
    {
        // A missing player or season record also fails the pattern and ends here. While the board
        // is hidden the flag stays unset, so a later camera change can still report the icon.
        if (CurrentGame.Player?.User.SeasonPassEntity is not { IsSeasonPassScrollableSeen: false } record || !CurrentGame.IsBoardShown)
            return;
        record.IsSeasonPassScrollableSeen = true;
        EventBusRaiser.SaveBoard();
        string name = CurrentGame.Season is { Record.IsPaidSuper: true } ? "super_pass_scrollable" : "season_pass_scrollable";
        EventBusRaiser.ReportElementShown(new("scrollable", name));
    }

    protected override void OnCreate()
    {
        ScrollableItemType = ScrollableItemType.SeasonPassIcon;
        base.OnCreate();
        ShowUnclaimed();
    }

    protected override void UpdateTick()
    {
        if (CurrentGame.Season is not { } season)
            return;
        SeasonImage.Sprite = season.Icon;
        if (SeasonPassHandler.Current?.IsPhaseUpdating != true)
            ShowUnclaimed();
    }

    /// <summary>A season that is over is settled at home.</summary>
    protected override void OnClicked()
    {
        if (CurrentGame.Season is not { } season)
            return;
        SoundRaiser.RaiseButtonPress();
        if (season.IsOver)
            SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        else
            SeasonPassUIController.Open(season);
    }

    private void ShowUnclaimed()
    {
        if (CurrentGame.Season is not { } season)
            return;
        int count = season.PresentCount;
        // Whole seconds keep the tick from redrawing too often: 61,500 ms and 61,200 ms both give
        // 61, so the second call returns early.
        var state = (count, season.RemainingTime / 1000, season.IsOver);
        if (state == _shown)
            return;
        _shown = state;
        NotificationBadge.ShowCount(count);
        var isClaim = count > 0 && !season.IsOver;
        Pill.Sprite = Sprite.Get(isClaim ? "claim-pill" : "timer-pill");
        ClockText.Outline = isClaim ? Color.Parse("#1F6A17") : Color.Clear;
        ClockText.Text =
            season.IsOver ? LocalizedTexts.Get("key_finished")
            : count > 0 ? LocalizedTexts.Get("key_claim_big")
            : TimeTexts.GetCountdownText(season.RemainingTime);
    }
}
