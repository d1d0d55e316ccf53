namespace RibbonRoom;

/// <summary>The prize wheel. The prize is drawn as it opens, and paid when the player presses stop.</summary>
public sealed partial class PrizeWheelPopup : BasePopup, IEventReceiver<PurchaseEvent.PurchaseResult>, IEventReceiver<MetaEvent.DayChanged>
{
    private const float AdmireSeconds = 0.7f;

    private SpinOffer _offer;
    private int _drawnSlot;
    private bool _isDayChange,
        _isTutorialActive;

    public bool IsSpinning { get; private set; }

    public bool IsStopPressed { get; private set; }

    public List<PrizeWheelItemData> CurrentDailyJackpotItems => Jackpot.GetSlices(_offer.Level);

    public PrizeWheelItemData DrawnPrize => CurrentDailyJackpotItems[_drawnSlot];

    private static PrizeWheelHandler Jackpot => PrizeWheelHandler.Current!;

    public override bool GrantsUnlimitedEnergy => true;

    public override string GetName() => "daily_jackpot";

    public void Initialize()
    {
        if (Jackpot.GetOffer() is not { } offer)
        {
            Close();
            return;
        }
        _offer = offer;
        _drawnSlot = PrizeWheelHandler.Draw(CurrentDailyJackpotItems, Rng.Value);
        Jackpot.MarkSeen();
        InitializeWheel();
        if (offer.Price == SpinPrice.Purchase && IAPController.Instance!.IAPPackagesConfig.GetPrizeWheelPackage() is { } package)
        {
            Detail = package.GetPlatformBasedPackageID();
            PurchaseButton.SetButtonAction(PurchaseButton.Buy, package);
        }

        if (offer.Price == SpinPrice.Nothing)
            StartSpinning(mayLeave: !offer.IsGolden);
        else
            ShowButtons(offer.Price);
    }

    /// <summary>For testers: what it stops at.</summary>
    public void SetDailyJackpotItemData(int spinLevel, int rewardIndex)
    {
        CurrentGame.Player!.User.DailyJackpotSpinLevel = spinLevel;
        (_offer, _drawnSlot) = (_offer with { Level = spinLevel }, rewardIndex);
        InitializeWheel();
    }

    /// <summary>The lesson leaves the player no way out but the stop button.</summary>
    public void ArrangeTutorial()
    {
        _isTutorialActive = true;
        CloseButton.SetActive(false);
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (CameByItself || !Lessons.IsPending(TutorialIndex.PrizeWheelStop))
            return;
        Lessons.Finish(TutorialIndex.PrizeWheelIcon);
        Lessons.Start(TutorialIndex.PrizeWheelStop, this);
    }

    /// <summary>A free spin may be left while it turns, and stays to be had. One that is paid for may not.</summary>
    public override void ClosePopupClick()
    {
        if (CloseButton.Active && !IsStopPressed)
            Close();
    }

    public void OnSpinAdButtonClick() => AdController.Watch(SpinAdButton, PrizeWheelHandler.Trigger, () =>
        {
            Jackpot.Owe(_offer);
            StartSpinning(mayLeave: false);
        });

    public void OnStopButtonClick()
    {
        if (IsStopPressed)
            return;
        IsStopPressed = true;
        StopButton.Interactable = false;
        AnimationLoop.PopAway(CloseButton);
        Hint.Fade(0, 0.2f);
        if (_isTutorialActive)
            Lessons.Finish(TutorialIndex.PrizeWheelStop);
        RunOut(Jackpot.CompleteSpin(_offer, DrawnPrize, _isDayChange)).Forget();
    }

    public void OnEvent(PurchaseEvent.PurchaseResult e)
    {
        if (e.IsSuccess && IAPController.IsPrizeWheelPackage(e.PurchasedPackageID) && !IsSpinning && _offer.IsGolden)
            StartSpinning(mayLeave: false);
    }

    public void OnEvent(MetaEvent.DayChanged e)
    {
        _isDayChange = true;
        if (!IsSpinning && !MasterController.Instance.IsAdsOpened)
            ClosePopupClick();
    }

    private void StartSpinning(bool mayLeave)
    {
        IsSpinning = true;
        CloseButton.SetActive(mayLeave);
        ShowButtons(SpinPrice.Nothing);
        SpinMachine.StartSpinning();
    }

    private async Task RunOut(GrantedRewards prize)
    {
        await SpinMachine.PlayStopAnimation(_drawnSlot);
        CheerPrize();
        await Async.Delay(AdmireSeconds, Life);
        // The show comes up while the wheel shrinks: nobody looks at an empty room.
        _ = AnimationLoop.Named("PopOut").StartAnim(Stage).Delay(0.1f);
        prize.Show(closed: CloseWithPrize);
    }

    private void CloseWithPrize()
    {
        Close(isSilent: true);
        // The next spin follows by itself, but the golden one is not pushed at a player who could not have those before it.
        if (Jackpot.GetOffer()?.Level == Jackpot.SpinLevel)
            PopupManager.OpenLater<PrizeWheelPopup>(popup => popup.Initialize());
    }
}
