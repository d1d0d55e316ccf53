namespace RibbonRoom;

// The challenge's icon above the board, its tutorial, and its popup, which opens automatically once on the home screen.
public sealed partial class DailyChallengeDayHandler
    : IFeatureWithIcons,
        IAutoPopupHandler,
        IFeatureWithTutorial,
        IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>
{
    private bool _shouldStartPendingTutorials = true;

    /// <summary>
    /// The tutorials of earlier versions. If the player has completed one of them, the current tutorial counts as completed too.
    /// </summary>
    private static readonly TutorialStepId[] LegacyTutorialSteps =
    [
        TutorialStepId.FormerDailyChallenge,
        TutorialStepId.SecondFormerDailyChallenge,
        TutorialStepId.ThirdFormerDailyChallenge,
    ];

    public TutorialStepId TutorialId => (TutorialStepId)Content.MainTutorialIndex;

    public bool IsTutorialCompleted =>
        Player.IsTutorialStepCompleted(TutorialId)
        || (TutorialId == TutorialStepId.DailyChallenge && LegacyTutorialSteps.Any(Player.IsTutorialStepCompleted));

    public string TutorialTextTableName => Localizer.GetDailyChallengeTextTableName(ID);

    private static PlayerSave Player => CurrentGame.Player!;

    private bool AreDayAndWeekTutorialsCompleted =>
        IsTutorialCompleted && (WeekHandler == null || ((IFeatureWithTutorial)WeekHandler).IsTutorialCompleted);

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.TaskStrip && (IsTodaysChallenge || ClaimableRewardCount > 0)
            ? nameof(DailyChallengeTaskStripIcon)
            : null;

    public PopupRequest? GetDuePopupRequest()
    {
        if (SavedDay.IsPopupShown || !IsActive || !AreDayAndWeekTutorialsCompleted)
            return null;
        return PopupRequest.Create<DailyChallengeDayPopup>(PopupPriority.Daily, popup => popup.Initialize(this));
    }

    public List<int> GetTutorialStepNumbers() => Content.SequentialTutorialIndexes;

    /// <summary>The tutorial for the rewards of the week follows the tutorial for the day's challenge.</summary>
    public override void OnTutorialFinished() => StartWeekTutorialIfDue();

    public void StartWeekTutorialIfDue()
    {
        if (WeekHandler == null || !IsTutorialCompleted)
            return;
        if (!WeekHandler.SavedWeek.IsTutorialTriggered)
        {
            WeekHandler.SavedWeek.IsTutorialTriggered = true;
            SavePlayerData();
        }
        Tutorials.StartFeatureTutorial(WeekHandler);
    }

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e)
    {
        _shouldStartPendingTutorials = true;
        var isMainBoardShown = CurrentGame.IsBoardShown && !CurrentGame.IsEventBoardScreenSelected;
        if (isMainBoardShown)
            HasRewardsNotYetSeenOnBoard = false;
    }

    public override void UpdateFeature()
    {
        if (_shouldStartPendingTutorials && IsTodaysChallenge && CurrentGame.IsBoardShown && ScreenIdleCheck.IsScreenIdleWithoutPopup)
            StartPendingTutorials();
    }

    private void StartPendingTutorials()
    {
        _shouldStartPendingTutorials = false;
        if (!IsTutorialCompleted)
            Tutorials.StartFeatureTutorial(this);
        // If the game was closed between the two tutorials, the second one starts when the popup opens.
        else if (!AreDayAndWeekTutorialsCompleted)
            PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(this));
    }
}
