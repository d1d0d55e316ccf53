/*
 * Drives the card album's popups in a running game and checks how they respond to Escape, page
 * requests, drags and long random tapping. A shared list of openers feeds the Escape test, the
 * drag test and the random test. An opener reads the current album when it is called, so
 * SetUpAlbum has to run first. The tests act through the Game helper, let game time pass until the
 * popups settle, and then read the state from PopupManager or from the popup itself.
 */
using static Tests.ItemCodes;

namespace Tests.CardAlbumTests;

public sealed class CardAlbumPopupTests : CardAlbumTestBase
{
    private const float MaxInputBlockSeconds = 10;

    /// <summary>
    /// The Escape test opens each entry, so a new popup is covered as soon as it is added here. If
    /// it shows an item, that item must be opened first, as the test does for the joker and the
    /// pack.
    /// </summary>
    private static readonly (string Name, Action Open)[] AlbumPopups =
    [
        CreatePopupOpener<CardAlbumTeaserPopup>(),
        CreatePopupOpener<CardAlbumStartPopup>(),
        CreatePopupOpener<CardAlbumAlmostFinishedPopup>(),
        CreatePopupOpener<CardAlbumMainPopup>(),
        CreatePopupOpener<CardAlbumStarStorePopup>(),
        CreatePopupOpener<CardAlbumInfoPopup>(),
        CreatePopupOpener<CardPackChancesPopup>(),
        CreatePopupOpener<CardPackOpeningPopup>(),
        CreatePopupOpener<CardAlbumJokerPopup>(),
    ];

    [Fact]
    public void EscapeClosesEachAlbumPopupWithoutUsingAPackOrJoker()
    {
        SetUpAlbum();
        WinItems(Joker, PinkCardPack);
        // The popups of jokers and card packs show an opened item.
        Album.CardPackHandler.TryOpenPackOrJoker(ItemKeyConverter.ParseItemInfo(Joker));
        Album.CardPackHandler.TryOpenPackOrJoker(ItemKeyConverter.ParseItemInfo(PinkCardPack));
        foreach (var (kind, open) in AlbumPopups)
        {
            open();
            WaitUntilIdle();
            // Without this check, a popup that failed to open would pass the test, because the
            // popup name would be "none" at the end anyway.
            Assert.True(PopupManager.IsAnyPopupActive(), $"{kind} does not open");
            Game.PressKey(Key.Escape);
            WaitUntilIdle();
            // These two popups open the album when they close.
            if (kind is nameof(CardAlbumStartPopup) or nameof(CardAlbumAlmostFinishedPopup))
            {
                Assert.Equal(nameof(CardAlbumMainPopup), Game.PopupName);
                Game.PressKey(Key.Escape);
                WaitUntilIdle();
            }
            Assert.True(Game.PopupName == "none", $"Escape on {kind} leaves {Game.PopupName}");
        }
        Assert.Equal([Joker, PinkCardPack], WonCardPackAndJokerCodes);
    }

    [Fact]
    public void TheAlbumOpensAtTheRequestedPage()
    {
        SetUpAlbum();
        PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(Album));
        var albumPopup = PopupManager.FindActivePopup<CardAlbumMainPopup>()!;
        AssertOpensAtPage(3);
        AssertOpensAtPage(2);

        void AssertOpensAtPage(int page)
        {
            albumPopup.OpenPage(page);
            Game.RunFor(1);
            // Pages are numbered from 1, but the pager counts from 0.
            Assert.Equal(page - 1, albumPopup.Pager.CurrentPage);
        }
    }

    [Fact]
    public void EscapeReturnsFromAnAlbumPageToTheTableOfContents()
    {
        SetUpAlbum();
        PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(Album));
        var albumPopup = PopupManager.FindActivePopup<CardAlbumMainPopup>()!;
        albumPopup.OpenPage(2);
        Game.RunFor(1);
        // A page is open, so this Escape goes one level up and leaves the popup active. In the
        // first test no page was requested, and there a single Escape closes the same popup.
        Game.PressKey(Key.Escape);
        Game.RunFor(0.1f);
        Assert.True(PopupManager.IsPopupActive<CardAlbumMainPopup>());
        Assert.True(albumPopup.TableOfContents.Active);
        Assert.False(albumPopup.CardPages.Active);
    }

    /// <summary>
    /// Each drag moves to a turning point and on to an end point. Each movement takes half a second, because a fast swipe turns the page by
    /// another rule.
    /// </summary>
    [Fact]
    public void ADragTurnsAnAlbumPageIfItCoversHalfThePageOrIsStillMovingSidewaysAtItsEnd()
    {
        SetUpAlbum();
        foreach (var (_, open) in AlbumPopups.Where(popup => popup.Name is nameof(CardAlbumMainPopup) or nameof(CardAlbumInfoPopup)))
        {
            open();
            PopupManager.FindActivePopup<CardAlbumMainPopup>()?.OpenPage(2);
            WaitUntilIdle();
            var pager = PopupManager.FindPopupInTopLayer<BasePopup>()!.Node.GetComponentInChildren<PagedScroller>()!;
            // turningX, endX and endY are offsets in pixels from the point where the pointer is
            // pressed, and a positive endY goes up. For example, turningX -700 and endX -300 move
            // the pointer from x 560 to -140 and back to 260. It ends left of its start but is
            // moving to the right, so no page turns.
            foreach (
                var (drag, turningX, endX, endY, pause, expectedPagesTurned) in new[]
                {
                    ("a short drag to the left that does not pause", 0, -300, 100, 0, 1),
                    ("a short drag to the right that does not pause", 0, 300, 100, 0, -1),
                    ("a short drag that pauses", 0, -300, 0, 0.5f, 0),
                    ("a long drag that pauses", 0, -600, 0, 0.5f, 1),
                    ("a drag over the whole width", 0, -1100, 0, 0, 1),
                    ("a drag from corner to corner", 0, -600, 800, 0, 1),
                    ("a drag from corner to corner that pauses", 0, 600, -800, 0.5f, -1),
                    ("a drag up", 0, -90, 800, 0, 0),
                    ("a drag down", 0, 90, -800, 0, 0),
                    ("a tap that slips a little", 0, 35, 2, 0, 0),
                    ("a long drag that goes half of the way back", -700, -300, 0, 0, 0),
                    ("a drag to the left and back", -350, 15, 0, 0, 0),
                    ("a drag to the right and back", 350, -100, 0, 0, 0),
                    ("a short drag that first slips to the other side", 40, -300, 0, 0, 1),
                }
            )
            {
                // Index 1 is the second page, so a drag can turn the page in both directions, and
                // each row starts from the same place whatever the row before it did.
                pager.JumpToPage(1);
                Game.PressPointer(Game.GetScreenPosition("px:560,1300"));
                Game.MovePointerTo(Game.GetScreenPosition($"px:{560 + turningX},1300"), 0.5f);
                Game.MovePointerTo(Game.GetScreenPosition($"px:{560 + endX},{1300 - endY}"), 0.5f);
                // With a pause of 0 the pointer is released while it still moves; with 0.5 it has
                // come to rest.
                Game.RunFor(pause);
                Game.ReleasePointer();
                WaitUntilIdle();
                Assert.True(pager.CurrentPage - 1 == expectedPagesTurned, $"{drag} turns {pager.CurrentPage - 1} pages");
            }
        }
    }

    /// <summary>The environment variable ALBUM_MINUTES sets how long the test runs.</summary>
    [Fact]
    public void RandomTapsNeverBlockTheInputForLong()
    {
        SetUpAlbum();
        // Random taps can now also complete pages and buy from the star shop.
        Game.CallCheat("FillPage", "Missing=2");
        Game.CallCheat("SetAlbumStars", "Count=5000");
        float minutes = float.Parse(Environment.GetEnvironmentVariable("ALBUM_MINUTES") ?? "0.5");
        // Starts at the current time, so input that is blocked from the beginning also gets the
        // full ten seconds before the test fails.
        double secondsWhenLastUnblocked = Time.RealSeconds;
        // The loop is bounded by real time, not by game time: with the default of 0.5 minutes it
        // ends after 30 seconds.
        for (double end = Time.RealSeconds + minutes * 60; Time.RealSeconds < end; )
        {
            if (!PopupManager.IsAnyPopupActive() && !Pointer.IsBlocked && Album is { IsActive: true })
                OpenRandomAlbumPopup();
            Game.Tap($"px:{Rng.PickInRange(40, 1085)},{Rng.PickInRange(60, 2400)}");
            Game.RunFrames(4, 1 / 20f);
            if (!Pointer.IsBlocked)
                secondsWhenLastUnblocked = Time.RealSeconds;
            Assert.True(Time.RealSeconds - secondsWhenLastUnblocked < MaxInputBlockSeconds, $"The input is blocked in {Game.PopupName}");
        }
    }

    private void OpenRandomAlbumPopup()
    {
        var (name, open) = Rng.PickElement(AlbumPopups);
        // These two popups show an item, so they are reached through the rewards area: the item is
        // first added to the won items and then clicked.
        if (name is nameof(CardPackOpeningPopup) or nameof(CardAlbumJokerPopup))
        {
            // The sets 1 and 2 are packs.
            var item =
                name == nameof(CardAlbumJokerPopup)
                    ? ItemKeyConverter.ParseItemInfo(GoldenJoker)
                    : new ItemInfo(Rng.PickInRange(1, 3), Rng.PickInRange(1, 6));
            User.AddWonItem(item.SetID, item.Level, "");
            Album.OnRewardsAreaItemClicked(item);
        }
        else
            open();
    }

    /// <summary>
    /// The album is read when the action runs, not when the list is built, which can happen before
    /// a test has set up its album. The type name is what the tests compare with nameof.
    /// </summary>
    private static (string, Action) CreatePopupOpener<T>()
        where T : CardAlbumPopupBase => (typeof(T).Name, () => PopupManager.Open<T>(popup => popup.Initialize(Album)));
}
