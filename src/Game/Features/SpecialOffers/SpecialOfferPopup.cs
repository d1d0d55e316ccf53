/*
 * Runs the life of an opened offer popup. Open hands Initialize to PopupManager; it stores the
 * offer, records that it was shown, starts its countdown and sets up the package views, whose
 * buttons call back into BuyPackage or ClaimGift. Each frame the countdown is refreshed, and the
 * popup closes when the offer is no longer running. The open reason is kept until the end, since
 * it decides whether closing counts as an automatic showing and is part of the purchase analytics.
 */
namespace RibbonRoom;

/// <summary>Shows an offer: a package with gifts, or several packages to choose from.</summary>
public sealed class SpecialOfferPopup : BasePopup
{
    public FeatureCountdownView Countdown = null!;
    public Label DescriptionText = null!;
    public Label? RemainingPackagesText,
        PackageAndGiftCountText,
        BuyAllText;
    public List<SpecialOfferPackageView> PackageViews = [];

    private SpecialOfferConfig _offerConfig = null!;
    private SpecialOfferEntity _savedOffer = null!;
    private SpecialOfferOpenReason _openReason;

    public override bool ClosesAfterPurchase() => true;

    /// <summary>
    /// Works before Initialize has set the config, when it returns the fixed name.
    /// </summary>
    public override string GetNameForAnalytics() =>
        _offerConfig is null ? "addressable_offer" : $"{_offerConfig.Type}_{_offerConfig.FeatureName}";

    public static void Open(SpecialOffer offer, SpecialOfferOpenReason openReason) =>
        PopupManager.Open<SpecialOfferPopup>(
            popup => popup.Initialize(offer, openReason),
            offer.Config.GetPopupViewName(),
            isAutomatic: openReason is SpecialOfferOpenReason.AutoPopup or SpecialOfferOpenReason.None
        );

    public void Initialize(SpecialOffer offer, SpecialOfferOpenReason openReason)
    {
        _offerConfig = offer.Config;
        _savedOffer = offer.SavedOffer;
        _openReason = openReason;
        var handler = SpecialOfferHandler.Current!;
        handler.MarkOfferAsShown(_offerConfig);
        // The end time is null outside the offer's time windows, and then no countdown is started
        // here. Inside one, a duration of 60 minutes gives an end 3,600,000 ms from now.
        if (handler.Schedule.GetOfferEndTimeMsIfShownNow(_offerConfig) is { } end)
            _savedOffer.StartOfferCountdown(end);
        // The step at which the offer was shown is recorded only if the event has a current run
        // that is saved.
        if (_offerConfig.FindEventHandler() is { CurrentRun: { IsSaved: true } eventRun })
            eventRun.SavedEvent.MarkOfferAsShownAtStep(eventRun.Progress.CurrentStepNumber);
        ShowOfferTexts();
        foreach (var (index, packageView) in PackageViews.Index())
        {
            // A popup can have more views than the offer has packages. With four views and three
            // packages, the view at index 3 is hidden and not initialized, as it has no package to
            // read.
            packageView.Node.SetActive(index < _offerConfig.GetPackageCount());
            if (packageView.Node.Active)
                packageView.Initialize(this, offer, index);
        }
    }

    private void ShowOfferTexts()
    {
        // A text from the config wins; the localized key is used if the config gives none.
        TitleText!.Text = _offerConfig.Title?.GetTextInCurrentLanguage() ?? Localizer.GetText(_offerConfig.GetTitleTextKey());
        DescriptionText.Text = _offerConfig.Description?.GetTextInCurrentLanguage()
            ?? Localizer.GetText(_offerConfig.GetDescriptionTextKey());
        Countdown.Node.SetActive(_offerConfig.ShowTimeLeft || _offerConfig.GetPackageCount() > 1);
        PackageAndGiftCountText?.Text = _offerConfig.GetPackageAndGiftCountText();
        BuyAllText?.Text = _offerConfig.GetPackageCount() == PackageViews.Count ? Localizer.GetText("key_buyall") : "";
        RemainingPackagesText?.Node.SetActive(_offerConfig.ShowPacksLeft);
        // With a claim limit of 3 and 1 claim so far, 2 packs are left.
        RemainingPackagesText?.Text = Localizer.GetText("key_offer_packs_left", _offerConfig.ClaimLimit - _savedOffer.OfferClaimCount);
    }

    public override void OnCloseClicked()
    {
        if (_offerConfig.ShowLastChance)
        {
            DeclineOfferPopup.Open(
                $"offer_last_chance_{_offerConfig.Type}_{_offerConfig.FeatureName}",
                this,
                DeclineOfferPopup.DefaultTitleKey,
                DeclineOfferPopup.DefaultDescriptionKey
            );
        }
        else
            OnOfferDeclined();
    }

    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        // These are the same two reasons that Open treats as automatic, so the two conditions must
        // stay alike.
        if (_openReason is SpecialOfferOpenReason.AutoPopup or SpecialOfferOpenReason.None)
            _savedOffer.IncrementAutomaticPopupCount();
    }

    internal void BuyPackage(SpecialOfferPackageConfig package) =>
        IAPController.Instance?.PurchaseProcess.StartPurchase(
            new(
                package.PackageID,
                IsOnHomeScreen: CurrentGame.IsHomeScreenSelected,
                SpecialOfferPackage: package,
                PurchaseReasonForAnalytics: GetPurchaseReasonForAnalytics()
            )
        );

    /// <summary>Grants a gift and closes the popup, so that the flying rewards are visible.</summary>
    internal void ClaimGift(int packageIndex)
    {
        // Marking the gift as claimed and granting its rewards happen in a single save change, so
        // keep both inside it.
        var grantedRewards = CurrentGame.ChangeSaveOrRestore(() =>
        {
            SpecialOfferHandler.Current!.MarkPackageAsClaimed(_offerConfig, packageIndex);
            return SpecialOfferHandler.GrantGift(
                _savedOffer.GetPackageContents(_offerConfig, packageIndex),
                _offerConfig.GetGiftReasonForAnalytics(packageIndex)
            );
        });
        Close();
        grantedRewards.FlyToCounters();
    }

    protected override void UpdateEveryFrame()
    {
        Countdown.UpdateCountdownText(_savedOffer.GetRemainingMs());
        if (!_savedOffer.IsRunning())
            Close();
    }

    private string GetPurchaseReasonForAnalytics()
    {
        // Reasons that are not listed leave this part empty.
        string opened = _openReason switch
        {
            SpecialOfferOpenReason.AutoPopup => "auto_meta",
            SpecialOfferOpenReason.MetaIconClick => "click_meta",
            SpecialOfferOpenReason.PopupIconClick => "RE_currency_icon_click",
            SpecialOfferOpenReason.OutOfCurrencyAuto => "RE_currency_last_spend",
            SpecialOfferOpenReason.OutOfCurrencyTap => "RE_currency_spend_attempt",
            SpecialOfferOpenReason.PopupDismiss => $"RE_progress_step_{_offerConfig.FindEventHandler()?.Progress.CurrentStepNumber}",
            _ => "",
        };
        string screen = CurrentGame.IsHomeScreenSelected ? "meta" : "gameplay";
        string offer = $"{_offerConfig.OfferID}_{_offerConfig.FeatureName}_{_offerConfig.FeatureID}";
        int remainingClaims = _offerConfig.ClaimLimit - _savedOffer.OfferClaimCount;
        // For offer o7 of feature Shop with id 10, opened by its icon at home with 2 claims left,
        // this gives meta_o7_Shop_10_click_meta_packsleft_2.
        return $"{screen}_{offer}_{opened}_packsleft_{remainingClaims}";
    }
}
