using VevazAzovaz.RecurringEvents;

namespace Tests.CardAlbumTests;

public class OldAlbumTests : AlbumTest
{
    [Fact]
    public void Of_an_album_that_was_put_away_only_its_end_is_remembered()
    {
        Collect();
        List<int> putAway = [];
        for (var album = 0; album < 2; album++)
        {
            putAway.Add(Album.ID);
            if (!Album.IsStarted)
                Album.StartCollection();
            Assert.NotEmpty(Record.CategoryEntities);
            Album.FinishCollection(FeatureEndType.TimeOut);
            Album.FinishCompletely();
            Game.Reopen(80 * 86_400);
        }
        // The last one may have been ended by a wrong clock.
        var albums = Game.Master.BoardEntity.FeatureEntity.CardCollectionEntity!.AlbumEntities;
        Assert.Equal(
            [true, false],
            putAway.Select(id => albums.Single(album => album.ID == id)).Select(album => album.CategoryEntities.Count == 0)
        );
        Assert.DoesNotContain(Album.ID, putAway);
        Assert.NotEmpty(Record.CategoryEntities);
    }
}
