/*
 * Initialize picks the package for the current size of safe, marks the safe as seen, sets or
 * clears the end of the offer, draws the popup and saves. From then on, each frame updates the
 * countdown and compares the gem total and safe size with those last drawn. Only a difference
 * redraws the scene, texts, button and slider, so the popup follows a safe that fills or is
 * replaced while it is open.
 */
namespace RibbonRoom;

/// <summary>Shows how full the safe is, and sells it.</summary>
public sealed class SafePopup : BasePopup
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

    /// <summary>
    /// Null until the first drawing, so the first update always draws. The size is included because
    /// a new safe may hold the same number of gems but have other limits.
    /// </summary>
    private (int Total, int Level)? _shownGemCountAndSafeSize;
    private SafePackage? _package;

    private static PiggyBankEntity SavedSafe => SafeHandler.SavedSafe;
    private static SafeRules SafeRules => SafeHandler.SafeRules;

    public override string GetReportedName() => "piggybank_main";

    public override bool ClosesAfterPurchase() => true;

    /// <summary>
    /// Returns the position on the slider for a number of gems. Most of the slider is used for the gems that are needed to open the safe.
    /// </summary>
    public static float GetSliderPosition(int gemCount, float minGem, float maxGem)
    {
        // With a minimum of 100 and a maximum of 200, 50 gems give 0.5 * 0.637 = 0.3185. The
        // limits are floats, so this isn't an integer division.
        if (gemCount <= minGem)
            return gemCount / minGem * SliderPositionAtMinGems;
        // The gems above the minimum share the rest of the slider: in the same safe, 150 gems give
        // 0.637 + 0.5 * 0.363 = 0.8185.
        return SliderPositionAtMinGems + (gemCount - minGem) / (maxGem - minGem) * (1 - SliderPositionAtMinGems);
    }

    public void Initialize()
    {
        // There is no package if the shop has none for safes. The popup then closes before the
        // safe is marked as seen.
        if (SafeHandler.CurrentPackage is not { } package)
        {
            Close();
            return;
        }
        _package = package;
        DetailInPopupReports = package.GetProductId();
        PurchaseButton.SetPackage(OnPurchaseClicked, package, skipAvailabilityCheck: true);
        MarkSafeAsSeen();
        // Must come before the update, which shows the countdown only if it has started.
        StartOrClearFullSafeCountdown();
        UpdateSafePopup(isOpening: true);
        // Saved last, so that the seen marks, the end of the offer and the slider value are all
        // included.
        EventBusRaiser.SavePlayerData();
    }

    private static void MarkSafeAsSeen()
    {
        SavedSafe.SeenPiggyBankInfoPopupBefore = true;
        SavedSafe.ShowPiggyOnStart = false;
        SavedSafe.PiggyBankMainLevelLateUpdated = SavedSafe.PiggyBankMainLevel;
    }

    public void OnInfoButtonClicked() => PopupManager.Open<SafeInfoPopup>(popup => popup.Initialize());

    protected override void OnStart()
    {
        base.OnStart();
        if (IsOpenedAutomatically && Tutorials.IsStepPending(TutorialStepId.SafeInfo))
            Tutorials.RequestStep(TutorialStepId.SafeInfo, InfoButton);
    }

    protected override void UpdateEveryFrame()
    {
        // The time left can fall below 0, because the handler keeps the offer open while a
        // purchase may be pending.
        if (SavedSafe.IsFullSafeCountdownStarted())
            Countdown.UpdateCountdownText(Math.Max(0, SavedSafe.GetFullSafeCountdownMs()));
        UpdateSafePopup(isOpening: false);
    }

    /// <summary>Sets the end of the offer to one day after the player first sees it.</summary>
    private static void StartOrClearFullSafeCountdown()
    {
        bool isFull = SavedSafe.PiggyBankTotalGemCount >= SafeRules.GetMaxGems(SavedSafe);
        // An end that is already set is kept, so opening the popup again doesn't extend the day.
        // It is cleared if the safe isn't full or offers don't expire.
        bool isOfferLimited = SafeHandler.Current is { DoesFullSafeExpire: true } && isFull;
        if (!isOfferLimited)
            SavedSafe.FullPiggyBankPopupEndTime = 0;
        else if (!SavedSafe.IsFullSafeCountdownStarted())
            SavedSafe.FullPiggyBankPopupEndTime = DateUtils.GetCurrentUnixMilliseconds() + DateUtils.MsPerDay;
    }

    private void OnPurchaseClicked(ShopPackage package)
    {
        // The button also handles presses while the safe holds too few gems; the player then sees
        // the required number.
        int min = SafeRules.GetMinGemsToSellSafe(SavedSafe);
        if (SavedSafe.PiggyBankTotalGemCount < min)
        {
            MasterController.Instance.CrossSceneViewPool.WarningTextFactory.Show(
                PurchaseButton.Node.WorldPosition,
                Localizer.GetText("key_feature_orlanssafe_purchasetip", min)
            );
        }
        else if (IAPController.Instance!.CanPurchaseOrShowWarning(package.GetProductId(), PurchaseButton.Node))
            PurchaseButton.StartPurchase(package);
    }

    /// <summary>Shows or hides the slider, and changes the popup's height.</summary>
    private void SetSliderVisible(bool isVisible)
    {
        // The height changes only if the visibility does; otherwise each redraw would add or
        // remove the slider's height again. The check needs the old state, so it comes before
        // SetActive.
        if (SliderArea.Active != isVisible)
            Node.Size += new Vector2(0, isVisible ? SliderArea.Size.Y : -SliderArea.Size.Y);
        SliderArea.SetActive(isVisible);
    }

    private void UpdateSafePopup(bool isOpening)
    {
        // The countdown is updated even if the number of gems is the same, because kept gems may fill the new safe at once.
        Countdown.Node.SetActive(SavedSafe.IsFullSafeCountdownStarted());
        int total = SavedSafe.PiggyBankTotalGemCount;
        if (_shownGemCountAndSafeSize == (total, SavedSafe.PiggyBankMainLevel))
            return;
        _shownGemCountAndSafeSize = (total, SavedSafe.PiggyBankMainLevel);
        ShowGemsAndFillState(total, isOpening);
    }

    private void ShowGemsAndFillState(int gemCount, bool isOpening)
    {
        int min = SafeRules.GetMinGemsToSellSafe(SavedSafe);
        int max = SafeRules.GetMaxGems(SavedSafe);
        // The state is also the index of the scene to show, and the description's key uses it plus
        // one. ScenesByFillState must therefore keep the order of the states.
        int fillState = GetFillState(gemCount, min, max);
        foreach (var (index, scene) in ScenesByFillState.Index())
            scene.SetActive(index == fillState);
        GemCounterText.Text = $"{gemCount}";
        MinGemsText.Text = $"{min}";
        MaxGemsText.Text = $"{max}";
        DescriptionText.Text = Localizer.GetText($"key_feature_orlanssafe_description{fillState + 1}", min);
        SetSliderVisible(fillState != PiggyBankEntity.FullState);
        UpdatePurchaseButton(gemCount, isBuyable: fillState != PiggyBankEntity.FillingState);
        UpdateSlider(gemCount, min, max, isOpening);
    }

    private static int GetFillState(int gemCount, int minGems, int maxGems)
    {
        // With limits of 100 and 200, 99 gems are still filling, 100 can be bought and 200 are
        // full. The maximum is checked first, since a full safe also passes the minimum.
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
        // Read before it is overwritten below, as the slider starts from the value that was last
        // shown.
        int lastShownTotal = SavedSafe.PiggyBankSliderLastValue;
        GemSlider.Initialize(MaxSliderValue, GetSliderSteps(isOpening ? lastShownTotal : gemCount));
        // The slider waits for the popup's opening to finish, so the player sees the gained gems
        // fill it. Later changes set the slider at once.
        if (isOpening && gemCount > lastShownTotal)
            OpeningFinished += () => GemSlider.AnimateToValueAndWait(GetSliderSteps(gemCount), duration: SliderFillSeconds).FireAndForget();
        SavedSafe.PiggyBankSliderLastValue = gemCount;

        // Fractions are cut off: a position of 0.3185 becomes step 318 of 1000.
        int GetSliderSteps(int gems) => (int)(GetSliderPosition(gems, minGems, maxGems) * MaxSliderValue);
    }
}
