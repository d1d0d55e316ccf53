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
        int? boardWeekId = currency.IsEventEnergy ? CurrentGame.ShownEventRun?.Index ?? -1 : null;
        var animatedCounter = isAtHome ? CounterHit.AtHome : CounterHit.OnBoard;
        CurrentGame.CurrencyCounters?.ShowChange(currency, amount, animatedCounter, boardWeekId, isLevelingUp);
        var targets = CurrentGame.RewardFlights.FlightTargets;
        if (isAtHome || currency.HasCounterOnShownBoard)
            TopBarController.FindTopBar(isAtHome)?.PulseCounterIcon(GetCounterKind(currency.CollectableType));
        else
            targets.PulseTargetHitByReward(targets.BoardHomeButton);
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
