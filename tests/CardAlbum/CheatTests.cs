/*
 * Runs the album cheats against a live game and reads the outcome back from the album's record.
 * Collect comes first in each test, as the cheats need an album under way. After that the steps
 * build on one another: what one cheat leaves is the ground for the next, so moving a call changes
 * the numbers expected further down.
 */
namespace Tests.CardAlbumTests;

/// <summary>Whoever tries the album out brings it where she likes.</summary>
public sealed class CheatTests : AlbumTest
{
    /// <summary>
    /// Taken cards on the first four pages: "1 8 0 0" is one card on the first page and eight on
    /// the second.
    /// </summary>
    private static string Pages => string.Join(' ', Record.CategoryEntities.Select(page => page.TakenCards.Count).Take(4));

    [Fact]
    public void CardsPagesAndStarsComeAndGoAsTheyAreAskedFor()
    {
        Collect();
        CardAlbumCheats.TakeCard(1, 2);
        CardAlbumCheats.FillPage(2, missing: 1);
        Assert.Equal("1 8 0 0", Pages);
        Assert.True(Record.HasCard(1, 2));

        // Card 3 must be among the eight that FillPage put there, or the count would not drop to
        // 7.
        CardAlbumCheats.ForgetCard(2, 3);
        Assert.Equal(("1 7 0 0", false), (Pages, Record.HasCard(2, 3)));
        CardAlbumCheats.FillPages([2, 3], areRewardsTaken: true);
        Assert.Equal([2, 3], Record.CategoryEntities.Where(page => page.IsRewardTaken).Select(page => page.ID));
        CardAlbumCheats.ForgetPage(2);
        Assert.Equal(("1 0 9 0", false), (Pages, Record.CategoryEntities[1].IsRewardTaken));
        Assert.Throws<CheatRefusedException>(() => CardAlbumCheats.ForgetPage(99));

        // Everything is set away from its default first, since zeros found after EmptyAlbum would
        // otherwise prove nothing.
        CardAlbumCheats.SetAlbumStars(50);
        (Record.IsAlbumRewardTaken, Record.OneStarCardCount, Record.FiveStarCardCount, Record.RewardReplaceCount) = (true, 4, 1, 2);
        CardAlbumCheats.EmptyAlbum();
        Assert.Equal("0 0 0 0", Pages);
        Assert.DoesNotContain(Record.CategoryEntities, page => page.IsRewardTaken);
        Assert.Equal(
            (false, 0, 0, 0, 0),
            (Record.IsAlbumRewardTaken, Record.StarCount, Record.OneStarCardCount, Record.FiveStarCardCount, Record.RewardReplaceCount)
        );

        CardAlbumCheats.FillAllPagesExceptLast();
        Assert.Equal(Record.CategoryEntities.SkipLast(1), Record.CategoryEntities.Where(page => page.IsRewardTaken));
        Assert.Empty(Record.CategoryEntities[^1].TakenCards);
    }

    [Fact]
    public void AnAlbumIsCompletedAtOnceAndForgottenWithItsLesson()
    {
        Collect();
        // Kept because its ID is compared after Kill, when Album is read again.
        var album = Album;
        CardAlbumCheats.CompleteAlbum();
        Assert.Equal((true, false), (Record.IsAlbumRewardTaken, album.IsActive));
        Assert.DoesNotContain(Record.CategoryEntities, page => !page.IsRewardTaken);

        CardAlbumCheats.ForgetAlbums(lessonIsTaught: false);
        Game.RunFor(0.2f);
        Kill();
        Assert.Equal((album.ID, false, false), (Album.ID, Album.IsActive, Album.IsTutorialCompleted));
    }
}
