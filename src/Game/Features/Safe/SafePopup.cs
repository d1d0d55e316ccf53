namespace RibbonRoom;

/// <summary>The heroine and her safe: how full it is, and what it costs to open it.</summary>
public sealed class SafePopup : BasePopup
{
    /// <summary>Where on the slider the safe can be opened.</summary>
    public const float MinGemSliderValue = 0.637f;

    private const float FillSeconds = 1.5f;
    private const int SliderSteps = 1000;

    /// <summary>One scene for each state of the safe: too little in it, enough, full.</summary>
    public List<Node> HeroineImages = [];

    public Node InfoButton = null!,
        SliderArea = null!,
        DiscountBadge = null!;
    public ProgressBar Slider = null!;
    public Label GemCounterText = null!,
        MinGemAmount = null!,
        MaxGemAmount = null!,
        SafeDescription = null!,
        DiscountText = null!;
    public PurchaseButton PurchaseButton = null!;
    public Picture PurchaseFace = null!;
    public Sprite ActiveButtonSprite = null!,
        InactiveButtonSprite = null!;
    public CountdownBackgroundController Clock = null!;

    private (int Total, int Level)? _shown;
    private SafeGemOffer? _package;

    private static PiggyBankEntity Record => SafeHandler.Record;
    private static SafeData Data => SafeHandler.Data;

    public override string GetName() => "piggybank_main";

    public override bool ShouldDismissPopupWhenPurchaseSuccess() => true;

    /// <summary>The stretch up to the minimum takes most of the slider, so that the first gems already show.</summary>
    public static float CalculateSliderValue(int gemCount, float minGem, float maxGem) =>
        gemCount <= minGem
            ? gemCount / minGem * MinGemSliderValue
            : MinGemSliderValue + (gemCount - minGem) / (maxGem - minGem) * (1 - MinGemSliderValue);

    public void Initialize()
    {
        if (SafeHandler.Package is not { } package)
        {
            Close();
            return;
        }
        _package = package;
        Detail = package.GetPlatformBasedPackageID();
        PurchaseButton.SetButtonAction(PurchaseButtonClicked, package, specialCheck: true);
        (Record.SeenPiggyBankInfoPopupBefore, Record.ShowPiggyOnStart) = (true, false);
        Record.PiggyBankMainLevelLateUpdated = Record.PiggyBankMainLevel;
        SetEndOfFullSafe();
        UpdateUI(isOpening: true);
        EventBusRaiser.SaveBoard();
    }

    public void OnInfoButtonClicked() => PopupManager.Open<SafeInfoPopup>(popup => popup.Initialize());

    protected override void OnStart()
    {
        base.OnStart();
        if (CameByItself && Lessons.IsPending(TutorialIndex.SafeInfo))
            Lessons.Start(TutorialIndex.SafeInfo, InfoButton);
    }

    protected override void UpdateTick()
    {
        if (Record.IsFullCountdownStarted())
            Clock.SetCountdown(Math.Max(0, Record.GetRemainingOfferTime()));
        UpdateUI(isOpening: false);
    }

    /// <summary>The day of a full safe begins when the player sees it.</summary>
    private static void SetEndOfFullSafe()
    {
        if (SafeHandler.Current is not { HasCountdown: true } || Record.PiggyBankTotalGemCount < Data.GetCurrentMax(Record))
            Record.FullPiggyBankPopupEndTime = 0;
        else if (!Record.IsFullCountdownStarted())
            Record.FullPiggyBankPopupEndTime = DateUtils.CurrentMillisecond() + DateUtils.OneDayInMilliSeconds;
    }

    private void PurchaseButtonClicked(ShopBasePackage package)
    {
        int min = Data.GetCurrentMin(Record);
        if (Record.PiggyBankTotalGemCount < min)
        {
            MasterController.Instance.CommonFactoryService.WarningTextFactory.Throw(
                PurchaseButton.Node.WorldPosition,
                Localizer.Text("key_feature_orlanssafe_purchasetip", min)
            );
        }
        else if (IAPController.Instance!.IsPurchasableThrowWarning(package.GetPlatformBasedPackageID(), PurchaseButton.Node))
            PurchaseButton.Buy(package);
    }

    /// <summary>The popup is as much lower without it.</summary>
    private void ArrangeSlider(bool isShown)
    {
        if (SliderArea.Active != isShown)
            Node.Size += new Vector2(0, isShown ? SliderArea.Size.Y : -SliderArea.Size.Y);
        SliderArea.SetActive(isShown);
    }

    private void UpdateUI(bool isOpening)
    {
        // The gems don't tell that an offer has ended: the overflow may have filled the safe again at once.
        Clock.Node.SetActive(Record.IsFullCountdownStarted());
        var (total, min, max) = (Record.PiggyBankTotalGemCount, Data.GetCurrentMin(Record), Data.GetCurrentMax(Record));
        if (_shown == (total, Record.PiggyBankMainLevel))
            return;
        _shown = (total, Record.PiggyBankMainLevel);
        int state =
            total >= max ? PiggyBankEntity.Full
            : total >= min ? PiggyBankEntity.Buyable
            : PiggyBankEntity.Filling;
        foreach (var (index, scene) in HeroineImages.Index())
            scene.SetActive(index == state);
        (GemCounterText.Text, MinGemAmount.Text, MaxGemAmount.Text) = ($"{total}", $"{min}", $"{max}");
        SafeDescription.Text = Localizer.Text($"key_feature_orlanssafe_description{state + 1}", min);
        ArrangeSlider(state != PiggyBankEntity.Full);
        int more = _package is null ? 0 : IAPController.GetIAPConfig().GetShareAbovePlain(total, _package.GetPriceCent());
        DiscountBadge.SetActive(state != PiggyBankEntity.Filling && more > 0);
        DiscountText.Text = Localizer.Text("key_orlanssafe_badge", more);
        PurchaseFace.Sprite = state == PiggyBankEntity.Filling ? InactiveButtonSprite : ActiveButtonSprite;
        PurchaseButton.Button.MuteContent(state == PiggyBankEntity.Filling);

        Slider.Initialize(SliderSteps, StepsOf(isOpening ? Record.PiggyBankSliderLastValue : total));
        if (isOpening && total > Record.PiggyBankSliderLastValue)
            OnOpeningAnimationComplete += () => Slider.SetFillAmountAsync(StepsOf(total), duration: FillSeconds).Forget();
        Record.PiggyBankSliderLastValue = total;

        int StepsOf(int gems) => (int)(CalculateSliderValue(gems, min, max) * SliderSteps);
    }
}
