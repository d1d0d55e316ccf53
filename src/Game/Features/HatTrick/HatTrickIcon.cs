namespace RibbonRoom;

/// <summary>
/// The event's icon on the task strip, with the energy bar and the number of sticks. When the player pauses, the icon animates the energy
/// that was spent since the previous animation, one full bar after the other.
/// </summary>
public sealed class HatTrickIcon : EnergyEventIcon
{
    private const float IdleSecondsBeforeAnimation = 0.5f,
        AddedEnergyTextStartY = 120;

    /// <summary>Shows the sticks for the next full bar.</summary>
    public Node RewardStickIcon = null!;
    public Label RewardStickCountText = null!;

    /// <summary>The energy of the last taps, which moves into the bar.</summary>
    public Label AddedEnergyText = null!;

    private float _secondsSinceLastTap;
    private int _shownFillIndex,
        _unshownEnergy;
    private bool _isAnimationDue,
        _isAnimating;

    private HatTrickHandler HatTrickHandler => (HatTrickHandler)Handler;

    /// <summary>The sticks of all full bars that were not animated yet.</summary>
    protected override int HiddenCurrencyAmount
    {
        get
        {
            var sticks = 0;
            for (var fill = _shownFillIndex; fill < HatTrickHandler.HatTrickExtraEntity.RewardIndex; fill++)
                sticks += HatTrickHandler.GetSticksForFilledBar(fill);
            return sticks;
        }
    }

    public override void UpdateUI()
    {
        if (_isAnimating || _isAnimationDue)
            return;
        _shownFillIndex = HatTrickHandler.HatTrickExtraEntity.RewardIndex;
        ShowEnergyInBar(Handler.Progress);
        base.UpdateUI();
    }

    /// <summary>Called when the player has spent energy. The save already contains it.</summary>
    public void AddUnshownEnergy(int energy)
    {
        _isAnimationDue = true;
        _secondsSinceLastTap = 0;
        _unshownEnergy += energy;
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (!_isAnimationDue || _isAnimating)
            return;
        // Under a popup, the player would not see the animation.
        if (PopupManager.IsAnyPopupActive())
        {
            _isAnimationDue = false;
            ShowSavedProgress();
            return;
        }
        _secondsSinceLastTap += Time.DeltaSeconds;
        if (_secondsSinceLastTap < IdleSecondsBeforeAnimation)
            return;
        _isAnimationDue = false;
        AnimateUnshownEnergy().FireAndForget();
    }

    private async Task AnimateUnshownEnergy()
    {
        _isAnimating = true;
        try
        {
            await PlayEnergyIncrease();
            while (HasUnshownFullBar() && !PopupManager.IsAnyPopupActive())
            {
                await PlayBarFill();
                CancelAnimationOfNewTaps();
            }
            // Energy that was spent during this animation is left for the next one.
            if (!PopupManager.IsAnyPopupActive())
                await FillBarTo(Math.Min(Handler.Progress - _unshownEnergy, ProgressBar.Max));
        }
        finally
        {
            _isAnimating = false;
        }
        if (!_isAnimationDue)
            ShowSavedProgress();

        bool HasUnshownFullBar() => _shownFillIndex < HatTrickHandler.HatTrickExtraEntity.RewardIndex;

        // After a full bar, the bar is filled up to the saved progress. This already includes taps during the animation.
        void CancelAnimationOfNewTaps()
        {
            _unshownEnergy = 0;
            _isAnimationDue = false;
        }
    }

    /// <summary>Shows the saved progress without an animation.</summary>
    private void ShowSavedProgress()
    {
        _unshownEnergy = 0;
        UpdateUI();
    }

    /// <summary>
    /// Fills the bar, and flies the sticks to their counter. Meanwhile the task strip keeps the icon visible and ignores taps.
    /// </summary>
    private async Task PlayBarFill()
    {
        var strip = Node.GetComponentInParents<TaskStripController>();
        strip?.StartTemporaryFocus(Node);
        try
        {
            await FillBarTo(ProgressBar.Max);
            await FlyEarnedSticks(HatTrickHandler.GetSticksForFilledBar(_shownFillIndex));
        }
        finally
        {
            strip?.EndTemporaryFocus();
        }
        ShowEnergyInBar(0);
    }

    private async Task PlayEnergyIncrease()
    {
        AddedEnergyText.Text = $"+{_unshownEnergy}";
        _unshownEnergy = 0;
        AddedEnergyText.Node.SetActive(true);
        AddedEnergyText.Node.AnchoredPosition = new(0, AddedEnergyTextStartY);
        _ = AnimationLoop.GetByName("PopIn").StartAnimation(AddedEnergyText.Node);
        await Async.Delay(0.45f, DestroyToken);
        await AddedEnergyText.Node.MoveAnchoredY(0, 0.25f).SetEase(Ease.InQuad).WaitForEnd(DestroyToken);
        AddedEnergyText.Node.SetActive(false);
    }

    private Task FillBarTo(int energy)
    {
        ProgressBar.UpdateProgressText(energy, ProgressBar.Max);
        return ProgressBar.AnimateToValueAndWait(energy, new ProgressBarBase.Options());
    }

    private async Task FlyEarnedSticks(int amount)
    {
        var isLanded = false;
        RewardStickIcon.SetScale(0);
        ShowGainedCurrency(amount, RewardStickIcon.WorldPosition, riseHeight: -1.6f, () =>
        {
            _shownFillIndex++;
            isLanded = true;
        });
        await Async.WaitUntil(() => isLanded, DestroyToken);
        _ = RewardStickIcon.ScaleTo(1, 0.25f).SetEase(Ease.OutBack);
    }

    private void ShowEnergyInBar(int energy)
    {
        var needed = HatTrickHandler.GetEnergyToFillBar(_shownFillIndex);
        ProgressBar.Initialize(needed, Math.Min(energy, needed));
        ProgressBar.UpdateProgressText(energy, needed);
        ProgressBar.ProgressText?.Node.SetActive(!HatTrickHandler.ExtraConfig.DisableProgressText);
        RewardStickCountText.Text = $"+{HatTrickHandler.GetSticksForFilledBar(_shownFillIndex)}";
    }
}
