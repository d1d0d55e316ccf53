namespace RibbonRoom;

// What the event has to say by itself: its announcement, and its start with the lesson.
public sealed partial class BoardWeekHandler : IFeatureIconHandler, IPopupHandler
{
    private static readonly TutorialStepId[] EventTutorialSteps =
    [
        TutorialStepId.BoardEventIcon,
        TutorialStepId.BoardEventInfo,
        TutorialStepId.BoardEventPlay,
    ];

    /// <summary>Milliseconds until the running event starts or, once it has, until it ends; 0 while a farewell is due.</summary>
    public long RemainingTime =>
        FinishedEventRun != null || RunningWeek is not { } week ? 0
        : NowMs < week.EventStartUnix ? week.EventStartUnix - NowMs
        : week.GetEventEndUnixMs() - NowMs;

    public static void SkipTutorials()
    {
        foreach (var lesson in EventTutorialSteps.Where(Lessons.IsPending))
            Lessons.MarkCompleted(lesson);
    }

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.HomeRight && GetShownEventData() != null ? "BoardWeekHomeIcon" : null;

    /// <summary>Teaser and start are each told once, and the lesson until it is learned.</summary>
    public PopupRequest? GetDuePopup()
    {
        if (RunningWeek is not { } week || GetEventData(week.Index) == null)
            return null;
        var (isOpen, turn) = (IsEventPlayable(), Player.GetEventEntity(week.Index)!);
        if (isOpen && Lessons.IsPending(TutorialStepId.BoardEventIcon))
            return CurrentGame.Home?.FindFeatureIcon(ID) is { } icon
                ? new(PopupPriority.Lesson, () => Lessons.RequestStep(TutorialStepId.BoardEventIcon, icon.ButtonNode))
                {
                    Tutorial = TutorialStepId.BoardEventIcon,
                }
                : null;
        return (isOpen ? turn.HasSeenStart() : turn.HasSeenTeaser())
            ? null
            : PopupRequest.Create<BoardWeekPopup>(PopupPriority.News, popup => popup.Initialize()) with
            {
                OrderWithinPriority = 1,
                PopupKey = (week.Index, week.EventStartUnix, isOpen),
            };
    }

    /// <summary>Lessons that were broken off halfway begin again with the first.</summary>
    private static void RestartUnfinishedTutorials()
    {
        if (!EventTutorialSteps.All(Player.IsTutorialStepCompleted) && EventTutorialSteps.Count(Player.ResetTutorialStep) > 0)
            SaveBoard();
    }
}
