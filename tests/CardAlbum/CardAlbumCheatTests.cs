/*
 * Calls the cheats for the card album and compares the album save before and after them. Each test
 * calls `SetUpAlbum` first, then a cheat, and reads the result through `AlbumSave` or `Album`.
 * Page ids start at 1, so page 2 is the second entry in the lists of counts.
 */
namespace Tests.CardAlbumTests;

public sealed class CardAlbumCheatTests : CardAlbumTestBase
{
    private const int CardsPerPage = 9;

    /// <summary>
    /// Counted anew at each use, so the same property shows the state before and after a cheat.
    /// </summary>
    private static IEnumerable<int> CardCountsOfFirstFourPages => AlbumSave.CategoryEntities.Select(page => page.TakenCards.Count).Take(4);

    [Fact]
    public void CheatsAddAndRemoveSingleCards()
    {
        // The categories are the pages of the album.
        SetUpAlbum();
        CardAlbumCheats.TakeCard(categoryID: 1, cardID: 2);
        CardAlbumCheats.FillPage(categoryID: 2, missing: 1);
        Assert.Equal([1, CardsPerPage - 1, 0, 0], CardCountsOfFirstFourPages);
        Assert.True(AlbumSave.HasCard(pageId: 1, cardID: 2));

        // Card 3 is among the eight that `FillPage` added, so removing it leaves seven.
        CardAlbumCheats.ForgetCard(categoryID: 2, cardID: 3);
        Assert.Equal([1, CardsPerPage - 2, 0, 0], CardCountsOfFirstFourPages);
        Assert.False(AlbumSave.HasCard(pageId: 2, cardID: 3));
    }

    [Fact]
    public void CheatsFillAndEmptyPages()
    {
        SetUpAlbum();
        CardAlbumCheats.FillPages([2, 3], marksRewardsClaimed: true);
        Assert.Equal([0, CardsPerPage, CardsPerPage, 0], CardCountsOfFirstFourPages);
        Assert.Equal([2, 3], AlbumSave.CategoryEntities.Where(page => page.IsRewardTaken).Select(page => page.ID));

        // Emptying a page also takes back its claimed reward. Page 3 keeps both its cards and its
        // reward.
        CardAlbumCheats.ForgetPage(2);
        Assert.Equal([0, 0, CardsPerPage, 0], CardCountsOfFirstFourPages);
        Assert.Equal([3], AlbumSave.CategoryEntities.Where(page => page.IsRewardTaken).Select(page => page.ID));
    }

    [Fact]
    public void ACheatForAnUnknownPageIsRefused()
    {
        // No page has this id. The cheat has to throw rather than do nothing.
        const int UnknownPage = 99;
        SetUpAlbum();
        Assert.Throws<CheatRefusedException>(() => CardAlbumCheats.ForgetPage(UnknownPage));
    }

    [Fact]
    public void ACheatFillsAllPagesExceptTheLast()
    {
        SetUpAlbum();
        CardAlbumCheats.FillAllPagesExceptLast();
        // Compares the pages themselves, in order: all but the last must have their reward
        // claimed.
        Assert.Equal(AlbumSave.CategoryEntities.SkipLast(1), AlbumSave.CategoryEntities.Where(page => page.IsRewardTaken));
        Assert.Empty(AlbumSave.CategoryEntities[^1].TakenCards);
    }

    [Fact]
    public void ACheatEmptiesTheAlbumAndItsCounters()
    {
        SetUpAlbum();
        CardAlbumCheats.FillPages([2, 3], marksRewardsClaimed: true);
        const int Stars = 50;
        CardAlbumCheats.SetAlbumStars(Stars);
        Assert.Equal(Stars, AlbumSave.StarCount);
        // The counters get values other than 0, so the zeros below can only come from
        // `EmptyAlbum`.
        AlbumSave.IsAlbumRewardTaken = true;
        (AlbumSave.OneStarCardCount, AlbumSave.FiveStarCardCount, AlbumSave.RewardReplaceCount) = (4, 1, 2);

        CardAlbumCheats.EmptyAlbum();
        Assert.Equal([0, 0, 0, 0], CardCountsOfFirstFourPages);
        Assert.DoesNotContain(AlbumSave.CategoryEntities, page => page.IsRewardTaken);
        Assert.False(AlbumSave.IsAlbumRewardTaken);
        Assert.Equal(0, AlbumSave.StarCount);
        Assert.Equal(0, AlbumSave.OneStarCardCount);
        Assert.Equal(0, AlbumSave.FiveStarCardCount);
        Assert.Equal(0, AlbumSave.RewardReplaceCount);
    }

    [Fact]
    public void ACheatCompletesTheAlbumWithAllItsRewards()
    {
        SetUpAlbum();
        // Kept from before the cheat, because a completed album is no longer active and `Album`
        // may not lead to it afterwards.
        var album = Album;
        CardAlbumCheats.CompleteAlbum();
        Assert.True(AlbumSave.IsAlbumRewardTaken);
        Assert.False(album.IsActive);
        Assert.DoesNotContain(AlbumSave.CategoryEntities, page => !page.IsRewardTaken);
    }

    [Fact]
    public void ACheatResetsACompletedAlbumAndItsTutorial()
    {
        SetUpAlbum();
        var album = Album;
        CardAlbumCheats.CompleteAlbum();
        CardAlbumCheats.ForgetAlbums(lessonIsTaught: false);
        Game.RunFor(0.2f);
        CrashAndReturnToBoard();
        // After the restart the same album has to be offered again, at its start and with its
        // tutorial still to come.
        Assert.Equal(album.ID, Album.ID);
        Assert.Equal(CardAlbumState.StartTime, Album.AlbumState);
        Assert.False(Album.IsTutorialCompleted);
    }
}
