// Changes of the player's save, and requests to show them.
namespace RibbonRoom.PlayerDataEvents;

public record struct InventoryUpdated : IBusEvent;

public record struct RewardAnimationStartedOrEnded(bool IsPlaying) : IBusEvent;

public record struct CurrencyChanged(int CurrencyId, int AmountChange, string Reason) : IBusEvent
{
    /// <summary>The energy that the player has spent, or 0.</summary>
    public readonly int SpentEnergy => CurrencyId == (int)CollectableType.Energy ? Math.Max(0, -AmountChange) : 0;
}

/// <param name="BoardWeekId">The index of the event whose energy has changed; null if the player's normal energy has changed.</param>
public record struct UpdateEnergyCounter(int CurrentEnergy, int EnergyChange, CounterHit CounterToAnimate, int? BoardWeekId) : IBusEvent
{
    public readonly bool IsEventEnergy => BoardWeekId is not null;
}

public record struct UpdateGemCounter(int CurrentGems, CounterHit CounterToAnimate) : IBusEvent;

public record struct UpdateCoinCounter(int CurrentCoins, CounterHit CounterToAnimate) : IBusEvent;

public record struct UpdateXpBar(int CurrentXp, CounterHit CounterToAnimate, bool IsLevelUpPending) : IBusEvent;

public record struct UpdateRewardsArea : IBusEvent;

/// <summary>The player's own energy or the energy of an event has regenerated.</summary>
public record struct EnergyRegenerated(int Amount, BoardWeekEntity? EventEntity) : IBusEvent;

public record struct XpAddedWithinLevel(
    BoardWeekEntity? EventEntity,
    LevelTableRow CurrentLevelRow,
    LevelUpItemReward? ItemRewardOfCompletedTask = null
) : IBusEvent;

public record struct PlayerOrEventLevelIncreased(
    BoardWeekEntity? EventEntity,
    LevelTableRow NewLevelRow,
    int XpInNewLevel,
    List<LevelUpItemReward>? GrantedItemRewards,
    LevelUpReward? LevelUpReward,
    int NewLevel,
    LevelUpItemReward? ItemRewardOfCompletedTask = null
) : IBusEvent;

public record struct SelectedAvatarChanged : IBusEvent;
