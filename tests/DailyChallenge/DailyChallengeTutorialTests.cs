using Tests.DiariesTests;
using Tests.TutorialTests;

namespace Tests.DailyChallengeTests;

public sealed class DailyChallengeTutorialTests : IDisposable
{
    private const int SecondsPerDay = 86_400;

    private const int ChallengeOnStripStep = (int)TutorialStepId.ChallengeOnStrip,
        ChallengeTasksStep = (int)TutorialStepId.ChallengeTasks,
        ChallengeInfoButtonStep = (int)TutorialStepId.ChallengeInfoButton,
        WeekRewardsStep = (int)TutorialStepId.WeekPrizes,
        WeekInfoButtonStep = (int)TutorialStepId.WeekInfoButton;

    private readonly TutorialGame _game = new();

    private bool AreTutorialsCompleted =>
        _game.Player.AreTutorialStepsCompleted([(int)TutorialStepId.DailyChallenge, (int)TutorialStepId.WeeklyChallenge]);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheTutorialLeadsFromTheTaskStripThroughTheDayAndTheWeek()
    {
        StartOnASaturday();
        SnapshotRecorder? diary = null;
        _game.Follower.StepOpened += step => (diary ??= new(_game)).AddEntry($"{(TutorialStepId)step}");
        _game.Follower.PlayUntil(() => AreTutorialsCompleted);
        diary!.CompareWithRecordedSnapshot("lesson party");
        AssertAllStepsWereSeenInOrder();
    }

    [Fact]
    public void TheTutorialIsCompletedEvenIfTheGameCrashesInEachStep()
    {
        StartOnASaturday();
        _game.CrashInEveryStep();
        _game.Follower.PlayUntil(() => AreTutorialsCompleted);
        AssertAllStepsWereSeenInOrder();
    }

    [Theory]
    [InlineData(ChallengeTasksStep)]
    [InlineData(WeekRewardsStep)]
    public void TheTutorialEndsWhenItsDayEnds(int step)
    {
        StartOnASaturday();
        var reports = new RecordedEvents<ReportEvents.TutorialChanged>();
        _game.Follower.PlayUntilStep(step);
        _game.ShiftClock(SecondsPerDay);
        _game.RunFor(2);

        Assert.Equal(0, _game.OpenStepNumber);
        Assert.Equal(0, (int)TutorialController.Instance.SequenceMainStep);
        Assert.Equal([true, false], reports.Where(e => e.Reason == $"tutorial_{step}").Select(e => e.IsTutorialActive));
    }

    [Fact]
    public void ACancelledTutorialStartsAgainAtTheNextVisitOfTheBoard()
    {
        StartOnASaturday();
        _game.Follower.PlayUntilStep(ChallengeOnStripStep);
        TutorialController.Instance.CancelSequence();
        _game.RunFor(2);
        Assert.Equal(0, _game.OpenStepNumber);
        _game.Tap("HomeButton");
        _game.RunFor(2);
        _game.GoToBoard();
        _game.RunUntil(() => _game.OpenStepNumber == ChallengeOnStripStep);
    }

    /// <summary>A headless game starts on a Wednesday.</summary>
    private void StartOnASaturday()
    {
        _game.ShiftClock(3 * SecondsPerDay);
        _game.StartWithTutorials(
            7,
            (int)TutorialStepId.DailyChallenge,
            (int)TutorialStepId.FormerDailyChallenge,
            (int)TutorialStepId.SecondFormerDailyChallenge,
            (int)TutorialStepId.ThirdFormerDailyChallenge,
            (int)TutorialStepId.WeeklyChallenge
        );
        HeadlessEngine.EnableFeatures("DailyChallenge");
        _game.RestartOnBoard();
    }

    private void AssertAllStepsWereSeenInOrder()
    {
        Assert.Equal(
            [ChallengeOnStripStep, ChallengeTasksStep, ChallengeInfoButtonStep, WeekRewardsStep, WeekInfoButtonStep],
            _game.Follower.SeenSteps.Where(step => step >= ChallengeOnStripStep).Distinct()
        );
        Assert.Empty(_game.CancelledStepMessages);
    }
}
