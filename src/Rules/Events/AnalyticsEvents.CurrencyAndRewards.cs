// Events about currencies and rewards that the player gets or spends.
namespace RibbonRoom.AnalyticsEvents;

/// <summary>
/// The board week is null when the raiser leaves it out, so handlers must accept an event without
/// one.
/// </summary>
public record struct EnergyReceived(PlayerSave PlayerSave, float Amount, string Reason, BoardWeekEntity? BoardWeekEntity = null)
    : IPlayerEvent;

public record struct GemsReceived(PlayerSave PlayerSave, float Amount, string Reason) : IPlayerEvent;

public record struct CoinsReceived(PlayerSave PlayerSave, float Amount, string Reason) : IPlayerEvent;

/// <summary>
/// The amount is a whole number here but a float in CoinsReceived, and the event name is an empty
/// string when omitted.
/// </summary>
public record struct CoinsSpent(PlayerSave PlayerSave, int Amount, string Reason, string TimedEventName = "") : IPlayerEvent;

/// <summary>
/// Implements only IBusEvent, so a handler cannot read the player's level or other saved values
/// from it.
/// </summary>
public record struct BoosterReceived(int BoosterId, int Amount, string Reason) : IBusEvent;

public record struct XpReceived(PlayerSave PlayerSave, float Amount, string Reason) : IPlayerEvent;

/// <summary>
/// The item may be null here, unlike in RewardTakenFromRewardsArea. An omitted amount arrives as 0.
/// </summary>
public record struct RewardAddedToRewardsArea(PlayerSave PlayerSave, BoardItemData? BoardItemData, string Reason, int Amount = 0)
    : IPlayerEvent;

public record struct RewardTakenFromRewardsArea(PlayerSave PlayerSave, BoardItemData BoardItemData) : IPlayerEvent;

public record struct XpRaisedToLevelMinimum(PlayerSave PlayerSave, int GrantedXp) : IPlayerEvent;

public record struct GemsSpent(PlayerSave PlayerSave, int Amount, string Reason) : IPlayerEvent;

public record struct BoosterUsed(PlayerSave PlayerSave, BoardItemData BoardItemData, BoosterData BoosterData) : IPlayerEvent;

public record struct CharacterEditButtonClicked(PlayerSave PlayerSave, string ScreenName) : IPlayerEvent;
