// Events about timed features and offers.
namespace RibbonRoom.AnalyticsEvents;

/// <summary>
/// BoardReports turns this into the "feature_currency_get" report: EventId and Points together
/// select the progress text, and Reason becomes the trigger.
/// </summary>
public record struct RecurringEventPointsReceived(int EventId, int Points, string Reason) : IBusEvent;

public record struct HatOrTilePicked(int EventId, string PickResult, string PickedCoordinatesText) : IBusEvent;

/// <summary>The player has opened the reward chest for a sprint, which is one section of a race.</summary>
public record struct RaceSprintCompleted(int EventId, int Rank, int SprintNumber) : IBusEvent;

/// <summary>
/// As an IPlayerEvent it has to bring the PlayerSave along with the task and the board week. The
/// same three values are carried on completion, so showing and completing a task can be compared.
/// </summary>
public record struct BoardWeekTaskShown(CustomerTask CustomerTask, BoardWeekEntity BoardWeekEntity, PlayerSave PlayerSave) : IPlayerEvent;

public record struct BoardWeekTaskCompleted(CustomerTask CustomerTask, BoardWeekEntity BoardWeekEntity, PlayerSave PlayerSave)
    : IPlayerEvent;

/// <summary>
/// Unlike the shown and completed events of the same task, this one is a plain IBusEvent and brings
/// no PlayerSave.
/// </summary>
public record struct BoardWeekPointsReceived(CustomerTask CustomerTask, BoardWeekEntity BoardWeekEntity) : IBusEvent;

/// <summary>
/// The free step is passed as a number and not as a bool: 1 if the step was free.
/// </summary>
public record struct EndlessTreasureStepClaimed(int StepIndex, int OneIfStepWasFree, string Reason, PlayerSave PlayerSave) : IPlayerEvent;

public record struct GemSafeOpened(PlayerSave PlayerSave, int GemAmount, int IndexOfNextGemReward) : IPlayerEvent;

public record struct LeaderboardJoined(string ChosenPlayerName) : IBusEvent;

public record struct DoYouLikeItPopupClosed(int CompletedTaskCount, int SelectedAnswer) : IBusEvent;

public record struct RateUsPopupShown(int CompletedTaskCount) : IBusEvent;

public record struct HotSalesItemShown(HotSalesSlot Slot, HotSalesSlot.SaleLocation Location) : IBusEvent;

public record struct AdClipClosed(
    PlayerSave PlayerSave,
    string ShowReason,
    string AdNetwork,
    double RevenueUsd,
    bool IsRewardEarned,
    string AdId
) : IPlayerEvent;

public record struct BoardWeekLevelCompleted(BoardWeekEntity BoardWeekEntity) : IBusEvent;

public record struct BoardWeekEntered(PlayerSave PlayerSave, int BoardVisitCount, string BoardWeekTag, int HighestCompletedTaskNumber)
    : IPlayerEvent;

public record struct BoardWeekPopupOpened(PlayerSave PlayerSave, int BoardVisitCount, string BoardWeekTag, int HighestCompletedTaskNumber)
    : IPlayerEvent;

/// <summary>
/// Raised for failed purchases too, so check IsSuccess before counting one. It carries a PlayerSave
/// but is declared as IBusEvent, so code that handles IPlayerEvent does not match it. Offer stays
/// null unless the sender passes offer values.
/// </summary>
public record struct PurchaseFinished(
    PlayerSave PlayerSave,
    string PackageID,
    int GemAmount,
    string Reason,
    bool IsSuccess,
    string TransactionID,
    string LocalPrice,
    string PriceInCents,
    OfferReportValues? Offer = null
) : IBusEvent;

public record struct HotSalesItemBought(HotSalesSlot Slot, HotSalesSlot.SaleLocation Location) : IBusEvent;

public record struct DailySupplyClaimed(DailySupplySlot Slot) : IBusEvent;

public record struct DailySupplyShown(DailySupplySlot Slot) : IBusEvent;

/// <summary>
/// BoardReports sends this as "item_unlocked" and takes the item's key from
/// DiscoveredItem.ItemInfo, converted to the current chain version.
/// </summary>
public record struct ItemCollectionItemUnlocked(DiscoverableItem DiscoveredItem) : IBusEvent;
