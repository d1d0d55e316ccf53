using Tests.DiariesTests;
using Tests.TutorialTests;

namespace Tests.DailyChallengeTests;

public sealed class LessonTests : IDisposable
{
    private static readonly int[] Steps = [2001, 2002, 2003, 2100, 2101];

    private readonly School _game = new();

    private string Learned => string.Join(' ', new[] { 138, 142 }.Select(step => _game.Player.IsTutorialStepCompleted(step)));

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AtLevelSevenThePlayerIsLedFromTheStripThroughDayAndWeek(bool isKilledInEachStep)
    {
        BeginOnASaturday();
        Diary? diary = null;
        if (isKilledInEachStep)
            _game.CrashInEveryStep();
        else
            _game.Pupil.OnStep += step => (diary ??= new(_game)).Write($"{(TutorialIndex)step}");
        _game.Pupil.PlayUntil(() => Learned == "True True");
        diary?.Compare("lesson party");
        Assert.Equal(Steps, _game.Pupil.Seen.Where(step => step > 2000).Distinct());
        Assert.Empty(_game.GivenUp);
    }

    [Theory]
    [InlineData(2002)]
    [InlineData(2100)]
    public void WhatADayAskedForIsNotExplainedAfterItsEnd(int step)
    {
        BeginOnASaturday();
        var reports = new Heard<ReportEvent.TutorialStatusChange>();
        _game.Pupil.FollowUntil(step);
        _game.MoveClock(86400);
        _game.Step(2);

        Assert.Equal((0, 0), (_game.Lesson, (int)TutorialController.Instance.SequentialMainIndex));
        Assert.Equal([true, false], reports.Where(e => e.Trigger == $"tutorial_{step}").Select(e => e.TutorialActive));
    }

    [Fact]
    public void ALessonThatWasBrokenOffComesBackWithTheNextVisitOfTheBoard()
    {
        BeginOnASaturday();
        _game.Pupil.FollowUntil(2001);
        TutorialController.Instance.BreakOffSequence();
        _game.Step(2);
        Assert.Equal(0, _game.Lesson);
        _game.Tap("HomeButton");
        _game.Step(2);
        _game.GoToBoard();
        _game.StepUntil(() => _game.Lesson == 2001);
    }

    private void BeginOnASaturday()
    {
        _game.MoveClock(3 * 86400);
        _game.Enrol(7, 138, 139, 140, 141, 142);
        HeadlessEngine.AlsoRun("DailyChallenge");
        _game.Revisit();
    }
}
