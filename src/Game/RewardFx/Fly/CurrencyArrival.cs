using Goal = VevazAzovaz.Model.BoardItemCollectable.CollectableType;

namespace VevazAzovaz.RewardFx;

/// <summary>What the four currencies look and sound like, and what happens when a piece of one reaches its counter.</summary>
public static class CurrencyArrival
{
    public static bool IsCurrency(int setId) => setId is >= (int)CollectableType.Energy and <= (int)CollectableType.XP;

    public static Sprite SpriteOf(CollectableType currency) =>
        Sprite.Get(
            currency switch
            {
                CollectableType.Energy => Live.ShownBoardData.EnergyCollectableSprite?.Name ?? "energy",
                CollectableType.Gem => "gem",
                CollectableType.Coin => "coin",
                _ => "experience-star",
            }
        );

    public static SoundController.Sounds SoundOf(CollectableType currency) =>
        currency switch
        {
            CollectableType.Energy => SoundController.Sounds.CollectEnergy,
            CollectableType.Coin => SoundController.Sounds.CollectCoin,
            _ => SoundController.Sounds.CollectGem,
        };

    public static CollectableType? CurrencyOf(Goal goal) =>
        goal switch
        {
            Goal.Energy => CollectableType.Energy,
            Goal.Gem => CollectableType.Gem,
            Goal.Coin => CollectableType.Coin,
            Goal.XP => CollectableType.XP,
            _ => null,
        };

    /// <summary>Raises the displayed value by the piece's share and gives the counter a nudge.</summary>
    /// <param name="eventIndex">The board event whose own energy is meant, or -1.</param>
    public static void Credit(CollectableType currency, int amount, bool meta, bool isGoingLevelUp = false, int eventIndex = -1)
    {
        Goal goal;
        switch (currency)
        {
            case CollectableType.Energy:
                EventBusRaiser.CalculateEnergyChange(amount, true, meta, eventIndex >= 0, eventIndex);
                goal = Goal.Energy;
                break;
            case CollectableType.Gem:
                EventBusRaiser.CalculateGemChange(amount, true, meta);
                goal = Goal.Gem;
                break;
            case CollectableType.Coin:
                EventBusRaiser.CalculateCoinChange(amount, true, meta);
                goal = Goal.Coin;
                break;
            default:
                EventBusRaiser.CalculateXPChange(amount, true, meta, isGoingLevelUp);
                goal = Goal.XP;
                break;
        }

        EventBus<CollectibleEvent.AnimateGoal>.Raise(new(meta, goal));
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
