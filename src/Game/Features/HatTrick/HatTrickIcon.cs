namespace RibbonRoom;

/// <summary>
/// The show's icon on the strip: the bar that energy fills, and the sticks at hand. When the player pauses, it shows all that she has earned
/// meanwhile, fill by fill.
/// </summary>
public sealed class HatTrickIcon : EnergyEventIcon
{
    private const float CLICK_COOLDOWN = 0.5f,
        IncreaseHeight = 120;

    /// <summary>What the next fill pays.</summary>
    public Node RewardStick = null!;
    public Label RewardStickCountText = null!;

    /// <summary>The energy of the last taps, on its way into the bar.</summary>
    public Label BarIncreaseText = null!;

    private float _quiet;
    private int _shownStep,
        _accumulated;
    private bool _isBehind,
        _isAnimating;

    private HatTrickHandler Trick => (HatTrickHandler)Handler;

    /// <summary>The sticks of all fills that are still to be shown.</summary>
    protected override int Unseen
    {
        get
        {
            var sticks = 0;
            for (var fill = _shownStep; fill < Trick.HatTrickExtraEntity.RewardIndex; fill++)
                sticks += Trick.GetRewardStickAmount(fill);
            return sticks;
        }
    }

    public override void UpdateUI()
    {
        if (_isAnimating || _isBehind)
            return;
        _shownStep = Trick.HatTrickExtraEntity.RewardIndex;
        ShowRow(Handler.Progress);
        base.UpdateUI();
    }

    /// <summary>The player has spent energy, which the record has counted.</summary>
    public void FallBehind(int energy)
    {
        (_isBehind, _quiet) = (true, 0);
        _accumulated += energy;
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (!_isBehind || _isAnimating)
            return;
        // Nobody sees a show under a popup.
        var isHidden = PopupManager.IsAnyPopupActive();
        if (!isHidden && (_quiet += Time.Delta) < CLICK_COOLDOWN)
            return;
        _isBehind = false;
        if (isHidden)
            ShowRecord();
        else
            CatchUp().Forget();
    }

    private async Task CatchUp()
    {
        _isAnimating = true;
        try
        {
            await DropEnergy();
            while (_shownStep < Trick.HatTrickExtraEntity.RewardIndex && !PopupManager.IsAnyPopupActive())
            {
                await ShowFill();
                // The bar ends at the record, which knows of what was tapped meanwhile.
                (_accumulated, _isBehind) = (0, false);
            }
            // What was tapped meanwhile falls into it next.
            if (!PopupManager.IsAnyPopupActive())
                await FillTo(Math.Min(Handler.Progress - _accumulated, ProgressBar.Max));
        }
        finally
        {
            _isAnimating = false;
        }
        if (!_isBehind)
            ShowRecord();
    }

    /// <summary>Shows the record as it is.</summary>
    private void ShowRecord()
    {
        _accumulated = 0;
        UpdateUI();
    }

    /// <summary>The strip shows the icon and takes no taps, from the bar's last stretch until the sticks are in.</summary>
    private async Task ShowFill()
    {
        var strip = Node.GetInParents<BoardScrollableAreaController>();
        strip?.Visit(Node);
        try
        {
            await FillTo(ProgressBar.Max);
            await FlySticks(Trick.GetRewardStickAmount(_shownStep));
        }
        finally
        {
            strip?.EndVisit();
        }
        ShowRow(0);
    }

    private async Task DropEnergy()
    {
        BarIncreaseText.Text = $"+{_accumulated}";
        _accumulated = 0;
        BarIncreaseText.Node.SetActive(true);
        BarIncreaseText.Node.AnchoredPosition = new(0, IncreaseHeight);
        _ = AnimationLoop.Named("PopIn").StartAnim(BarIncreaseText.Node);
        await Async.Delay(0.45f, Life);
        await BarIncreaseText.Node.MoveAnchoredY(0, 0.25f).With(Ease.InQuad).Wait(Life);
        BarIncreaseText.Node.SetActive(false);
    }

    private Task FillTo(int energy)
    {
        ProgressBar.SetText(energy, ProgressBar.Max);
        return ProgressBar.SetFillAmountAsync(energy, new ProgressBarBase.Options());
    }

    private async Task FlySticks(int amount)
    {
        var isLanded = false;
        RewardStick.SetScale(0);
        Gain(amount, RewardStick.WorldPosition, rise: -1.6f, () =>
        {
            _shownStep++;
            isLanded = true;
        });
        await Async.Until(() => isLanded, Life);
        _ = RewardStick.ScaleTo(1, 0.25f).With(Ease.OutBack);
    }

    private void ShowRow(int energy)
    {
        var needed = Trick.GetEnergyConsumeAmount(_shownStep);
        ProgressBar.Initialize(needed, Math.Min(energy, needed));
        ProgressBar.SetText(energy, needed);
        ProgressBar.ProgressTextRatio?.Node.SetActive(!Trick.ExtraConfig.DisableProgressText);
        RewardStickCountText.Text = $"+{Trick.GetRewardStickAmount(_shownStep)}";
    }
}
