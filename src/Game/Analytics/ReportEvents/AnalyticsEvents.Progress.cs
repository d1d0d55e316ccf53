// Events about levels, tutorials, makeovers, notifications and the profile.
namespace RibbonRoom.AnalyticsEvents;

/// <summary>
/// One event covers both ends of a tutorial, told apart by IsTutorialActive. Only that flag is
/// required; PlayerSave may be null, so a consumer has to check it before use.
/// </summary>
public record struct TutorialStartedOrFinished(
    bool IsTutorialActive,
    string Reason = "",
    PlayerSave? PlayerSave = null,
    string FeatureName = ""
) : IBusEvent;

public record struct AvatarUnlocked(string CharacterID) : IBusEvent;

public record struct AvatarChanged(string SelectedCharacterID) : IBusEvent;

public record struct NotificationClicked(ReminderNameData ReminderData) : IBusEvent;
