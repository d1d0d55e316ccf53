/*
 * Opens the album's popups in the running game and checks how they answer to Escape, page turns
 * and careless tapping. The table Popups pairs the name of a popup type with an action that opens
 * it for the current album; tests walk through it, filter it by name or let OpenSomething pick
 * from it at random. Pack and joker popups show a won item, so one is won before they are opened.
 */
namespace Tests.CardAlbumTests;

public sealed class PopupTests : AlbumTest
{
    /// <summary>
    /// In real seconds, as the loop compares it with Time.RealSeconds and not with the game's
    /// clock.
    /// </summary>
    private const float LongestHold = 10;

    private static readonly (string Name, Action Open)[] Popups =
    [
        Popup<CardAlbumTeaserPopup>(),
        Popup<CardAlbumStartPopup>(),
        Popup<CardAlbumAlmostFinishedPopup>(),
        Popup<CardAlbumMainPopup>(),
        Popup<CardAlbumStarStorePopup>(),
        Popup<CardAlbumInfoPopup>(),
        Popup<CardPackChancesPopup>(),
        Popup<CardPackOpeningPopup>(),
        Popup<CardAlbumJokerPopup>(),
    ];

    [Fact]
    public void Escape_closes_each_popup_and_leaves_pack_and_joker_where_they_lay()
    {
        Collect();
        Win("3_1", "1_3");
        // Gives the popups for joker and pack something to show; the final check on Won proves
        // that opening and closing alone uses up neither.
        Album.PackHandler.TryOpen(new(3, 1));
        Album.PackHandler.TryOpen(new(1, 3));
        foreach (var (kind, open) in Popups)
        {
            open();
            Settle();
            Assert.True(PopupManager.IsAnyPopupActive(), $"{kind} does not open");
            Game.PressKey(Key.Escape);
            Settle();
            // News leads on to the book.
            if (kind is nameof(CardAlbumStartPopup) or nameof(CardAlbumAlmostFinishedPopup))
            {
                Assert.Equal(nameof(CardAlbumMainPopup), Game.PopupName);
                Game.PressKey(Key.Escape);
                Settle();
            }
            Assert.True(Game.PopupName == "none", $"Escape on {kind} leaves {Game.PopupName}");
        }
        Assert.Equal(["3_1", "1_3"], Won);
    }

    [Fact]
    public void The_book_opens_at_the_page_that_was_asked_for()
    {
        Collect();
        PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(Album));
        var book = PopupManager.FindActivePopup<CardAlbumMainPopup>()!;
        foreach (var page in (int[])[3, 2])
        {
            book.OpenPage(page);
            Game.RunFor(1);
            // OpenPage counts from 1, the pager from 0: page 3 is CurrentPage 2.
            Assert.Equal(page - 1, book.Pager.CurrentPage);
        }
        Game.PressKey(Key.Escape);
        Game.RunFor(0.1f);
        // Escape on a page leads back to the table of contents and leaves the popup open.
        Assert.Equal(
            (true, true, false),
            (PopupManager.IsPopupActive<CardAlbumMainPopup>(), book.TableOfContents.Active, book.CardPages.Active)
        );
    }

    /// <summary>The hand goes to where it looks, from there to where it lets go, and is too slow for a swipe.</summary>
    [Fact]
    public void APageTurnsForAHandThatGoesAcross()
    {
        Collect();
        foreach (var (_, open) in Popups.Where(popup => popup.Name is nameof(CardAlbumMainPopup) or nameof(CardAlbumInfoPopup)))
        {
            open();
            // The book has to leave its table of contents for a page first; with the info popup
            // the search finds null and this does nothing.
            PopupManager.FindActivePopup<CardAlbumMainPopup>()?.OpenPage(2);
            Settle();
            var pager = PopupManager.FindTopLayerPopup<BasePopup>()!.Node.GetComponentInChildren<ScrollSnapBehaviour>()!;
            foreach (
                var (look, across, up, pause, turned) in new[]
                {
                    (0, -300, 100, 0, 1),
                    (0, 300, 100, 0, -1),
                    (0, -300, 0, 0.5f, 0),
                    (0, -600, 0, 0.5f, 1),
                    (0, -1100, 0, 0, 1),
                    // It lays the page over from corner to corner.
                    (0, -600, 800, 0, 1),
                    (0, 600, -800, 0.5f, -1),
                    // It goes up, or slips off a card.
                    (0, -90, 800, 0, 0),
                    (0, 90, -800, 0, 0),
                    (0, 35, 2, 0, 0),
                    // It takes back a look at the next page, in part or a little too far.
                    (-700, -300, 0, 0, 0),
                    (-350, 15, 0, 0, 0),
                    (350, -100, 0, 0, 0),
                    (40, -300, 0, 0, 1),
                }
            )
            {
                // Starting from page 1 lets the hand turn either way, to 0 or to 2.
                pager.JumpToPage(1);
                Game.Press(Game.GetScreenPosition("px:560,1300"));
                Game.MoveTo(Game.GetScreenPosition($"px:{560 + look},1300"), 0.5f);
                // For (0, -300, 100, 0, 1) the hand goes from 560,1300 to 260,1200 and lets go at
                // once, and the pager ends on page 2.
                Game.MoveTo(Game.GetScreenPosition($"px:{560 + across},{1300 - up}"), 0.5f);
                Game.RunFor(pause);
                Game.Release();
                Settle();
                // The inputs stand on both sides only to name the case when it fails.
                Assert.Equal((look, across, up, turned), (look, across, up, pager.CurrentPage - 1));
            }
        }
    }

    /// <summary>ALBUM_MINUTES makes it as long as one likes.</summary>
    [Fact]
    public void Hasty_taps_never_hold_the_input_for_long()
    {
        Collect();
        Game.CallCheat("FillPage", "Missing=2");
        Game.CallCheat("SetAlbumStars", "Count=5000");
        float minutes = float.Parse(Environment.GetEnvironmentVariable("ALBUM_MINUTES") ?? "0.5");
        double heldSince = Time.RealSeconds;
        for (double end = Time.RealSeconds + minutes * 60; Time.RealSeconds < end; )
        {
            if (!PopupManager.IsAnyPopupActive() && !Pointer.IsBlocked && Album is { IsActive: true })
                OpenSomething();
            Game.Tap($"px:{Rng.PickInRange(40, 1085)},{Rng.PickInRange(60, 2400)}");
            Game.RunFrames(4, 1 / 20f);
            // A free moment starts the count again, so only an unbroken hold adds up.
            if (!Pointer.IsBlocked)
                heldSince = Time.RealSeconds;
            Assert.True(Time.RealSeconds - heldSince < LongestHold, $"Input is held under {Game.PopupName}");
        }
    }

    private void OpenSomething()
    {
        var (name, open) = Rng.PickItem(Popups);
        if (name is nameof(CardPackOpeningPopup) or nameof(CardAlbumJokerPopup))
        {
            var item =
                name == nameof(CardAlbumJokerPopup) ? new ItemInfo(4, 1) : new ItemInfo(Rng.PickInRange(1, 3), Rng.PickInRange(1, 6));
            // The item is won first, so that the click finds it among those she owns.
            User.AddWonItem(item.SetID, item.Level, "");
            Album.OnRewardsAreaItemClicked(item);
        }
        else
            open();
    }

    /// <summary>
    /// Album is read when the action runs, not when the static table is filled, so one table serves
    /// whichever album a test has.
    /// </summary>
    private static (string, Action) Popup<T>()
        where T : CardAlbumPopup => (typeof(T).Name, () => PopupManager.Open<T>(popup => popup.Initialize(Album)));
}
