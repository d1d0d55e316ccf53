/*
 * Carries the outcomes of game rules over the event bus as plain values without logic of their
 * own. The types that implement IPlayerEvent bring the player's save along, so a report can take
 * the player's values from it. The others hold only their own arguments, so the raiser must pass
 * everything that a report needs.
 */
namespace RibbonRoom.AnalyticsEvents;

/// <summary>The player's safe contains enough gems to be opened, or is full.</summary>
public record struct GemSafeFilled(PlayerSave PlayerSave) : IPlayerEvent;

public record struct CalendarRewardClaimed(
    string AmountText,
    string RewardName,
    int CheckedInDayCount,
    string RewardSource,
    int WeekIndex,
    bool CanBeDoubledByAdClip,
    bool WasDoubledByAdClip,
    int RewardDay
) : IBusEvent;

public record struct GeneratedTaskConfigLoaded(
    bool IsDefault,
    int ConfigVersion,
    int FirstLevelWithGeneratedTasks,
    int MinSurplusItemsToCreateTask,
    int RequiredItemCountOfSurplusItemTask,
    float GemValueOf100Energy,
    int GlobalTaskResetVersion,
    int GlobalCountdownResetVersion
) : IBusEvent;

public record struct SpecialTaskAccepted(SpecialTaskData SpecialTaskData) : IBusEvent;

public record struct SpecialTaskCompleted(SpecialTaskData SpecialTaskData, DailyRewardData Reward) : IBusEvent;

/// <summary>
/// One type serves both ends of a countdown, and StartOrEndText tells them apart. Neither reason is
/// nullable, so the raiser passes a string for both.
/// </summary>
public record struct TaskSlotCountdownStartedOrEnded(
    string StartOrEndText,
    int CountdownSeconds,
    string StartReason,
    string EndReason,
    int SlotId,
    int PlayerLevel,
    string TaskDifficulty
) : IBusEvent;

/// <summary>
/// Many neighbouring arguments are ints, so two swapped values would still compile; named arguments
/// prevent this.
/// </summary>
public record struct LevelWithGeneratedTasksCompleted(
    string PlayerLevelText,
    int PlayerLevel,
    int RequiredXp,
    int TaskSlotChecksum,
    double DurationSeconds,
    double AverageTaskGemValue,
    int SkillRatingTierForLevelXp,
    int SkillRatingTierForTasks,
    int SkillRatingForLevelXp,
    int SkillRatingForTasks,
    bool IsSkillRatingActive,
    string CompletedAt,
    int SkillRatingChangeFactorOfCompletedLevel,
    int SkillRatingChangeFactorOfNextLevel
) : IBusEvent;

public record struct PlayerLevelCompleted(LevelAnalyticsEntity LevelAnalyticsEntity) : IBusEvent;

/// <summary>
/// The flag gives the direction: true when the spawner left the inventory, false when it went in.
/// </summary>
public record struct SpawnerMovedToOrFromInventory(ItemEntity Item, PlayerSave PlayerSave, bool WasRemovedFromInventory) : IPlayerEvent;

public record struct MakeoverTaskCompleted(
    int TimedEventId,
    int CharacterLevel,
    int TaskNumber,
    string SelectedOption,
    bool IsAdShown,
    string PaymentScreenName
) : IBusEvent;
