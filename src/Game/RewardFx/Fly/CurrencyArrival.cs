namespace RibbonRoom.RewardFx;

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

    /// <summary>Raises the displayed value by the piece's share and gives the counter a nudge.</summary>
    public static void Credit(Pocket pocket, int amount, bool meta, bool isGoingLevelUp = false)
    {
        CounterKind goal;
        switch (pocket.Currency)
        {
            case CollectableType.Energy:
                var eventIndex = pocket.IsEventEnergy ? Live.ShownBoard?.EventIndex ?? -1 : -1;
                Live.Counters?.CalculateEnergyChange(amount, makeImpactAnim: true, meta, pocket.IsEventEnergy, eventIndex);
                goal = CounterKind.Energy;
                break;
            case CollectableType.Gem:
                Live.Counters?.CalculateGemChange(amount, makeImpactAnim: true, meta);
                goal = CounterKind.Gem;
                break;
            case CollectableType.Coin:
                Live.Counters?.CalculateCoinChange(amount, makeImpactAnim: true, meta);
                goal = CounterKind.Coin;
                break;
            default:
                Live.Counters?.CalculateXPChange(amount, makeImpactAnim: true, meta, isGoingLevelUp);
                goal = CounterKind.XP;
                break;
        }

        var targets = MasterController.Instance!.MasterAnimationController.AnimationEndTargets;
        if (meta || pocket.IsCountedOnBoard)
            EventBus<CollectibleEvent.AnimateGoal>.Raise(new(meta, goal));
        else
            targets.Nudge(targets.GameplayBackButton);
    }

    public static void AnnounceLastPiece(CollectableType currency, bool meta)
    {
        switch (currency)
        {
            case CollectableType.Energy:
                EventBus<MetaEvent.LastMetaAnimatedEnergyArrived>.Raise(new(meta));
                break;
            case CollectableType.Gem:
                EventBus<MetaEvent.LastMetaAnimatedGemArrived>.Raise(new(meta));
                break;
            case CollectableType.Coin:
                EventBus<MetaEvent.LastMetaAnimatedCoinArrived>.Raise(new(meta));
                break;
            default:
                EventBus<MetaEvent.LastMetaAnimatedXPArrived>.Raise(new(meta));
                break;
        }
    }
}
