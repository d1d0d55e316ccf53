namespace RibbonRoom;

// The party's icon above the board, its lesson, and its one visit at home.
public sealed partial class DailyChallengeDayHandler
    : IFeatureIconHandler,
        IPopupHandler,
        ITutorialHandler,
        IEventReceiver<CameraEvent.CameraChangeCompleted>
{
    private bool _isLessonDue = true;

    /// <summary>Every party once had a lesson of its own, with the same words. Whoever knows one of them knows them all.</summary>
    private static readonly TutorialIndex[] FormerLessons =
    [
        TutorialIndex.FormerDailyChallenge,
        TutorialIndex.SecondFormerDailyChallenge,
        TutorialIndex.ThirdFormerDailyChallenge,
    ];

    public TutorialIndex TutorialIndex => (TutorialIndex)Concept.MainTutorialIndex;

    public bool IsTutorialCompleted =>
        Player.IsTutorialStepCompleted(TutorialIndex)
        || (TutorialIndex == TutorialIndex.DailyChallenge && FormerLessons.Any(Player.IsTutorialStepCompleted));

    public string TutorialTextTable => Localizer.GetDailyChallengeTable(ID);

    private static BoardEntity Player => CurrentGame.Player!;

    private bool IsEverythingTaught => IsTutorialCompleted && (Week == null || ((ITutorialHandler)Week).IsTutorialCompleted);

    public string? GetIconView(FeatureIconPosition place) =>
        place == FeatureIconPosition.TaskStrip && (IsToday || ClaimableCount > 0) ? nameof(DailyChallengeBoardIcon) : null;

    public PopupRequest? GetPopup() =>
        !Entity.IsPopupShown && IsActive && IsEverythingTaught
            ? PopupRequest.For<DailyChallengeDayPopup>(PopupPriority.Daily, popup => popup.Initialize(this))
            : null;

    public List<int> GetSequentialTutorialIndexes() => Concept.SequentialTutorialIndexes;

    /// <summary>The week goes on from there.</summary>
    public override void OnTutorialFinished() => TeachWeek();

    public void TeachWeek()
    {
        if (Week == null || !IsTutorialCompleted)
            return;
        if (!Week.Entity.IsTutorialTriggered)
            SaveBoard();
        Week.Entity.IsTutorialTriggered = true;
        Lessons.Teach(Week);
    }

    public void OnEvent(CameraEvent.CameraChangeCompleted e)
    {
        _isLessonDue = true;
        IsAwaitedOnBoard &= !CurrentGame.IsBoardShown || CurrentGame.IsEventScreen;
    }

    public override void Process()
    {
        if (_isLessonDue && IsToday && CurrentGame.IsBoardShown && PlayerActivity.IsFree)
            GoOnTeaching();
    }

    private void GoOnTeaching()
    {
        _isLessonDue = false;
        if (!IsTutorialCompleted)
            Lessons.Teach(this);
        // The game was closed between the two lessons, and the second one lies in the popup.
        else if (!IsEverythingTaught)
            PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(this));
    }
}
