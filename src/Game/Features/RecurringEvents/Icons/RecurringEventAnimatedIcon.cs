/*
 * Swaps the figure of a step around its claim. A tap in the base class reaches PlayExitAnimation,
 * which plays the exit clip and only then runs the claim. When the reward screen opens, the next
 * figure is loaded and held frozen, until the base class's ShowNextStepAndOpenPopup starts the
 * entrance. The exit sets _isIconLeavingOrGone and the entrance clears it; in between, further
 * exits and hit clips are ignored.
 */
namespace RibbonRoom;

/// <summary>
/// An icon with an animated figure for the current step. When the step is claimed, the figure leaves upwards, and the next one comes down.
/// </summary>
public class RecurringEventAnimatedIcon : RecurringEventTaskStripIcon, IAnimatedOnScreenChange
{
    private const string IdleClipName = "IDLE",
        EntranceClipName = "COME",
        ExitClipName = "UP";

    public Figure EventFigure = null!;

    private bool _isIconLeavingOrGone;

    /// <summary>
    /// Null if the event's handler does not implement the interface; the figure then keeps the data
    /// and skins it has.
    /// </summary>
    private IEventWithAnimatedIcon? EventWithAnimatedIcon => Handler as IEventWithAnimatedIcon;

    private IEventWithIconReactingToItems? EventWithIconReactingToItems => Handler as IEventWithIconReactingToItems;

    public override Node GetFlightTarget() => EventFigure.Node;

    public override void UpdateEventIcon()
    {
        base.UpdateEventIcon();
        if (EventWithAnimatedIcon is { } skins)
        {
            EventFigure.Data = FigureData.Get(skins.GetIconArtName());
            EventFigure.SetSkins(skins.GetIconSkinName());
        }
        // Starts idling only when there is no playback, so that an update does not cut off a clip.
        if (EventFigure.GetPlayback() == null)
            EventFigure.PlayClip(IdleClipName, loop: true);
    }

    /// <summary>Hides the figure on the home screen, and plays its entrance when the board opens.</summary>
    public void PlayScreenChangeAnimation(bool isAppearing)
    {
        if (isAppearing)
            PlayEntranceAnimationAndGetSeconds();
        else
            HideIconUntilEntrance();
    }

    public override void OnEvent(RewardPresentationEvents.RewardPresentationOpened e)
    {
        // The figure has left because its step was claimed. The figure of the next step stays hidden until its entrance.
        if (_isIconLeavingOrGone)
            Tween.CallAfter(0.1f, PrepareHiddenFigureOfNextStep, Node);
        else
            base.OnEvent(e);

        void PrepareHiddenFigureOfNextStep()
        {
            // The update comes first, because it may start the idle clip, which hiding must
            // replace.
            UpdateEventIcon();
            HideIconUntilEntrance();
        }
    }

    protected override void PlayExitAnimation(Action onComplete) => PlayExitClipOnce(onComplete).FireAndForget();

    protected override float PlayEntranceAnimationAndGetSeconds()
    {
        _isIconLeavingOrGone = false;
        UpdateEventIcon();
        // The exit and the hiding both leave the figure frozen.
        EventFigure.IsFrozen = false;
        EventFigure.PlayClip(EntranceClipName);
        EventFigure.QueueClip(IdleClipName, loop: true);
        // Counts the entrance without the idle clip. The base class waits 1 second at most: a clip
        // of 1.4 seconds gives 1, one of 0.6 gives 0.6.
        return EventFigure.GetClipDuration(EntranceClipName);
    }

    protected override void AnimateProgressToPoints(int points, int hitStrength)
    {
        // A hit clip would replace the exit clip. The base call below still updates the progress.
        if (EventWithIconReactingToItems is { } reactingEvent && !_isIconLeavingOrGone)
        {
            VisualEffects.Play(reactingEvent.GetItemHitEffectName(CurrentStepData?.Id ?? 1), EventFigure.Node.WorldPosition);
            if (reactingEvent.FindIconClipNameForItemHit(hitStrength) is { } clip)
            {
                EventFigure.PlayClip(clip);
                EventFigure.QueueClip(IdleClipName, loop: true);
            }
        }
        base.AnimateProgressToPoints(points, hitStrength);
    }

    public override void OnFlyingPieceArrived(int amount = 0)
    {
        if (!IsStepShownAsClaimable)
            PlayArrivalEffect();
    }

    protected override void OnStepBecameClaimable()
    {
        if (EventWithIconReactingToItems is { } reactingEvent)
            VisualEffects.Play(reactingEvent.GetClaimableStepEffectName(), EventFigure.Node.WorldPosition);
        base.OnStepBecameClaimable();
    }

    private void HideIconUntilEntrance()
    {
        EventFigure.PlayClip(EntranceClipName).PoseBlendSeconds = 0;
        EventFigure.IsFrozen = true;
    }

    private async Task PlayExitClipOnce(Action onComplete)
    {
        if (_isIconLeavingOrGone)
            return;
        _isIconLeavingOrGone = true;
        // Also covers onComplete, so a claim that throws brings the figure back. If the icon is
        // destroyed, the filter lets the exception pass without touching the figure.
        try
        {
            using (InputBlocker.Block(this))
            {
                await EventFigure.PlayClipToEnd(ExitClipName);
                EventFigure.IsFrozen = true;
            }
            if (!IsDestroyed)
                onComplete();
        }
        catch when (!IsDestroyed)
        {
            // The step was not claimed, so its figure must come back.
            PlayEntranceAnimationAndGetSeconds();
            throw;
        }
    }
}
