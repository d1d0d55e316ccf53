/*
 * Adds the messages about events, offers, the shop and the album to the partial class ReportEvent.
 * Pairs such as shown and done, or enter and click, share their fields and differ in type, so a
 * handler picks the moment by choosing the type. The records compute nothing and rely on the
 * raiser for finished values.
 */
namespace RibbonRoom;

// Events, offers and what else comes and goes. Newer features keep their reports in their own folders.
public static partial class ReportEvent
{
    public record struct FeatureCurrencyGet(int ID, int ProgressPoint, string Trigger) : IEvent;

    /// <summary>Something was opened in an event's popup.</summary>
    public record struct RecurringEventFeaturePick(int ID, string PickType, string PickCoordinates) : IEvent;

    /// <summary>The player has opened her chest of a race's sprint.</summary>
    public record struct RecurringEventRaceComplete(int ID, int Rank, int SprintNumber) : IEvent;

    /// <summary>
    /// An ad that was on offer but not watched is RewardedAvailable true with RewardedAdShown
    /// false.
    /// </summary>
    public record struct CalendarRewardClaimed(
        string AmountString,
        string AmountType,
        int CalendarTotalProgress,
        string RewardType,
        int CalendarType,
        bool RewardedAvailable,
        bool RewardedAdShown,
        int RewardDay
    ) : IEvent;

    public record struct BoardEventItemTaskShown(BoardTaskItem BoardTaskItem, EventEntity EventEntity, BoardEntity BoardEntity) : IEvent;

    public record struct BoardEventItemTaskDone(BoardTaskItem BoardTaskItem, EventEntity EventEntity, BoardEntity BoardEntity) : IEvent;

    public record struct BoardEventCurrencyGet(BoardTaskItem BoardTaskItem, EventEntity EventEntity) : IEvent;

    /// <summary>
    /// IsFree is a number, so a bool has to be converted before the call.
    /// </summary>
    public record struct EndlessOfferClaim(int OfferID, int IsFree, string Trigger, BoardEntity BoardEntity) : IEvent;

    /// <summary>
    /// GemAmount is copied at the raise and does not follow the safe afterwards.
    /// </summary>
    public record struct SafeOpen(BoardEntity BoardEntity, int GemAmount, int LastTaskId) : IEvent;

    /// <summary>The safe can be opened now, or is full.</summary>
    public record struct SafeInfo(BoardEntity BoardEntity) : IEvent;

    public record struct LeaderboardSignup(string LeaderboardName) : IEvent;

    public record struct RateUsPrePopupShown(int TaskNo, int Answer) : IEvent;

    public record struct RateUsPopupShown(int TaskNo) : IEvent;

    /// <summary>
    /// Location is a HotSalesSlot.Place, a different type from the one that
    /// FirebaseEvent.HotSalesShow takes.
    /// </summary>
    public record struct HotSalesShow(HotSalesSlot Slot, HotSalesSlot.Place Location) : IEvent;

    /// <summary>
    /// Closing the ad and earning the reward are separate facts; IsRewardGained holds the second.
    /// </summary>
    public record struct RewardedDismiss(
        BoardEntity BoardEntity,
        string Trigger,
        string AdNetwork,
        double Revenue,
        bool IsRewardGained,
        string AdId
    ) : IEvent;

    public record struct EventBoardLevelComplete(EventEntity EventEntity) : IEvent;

    public record struct EventEnter(BoardEntity BoardEntity, int EventCount, string EventName, int ItemTaskIndex) : IEvent;

    public record struct EventClick(BoardEntity BoardEntity, int EventCount, string EventName, int ItemTaskIndex) : IEvent;

    /// <summary>
    /// A failed purchase can be reported too, so IsSuccess comes before any counting. Offer may be
    /// null.
    /// </summary>
    public record struct PurchaseFinish(
        BoardEntity BoardEntity,
        string PackageID,
        int Amount,
        string Trigger,
        bool IsSuccess,
        string TransactionID,
        string LocalPrice,
        string GlobalPrice,
        ReportedOffer? Offer = null
    ) : IEvent;

    public record struct HotSalesGet(HotSalesSlot Slot, HotSalesSlot.Place Location) : IEvent;

    public record struct DailySupplyClaim(DailySupplySlot Slot) : IEvent;

    public record struct DailySupplyShown(DailySupplySlot Slot) : IEvent;

    public record struct ItemCollectionItemUnlocked(ItemCollectionElement ItemCollectionElement) : IEvent;
}
