namespace RibbonRoom;

/// <summary>An icon that is a figure: it shakes when it is hit, goes up as its step is claimed, and the next one comes down.</summary>
public class RecurringEventFigureIcon : RecurringEventIcon, IPerformCameraChangeAnimation
{
    private const string Idle = "IDLE",
        Entrance = "COME",
        Exit = "UP";

    public Figure EventFigure = null!;

    private bool _isGoing;

    private IFigureBoardIconHandler? Skins => Handler as IFigureBoardIconHandler;

    private IHasImpactfulBoardIconHandler? Impacts => Handler as IHasImpactfulBoardIconHandler;

    public override Node GetParticleTarget() => EventFigure.Node;

    public override void UpdateUI()
    {
        base.UpdateUI();
        if (Skins is { } skins)
        {
            EventFigure.Data = FigureData.Get(skins.GetBoardIconFigureAnimationData());
            EventFigure.SetSkins(skins.GetCurrentFigureSkinName());
        }
        if (EventFigure.Current() == null)
            EventFigure.Play(Idle, loop: true);
    }

    /// <summary>At home it waits out of sight, to come down when the board opens.</summary>
    public void PerformCameraChangeAnimation(bool appear)
    {
        if (appear)
            AppearAnim();
        else
            PrepareForAppearAnim();
    }

    public override void OnEvent(RewardsShowAreaEvent.Opened e)
    {
        // Another feature's show leaves the figure where it is.
        if (_isGoing)
            Tween.After(
                0.1f,
                () =>
                {
                    UpdateUI();
                    PrepareForAppearAnim();
                },
                Node
            );
        else
            base.OnEvent(e);
    }

    protected override void Leave(Action then) => DisappearAnim(then).Forget();

    protected override float AppearAnim()
    {
        _isGoing = false;
        UpdateUI();
        EventFigure.Frozen = false;
        EventFigure.Play(Entrance);
        EventFigure.Queue(Idle, loop: true);
        return EventFigure.DurationOf(Entrance);
    }

    protected override void CountUp(int points, int impact)
    {
        if (Impacts is { } impacts && !_isGoing)
        {
            Effects.Play(impacts.GetImpactParticle(CurrentStep?.Id ?? 1), EventFigure.Node.WorldPosition);
            if (impacts.GetParticleImpactAnimationName(impact) is { } clip)
            {
                EventFigure.Play(clip);
                EventFigure.Queue(Idle, loop: true);
            }
        }
        base.CountUp(points, impact);
    }

    public override void Hit(int amount = 0)
    {
        if (!IsClaimable)
            PlayPointHitParticle();
    }

    protected override void BecomeClaimable()
    {
        if (Impacts is { } impacts)
            Effects.Play(impacts.GetRewardClaimableParticle(), EventFigure.Node.WorldPosition);
        base.BecomeClaimable();
    }

    private void PrepareForAppearAnim()
    {
        EventFigure.Play(Entrance).MixDuration = 0;
        EventFigure.Frozen = true;
    }

    private async Task DisappearAnim(Action then)
    {
        if (_isGoing)
            return;
        _isGoing = true;
        using (ScreenInput.Hold(this))
        {
            await EventFigure.PlayOnce(Exit);
            EventFigure.Frozen = true;
        }
        if (!IsDestroyed)
            then();
    }
}
