/*
 * Picks at most one popup for the running event: the icon tutorial while the event is playable and
 * that step is pending, otherwise the start popup or the teaser if it was not seen yet.
 * GetDuePopupRequest only builds the request and marks nothing as seen. If the event's theme is
 * missing, it requests nothing.
 */
namespace RibbonRoom;

// Automatically opens the event's teaser and, when the event starts, the start popup with the tutorial.
public sealed partial class BoardWeekHandler : IFeatureWithIcons, IAutoPopupHandler
{
    private static readonly TutorialStepId[] EventTutorialSteps =
    [
        TutorialStepId.BoardEventIcon,
        TutorialStepId.BoardEventInfo,
        TutorialStepId.BoardEventPlay,
    ];

    /// <summary>The milliseconds until the running event starts or ends; 0 while an end popup is due.</summary>
    public long MsUntilEventStartsOrEnds
    {
        get
        {
            if (FinishedRunAwaitingEndPopup != null || RunningWeekConfig is not { } week)
                return 0;
            var now = NowMs;
            return now < week.EventStartUnix ? week.EventStartUnix - now : week.GetEventEndUnixMs() - now;
        }
    }

    public static void SkipEventTutorials()
    {
        foreach (var step in EventTutorialSteps.Where(Tutorials.IsStepPending))
            Tutorials.MarkStepCompleted(step);
    }

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.HomeRight && GetShownEventTheme() != null ? "BoardWeekHomeIcon" : null;

    public PopupRequest? GetDuePopupRequest()
    {
        var week = RunningWeekConfig;
        if (week == null || GetEventTheme(week.Index) == null)
            return null;
        var isPlayable = IsEventPlayable();
        if (isPlayable && Tutorials.IsStepPending(TutorialStepId.BoardEventIcon))
        {
            // Without an icon to point at, nothing is requested, not even the start popup. The
            // step stays pending, so a later call tries again.
            var icon = CurrentGame.HomeUI?.Icons.FindFeatureIcon(ID);
            return icon == null ? null : PopupRequest.CreateForIconTutorial(TutorialStepId.BoardEventIcon, icon.ButtonNode);
        }

        // Not null here, because RunningWeekConfig skips weeks without a saved event run.
        var eventRun = Player.FindBoardWeekEntity(week.Index)!;
        var isAnnounced = isPlayable ? eventRun.HasSeenStartPopup() : eventRun.HasSeenTeaserPopup();
        if (isAnnounced)
            return null;
        // The key contains isPlayable, so the teaser and the start popup of the same run have
        // different keys.
        return PopupRequest.Create<BoardWeekPopup>(PopupPriority.News, popup => popup.Initialize()) with
        {
            OrderWithinPriority = 1,
            PopupKey = (week.Index, week.EventStartUnix, isPlayable),
        };
    }

    private static void RestartUnfinishedEventTutorials()
    {
        if (EventTutorialSteps.All(Player.IsTutorialStepCompleted))
            return;
        // Count resets all the steps, while Any would stop at the first one that succeeds.
        var resetCount = EventTutorialSteps.Count(Player.ResetTutorialStep);
        if (resetCount > 0)
            SavePlayerData();
    }
}
