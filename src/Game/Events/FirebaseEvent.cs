/*
 * Groups value-type messages that implement IEvent, which together with being a struct is what
 * EventBusRaiser's Raise demands of a payload. The bus is generic over the payload type, so the
 * type itself says what happened, and a record of the same name in ReportEvent is a different
 * message. The records hold data without logic: amounts, durations and trigger texts have to be
 * worked out before the raise. Copying a record copies its numbers, but a list or dictionary
 * inside stays shared with the raiser, so changing it afterwards also changes what a handler sees.
 */
namespace Tavrel;

/// <summary>What the game reports to analytics.</summary>
public static partial class FirebaseEvent
{
    /// <summary>
    /// EventEntity is null unless it is passed, so a handler has to test it before it reads the
    /// event. Amount is a float here and in the gem, coin and XP gains, while CoinSpend and
    /// GemSpend count in whole numbers.
    /// </summary>
    public record struct EnergyGet(BoardEntity BoardEntity, float Amount, string Trigger, EventEntity? EventEntity = null) : IEvent;

    public record struct GemGet(BoardEntity BoardEntity, float Amount, string Trigger) : IEvent;

    public record struct CoinGet(BoardEntity BoardEntity, float Amount, string Trigger) : IEvent;

    /// <summary>
    /// Names the feature by number and carries no entity, so a handler has to look up whatever else
    /// it wants to report.
    /// </summary>
    public record struct FeatureCurrencyGet(int ID, int ProgressPoint, string Trigger) : IEvent;

    /// <summary>Something was opened in an event's popup.</summary>
    public record struct RecurringEventFeaturePick(int ID, string PickType, string PickCoordinates) : IEvent;

    /// <summary>The player has opened her chest of a race's sprint.</summary>
    public record struct RecurringEventRaceComplete(int ID, int Rank, int SprintNumber) : IEvent;

    /// <summary>What is known of the advertisement that brought the player.</summary>
    public record struct ConversionDataEvent(
        bool IsSuccess,
        string Error,
        Dictionary<string, string> ConversionData,
        long ConversionSuccessTime,
        bool IsVeskTargeted
    ) : IEvent;

    /// <param name="IsFirstSession">"1" or "0".</param>
    /// <param name="Interval">Within so many hours of the first session.</param>
    /// <param name="EventName">The kind of player that this one turned out to be.</param>
    public record struct SegmentEvent(string IsFirstSession, int Interval, string EventName) : IEvent;

    /// <summary>
    /// Describes a single step with its own duration in milliseconds, whereas
    /// VeskSessionStartFunnel brings the durations of several statuses together.
    /// </summary>
    public record struct SessionStartFunnel(GameSessionStatus Status, int StatusRank, GameStatusState State, long StepDurationMs) : IEvent;

    /// <summary>A download of content starts or ends. The size is in bytes, the duration in milliseconds.</summary>
    public record struct AddressableDownloadEvent(
        List<string> Labels,
        float Size,
        string Trigger,
        int Duration,
        bool IsStart,
        bool IsSuccess
    ) : IEvent;

    /// <param name="Apps">Each by its short code, and whether it is there.</param>
    public record struct InstalledApps(Dictionary<string, bool> Apps) : IEvent;

    /// <summary>Whether the game may show reminders has changed.</summary>
    public record struct NotificationPermission(bool IsAllowed) : IEvent;

    /// <summary>
    /// Takes the text and not the exception, so type and stack trace are lost unless the raiser
    /// writes them into the message.
    /// </summary>
    public record struct AsyncTaskException(string ExceptionMessage) : IEvent;

    /// <summary>
    /// Dismissals share this type with the other status reports, so a handler has to test IsDismiss
    /// to tell them apart.
    /// </summary>
    public record struct ScreenStatus(bool IsDismiss, string Name, long Duration, int ScrollRate, string Trigger, string Detail = "")
        : IEvent;

    public record struct DPGenericEvent(DebugOption Option) : IEvent;

    public record struct PopUpResponse(string PopUpName, string Response) : IEvent;

    /// <summary>
    /// Everything after TutorialActive can be left out, so new TutorialStatusChange(true) is a
    /// complete call. BoardEntity is null then and has to be tested before use.
    /// </summary>
    public record struct TutorialStatusChange(
        bool TutorialActive,
        string Trigger = "",
        BoardEntity? BoardEntity = null,
        string FeatureName = ""
    ) : IEvent;

    public record struct PopupFunnel(PopupFunnelState PopupFunnelState, int Length, string PopupType) : IEvent;

    /// <summary>
    /// The last four values are integers in a row, so a swapped pair still compiles; named
    /// arguments prevent that. With InitialTime 60 and RemainingTime 15, the bubble had used up 45
    /// when it popped. SpawnTrigger may be null.
    /// </summary>
    public record struct BubbleItemPop(
        BoardItemData BoardItemData,
        string Trigger,
        string? SpawnTrigger,
        int InitialTime,
        int RemainingTime,
        int SpawnGemCost,
        int PopGemCost
    ) : IEvent;

    /// <summary>
    /// Spending has a type of its own beside CoinGet, so the direction follows from the type and
    /// not from the sign of Amount.
    /// </summary>
    public record struct CoinSpend(BoardEntity BoardEntity, int Amount, string Trigger, string EventName = "") : IEvent;

    public record struct BoosterGet(int Id, int Amount, string Trigger) : IEvent;

    public record struct XPGet(BoardEntity BoardEntity, float Amount, string Trigger) : IEvent;

    /// <summary>
    /// BoardItemData may be null and has to be tested before the item is read. Amount is 0 unless
    /// it is passed, so 0 can also mean that no amount was stated.
    /// </summary>
    public record struct RewardSpawn(BoardEntity BoardEntity, BoardItemData? BoardItemData, string Trigger, int Amount = 0) : IEvent;

    /// <summary>
    /// Covers both directions: true for RemovedFromInventory is a move out of the inventory, false
    /// a move into it.
    /// </summary>
    public record struct SpawnerInventoryMove(ItemEntity Item, BoardEntity BoardEntity, bool RemovedFromInventory) : IEvent;

    public record struct DefaultBoardLevelComplete(LevelAnalyticsEntity LevelAnalyticsEntity) : IEvent;

    /// <summary>
    /// The choice is a position in BoardItemDataList, so the list must keep the order in which the
    /// player chose: index 2 in a list of three is the last item. PickBoxData may be null.
    /// </summary>
    public record struct PickBoxItemSelect(List<BoardItemData> BoardItemDataList, int SelectedIndex, BoardItemPickBox? PickBoxData)
        : IEvent;

    /// <summary>
    /// RewardedAvailable and RewardedAdShown are separate because an ad can be on offer without
    /// being watched; that case is true followed by false.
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

    public record struct VeskConfigFetchSuccessful(bool IsLocal) : IEvent;

    /// <summary>
    /// Type, Place and Message are strings side by side, so the compiler does not notice a wrong
    /// order.
    /// </summary>
    public record struct GenericErrorEvent(string Type, string Place, string Message, int Code) : IEvent;

    /// <summary>
    /// OldGroup is null when no earlier group is given. If it is set and differs from TestGroup,
    /// the report describes a change of group.
    /// </summary>
    public record struct ABTestEvent(string TestName, string TestGroup, int TestVariant, bool IsTester, string? OldGroup = null) : IEvent;

    public record struct FeatureValueEnter(string TrackerName, bool IsTester, string Source) : IEvent;

    /// <summary>
    /// The parameters are already in the form that FirebaseController defines. The list is held by
    /// reference, so clearing it for reuse would also empty it for a handler that kept this record.
    /// </summary>
    public record struct PreDefinedAttributes(List<FirebaseController.EventParam> EventParams) : IEvent;

    public record struct NamespaceEnter(VeskNamespaceEntityItem Item) : IEvent;

    public record struct SpecialTaskDone(SpecialTaskData SpecialTaskData) : IEvent;

    public record struct SpecialTaskAccepted(SpecialTaskData SpecialTaskData) : IEvent;

    /// <summary>
    /// Has the same fields as ItemTaskShown, so the type alone tells a finished task from a shown
    /// one.
    /// </summary>
    public record struct ItemTaskDone(TaskReport Report, BoardEntity BoardEntity, BoardTaskItem BoardTaskItem) : IEvent;

    public record struct ItemTaskShown(TaskReport Report, BoardEntity BoardEntity, BoardTaskItem BoardTaskItem) : IEvent;

    /// <summary>
    /// Takes an EventEntity where ItemTaskShown takes a TaskReport, and the order differs too: the
    /// task comes first and the board last.
    /// </summary>
    public record struct BoardEventItemTaskShown(BoardTaskItem BoardTaskItem, EventEntity EventEntity, BoardEntity BoardEntity) : IEvent;

    public record struct BoardEventItemTaskDone(BoardTaskItem BoardTaskItem, EventEntity EventEntity, BoardEntity BoardEntity) : IEvent;

    public record struct TimeLimitedTaskShown(BoardTaskItem BoardTaskItem) : IEvent;

    public record struct TimeLimitedTaskDone(BoardTaskItem BoardTaskItem) : IEvent;

    public record struct RewardGet(BoardEntity BoardEntity, BoardItemData BoardItemData) : IEvent;

    public record struct BoardEventCurrencyGet(BoardTaskItem BoardTaskItem, EventEntity EventEntity) : IEvent;

    /// <summary>
    /// IsFree is an integer, so a raiser that holds a bool has to convert it first.
    /// </summary>
    public record struct EndlessOfferClaim(int OfferID, int IsFree, string Trigger, BoardEntity BoardEntity) : IEvent;

    /// <summary>
    /// Both numbers are copied at the raise, so a later change of the safe does not reach the
    /// report.
    /// </summary>
    public record struct OrlanSafeOpen(BoardEntity BoardEntity, int GemAmount, int PiggyLastTaskId) : IEvent;

    /// <summary>The safe can be opened now, or is full.</summary>
    public record struct OrlanSafeInfo(BoardEntity BoardEntity) : IEvent;

    public record struct LeaderboardSignup(string LeaderboardName) : IEvent;

    /// <summary>
    /// The type does not exclude any combination of IsDelete and IsLogin, so a handler has to look
    /// at both.
    /// </summary>
    public record struct SocialLoginStatusChange(bool IsDelete, bool IsLogin, string PlatformUser, string Platform, BoardEntity BoardEntity)
        : IEvent;

    public record struct RateUsPrePopupShown(int TaskNo, int Answer) : IEvent;

    public record struct RateUsPopupShown(int TaskNo) : IEvent;

    public record struct HotSalesShow(HotSalesSlot Slot, HotSalesHandler.FirebaseLocation Location) : IEvent;

    public record struct ElementShown(ElementShownObjects Element) : IEvent;

    /// <summary>
    /// Coordinates arrive as text that the raiser has formatted. Item and Spawner may be null
    /// independently of one another, so testing one says nothing about the other.
    /// </summary>
    public record struct BoardAction(
        Movable.BoardActionType BoardActionType,
        string FromCoordinate,
        string ToCoordinate,
        BoardItemData? Item,
        BoardItemData? Spawner
    ) : IEvent;

    /// <param name="BoardItemData">What has come.</param>
    /// <param name="IsFirstItemSeen">The player sees it for the first time.</param>
    /// <param name="Trigger">Where it came from.</param>
    /// <param name="ScrollableFeatureParams">How far the player is in the event on whose board it lies.</param>
    public record struct BoardItemSpawn(
        BoardItemData BoardItemData,
        bool IsFirstItemSeen,
        string Trigger,
        string ScrollableFeatureParams = ""
    ) : IEvent;

    public record struct SpecialTaskMaxItemLevel(SpecialTaskData SpecialTaskData, int MaxItemLevel) : IEvent;

    public record struct BoardItems(BoardEntity BoardEntity, BoardData BoardData, string EventType) : IEvent;

    /// <summary>
    /// Has the timing and cost fields of BubbleItemPop but no SpawnTrigger, since here Trigger
    /// itself belongs to the spawn.
    /// </summary>
    public record struct BubbleItemSpawn(
        BoardItemData BoardItemData,
        string Trigger,
        int InitialTime,
        int RemainingTime,
        int SpawnGemCost,
        int PopGemCost
    ) : IEvent;

    public record struct ItemClaim(ItemInfo ItemInfo) : IEvent;

    public record struct SpawnerOutOfEnergy(BoardItemData Item) : IEvent;

    /// <summary>
    /// A dismissed ad does not imply a reward; IsRewardGained has to be read for that.
    /// </summary>
    public record struct RewardedDismiss(
        BoardEntity BoardEntity,
        string Trigger,
        string AdNetwork,
        double Revenue,
        bool IsRewardGained,
        string AdId
    ) : IEvent;

    public record struct SpawnerRecharge(BoardItemData Item, string Trigger) : IEvent;

    /// <summary>
    /// Has no fields, so the raise itself is the whole message.
    /// </summary>
    public record struct SplashOpened : IEvent;

    public record struct BoardEnter(string BoardType) : IEvent;

    public record struct ScreenLoadFinished(long Duration) : IEvent;

    /// <summary>
    /// A dictionary holds one duration per key, so a status that is passed through twice has to be
    /// summed or overwritten by the raiser.
    /// </summary>
    public record struct VeskSessionStartFunnel(Dictionary<string, long> StatusDurations) : IEvent;

    /// <summary>
    /// Holds neither the limit nor the measured time; the comparison has to be made before the
    /// raise.
    /// </summary>
    public record struct InputBlockedAboveThreshold(string Trigger, bool BlockEnabled) : IEvent;

    public record struct MissingXPFix(BoardEntity BoardEntity, int MissingXP) : IEvent;

    public record struct EventBoardLevelComplete(EventEntity EventEntity) : IEvent;

    public record struct ScreenView(string ScreenName) : IEvent;

    public record struct GemSpend(BoardEntity BoardEntity, int Amount, string Trigger) : IEvent;

    public record struct ScreenTap(string TapType, int SetId) : IEvent;

    public record struct ArchiveTaskDone(ItemLinkModel Link, BoardEntity BoardEntity) : IEvent;

    /// <summary>
    /// Hands over the booster's data, while BoosterGet has just a numeric Id; matching the two
    /// needs a lookup.
    /// </summary>
    public record struct BoosterUse(BoardEntity BoardEntity, BoardItemData BoardItemData, BoosterItemData BoosterItemData) : IEvent;

    /// <summary>
    /// A flat copy of settings, so a configuration loaded later does not alter a report already
    /// raised. An integer converts silently to float, so even a value misplaced into EnergyGemIndex
    /// compiles.
    /// </summary>
    public record struct BoardTaskConfig(
        bool IsDefault,
        int ControlVersion,
        int DynamicTaskInitialLevel,
        int BoardSweepTriggerSurplus,
        int SweeperTaskRequestCount,
        float EnergyGemIndex,
        int GlobalResetTasksVersion,
        int GlobalResetCountdownVersion
    ) : IEvent;

    /// <summary>
    /// EndTrigger has no default, so a report about the start of a countdown must pass a value for
    /// it too.
    /// </summary>
    public record struct TaskSlotCountdown(
        string Status,
        int Duration,
        string StartTrigger,
        string EndTrigger,
        int SlotId,
        int Level,
        string Difficulty
    ) : IEvent;

    /// <summary>
    /// Fourteen values by position, many of them integers, make named arguments worthwhile.
    /// CompletedAt is text, so the raiser decides on its format.
    /// </summary>
    public record struct LevelCompleteDynamic(
        string Id,
        int Level,
        int LevelXp,
        int TaskVersion,
        double Duration,
        double GemAverage,
        int XpTier,
        int TaskTier,
        int XpRating,
        int TaskRating,
        bool IsActive,
        string CompletedAt,
        int CurrentLevelKValue,
        int NextLevelKValue
    ) : IEvent;

    public record struct MetaTaskCompletion(int EventIndex, int MetaLevel, int TaskNo, string Selection, bool IsAdShown, string Trigger)
        : IEvent;

    public record struct EditClick(BoardEntity BoardEntity, string Trigger) : IEvent;

    public record struct ProfilePictureIconUpdate(string UpdatedCharacterID) : IEvent;

    public record struct ProfilePictureChange(string SelectedCharacterID) : IEvent;

    public record struct EventEnter(BoardEntity BoardEntity, int EventCount, string EventName, int ItemTaskIndex) : IEvent;

    /// <summary>
    /// Has the fields of EventEnter but its own type, which keeps clicks and entries apart.
    /// </summary>
    public record struct EventClick(BoardEntity BoardEntity, int EventCount, string EventName, int ItemTaskIndex) : IEvent;

    /// <summary>
    /// Also describes failed purchases, so IsSuccess has to be tested before one is counted as
    /// income. The prices are text and need parsing before any sum. Offer is null unless it is
    /// passed.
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

    public record struct HotSalesGet(HotSalesSlot Slot, HotSalesHandler.FirebaseLocation Location) : IEvent;

    public record struct DailySupplyClaim(DailySupplySlot Slot) : IEvent;

    public record struct DailySupplyShown(DailySupplySlot Slot) : IEvent;

    public record struct ItemCollectionItemUnlocked(ItemCollectionElement ItemCollectionElement) : IEvent;

    public record struct NotificationClick(NotificationIntentData IntentData) : IEvent;

    /// <summary>
    /// Takes a finished FpsAnalysisResult, so the analysis has to be done before the raise.
    /// </summary>
    public record struct AppPause(FpsAnalysisResult FpsAnalysisResult, BoardEntity BoardEntity, float ElapsedTime) : IEvent;
}
