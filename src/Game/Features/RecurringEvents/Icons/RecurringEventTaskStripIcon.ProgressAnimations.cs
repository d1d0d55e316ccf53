namespace RibbonRoom;

// Reactions of the icon to arriving currency, claimed rewards and the end of the event run.
public partial class RecurringEventTaskStripIcon
    : IEventReceiver<RewardPresentationEvents.RewardPresentationOpened>,
        IEventReceiver<RecurringEvent.EventFinished>
{
    private const float IconUpdateDelaySeconds = 0.1f;

    /// <summary>Plays the hit sound and shows the new points. Called when the first piece of flying currency arrives.</summary>
    /// <param name="hitStrength">The strength of the hit, for events whose figure reacts to it.</param>
    public void PlayArrivalSoundAndShowPoints(int points, int hitStrength = 0)
    {
        SoundEffects.Play(SoundController.Sounds.SeasonPassIconHit);
        AnimateProgressToPoints(points, hitStrength);
    }

    /// <summary>Called for each piece of flying currency that arrives.</summary>
    /// <param name="amount">The amount that the piece adds.</param>
    public virtual void OnFlyingPieceArrived(int amount = 0)
    {
        PlayArrivalEffect();
        GoalImage.Node.KillTweens();
        GoalImage.Node.SetScale(1.1f);
        AnimationPreset.GetByName("Punch").StartAnimation(GoalImage.Node);
    }

    /// <summary>Shows the next step after the rewards have landed, and then opens the event's main popup.</summary>
    public async Task ShowNextStepAndOpenPopup()
    {
        using var scrollLock = Node.GetComponentInParents<TaskStripController>()?.Scrolling.Lock();
        var entranceSeconds = PlayEntranceAnimationAndGetSeconds();
        await Async.Delay(Math.Min(entranceSeconds, MaxSecondsFromClaimToPopup), DestroyToken);
        // After the event, the end popup opens on the home screen instead.
        if (Handler.IsActive && !PopupManager.IsAnyPopupActive())
            Handler.OpenEventPopup(isAutomatic: true);
    }

    /// <summary>Updates the icon while the reward screen covers it.</summary>
    public virtual void OnEvent(RewardPresentationEvents.RewardPresentationOpened e) =>
        Tween.CallAfter(IconUpdateDelaySeconds, UpdateEventIcon, Node);

    public void OnEvent(RecurringEvent.EventFinished e)
    {
        if (e.EventHandler == Handler)
            UpdateCountdown();
    }

    protected virtual void AnimateProgressToPoints(int points, int hitStrength)
    {
        var hasFilledUp = !IsStepShownAsClaimable && Handler.Progress.IsCurrentStepClaimable;
        IsStepShownAsClaimable |= hasFilledUp;
        ShowStepProgress(points, animate: true);
        if (hasFilledUp)
            Tween.CallAfter(ProgressBar.Duration, ShowStepAsClaimableUnlessClaimed, Node);
    }

    /// <summary>
    /// Plays the star effect directly in front of the picture that was hit, and behind everything that covers this picture.
    /// </summary>
    protected void PlayArrivalEffect() => VisualEffects.PlayInFrontOf("CounterStars", GetFlightTarget());

    /// <summary>Shows the next step and returns the seconds that its entrance takes.</summary>
    protected virtual float PlayEntranceAnimationAndGetSeconds()
    {
        UpdateEventIcon();
        return MaxSecondsFromClaimToPopup;
    }

    /// <summary>The player may have claimed the step while the progress bar was filling.</summary>
    private void ShowStepAsClaimableUnlessClaimed()
    {
        if (IsStepShownAsClaimable)
            OnStepBecameClaimable();
    }
}
