/*
 * Plays tutorial 143, the album's lesson, from its first step to its end, its interruption or its
 * being skipped. The feature is switched on before Enrol or ReturnAt lets the player in. Tests
 * look into a running lesson through StepOpened, whose handlers run while Enrol is still under
 * way.
 */
using Tests.DiariesTests;
using Tests.TutorialTests;

namespace Tests.CardAlbumTests;

public sealed class LessonTests
{
    [Fact]
    public void The_first_book_is_opened_step_by_step_and_a_crash_begins_the_lesson_again()
    {
        using var game = new School();
        HeadlessEngine.EnableFeatures("CardAlbum");
        game.CrashInEveryStep();
        game.Enrol(10, 143);
        // The lesson falls back to 3001 twice, once after 3002 and once after 3003, before the
        // last run gets through.
        Assert.Equal([3001, 3002, 3001, 3002, 3003, 3001, 3002, 3003], game.Pupil.SeenSteps);
        // The repeated runs must not start a second album.
        Assert.Single(game.Player.FeatureEntity!.CardCollectionEntity!.AlbumEntities, album => album.IsStarted);
        Assert.True(game.Player.IsTutorialStepCompleted(143));
        Assert.Empty(game.GivenUp);
    }

    [Fact]
    [NeedsFonts]
    public void EachStepLightsWhatItSpeaksOf()
    {
        using var game = new School();
        HeadlessEngine.EnableFeatures("CardAlbum");
        Diary? diary = null;
        // The diary is created when the first step opens. Had none opened, it would still be null
        // and Compare would throw.
        game.Pupil.StepOpened += step => (diary ??= new(game)).Write($"{(TutorialStepId)step}");
        game.Enrol(10, 143);
        diary!.Compare("lesson album");
    }

    /// <summary>Otherwise its words would stand there, about nothing.</summary>
    [Fact]
    public void TheLessonEndsWithItsBook()
    {
        using var game = new School();
        HeadlessEngine.EnableFeatures("CardAlbum");
        (int, bool, bool)? after = null;
        game.Pupil.StepOpened = step =>
        {
            // Only step 3002 is used. If it did not come, after would stay null and the assertion
            // would fail.
            if (step != 3002)
                return;
            var album = CardAlbumManager.Current!.CurrentAlbum!;
            game.ShiftClock(album.RemainingMs / 1000 + 1);
            game.RunFor(2);
            after = (game.Lesson, PopupManager.IsPopupActive<CardAlbumPopup>(), CardAlbumManager.Current.CurrentAlbum == album);
        };
        game.Enrol(10, 143);
        Assert.Equal((0, false, false), after);
    }

    [Fact]
    public void While_the_chest_of_a_level_waits_the_book_opens_without_its_lesson()
    {
        using var game = new HeadlessGame(isDeveloper: true, hasTutorials: true);
        HeadlessEngine.EnableFeatures("CardAlbum");
        game.ReturnAt(12, toLearn: 143);
        var album = CardAlbumManager.Current!.CurrentAlbum!;
        Assert.False(album.IsActive);
        // With this set, opening the start popup activates the album and marks its lesson as done
        // in one go.
        game.User.TempLevelUpPopupInfo.Set = true;
        PopupManager.Open<CardAlbumStartPopup>(popup => popup.Initialize(album));
        Assert.Equal((true, true), (album.IsActive, album.IsTutorialCompleted));
    }
}
