namespace RibbonRoom;

/// <summary>The request of a running show and how far the player has tapped through it.</summary>
public sealed class RewardsShowAreaModel(RuntimeData request) : IModel
{
    public RuntimeData RewardsShowAreaRuntimeData { get; } = request;
    public int PopupStep { get; set; }
}

/// <summary>Opens a rewards show, counts its steps and closes it. A tap is a step, and so is the end of the main animation.</summary>
public sealed class RewardsShowAreaPresenter
    : PresenterBase<RewardsShowAreaView, RewardsShowAreaModel>,
        IEventReceiver<RewardsShowAreaEvent.RewardsShowAreaAnimationFinished>
{
    private const int StepCount = 2;

    private bool _isClosing,
        _hasEnded;

    public static bool IsLevelUpShown =>
        PopupManager.GetActivePopups().OfType<RewardsShowAreaView>().Any(show => show.Type == MainAnimationType.LevelUpChest);

    private RuntimeData Request => Model.RewardsShowAreaRuntimeData;

    public static void Open(RuntimeData request) =>
        PopupManager.Open<RewardsShowAreaPresenter>(
            show => show.Initialize(request),
            "RewardsShowAreaPopup",
            byItself: true,
            PopupParentType.HeightScaled
        );

    public void Initialize(RuntimeData request)
    {
        EventBus<RewardsShowAreaEvent.Opened>.Raise(new());
        Model = new(request);
        request.AdditionalStartAction?.Invoke();
        View.InitialAnimation(request).Forget();
        View.SendShowEvent();
    }

    public void OnClick()
    {
        bool isLast = Model.PopupStep + 1 >= StepCount || View.IsAnimationFinished;
        if (isLast && MasterController.Instance?.MasterAnimationController.AreEpisodesSeen == false)
            return;
        Model.PopupStep++;
        if (isLast)
            CloseRewardsShowArea().Forget();
        else if (Model.PopupStep == 1)
            View.PlaySecondTapAnimation();
    }

    public void OnEvent(RewardsShowAreaEvent.RewardsShowAreaAnimationFinished e)
    {
        // Another show may lie under this one.
        if (_hasEnded || !View.IsAnimationFinished)
            return;
        Model.PopupStep++;
        End();
    }

    /// <summary>Runs what follows the show's animation, at the latest when a quick player has tapped the show away.</summary>
    private void End()
    {
        if (_hasEnded)
            return;
        _hasEnded = true;
        Request.AdditionalEndAction?.Invoke();
    }

    private async Task CloseRewardsShowArea()
    {
        if (_isClosing)
            return;
        _isClosing = true;
        try
        {
            var wait = Request.AdditionalClosingAnimationAction?.Invoke() ?? default;
            if (wait.Delay != 0)
            {
                using var hold = ScreenInput.Hold();
                await Async.Delay(wait.Delay, Life);
            }

            if (wait.YieldCount != 0)
                await Async.Frames(wait.YieldCount, Life);
            if (!Request.IsPreventRewardAnimation)
                MasterController.Instance?.MasterAnimationController.Fly();
        }
        finally
        {
            // A show that stayed would cover the game for good: it takes no second closing.
            if (View.IsAlive())
                View.Close();
            End();
        }
    }
}
