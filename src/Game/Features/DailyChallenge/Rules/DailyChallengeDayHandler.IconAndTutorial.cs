namespace RibbonRoom;

// The party's icon above the board, its lesson, and its one visit at home.
public sealed partial class DailyChallengeDayHandler
    : IFeatureIconHandler,
        IPopupHandler,
        ITutorialHandler,
        IEventReceiver<CameraEvents.CameraChangeCompleted>
{
    private bool _isTutorialCheckDue = true;

    /// <summary>Every party once had a lesson of its own, with the same words. Whoever knows one of them knows them all.</summary>
    private static readonly TutorialStepId[] FormerTutorials =
    [
        TutorialStepId.FormerDailyChallenge,
        TutorialStepId.SecondFormerDailyChallenge,
        TutorialStepId.ThirdFormerDailyChallenge,
    ];

    public TutorialStepId MainTutorialStep => (TutorialStepId)Concept.MainTutorialIndex;

    public bool IsTutorialCompleted =>
        Player.IsTutorialStepCompleted(MainTutorialStep)
        || (MainTutorialStep == TutorialStepId.DailyChallenge && FormerTutorials.Any(Player.IsTutorialStepCompleted));

    public string TutorialTextTable => Localizer.GetDailyChallengeTable(ID);

    private static BoardEntity Player => CurrentGame.Player!;

    private bool AreTutorialsCompleted => IsTutorialCompleted && (Week == null || ((ITutorialHandler)Week).IsTutorialCompleted);

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.TaskStrip && (IsToday || ClaimableRewardCount > 0) ? nameof(DailyChallengeBoardIcon) : null;

    public PopupRequest? GetDuePopup()
    {
        if (Entity.IsPopupShown || !IsActive || !AreTutorialsCompleted)
            return null;
        return PopupRequest.Create<DailyChallengeDayPopup>(PopupPriority.Daily, popup => popup.Initialize(this));
    }

    public List<int> GetTutorialStepNumbers() => Concept.SequentialTutorialIndexes;

    /// <summary>The week goes on from there.</summary>
    public override void OnTutorialFinished() => StartWeekTutorialIfDue();

    public void StartWeekTutorialIfDue()
    {
        if (Week == null || !IsTutorialCompleted)
            return;
        if (!Week.Entity.IsTutorialTriggered)
        {
            Week.Entity.IsTutorialTriggered = true;
            SaveBoard();
        }
        Lessons.StartFeatureTutorial(Week);
    }

    public void OnEvent(CameraEvents.CameraChangeCompleted e)
    {
        _isTutorialCheckDue = true;
        var isMainBoardShown = CurrentGame.IsBoardShown && !CurrentGame.IsEventBoardScreenSelected;
        if (isMainBoardShown)
            HasUnusedBoardRewards = false;
    }

    public override void UpdateFeature()
    {
        if (_isTutorialCheckDue && IsToday && CurrentGame.IsBoardShown && PlayerActivity.IsIdleWithoutPopup)
            ContinueTutorials();
    }

    private void ContinueTutorials()
    {
        _isTutorialCheckDue = false;
        if (!IsTutorialCompleted)
            Lessons.StartFeatureTutorial(this);
        // The game was closed between the two lessons, and the second one lies in the popup.
        else if (!AreTutorialsCompleted)
            PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(this));
    }
}
