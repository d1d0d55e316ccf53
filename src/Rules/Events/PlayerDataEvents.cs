// Changes of the player's save, and requests to show them.
namespace RibbonRoom.PlayerDataEvents;

public record struct InventoryUpdated : IBusEvent;

public record struct RewardAnimationStartedOrEnded(bool IsPlaying) : IBusEvent;

public record struct CurrencyChanged(int CurrencyId, int AmountChange, string Reason) : IBusEvent
{
    /// <summary>The energy that the player has spent, or 0.</summary>
    public readonly int SpentEnergy => CurrencyId == (int)CollectableType.Energy ? Math.Max(0, -AmountChange) : 0;
}

/// <summary>A saved amount has changed. The counter must not include the change until a reward has landed or a price is paid.</summary>
public record struct SavedAmountChanged(CurrencyKind Currency, int Change) : IBusEvent;

/// <summary>The counter must include a saved change at once, because no reward flies to it.</summary>
/// <param name="BoardWeekId">The id of the board week if its own energy has changed; null for the player's own currencies.</param>
public record struct ShowAmountChange(CurrencyKind Currency, int Change, int? BoardWeekId = null) : IBusEvent;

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
