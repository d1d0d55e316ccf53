/*
 * Takes a small feature, Pebbles, through its lesson from the request to the last step, with
 * School as the game and its Pupil as the player who follows the steps. In each test the content
 * is written first, then the game starts, the handler is started and the lesson is requested. A
 * lesson number of 0 means that no step is open, which is how the tests see that a request is
 * still waiting. Going home or an award then sets it off.
 */
using Tests.EngineTests;
using Tests.TutorialTests;

namespace Tests.FeaturesTests;

public sealed class LessonSeamTests
{
    [Fact]
    public void AFeatureTeachesItselfStepByStep()
    {
        using var content = new ContentCopy();
        Pebbles.WriteContent(content);
        using var game = new School().Enrol(9, 136);
        var pebbles = new Pebbles { IconPlaces = { FeatureIconPosition.HomeLeft } };
        game.Master.MasterFeatureHandler.StartHandler(pebbles);
        List<string> said = [];
        // Each opened step adds one entry, an empty one if it has no text box config, so places in
        // this list match the order of steps.
        game.Pupil.StepOpened += _ => said.Add(game.Guide.TextBox.Config == null ? "" : game.Guide.TextBox.HeroineText.Text);

        Lessons.StartFeatureTutorial(pebbles);
        game.RunFor(3);
        // A repeated request while the first is waiting must not lead to a second run; TimesTaught
        // is expected to be 1 at the end.
        Lessons.StartFeatureTutorial(pebbles);
        Assert.Equal(0, game.Lesson);
        game.Tap("HomeButton");
        game.RunUntil(() => game.Lesson != 0);
        game.Pupil.FollowTutorial();

        // Only the last three steps are compared, so steps seen before them do not matter.
        Assert.Equal([1001, 1002, 1003], game.Pupil.SeenSteps.TakeLast(3));
        // With 1001, 1002 and 1003 as the last steps, the second entry from the end is the text of
        // 1002.
        Assert.Equal("Pebbles! Round ones, mostly.", said[^2]);
        Assert.Equal(1, pebbles.TimesTaught);
        Assert.True(game.Player.IsTutorialStepCompleted(136));
        Assert.Empty(game.GivenUp);
        Lessons.StartFeatureTutorial(pebbles);
        Assert.False(TutorialController.Instance.TutorialSequence.IsActive);
    }

    /// <summary>Reports never leave a feature's step open.</summary>
    [Fact]
    public void AFeatureThatEndsItsLessonEarlyIsToldInFull()
    {
        using var content = new ContentCopy();
        Pebbles.WriteContent(content);
        using var game = new School().Enrol(9, 136);
        var pebbles = new Pebbles { IconPlaces = { FeatureIconPosition.HomeLeft } };
        game.Master.MasterFeatureHandler.StartHandler(pebbles);
        Lessons.StartFeatureTutorial(pebbles);
        game.RunFor(3);
        // Listening begins only now, so the expected list starts with the opening of step 1001 and
        // not with anything reported during the wait.
        var reports = new Heard<ReportEvents.TutorialChanged>();
        game.Tap("HomeButton");
        game.RunUntil(() => game.Lesson == 1001);
        TutorialController.Instance.SkipSequence();
        // False stands for an end: step 1001 is closed before tutorial 136 is.
        Assert.Equal(
            ["tutorial_1001 True", "tutorial_1001 False", "tutorial_136 False"],
            reports.Select(report => $"{report.Reason} {report.IsTutorialActive}")
        );
    }

    [Fact]
    public void ItsItemIsTaughtFromTheRewardsToTheBoard()
    {
        using var content = new ContentCopy();
        Pebbles.WriteContent(content);
        using var game = new School().Enrol(9, 136, 137);
        var pebbles = new Pebbles { Steps = [1004, 1005, 1006] };
        // Another still waits for her to come home, and lets it go first.
        var other = new Pebbles { ID = FeatureIDs.GuessWho, MainTutorialStep = TutorialStepId.GuessWho };
        game.Master.MasterFeatureHandler.StartHandler(other);
        game.Master.MasterFeatureHandler.StartHandler(pebbles);
        // This request goes first on purpose, so that the lesson under test has to get past one
        // that is already waiting.
        Lessons.StartFeatureTutorial(other);
        game.RunFor(1);
        Lessons.StartFeatureTutorial(pebbles);
        game.RunFor(1);
        Assert.Equal(0, game.Lesson);

        // Until this award the lesson number stays 0; afterwards step 1004 can open, without a
        // visit home.
        game.Award(9001);
        game.Pupil.FollowTutorial();
        Assert.Equal([1004, 1005, 1006], game.Pupil.SeenSteps.TakeLast(3));
        // Comparing both counts as a pair shows in one failure message whether the wrong lesson
        // was taught.
        Assert.Equal((1, 0), (pebbles.TimesTaught, other.TimesTaught));
        Assert.Empty(game.GivenUp);
    }
}
