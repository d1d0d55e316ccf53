/*
 * Defines the messages that announce gains and spending of currencies, boosters, XP and rewards.
 * They are structs that implement IEvent, as Report<T> demands of its event type. Most carry the
 * BoardEntity concerned, so a report can take the player from the event through SetPlayer.
 */
namespace RibbonRoom;

// Events about currencies and rewards that the player gets or spends.
public static partial class AnalyticsEvents
{
    public record struct EnergyReceived(BoardEntity BoardEntity, float Amount, string Reason, BoardWeekEntity? EventEntity = null) : IEvent;

    public record struct GemsReceived(BoardEntity BoardEntity, float Amount, string Reason) : IEvent;

    public record struct CoinsReceived(BoardEntity BoardEntity, float Amount, string Reason) : IEvent;

    public record struct CoinsSpent(BoardEntity BoardEntity, int Amount, string Reason, string EventName = "") : IEvent;

    /// <summary>
    /// Has no BoardEntity, so a report about it uses CurrentGame.Player unless SetPlayer supplies
    /// another source.
    /// </summary>
    public record struct BoosterReceived(int BoosterId, int Amount, string Reason) : IEvent;

    public record struct XpReceived(BoardEntity BoardEntity, float Amount, string Reason) : IEvent;

    /// <summary>
    /// BoardItemData can be null here, unlike in RewardPlacedOnBoard, so a report has to handle a
    /// reward without an item.
    /// </summary>
    public record struct RewardAddedToRewardsArea(BoardEntity BoardEntity, BoardItemData? BoardItemData, string Reason, int Amount = 0)
        : IEvent;

    public record struct RewardPlacedOnBoard(BoardEntity BoardEntity, BoardItemData BoardItemData) : IEvent;

    public record struct MissingXpGranted(BoardEntity BoardEntity, int GrantedXp) : IEvent;

    public record struct GemsSpent(BoardEntity BoardEntity, int Amount, string Reason) : IEvent;

    public record struct BoosterUsed(BoardEntity BoardEntity, BoardItemData BoardItemData, BoosterData BoosterData) : IEvent;

    public record struct CharacterEditClicked(BoardEntity BoardEntity, string Reason) : IEvent;
}
