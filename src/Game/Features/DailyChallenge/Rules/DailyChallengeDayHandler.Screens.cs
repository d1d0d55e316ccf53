namespace VevazAzovaz.TimedFeatures;

// The party's icon above the board, its lesson, and its one visit at home.
public sealed partial class DailyChallengeDayHandler
    : IFeatureIconHandler,
        ITutorialHandler,
        IEventReceiver<CameraEvent.CameraChangeCompleted>
{
    private bool _isLessonDue = true,
        _isPopupQueued;

    /// <summary>Each kind of day has a main step of its own.</summary>
    public TutorialIndex TutorialIndex => TutorialIndex.Tutorial_138 + (Config.DailyChallengeType - DailyChallengeType.NonProgressive);

    public string TutorialTextTable => Localizer.GetDailyChallengeTable(ID);

    private bool IsEverythingTaught =>
        ((ITutorialHandler)this).IsTutorialCompleted && (Week == null || ((ITutorialHandler)Week).IsTutorialCompleted);

    public string? GetIconView(IconPlace place) =>
        place == IconPlace.TaskStrip && !Entity.IsFinishedCompletely ? nameof(DailyChallengeBoardIcon) : null;

    public List<int> GetSequentialTutorialIndexes() => [2001, 2002, 2003];

    /// <summary>The week goes on from there.</summary>
    public override void OnTutorialFinished() => TeachWeek();

    public void TeachWeek()
    {
        if (Week != null && ((ITutorialHandler)this).IsTutorialCompleted)
            Lessons.Teach(Week);
    }

    public void OnEvent(CameraEvent.CameraChangeCompleted e) => _isLessonDue = true;

    /// <summary>No task counts before the lesson is over. With lessons switched off that is at once.</summary>
    public override void Process()
    {
        if (_isLessonDue && PopupManager.IsGameplayActive && !PopupManager.IsAnyPopupActive() && !Pointer.Blocked)
            GoOnTeaching();
        if (_isPopupQueued || Entity.IsPopupShown || !IsActive || !IsEverythingTaught)
            return;
        _isPopupQueued = true;
        PopupManager.EnqueueDailyChallengeMain(this);
    }

    private void GoOnTeaching()
    {
        _isLessonDue = false;
        if (!((ITutorialHandler)this).IsTutorialCompleted)
            Lessons.Teach(this);
        // The game was closed between the two lessons, and the second one lies in the popup.
        else if (!IsEverythingTaught)
            PopupManager.ShowDailyChallengeMain(this);
    }
}
