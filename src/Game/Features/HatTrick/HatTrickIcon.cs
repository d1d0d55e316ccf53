namespace RibbonRoom;

/// <summary>
/// The show's icon on the strip: the bar that energy fills, and the sticks at hand. When the player pauses, it shows all that she has earned
/// meanwhile, fill by fill.
/// </summary>
public sealed class HatTrickIcon : EnergyEventIcon
{
    private const float IdleSecondsBeforeAnimation = 0.5f,
        BarIncreaseTextStartY = 120;

    /// <summary>What the next fill pays.</summary>
    public Node RewardStickIcon = null!;
    public Label RewardStickCountText = null!;

    /// <summary>The energy of the last taps, on its way into the bar.</summary>
    public Label BarIncreaseText = null!;

    private float _secondsSinceLastTap;
    private int _shownFillIndex,
        _unshownEnergy;
    private bool _hasUnshownEnergy,
        _isAnimating;

    private HatTrickHandler HatTrickHandler => (HatTrickHandler)Handler;

    /// <summary>The sticks of all fills that are still to be shown.</summary>
    protected override int HiddenCurrencyAmount
    {
        get
        {
            var sticks = 0;
            for (var fill = _shownFillIndex; fill < HatTrickHandler.HatTrickExtraEntity.RewardIndex; fill++)
                sticks += HatTrickHandler.GetSticksForFill(fill);
            return sticks;
        }
    }

    public override void UpdateUI()
    {
        if (_isAnimating || _hasUnshownEnergy)
            return;
        _shownFillIndex = HatTrickHandler.HatTrickExtraEntity.RewardIndex;
        ShowBar(Handler.Progress);
        base.UpdateUI();
    }

    /// <summary>The player has spent energy, which the record has counted.</summary>
    public void AddUnshownEnergy(int energy)
    {
        _hasUnshownEnergy = true;
        _secondsSinceLastTap = 0;
        _unshownEnergy += energy;
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (!_hasUnshownEnergy || _isAnimating)
            return;
        // Nobody sees a show under a popup.
        if (PopupManager.IsAnyPopupActive())
        {
            _hasUnshownEnergy = false;
            ShowSavedProgress();
            return;
        }
        _secondsSinceLastTap += Time.DeltaSeconds;
        if (_secondsSinceLastTap < IdleSecondsBeforeAnimation)
            return;
        _hasUnshownEnergy = false;
        AnimateUnshownEnergy().FireAndForget();
    }

    private async Task AnimateUnshownEnergy()
    {
        _isAnimating = true;
        try
        {
            await PlayEnergyIncrease();
            while (_shownFillIndex < HatTrickHandler.HatTrickExtraEntity.RewardIndex && !PopupManager.IsAnyPopupActive())
            {
                await PlayBarFill();
                // The bar ends at the record, which knows of what was tapped meanwhile.
                _unshownEnergy = 0;
                _hasUnshownEnergy = false;
            }
            // What was tapped meanwhile falls into it next.
            if (!PopupManager.IsAnyPopupActive())
                await FillBarTo(Math.Min(Handler.Progress - _unshownEnergy, ProgressBar.Max));
        }
        finally
        {
            _isAnimating = false;
        }
        if (!_hasUnshownEnergy)
            ShowSavedProgress();
    }

    /// <summary>Shows the record as it is.</summary>
    private void ShowSavedProgress()
    {
        _unshownEnergy = 0;
        UpdateUI();
    }

    /// <summary>The strip shows the icon and takes no taps, from the bar's last stretch until the sticks are in.</summary>
    private async Task PlayBarFill()
    {
        var strip = Node.GetComponentInParents<TaskStripController>();
        strip?.StartTemporaryFocus(Node);
        try
        {
            await FillBarTo(ProgressBar.Max);
            await FlyEarnedSticks(HatTrickHandler.GetSticksForFill(_shownFillIndex));
        }
        finally
        {
            strip?.EndTemporaryFocus();
        }
        ShowBar(0);
    }

    private async Task PlayEnergyIncrease()
    {
        BarIncreaseText.Text = $"+{_unshownEnergy}";
        _unshownEnergy = 0;
        BarIncreaseText.Node.SetActive(true);
        BarIncreaseText.Node.AnchoredPosition = new(0, BarIncreaseTextStartY);
        _ = AnimationLoop.Named("PopIn").StartAnimation(BarIncreaseText.Node);
        await Async.Delay(0.45f, DestroyToken);
        await BarIncreaseText.Node.MoveAnchoredY(0, 0.25f).SetEase(Ease.InQuad).WaitForEnd(DestroyToken);
        BarIncreaseText.Node.SetActive(false);
    }

    private Task FillBarTo(int energy)
    {
        ProgressBar.SetText(energy, ProgressBar.Max);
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

    private void ShowBar(int energy)
    {
        var needed = HatTrickHandler.GetEnergyForFill(_shownFillIndex);
        ProgressBar.Initialize(needed, Math.Min(energy, needed));
        ProgressBar.SetText(energy, needed);
        ProgressBar.ProgressTextRatio?.Node.SetActive(!HatTrickHandler.ExtraConfig.DisableProgressText);
        RewardStickCountText.Text = $"+{HatTrickHandler.GetSticksForFill(_shownFillIndex)}";
    }
}
