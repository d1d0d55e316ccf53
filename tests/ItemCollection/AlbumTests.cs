using Tests.DailyTests;
using Tests.ModelTests;
using Tests.TasksTests;
using State = RibbonRoom.ItemCollectionElement.Type;

namespace Tests.ItemCollectionTests;

public class AlbumTests : DailyTest
{
    private static readonly ItemInfo Far = new(151, 2),
        FarToo = new(151, 3),
        Chest = new(190, 1);

    private static ItemCollectionHandler Album => ItemCollectionHandler.Current!;

    private static ItemCollectionPopup Popup => PopupManager.GetActivePopup<ItemCollectionPopup>()!;

    private BoardEntity Player => Game.Master.BoardEntity;

    [Fact]
    public void AnItemOnlyEverBecomesBetterKnownAndStandsOnOneList()
    {
        var finds = new Heard<ReportEvent.ItemCollectionItemUnlocked>();
        int gems = User.Gem;
        Assert.True(Album.TryAddToSeenElseWhereItemList(Far) && Album.IsNewItem(Far));
        Assert.True(Album.TryAddToDiscoveredListCheckGemActive(Far));
        Assert.False(Album.TryAddToDiscoveredListCheckGemActive(Far) || Album.TryAddToSeenElseWhereItemList(Far) || Album.IsNewItem(Far));
        Assert.Equal(gems, User.Gem);

        Album.SetState(Album.GetItemCollectionElement(Far)!, State.Discovered);
        Album.SetState(Album.GetItemCollectionElement(Far)!, State.Discovered);
        Assert.Equal((gems + 1, 1), (User.Gem, finds.Count));
        Assert.Single(Player.SeenItemList, Far);
        Assert.DoesNotContain(Far, Player.SeenElseWhereItemList.Concat(Player.RewardClaimableItemList));
        Assert.False(Album.TryAddToDiscoveredListCheckGemActive(new(424242, 1)));
    }

    [Fact]
    public void WithoutGemsWaitingFindsAreDiscoveredUnpaid()
    {
        Album.TryAddToRewardClaimableItemList(Far);
        var (gems, data) = (User.Gem, Album.Data);
        ModelBench.Close();
        var album = new ItemCollectionHandler(new() { GemActive = false }, CurrentGame.MainBoard, Player, data);
        album.Initialize();
        album.TryAddToDiscoveredListCheckGemActive(FarToo);
        Assert.Equal((State.Discovered, State.Discovered, gems), (album.GetDiscoverType(Far), album.GetDiscoverType(FarToo), User.Gem));
    }

    [Fact]
    public void TheTabsNameRealSetsOnceAndLeaveNoChainOut()
    {
        var sets = Album.Data.ItemCollectionTabList.SelectMany(tab => tab.SerializedItemSetList).ToList();
        Assert.Distinct(sets);
        Assert.All(sets, set => Assert.InRange(CurrentGame.MainBoard.GetBoardItemSet(set)!.Items.Count, 1, 16));
        Assert.Empty(CurrentGame.Chains.GetAllLinksOrderedByUnlockLevel().SelectMany(link => link.ItemSetIdList).Except(sets));
        Assert.DoesNotContain(Album.Data.AlwaysDiscoveryItems, Album.IsInCollection);
    }

    [Fact]
    public void ItStaysLockedUntilItsLevel()
    {
        Arrange(user => user.Level = Album.UnlockedLevel - 1);
        Tap("HomeButton");
        Assert.False(Sees("AlbumButton/Badge"));
        Tap("AlbumButton");
        Assert.Equal("Reach level 3 to open your album", TextOf("ReachText"));
        Assert.False(Sees("TabBar"));

        User.Level++;
        CurrentGame.Features!.ProcessLevelUp();
        Assert.True(Sees("AlbumButton/Badge"));
    }

    [Fact]
    public void ItScrollsToEachGemAndPaysItOnceOverAKill()
    {
        OpenWith(Far, FarToo, Chest);
        int gems = User.Gem;
        Game.Step(6);
        Assert.True(Popup.ActiveList.IsVisible(Album.GetTabSetIdsSetIds(0).IndexOf(Far.SetID)));
        Assert.False(Popup.ActiveList.IsVisible(0));
        var sticker = Game.Locate("RewardCollectableButton");
        for (int taps = 0; taps < 2; taps++)
            Game.Tap($"px:{sticker.X:0},{2436 - sticker.Y:0}");
        Game.Step(2);
        Assert.Equal(gems + 1, User.Gem);
        AssertCountersShowTheRecord();

        Restart(isKilled: true);
        Assert.Equal(gems + 1, User.Gem);
        Assert.Equal((State.Discovered, State.RewardCollectable), (Album.GetDiscoverType(Far), Album.GetDiscoverType(FarToo)));
    }

    [Fact]
    public void ItOpensOnTheTabWithAGemAndTurnsItsPagesBySwipe()
    {
        OpenWith(Chest);
        Game.Step(2);
        Assert.Equal((1, 1), (Popup.ActiveTabIndex, Popup.Pager.CurrentPage));
        var row = Popup.ActiveList.Node.GetAllInChildren<ItemCollectionGridView>(activeOnly: true)[0];
        var pictures = row.Layout.GetAllInChildren<ItemCollectionElementView>().ConvertAll(sticker => sticker.ItemImage.Sprite!.Name);
        Assert.Equal(Enumerable.Range(1, pictures.Count).Select(level => $"{level}"), pictures.Select(name => name.Split('_')[^1]));
        Tap("RewardCollectableButton");
        Assert.False(Sees("AlbumButton/Badge") || Sees("TabBar/Badge"));
        Game.Drag("px:150,1300", "px:950,1300");
        Game.Step(1.5f);
        Assert.Equal(0, Popup.ActiveTabIndex);
        // Its own tab leads back to the top of a page, and another tab to the other page.
        Game.Wheel("px:560,1300", -6);
        Game.Step(1);
        Assert.False(Popup.ActiveList.IsVisible(0));
        foreach (var tab in new[] { 0, 1 })
        {
            Game.TapOn(Popup.TabBar.buttons[tab].Node);
            Game.Step(1);
            Assert.Equal((tab, true), (Popup.ActiveTabIndex, Popup.ActiveList.IsVisible(0)));
        }
    }

    [Fact]
    public void ASlowSwipeTurnsThePageAtOnce()
    {
        OpenWith(Far);
        Game.Step(4);
        Game.Drag("px:900,1300", "px:300,1300", 0.5f);
        Game.Step(0.7f);
        Assert.Equal((1, Popup.Pager.Node.Size.X), (Popup.ActiveTabIndex, Popup.Pager.ScrollView.Offset.X));
    }

    [Fact]
    public void EachTapOnAGemInViewCollectsIt()
    {
        OpenWith(new(10, 1), new(11, 1), Far);
        int gems = User.Gem;
        Game.Step(2);
        var places = WaitingStickers().ConvertAll(sticker => Camera.ToScreen(sticker.WorldRect.Center));
        Assert.Equal(2, places.Count);
        foreach (var place in places)
        {
            Game.Tap(place);
            Game.Step(Album.Data.AutoScrollDelayAfterCollect + 0.15f);
        }
        Assert.Equal(gems + 2, User.Gem);

        // The third comes by itself, and is caught while it still moves.
        Game.StepUntil(() => WaitingStickers().Count > 0);
        float passed = Popup.ActiveList.GetNormalizedPosition();
        Game.Step(0.05f);
        Assert.NotEqual(passed, Popup.ActiveList.GetNormalizedPosition());
        Game.Tap("RewardCollectableButton");
        Game.Step(1);
        Assert.Equal(gems + 3, User.Gem);
    }

    [Fact]
    public void ATouchStopsTheScroll()
    {
        OpenWith(Far);
        Game.Step(0.5f);
        Game.Tap("px:560,1300");
        float stopped = Popup.ActiveList.GetNormalizedPosition();
        Game.Step(2);
        Assert.InRange(stopped, 0.1f, 0.999f);
        Assert.Equal(stopped, Popup.ActiveList.GetNormalizedPosition());
        // Her tab leads there all the same.
        Game.TapOn(Popup.TabBar.buttons[0].Node);
        Game.Step(3);
        Assert.True(Popup.ActiveList.IsVisible(Album.GetTabSetIdsSetIds(0).IndexOf(Far.SetID)));

        // Nor does it begin under her finger.
        Game.PressKey(Key.Escape);
        Settle();
        Game.Tap("AlbumButton");
        Game.StepUntil(() => Game.TakesInput);
        Game.Press(Game.Locate("px:560,1300"));
        Game.MoveTo(Game.Locate("px:560,1200"));
        float held = Popup.ActiveList.GetNormalizedPosition();
        Game.Step(2);
        Assert.Equal(held, Popup.ActiveList.GetNormalizedPosition(), 0.01f);
    }

    /// <summary>The list uses them again for what comes into view.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void AStickerThatWasPeeledOffIsWholeInItsNextPlace(float secondsLater)
    {
        ComeHome();
        ItemCollectionCheats.SetAllDiscovered(State.RewardCollectable);
        Tap("AlbumButton");
        Game.Tap("RewardCollectableButton");
        Game.Step(secondsLater);
        // Down the page and up again all of them come by.
        foreach (int notches in new[] { -20, -20, 60 })
            Game.Wheel("px:560,1300", notches);
        Game.Step(1);
        Assert.All(Node.Root.GetAllInChildren<ItemCollectionElementView>(activeOnly: true), place =>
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
        string name = TextOf("SetName");
        Localizer.Instance.SelectLanguage("ja");
        Game.Master.RestartApp();
        Settle();
        Tap("HomeButton");
        Tap("AlbumButton");
        Assert.NotEqual(name, TextOf("SetName"));
    }

    [Fact]
    public void AfterAChainHasRetiredTheAlbumStillFindsItsStickers()
    {
        ComeHome(user =>
        {
            user.Level = 17;
            PlayerCheats.RetireOutgrownChains();
        });
        Open(new ItemInfo(22, 3));
        Game.Step(6);
        Assert.True(Popup.ActiveList.IsVisible(Album.GetTabSetIdsSetIds(0).IndexOf(22)));
        Assert.True(Sees("RewardCollectableButton"));
    }

    private static List<Node> WaitingStickers()
    {
        var view = Popup.ActiveList.Node.WorldRect;
        return Popup
            .ActiveList.Node.GetAllInChildren<ItemCollectionElementView>(activeOnly: true)
            .ConvertAll(sticker => sticker.RewardCollectableButton.Node)
            .FindAll(button => button.Active && view.Contains(button.WorldRect.Center));
    }

    private void OpenWith(params ItemInfo[] finds)
    {
        ComeHome();
        Open(finds);
    }

    private void Open(params ItemInfo[] finds)
    {
        Player.RewardClaimableItemList.ToList().ForEach(item => Album.SetState(Album.GetItemCollectionElement(item)!, State.SeenElseWhere));
        foreach (var item in finds)
            Album.TryAddToRewardClaimableItemList(item);
        Tap("AlbumButton");
    }
}
