/*
 * Checks how an item moves from undiscovered to discovered, when its gem is paid, and how the
 * album popup presents both. The tests of the rules call the handler directly and read the user
 * and the save. The tests of the popup start with GoHomeAndOpenAlbumWithGemsToClaim, which goes
 * home, leaves gems only on the given items and opens the album, and AlbumPopup can be used only
 * after that. The popup scrolls to a waiting gem by itself, so the time that a test lets pass
 * decides whether it meets the scroll before its start, on its way or at its end.
 */
using Tests.DailyTests;
using Tests.ModelTests;
using Tests.TasksTests;
using State = RibbonRoom.DiscoverableItem.Type;

namespace Tests.ItemCollectionTests;

/// <summary>The album shows which items a player has discovered, and gives a gem for each new one.</summary>
public class ItemAlbumTests : HomeScreenTestBase
{
    /// <summary>
    /// Tabs and pages are both counted from 0, so one index serves the tab bar, the pager and
    /// GetItemSetIdsOfTab.
    /// </summary>
    private const int PhotoSetId = 151,
        FirstPageIndex = 0,
        SecondPageIndex = 1;

    private const string PointerPositionOnAlbumPage = "px:560,1300";

    /// <summary>
    /// The two photo items share a row of the first page that is out of view until the album
    /// scrolls. The chest is on the second page, so the album has to change its page for it.
    /// </summary>
    private static readonly ItemInfo PhotoItem = new(PhotoSetId, 2),
        PhotoItemOfNextLevel = new(PhotoSetId, 3),
        ChestOnSecondPage = new(ItemSetIDs.WonderChest, 1);

    /// <summary>
    /// Read anew at each use, so it gives the handler of the running game after a restart as well.
    /// </summary>
    private static ItemCollectionHandler ItemAlbum => ItemCollectionHandler.Current!;

    private static ItemCollectionPopup AlbumPopup => PopupManager.FindActivePopup<ItemCollectionPopup>()!;

    /// <summary>
    /// Joins the sets of the tabs without removing duplicates, so a set that stands on two tabs
    /// appears twice and can be noticed.
    /// </summary>
    private static List<int> ItemSetsInAlbum =>
        [.. ItemAlbum.CollectionData.ItemCollectionTabList.SelectMany(tab => tab.SerializedItemSetList)];

    private PlayerSave Player => Game.GameRoot.PlayerSave;

    /// <summary>
    /// The result of each call tells whether the state changed: true on the way from seen to
    /// obtained, false for a repetition and for a step back.
    /// </summary>
    [Fact]
    public void TheDiscoveryStateOfAnItemOnlyImproves()
    {
        Assert.True(ItemAlbum.TryMarkSeenButNotObtained(PhotoItem));
        Assert.True(ItemAlbum.IsUndiscovered(PhotoItem));
        Assert.True(ItemAlbum.TryMarkObtained(PhotoItem));
        Assert.False(ItemAlbum.IsUndiscovered(PhotoItem));

        Assert.False(ItemAlbum.TryMarkObtained(PhotoItem));
        Assert.False(ItemAlbum.TryMarkSeenButNotObtained(PhotoItem));
    }

    [Fact]
    public void AnItemWhoseDiscoveryWasUndoneCanBeDiscoveredAgain()
    {
        // The exception must come out of ChangeSaveOrRestore again after the save is restored, or
        // Assert.Throws fails.
        Assert.Throws<InvalidOperationException>(() =>
            CurrentGame.ChangeSaveOrRestore(() =>
            {
                ItemAlbum.TryMarkObtained(PhotoItem);
                throw new InvalidOperationException();
            })
        );
        // This asks the album and not the save, so the album has to follow the restored save too.
        Assert.True(ItemAlbum.IsUndiscovered(PhotoItem));
        Assert.True(ItemAlbum.TryMarkObtained(PhotoItem));
    }

    [Fact]
    public void TheGemForAnItemIsGrantedOnceAndOnlyWhenThePlayerCollectsIt()
    {
        int gems = User.Gem;
        ItemAlbum.TryMarkSeenButNotObtained(PhotoItem);
        ItemAlbum.TryMarkObtained(PhotoItem);
        ItemAlbum.TryMarkObtained(PhotoItem);
        // The item was marked as obtained twice by now, yet the gem waits for the player to
        // collect it.
        Assert.Equal(gems, User.Gem);

        // The second claim meets an item that is already discovered, so the total rises by one and
        // not by two.
        ClaimDiscoveryGemOfPhotoItem();
        ClaimDiscoveryGemOfPhotoItem();
        Assert.Equal(gems + 1, User.Gem);
    }

    [Fact]
    public void ADiscoveredItemIsReportedOnce()
    {
        // Recording starts before the item is obtained, so a report at that step and another at
        // the claim would add up to two.
        var reports = new RecordedBusEvents<AnalyticsEvents.ItemCollectionItemUnlocked>();
        ItemAlbum.TryMarkObtained(PhotoItem);
        ClaimDiscoveryGemOfPhotoItem();
        ClaimDiscoveryGemOfPhotoItem();
        Assert.Single(reports);
    }

    [Fact]
    public void ADiscoveredItemIsSavedOnceAndOnlyInTheListOfDiscoveredItems()
    {
        ItemAlbum.TryMarkObtained(PhotoItem);
        ClaimDiscoveryGemOfPhotoItem();
        ClaimDiscoveryGemOfPhotoItem();
        // Assert.Single also fails on a second entry, which the repeated claim could otherwise
        // add.
        Assert.Single(Player.SeenItemList, PhotoItem);
        Assert.DoesNotContain(PhotoItem, Player.SeenElseWhereItemList);
        Assert.DoesNotContain(PhotoItem, Player.RewardClaimableItemList);
    }

    /// <summary>
    /// Does what collecting the gem does to the state, without opening the popup. The item must be
    /// in the album, since the result of the search is used without a check for null.
    /// </summary>
    private static void ClaimDiscoveryGemOfPhotoItem() =>
        ItemAlbum.SetDiscoveryStateAndGrantGemIfDue(ItemAlbum.FindDiscoverableItem(PhotoItem)!, State.Discovered);

    [Fact]
    public void AnUnknownItemIsNotFoundInTheAlbum()
    {
        const int UnknownSetId = 424242;
        Assert.False(ItemAlbum.TryMarkObtained(new(UnknownSetId, 1)));
    }

    [Fact]
    public void ItemsAreDiscoveredWithoutCollectingAGemIfTheConfigSwitchesGemsOff()
    {
        var itemWithUncollectedGem = PhotoItem;
        var itemObtainedLater = PhotoItemOfNextLevel;
        // This gem is still waiting when the album restarts, while the other item is obtained only
        // afterwards. Together they cover both ways to become discovered without a gem.
        ItemAlbum.TryMarkGemClaimable(itemWithUncollectedGem);
        int gems = User.Gem;
        var album = RestartAlbumWithoutGems();
        Assert.Equal(State.Discovered, album.GetDiscoveryState(itemWithUncollectedGem));
        album.TryMarkObtained(itemObtainedLater);
        Assert.Equal(State.Discovered, album.GetDiscoveryState(itemObtainedLater));
        Assert.Equal(gems, User.Gem);

        ItemCollectionHandler RestartAlbumWithoutGems()
        {
            // Has to be read before the game closes, because ItemAlbum goes through the current
            // handler.
            var data = ItemAlbum.CollectionData;
            GameModelTestBase.CloseGame();
            // Player is handed on unchanged, so the new album starts with the waiting gem in the
            // save.
            var newAlbum = new ItemCollectionHandler(new() { GemActive = false }, CurrentGame.MainBoardData, Player, data);
            newAlbum.Initialize();
            return newAlbum;
        }
    }

    [Fact]
    public void TheAlbumContainsEachItemSetOfTheItemChainsOnce()
    {
        var setsOfItemChains = CurrentGame.ItemChains.GetChainVersionsSortedByUnlockLevel().SelectMany(link => link.SpawnedItemSetIds);
        Assert.Distinct(ItemSetsInAlbum);
        // Only one direction is checked: each set of a chain must be in the album, but the album
        // may hold sets that belong to no chain.
        Assert.Empty(setsOfItemChains.Except(ItemSetsInAlbum));
    }

    [Fact]
    public void ItemsThatAreDiscoveredFromTheStartAreNotInTheAlbum() =>
        Assert.DoesNotContain(ItemAlbum.CollectionData.AlwaysDiscoveryItems, ItemAlbum.IsVisibleInCollection);

    [Fact]
    public void EachItemSetFitsIntoOneRowOfTheAlbum()
    {
        const int PlacesInARow = 16;
        // A set without items fails just as one with 17 does.
        Assert.All(ItemSetsInAlbum, set =>
            Assert.InRange(CurrentGame.MainBoardData.GetItemSetInCurrentChainVersion(set)!.Items.Count, 1, PlacesInARow)
        );
    }

    [Fact]
    public void TheAlbumAndItsBadgeAreLockedUntilTheUnlockLevel()
    {
        // The text below names level 3, so the player starts at level 2.
        RestartWithChangedSave(user => user.Level = ItemAlbum.UnlockLevel - 1);
        // There are gems to collect, so an unlocked album would show the badge.
        Assert.NotEmpty(Player.RewardClaimableItemList);
        Tap("HomeButton");
        Assert.False(IsVisible("AlbumButton/Badge"));
        Tap("AlbumButton");
        Assert.Equal("Reach level 3 to open your album", GetText("UnlockLevelText"));
        Assert.False(IsVisible("TabBar"));

        User.Level++;
        // Changing the level on the user does not pass through the game's own level-up, so the
        // features are notified here.
        CurrentGame.Features!.NotifyOfLevelUp();
        Assert.True(IsVisible("AlbumButton/Badge"));
    }

    [Fact]
    public void AGemIsGrantedOnceDespiteADoubleTapAndACrash()
    {
        // The second tap must not collect the gem of the next item.
        GoHomeAndOpenAlbumWithGemsToClaim(PhotoItem, PhotoItemOfNextLevel);
        int gems = User.Gem;
        WaitUntilAlbumHasScrolledToItemWithGem();
        // Both taps use this one position. Looking the button up again could lead the second tap
        // to another item.
        var gemButton = Game.GetScreenPosition("ClaimGemButton");
        Game.Tap(gemButton);
        Game.Tap(gemButton);
        Game.RunFor(2);
        Assert.Equal(gems + 1, User.Gem);
        AssertGemAndEnergyCountersMatchSave();

        // After a crash only what was already saved is left, so this shows that the gem and the
        // state were saved together.
        RestartAndGoHome(isCrash: true);
        Assert.Equal(gems + 1, User.Gem);
        Assert.Equal(State.Discovered, ItemAlbum.GetDiscoveryState(PhotoItem));
        // The gem of the next item is still there, so the second tap did not collect it.
        Assert.Equal(State.RewardCollectable, ItemAlbum.GetDiscoveryState(PhotoItemOfNextLevel));

        void WaitUntilAlbumHasScrolledToItemWithGem()
        {
            Game.RunFor(6);
            // The two checks belong together: the row is in view and the top of the page is not,
            // so the page really scrolled.
            Assert.True(IsItemSetVisibleOnFirstPage(PhotoItem.SetID));
            Assert.False(IsFirstRowOfOpenPageVisible());
        }
    }

    [Fact]
    public void TheAlbumOpensOnThePageWithAnUncollectedGem()
    {
        GoHomeAndOpenAlbumWithGemsToClaim(ChestOnSecondPage);
        Game.RunFor(2);
        // The tab bar and the pager each keep their own position, and both have to point to the
        // same page.
        Assert.Equal(SecondPageIndex, AlbumPopup.ActiveTabIndex);
        Assert.Equal(SecondPageIndex, AlbumPopup.TabPager.CurrentPage);
    }

    [Fact]
    public void TheBadgesDisappearWhenTheLastGemIsCollected()
    {
        GoHomeAndOpenAlbumWithGemsToClaim(ChestOnSecondPage);
        Game.RunFor(2);
        // Seen first, so that its absence after the tap means something. The helper left just this
        // one gem.
        Assert.True(IsVisible("TabBar/Badge"));
        Tap("ClaimGemButton");
        Assert.False(IsVisible("AlbumButton/Badge"));
        Assert.False(IsVisible("TabBar/Badge"));
    }

    [Fact]
    public void TheAlbumShowsTheItemsOfASetInTheOrderOfTheirLevels()
    {
        GoHomeAndOpenAlbumWithGemsToClaim(ChestOnSecondPage);
        Game.RunFor(2);
        // The first active row is the top row of the second page, as the chest needs no long
        // scroll.
        var row = AlbumPopup.ActiveTabPage.Node.GetComponentsInChildren<ItemCollectionRowView>(activeOnly: true)[0];
        // The name of a picture ends with the level of its item.
        var levels = row
            .ItemGrid.GetComponentsInChildren<ItemCollectionItemView>()
            .ConvertAll(sticker => sticker.ItemImage.Sprite!.Name.Split('_')[^1]);
        // The expected list is as long as the one found, so a row of three must read 1, 2, 3. A
        // gap or a swap fails.
        Assert.Equal(Enumerable.Range(1, levels.Count).Select(level => $"{level}"), levels);
    }

    [Fact]
    public void ASwipeOrATapOnATabChangesTheAlbumPage()
    {
        OpenSecondPageOfAlbum();
        SwipeToFirstPage();
        Assert.Equal(FirstPageIndex, AlbumPopup.ActiveTabIndex);

        TapTab(SecondPageIndex);
        Assert.Equal(SecondPageIndex, AlbumPopup.ActiveTabIndex);
        Assert.True(IsFirstRowOfOpenPageVisible());

        void SwipeToFirstPage()
        {
            // A drag to the right brings back the page on the left.
            Game.Drag("px:150,1300", "px:950,1300");
            Game.RunFor(1.5f);
        }
    }

    [Fact]
    public void ATapOnTheOpenTabScrollsToTheTopOfItsPage()
    {
        OpenSecondPageOfAlbum();
        ScrollDown();
        // Without this check the test would also pass if the page had never moved.
        Assert.False(IsFirstRowOfOpenPageVisible());

        TapTab(SecondPageIndex);
        Assert.Equal(SecondPageIndex, AlbumPopup.ActiveTabIndex);
        Assert.True(IsFirstRowOfOpenPageVisible());

        void ScrollDown()
        {
            Game.ScrollWheel(PointerPositionOnAlbumPage, -6);
            Game.RunFor(1);
        }
    }

    private void OpenSecondPageOfAlbum()
    {
        GoHomeAndOpenAlbumWithGemsToClaim(ChestOnSecondPage);
        Game.RunFor(2);
        // The album would otherwise scroll back to the gem.
        Tap("ClaimGemButton");
    }

    private static bool IsFirstRowOfOpenPageVisible() => AlbumPopup.ActiveTabPage.IsRowVisible(0);

    /// <summary>
    /// The position of a set in the list of its tab is also the number of its row, so the third set
    /// is in row 2.
    /// </summary>
    private static bool IsItemSetVisibleOnFirstPage(int itemSetId) =>
        AlbumPopup.ActiveTabPage.IsRowVisible(ItemAlbum.GetItemSetIdsOfTab(FirstPageIndex).IndexOf(itemSetId));

    private void TapTab(int tabIndex)
    {
        Game.TapNode(AlbumPopup.TabBar.buttons[tabIndex].Node);
        // Leaves time for the page to turn or to scroll up before a test looks at it.
        Game.RunFor(1);
    }

    [Fact]
    public void ASlowSwipeChangesTheAlbumPageAsSoonAsThePointerIsReleased()
    {
        GoHomeAndOpenAlbumWithGemsToClaim(PhotoItem);
        // The automatic scroll to the photo item should be over before the swipe begins.
        Game.RunFor(4);
        Game.Drag("px:900,1300", "px:300,1300", seconds: 0.5f);
        const float SecondsToTurnPage = 0.7f;
        Game.RunFor(SecondsToTurnPage);
        Assert.Equal(SecondPageIndex, AlbumPopup.ActiveTabIndex);
        float widthOfAPage = AlbumPopup.TabPager.Node.Size.X;
        // On the first page the offset is 0 and on the second it is one page width. An exact match
        // means that the page has stopped there.
        Assert.Equal(widthOfAPage, AlbumPopup.TabPager.ScrollView.ScrollOffset.X);
    }

    [Fact]
    public void ThePlayerCanCollectTheNextGemWhileTheAlbumScrolls()
    {
        // The first two items are in view as soon as the album opens. The photo item is not, so
        // the album must scroll to it after the second gem.
        GoHomeAndOpenAlbumWithGemsToClaim(new(ItemSetIDs.MakeUpBag, 1), new(ItemSetIDs.MakeUp, 1), PhotoItem);
        int gems = User.Gem;
        CollectFirstTwoGems();
        Assert.Equal(gems + 2, User.Gem);

        // Stops at the first moment the button is in view, when the page is still on its way.
        Game.RunUntil(() => FindVisibleClaimGemButtons().Count > 0);
        AssertAlbumIsScrolling();
        Game.Tap("ClaimGemButton");
        Game.RunFor(1);
        Assert.Equal(gems + 3, User.Gem);

        void CollectFirstTwoGems()
        {
            Game.RunFor(2);
            // The positions are computed before the first tap, because a sticker that is collected
            // drops out of the search.
            var places = FindVisibleClaimGemButtons().ConvertAll(sticker => Camera.WorldToScreen(sticker.WorldRect.Center));
            Assert.Equal(2, places.Count);
            foreach (var place in places)
            {
                Game.Tap(place);
                // Waits just longer than the delay after which the album scrolls on, so that each
                // tap is handled on its own.
                Game.RunFor(ItemAlbum.CollectionData.AutoScrollDelayAfterCollect + 0.15f);
            }
        }

        void AssertAlbumIsScrolling()
        {
            // The page moves if its position changes within 0.05 seconds. A page at rest gives the
            // same number twice.
            float position = AlbumPopup.ActiveTabPage.GetNormalizedScrollPosition();
            Game.RunFor(0.05f);
            Assert.NotEqual(position, AlbumPopup.ActiveTabPage.GetNormalizedScrollPosition());
        }
    }

    [Fact]
    public void ATouchStopsTheAutomaticScroll()
    {
        GoHomeAndOpenAlbumWithGemsToClaim(PhotoItem);
        RunUntilAlbumIsScrolling();
        Game.Tap(PointerPositionOnAlbumPage);
        float stopped = AlbumPopup.ActiveTabPage.GetNormalizedScrollPosition();
        // The touch stopped the scroll on its way.
        Assert.InRange(stopped, 0.1f, 0.999f);
        Game.RunFor(2);
        // Two seconds would be enough for the scroll to go on, so an equal position shows that it
        // was given up.
        Assert.Equal(stopped, AlbumPopup.ActiveTabPage.GetNormalizedScrollPosition());
    }

    [Fact]
    public void AfterATouchStoppedTheAutomaticScrollATapOnTheOpenTabContinuesIt()
    {
        GoHomeAndOpenAlbumWithGemsToClaim(PhotoItem);
        RunUntilAlbumIsScrolling();
        Game.Tap(PointerPositionOnAlbumPage);
        // The tab is already open, so this tap changes no page. With a gem waiting it leads to the
        // gem and not to the top.
        Game.TapNode(AlbumPopup.TabBar.buttons[FirstPageIndex].Node);
        Game.RunFor(3);
        Assert.True(IsItemSetVisibleOnFirstPage(PhotoItem.SetID));
    }

    [Fact]
    public void TheAutomaticScrollDoesNotStartWhileThePlayerHoldsThePage()
    {
        GoHomeAndOpenAlbumWithGemsToClaim(PhotoItem);
        ReopenAlbumAndHoldPageAtOnce();
        // Taken after the pointer has moved, so the distance of the drag is already part of it.
        float held = AlbumPopup.ActiveTabPage.GetNormalizedScrollPosition();
        Game.RunFor(2);
        Assert.Equal(held, AlbumPopup.ActiveTabPage.GetNormalizedScrollPosition(), 0.01f);

        void ReopenAlbumAndHoldPageAtOnce()
        {
            Game.PressKey(Key.Escape);
            WaitUntilIdle();
            Game.Tap("AlbumButton");
            // Any longer wait could let the automatic scroll begin before the pointer is down.
            Game.RunUntil(() => Game.AcceptsInput);
            Game.PressPointer(Game.GetScreenPosition("px:560,1300"));
            // The pointer is not released, so the page counts as held during the two seconds that
            // follow.
            Game.MovePointerTo(Game.GetScreenPosition("px:560,1200"));
        }
    }

    /// <summary>After a gem is collected, the list reuses its view for another item.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void ScrollingAfterPeelingOffAStickerShowsAllStickersCompletely(float secondsUntilScroll)
    {
        UnlockAlbumAndGoHome();
        // Gives each sticker a gem, so the first button can be tapped without waiting for a
        // scroll.
        ItemCollectionCheats.SetAllDiscovered(State.RewardCollectable);
        Tap("AlbumButton");
        Game.Tap("ClaimGemButton");
        // With 0 seconds the view can be reused while the sticker still peels off, with 1 second
        // some time after the tap.
        Game.RunFor(secondsUntilScroll);
        ScrollDownAndUpAgain();
        Assert.All(Node.Root.GetComponentsInChildren<ItemCollectionItemView>(activeOnly: true), sticker =>
        {
            // Peeling changes how the picture looks and where it is, so a reused view has to be
            // back at full opacity, normal size and its own place.
            Assert.Equal(1, sticker.StickerPicture.Alpha);
            Assert.Equal(Vector2.One, sticker.StickerPicture.Node.Scale);
            Assert.Equal(Vector2.Zero, sticker.StickerPicture.Node.AnchoredPosition);
        });

        void ScrollDownAndUpAgain()
        {
            // The way up is twenty notches longer than the way down, so the list surely ends at
            // its top.
            foreach (int notches in new[] { -20, -20, 60 })
                Game.ScrollWheel(PointerPositionOnAlbumPage, notches);
            Game.RunFor(1);
        }
    }

    [Fact]
    public void TheAlbumShowsTheNewLanguageAfterALanguageChange()
    {
        GoHomeAndOpenAlbumWithGemsToClaim(PhotoItem);
        // The test compares against this name only, so it needs no knowledge of the translated
        // text.
        string name = GetText("ItemSetNameText");
        Localizer.Instance.SelectLanguage("ja");
        // The language is chosen first, and the restart then builds the album anew with it.
        Game.GameRoot.GameRestart.RestartApp();
        WaitUntilIdle();
        Tap("HomeButton");
        Tap("AlbumButton");
        Assert.NotEqual(name, GetText("ItemSetNameText"));
    }

    [Fact]
    public void TheAlbumStillScrollsToAnItemOfAnArchivedChain()
    {
        const int PlayerLevelWhenSportsGearIsArchived = 19;
        UnlockAlbumAndGoHome(user =>
        {
            // Set before the chains are archived, because the level decides which of them are
            // overdue.
            user.Level = PlayerLevelWhenSportsGearIsArchived;
            PlayerCheats.ArchiveOverdueItemChains();
        });
        OpenAlbumWithGemsToClaim(new ItemInfo(ItemSetIDs.SportsGear, 3));
        const int SecondsUntilAlbumHasScrolled = 6;
        Game.RunFor(SecondsUntilAlbumHasScrolled);
        // If the set had left the tab along with its chain, there would be no row to find here.
        Assert.True(IsItemSetVisibleOnFirstPage(ItemSetIDs.SportsGear));
        Assert.True(IsVisible("ClaimGemButton"));
    }

    /// <summary>
    /// Long enough for the scroll to the photo item to have begun and too short for it to arrive.
    /// Another item or speed may need another time.
    /// </summary>
    private void RunUntilAlbumIsScrolling() => Game.RunFor(0.5f);

    /// <summary>
    /// Returns buttons that a tap can hit: active ones whose centre is inside the visible page. A
    /// button of which only the edge shows is left out.
    /// </summary>
    private static List<Node> FindVisibleClaimGemButtons()
    {
        var view = AlbumPopup.ActiveTabPage.Node.WorldRect;
        return AlbumPopup
            .ActiveTabPage.Node.GetComponentsInChildren<ItemCollectionItemView>(activeOnly: true)
            .ConvertAll(sticker => sticker.ClaimGemButton.Node)
            .FindAll(button => button.Active && view.Contains(button.WorldRect.Center));
    }

    /// <summary>The album is already unlocked at the level of the prize wheel.</summary>
    private void UnlockAlbumAndGoHome(Action<UserEntity>? changeUser = null) => ReachPrizeWheelLevelAndGoHome(changeUser);

    private void GoHomeAndOpenAlbumWithGemsToClaim(params ItemInfo[] itemsWithGem)
    {
        UnlockAlbumAndGoHome();
        OpenAlbumWithGemsToClaim(itemsWithGem);
    }

    /// <summary>
    /// Expects the home screen, where the album button is. Items are marked before the tap, because
    /// the album picks its page and its scroll by the gems that wait.
    /// </summary>
    private void OpenAlbumWithGemsToClaim(params ItemInfo[] itemsWithGem)
    {
        // The loop runs over a copy, since each change takes an item off this list. The state is
        // set directly because the TryMark methods refuse a step back.
        Player
            .RewardClaimableItemList.ToList()
            .ForEach(item => ItemAlbum.SetDiscoveryStateAndGrantGemIfDue(ItemAlbum.FindDiscoverableItem(item)!, State.SeenElseWhere));
        foreach (var item in itemsWithGem)
            ItemAlbum.TryMarkGemClaimable(item);
        Tap("AlbumButton");
    }
}
