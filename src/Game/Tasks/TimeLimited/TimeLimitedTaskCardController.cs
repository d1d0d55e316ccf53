/*
 * Controls a timed task's card: its alarm clock entrance, its countdown, and its removal when the
 * time is over. OnCardInitialized must run before the first frame update, because it saves the
 * countdown's default position and starts the countdown. UpdateEveryFrame then positions and polls
 * the countdown until the task is completed or expires.
 */
namespace RibbonRoom;

public class TimeLimitedTaskCardController : TaskCardController
{
    private const float ClockParticlesDelaySeconds = 75 / 60f;

    public Node AlarmClock = null!;
    public AnimationPreset AlarmClockAnimation = null!;
    public TimeLimitedTaskCountdown Countdown = null!;

    private Vector2 _defaultCountdownPosition;

    /// <summary>
    /// The position of the countdown while the done button covers its default position: left of the rewards, for any card width.
    /// </summary>
    private Vector2 CountdownPositionAboveDoneButton => new(124 - Node.Size.X / 2, 192);

    public void AnnounceTaskWithAlarmClock()
    {
        // Until the animation is killed, hints stay blocked, and the scroll lock below also holds
        // back sorting requests that are not immediate.
        Tutorials.AreHintsBlocked = true;
        AlarmClock.SetActive(true);
        AlarmClock.SetScale(0);
        Customer.Hide();
        // The strip must be unlocked even if the animation is stopped early.
        var scrollLock = Strip.Scrolling.Lock();
        AlarmClockAnimation
            .StartAnimation(AlarmClock)
            .InsertCallback(ClockParticlesDelaySeconds, () =>
                CurrentGame.ShownBoard?.MergeParticleController.PlayTaskCompletionEffect(RewardFlightOrigin.WorldRect.Center)
            )
            .OnComplete(ShowTask)
            .OnKill(() =>
            {
                Tutorials.AreHintsBlocked = false;
                scrollLock.Dispose();
            });
    }

    protected override void OnCardInitialized(CustomerArrivalType entrance)
    {
        ContentNode.SetActive(entrance != CustomerArrivalType.RungIn);
        _defaultCountdownPosition = Countdown.Node.AnchoredPosition;
        // The end time is fixed in the saved task, so the alarm clock animation already uses up
        // some of the player's time.
        Countdown.StartCountdown(BoardSession.SavedTasks.TimeLimitedTaskEntity!);
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (IsCompleted)
            return;
        // For a card 300 wide, x is 124 - 150 = -26; for 400, it is -76. The default position
        // returns when the button is hidden.
        Countdown.Node.AnchoredPosition = DoneButtonNode.Active ? CountdownPositionAboveDoneButton : _defaultCountdownPosition;
        bool isExpired = Countdown.UpdateAndCheckIfOver();
        if (isExpired)
            RemoveExpiredTask();
    }

    public override void ShowTaskAsCompleted()
    {
        base.ShowTaskAsCompleted();
        // Clears the countdown's task, so that it no longer reports an expiry, and hides it.
        Countdown.OnTaskCompleted();
    }

    private void RemoveExpiredTask()
    {
        BoardSession.SavedTasks.RemoveTask(CustomerTask);
        Strip.Row.Destroy(this);
        Strip.CustomerTaskController.MarkRequiredItems();
        PopupManager.RequestCheckForDuePopups();
    }

    private void ShowTask()
    {
        AlarmClock.SetActive(false);
        ContentNode.SetActive(true);
        UpdateGoalsAndPlayAppearAnimations(animatesGoalsPanelAndRewards: true);
    }
}
