namespace RibbonRoom;

public partial class EnergyPopup
{
    private static string ReasonPrefixForAnalytics => AnalyticsEvents.AnalyticsReasonPrefix.Energy.Text;

    public void OnRefillWithGemsClicked()
    {
        if (_isFreeRefillTutorial)
        {
            Tutorials.NotifyOfStepActionDone(TutorialStepId.FreeRefill);
            AddEnergyAndClose(_boardData.GetMaxEnergy(), "tutorial");
            return;
        }
        int energy = _boardData.GetMaxEnergy();
        bool isPaid = CurrentGame.ChangeSaveOrRestore(() =>
        {
            bool isPriceSpent = TryPayRefillPrice();
            if (isPriceSpent)
                AddEnergy(energy, "gem_spend");
            return isPriceSpent;
        });
        if (isPaid)
            ShowAddedEnergyAndClose(energy);
        else
            PopupManager.ClosePopupAndOpenShop(this, new(_refillGemPrice, ReasonPrefixForAnalytics));
    }

    public void OnRefillWithAdClicked()
    {
        var trigger = _boardData.EventData is { } data ? $"{ReasonPrefixForAnalytics}_{data.EventTag}" : ReasonPrefixForAnalytics;
        // The amount is read before the ad starts, because a new day can begin during the ad and change it.
        int amount = _adEnergyAmount;
        AdController.ShowRewardedAdOrWarning(AdRefillButton.Node, trigger, () =>
        {
            Log.RunAndLogErrors(User.RewardedAdEntity.CountEnergyRefillAd);
            AddEnergyAndClose(amount, "rewarded");
        });
    }

    private bool TryPayRefillPrice()
    {
        bool isPaid = Wallet.TrySpend(CollectableType.Gem, _refillGemPrice, ReasonPrefixForAnalytics);
        if (isPaid)
            IncreaseRefillPrice();
        return isPaid;
    }

    private void IncreaseRefillPrice()
    {
        if (_boardWeekEntity != null)
        {
            _boardWeekEntity.CurrentEnergyPriceIndex++;
            return;
        }
        User.CurrentEnergyPriceIndex++;
        if (User.EnergyPriceResetAt == 0)
            User.EnergyPriceResetAt = new DateTimeOffset(DateUtils.GetEndOfToday(useUTC: true), TimeSpan.Zero).ToUnixTimeMilliseconds();
    }

    private void AddEnergyAndClose(int energy, string reason)
    {
        AddEnergy(energy, reason);
        ShowAddedEnergyAndClose(energy);
    }

    private void AddEnergy(int energy, string reason)
    {
        var reportedReason = _boardData.EventData is { } boardEvent ? $"event_{boardEvent.EventTag}_{reason}" : reason;
        Wallet.Add(CollectableType.Energy, energy, reportedReason, _boardWeekEntity);
    }

    private void ShowAddedEnergyAndClose(int energy)
    {
        _hasRefilledEnergy = true;
        SetRefillButtonsEnabled(isEnabled: false);
        Log.RunAndLogErrors(() => FlyEnergyToCounter(energy));
        GemButtonGlow.SetActive(false);
        CloseAnimation.StartAnimation(Panel).OnComplete(() => Close());
    }

    private void FlyEnergyToCounter(int energy)
    {
        if (_isOnHomeScreen)
            new GrantedRewards(RewardEntry.CreateForCurrency(_boardData.EnergySetID, energy)).FlyToCounters();
        else
            EventBus<BoardEvents.EnergyRefilled>.Raise(new(_boardData.EnergySetID, energy, EnergyImage.Node.WorldPosition));
    }

    /// <summary>Returns the refill price after a number of paid refills. It is rounded down to whole gems after each increase.</summary>
    public static int GetRefillGemPrice(EnergyRefillPriceConfig priceConfig, int paidRefillCount)
    {
        var steps = priceConfig.CostStepLimit == 0 ? paidRefillCount : Math.Min(priceConfig.CostStepLimit, paidRefillCount);
        var price = priceConfig.InitialCost;
        for (var i = 0; i < steps && price < int.MaxValue; i++)
            price = (int)Math.Min(price * priceConfig.Multiplier, (double)int.MaxValue);
        return price;
    }

    /// <param name="furtherRefillCount">0 for the price now, or 1 for the price after the next refill.</param>
    private int GetNextRefillGemPrice(int furtherRefillCount = 0)
    {
        var defaultPriceConfig = CurrentGame.Balance.EnergyRefillPriceConfig;
        if (_boardWeekEntity == null)
            return GetRefillGemPrice(defaultPriceConfig, User.CurrentEnergyPriceIndex + furtherRefillCount);
        var weekConfig = CurrentGame.Features!.BoardWeekHandler?.ShownOrRunningWeekConfig;
        return GetRefillGemPrice(
            weekConfig?.EnergyRefillConfig ?? defaultPriceConfig,
            _boardWeekEntity.CurrentEnergyPriceIndex + furtherRefillCount
        );
    }

    private void ShowRefillForGems()
    {
        _refillGemPrice = GetNextRefillGemPrice();
        RefillAmountText.Text = _boardData.GetMaxEnergy().ToString();
        RefillGemPriceText.Text = _refillGemPrice.ToString();
        int priceAfterRefill = GetNextRefillGemPrice(furtherRefillCount: 1);
        NextRefillPriceText.Node.SetActive(!_isFreeRefillTutorial && priceAfterRefill > _refillGemPrice);
        NextRefillPriceText.Text = Localizer.GetText("key_energy_next_price", priceAfterRefill);
        GemPricePanel.SetActive(!_isFreeRefillTutorial);
        FreeRefillText.SetActive(_isFreeRefillTutorial);
    }

    private void ShowRefillForAd()
    {
        var ads = CurrentGame.Balance.RewardedAdsConfig;
        var watched = User.RewardedAdEntity.EnergyRefillAdCount;
        _adEnergyAmount = ads is { AreRewardedAdsActive: true, EnergyRewardsByAdNumber: { Count: > 0 } amounts }
            ? amounts[Math.Clamp(watched, 0, amounts.Count - 1)]
            : RemoteFeatures.EnergyPerRewardedAd.Value;
        AdEnergyAmountText.Text = $"+{_adEnergyAmount}";
        var isAdLimitReached = ads.AreRewardedAdsActive && watched >= ads.MaxEnergyRefillAdsPerDay;
        AdRefillPanel.SetActive(!_isFreeRefillTutorial && AdController.SupportsRewardedAds && !isAdLimitReached);
    }

    private void SetRefillButtonsEnabled(bool isEnabled) => GemRefillButton.Enabled = AdRefillButton.Enabled = isEnabled;
}
