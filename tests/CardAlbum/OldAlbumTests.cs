using VevazAzovaz.RecurringEvents;

namespace Tests.CardAlbumTests;

public class OldAlbumTests : AlbumTest
{
    [Fact]
    public void Of_an_album_that_was_put_away_only_its_end_is_remembered()
    {
        Collect();
        var id = Album.ID;
        Assert.NotEmpty(Record.CategoryEntities);
        Album.FinishCollection(FeatureEndType.TimeOut);
        Album.FinishCompletely();
        Game.Reopen(80 * 86_400);
        var albums = Game.Master.BoardEntity.FeatureEntity.CardCollectionEntity!.AlbumEntities;
        Assert.Equal(
            (true, 0),
            albums.Where(album => album.ID == id).Select(album => (album.IsFinishedCompletely, album.CategoryEntities.Count)).Single()
        );
        Assert.NotEqual(id, Album.ID);
        Assert.NotEmpty(Record.CategoryEntities);
    }
}
