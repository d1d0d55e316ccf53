namespace RibbonRoom;

/// <summary>Shows how full the safe is, and sells it.</summary>
public sealed class GemSafePopup : BasePopup
{
    /// <summary>The position on the slider, from 0 to 1, at which the safe contains enough gems to be opened.</summary>
    public const float SliderPositionAtMinGems = 0.637f;

    private const float SliderFillSeconds = 1.5f;
    private const int MaxSliderValue = 1000;

    /// <summary>One picture for each state of the safe: not enough gems, enough gems, full.</summary>
    public List<Node> ScenesByFillState = [];

    public Node InfoButton = null!,
        SliderArea = null!,
        DiscountBadge = null!;
    public ProgressBar GemSlider = null!;
    public Label GemCounterText = null!,
        MinGemsText = null!,
        MaxGemsText = null!,
        DescriptionText = null!,
        DiscountText = null!;
    public PurchaseButton PurchaseButton = null!;
    public Picture PurchaseButtonPicture = null!;
    public Sprite ActiveButtonSprite = null!,
        InactiveButtonSprite = null!;
    public FeatureCountdownView Countdown = null!;

    private (int GemCount, int SafeSize)? _shownGemCountAndSafeSize;
    private GemSafePackage? _package;

    private static PiggyBankEntity SavedGemSafe => GemSafeHandler.SavedGemSafe;
    private static GemSafeRules GemSafeRules => GemSafeHandler.GemSafeRules;

    public override string GetNameForAnalytics() => "piggybank_main";

    public override bool ClosesAfterPurchase() => true;

    /// <summary>
    /// Returns the position on the slider for a number of gems. Most of the slider is used for the gems that are needed to open the safe.
    /// </summary>
    public static float GetSliderPosition(int gemCount, float minGem, float maxGem)
    {
        if (gemCount <= minGem)
            return gemCount / minGem * SliderPositionAtMinGems;
        return SliderPositionAtMinGems + (gemCount - minGem) / (maxGem - minGem) * (1 - SliderPositionAtMinGems);
    }

    public void Initialize()
    {
        if (GemSafeHandler.CurrentPackage is not { } package)
        {
            Close();
            return;
        }
        _package = package;
        PopupDetailForAnalytics = package.GetProductId();
        PurchaseButton.SetPackage(OnPurchaseClicked, package, skipAvailabilityCheck: true);
        MarkSafeAsSeen();
        StartOrClearFullSafeCountdown();
        UpdateGemsAndCountdown(isOpening: true);
        EventRaiser.RequestPlayerDataSave();
    }

    private static void MarkSafeAsSeen()
    {
        SavedGemSafe.SeenPiggyBankInfoPopupBefore = true;
        SavedGemSafe.ShowPiggyOnStart = false;
        SavedGemSafe.PiggyBankMainLevelLateUpdated = SavedGemSafe.PiggyBankMainLevel;
    }

    public void OnInfoButtonClicked() => PopupManager.Open<GemSafeInfoPopup>(popup => popup.Initialize());

    protected override void OnStart()
    {
        base.OnStart();
        if (IsOpenedAutomatically && Tutorials.IsStepPending(TutorialStepId.SafeInfo))
            Tutorials.RequestStep(TutorialStepId.SafeInfo, InfoButton);
    }

    protected override void UpdateEveryFrame()
    {
        if (SavedGemSafe.IsOfferCountdownStarted())
            Countdown.UpdateCountdownText(Math.Max(0, SavedGemSafe.GetRemainingOfferMs()));
        UpdateGemsAndCountdown(isOpening: false);
    }

    /// <summary>
    /// If the safe is full and its offer is limited, sets the end of the offer to one day after the player first sees it. Otherwise clears
    /// the end time.
    /// </summary>
    private static void StartOrClearFullSafeCountdown()
    {
        bool isFull = SavedGemSafe.PiggyBankTotalGemCount >= GemSafeRules.GetMaxGems(SavedGemSafe);
        bool isOfferLimited = GemSafeHandler.Current is { DoesFullSafeExpire: true } && isFull;
        if (!isOfferLimited)
            SavedGemSafe.FullPiggyBankPopupEndTime = 0;
        else if (!SavedGemSafe.IsOfferCountdownStarted())
            SavedGemSafe.FullPiggyBankPopupEndTime = DateUtils.GetCurrentUnixMilliseconds() + DateUtils.MsPerDay;
    }

    private void OnPurchaseClicked(ShopPackage package)
    {
        int min = GemSafeRules.GetMinGemsToSellSafe(SavedGemSafe);
        if (SavedGemSafe.PiggyBankTotalGemCount < min)
        {
            CurrentGame.WarningTexts.Show(PurchaseButton.Node.WorldPosition, Localizer.GetText("key_feature_orlanssafe_purchasetip", min));
        }
        else if (IAPController.Instance!.CanPurchaseOrShowWarning(package.GetProductId(), PurchaseButton.Node))
            PurchaseButton.StartPurchase(package);
    }

    /// <summary>Shows or hides the slider, and changes the popup's height.</summary>
    private void SetSliderVisible(bool isVisible)
    {
        if (SliderArea.Active != isVisible)
            Node.Size += new Vector2(0, isVisible ? SliderArea.Size.Y : -SliderArea.Size.Y);
        SliderArea.SetActive(isVisible);
    }

    private void UpdateGemsAndCountdown(bool isOpening)
    {
        // The countdown is updated even if the number of gems is the same, because gems that did not fit into the previous safe may fill
        // the new one at once.
        Countdown.Node.SetActive(SavedGemSafe.IsOfferCountdownStarted());
        int total = SavedGemSafe.PiggyBankTotalGemCount;
        if (_shownGemCountAndSafeSize == (total, SavedGemSafe.PiggyBankMainLevel))
            return;
        _shownGemCountAndSafeSize = (total, SavedGemSafe.PiggyBankMainLevel);
        ShowGemsAndFillState(total, isOpening);
    }

    private void ShowGemsAndFillState(int gemCount, bool isOpening)
    {
        int min = GemSafeRules.GetMinGemsToSellSafe(SavedGemSafe);
        int max = GemSafeRules.GetMaxGems(SavedGemSafe);
        int fillState = GetFillState(gemCount, min, max);
        foreach (var (index, scene) in ScenesByFillState.Index())
            scene.SetActive(index == fillState);
        GemCounterText.Text = NumberFormatter.Format(gemCount);
        MinGemsText.Text = NumberFormatter.Format(min);
        MaxGemsText.Text = NumberFormatter.Format(max);
        DescriptionText.Text = Localizer.GetText($"key_feature_orlanssafe_description{fillState + 1}", min);
        SetSliderVisible(fillState != PiggyBankEntity.FullState);
        UpdatePurchaseButton(gemCount, isBuyable: fillState != PiggyBankEntity.FillingState);
        UpdateSlider(gemCount, min, max, isOpening);
    }

    private static int GetFillState(int gemCount, int minGems, int maxGems)
    {
        if (gemCount >= maxGems)
            return PiggyBankEntity.FullState;
        return gemCount >= minGems ? PiggyBankEntity.BuyableState : PiggyBankEntity.FillingState;
    }

    private void UpdatePurchaseButton(int gemCount, bool isBuyable)
    {
        int extraPercent = _package is null
            ? 0
            : IAPController.GetPackagesConfig().GetExtraGemPercent(gemCount, _package.GetPriceInCents());
        DiscountBadge.SetActive(isBuyable && extraPercent > 0);
        DiscountText.Text = Localizer.GetText("key_orlanssafe_badge", extraPercent);
        PurchaseButtonPicture.Sprite = isBuyable ? ActiveButtonSprite : InactiveButtonSprite;
        PurchaseButton.Button.SetContentDimmed(!isBuyable);
    }

    private void UpdateSlider(int gemCount, int minGems, int maxGems, bool isOpening)
    {
        int lastShownTotal = SavedGemSafe.PiggyBankSliderLastValue;
        GemSlider.Initialize(MaxSliderValue, GetSliderSteps(isOpening ? lastShownTotal : gemCount));
        if (isOpening && gemCount > lastShownTotal)
            OpeningFinished += () => GemSlider.AnimateToValueAndWait(GetSliderSteps(gemCount), duration: SliderFillSeconds).FireAndForget();
        SavedGemSafe.PiggyBankSliderLastValue = gemCount;

        int GetSliderSteps(int gems) => (int)(GetSliderPosition(gems, minGems, maxGems) * MaxSliderValue);
    }
}
