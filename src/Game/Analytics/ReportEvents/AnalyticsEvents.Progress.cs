namespace RibbonRoom;

// Events about levels, tutorials, makeovers and the profile.
public static partial class AnalyticsEvents
{
    public record struct TutorialStartedOrFinished(
        bool IsTutorialActive,
        string Reason = "",
        PlayerSave? PlayerSave = null,
        string FeatureName = ""
    ) : IEvent;

    public record struct PlayerLevelCompleted(LevelAnalyticsEntity LevelAnalyticsEntity) : IEvent;

    public record struct LevelWithGeneratedTasksCompleted(
        string Id,
        int Level,
        int LevelXp,
        int TaskVersion,
        double DurationSeconds,
        double AverageTaskGemValue,
        int XpTier,
        int TaskTier,
        int XpRating,
        int TaskRating,
        bool IsActive,
        string CompletedAt,
        int CurrentLevelKFactor,
        int NextLevelKFactor
    ) : IEvent;

    public record struct MakeoverTaskCompleted(
        int EventIndex,
        int MetaLevel,
        int TaskNo,
        string SelectedOption,
        bool IsAdShown,
        string Reason
    ) : IEvent;

    public record struct AvatarUnlocked(string CharacterID) : IEvent;

    public record struct AvatarChanged(string SelectedCharacterID) : IEvent;

    public record struct NotificationClicked(ReminderNameData ReminderData) : IEvent;
}
