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

    /// <summary>The drag is too slow for a swipe, and ends nearer to the page that it began on, or just past the next one.</summary>
    [Fact]
    public void APageOfTheBookTurnsWhenItIsLetGoInMotion()
    {
        Collect();
        PopupManager.Open<CardCollectionMainPopup>(popup => popup.Initialize(Album));
        var book = PopupManager.GetActivePopup<CardCollectionMainPopup>()!;
        foreach (var (way, pause, page) in new[] { (-300, 0, 4), (-300, 0.5f, 3), (300, 0, 2), (300, 0.5f, 3), (-1100, 0, 4) })
        {
            book.OpenPage(3);
            Settle();
            Game.Press(Game.Locate("px:560,1000"));
            Game.MoveTo(Game.Locate($"px:{560 + way},1000"), 0.5f);
            Game.Step(pause);
            Game.Release();
            Settle();
            Assert.Equal(page, book.Pager.CurrentPage + 1);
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
            User.ChangeActiveRewards(item.SetID, item.Level, "");
            Album.OnNonSpawnableBoardItemClick(item);
        }
        else
            open();
    }

    private static (string, Action) Popup<T>()
        where T : CardCollectionPopup => (typeof(T).Name, () => PopupManager.Open<T>(popup => popup.Initialize(Album)));
}
