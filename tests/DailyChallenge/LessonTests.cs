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
        // A Saturday.
        _game.MoveClock(3 * 86400);
        _game.Enrol(7, 138, 139, 140, 141, 142);
        Bench.AlsoRun("DailyChallenge");
        _game.Revisit();
        if (isKilledInEachStep)
            _game.CrashInEveryStep();
        _game.Pupil.PlayUntil(() => Learned == "True True");
        Assert.Equal(Steps, _game.Pupil.Seen.Where(step => step > 2000).Distinct());
        Assert.Empty(_game.GivenUp);
    }
}
