namespace RibbonRoom;

// Events about timed features and offers.
public static partial class AnalyticsEvents
{
    public record struct RecurringEventPointsReceived(int EventId, int Points, string Reason) : IEvent;

    public record struct HatOrTilePicked(int EventId, string PickResult, string PickedCoordinatesText) : IEvent;

    /// <summary>The player has opened the reward chest for a sprint, which is one section of a race.</summary>
    public record struct RaceSprintCompleted(int EventId, int Rank, int SprintNumber) : IEvent;

    public record struct CalendarRewardClaimed(
        string AmountText,
        string RewardName,
        int CheckedInDayCount,
        string RewardSource,
        int WeekIndex,
        bool CanBeDoubledByAdClip,
        bool WasDoubledByAdClip,
        int RewardDay
    ) : IEvent;

    public record struct BoardWeekTaskShown(CustomerTask CustomerTask, BoardWeekEntity BoardWeekEntity, PlayerSave PlayerSave) : IEvent;

    public record struct BoardWeekTaskCompleted(CustomerTask CustomerTask, BoardWeekEntity BoardWeekEntity, PlayerSave PlayerSave) : IEvent;

    public record struct BoardWeekPointsReceived(CustomerTask CustomerTask, BoardWeekEntity BoardWeekEntity) : IEvent;

    public record struct EndlessTreasureStepClaimed(int StepIndex, int OneIfStepWasFree, string Reason, PlayerSave PlayerSave) : IEvent;

    public record struct GemSafeOpened(PlayerSave PlayerSave, int GemAmount, int NextTaskGemRewardIndex) : IEvent;

    /// <summary>The player's safe contains enough gems to be opened, or is full.</summary>
    public record struct GemSafeFilled(PlayerSave PlayerSave) : IEvent;

    public record struct LeaderboardJoined(string ChosenPlayerName) : IEvent;

    public record struct DoYouLikeItPopupClosed(int CompletedTaskCount, int SelectedAnswer) : IEvent;

    public record struct RateUsPopupShown(int CompletedTaskCount) : IEvent;

    public record struct HotSalesItemShown(HotSalesSlot Slot, HotSalesSlot.SaleLocation Location) : IEvent;

    public record struct AdClipClosed(
        PlayerSave PlayerSave,
        string ShowReason,
        string AdNetwork,
        double RevenueUsd,
        bool IsRewardEarned,
        string AdId
    ) : IEvent;

    public record struct BoardWeekLevelCompleted(BoardWeekEntity BoardWeekEntity) : IEvent;

    public record struct BoardWeekEntered(PlayerSave PlayerSave, int BoardVisitCount, string EventTag, int HighestCompletedTaskNumber)
        : IEvent;

    public record struct BoardWeekPopupOpened(PlayerSave PlayerSave, int BoardVisitCount, string EventTag, int HighestCompletedTaskNumber)
        : IEvent;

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
    ) : IEvent;

    public record struct HotSalesItemBought(HotSalesSlot Slot, HotSalesSlot.SaleLocation Location) : IEvent;

    public record struct DailySupplyClaimed(DailySupplySlot Slot) : IEvent;

    public record struct DailySupplyShown(DailySupplySlot Slot) : IEvent;

    public record struct ItemCollectionItemUnlocked(DiscoverableItem DiscoveredItem) : IEvent;
}
