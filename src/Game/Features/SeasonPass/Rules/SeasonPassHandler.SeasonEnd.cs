/*
 * Presents the current season as an event run once it is over; until then, or without a season,
 * EventRun is default. Claiming just marks the season as finished and returns no rewards, and
 * ShowEndPopup ignores its argument and lets OpenSeasonPopup choose the popup.
 */
namespace RibbonRoom;

// The end of a season. Its popups grant the remaining rewards while they show them.
public sealed partial class SeasonPassHandler : IEventRunHandler
{
    public EventRun EventRun =>
        CurrentGame.Season is { IsOver: true } season ? new(0, IsJoined: true, season.SavedProgress.Removed) : default;

    public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected && !CurrentGame.IsBoardShown;

    public GrantedRewards ClaimRemainingRewards()
    {
        MarkSeasonAsFinished(CurrentGame.Season!.SavedProgress);
        return new([]);
    }

    public void ShowEndPopup(GrantedRewards remainingRewards) => OpenSeasonPopup();

    private static void MarkSeasonAsFinished(SeasonPassItemEntity savedSeason)
    {
        // A second call for the same season stops here, without another event or save.
        if (savedSeason.IsFinished)
            return;
        savedSeason.IsFinished = true;
        EventBus<MetaEvents.ActiveSeasonChanged>.Raise(new());
        if (TutorialController.Instance.ActiveTutorialStepId == TutorialStepId.SeasonIcon)
            Tutorials.NotifyStepDone(TutorialStepId.SeasonIcon);
        SaveBoard();
    }
}
