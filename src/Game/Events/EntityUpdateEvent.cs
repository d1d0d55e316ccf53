namespace RibbonRoom;

/// <summary>Changes of the player's record, and requests to show them.</summary>
public static partial class EntityUpdateEvent
{
    public record struct BoardItemStatusChange(bool UpdateBoardTask = false) : IEvent;

    public record struct InventoryUpdated : IEvent;

    public record struct RewardAnimationStatusChange(bool IsStart) : IEvent;

    public record struct CurrencyUpdate(int SetID, int ChangeAmount, string Trigger) : IEvent;

    /// <param name="EventIndex">Whose own energy it is; none for the player's.</param>
    public record struct EnergyUpdateUI(int CurrentAmount, int ChangeAmount, CounterHit Hit, int? EventIndex) : IEvent
    {
        public readonly bool IsEventEnergy => EventIndex is not null;
    }

    public record struct GemUpdateUI(int CurrentAmount, CounterHit Hit) : IEvent;

    public record struct CoinUpdateUI(int CurrentAmount, CounterHit Hit) : IEvent;

    public record struct XPUpdateUI(int CurrentAmount, CounterHit Hit, bool IsGoingLevelUp) : IEvent;

    public record struct RewardAreaUIUpdate : IEvent;

    public record struct EnergyConsume(int Amount) : IEvent;

    /// <summary>Energy came back with time, to the player or to a board week's turn.</summary>
    public record struct EnergyRegain(int Amount, EventEntity? Turn) : IEvent;

    public record struct LevelXPUpdate(EventEntity? EventEntity, LevelItem Level, RegularReward? TaskItemReward = null) : IEvent;

    public record struct LevelUpdateEntity(
        EventEntity? EventEntity,
        LevelItem NewLevelData,
        int ExtraXp,
        List<RegularReward>? RegularRewards,
        LevelUpReward? LevelUpReward,
        int NewLevel,
        RegularReward? TaskItemReward = null
    ) : IEvent;

    public record struct OnSelectedAvatarImageChanged : IEvent;
}
