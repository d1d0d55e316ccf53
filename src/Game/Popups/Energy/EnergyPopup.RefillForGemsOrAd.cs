/*
 * Shows the two ways to refill energy and carries them out. ShowRefillForGems and ShowRefillForAd
 * store the price and the amount that they display, and the click handlers use these stored
 * values, so the player pays and gets what was shown. The gem, ad and tutorial refills all credit
 * the wallet through AddEnergy and then end in ShowAddedEnergyAndClose, which locks the buttons
 * and closes the popup after its animation.
 */
namespace RibbonRoom;

public partial class EnergyPopup
{
    private static string ReasonPrefixForAnalytics => AnalyticsEvents.AnalyticsReasonPrefix.Energy.Text;

    public void OnRefillWithGemsClicked()
    {
        // The free refill gives the full maximum without spending gems, and it does not count as a
        // paid refill, so it does not go through TryPayRefillPrice.
        if (_isFreeRefillTutorial)
        {
            Tutorials.NotifyOfStepActionDone(TutorialStepId.FreeRefill);
            AddEnergyAndClose(_boardData.GetMaxEnergy(), "tutorial");
            return;
        }
        int energy = _boardData.GetMaxEnergy();
        // Payment and energy are changed inside one ChangeSaveOrRestore call, so they belong
        // together. Animations and the shop wait for its result.
        bool isPaid = CurrentGame.ChangeSaveOrRestore(() =>
        {
            bool isPriceSpent = TryPayRefillPrice();
            if (isPriceSpent)
                AddEnergy(energy, "gem_spend");
            return isPriceSpent;
        });
        // Without enough gems, nothing was spent or added, and the shop opens with the price that
        // was needed.
        if (isPaid)
            ShowAddedEnergyAndClose(energy);
        else
            PopupManager.ClosePopupAndOpenShop(this, _refillGemPrice);
    }

    public void OnRefillWithAdClicked()
    {
        var trigger = _boardData.EventData is { } data ? $"{ReasonPrefixForAnalytics}_{data.EventTag}" : ReasonPrefixForAnalytics;
        // The amount is read before the ad starts, because a new day can begin during the ad and change it.
        int amount = _adEnergyAmount;
        // The energy is granted in the callback and not on the click.
        AdController.ShowRewardedAdOrWarning(AdRefillButton.Node, trigger, () =>
        {
            Log.RunAndLogErrors(User.RewardedAdEntity.CountEnergyRefillAd);
            AddEnergyAndClose(amount, "rewarded");
        });
    }

    private bool TryPayRefillPrice()
    {
        // Only a successful payment is counted, because the count belongs to the prices that
        // EnergyRefillPrice works out.
        bool isPaid = _playerSave.Wallet.TrySpend(CollectableType.Gem, _refillGemPrice, ReasonPrefixForAnalytics);
        if (isPaid)
            EnergyRefillPrice.CountPaidRefill(User, _boardWeekEntity);
        return isPaid;
    }

    private void AddEnergyAndClose(int energy, string reason)
    {
        AddEnergy(energy, reason);
        ShowAddedEnergyAndClose(energy);
    }

    private void AddEnergy(int energy, string reason)
    {
        // On an event board with the tag "x", the reason "gem_spend" becomes "event_x_gem_spend".
        var reportedReason = _boardData.EventData is { } boardEvent ? $"event_{boardEvent.EventTag}_{reason}" : reason;
        _playerSave.Wallet.Add(CollectableType.Energy, energy, reportedReason, _boardWeekEntity);
    }

    private void ShowAddedEnergyAndClose(int energy)
    {
        // Set before the animations start, because from here on the countdown and a new day must
        // no longer change the popup.
        _hasRefilledEnergy = true;
        // The popup stays visible until the close animation ends, so a second click could
        // otherwise buy another refill.
        SetRefillButtonsEnabled(isEnabled: false);
        Log.RunAndLogErrors(() => FlyEnergyToCounter(energy));
        GemButtonGlow.SetActive(false);
        CloseAnimation.StartAnimation(Panel).OnComplete(() => Close());
    }

    private void FlyEnergyToCounter(int energy)
    {
        // On the home screen the energy flies as a granted reward. Otherwise it starts at the
        // popup's energy picture, and nothing flies if no board is shown.
        if (_isOnHomeScreen)
            new GrantedRewards(RewardEntry.CreateForCurrency(_boardData.EnergySetID, energy)).FlyToCounters();
        else
            CurrentGame.ShownBoard?.FlyEnergyToCounter(energy, EnergyImage.Node.WorldPosition);
    }

    private void ShowRefillForGems()
    {
        var eventPrices = CurrentGame.Features!.BoardWeekHandler?.ShownOrRunningWeekConfig?.EnergyRefillConfig;
        var prices = EnergyRefillPrice.GetNextPrices(User, _boardWeekEntity, eventPrices);
        _refillGemPrice = prices.Next;
        RefillAmountText.Text = NumberFormatter.Format(_boardData.GetMaxEnergy());
        RefillGemPriceText.Text = NumberFormatter.Format(_refillGemPrice);
        // The following price is only announced if it is higher: 10 and then 20 shows it, 10 and
        // then 10 does not.
        NextRefillPriceText.Node.SetActive(!_isFreeRefillTutorial && prices.AfterNext > prices.Next);
        NextRefillPriceText.Text = Localizer.GetText("key_energy_next_price", prices.AfterNext);
        GemPricePanel.SetActive(!_isFreeRefillTutorial);
        FreeRefillText.SetActive(_isFreeRefillTutorial);
    }

    private void ShowRefillForAd()
    {
        var ads = CurrentGame.Balance.RewardedAdsConfig;
        var watched = User.RewardedAdEntity.EnergyRefillAdCount;
        // Each ad of the day has its own amount, and the last one repeats. With the amounts 20, 15
        // and 10, no watched ad gives 20, one gives 15 and five give 10. If ads are inactive or
        // the list is empty, the remote value is used.
        _adEnergyAmount = ads is { AreRewardedAdsActive: true, EnergyRewardsByAdNumber: { Count: > 0 } amounts }
            ? amounts[Math.Clamp(watched, 0, amounts.Count - 1)]
            : RemoteFeatures.EnergyPerRewardedAd.Value;
        AdEnergyAmountText.Text = $"+{NumberFormatter.Format(_adEnergyAmount)}";
        var isAdLimitReached = ads.IsLimitReached(watched, ads.MaxEnergyRefillAdsPerDay);
        AdRefillPanel.SetActive(!_isFreeRefillTutorial && AdController.SupportsRewardedAds && !isAdLimitReached);
    }

    private void SetRefillButtonsEnabled(bool isEnabled) => GemRefillButton.Enabled = AdRefillButton.Enabled = isEnabled;
}
