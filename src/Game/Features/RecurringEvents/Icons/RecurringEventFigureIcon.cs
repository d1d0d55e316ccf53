/*
 * Shows the current step as a figure that idles, leaves and enters. PlayExitAnimation plays the
 * exit clip and then runs the action it was given. If the reward presentation opens after that,
 * the figure is updated and held frozen at its entrance clip, until PlayEntranceAnimation releases
 * it. _isFigureLeavingOrGone is set by the exit and cleared by the entrance, and decides whether
 * hits and further exits have an effect.
 */
namespace RibbonRoom;

/// <summary>
/// An icon with an animated figure for the current step. When the step is claimed, the figure leaves upwards, and the next one comes down.
/// </summary>
public class RecurringEventFigureIcon : RecurringEventTaskStripIcon, IAnimatedOnCameraChange
{
    private const string IdleClipName = "IDLE",
        EntranceClipName = "COME",
        ExitClipName = "UP";

    public Figure EventFigure = null!;

    private bool _isFigureLeavingOrGone;

    private IEventWithFigureIcon? FigureHandler => Handler as IEventWithFigureIcon;

    /// <summary>
    /// Null for events without hit effects; points then go straight to the base class.
    /// </summary>
    private IEventWithIconHitEffects? HitEffectHandler => Handler as IEventWithIconHitEffects;

    public override Node GetFlightTarget() => EventFigure.Node;

    public override void UpdateEventIcon()
    {
        base.UpdateEventIcon();
        if (FigureHandler is { } skins)
        {
            EventFigure.Data = FigureData.Get(skins.GetIconFigureName());
            EventFigure.SetSkins(skins.GetIconSkinName());
        }
        // An update during a clip leaves that clip running, since idling starts only without
        // playback.
        if (EventFigure.GetPlayback() == null)
            EventFigure.PlayClip(IdleClipName, loop: true);
    }

    /// <summary>Hides the figure on the home screen, and plays its entrance when the board opens.</summary>
    public void PlayCameraChangeAnimation(bool isAppearing)
    {
        if (isAppearing)
            PlayEntranceAnimation();
        else
            HideFigureUntilEntrance();
    }

    public override void OnEvent(RewardPresentationEvents.RewardPresentationOpened e)
    {
        // The figure has left because its step was claimed. The figure of the next step stays hidden until its entrance.
        if (_isFigureLeavingOrGone)
            Tween.CallAfter(0.1f, HideUpdatedFigure, Node);
        else
            base.OnEvent(e);

        void HideUpdatedFigure()
        {
            // Updating after hiding could set new data on the figure that was just posed.
            UpdateEventIcon();
            HideFigureUntilEntrance();
        }
    }

    protected override void PlayExitAnimation(Action onComplete) => PlayFigureExitAnimation(onComplete).FireAndForget();

    protected override float PlayEntranceAnimation()
    {
        // Cleared first, so that hits play on the figure again from its entrance on.
        _isFigureLeavingOrGone = false;
        UpdateEventIcon();
        EventFigure.IsFrozen = false;
        EventFigure.PlayClip(EntranceClipName);
        EventFigure.QueueClip(IdleClipName, loop: true);
        return EventFigure.GetClipDuration(EntranceClipName);
    }

    protected override void PlayPointsAnimation(int points, int hitStrength)
    {
        if (HitEffectHandler is { } hitEffects && !_isFigureLeavingOrGone)
        {
            // Without a current step, the effect is looked up for Id 1.
            VisualEffects.Play(hitEffects.GetHitEffectName(CurrentStepReward?.Id ?? 1), EventFigure.Node.WorldPosition);
            // The handler may return null for a hit strength; then only the effect plays, and the
            // current clip goes on.
            if (hitEffects.FindHitAnimationName(hitStrength) is { } clip)
            {
                EventFigure.PlayClip(clip);
                EventFigure.QueueClip(IdleClipName, loop: true);
            }
        }
        base.PlayPointsAnimation(points, hitStrength);
    }

    public override void OnFlyingPieceArrived(int amount = 0)
    {
        // Once the step is shown as claimable, arriving pieces play no effect.
        if (!IsShownAsClaimable)
            PlayHitEffect();
    }

    protected override void OnStepBecameClaimable()
    {
        if (HitEffectHandler is { } impacts)
            VisualEffects.Play(impacts.GetClaimableEffectName(), EventFigure.Node.WorldPosition);
        base.OnStepBecameClaimable();
    }

    private void HideFigureUntilEntrance()
    {
        // With a blend time of 0, no pose of the previous clip is mixed into the one that is
        // frozen next.
        EventFigure.PlayClip(EntranceClipName).PoseBlendSeconds = 0;
        EventFigure.IsFrozen = true;
    }

    private async Task PlayFigureExitAnimation(Action onComplete)
    {
        // A repeated call returns without running its onComplete, so one exit leads to one claim.
        if (_isFigureLeavingOrGone)
            return;
        _isFigureLeavingOrGone = true;
        // Input is blocked only while the clip plays, and is released before onComplete runs.
        using (InputBlocker.Block(this))
        {
            await EventFigure.PlayClipToEnd(ExitClipName);
            EventFigure.IsFrozen = true;
        }
        // The icon may have been destroyed during the wait; the action is then dropped.
        if (!IsDestroyed)
            onComplete();
    }
}
