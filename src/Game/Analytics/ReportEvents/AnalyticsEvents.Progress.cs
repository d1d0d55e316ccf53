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
        string PlayerLevelText,
        int PlayerLevel,
        int RequiredXp,
        int TaskSlotChecksum,
        double DurationSeconds,
        double AverageTaskGemValue,
        int XpRatingTier,
        int TaskRatingTier,
        int XpSkillRating,
        int TaskSkillRating,
        bool IsActive,
        string CompletedAt,
        int RatingKFactorOfCompletedLevel,
        int RatingKFactorOfNextLevel
    ) : IEvent;

    public record struct MakeoverTaskCompleted(
        int EventIndex,
        int CharacterLevel,
        int TaskNumber,
        string SelectedOption,
        bool IsAdShown,
        string PaymentScreenName
    ) : IEvent;

    public record struct AvatarUnlocked(string CharacterID) : IEvent;

    public record struct AvatarChanged(string SelectedCharacterID) : IEvent;

    public record struct NotificationClicked(ReminderNameData ReminderData) : IEvent;
}
