namespace RibbonRoom;

/// <summary>Changes of the player's save, and requests to show them.</summary>
public static partial class PlayerDataEvents
{
    public record struct BoardItemsChanged(bool UpdatesTasks = false) : IEvent;

    public record struct InventoryUpdated : IEvent;

    public record struct RewardAnimationToggled(bool IsStarted) : IEvent;

    public record struct CurrencyChanged(int SetID, int ChangeAmount, string Reason) : IEvent;

    /// <param name="EventIndex">The index of the event whose energy has changed; null if the player's normal energy has changed.</param>
    public record struct UpdateEnergyCounter(int CurrentAmount, int ChangeAmount, CounterHit CounterHit, int? EventIndex) : IEvent
    {
        public readonly bool IsEventEnergy => EventIndex is not null;
    }

    public record struct UpdateGemCounter(int CurrentAmount, CounterHit CounterHit) : IEvent;

    public record struct UpdateCoinCounter(int CurrentAmount, CounterHit CounterHit) : IEvent;

    public record struct UpdateXpBar(int CurrentAmount, CounterHit CounterHit, bool IsLevelUpPending) : IEvent;

    public record struct UpdateRewardsArea : IEvent;

    public record struct EnergyConsume(int Amount) : IEvent;

    /// <summary>Energy has regenerated over time: the player's own energy, or the energy of an event.</summary>
    public record struct EnergyRegained(int Amount, BoardWeekEntity? EventEntity) : IEvent;

    public record struct LevelXpChanged(BoardWeekEntity? EventEntity, LevelTableRow Level, LevelItemReward? TaskItemReward = null) : IEvent;

    public record struct LevelIncreased(
        BoardWeekEntity? EventEntity,
        LevelTableRow NewLevelData,
        int ExtraXp,
        List<LevelItemReward>? RegularRewards,
        LevelUpReward? LevelUpReward,
        int NewLevel,
        LevelItemReward? TaskItemReward = null
    ) : IEvent;

    public record struct SelectedAvatarChanged : IEvent;
}
