namespace RibbonRoom;

/// <summary>Updates the counter when a currency piece lands.</summary>
public static class CurrencyCounterUpdater
{
    public static SoundController.Sounds GetLandingSound(CollectableType currency) =>
        currency switch
        {
            CollectableType.Energy => SoundController.Sounds.CollectEnergy,
            CollectableType.Coin => SoundController.Sounds.CollectCoin,
            _ => SoundController.Sounds.CollectGem,
        };

    /// <summary>
    /// Adds a landed piece to its counter and plays the landing sound. After the last experience star, the chest of a completed level
    /// opens.
    /// </summary>
    public static void AddToCounterWithSound(CurrencyKind currency, int amount, bool isAtHome, bool isLastPiece = true)
    {
        AddToCounter(currency, amount, isAtHome, isLevelingUp: CurrentGame.Player?.User.IsLevelUpPending() == true);
        SoundEffects.Play(GetLandingSound(currency.CollectableType));
        if (isLastPiece && currency.CollectableType == CollectableType.XP)
            CurrentGame.LevelUpController?.OpenLevelUpPopupWhenIdle().FireAndForget();
    }

    /// <summary>Adds the piece's amount to the displayed value and animates the counter.</summary>
    public static void AddToCounter(CurrencyKind currency, int amount, bool isAtHome, bool isLevelingUp)
    {
        ShowChangeInCounter(currency, amount, isAtHome ? CounterHit.AtHome : CounterHit.OnBoard, isLevelingUp);
        var targets = CurrentGame.RewardFlights.FlightTargets;
        if (isAtHome || currency.HasCounterOnShownBoard)
            EventBus<CurrencyCounterEvents.PlayCurrencyArrivalAnimation>.Raise(new(isAtHome, GetCounterKind(currency.CollectableType)));
        else
            targets.PulseTargetHitByReward(targets.BoardHomeButton);
    }

    private static void ShowChangeInCounter(CurrencyKind currency, int amount, CounterHit animatedCounter, bool isLevelingUp)
    {
        switch (currency.CollectableType)
        {
            case CollectableType.Energy when currency.IsEventEnergy:
                int boardWeekId = CurrentGame.ShownBoard?.Session.BoardWeekId ?? -1;
                CurrentGame.CurrencyCounters?.ShowEnergyChange(amount, animatedCounter, boardWeekId);
                break;
            case CollectableType.Energy:
                CurrentGame.CurrencyCounters?.ShowEnergyChange(amount, animatedCounter);
                break;
            case CollectableType.Gem:
                CurrentGame.CurrencyCounters?.ShowGemChange(amount, animatedCounter);
                break;
            case CollectableType.Coin:
                CurrentGame.CurrencyCounters?.ShowCoinChange(amount, animatedCounter);
                break;
            default:
                CurrentGame.CurrencyCounters?.ShowXPChange(amount, animatedCounter, isLevelingUp);
                break;
        }
    }

    private static CounterKind GetCounterKind(CollectableType currency) =>
        currency switch
        {
            CollectableType.Energy => CounterKind.Energy,
            CollectableType.Gem => CounterKind.Gem,
            CollectableType.Coin => CounterKind.Coin,
            _ => CounterKind.XP,
        };
}
