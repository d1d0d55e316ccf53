namespace RibbonRoom;

/// <summary>The common parts of all reward presentations: the background, the prompts and the rewards.</summary>
public abstract class RewardPresentationBase(RewardPresentationPopup view, RewardPresentationRequest request)
{
    private const float LoadingScreenTimeoutSeconds = 3;

    private readonly RewardPresentationUIData _appearance = RewardPresentationUIData.Load(request.Options);
    private Tween? _promptFadeTween;

    public bool IsFinished { get; private set; }

    protected RewardPresentationPopup Popup => view;

    protected IReadOnlyList<RewardEntry> Rewards => request.Rewards;

    protected RewardPresentationOptions Options => request.Options;

    /// <summary>Fades in the background and plays the first step of the presentation. The input is blocked meanwhile.</summary>
    public async Task PlayOpeningAnimation()
    {
        view.Background.Sprite = Sprite.Get(Options.BackgroundSpriteName ?? _appearance.Background);
        view.Background.Alpha = 0;
        await RunWithInputBlocked(async () =>
        {
            // Waits until the loading screen is closed, because the presentation of an unopened level-up chest already starts behind it
            // when the game starts.
            await Async.WaitUntil(() => GameRoot.Instance?.IsLoadingScreenActive() != true, LoadingScreenTimeoutSeconds, view.DestroyToken);
            // Preloads the light without waiting, because it is only needed later.
            _ = PixelPreloader.PreloadNode(view.LightRays);
            await PixelPreloader.PreloadNode(view.Background.Node);
            await view.BackgroundFadeInAnimation.StartAnimation(view.Background.Node, view.Background).WaitForEnd(view.DestroyToken);
            await PlayFirstStep();
        });
        await OnOpeningAnimationFinished();
    }

    public virtual Task OnTapped() => Task.CompletedTask;

    public void MarkFinished() => IsFinished = true;

    protected abstract Task PlayFirstStep();

    protected virtual Task OnOpeningAnimationFinished() => Task.CompletedTask;

    /// <summary>
    /// Blocks the input during a step of the presentation. The button is disabled too, because a change of the screen ends all input
    /// blocks.
    /// </summary>
    protected async Task RunWithInputBlocked(Func<Task> step)
    {
        using var inputBlock = InputBlocker.Block();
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

    protected Task WaitForSeconds(float seconds) => Async.Delay(seconds, view.DestroyToken);

    protected void PlayRibbonAnimation()
    {
        view.TitleRibbon.Initialize(Localizer.GetText(Options.TitleKey), Options.RibbonColor);
        if (Options.RibbonColor != RibbonColor.None)
            view.TitleRibbon.PlayUnrollAnimation();
    }

    /// <summary>Shows the light at this height, and confetti.</summary>
    protected void PlayLightAndConfetti(float lightY)
    {
        view.LightRays.AnchoredPosition = new(0, lightY);
        view.LightRays.SetActive(true);
        view.LightRays.SetScale(0);
        view.LightRays.ScaleTo(1, 0.5f).SetEase(Ease.OutCubic);
        VisualEffects.Play("ConfettiRain", view.ConfettiParent.WorldRect.Center, view.ConfettiParent);
    }

    protected void DisplayRewards(Vector2 startPosition) =>
        CurrentGame.RewardFlights.DisplayRewards(
            request.Rewards,
            new()
            {
                StartPosition = startPosition,
                RewardsPositionData = _appearance.RewardsPositions,
                Glow = _appearance.ParticleLabel,
            }
        );

    /// <summary>Fades in a prompt and lets it pulse.</summary>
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
        EventBus<RewardAnimationEvents.SkipRewardAnimations>.Raise(new());
        _promptFadeTween?.Complete();
        view.TitleRibbon.CompleteAnimation();
    }

    /// <summary>Lets the rewards float up and down. From now on, a click closes the presentation.</summary>
    protected async Task FloatRewardsUpAndDown()
    {
        if (_appearance.AfterArrivalLabel == AfterArrivalLabel.None || IsFinished)
            return;
        IsFinished = true;
        var rewards = view.RewardsParent;
        float height = rewards.WorldPosition.Y;
        await rewards.MoveY(height + 0.1f, 0.5f).WaitForEnd(view.DestroyToken);
        _ = rewards.MoveY(height - 0.1f, 1).SetEase(Ease.InOutSine).SetLoops(-1, yoyo: true);
    }
}
