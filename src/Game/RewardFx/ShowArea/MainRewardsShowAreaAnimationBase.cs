namespace RibbonRoom;

/// <summary>What all shows have in common: the background, the prompts, the rewards, and their floating once they have arrived.</summary>
public abstract class MainRewardsShowAreaAnimationBase(RewardsShowAreaPopup view, ShowRequest request)
{
    private const float LongestWaitForCurtain = 3;

    private readonly RewardsShowUIData _uiData = RewardsShowUIData.Load(request.Look);
    private Tween? _promptFade;

    public bool IsFinished { get; private set; }

    protected RewardsShowAreaPopup View => view;

    protected IReadOnlyList<RewardEntry> Prizes => request.Prizes;

    protected RewardsShowOptions Look => request.Look;

    /// <summary>Fades the background in and plays the show's first step, with the input held throughout.</summary>
    public async Task Open()
    {
        view.Background.Sprite = Sprite.Get(Look.Background ?? _uiData.Background);
        view.Background.Alpha = 0;
        await WithInputHeld(async () =>
        {
            // A chest left open in the last run comes up while the curtain is still closed.
            await Async.Until(() => MasterController.Instance?.IsLoadingScreensActive() != true, LongestWaitForCurtain, view.Life);
            // The light comes later, and has its pixels by then.
            _ = PixelPreloader.Prepare(view.Rays);
            await PixelPreloader.Prepare(view.Background.Node);
            await view.BackgroundLoop.StartAnim(view.Background.Node, view.Background).Wait(view.Life);
            await PlayFirstTapAnimation();
        });
        await AfterOpening();
    }

    public virtual Task PlaySecondTapAnimation() => Task.CompletedTask;

    public void Close() => IsFinished = true;

    protected abstract Task PlayFirstTapAnimation();

    protected virtual Task AfterOpening() => Task.CompletedTask;

    /// <summary>
    /// A change of screen ends every hold, so the button is switched off as well.
    /// </summary>
    protected async Task WithInputHeld(Func<Task> step)
    {
        using var hold = ScreenInput.Hold();
        view.ContinueButton.Interactable = false;
        try
        {
            await step();
        }
        finally
        {
            view.ContinueButton.Interactable = true;
        }
    }

    protected Task Wait(float seconds) => Async.Delay(seconds, view.Life);

    protected void PlayHeader()
    {
        view.Header.Initialize(Localizer.Text(Look.Title), Look.Ribbon);
        if (Look.Ribbon != HeaderAnimationType.None)
            view.Header.PlayAnimationImmediate();
    }

    /// <summary>Opens the light at a height of the screen, and lets confetti rain.</summary>
    protected void Celebrate(float lightY)
    {
        view.Rays.AnchoredPosition = new(0, lightY);
        view.Rays.SetActive(true);
        view.Rays.SetScale(0);
        view.Rays.ScaleTo(1, 0.5f).With(Ease.OutCubic);
        Effects.Play("ConfettiRain", view.ConfettiHolder.WorldRect.Center, view.ConfettiHolder);
    }

    protected void CreateEpisodeRewards(Vector2 origin) =>
        MasterController.Instance?.Flights.StartEpisodeAnimations(
            request.Prizes,
            new()
            {
                CenterPosition = origin,
                RewardsPositionData = _uiData.RewardsPositions,
                ParticleLabel = _uiData.ParticleLabel,
            }
        );

    /// <summary>Fades a "tap" text in and lets it breathe.</summary>
    protected void Prompt(Label text)
    {
        text.Node.SetActive(true);
        text.Node.SetScale(1.1f);
        text.Alpha = 0;
        _promptFade = text.Fade(1, 0.5f).OnComplete(() => text.Node.ScaleTo(0.9f, 2.5f).With(Ease.InOutSine).Loops(-1, yoyo: true));
    }

    protected void ForceCompleteAnimation()
    {
        EventBus<AnimationEvent.ForceCompleteEpisodeAnimation>.Raise(new());
        _promptFade?.Complete();
        view.Header.ForceComplete();
    }

    /// <summary>The rewards start to float, and the next tap closes the show.</summary>
    protected async Task ActivateAfterArrivalAnimation()
    {
        if (_uiData.AfterArrivalLabel == AfterArrivalLabel.None || IsFinished)
            return;
        IsFinished = true;
        var rewards = view.MovingAnimationParent;
        float height = rewards.WorldPosition.Y;
        await rewards.MoveY(height + 0.1f, 0.5f).Wait(view.Life);
        _ = rewards.MoveY(height - 0.1f, 1).With(Ease.InOutSine).Loops(-1, yoyo: true);
    }
}
