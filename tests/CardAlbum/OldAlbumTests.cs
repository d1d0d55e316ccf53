/*
 * Checks what earlier albums leave behind: their cards are dropped once they are long over, yet
 * the start popup still knows that there was one. Both tests work on the album entities of the
 * running game, adding or ending albums and then reading the stored list or the popup's text.
 */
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
            // Collect has started the first album; the one met after the restart still has to be
            // started.
            if (!Album.IsStarted)
                Album.StartAlbum();
            Assert.NotEmpty(Record.CategoryEntities);
            CardAlbumCheats.EndAlbum();
            Album.MarkFinishedCompletely();
            Game.Restart(80 * 86_400);
        }
        // The last one may have been ended by a wrong clock.
        var albums = Game.Master.BoardEntity.FeatureEntity.CardCollectionEntity!.AlbumEntities;
        // In the order in which they were put away: the older album has lost its pages, the later
        // one keeps them.
        Assert.Equal(
            [true, false],
            putAway.Select(id => albums.Single(album => album.ID == id)).Select(album => album.CategoryEntities.Count == 0)
        );
        Assert.DoesNotContain(Album.ID, putAway);
        Assert.NotEmpty(Record.CategoryEntities);
    }

    /// <summary>All albums have the same pages.</summary>
    [Fact]
    public void Who_has_written_in_the_book_before_is_told_that_it_begins_anew()
    {
        Collect(isStarted: false);
        var albums = Game.Master.BoardEntity.FeatureEntity.CardCollectionEntity!.AlbumEntities;
        // The entries are evaluated from top to bottom, and each changes what the next one meets.
        // Neither the current album nor an earlier one that was not started counts as written in;
        // only the started one added last changes the text.
        string[] told =
        [
            Begin(),
            // Now this one is under way.
            Begin(),
            BeginAfter(isStarted: false),
            BeginAfter(isStarted: true),
        ];
        var (first, again) = (LocalizedTexts.Get("Gossip/key_popup_new_album"), LocalizedTexts.Get("Gossip/key_popup_new_album_again"));
        Assert.Equal([first, first, first, again], told);

        string BeginAfter(bool isStarted)
        {
            // An ID one below the current makes it an earlier album.
            albums.Add(new(Album.AlbumConfig) { ID = Album.ID - 1, IsStarted = isStarted });
            return Begin();
        }

        string Begin()
        {
            PopupManager.Open<CardAlbumStartPopup>(popup => popup.Initialize(Album));
            var text = PopupManager.FindActivePopup<CardAlbumStartPopup>()!.TopInfoText.Text;
            Game.ListenFor(() => false);
            return text;
        }
    }
}
