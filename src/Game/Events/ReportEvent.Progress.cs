/*
 * Adds the messages about tutorials, levels, makeovers and the profile to the partial class
 * ReportEvent. They range from a single id to a long row of figures. The raiser has to gather
 * those figures first.
 */
namespace RibbonRoom;

// Levels, lessons, makeovers and the profile.
public static partial class ReportEvent
{
    /// <summary>
    /// BoardEntity is null unless passed and has to be tested.
    /// </summary>
    public record struct TutorialStatusChange(
        bool TutorialActive,
        string Trigger = "",
        BoardEntity? BoardEntity = null,
        string FeatureName = ""
    ) : IEvent;

    public record struct DefaultBoardLevelComplete(LevelAnalyticsEntity LevelAnalyticsEntity) : IEvent;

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

    /// <summary>
    /// EventIndex, MetaLevel and TaskNo are adjacent integers, so a swapped pair compiles
    /// unnoticed.
    /// </summary>
    public record struct MetaTaskCompletion(int EventIndex, int MetaLevel, int TaskNo, string Selection, bool IsAdShown, string Trigger)
        : IEvent;

    public record struct ProfilePictureIconUpdate(string UpdatedCharacterID) : IEvent;

    public record struct ProfilePictureChange(string SelectedCharacterID) : IEvent;

    public record struct NotificationClick(NotificationIntentData IntentData) : IEvent;
}
