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
            Lessons.Finish(TutorialIndex.FreeRefill);
        }
        else if (!TryCharge())
        {
            PopupManager.SendToShopForGems(this, PopupType.Energy, new(null, _isMeta, _refillPrice, Trigger));
            return;
        }

        Refill(_boardData.GetMaxUserEnergy(), _tutorial ? "tutorial" : "gem_spend");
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
            Refill(_rewardedEnergyGainAmount, "rewarded");
        }

        EventBus<FirebaseEvent.RewardedDismiss>.Raise(new(_boardEntity, e.Trigger, e.AdNetwork, e.Revenue, _isRewardEarned, e.AdId));
        ArrangeButtonClicks(!_isRewardEarned);
        _isWaitingReward = _isRewardEarned = false;
    }

    private bool TryCharge()
    {
        if (!Purse.Spend(CollectableType.Gem, _refillPrice, Trigger))
            return false;
        if (_eventEntity != null)
        {
            _eventEntity.CurrentEnergyPriceIndex++;
            return true;
        }

        User.CurrentEnergyPriceIndex++;
        if (User.EnergyPriceResetAt == 0)
            User.EnergyPriceResetAt = new DateTimeOffset(DateUtils.GetMidnight(true), TimeSpan.Zero).ToUnixTimeMilliseconds();
        return true;
    }

    /// <summary>The goods are in the record before the popup goes; the screen below only shows them fly.</summary>
    private void Refill(int amount, string reason)
    {
        _isRefilled = true;
        ArrangeButtonClicks(false);
        if (_boardData.EventData is { } boardEvent)
            reason = $"event_{boardEvent.EventTag}_{reason}";
        Purse.Gain(CollectableType.Energy, amount, reason, _eventEntity);
        EventBus<BoardEvent.EnergyRefillSuccess>.Raise(new(_isMeta, _boardData.EnergySetID, amount, EnergyImage.Node.WorldPosition));
        GemHalo.SetActive(false);
        CloseLoop.StartAnim(Panel).OnComplete(() => PopupManager.DismissPopupPreventAutoPopup(this));
    }
}
