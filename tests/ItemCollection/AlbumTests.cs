/*
 * Drives the item album of a running game, partly through calls on its handler and partly through
 * taps, drags and wheel turns on its popup. Tests that need gems in the album go through OpenWith
 * or Open, which take the waiting gems off the list, mark the given items and tap the album
 * button. Popup finds something only after that tap. The tests then let game time pass with
 * Game.RunFor and compare the handler's states, the user's gems and the popup's position.
 */
using Tests.DailyTests;
using Tests.ModelTests;
using Tests.TasksTests;
using State = RibbonRoom.ItemCollectionElement.Type;

namespace Tests.ItemCollectionTests;

public class AlbumTests : DailyTest
{
    /// <summary>
    /// Far and FarToo are two levels of one set on the first tab, whose row comes into view only by
    /// scrolling. Chest is on the second tab, so it decides which tab opens.
    /// </summary>
    private static readonly ItemInfo Far = new(151, 2),
        FarToo = new(151, 3),
        Chest = new(190, 1);

    /// <summary>
    /// Looked up at each use, so after a restart the tests talk to the handler that is current
    /// then.
    /// </summary>
    private static ItemCollectionHandler Album => ItemCollectionHandler.Current!;

    private static ItemCollectionPopup Popup => PopupManager.FindActivePopup<ItemCollectionPopup>()!;

    private BoardEntity Player => Game.Master.BoardEntity;

    [Fact]
    public void AnItemOnlyEverBecomesBetterKnownAndStandsOnOneList()
    {
        var finds = new Heard<ReportEvents.ItemCollectionItemUnlocked>();
        int gems = User.Gem;
        // Being seen elsewhere still counts as undiscovered, so the item can be found afterwards.
        Assert.True(Album.TryMarkSeenElsewhere(Far) && Album.IsUndiscovered(Far));
        Assert.True(Album.TryMarkFound(Far));
        // None of the three may be true, so with || each of them is evaluated when the test
        // passes.
        Assert.False(Album.TryMarkFound(Far) || Album.TryMarkSeenElsewhere(Far) || Album.IsUndiscovered(Far));
        Assert.Equal(gems, User.Gem);

        // The same state is set twice on purpose: the gem and the report belong to the change, so
        // the totals are one and not two.
        Album.SetState(Album.FindElement(Far)!, State.Discovered);
        Album.SetState(Album.FindElement(Far)!, State.Discovered);
        Assert.Equal((gems + 1, 1), (User.Gem, finds.Count));
        Assert.Single(Player.SeenItemList, Far);
        // The item went through the earlier states above, so an entry left behind on either list
        // would show here.
        Assert.DoesNotContain(Far, Player.SeenElseWhereItemList.Concat(Player.RewardClaimableItemList));
        Assert.False(Album.TryMarkFound(new(424242, 1)));
    }

    [Fact]
    public void WithoutGemsWaitingFindsAreDiscoveredUnpaid()
    {
        Album.TryMarkGemClaimable(Far);
        // Both are read while the game is still open, because Album goes through the current
        // handler.
        var (gems, data) = (User.Gem, Album.Data);
        ModelBench.Close();
        // The new handler gets the same player, whose list still holds the waiting gem of Far. So
        // Far stands for a gem left from before, and FarToo for a find made without gems.
        var album = new ItemCollectionHandler(new() { GemActive = false }, CurrentGame.MainBoardData, Player, data);
        album.Initialize();
        album.TryMarkFound(FarToo);
        Assert.Equal((State.Discovered, State.Discovered, gems), (album.GetDiscoveryState(Far), album.GetDiscoveryState(FarToo), User.Gem));
    }

    [Fact]
    public void TheTabsNameRealSetsOnceAndLeaveNoChainOut()
    {
        var sets = Album.Data.ItemCollectionTabList.SelectMany(tab => tab.SerializedItemSetList).ToList();
        Assert.Distinct(sets);
        Assert.All(sets, set => Assert.InRange(CurrentGame.MainBoardData.GetBoardItemSet(set)!.Items.Count, 1, 16));
        // Except leaves the sets of chains that no tab lists. With chains of 10 and 11 and a tab
        // with only 10, it would leave 11 and fail.
        Assert.Empty(CurrentGame.ItemChains.GetAllLinksOrderedByUnlockLevel().SelectMany(link => link.ItemSetIdList).Except(sets));
        Assert.DoesNotContain(Album.Data.AlwaysDiscoveryItems, Album.IsInCollection);
    }

    [Fact]
    public void ItStaysLockedUntilItsLevel()
    {
        Arrange(user => user.Level = Album.UnlockLevel - 1);
        Tap("HomeButton");
        Assert.False(Sees("AlbumButton/Badge"));
        Tap("AlbumButton");
        Assert.Equal("Reach level 3 to open your album", TextOf("UnlockLevelText"));
        Assert.False(Sees("TabBar"));

        // The level is raised directly on the user, so the features have to be told of it before
        // the badge is checked.
        User.Level++;
        CurrentGame.Features!.NotifyOfLevelUp();
        Assert.True(Sees("AlbumButton/Badge"));
    }

    [Fact]
    public void ItScrollsToEachGemAndPaysItOnceOverAKill()
    {
        OpenWith(Far, FarToo, Chest);
        int gems = User.Gem;
        Game.RunFor(6);
        Assert.True(Popup.ActivePage.IsRowVisible(Album.GetItemSetIdsOfTab(0).IndexOf(Far.SetID)));
        Assert.False(Popup.ActivePage.IsRowVisible(0));
        // The place is read once, so the second tap lands on the same spot and does not look for
        // the next button.
        var sticker = Game.GetScreenPosition("CollectRewardButton");
        // The px position counts Y from the other end: a sticker at 1000 is tapped at 2436 - 1000
        // = 1436.
        for (int taps = 0; taps < 2; taps++)
            Game.Tap($"px:{sticker.X:0},{2436 - sticker.Y:0}");
        Game.RunFor(2);
        Assert.Equal(gems + 1, User.Gem);
        AssertCountersShowTheRecord();

        // The gem must have reached the save before the kill. That FarToo still waits shows that
        // the second tap took nothing.
        Restart(isKilled: true);
        Assert.Equal(gems + 1, User.Gem);
        Assert.Equal((State.Discovered, State.RewardCollectable), (Album.GetDiscoveryState(Far), Album.GetDiscoveryState(FarToo)));
    }

    [Fact]
    public void ItOpensOnTheTabWithAGemAndTurnsItsPagesBySwipe()
    {
        OpenWith(Chest);
        Game.RunFor(2);
        Assert.Equal((1, 1), (Popup.ActiveTabIndex, Popup.Pager.CurrentPage));
        var row = Popup.ActivePage.Node.GetComponentsInChildren<ItemCollectionRowView>(activeOnly: true)[0];
        var pictures = row
            .StickerGrid.GetComponentsInChildren<ItemCollectionElementView>()
            .ConvertAll(sticker => sticker.ItemImage.Sprite!.Name);
        // The part after the last underscore is the level, so the pictures of a row must end in 1,
        // 2, 3 and so on, from left to right.
        Assert.Equal(Enumerable.Range(1, pictures.Count).Select(level => $"{level}"), pictures.Select(name => name.Split('_')[^1]));
        Tap("CollectRewardButton");
        // Open left only this one gem, so both badges must go with it.
        Assert.False(Sees("AlbumButton/Badge") || Sees("TabBar/Badge"));
        Game.Drag("px:150,1300", "px:950,1300");
        Game.RunFor(1.5f);
        Assert.Equal(0, Popup.ActiveTabIndex);
        // Its own tab leads back to the top of a page, and another tab to the other page.
        Game.ScrollWheel("px:560,1300", -6);
        Game.RunFor(1);
        Assert.False(Popup.ActivePage.IsRowVisible(0));
        foreach (var tab in new[] { 0, 1 })
        {
            Game.TapOn(Popup.TabBar.buttons[tab].Node);
            Game.RunFor(1);
            Assert.Equal((tab, true), (Popup.ActiveTabIndex, Popup.ActivePage.IsRowVisible(0)));
        }
    }

    [Fact]
    public void ASlowSwipeTurnsThePageAtOnce()
    {
        OpenWith(Far);
        Game.RunFor(4);
        Game.Drag("px:900,1300", "px:300,1300", 0.5f);
        Game.RunFor(0.7f);
        // The offset must be exactly one page width, so the page has come to rest and is not
        // merely on its way.
        Assert.Equal((1, Popup.Pager.Node.Size.X), (Popup.ActiveTabIndex, Popup.Pager.ScrollView.Offset.X));
    }

    [Fact]
    public void EachTapOnAGemInViewCollectsIt()
    {
        OpenWith(new(10, 1), new(11, 1), Far);
        int gems = User.Gem;
        Game.RunFor(2);
        // The places are worked out before the first tap, since a collected sticker no longer
        // shows up in the search.
        var places = WaitingStickers().ConvertAll(sticker => Camera.WorldToScreen(sticker.WorldRect.Center));
        Assert.Equal(2, places.Count);
        foreach (var place in places)
        {
            Game.Tap(place);
            // The wait is slightly longer than the delay before the album scrolls on, so the next
            // tap comes just after that delay has run out.
            Game.RunFor(Album.Data.AutoScrollDelayAfterCollect + 0.15f);
        }
        Assert.Equal(gems + 2, User.Gem);

        // The third comes by itself, and is caught while it still moves.
        Game.RunUntil(() => WaitingStickers().Count > 0);
        // Two positions 0.05 seconds apart differ only if the page is moving at this moment.
        float passed = Popup.ActivePage.GetNormalizedPosition();
        Game.RunFor(0.05f);
        Assert.NotEqual(passed, Popup.ActivePage.GetNormalizedPosition());
        Game.Tap("CollectRewardButton");
        Game.RunFor(1);
        Assert.Equal(gems + 3, User.Gem);
    }

    [Fact]
    public void ATouchStopsTheScroll()
    {
        OpenWith(Far);
        Game.RunFor(0.5f);
        Game.Tap("px:560,1300");
        float stopped = Popup.ActivePage.GetNormalizedPosition();
        Game.RunFor(2);
        // The bounds leave out both ends of the page, so a scroll that never began or was already
        // over fails here.
        Assert.InRange(stopped, 0.1f, 0.999f);
        Assert.Equal(stopped, Popup.ActivePage.GetNormalizedPosition());
        // Her tab leads there all the same.
        Game.TapOn(Popup.TabBar.buttons[0].Node);
        Game.RunFor(3);
        Assert.True(Popup.ActivePage.IsRowVisible(Album.GetItemSetIdsOfTab(0).IndexOf(Far.SetID)));

        // Nor does it begin under her finger.
        Game.PressKey(Key.Escape);
        Settle();
        Game.Tap("AlbumButton");
        // Waits only until input is accepted, so that the finger is down before the album starts
        // to scroll.
        Game.RunUntil(() => Game.AcceptsInput);
        Game.Press(Game.GetScreenPosition("px:560,1300"));
        Game.MoveTo(Game.GetScreenPosition("px:560,1200"));
        // Read after the finger has moved, so that the shift of the drag itself is not taken for a
        // scroll.
        float held = Popup.ActivePage.GetNormalizedPosition();
        Game.RunFor(2);
        Assert.Equal(held, Popup.ActivePage.GetNormalizedPosition(), 0.01f);
    }

    /// <summary>The list uses them again for what comes into view.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void AStickerThatWasPeeledOffIsWholeInItsNextPlace(float secondsLater)
    {
        ComeHome();
        // Every sticker has a gem, so there is one to peel off without any scrolling.
        ItemCollectionCheats.SetAllDiscovered(State.RewardCollectable);
        Tap("AlbumButton");
        Game.Tap("CollectRewardButton");
        // With 0 the scrolling begins right after the tap, with 1 a second of play lies between
        // them.
        Game.RunFor(secondsLater);
        // Down the page and up again all of them come by.
        foreach (int notches in new[] { -20, -20, 60 })
            Game.ScrollWheel("px:560,1300", notches);
        // Forty notches down and sixty up bring the list back to its top, wherever it started.
        Game.RunFor(1);
        Assert.All(Node.Root.GetComponentsInChildren<ItemCollectionElementView>(activeOnly: true), place =>
            Assert.Equal(
                (1, Vector2.One, Vector2.Zero),
                (place.Sticker.Alpha, place.Sticker.Node.Scale, place.Sticker.Node.AnchoredPosition)
            )
        );
    }

    [Fact]
    public void ItsPagesSpeakANewLanguage()
    {
        OpenWith(Far);
        // Only a difference from this name is checked, so the test does not depend on the wording
        // of a translation.
        string name = TextOf("ItemSetNameText");
        Localizer.Instance.SelectLanguage("ja");
        Game.Master.RestartApp();
        Settle();
        Tap("HomeButton");
        Tap("AlbumButton");
        Assert.NotEqual(name, TextOf("ItemSetNameText"));
    }

    [Fact]
    public void AfterAChainHasRetiredTheAlbumStillFindsItsStickers()
    {
        ComeHome(user =>
        {
            // The level comes first, because it decides which chains are overdue.
            user.Level = 17;
            PlayerCheats.RetireOverdueChains();
        });
        Open(new ItemInfo(22, 3));
        Game.RunFor(6);
        Assert.True(Popup.ActivePage.IsRowVisible(Album.GetItemSetIdsOfTab(0).IndexOf(22)));
        Assert.True(Sees("CollectRewardButton"));
    }

    /// <summary>
    /// Finds the gem buttons that a tap can reach: the button is active and its centre lies inside
    /// the page. One that is cut off beyond its centre is left out.
    /// </summary>
    private static List<Node> WaitingStickers()
    {
        var view = Popup.ActivePage.Node.WorldRect;
        return Popup
            .ActivePage.Node.GetComponentsInChildren<ItemCollectionElementView>(activeOnly: true)
            .ConvertAll(sticker => sticker.CollectRewardButton.Node)
            .FindAll(button => button.Active && view.Contains(button.WorldRect.Center));
    }

    private void OpenWith(params ItemInfo[] finds)
    {
        ComeHome();
        Open(finds);
    }

    private void Open(params ItemInfo[] finds)
    {
        // ToList makes a copy, because SetState changes the list during the walk. SetState is used
        // since TryMarkSeenElsewhere refuses an item that has been found.
        Player.RewardClaimableItemList.ToList().ForEach(item => Album.SetState(Album.FindElement(item)!, State.SeenElseWhere));
        foreach (var item in finds)
            Album.TryMarkGemClaimable(item);
        Tap("AlbumButton");
    }
}
