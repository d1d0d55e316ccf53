namespace RibbonRoom;

// What the event has to say by itself: its announcement, and its start with the lesson.
public sealed partial class BoardWeekHandler : IFeatureIconHandler, IPopupHandler
{
    private static readonly TutorialIndex[] EventLessons =
    [
        TutorialIndex.BoardEventIcon,
        TutorialIndex.BoardEventInfo,
        TutorialIndex.BoardEventPlay,
    ];

    /// <summary>Milliseconds until the running event starts or, once it has, until it ends; 0 while a farewell is due.</summary>
    public long RemainingTime =>
        Over != null || Running is not { } week ? 0
        : Now < week.EventStartUnix ? week.EventStartUnix - Now
        : week.EventFinishUnix() - Now;

    public static void SkipLessons()
    {
        foreach (var lesson in EventLessons.Where(Lessons.IsPending))
            Lessons.Skip(lesson);
    }

    public string? GetIconView(FeatureIconPosition place) => place == FeatureIconPosition.HomeRight && GetShownEventData() != null ? "BoardWeekHomeIcon" : null;

    /// <summary>Teaser and start are each told once, and the lesson until it is learned.</summary>
    public PopupRequest? GetPopup()
    {
        if (Running is not { } week || GetEventData(week.Index) == null)
            return null;
        var (isOpen, turn) = (IsEventPlayable(), Player.GetEventEntity(week.Index)!);
        if (isOpen && Lessons.IsPending(TutorialIndex.BoardEventIcon))
            return CurrentGame.Home?.GetFeatureIcon(ID) is { } icon
                ? new(PopupPriority.Lesson, () => Lessons.Start(TutorialIndex.BoardEventIcon, icon.ButtonRectTransform))
                {
                    Lesson = TutorialIndex.BoardEventIcon,
                }
                : null;
        return (isOpen ? turn.HasSeenStart() : turn.HasSeenTeaser())
            ? null
            : PopupRequest.For<BoardWeekPopup>(PopupPriority.News, popup => popup.Initialize()) with
            {
                Order = 1,
                Key = (week.Index, week.EventStartUnix, isOpen),
            };
    }

    /// <summary>Lessons that were broken off halfway begin again with the first.</summary>
    private static void RestartLessons()
    {
        if (!EventLessons.All(Player.IsTutorialStepCompleted) && EventLessons.Count(Player.RemoveFromCompletedTutorials) > 0)
            SaveBoard();
    }
}
