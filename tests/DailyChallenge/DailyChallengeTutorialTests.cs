/*
 * Plays the daily challenge's tutorials in a test game and checks the order of their steps,
 * recovery from crashes, the end of the day and a new start after cancelling. Each test first
 * calls StartGameBeforeChallengeTutorials, which leaves the game on the board with the feature
 * enabled, and then lets the auto player run up to a step or a condition. The two complete
 * play-throughs end with the same check of the order. xUnit builds a new instance for each test
 * case, so the tests do not share _game.
 */
using Tests.DiariesTests;
using Tests.TutorialTests;

namespace Tests.DailyChallengeTests;

public sealed class DailyChallengeTutorialTests : IDisposable
{
    private const int SecondsPerDay = 86_400;

    private const int NoTutorialStep = 0,
        TaskStripIconStep = (int)TutorialStepId.ChallengeOnStrip,
        ChallengeTasksStep = (int)TutorialStepId.ChallengeTasks,
        ChallengeInfoButtonStep = (int)TutorialStepId.ChallengeInfoButton,
        WeekRewardsStep = (int)TutorialStepId.WeekPrizes,
        WeekInfoButtonStep = (int)TutorialStepId.WeekInfoButton;

    private readonly TutorialTestGame _game = new();

    private bool AreChallengeTutorialsCompleted =>
        _game.Player.AreTutorialStepsCompleted([(int)TutorialStepId.DailyChallenge, (int)TutorialStepId.WeeklyChallenge]);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheTutorialLeadsFromTheTaskStripThroughTheDayAndTheWeek()
    {
        StartGameBeforeChallengeTutorials();
        SnapshotRecorder? recorder = null;
        // The recorder is created when the first step opens, so nothing earlier enters the
        // snapshot. If no step opens it stays null and the comparison throws.
        _game.AutoPlayer.StepOpened += step => (recorder ??= new(_game)).AddEntry($"{(TutorialStepId)step}");
        _game.AutoPlayer.PlayUntil(() => AreChallengeTutorialsCompleted);
        const string SnapshotOfChallengeTutorials = "lesson party";
        recorder!.CompareWithRecordedSnapshot(SnapshotOfChallengeTutorials);
        AssertAllStepsWereSeenInOrder();
    }

    [Fact]
    public void TheTutorialIsCompletedEvenIfTheGameCrashesInEachStep()
    {
        StartGameBeforeChallengeTutorials();
        _game.CrashInEveryStep();
        _game.AutoPlayer.PlayUntil(() => AreChallengeTutorialsCompleted);
        AssertAllStepsWereSeenInOrder();
    }

    [Theory]
    [InlineData(ChallengeTasksStep)]
    [InlineData(WeekRewardsStep)]
    public void TheTutorialEndsWhenItsDayEnds(int step)
    {
        StartGameBeforeChallengeTutorials();
        // Listening has to begin before the step is reached, or the report of its start, the
        // expected true, would be missed.
        var reports = new RecordedBusEvents<AnalyticsEvents.TutorialStartedOrFinished>();
        _game.AutoPlayer.PlayUntilStep(step);
        _game.ShiftClock(SecondsPerDay);
        _game.RunFor(2);

        Assert.Equal(NoTutorialStep, _game.ActiveStepNumber);
        Assert.Equal(NoTutorialStep, (int)Tutorials.ActiveFeatureTutorialId);
        Assert.Equal([true, false], reports.Where(e => e.Reason == $"tutorial_{step}").Select(e => e.IsTutorialActive));
    }

    [Fact]
    public void ACanceledTutorialStartsAgainAtTheNextVisitOfTheBoard()
    {
        StartGameBeforeChallengeTutorials();
        _game.AutoPlayer.PlayUntilStep(TaskStripIconStep);
        Tutorials.CancelFeatureTutorial();
        _game.RunFor(2);
        Assert.Equal(NoTutorialStep, _game.ActiveStepNumber);
        // Going home first makes GoToBoard a new visit, which is what brings the cancelled
        // tutorial back.
        _game.Tap("HomeButton");
        _game.RunFor(2);
        _game.GoToBoard();
        _game.RunUntil(() => _game.ActiveStepNumber == TaskStripIconStep);
    }

    /// <summary>The recorded snapshot shows the challenge of a Saturday.</summary>
    private void StartGameBeforeChallengeTutorials()
    {
        const int DaysFromWednesdayToSaturday = 3;
        _game.ShiftClock(DaysFromWednesdayToSaturday * SecondsPerDay);
        _game.StartWithTutorials(
            7,
            (int)TutorialStepId.DailyChallenge,
            (int)TutorialStepId.FormerDailyChallenge,
            (int)TutorialStepId.SecondFormerDailyChallenge,
            (int)TutorialStepId.ThirdFormerDailyChallenge,
            (int)TutorialStepId.WeeklyChallenge
        );
        HeadlessGame.EnableGameFeatures("DailyChallenge");
        _game.RestartOnBoard();
    }

    private void AssertAllStepsWereSeenInOrder()
    {
        // Lower step numbers are dropped, and Distinct keeps the first sighting of each step, so
        // one that is seen again after a crash does not disturb the order.
        Assert.Equal(
            [TaskStripIconStep, ChallengeTasksStep, ChallengeInfoButtonStep, WeekRewardsStep, WeekInfoButtonStep],
            _game.AutoPlayer.SeenStepNumbers.Where(step => step >= TaskStripIconStep).Distinct()
        );
        Assert.Empty(_game.SkippedStepMessages);
    }
}
