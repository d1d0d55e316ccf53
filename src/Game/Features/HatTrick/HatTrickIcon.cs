namespace RibbonRoom;

/// <summary>
/// The event's icon on the task strip, with the energy bar and the number of sticks. When the player pauses, the icon animates the energy
/// that was spent since the previous animation, one full bar after the other.
/// </summary>
public sealed class HatTrickIcon : OwnCurrencyEventIcon, IEventReceiver<RecurringEvent.EnergyAddedToEventBar>
{
    private const float IdleSecondsBeforeEnergyAnimation = 0.5f,
        AddedEnergyTextStartY = 120;

    public Node StickRewardIcon = null!;
    public Label StickRewardCountText = null!;

    /// <summary>The text with the energy that the last taps have spent. It moves into the bar.</summary>
    public Label AddedEnergyText = null!;

    private float _secondsSinceLastSpawnerTap;
    private int _filledBarCountAlreadyShown,
        _energyNotYetShown;
    private bool _isEnergyAnimationQueued,
        _isPlayingEnergyAnimation;

    private HatTrickHandler HatTrickHandler => (HatTrickHandler)Handler;

    /// <summary>The sticks of all filled energy bars whose animation has not been played yet.</summary>
    protected override int CurrencyAmountNotYetShown
    {
        get
        {
            var sticks = 0;
            for (var fill = _filledBarCountAlreadyShown; fill < HatTrickHandler.SavedHatTrick.RewardIndex; fill++)
                sticks += HatTrickHandler.GetSticksForFullEnergyBar(fill);
            return sticks;
        }
    }

    public override void UpdateEventIcon()
    {
        if (_isPlayingEnergyAnimation || _isEnergyAnimationQueued)
            return;
        _filledBarCountAlreadyShown = HatTrickHandler.SavedHatTrick.RewardIndex;
        ShowEnergyInBar(Handler.Progress.PointsInCurrentStep);
        base.UpdateEventIcon();
    }

    public void OnEvent(RecurringEvent.EnergyAddedToEventBar e)
    {
        if (e.EventId != Handler.ID)
            return;
        _isEnergyAnimationQueued = true;
        _secondsSinceLastSpawnerTap = 0;
        _energyNotYetShown += e.Energy;
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (!_isEnergyAnimationQueued || _isPlayingEnergyAnimation)
            return;
        // The animation is skipped while a popup is open, because the popup would cover it.
        if (PopupManager.IsAnyPopupActive())
        {
            _isEnergyAnimationQueued = false;
            ShowSavedEnergyWithoutAnimation();
            return;
        }
        _secondsSinceLastSpawnerTap += Time.DeltaSeconds;
        if (_secondsSinceLastSpawnerTap < IdleSecondsBeforeEnergyAnimation)
            return;
        _isEnergyAnimationQueued = false;
        PlayQueuedEnergyAnimation().FireAndForget();
    }

    private async Task PlayQueuedEnergyAnimation()
    {
        _isPlayingEnergyAnimation = true;
        try
        {
            await AnimateEnergyAndFilledBars();
        }
        finally
        {
            _isPlayingEnergyAnimation = false;
        }
        var isNextAnimationDue = _isEnergyAnimationQueued;
        if (!isNextAnimationDue)
            ShowSavedEnergyWithoutAnimation();
    }

    private async Task AnimateEnergyAndFilledBars()
    {
        await PlayEnergyIncreaseAnimation();
        while (HasUnshownFullBar() && !PopupManager.IsAnyPopupActive())
        {
            await FillBarAndFlyEarnedSticks();
            CancelAnimationOfNewTaps();
        }
        // Energy that was spent during this animation is left for the next one.
        if (!PopupManager.IsAnyPopupActive())
            await AnimateBarToEnergy(Math.Min(Handler.Progress.PointsInCurrentStep - _energyNotYetShown, ProgressBar.MaxValue));

        bool HasUnshownFullBar() => _filledBarCountAlreadyShown < HatTrickHandler.SavedHatTrick.RewardIndex;

        // Called after the animation of a full bar. The animation of newer taps is canceled, because the bar then moves to the saved
        // progress, which already includes their energy.
        void CancelAnimationOfNewTaps()
        {
            _energyNotYetShown = 0;
            _isEnergyAnimationQueued = false;
        }
    }

    /// <summary>Shows the saved progress without an animation.</summary>
    private void ShowSavedEnergyWithoutAnimation()
    {
        _energyNotYetShown = 0;
        UpdateEventIcon();
    }

    /// <summary>
    /// Fills the bar, and flies the sticks to their counter. Meanwhile the task strip keeps the icon visible and ignores taps.
    /// </summary>
    private async Task FillBarAndFlyEarnedSticks()
    {
        var strip = Node.GetComponentInParents<TaskStripController>();
        strip?.Scrolling.ScrollToEntryAndLock(Node);
        try
        {
            await AnimateBarToEnergy(ProgressBar.MaxValue);
            var earnedSticks = HatTrickHandler.GetSticksForFullEnergyBar(_filledBarCountAlreadyShown);
            await FlyEarnedSticks(earnedSticks);
        }
        finally
        {
            strip?.Scrolling.UnlockAndScrollBack();
        }
        ShowEnergyInBar(0);
    }

    private async Task PlayEnergyIncreaseAnimation()
    {
        AddedEnergyText.Text = $"+{NumberFormatter.Format(_energyNotYetShown)}";
        _energyNotYetShown = 0;
        AddedEnergyText.Node.SetActive(true);
        AddedEnergyText.Node.AnchoredPosition = new(0, AddedEnergyTextStartY);
        _ = AnimationPreset.GetByName("PopIn").StartAnimation(AddedEnergyText.Node);
        await Async.Delay(0.45f, DestroyToken);
        await AddedEnergyText.Node.MoveToAnchoredY(0, 0.25f).SetEase(Ease.InQuad).WaitForEnd(DestroyToken);
        AddedEnergyText.Node.SetActive(false);
    }

    private Task AnimateBarToEnergy(int energy)
    {
        ProgressBar.UpdateProgressText(energy, ProgressBar.MaxValue);
        return ProgressBar.AnimateToValueAndWait(energy, new ProgressBarBase.Options());
    }

    private async Task FlyEarnedSticks(int stickCount)
    {
        var isLanded = false;
        StickRewardIcon.SetScale(0);
        FlyGainedCurrencyToIcon(stickCount, StickRewardIcon.WorldPosition, riseHeight: -1.6f, () =>
        {
            _filledBarCountAlreadyShown++;
            isLanded = true;
        });
        await Async.WaitUntil(() => isLanded, DestroyToken);
        _ = StickRewardIcon.ScaleTo(1, 0.25f).SetEase(Ease.OutBack);
    }

    private void ShowEnergyInBar(int energy)
    {
        var needed = HatTrickHandler.GetEnergyNeededForFullBar(_filledBarCountAlreadyShown);
        ProgressBar.Initialize(needed, Math.Min(energy, needed));
        ProgressBar.UpdateProgressText(energy, needed);
        ProgressBar.ProgressText?.Node.SetActive(!HatTrickHandler.StickAndHatConfig.DisableProgressText);
        StickRewardCountText.Text = $"+{HatTrickHandler.GetSticksForFullEnergyBar(_filledBarCountAlreadyShown)}";
    }
}
