namespace VevazAzovaz.Screens;

public partial class EnergyPopup
    : IEventReceiver<SDKEvents.RewardedAdEarned>,
        IEventReceiver<SDKEvents.RewardedAdDismissed>,
        IEventReceiver<SDKEvents.RewardedAdFailedToShown>
{
    private bool _isWaitingReward,
        _isRewardEarned;

    private static string Trigger => FirebaseEvent.TriggerPrefix.Energy.Value;

    public void GemRefillClicked()
    {
        if (_tutorial)
        {
            Lessons.Finish(TutorialIndex.Tutorial_35);
        }
        else if (User.Gem < _refillPrice)
        {
            PopupManager.SendToShopForGems(this, PopupType.Energy, new(null, _isMeta, _refillPrice, Trigger));
            return;
        }
        else
        {
            Charge();
        }

        Refill(_boardData.GetMaxUserEnergy(), false);
    }

    public void RewardedRefillClicked()
    {
        if (_tutorial || MasterController.Instance.IsAdsOpened || !RewardedAds.IsReadyElseWarn(AdRefillBtn))
            return;
        ArrangeButtonClicks(false);
        (_isWaitingReward, _isRewardEarned) = (true, false);
        EventBus<SDKEvents.ShowRewarded>.Raise(new(_boardData.EventData is { } data ? $"{Trigger}_{data.EventTag}" : Trigger));
    }

    public void OnEvent(SDKEvents.RewardedAdEarned e)
    {
        LogManager.Log($"EnergyPopup RewardedAdEarned: isWaitingReward: {_isWaitingReward}");
        if (_isWaitingReward)
            _isRewardEarned = true;
        else
            LogManager.LogWarning("EnergyPopup RewardedAdEarned failed.");
    }

    public void OnEvent(SDKEvents.RewardedAdFailedToShown e)
    {
        LogManager.Log("EnergyPopup RewardedAdFailedToShown ");
        ArrangeButtonClicks(true);
        _isWaitingReward = _isRewardEarned = false;
    }

    public void OnEvent(SDKEvents.RewardedAdDismissed e)
    {
        LogManager.Log($"EnergyPopup RewardedAdDismissed: isWaitingReward: {_isWaitingReward} ,isRewardEarned: {_isRewardEarned}");
        if (!_isWaitingReward)
            return;
        if (_isRewardEarned)
        {
            User.RewardedAdEntity.EnergyRefillRewardEarned();
            Refill(_rewardedEnergyGainAmount, true);
        }

        EventBus<FirebaseEvent.RewardedDismiss>.Raise(new(_boardEntity, e.Trigger, e.AdNetwork, e.Revenue, _isRewardEarned, e.AdId));
        ArrangeButtonClicks(!_isRewardEarned);
        _isWaitingReward = _isRewardEarned = false;
    }

    private void Charge()
    {
        User.ChangeGem(-_refillPrice, true, true);
        EventBus<FirebaseEvent.GemSpend>.Raise(new(_boardEntity, _refillPrice, Trigger));
        if (_eventEntity != null)
        {
            _eventEntity.CurrentEnergyPriceIndex++;
            return;
        }

        User.CurrentEnergyPriceIndex++;
        if (User.EnergyPriceResetAt == 0)
            User.EnergyPriceResetAt = new DateTimeOffset(DateUtils.GetMidnight(true), TimeSpan.Zero).ToUnixTimeMilliseconds();
        EventBusRaiser.SaveBoard();
    }

    private void Refill(int amount, bool isRewardedAd)
    {
        _isRefilled = true;
        ArrangeButtonClicks(false);
        EventBus<BoardEvent.EnergyRefillSuccess>.Raise(
            new(_eventEntity != null, _isMeta, _boardData.EnergySetID, amount, EnergyImage.Node.WorldPosition, isRewardedAd, _tutorial)
        );
        GemHalo.SetActive(false);
        CloseLoop.StartAnim(Panel).OnComplete(() => PopupManager.DismissPopupPreventAutoPopup(this));
    }
}
