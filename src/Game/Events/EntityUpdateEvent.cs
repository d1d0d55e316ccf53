namespace RibbonRoom;

/// <summary>Changes of the player's record, and requests to show them.</summary>
public static partial class EntityUpdateEvent
{
    public record struct BoardItemStatusChange(bool UpdateBoardTask = false) : IEvent;

    public record struct InventoryUpdated : IEvent;

    public record struct RewardAnimationStatusChange(bool IsStart) : IEvent;

    public record struct CurrencyUpdate(int SetID, int ChangeAmount, string Trigger) : IEvent;

    public record struct EnergyUpdateUI(
        int CurrentAmount,
        int ChangeAmount,
        bool MakeImpactAnim,
        bool Meta,
        bool IsEventEnergy,
        int EventIndex
    ) : IEvent;

    public record struct GemUpdateUI(int CurrentAmount, bool MakeImpactAnim, bool Meta) : IEvent;

    public record struct CoinUpdateUI(int CurrentAmount, bool MakeImpactAnim, bool Meta) : IEvent;

    public record struct XPUpdateUI(int CurrentAmount, bool MakeImpactAnim, bool Meta, bool IsGoingLevelUp) : IEvent;

    public record struct RewardAreaUIUpdate : IEvent;

    public record struct EnergyConsume(int Amount) : IEvent;

    /// <summary>Energy came back with time, to the player or to a board week's turn.</summary>
    public record struct EnergyRegain(int Amount, EventEntity? Turn) : IEvent;

    public record struct LevelXPUpdate(
        UserEntity? UserEntity,
        EventEntity? EventEntity,
        LevelItem Level,
        RegularReward? TaskItemReward = null
    ) : IEvent;

    public record struct LevelUpdateEntity(
        UserEntity? UserEntity,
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
