/*
 * Reports an ended season as an event run and, when its end popup is due, marks the saved season
 * as finished before opening the popup that fits what is left to claim.
 */
namespace RibbonRoom;

// The end of a season. Its popups grant the remaining rewards while they show them.
public sealed partial class SeasonPassHandler : IEventRunHandler
{
    public EventRun EventRun =>
        CurrentSeason is { HasSeasonEnded: true } season ? new(0, HasPlayerJoined: true, season.SavedSeasonProgress.Removed) : default;

    public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected && !CurrentGame.IsBoardShown;

    public void ShowEndPopup(GrantedRewards remainingRewards)
    {
        MarkSeasonAsFinished(CurrentSeason!.SavedSeasonProgress);
        OpenTrackOrSeasonEndPopup();
    }

    private static void MarkSeasonAsFinished(SavedSeasonEntity savedSeason)
    {
        // Only the first call raises the event, completes the tutorial step and saves.
        if (savedSeason.IsFinished)
            return;
        savedSeason.IsFinished = true;
        EventBus<HomeScreenEvents.ActiveSeasonChanged>.Raise(new());
        Tutorials.NotifyOfStepActionDone(TutorialStepId.SeasonIcon);
        SavePlayerData();
    }
}
