namespace RibbonRoom;

// The icon above the board, the tutorial, and the popup that opens once at home.
public sealed partial class DailyChallengeDayHandler
    : IFeatureIconHandler,
        IPopupHandler,
        ITutorialHandler,
        IEventReceiver<CameraEvents.CameraChangeCompleted>
{
    private bool _isTutorialCheckDue = true;

    /// <summary>
    /// The tutorials of earlier versions, one for each challenge but with the same texts. A player who has completed one of them knows the
    /// current one.
    /// </summary>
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

    public string TutorialTextTable => Localizer.GetDailyChallengeTableName(ID);

    private static BoardEntity Player => CurrentGame.Player!;

    private bool AreTutorialsCompleted => IsTutorialCompleted && (Week == null || ((ITutorialHandler)Week).IsTutorialCompleted);

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.TaskStrip && (IsToday || ClaimableRewardCount > 0) ? nameof(DailyChallengeBoardIcon) : null;

    public PopupRequest? GetDuePopupRequest()
    {
        if (Entity.IsPopupShown || !IsActive || !AreTutorialsCompleted)
            return null;
        return PopupRequest.Create<DailyChallengeDayPopup>(PopupPriority.Daily, popup => popup.Initialize(this));
    }

    public List<int> GetTutorialStepNumbers() => Concept.SequentialTutorialIndexes;

    /// <summary>The tutorial of the week follows that of the day.</summary>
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
        Tutorials.StartFeatureTutorial(Week);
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
            Tutorials.StartFeatureTutorial(this);
        // If the game was closed between the two tutorials, the tutorial of the week starts when the popup opens.
        else if (!AreTutorialsCompleted)
            PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(this));
    }
}
