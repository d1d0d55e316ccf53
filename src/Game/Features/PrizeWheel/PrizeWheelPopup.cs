/*
 * Runs one spin from opening to reward. Initialize takes the next spin from the handler and draws
 * its slice; the wheel then starts at once, or after the ad callback or the purchase event.
 * OnStopClicked lets the handler settle the spin before the stop animation, which only shows a
 * result that is already fixed. When the reward screen closes, this popup closes too, and a new
 * one may open for the next spin.
 */
namespace RibbonRoom;

/// <summary>The prize wheel. The reward is picked when the popup opens, and granted when the player presses stop.</summary>
public sealed partial class PrizeWheelPopup
    : BasePopup,
        IEventReceiver<PurchaseEvents.PurchaseFinished>,
        IEventReceiver<HomeScreenEvents.DayChanged>
{
    private const float CelebrationSeconds = 0.7f;

    private PrizeWheelSpin _currentSpin;
    private int _winningSliceIndex;
    /// <summary>
    /// The first flag goes to the handler at the stop, so that a spin begun before midnight leaves
    /// the new day's spin count alone.
    /// </summary>
    private bool _hasDayChangedSinceOpening,
        _isTutorialActive;

    /// <summary>
    /// Stays true after the stop as well. It keeps a purchase event from starting the wheel twice,
    /// and a day change from closing a turning wheel.
    /// </summary>
    public bool IsSpinning { get; private set; }

    public bool IsStopPressed { get; private set; }

    /// <summary>
    /// Each read builds the list anew from the config and the spin index. _winningSliceIndex means
    /// the same slice only while both stay unchanged.
    /// </summary>
    public List<PrizeWheelSliceData> WheelSlices => WheelHandler.GetWheelSlices(_currentSpin.SpinIndex);

    public PrizeWheelSliceData WinningSlice => WheelSlices[_winningSliceIndex];

    private static PrizeWheelHandler WheelHandler => PrizeWheelHandler.Current!;

    public override bool CanContainUnlimitedEnergyReward => true;

    public override string GetNameForAnalytics() => "daily_jackpot";

    public void Initialize()
    {
        if (WheelHandler.GetNextSpin() is not { } nextSpin)
        {
            Close();
            return;
        }
        _currentSpin = nextSpin;
        // _currentSpin must be set before this line, because WheelSlices reads its index. With
        // probabilities 0.5, 0.3 and so on, a roll of 0.6 passes the first slice and picks index
        // 1, where the sum reaches 0.8.
        _winningSliceIndex = PrizeWheelHandler.PickSliceIndex(WheelSlices, Rng.NextFloat);
        WheelHandler.MarkWheelAsSeen();
        ShowWheelRewards();
        if (nextSpin.PaymentKind == SpinPaymentKind.Purchase)
            InitializePurchaseButton();

        var isFreeOrAlreadyPaid = nextSpin.PaymentKind == SpinPaymentKind.Nothing;
        // A golden spin with nothing left to pay gets no close button, so only the stop button
        // ends it.
        if (isFreeOrAlreadyPaid)
            StartSpinning(canClosePopup: !nextSpin.IsGolden);
        else
            ShowButtonsForPaymentKind(nextSpin.PaymentKind);
    }

    private void InitializePurchaseButton()
    {
        var package = IAPController.Instance!.IAPPackagesConfig.GetPrizeWheelPackage();
        if (package == null)
            return;
        PopupDetailForAnalytics = package.GetProductId();
        PurchaseButton.SetPackage(PurchaseButton.StartPurchase, package);
    }

    /// <summary>Sets the spin and its result, for testers.</summary>
    public void ForceSpinResult(int spinIndex, int winningSliceIndex)
    {
        CurrentGame.Player!.User.DailyJackpotSpinLevel = spinIndex;
        // Only the index changes; the payment kind and the golden flag stay those of the spin that
        // the popup opened with.
        _currentSpin = _currentSpin with { SpinIndex = spinIndex };
        _winningSliceIndex = winningSliceIndex;
        ShowWheelRewards();
    }

    /// <summary>Hides the close button, because the tutorial must end with the stop button.</summary>
    public void ShowOnlyStopButton()
    {
        // Besides hiding the close button, this makes the stop report the tutorial step, and keeps
        // the popup from opening again after the reward.
        _isTutorialActive = true;
        CloseButton.SetActive(false);
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (IsOpenedAutomatically || !Tutorials.IsStepPending(TutorialStepId.PrizeWheelStop))
            return;
        Tutorials.NotifyOfStepActionDone(TutorialStepId.PrizeWheelIcon);
        Tutorials.RequestStep(TutorialStepId.PrizeWheelStop, this);
    }

    /// <summary>Closes the popup. A free spin that the player has not stopped stays available.</summary>
    public override void OnCloseClicked()
    {
        // The day change also comes through here, so a hidden close button or a pressed stop
        // button keeps the popup open in that case too.
        if (CloseButton.Active && !IsStopPressed)
            Close();
    }

    public void OnWatchAdToSpinClicked() =>
        AdController.ShowRewardedAdOrWarning(WatchAdToSpinButton, PrizeWheelHandler.RewardReasonForAnalytics, () =>
        {
            // The paid spin is recorded before the wheel starts, so it is still owed if the popup
            // goes away before the stop.
            WheelHandler.AddSpinPaidByWatchingAd(_currentSpin);
            StartSpinning(canClosePopup: false);
        });

    public void OnStopClicked()
    {
        if (IsStopPressed)
            return;
        // Set before anything else, so that a second press cannot grant the reward again.
        IsStopPressed = true;
        StopButton.Interactable = false;
        // Hiding the controls and reporting the tutorial step are side matters, so their errors
        // are logged and do not hold up the grant.
        Log.RunAndLogErrors(HideCloseButtonAndHint);
        if (_isTutorialActive)
            Log.RunAndLogErrors(() => Tutorials.NotifyOfStepActionDone(TutorialStepId.PrizeWheelStop));
        try
        {
            var grantedRewards = WheelHandler.CompleteSpinAndGrantReward(_currentSpin, WinningSlice, _hasDayChangedSinceOpening);
            // An async method keeps its errors in its task, so a failed animation does not reach
            // the catch below and enable the button after the grant.
            StopWheelAndShowReward(grantedRewards).FireAndForget();
        }
        catch
        {
            // Nothing was granted, so the player can press the button again.
            IsStopPressed = false;
            StopButton.Interactable = true;
            throw;
        }
    }

    private void HideCloseButtonAndHint()
    {
        AnimationPreset.HideWithPop(CloseButton);
        SpinHintText.Fade(0, 0.2f);
    }

    public void OnEvent(PurchaseEvents.PurchaseFinished e)
    {
        // The spin itself is recorded by ShopPrizeWheelPackage.OnPurchaseGranted; this event only
        // starts the wheel. Other products and failed purchases are ignored.
        var isGoldenSpinBought = e.IsSuccess && ShopPrizeWheelPackage.IsGoldenSpinProduct(e.PurchasedPackageID);
        if (isGoldenSpinBought && _currentSpin.IsGolden && !IsSpinning)
            StartSpinning(canClosePopup: false);
    }

    public void OnEvent(HomeScreenEvents.DayChanged e)
    {
        _hasDayChangedSinceOpening = true;
        // A turning wheel or an open ad keeps the popup, and the flag set above then takes effect
        // at the stop.
        if (!IsSpinning && !GameRoot.Instance.IsAdOpen)
            OnCloseClicked();
    }

    private void StartSpinning(bool canClosePopup)
    {
        IsSpinning = true;
        CloseButton.SetActive(canClosePopup);
        ShowButtonsForPaymentKind(SpinPaymentKind.Nothing);
        Spinner.StartSpinning();
    }

    private async Task StopWheelAndShowReward(GrantedRewards grantedRewards)
    {
        // The reward is already granted here, so an error in the animation is only logged and the
        // reward screen still opens.
        await Async.RunAndLogErrors(PlayStopAnimation);
        grantedRewards.ShowThenFly(onClosed: CloseAndReopenForNextSpin);
    }

    private async Task PlayStopAnimation()
    {
        await Spinner.StopAtSlice(_winningSliceIndex);
        PlayRewardCelebration();
        await Async.Delay(CelebrationSeconds, DestroyToken);
        // The reward screen opens while the wheel shrinks, so that the popup is never empty.
        _ = AnimationPreset.GetByName("PopOut").StartAnimation(WheelPanel).SetDelay(0.1f);
    }

    private void CloseAndReopenForNextSpin()
    {
        Close(withoutSound: true);
        // Opens the popup again for the next spin, but not if spins were skipped, for example ad spins before the golden spin. The tutorial
        // ends with its free spin.
        if (!_isTutorialActive && WheelHandler.GetNextSpin()?.SpinIndex == WheelHandler.NextSpinIndex)
            PopupManager.OpenWhenIdle<PrizeWheelPopup>(popup => popup.Initialize());
    }
}
