namespace RibbonRoom;

/// <summary>
/// An icon with an animated figure. The figure shakes when it is hit. When its step is claimed, it leaves upwards, and the figure of the
/// next step comes down.
/// </summary>
public class RecurringEventFigureIcon : RecurringEventIcon, ICameraChangeAnimated
{
    private const string IdleClipName = "IDLE",
        EntranceClipName = "COME",
        ExitClipName = "UP";

    public Figure EventFigure = null!;

    private bool _isLeaving;

    private IFigureIconHandler? FigureHandler => Handler as IFigureIconHandler;

    private IIconHitEffectHandler? HitEffectHandler => Handler as IIconHitEffectHandler;

    public override Node GetFlightTarget() => EventFigure.Node;

    public override void UpdateUI()
    {
        base.UpdateUI();
        if (FigureHandler is { } skins)
        {
            EventFigure.Data = FigureData.Get(skins.GetIconFigureName());
            EventFigure.SetSkins(skins.GetIconSkinName());
        }
        if (EventFigure.GetPlayback() == null)
            EventFigure.PlayClip(IdleClipName, loop: true);
    }

    /// <summary>Hides the figure while the home screen is shown, and plays its entrance when the board opens.</summary>
    public void PlayCameraChangeAnimation(bool isAppearing)
    {
        if (isAppearing)
            PlayEntranceAnimation();
        else
            HideUntilEntrance();
    }

    public override void OnEvent(RewardsShowEvents.RewardsShowOpened e)
    {
        var areOwnRewardsShown = _isLeaving;
        if (areOwnRewardsShown)
            Tween.CallAfter(0.1f, HideUpdatedFigure, Node);
        else
            base.OnEvent(e);

        void HideUpdatedFigure()
        {
            UpdateUI();
            HideUntilEntrance();
        }
    }

    protected override void PlayExitAnimation(Action onComplete) => PlayFigureExit(onComplete).FireAndForget();

    protected override float PlayEntranceAnimation()
    {
        _isLeaving = false;
        UpdateUI();
        EventFigure.IsFrozen = false;
        EventFigure.PlayClip(EntranceClipName);
        EventFigure.QueueClip(IdleClipName, loop: true);
        return EventFigure.GetClipDuration(EntranceClipName);
    }

    protected override void PlayPointsAnimation(int points, int hitStrength)
    {
        if (HitEffectHandler is { } hitEffects && !_isLeaving)
        {
            VisualEffects.Play(hitEffects.GetHitEffectName(CurrentStepReward?.Id ?? 1), EventFigure.Node.WorldPosition);
            if (hitEffects.FindHitAnimationName(hitStrength) is { } clip)
            {
                EventFigure.PlayClip(clip);
                EventFigure.QueueClip(IdleClipName, loop: true);
            }
        }
        base.PlayPointsAnimation(points, hitStrength);
    }

    public override void OnPieceArrived(int amount = 0)
    {
        if (!IsShownAsClaimable)
            PlayHitEffect();
    }

    protected override void OnStepBecameClaimable()
    {
        if (HitEffectHandler is { } impacts)
            VisualEffects.Play(impacts.GetClaimableEffectName(), EventFigure.Node.WorldPosition);
        base.OnStepBecameClaimable();
    }

    private void HideUntilEntrance()
    {
        EventFigure.PlayClip(EntranceClipName).MixDuration = 0;
        EventFigure.IsFrozen = true;
    }

    private async Task PlayFigureExit(Action onComplete)
    {
        if (_isLeaving)
            return;
        _isLeaving = true;
        using (ScreenInput.Block(this))
        {
            await EventFigure.PlayClipToEnd(ExitClipName);
            EventFigure.IsFrozen = true;
        }
        if (!IsDestroyed)
            onComplete();
    }
}
