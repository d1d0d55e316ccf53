namespace RibbonRoom;

/// <summary>What happens when a piece of a currency reaches its counter.</summary>
public static class CurrencyLanding
{
    public static SoundController.Sounds GetLandingSound(CollectableType currency) =>
        currency switch
        {
            CollectableType.Energy => SoundController.Sounds.CollectEnergy,
            CollectableType.Coin => SoundController.Sounds.CollectCoin,
            _ => SoundController.Sounds.CollectGem,
        };

    /// <summary>Counts in what neither a customer nor an item on the board has paid. After the last star comes the chest of a full level.</summary>
    public static void AddToCounterWithSound(CounterCurrency currency, int amount, bool isAtHome, bool isLastPiece = true)
    {
        AddToCounter(currency, amount, isAtHome, isLevelingUp: CurrentGame.Player?.User.TempLevelUpReward is not null);
        SoundEffects.Play(GetLandingSound(currency.Currency));
        if (isLastPiece && currency.Currency == CollectableType.XP)
            MasterController.Instance.UserXPController?.OpenPendingChestWhenIdle().FireAndForget();
    }

    /// <summary>Raises the displayed value by the piece's share and gives the counter a nudge.</summary>
    public static void AddToCounter(CounterCurrency currency, int amount, bool isAtHome, bool isLevelingUp)
    {
        var hit = isAtHome ? CounterHit.AtHome : CounterHit.OnBoard;
        CounterKind goal;
        switch (currency.Currency)
        {
            case CollectableType.Energy:
                CurrentGame.CurrencyCounters?.ShowEnergyChange(
                    amount,
                    hit,
                    currency.IsEventEnergy ? CurrentGame.ShownBoard?.EventIndex ?? -1 : null
                );
                goal = CounterKind.Energy;
                break;
            case CollectableType.Gem:
                CurrentGame.CurrencyCounters?.ShowGemChange(amount, hit);
                goal = CounterKind.Gem;
                break;
            case CollectableType.Coin:
                CurrentGame.CurrencyCounters?.ShowCoinChange(amount, hit);
                goal = CounterKind.Coin;
                break;
            default:
                CurrentGame.CurrencyCounters?.ShowXPChange(amount, hit, isLevelingUp);
                goal = CounterKind.XP;
                break;
        }

        var targets = MasterController.Instance!.RewardFlights.Targets;
        if (isAtHome || currency.HasCounterOnShownBoard)
            EventBus<CollectableEvents.AnimateCounterHit>.Raise(new(isAtHome, goal));
        else
            targets.PlayHitPulse(targets.BoardHomeButton);
    }
}
