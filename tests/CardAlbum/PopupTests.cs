namespace Tests.CardAlbumTests;

public sealed class PopupTests : AlbumTest
{
    private const float LongestHold = 10;

    private static readonly (string Name, Action Open)[] Popups =
    [
        Popup<CardCollectionTeaserPopup>(),
        Popup<CardCollectionStartPopup>(),
        Popup<CardCollectionAlmostFinishedPopup>(),
        Popup<CardCollectionMainPopup>(),
        Popup<CardCollectionStarStorePopup>(),
        Popup<CardCollectionInfoPopup>(),
        Popup<CardCollectionCardProbabilityPopup>(),
        Popup<CardCollectionCardPackRewardPopup>(),
        Popup<CardCollectionJokerRewardPopup>(),
    ];

    [Fact]
    public void Escape_closes_each_popup_and_leaves_pack_and_joker_where_they_lay()
    {
        Collect();
        Win("3_1", "1_3");
        Album.CardPackRewardController.Open(new(3, 1));
        Album.CardPackRewardController.Open(new(1, 3));
        foreach (var (kind, open) in Popups)
        {
            open();
            Settle();
            Assert.True(PopupManager.IsAnyPopupActive(), $"{kind} does not open");
            Game.PressKey(Key.Escape);
            Settle();
            // News leads on to the book.
            if (kind is nameof(CardCollectionStartPopup) or nameof(CardCollectionAlmostFinishedPopup))
            {
                Assert.Equal(nameof(CardCollectionMainPopup), Game.PopupName);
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
        PopupManager.Open<CardCollectionMainPopup>(popup => popup.Initialize(Album));
        var book = PopupManager.GetActivePopup<CardCollectionMainPopup>()!;
        foreach (var page in (int[])[3, 2])
        {
            book.OpenPage(page);
            Game.Step(1);
            Assert.Equal(page - 1, book.Pager.CurrentPage);
        }
        Game.PressKey(Key.Escape);
        Game.Step(0.1f);
        Assert.Equal(
            (true, true, false),
            (PopupManager.IsPopupActive<CardCollectionMainPopup>(), book.AlbumPage.Active, book.CategoriesPage.Active)
        );
    }

    /// <summary>The hand goes to where it looks, from there to where it lets go, and is too slow for a swipe.</summary>
    [Fact]
    public void APageTurnsForAHandThatGoesAcross()
    {
        Collect();
        foreach (var (_, open) in Popups.Where(popup => popup.Name is nameof(CardCollectionMainPopup) or nameof(CardCollectionInfoPopup)))
        {
            open();
            PopupManager.GetActivePopup<CardCollectionMainPopup>()?.OpenPage(2);
            Settle();
            var pager = PopupManager.GetLastActivePopup<BasePopup>()!.Node.GetInChildren<ScrollSnapBehaviour>()!;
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
                pager.SetPage(1);
                Game.Press(Game.Locate("px:560,1300"));
                Game.MoveTo(Game.Locate($"px:{560 + look},1300"), 0.5f);
                Game.MoveTo(Game.Locate($"px:{560 + across},{1300 - up}"), 0.5f);
                Game.Step(pause);
                Game.Release();
                Settle();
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
        double heldSince = Time.RealNow;
        for (double end = Time.RealNow + minutes * 60; Time.RealNow < end; )
        {
            if (!PopupManager.IsAnyPopupActive() && !Pointer.Blocked && Album is { IsActive: true })
                OpenSomething();
            Game.Tap($"px:{Rng.Range(40, 1085)},{Rng.Range(60, 2400)}");
            Game.Frames(4, 1 / 20f);
            if (!Pointer.Blocked)
                heldSince = Time.RealNow;
            Assert.True(Time.RealNow - heldSince < LongestHold, $"Input is held under {Game.PopupName}");
        }
    }

    private void OpenSomething()
    {
        var (name, open) = Rng.Pick(Popups);
        if (name is nameof(CardCollectionCardPackRewardPopup) or nameof(CardCollectionJokerRewardPopup))
        {
            var item = name == nameof(CardCollectionJokerRewardPopup) ? new ItemInfo(4, 1) : new ItemInfo(Rng.Range(1, 3), Rng.Range(1, 6));
            User.Win(item.SetID, item.Level, "");
            Album.OnNonSpawnableBoardItemClick(item);
        }
        else
            open();
    }

    private static (string, Action) Popup<T>()
        where T : CardCollectionPopup => (typeof(T).Name, () => PopupManager.Open<T>(popup => popup.Initialize(Album)));
}
