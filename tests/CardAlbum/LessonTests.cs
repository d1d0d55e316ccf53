using Tests.TutorialTests;

namespace Tests.CardAlbumTests;

public sealed class LessonTests
{
    [Fact]
    public void The_first_book_is_opened_step_by_step_and_a_crash_begins_the_lesson_again()
    {
        using var game = new School();
        Bench.AlsoRun("CardAlbum");
        game.CrashInEveryStep();
        game.Enrol(10, 143);
        Assert.Equal([3001, 3002, 3001, 3002, 3003, 3001, 3002, 3003], game.Pupil.Seen);
        Assert.Single(game.Player.FeatureEntity!.CardCollectionEntity!.AlbumEntities, album => album.IsStarted);
        Assert.True(game.Player.IsTutorialStepCompleted(143));
        Assert.Empty(game.GivenUp);
    }
}
