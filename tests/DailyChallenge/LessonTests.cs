/*
 * Plays the tutorial of the daily challenge with a simulated pupil on a fresh School for each
 * test. BeginOnASaturday sets clock, level and feature first; then the pupil plays until a
 * condition or a step is reached. The tests then check which steps were seen, what was reported
 * and whether the lesson ended or came back.
 */
using Tests.DiariesTests;
using Tests.TutorialTests;

namespace Tests.DailyChallengeTests;

public sealed class LessonTests : IDisposable
{
    private static readonly int[] Steps = [2001, 2002, 2003, 2100, 2101];

    private readonly School _game = new();

    /// <summary>
    /// Reads "True True" only when both steps are completed, so it serves as the end condition of
    /// the whole lesson.
    /// </summary>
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
            _game.Pupil.StepOpened += step => (diary ??= new(_game)).Write($"{(TutorialStepId)step}");
        _game.Pupil.PlayUntil(() => Learned == "True True");
        diary?.Compare("lesson party");
        // A step may be seen again after a crash; Distinct keeps first sightings in order, so
        // 2001, 2001, 2002 counts as 2001, 2002.
        Assert.Equal(Steps, _game.Pupil.SeenSteps.Where(step => step > 2000).Distinct());
        Assert.Empty(_game.GivenUp);
    }

    [Theory]
    [InlineData(2002)]
    [InlineData(2100)]
    public void WhatADayAskedForIsNotExplainedAfterItsEnd(int step)
    {
        BeginOnASaturday();
        var reports = new Heard<ReportEvents.TutorialChanged>();
        _game.Pupil.PlayUntilStep(step);
        // 86400 seconds are one day, so the day that the step explained is over.
        _game.ShiftClock(86400);
        _game.RunFor(2);

        Assert.Equal((0, 0), (_game.Lesson, (int)TutorialController.Instance.SequenceMainStep));
        Assert.Equal([true, false], reports.Where(e => e.Reason == $"tutorial_{step}").Select(e => e.IsTutorialActive));
    }

    [Fact]
    public void ALessonThatWasBrokenOffComesBackWithTheNextVisitOfTheBoard()
    {
        BeginOnASaturday();
        _game.Pupil.PlayUntilStep(2001);
        TutorialController.Instance.CancelSequence();
        _game.RunFor(2);
        Assert.Equal(0, _game.Lesson);
        _game.Tap("HomeButton");
        _game.RunFor(2);
        _game.GoToBoard();
        _game.RunUntil(() => _game.Lesson == 2001);
    }

    private void BeginOnASaturday()
    {
        _game.ShiftClock(3 * 86400);
        _game.Enrol(7, 138, 139, 140, 141, 142);
        HeadlessEngine.EnableFeatures("DailyChallenge");
        _game.Revisit();
    }
}
