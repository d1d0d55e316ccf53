/*
 * Carries out the two ways to refill energy, both of which end in Refill. Gems are charged before
 * anything is granted, and a clip pays out only in its callback. Refill then locks the popup,
 * records the gain, shows it and closes.
 */
namespace RibbonRoom;

public partial class EnergyPopup
{
    private static string Trigger => ReportEvent.TriggerPrefix.Energy.Value;

    public void GemRefillClicked()
    {
        // The tutorial's refill is free, so it finishes the lesson and skips TryCharge.
        if (_tutorial)
        {
            Lessons.Finish(TutorialIndex.FreeRefill);
        }
        else if (!TryCharge())
        {
            PopupManager.SendToShopForGems(this, new(_refillPrice, Trigger));
            return;
        }

        // Passes the whole maximum, not the gap up to it: with a maximum of 100 and 30 left, the
        // amount is 100.
        Refill(_boardData.GetMaxUserEnergy(), _tutorial ? "tutorial" : "gem_spend");
    }

    public void RewardedRefillClicked()
    {
        var trigger = _boardData.EventData is { } data ? $"{Trigger}_{data.EventTag}" : Trigger;
        // Midnight may pass over the clip.
        int amount = _rewardedEnergyGainAmount;
        AdController.Watch(AdRefillBtn.Node, trigger, () =>
        {
            User.RewardedAdEntity.EnergyRefillRewardEarned();
            Refill(amount, "rewarded");
        });
    }

    private bool TryCharge()
    {
        if (!Wallet.Spend(CollectableType.Gem, _refillPrice, Trigger))
            return false;
        // An event keeps its own price index, so buying energy there leaves the price on the main
        // board unchanged.
        if (_eventEntity != null)
        {
            _eventEntity.CurrentEnergyPriceIndex++;
            return true;
        }

        User.CurrentEnergyPriceIndex++;
        // Set only by the first paid refill, while it is still 0; later ones keep the same reset
        // time.
        if (User.EnergyPriceResetAt == 0)
            User.EnergyPriceResetAt = new DateTimeOffset(DateUtils.GetMidnight(useUTC: true), TimeSpan.Zero).ToUnixTimeMilliseconds();
        return true;
    }

    /// <summary>The goods are in the record before the popup goes; the screen below only shows them fly.</summary>
    private void Refill(int amount, string reason)
    {
        // From here UpdateTick and the day change leave the texts alone, and the disabled buttons
        // prevent a second refill during the closing animation.
        _isRefilled = true;
        ArrangeButtonClicks(clickable: false);
        if (_boardData.EventData is { } boardEvent)
            reason = $"event_{boardEvent.EventTag}_{reason}";
        Wallet.Gain(CollectableType.Energy, amount, reason, _eventEntity);
        if (_isMeta)
            new GrantedRewards(RewardEntry.Currency(_boardData.EnergySetID, amount)).Fly();
        else
            EventBus<BoardEvent.EnergyRefillSuccess>.Raise(new(_boardData.EnergySetID, amount, EnergyImage.Node.WorldPosition));
        GemHalo.SetActive(false);
        CloseLoop.StartAnim(Panel).OnComplete(() => Close());
    }
}
