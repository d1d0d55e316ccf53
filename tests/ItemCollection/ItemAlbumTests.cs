using Tests.DailyTests;
using Tests.ModelTests;
using Tests.TasksTests;
using State = RibbonRoom.ItemCollectionElement.Type;

namespace Tests.ItemCollectionTests;

/// <summary>The album shows which items a player has discovered, and gives a gem for each new one.</summary>
public class ItemAlbumTests : DailyTestBase
{
    private const int PhotoSetId = 151;

    /// <summary>Items far down on the first page, so that the album has to scroll to them.</summary>
    private static readonly ItemInfo PhotoItem = new(PhotoSetId, 2),
        NextPhotoItem = new(PhotoSetId, 3),
        ChestOnSecondPage = new(ItemSetIDs.WonderChest, 1);

    private static ItemCollectionHandler Album => ItemCollectionHandler.Current!;

    private static ItemCollectionPopup Popup => PopupManager.FindActivePopup<ItemCollectionPopup>()!;

    private BoardEntity Player => Game.Master.BoardEntity;

    [Fact]
    public void TheDiscoveryStateOfAnItemOnlyImprovesAndItsGemIsGrantedOnce()
    {
        var reports = new RecordedEvents<ReportEvents.ItemCollectionItemUnlocked>();
        int gems = User.Gem;
        Assert.True(Album.TryMarkSeenElsewhere(PhotoItem) && Album.IsUndiscovered(PhotoItem));
        Assert.True(Album.TryMarkFound(PhotoItem));
        Assert.False(Album.TryMarkFound(PhotoItem) || Album.TryMarkSeenElsewhere(PhotoItem) || Album.IsUndiscovered(PhotoItem));
        Assert.Equal(gems, User.Gem);

        Album.SetDiscoveryState(Album.FindElement(PhotoItem)!, State.Discovered);
        Album.SetDiscoveryState(Album.FindElement(PhotoItem)!, State.Discovered);
        Assert.Equal((gems + 1, 1), (User.Gem, reports.Count));
        Assert.Single(Player.SeenItemList, PhotoItem);
        Assert.DoesNotContain(PhotoItem, Player.SeenElseWhereItemList.Concat(Player.RewardClaimableItemList));
        Assert.False(Album.TryMarkFound(new(424242, 1)));
    }

    [Fact]
    public void ItemsWithAWaitingGemAreDiscoveredWithoutItIfGemsAreSwitchedOff()
    {
        Album.TryMarkGemClaimable(PhotoItem);
        var (gems, data) = (User.Gem, Album.Data);
        ModelTestBase.CloseGame();
        var album = new ItemCollectionHandler(new() { GemActive = false }, CurrentGame.MainBoardData, Player, data);
        album.Initialize();
        album.TryMarkFound(NextPhotoItem);
        Assert.Equal((State.Discovered, State.Discovered), (album.GetDiscoveryState(PhotoItem), album.GetDiscoveryState(NextPhotoItem)));
        Assert.Equal(gems, User.Gem);
    }

    [Fact]
    public void TheTabsContainEachItemSetOnceAndAllSetsOfTheItemChains()
    {
        var sets = Album.Data.ItemCollectionTabList.SelectMany(tab => tab.SerializedItemSetList).ToList();
        Assert.Distinct(sets);
        Assert.All(sets, set => Assert.InRange(CurrentGame.MainBoardData.GetBoardItemSet(set)!.Items.Count, 1, 16));
        Assert.Empty(CurrentGame.ItemChains.GetAllLinksOrderedByUnlockLevel().SelectMany(link => link.ItemSetIdList).Except(sets));
        Assert.DoesNotContain(Album.Data.AlwaysDiscoveryItems, Album.IsInCollection);
    }

    [Fact]
    public void TheAlbumIsLockedUntilItsUnlockLevel()
    {
        RestartWith(user => user.Level = Album.UnlockLevel - 1);
        Tap("HomeButton");
        Assert.False(IsVisible("AlbumButton/Badge"));
        Tap("AlbumButton");
        Assert.Equal("Reach level 3 to open your album", GetText("UnlockLevelText"));
        Assert.False(IsVisible("TabBar"));

        User.Level++;
        CurrentGame.Features!.NotifyOfLevelUp();
        Assert.True(IsVisible("AlbumButton/Badge"));
    }

    [Fact]
    public void TheAlbumScrollsToAnItemWithAGemThatIsGrantedOnceDespiteADoubleTapOrACrash()
    {
        GoHomeAndOpenAlbumWithGemsFor(PhotoItem, NextPhotoItem, ChestOnSecondPage);
        int gems = User.Gem;
        Game.RunFor(6);
        Assert.True(Popup.ActivePage.IsRowVisible(Album.GetItemSetIdsOfTab(0).IndexOf(PhotoItem.SetID)));
        Assert.False(Popup.ActivePage.IsRowVisible(0));
        var sticker = Game.GetScreenPosition("CollectRewardButton");
        for (int taps = 0; taps < 2; taps++)
            Game.Tap($"px:{sticker.X:0},{2436 - sticker.Y:0}");
        Game.RunFor(2);
        Assert.Equal(gems + 1, User.Gem);
        AssertCountersMatchSave();

        Restart(isKilled: true);
        Assert.Equal(gems + 1, User.Gem);
        Assert.Equal(
            (State.Discovered, State.RewardCollectable),
            (Album.GetDiscoveryState(PhotoItem), Album.GetDiscoveryState(NextPhotoItem))
        );
    }

    [Fact]
    public void TheAlbumOpensOnThePageWithAGemAndASwipeTurnsThePage()
    {
        GoHomeAndOpenAlbumWithGemsFor(ChestOnSecondPage);
        Game.RunFor(2);
        Assert.Equal((1, 1), (Popup.ActiveTabIndex, Popup.Pager.CurrentPage));
        var row = Popup.ActivePage.Node.GetComponentsInChildren<ItemCollectionRowView>(activeOnly: true)[0];
        var pictures = row
            .StickerGrid.GetComponentsInChildren<ItemCollectionElementView>()
            .ConvertAll(sticker => sticker.ItemImage.Sprite!.Name);
        Assert.Equal(Enumerable.Range(1, pictures.Count).Select(level => $"{level}"), pictures.Select(name => name.Split('_')[^1]));
        Tap("CollectRewardButton");
        Assert.False(IsVisible("AlbumButton/Badge") || IsVisible("TabBar/Badge"));
        Game.Drag("px:150,1300", "px:950,1300");
        Game.RunFor(1.5f);
        Assert.Equal(0, Popup.ActiveTabIndex);
        // A tap on the open tab scrolls back to the top, and a tap on another tab turns the page.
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
    public void ASlowSwipeTurnsThePageWithoutADelay()
    {
        GoHomeAndOpenAlbumWithGemsFor(PhotoItem);
        Game.RunFor(4);
        Game.Drag("px:900,1300", "px:300,1300", 0.5f);
        Game.RunFor(0.7f);
        Assert.Equal((1, Popup.Pager.Node.Size.X), (Popup.ActiveTabIndex, Popup.Pager.ScrollView.Offset.X));
    }

    [Fact]
    public void ThePlayerCanCollectTheNextGemWithoutWaitingForTheScroll()
    {
        GoHomeAndOpenAlbumWithGemsFor(new(ItemSetIDs.MakeUpBag, 1), new(ItemSetIDs.MakeUp, 1), PhotoItem);
        int gems = User.Gem;
        Game.RunFor(2);
        var places = FindVisibleGemButtons().ConvertAll(sticker => Camera.WorldToScreen(sticker.WorldRect.Center));
        Assert.Equal(2, places.Count);
        foreach (var place in places)
        {
            Game.Tap(place);
            Game.RunFor(Album.Data.AutoScrollDelayAfterCollect + 0.15f);
        }
        Assert.Equal(gems + 2, User.Gem);

        // The album scrolls to the third gem, which can be tapped while the page still moves.
        Game.RunUntil(() => FindVisibleGemButtons().Count > 0);
        float passed = Popup.ActivePage.GetNormalizedPosition();
        Game.RunFor(0.05f);
        Assert.NotEqual(passed, Popup.ActivePage.GetNormalizedPosition());
        Game.Tap("CollectRewardButton");
        Game.RunFor(1);
        Assert.Equal(gems + 3, User.Gem);
    }

    [Fact]
    public void ATouchStopsTheAutomaticScroll()
    {
        GoHomeAndOpenAlbumWithGemsFor(PhotoItem);
        Game.RunFor(0.5f);
        Game.Tap("px:560,1300");
        float stopped = Popup.ActivePage.GetNormalizedPosition();
        Game.RunFor(2);
        Assert.InRange(stopped, 0.1f, 0.999f);
        Assert.Equal(stopped, Popup.ActivePage.GetNormalizedPosition());
        // A tap on the open tab scrolls on to the gem.
        Game.TapOn(Popup.TabBar.buttons[0].Node);
        Game.RunFor(3);
        Assert.True(Popup.ActivePage.IsRowVisible(Album.GetItemSetIdsOfTab(0).IndexOf(PhotoItem.SetID)));
    }

    [Fact]
    public void TheAutomaticScrollDoesNotStartWhileThePlayerHoldsThePage()
    {
        GoHomeAndOpenAlbumWithGemsFor(PhotoItem);
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Game.Tap("AlbumButton");
        Game.RunUntil(() => Game.AcceptsInput);
        Game.PressPointer(Game.GetScreenPosition("px:560,1300"));
        Game.MovePointerTo(Game.GetScreenPosition("px:560,1200"));
        float held = Popup.ActivePage.GetNormalizedPosition();
        Game.RunFor(2);
        Assert.Equal(held, Popup.ActivePage.GetNormalizedPosition(), 0.01f);
    }

    /// <summary>The list reuses the views of its stickers.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void AStickerViewIsCompleteAgainAfterItWasPeeledOffAndReused(float secondsLater)
    {
        SetLevelAndGoHome();
        ItemCollectionCheats.SetAllDiscovered(State.RewardCollectable);
        Tap("AlbumButton");
        Game.Tap("CollectRewardButton");
        Game.RunFor(secondsLater);
        // Scrolling down and up again shows all stickers.
        foreach (int notches in new[] { -20, -20, 60 })
            Game.ScrollWheel("px:560,1300", notches);
        Game.RunFor(1);
        Assert.All(Node.Root.GetComponentsInChildren<ItemCollectionElementView>(activeOnly: true), place =>
            Assert.Equal(
                (1, Vector2.One, Vector2.Zero),
                (place.Sticker.Alpha, place.Sticker.Node.Scale, place.Sticker.Node.AnchoredPosition)
            )
        );
    }

    [Fact]
    public void AfterAChangeOfLanguageTheAlbumShowsTheNewLanguage()
    {
        GoHomeAndOpenAlbumWithGemsFor(PhotoItem);
        string name = GetText("ItemSetNameText");
        Localizer.Instance.SelectLanguage("ja");
        Game.Master.RestartApp();
        WaitUntilIdle();
        Tap("HomeButton");
        Tap("AlbumButton");
        Assert.NotEqual(name, GetText("ItemSetNameText"));
    }

    [Fact]
    public void TheAlbumStillScrollsToAnItemOfARetiredChain()
    {
        const int SportsGearRetirementLevel = 17;
        SetLevelAndGoHome(user =>
        {
            user.Level = SportsGearRetirementLevel;
            PlayerCheats.RetireOverdueChains();
        });
        OpenAlbumWithGemsFor(new ItemInfo(ItemSetIDs.SportsGear, 3));
        Game.RunFor(6);
        Assert.True(Popup.ActivePage.IsRowVisible(Album.GetItemSetIdsOfTab(0).IndexOf(ItemSetIDs.SportsGear)));
        Assert.True(IsVisible("CollectRewardButton"));
    }

    private static List<Node> FindVisibleGemButtons()
    {
        var view = Popup.ActivePage.Node.WorldRect;
        return Popup
            .ActivePage.Node.GetComponentsInChildren<ItemCollectionElementView>(activeOnly: true)
            .ConvertAll(sticker => sticker.CollectRewardButton.Node)
            .FindAll(button => button.Active && view.Contains(button.WorldRect.Center));
    }

    private void GoHomeAndOpenAlbumWithGemsFor(params ItemInfo[] itemsWithGem)
    {
        SetLevelAndGoHome();
        OpenAlbumWithGemsFor(itemsWithGem);
    }

    private void OpenAlbumWithGemsFor(params ItemInfo[] itemsWithGem)
    {
        Player.RewardClaimableItemList.ToList().ForEach(item => Album.SetDiscoveryState(Album.FindElement(item)!, State.SeenElseWhere));
        foreach (var item in itemsWithGem)
            Album.TryMarkGemClaimable(item);
        Tap("AlbumButton");
    }
}
