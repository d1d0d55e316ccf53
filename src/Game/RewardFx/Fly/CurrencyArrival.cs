namespace RibbonRoom;

/// <summary>What happens when a piece of a currency reaches its counter.</summary>
public static class CurrencyArrival
{
    public static SoundController.Sounds SoundOf(CollectableType currency) =>
        currency switch
        {
            CollectableType.Energy => SoundController.Sounds.CollectEnergy,
            CollectableType.Coin => SoundController.Sounds.CollectCoin,
            _ => SoundController.Sounds.CollectGem,
        };

    /// <summary>Counts in what neither a customer nor an item on the board has paid. After the last star comes the chest of a full level.</summary>
    public static void Land(CounterCurrency pocket, int amount, bool atHome, bool isLast = true)
    {
        Credit(pocket, amount, atHome, isGoingLevelUp: CurrentGame.Player?.User.TempLevelUpReward is not null);
        SoundRaiser.Raise(SoundOf(pocket.Currency));
        if (isLast && pocket.Currency == CollectableType.XP)
            MasterController.Instance.UserXPController?.OpenWaitingChest().Forget();
    }

    /// <summary>Raises the displayed value by the piece's share and gives the counter a nudge.</summary>
    public static void Credit(CounterCurrency pocket, int amount, bool atHome, bool isGoingLevelUp)
    {
        var hit = atHome ? CounterHit.AtHome : CounterHit.OnBoard;
        CounterKind goal;
        switch (pocket.Currency)
        {
            case CollectableType.Energy:
                CurrentGame.Counters?.LandEnergy(amount, hit, pocket.IsEventEnergy ? CurrentGame.ShownBoard?.EventIndex ?? -1 : null);
                goal = CounterKind.Energy;
                break;
            case CollectableType.Gem:
                CurrentGame.Counters?.LandGems(amount, hit);
                goal = CounterKind.Gem;
                break;
            case CollectableType.Coin:
                CurrentGame.Counters?.LandCoins(amount, hit);
                goal = CounterKind.Coin;
                break;
            default:
                CurrentGame.Counters?.LandXP(amount, hit, isGoingLevelUp);
                goal = CounterKind.XP;
                break;
        }

        var targets = MasterController.Instance!.Flights.AnimationEndTargets;
        if (atHome || pocket.IsCountedOnBoard)
            EventBus<CollectibleEvent.AnimateGoal>.Raise(new(atHome, goal));
        else
            targets.Nudge(targets.GameplayBackButton);
    }
}
