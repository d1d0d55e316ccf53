namespace RibbonRoom;

/// <summary>What all shows have in common: the background, the prompts, the rewards, and their floating once they have arrived.</summary>
public abstract class RewardsShowBase(RewardsShowPopup view, RewardsShowRequest request)
{
    private const float LoadingScreenTimeoutSeconds = 3;

    private readonly RewardsShowUIData _uiData = RewardsShowUIData.Load(request.Options);
    private Tween? _promptFadeTween;

    public bool IsFinished { get; private set; }

    protected RewardsShowPopup Popup => view;

    protected IReadOnlyList<RewardEntry> Rewards => request.Rewards;

    protected RewardsShowOptions Options => request.Options;

    /// <summary>Fades the background in and plays the show's first step, with the input held throughout.</summary>
    public async Task PlayOpening()
    {
        view.Background.Sprite = Sprite.Get(Options.BackgroundSpriteName ?? _uiData.Background);
        view.Background.Alpha = 0;
        await RunWithInputBlocked(async () =>
        {
            // A chest left open in the last run comes up while the curtain is still closed.
            await Async.WaitUntil(
                () => MasterController.Instance?.IsLoadingScreenActive() != true,
                LoadingScreenTimeoutSeconds,
                view.DestroyToken
            );
            // The light comes later, and has its pixels by then.
            _ = PixelPreloader.PreloadNode(view.LightRays);
            await PixelPreloader.PreloadNode(view.Background.Node);
            await view.BackgroundFadeInLoop.StartAnimation(view.Background.Node, view.Background).WaitForEnd(view.DestroyToken);
            await PlayFirstStep();
        });
        await OnOpeningFinished();
    }

    public virtual Task OnTapped() => Task.CompletedTask;

    public void MarkFinished() => IsFinished = true;

    protected abstract Task PlayFirstStep();

    protected virtual Task OnOpeningFinished() => Task.CompletedTask;

    /// <summary>
    /// A change of screen ends every hold, so the button is switched off as well.
    /// </summary>
    protected async Task RunWithInputBlocked(Func<Task> step)
    {
        using var hold = ScreenInput.Block();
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

    protected Task Wait(float seconds) => Async.Delay(seconds, view.DestroyToken);

    protected void PlayRibbonAnimation()
    {
        view.TitleRibbon.Initialize(Localizer.GetText(Options.TitleKey), Options.RibbonColor);
        if (Options.RibbonColor != RibbonColor.None)
            view.TitleRibbon.PlayUnrollAnimation();
    }

    /// <summary>Opens the light at a height of the screen, and lets confetti rain.</summary>
    protected void PlayLightAndConfetti(float lightY)
    {
        view.LightRays.AnchoredPosition = new(0, lightY);
        view.LightRays.SetActive(true);
        view.LightRays.SetScale(0);
        view.LightRays.ScaleTo(1, 0.5f).SetEase(Ease.OutCubic);
        Effects.Play("ConfettiRain", view.ConfettiParent.WorldRect.Center, view.ConfettiParent);
    }

    protected void DisplayRewards(Vector2 startPosition) =>
        MasterController.Instance?.RewardFlights.DisplayRewards(
            request.Rewards,
            new()
            {
                StartPosition = startPosition,
                RewardsPositionData = _uiData.RewardsPositions,
                ParticleLabel = _uiData.ParticleLabel,
            }
        );

    /// <summary>Fades a "tap" text in and lets it breathe.</summary>
    protected void ShowTapPrompt(Label text)
    {
        text.Node.SetActive(true);
        text.Node.SetScale(1.1f);
        text.Alpha = 0;
        _promptFadeTween = text.Fade(1, 0.5f)
            .OnComplete(() => text.Node.ScaleTo(0.9f, 2.5f).SetEase(Ease.InOutSine).SetLoops(-1, yoyo: true));
    }

    protected void CompleteAnimationsNow()
    {
        EventBus<AnimationEvents.CompleteRewardAnimation>.Raise(new());
        _promptFadeTween?.Complete();
        view.TitleRibbon.CompleteAnimation();
    }

    /// <summary>The rewards start to float, and the next tap closes the show.</summary>
    protected async Task StartFloatingRewards()
    {
        if (_uiData.AfterArrivalLabel == AfterArrivalLabel.None || IsFinished)
            return;
        IsFinished = true;
        var rewards = view.RewardsParent;
        float height = rewards.WorldPosition.Y;
        await rewards.MoveY(height + 0.1f, 0.5f).WaitForEnd(view.DestroyToken);
        _ = rewards.MoveY(height - 0.1f, 1).SetEase(Ease.InOutSine).SetLoops(-1, yoyo: true);
    }
}
