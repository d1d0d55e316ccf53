/*
 * Plays albums through their start and end and checks what the save keeps of them. One test ends
 * two in a row and looks at whose page records are left; the other reads the start popup's text
 * while earlier albums are added to the save. Both call SetUpAlbum first and reach the running
 * album through Album, which stands for a later one after a long restart.
 */
namespace Tests.CardAlbumTests;

public class PastAlbumTests : CardAlbumTestBase
{
    [Fact]
    public void OnlyTheCurrentAndTheLastFinishedAlbumHaveCardsInTheSave()
    {
        SetUpAlbum();
        const int MoreDaysThanAnAlbumLasts = 80;
        List<int> finishedAlbums = [];
        for (var album = 0; album < 2; album++)
        {
            // Noted before the restart, after which Album has another ID.
            finishedAlbums.Add(Album.ID);
            if (!Album.IsStarted)
                Album.StartAlbum();
            Assert.NotEmpty(AlbumSave.CategoryEntities);
            CardAlbumCheats.EndAlbum();
            Album.MarkAlbumEndSeen();
            // Restart takes seconds: 80 days outlast an album, so the next start falls into a
            // later one.
            Game.Restart(MoreDaysThanAnAlbumLasts * 86_400);
        }
        // The last finished album keeps its cards, because a wrong clock may have ended it.
        var (firstFinishedAlbum, lastFinishedAlbum) = (finishedAlbums[0], finishedAlbums[1]);
        var albums = Game.GameRoot.PlayerSave.FeatureEntity.CardCollectionEntity!.AlbumEntities;
        Assert.Empty(FindAlbum(firstFinishedAlbum).CategoryEntities);
        Assert.NotEmpty(FindAlbum(lastFinishedAlbum).CategoryEntities);
        Assert.DoesNotContain(Album.ID, finishedAlbums);
        Assert.NotEmpty(AlbumSave.CategoryEntities);

        CardCollectionAlbumEntity FindAlbum(int id) => albums.Single(album => album.ID == id);
    }

    /// <summary>All albums of the calendar have the same pages.</summary>
    [Fact]
    public void ThePopupOfANewAlbumSaysIfThePlayerHasHadItBefore()
    {
        SetUpAlbum(isStarted: false);
        var albums = Game.GameRoot.PlayerSave.FeatureEntity.CardCollectionEntity!.AlbumEntities;
        var textOfNewAlbum = LocalizedTexts.Get("Gossip/key_popup_new_album");
        var textOfKnownAlbum = LocalizedTexts.Get("Gossip/key_popup_new_album_again");
        Assert.Equal(textOfNewAlbum, OpenPopupAndReadText());
        // The popup has started the album, but this does not count.
        Assert.Equal(textOfNewAlbum, OpenPopupAndReadText());
        AddEarlierAlbum(isStarted: false);
        Assert.Equal(textOfNewAlbum, OpenPopupAndReadText());
        AddEarlierAlbum(isStarted: true);
        Assert.Equal(textOfKnownAlbum, OpenPopupAndReadText());

        // Both calls use the same ID, one below the current. The record that was not started stays
        // in the list beside the started one, so a single started record is enough to change the
        // text.
        void AddEarlierAlbum(bool isStarted) => albums.Add(new(Album.AlbumConfig) { ID = Album.ID - 1, IsStarted = isStarted });

        string OpenPopupAndReadText()
        {
            PopupManager.Open<CardAlbumStartPopup>(popup => popup.Initialize(Album));
            var text = PopupManager.FindActivePopup<CardAlbumStartPopup>()!.TopInfoText.Text;
            Game.ClosePopupsUntil(() => Game.PopupName == "none");
            return text;
        }
    }
}
