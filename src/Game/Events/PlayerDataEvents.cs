namespace RibbonRoom;

/// <summary>Changes of the player's save, and requests to show them.</summary>
public static partial class PlayerDataEvents
{
    public record struct BoardItemsChanged(bool ShouldUpdateTaskCards = false) : IEvent;

    public record struct InventoryUpdated : IEvent;

    public record struct RewardAnimationToggled(bool IsPlaying) : IEvent;

    public record struct CurrencyChanged(int CurrencyId, int AmountChange, string Reason) : IEvent;

    /// <param name="BoardWeekId">The index of the event whose energy has changed; null if the player's normal energy has changed.</param>
    public record struct UpdateEnergyCounter(int CurrentEnergy, int EnergyChange, CounterHit AnimatedCounter, int? BoardWeekId) : IEvent
    {
        public readonly bool IsEventEnergy => BoardWeekId is not null;
    }

    public record struct UpdateGemCounter(int CurrentGems, CounterHit AnimatedCounter) : IEvent;

    public record struct UpdateCoinCounter(int CurrentCoins, CounterHit AnimatedCounter) : IEvent;

    public record struct UpdateXpBar(int CurrentXp, CounterHit AnimatedCounter, bool IsLevelUpPending) : IEvent;

    public record struct UpdateRewardsArea : IEvent;

    public record struct EnergyConsume(int Amount) : IEvent;

    /// <summary>The player's own energy or the energy of an event has regenerated.</summary>
    public record struct EnergyRegenerated(int Amount, BoardWeekEntity? EventEntity) : IEvent;

    public record struct XpAddedWithinLevel(
        BoardWeekEntity? EventEntity,
        LevelTableRow CurrentLevelRow,
        LevelUpItemReward? TaskItemReward = null
    ) : IEvent;

    public record struct PlayerOrEventLevelIncreased(
        BoardWeekEntity? EventEntity,
        LevelTableRow NewLevelRow,
        int XpInNewLevel,
        List<LevelUpItemReward>? GrantedItemRewards,
        LevelUpReward? LevelUpReward,
        int NewLevel,
        LevelUpItemReward? TaskItemReward = null
    ) : IEvent;

    public record struct SelectedAvatarChanged : IEvent;
}
