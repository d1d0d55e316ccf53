using Newtonsoft.Json.Linq;
using Tests.TasksTests;

namespace Tests.MiniBoardTests;

public class DollsHousePlayTests
{
    private const string Piece = "5000_6";

    [Theory]
    [InlineData(0)]
    [InlineData(1002)]
    [InlineData(1008)]
    public void TheLessonEndsInTheHouseAlsoAfterACrash(int crashIn)
    {
        using var game = new DollsHouse(lessons: true);
        Accept();
        if (crashIn > 0)
        {
            new TutorialFollower(game).PlayUntilStep(crashIn);
            game.RunFor(1);
            game.CrashAndStart();
            game.GoHome();
            if (game.Form == EventState.StartTime)
                Accept();
        }
        var pupil = new TutorialFollower(game) { StepOpened = _ => Assert.NotNull(TutorialController.Instance.Guide.TextBox.Config) };
        pupil.PlayUntil(() => game.House.IsActive, timeoutSeconds: 120);
        Assert.Equal([1001, 1002, 1008], pupil.SeenSteps);
        Assert.NotNull(game.Popup);
        Assert.Equal(4, game.Record.ActiveRewards.Count);

        void Accept()
        {
            game.RunUntil(() => game.Form == EventState.StartTime && game.AcceptsInput);
            game.RunFor(1);
            game.PressPlay();
        }
    }

    [Fact]
    public void PairsLeanOneAfterAnotherAndThenLeaveHerInPeaceForAWhile()
    {
        using var game = new DollsHouse().Enter();
        game.Lay(("5000_1", 1, 1), ("5000_1", 2, 1), ("5000_2", 1, 3), ("5000_2", 2, 3));
        var hints = game.Room.HintManager.MergeHintController;
        List<int> pauses = [];
        for (var turn = 0; turn < 5; turn++)
        {
            var since = game.PlayedSeconds;
            game.RunUntil(() => hints.IsAnimating);
            pauses.Add((int)Math.Round(game.PlayedSeconds - since));
            game.RunUntil(() => !hints.IsAnimating);
        }
        Assert.Equal([2, 5, 2, 5], pauses.Skip(1));
    }

    [Fact]
    public void FurnitureThatAnOfferSoldAtHomeLeapsIntoTheIcon()
    {
        using var game = new DollsHouse().Enter();
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.AddToBubble("5000_2");
        game.AddToBubble("5000_2");
        var contents = new PackageContents(Gems: 10)
        {
            EventID = 10,
            Items =
            [
                new()
                {
                    SetID = 5000,
                    LevelID = 2,
                    Amount = 2,
                },
            ],
        };
        ShopSpecialOfferPackage.GrantEventContents(contents, "test");
        game.RunUntil(() => Node.Root.GetComponentInChildren<FlyingHomeBadge>() != null);
        var crown = Node.Root.GetComponentInChildren<FlyingHomeBadge>()!;
        // The icon stands at the edge of the screen, and nothing leaps in from beyond it.
        Assert.Same(crown.Node, HeadlessEngine.FindVisibleNode("AnimatedEventCurrency"));
        Assert.Equal("x2", crown.CountText.Text);
        Assert.Equal(game.House.GetItemSetsById()[5000].Items[1].Image, crown.Image!.Sprite);

        // Any other reward brings it there, too.
        var waiting = game.Record.ActiveRewards.Count;
        new GameItemReward { SetIDLevel = "5000_2", Quantity = 2 }.GrantReward("test");
        Assert.Equal(waiting + 2, game.Record.ActiveRewards.Count);
    }

    /// <summary>No room of today has one.</summary>
    [Fact]
    public void WhatIsDroppedOnALockedPlaceOfARoomComesToLieBesideIt()
    {
        using var game = new DollsHouse().Enter();
        var layout = game.House.InitialLayout.InitialPositionData;
        var usual = layout[0];
        layout[0] = new()
        {
            IsCellLocked = true,
            UnlockLevel = 12,
            IsItemPresent = true,
            SetID = 5000,
            LevelID = 3,
        };
        game.Record.MiniBoardAreaEntity.Positions.Clear();
        game.Room.BuildRoom();
        layout[0] = usual;

        game.Lay(("5000_2", 1, 1));
        var corner = game.Room.GetPosition(new(0, 0))!;
        game.Merge(1, 1, 0, 0);
        game.RunFor(1);
        Assert.Null(corner.Item);
        var cell = corner.SavedPosition.Cell;
        Assert.Equal((true, 12, 5000, 3), (cell.IsLocked, cell.UnlockLevel, cell.LockedItemSetID, cell.LockedItemLevel));
        Assert.Equal(new Coordinate(0, 1), game.Saved.First(item => $"{item.ToItemInfo()}" == "5000_2").BoardIndex);
    }

    [Fact]
    public void TheRemovalVanUnloadsIntoTheBubbleOrWaitsForTheNextTurn()
    {
        using var game = new DollsHouse().Enter();
        HeadlessEngine.EnableFeatures("SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.Restart();
        game.Enter();
        game.Tap("MiniBoardProgressionMainPopup/OfferButton");
        game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
        game.Tap("PackageViews/PurchaseButton");
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        Assert.Equal(["5001_3", "5001_3", "5000_5"], game.Waiting.Skip(4).OrderDescending());

        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName != nameof(PurchaseCompletePopup) && game.AcceptsInput);
        int loaded = game.Waiting.Count();
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("dolls_van")!);
        game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
        game.CallCheat("SetEventTime", "eventID=10", "moment=End");
        game.RunFor(1);
        game.Tap("PaymentStoreDialog/TakeButton");
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(
            Localizer.GetText("key_purchase_later"),
            PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PostponedItemsText.Text
        );
        Assert.Equal(loaded, game.Waiting.Count());
        Assert.Equal(3, Assert.Single(game.Master.BoardEntity.GetOffers().WaitingForEvents).Contents.Items.Sum(item => item.Amount));
    }

    [Fact]
    public void AVanThatComesLongAfterTheHouseHasClosedWaitsForTheNextTurn()
    {
        using var game = new DollsHouse().Enter();
        HeadlessEngine.EnableFeatures("SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.House.OnEndPopupShown();
        game.Restart(10 * 86400);
        game.RunFor(2);
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("dolls_van")!);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(3, Assert.Single(game.Master.BoardEntity.GetOffers().WaitingForEvents).Contents.Items.Sum(item => item.Amount));
    }

    [Fact]
    public void EveryTenthEnergyOrSoBringsAPiece()
    {
        using var game = new DollsHouse().Enter();
        game.House.ExtraConfig.SpawnerItemProbabilityList = [new() { EnergyConsumeAmount = 10, Probability = 1 }];
        for (var tap = 0; tap < 3; tap++)
            game.House.OnSpawnerTapped(new(null!, HasSpentEnergy: true, 4, new(10, 4), SpawnerCoordinate: default));
        Assert.Equal((5, 2), (game.Record.ActiveRewards.Count, game.Record.SpawnerEnergyConsumeAmount));
        game.House.OnSpawnerTapped(new(null!, HasSpentEnergy: false, 40, new(10, 4), SpawnerCoordinate: default));
        Assert.Equal(5, game.Record.ActiveRewards.Count);

        // The coins of an order decide how many she brings.
        game.House.ExtraConfig.TaskRewardConfigList =
        [
            .. (((int Min, int Max)[])[(5, 10), (11, 20)]).Select(coins => new MiniBoardTaskRewardConfig
            {
                MinAmount = coins.Min,
                MaxAmount = coins.Max,
                ItemRewardList = [new() { SetIDLevel = "5000_1", Quantity = coins.Min }],
            }),
        ];
        Assert.Equal([0, 5, 5, 11, 11, 0], ((int[])[4, 5, 10, 11, 20, 21]).Select(game.House.GetPointsOfTask));

        // The help speaks only of what there is.
        game.House.ExtraConfig.UseTasksForItemGet = false;
        game.Tap("MiniBoardProgressionMainPopup/InfoButton");
        game.RunFor(2);
        var help = PopupManager.FindTopLayerPopup<MiniBoardProgressionInfoPopup>()!;
        Assert.Equal(
            (true, false, game.House.GetText("key_info_popup_0_spawner")),
            (help.SpawnerInfo.Active, help.TasksInfo.Active, help.TutorialTexts[0].Text)
        );
    }

    [Fact]
    public void WhatAMergeGivesWaitsForRoomAlsoAfterACrash()
    {
        using var game = new DollsHouse().Enter();
        game.House.ExtraConfig.ItemMergeRewardList =
        [
            new() { SetIDLevel = "5000_1", Rewards = [.. Enumerable.Repeat(new MiniBoardItemReward { SetIDLevel = "5001_1" }, 3)] },
        ];
        var free = game.Room.Positions.Select(cell => cell.Index).Where(cell => cell != new Coordinate(2, 0)).ToList();
        // All places are taken but for the one that the merge frees and one more.
        game.Lay([
            ("5000_1", 0, 0),
            ("5000_1", 0, 1),
            .. free.Where(cell => cell.x > 0 && cell != new Coordinate(4, 4))
                .Select(cell => ($"5002_{1 + (cell.x + cell.y) % 2}", cell.x, cell.y)),
            ("5001_2", 0, 2),
            ("5001_3", 0, 3),
            ("5000_3", 0, 4),
        ]);
        game.Merge(0, 0, 0, 1);
        game.RunFor(2);
        Assert.Equal(2, game.Saved.Count(item => item.ToItemInfo() == new ItemInfo(5001, 1)));
        Assert.Single(game.Record.MergedRewardsQueue.Single().MergedRewards);
        // Nor is there any for what is in the crate.
        var crate = game.Saved.Single(item => item.BoardIndex == new Coordinate(0, 3));
        var charges = crate.CurrentCapacity;
        game.Tap(game.Place(0, 3));
        game.RunFor(0.5f);
        Assert.Contains("“", Echo.Of(game, () => game.Tap(game.Place(0, 3))));
        Assert.Equal(charges, crate.CurrentCapacity);
        game.CrashAndEnter();
        Assert.Single(game.Record.MergedRewardsQueue.Single().MergedRewards);
        var (first, second) = game.Saved.Where(item => item.ToItemInfo() == new ItemInfo(5001, 1)).Select(item => item.BoardIndex).ToList()
            is [var a, var b]
            ? (a, b)
            : default;
        // Its kind is gone in a later version: the last of its set comes in its place.
        game.Record.MergedRewardsQueue.Single().MergedRewards.Peek().Level = 9;
        game.Merge(first.x, first.y, second.x, second.y);
        game.RunFor(2);
        Assert.Empty(game.Record.MergedRewardsQueue);
        Assert.Equal(2, game.Saved.Count(item => item.ToItemInfo() == new ItemInfo(5001, 3)));
    }

    [Fact]
    public void WhatWaitsForRoomBelongsToWhateverItsOwnerBecomes()
    {
        using var game = new DollsHouse().Enter();
        game.House.ExtraConfig.ItemMergeRewardList =
        [
            new() { SetIDLevel = "5000_1", Rewards = [new() { SetIDLevel = "5001_1", Quantity = 4 }] },
        ];
        game.Lay([
            ("5000_1", 0, 0),
            ("5000_1", 0, 1),
            ("5000_2", 0, 2),
            .. game
                .Room.Positions.Select(cell => cell.Index)
                .Where(cell => cell != new Coordinate(2, 0) && (cell.x > 0 || cell.y > 2))
                .Select(cell => ($"5002_{1 + (cell.x + cell.y) % 2}", cell.x, cell.y)),
        ]);
        game.AddToBubble("5000_1");
        Assert.Contains("“", Echo.Of(game, game.TapBubble));
        game.Merge(0, 0, 0, 1);
        game.RunFor(2);
        game.Merge(0, 1, 0, 2);
        game.RunFor(2);
        var waiting = game.Record.MergedRewardsQueue.Single();
        Assert.Equal((2, new ItemInfo(5000, 3)), (waiting.MergedRewards.Count, waiting.ItemEntity!.ToItemInfo()));
        game.CrashAndEnter();
        game.Merge(0, 0, 0, 1);
        game.RunFor(2);
        Assert.Single(game.Record.MergedRewardsQueue.Single().MergedRewards);
        Assert.Equal(["5001_1", "5001_2"], game.Saved.Where(item => item.SetID == 5001).Select(item => $"{item.ToItemInfo()}").Order());
    }

    [Fact]
    public void WhatStillWaitsForRoomFollowsThePieceThroughTheDoor()
    {
        using var game = new DollsHouse().Enter();
        game.House.ExtraConfig.ItemMergeRewardList =
        [
            new() { SetIDLevel = "5000_1", Rewards = [new() { SetIDLevel = "62_3", Quantity = 2 }] },
            new() { SetIDLevel = "5000_5", Rewards = [new() { SetIDLevel = "61_3", Quantity = 3 }] },
        ];
        game.Lay([
            ("5000_1", 0, 0),
            ("5000_1", 0, 1),
            ("5000_5", 0, 2),
            ("5000_5", 0, 3),
            .. game
                .Room.Positions.Select(cell => cell.Index)
                .Where(cell => cell != new Coordinate(2, 0) && (cell.x > 0 || cell.y > 3))
                .Select(cell => ($"5002_{1 + (cell.x + cell.y) % 2}", cell.x, cell.y)),
        ]);
        game.Merge(0, 0, 0, 1);
        game.RunFor(2);
        game.Merge(0, 2, 0, 3);
        game.GoOn(2);
        Assert.Equal(3, game.Record.MergedRewardsQueue.Single().MergedRewards.Count);
        Assert.DoesNotContain(game.Saved, IsExtra);
        game.TapBubble();
        game.RunFor(2);
        Assert.Equal([61, 61, 62], game.Saved.Where(IsExtra).Select(item => item.SetID).Order());
        Assert.Empty(game.Record.MergedRewardsQueue);

        static bool IsExtra(MiniBoardItemEntity item) => item is { SetID: 61 or 62, Level: 3 };
    }

    [Fact]
    public void WhatAMergeUncoversBesideItCanBeMoved()
    {
        using var game = new DollsHouse().Enter();
        // With nothing left in the bubble the way to the customers shows.
        while (game.Record.ActiveRewards.Count > 0)
        {
            Assert.False(game.Popup!.PlayButton.Node.Active);
            game.TapBubble();
            game.RunFor(0.5f);
        }
        Assert.True(game.Popup!.PlayButton.Node.Active);
        game.House.ExtraConfig.ItemMergeRewardList = [];
        game.Lay(("5000_1", 0, 2), ("5000_1", 0, 3), ("5000_3", 1, 3));
        game.Room.GetPosition(new(1, 3))!.SavedPosition.Item!.IsBoxed = true;
        game.Room.BuildRoom();
        game.RunFor(0.5f);
        var shelf = game.Room.FurnitureShelf;
        var filled = shelf.FillPicture.Node.AnchorMax.X;
        game.Merge(0, 2, 0, 3);
        game.RunFor(1);
        // The shelf fills up to the new piece, as far as it will be when she comes again.
        Assert.True(shelf.FillPicture.Node.AnchorMax.X > filled);
        filled = shelf.FillPicture.Node.AnchorMax.X;
        shelf.ShowRoomGoal();
        Assert.Equal(filled, shelf.FillPicture.Node.AnchorMax.X, 0.001f);
        game.Merge(1, 3, 3, 3);
        game.RunFor(1);
        Assert.Equal("5000_3", $"{game.Room.GetPosition(new(3, 3))!.Item?.Entity.ToItemInfo()}");

        // On the board its icon counts what waits. A piece that gets lost on its way there is counted a little later.
        game.TapOn(game.Popup.PlayButton.Node);
        game.RunUntil(() => SceneController.Instance!.ScreenNavigator.CurrentScreen == ScreenType.Gameplay && game.AcceptsInput);
        game.AddToBubble("5000_1");
        game.AddToBubble("5000_1");
        game.RunFor(0.05f);
        Assert.Equal("2", Badge());
        game.House.NotifyOfWaitingRewards(flyingCount: 1);
        game.RunFor(0.05f);
        Assert.Equal("1", Badge());
        game.RunFor(6);
        Assert.Equal("2", Badge());

        string Badge() => ((MiniBoardIcon)game.House.TaskStripIcon!).WaitingItemsBadge.NotificationText.Text;
    }

    [Fact]
    public void AMergeBringsAllThatIsListedAndWhatCannotLieThereAsAPresent()
    {
        using var game = new DollsHouse().Enter();
        MiniBoardItemReward[] listed =
        [
            new() { SetIDLevel = "63_3", Quantity = 3 },
            new() { SetIDLevel = "11_3" },
            new() { SetIDLevel = "5003_1" },
            new() { SetIDLevel = "5003_1", Reward = new() },
            // No album runs, so that a pack is worth its stand-in.
            new()
            {
                SetIDLevel = "5003_1",
                Reward = new() { Items = [new() { SetIDLevel = "1_1", Quantity = 2 }] },
            },
            // A tool beside it is not lost for that.
            new()
            {
                SetIDLevel = "5003_1",
                Reward = new() { Items = [new() { SetIDLevel = "1_1" }], Boosters = [new() { Id = 2, Quantity = 1 }] },
            },
        ];
        game.House.ExtraConfig.ItemMergeRewardList = [new() { SetIDLevel = "5000_1", Rewards = [.. listed] }];
        game.Lay([("5000_1", 0, 0), ("5000_1", 0, 1)]);
        game.Merge(0, 0, 0, 1);
        game.RunFor(2);
        var brought = game.Saved.Where(item => item.SetID is 63 or 5003).ToList();
        Assert.Equal(
            ["5003_1", "5003_1", "5003_1", "63_3", "63_3", "63_3"],
            brought.Select(item => $"{item.ToItemInfo()}").Order(StringComparer.Ordinal)
        );
        Assert.Equal(
            [RewardEntry.CreateItem(11, 3, 1), RewardEntry.CreateItem(601, 1, 2)],
            brought
                .Select(item => item.GameMainReward)
                .Where(present => present?.Boosters is not { Count: > 0 })
                .GetValidEntries()
                .OrderBy(prize => prize.Id)
        );
        Assert.Single(brought, item => item.GameMainReward?.Boosters is { Count: 1 });
    }

    [Fact]
    public void WhatSheCollectsFliesInPiecesAndAllOfItIsCountedAsTheyLand()
    {
        using var game = new DollsHouse().Enter();
        game.Lay(("61_3", 1, 2), ("62_3", 1, 3), ("63_3", 3, 3));
        var counters = CurrentGame.CurrencyCounters!;
        foreach (var (x, y) in new[] { (1, 2), (1, 3), (3, 3) })
        {
            var before = Shown();
            game.Tap(game.Place(x, y));
            game.Tap(game.Place(x, y));
            Assert.Equal(before, Shown());
            HashSet<(int, int, int)> steps = [before];
            // She stays until the last of it has landed.
            game.PressKey(Key.Escape);
            game.RunUntil(() =>
            {
                steps.Add(Shown());
                return FlyingObject.FlyingCount == 0;
            });
            Assert.Equal((game.User.Energy, game.User.Gem, game.User.Coin), Shown());
            Assert.True(steps.Count > 3, $"{before} became {Shown()} at a stroke");
        }

        (int, int, int) Shown() => (counters.Energy, counters.Gem, counters.Coin);
    }

    [Fact]
    public void WhoLooksInWhileACustomerStillPaysMayLeaveAtOnce()
    {
        using var game = new DollsHouse().Enter();
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.PutTaskItems();
        game.RunFor(2);
        game.Tap("DoneButton");
        game.RunUntil(() => FlyingObject.FlyingCount > 0 && game.AcceptsInput);
        game.Tap("Body/PopupButton");
        game.RunUntil(() => game.Popup != null && game.AcceptsInput);
        Assert.True(FlyingObject.FlyingCount > 0);
        game.PressKey(Key.Escape);
        game.RunFor(0.5f);
        Assert.Null(game.Popup);
    }

    [Fact]
    public void AnEmptiedCrateLeavesBehindWhatItIsMadeOf()
    {
        using var game = new DollsHouse().Enter();
        // The crate is newer than the turn.
        game.Record.PerishableSpawnerEntityList.Clear();
        game.User.SaveBoard();
        game.RunFor(1);
        game.CrashAndEnter();
        game.House.ExtraConfig.PerishableSpawnerList[0].PerishedSpawn = "63_1";
        // What it would give has gone with a later version.
        game.Record.PerishableSpawnerEntityList.Find(crate => crate.SetID == 5001)!
            .SpawnedItems.Insert(0, new() { SetIDLevel = "5009_1", Probability = 1 });
        game.Lay(("5001_3", 1, 3));
        game.Saved.Single(item => item.SetID == 5001).CurrentCapacity = 2;
        for (var tap = 0; tap < 3; tap++, game.RunFor(1))
            game.Tap(game.Place(1, 3));
        Assert.Equal(new ItemInfo(63, 1), game.Saved.Single(item => item.BoardIndex == new Coordinate(1, 3)).ToItemInfo());
        Assert.Equal(2, game.Saved.Count(item => item.SetID == 5000));

        // Nobody is sent to a crate while there is no room for what is in it.
        var places = game.Room.Positions.Select(cell => cell.Index).Where(cell => cell != new Coordinate(2, 0)).ToList();
        game.Lay([("5001_3", places[0].x, places[0].y), .. places.Skip(1).Select(cell => ("5002_1", cell.x, cell.y))]);
        game.RunFor(4);
        Assert.False(game.Room.HintManager.Hand.Node.Active);
        game.Room.GetPosition(places[1])!.SavedPosition.Item = null;
        game.Room.BuildRoom();
        game.RunFor(4);
        Assert.True(game.Room.HintManager.Hand.Node.Active);
    }

    [Fact]
    public void FurnitureThatStaysBehindIsExchangedAsTheDoorOpens()
    {
        using var game = new DollsHouse().Enter();
        game.Lay(("5000_5", 1, 2), ("5000_5", 3, 2), ("5000_4", 1, 3), ("5000_3", 2, 3));
        // Of two that change places, the one that she held stays chosen.
        game.Merge(1, 3, 2, 3);
        game.RunFor(1);
        Assert.Equal((new Coordinate(2, 3), 4), (game.Room.SelectedPosition!.Index, game.Room.SelectedPosition.Item!.Entity.Level));
        game.Room.TrySpawnAtRandomPosition(new(new(5001, 3)) { CurrentCapacity = 1 }, game.Room.Node);
        game.RunFor(1);
        var coins = game.User.Coin;
        game.Merge(1, 2, 3, 2);
        game.GoOn(2);
        Assert.Equal(coins + 4 + 2, game.User.Coin);
        Assert.DoesNotContain("5000_4", game.Waiting);
        // The light around the door stays behind with it.
        Assert.DoesNotContain(game.Room.Node.GetSelfAndDescendants(), part => part.Name == "TopLevelShine");
        // A crate comes along, with no more in it than before.
        Assert.Equal(1, game.Record.ActiveRewards.Single(waiting => waiting.SetID == 5001).ToItemEntity().CurrentCapacity);
        // Reports hear of each kind once in every room.
        var told = new Heard<ReportEvents.BoardItemSpawn>();
        for (; game.Record.ActiveRewards.Count > 0; game.RunFor(0.5f))
            game.TapBubble();
        Assert.Single(told, seen => seen.BoardItemData.SetID == 5001);
    }

    [Fact]
    public void APieceThatIsFinerThanWantedFurnishesThreeRooms()
    {
        using var game = new DollsHouse().Enter();
        game.AddToBubble("5000_8");
        for (var room = 2; room <= 4; room++)
        {
            game.TapBubble();
            game.GoOn(room);
            Assert.Equal("5000_8", game.Waiting.Last());
        }
        game.TapBubble();
        game.RunFor(2);
        Assert.Equal((4, "none"), (game.RoomNumber, game.PopupName == nameof(MiniBoardProgressionMainPopup) ? "none" : game.PopupName));
        Assert.Contains(game.Saved, item => item.Level == 8);
    }

    [Theory]
    [InlineData(0.3f, false)]
    [InlineData(1, false)]
    [InlineData(2.5f, false)]
    [InlineData(30, false)]
    [InlineData(0.3f, true)]
    [InlineData(1.5f, true)]
    [InlineData(3, true)]
    public void NoCrashOnTheWayToTheNextRoomCostsAThing(float seconds, bool isPastTheNotice)
    {
        using var game = new DollsHouse().Enter();
        game.Lay(("5000_5", 0, 3), ("5000_5", 1, 3), ("63_3", 3, 3), ("5001_3", 4, 3));
        game.Merge(0, 3, 1, 3);
        if (isPastTheNotice)
        {
            game.RunUntil(() => game.PopupName == nameof(MiniBoardProgressionNextRoomPopup) && game.AcceptsInput);
            game.RunFor(0.5f);
            // Coins are no furniture.
            Assert.Equal("5", PopupManager.FindActivePopup<MiniBoardProgressionNextRoomPopup>()!.RewardCountText.Text);
            game.Tap("MiniBoardProgressionNextRoomPopup/ContinueButton");
        }
        game.RunFor(seconds);
        game.CrashAndEnter();
        Assert.Equal(2, game.RoomNumber);
        Assert.Equal(
            ["63_3", "5001_3", "5000_1", "5000_1", "5000_1", "5000_1", Piece],
            game.Waiting.OrderBy(kind => kind.StartsWith("5000"))
        );
        Assert.Equal((30, false), (game.Room.Positions.Count, game.Room.AreMovesBlocked));
        game.TapBubble();
        game.RunFor(1);
        Assert.Contains(game.Saved, item => $"{item.ToItemInfo()}" == Piece);
    }

    [Fact]
    public void TheLastRoomIsCongratulatedAndCanBePlayedOn()
    {
        using var game = new DollsHouse().Enter();
        game.Record.SwitchToBoard(4);
        game.User.SaveBoard();
        game.RunFor(1);
        game.CrashAndEnter();
        Assert.NotNull(HeadlessEngine.FindVisibleNode("MiniBoardFurnitureShelf/KeyBubble"));
        game.Lay(("5000_9", 0, 3), ("5000_9", 1, 3));
        game.Merge(0, 3, 1, 3);
        game.RunUntil(() => game.PopupName == nameof(MiniBoardProgressionCompletedPopup) && game.AcceptsInput);
        game.PressKey(Key.Escape);
        game.RunFor(3.5f);
        Assert.True(Node.Root.GetComponentInChildren<MiniBoardProgressionController>()!.AreMovesBlocked);
        game.Tap("MiniBoardProgressionCompletedPopup/ContinueButton");
        game.RunFor(2);
        Assert.Equal(nameof(MiniBoardProgressionMainPopup), game.PopupName);
        Assert.True(game.Record.IsLastBoardCompleted);
        Assert.Null(HeadlessEngine.FindVisibleNode("MiniBoardFurnitureShelf/KeyBubble"));
        Assert.False(game.Room.AreMovesBlocked);
        // Who pauses is still helped.
        game.RunFor(3);
        Assert.True(game.Room.HintManager.Hand.Node.Active);
        var count = game.Record.ActiveRewards.Count;
        game.TapBubble();
        game.RunFor(1);
        Assert.Equal(count - 1, game.Record.ActiveRewards.Count);
        Assert.False(game.Room.HintManager.Hand.Node.Active);
    }

    [Fact]
    public void WhoIsInARoomThatTheHouseLosesFurnishesTheLast()
    {
        using var game = new DollsHouse().Enter();
        game.Record.SwitchToBoard(4);
        game.Room.BuildRoom();
        game.User.SaveBoard();
        game.RunFor(1);
        var things = game.Saved.Select(item => $"{item.ToItemInfo()}").ToList();
        var house = RemoteFeatures.All.OfType<RemoteFeature<MiniBoardProgressionConfigItem>>().Single();
        var plan = SaveSnapshot.Create(house.Value);
        plan.MiniBoardProgression.InitialBoardDataList.RemoveAt(4);
        plan.MiniBoardProgression.TargetItemLevels.RemoveAt(0);
        game.StartFakeServices().PublishFeature(house.Key, JObject.FromObject(plan));
        game.CrashAndEnter();
        Assert.Equal("Room 4 of 4", game.Popup!.RoomNumberText.Text);
        // Another room's would be paid twice.
        Assert.Equal(things, game.Saved.Select(item => $"{item.ToItemInfo()}"));
        game.TapBubble();
        game.RunFor(1);
        Assert.False(game.Record.IsLastBoardCompleted);
        game.Lay(("5000_9", 0, 3), ("5000_9", 3, 3));
        game.Merge(0, 3, 3, 3);
        game.RunUntil(() => game.PopupName == nameof(MiniBoardProgressionCompletedPopup));
    }

    [Fact]
    public void WhoHasFurnishedTheLastRoomGoesOnIfAnotherComes()
    {
        using var game = new DollsHouse().Enter();
        game.Record.SwitchToBoard(3);
        game.Record.IsLastBoardCompleted = true;
        game.User.SaveBoard();
        game.RunFor(1);
        game.CrashAndEnter();
        game.Lay(("5000_8", 0, 3), ("5000_8", 1, 3));
        game.Merge(0, 3, 1, 3);
        game.GoOn(room: 5);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void NoOrderOfMovesAndCrashesLosesOrDoublesAPiece(int seed)
    {
        using var game = new DollsHouse().Enter();
        var chance = new Random(seed);
        Play();
        var (total, merges) = (game.Furniture, 0);
        for (var move = 1; move <= 1000; move++)
        {
            if (move % 10 == 0)
            {
                game.AddToBubble("5000_1");
                total++;
            }
            if (chance.Next(4) == 0)
                game.TapBubble();
            else
            {
                var pieces = game.Room.Items.Select(item => item.Entity).Where(item => !item.IsBoxed).ToList();
                var (from, to) = (pieces[chance.Next(pieces.Count)], pieces[chance.Next(pieces.Count)]);
                var twin = pieces.Find(item => item != from && item.ToItemInfo() == from.ToItemInfo());
                merges += twin == null ? 0 : 1;
                var place = (twin ?? to).BoardIndex;
                game.Drag(
                    game.Place(from.BoardIndex.x, from.BoardIndex.y),
                    chance.Next(3) == 0 ? game.Place(chance.Next(5), chance.Next(5)) : game.Place(place.x, place.y),
                    0.05f
                );
            }
            game.RunFrames(chance.Next(1, 12));
            if (move % 100 == 0)
            {
                game.CrashAndEnter();
                Play();
            }
            Assert.Equal(total, game.Furniture);
        }
        Assert.True(merges > 50);
        Assert.Equal(game.Saved.Count(), game.Room.Items.Count());

        // No merge gives anything, and no room is ever finished.
        void Play()
        {
            game.House.ExtraConfig.ItemMergeRewardList = [];
            game.House.ExtraConfig.TargetItemLevels = [99, 99, 99, 99, 99];
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatIsLeftIsPaidOnce(bool isCrashed)
    {
        using var game = new DollsHouse().Enter();
        // What is still in a crate counts, too.
        var rules = game.Record.PerishableSpawnerEntityList.Find(crate => crate.SetID == 5001)!;
        (rules.Capacity, rules.NonProbabilistic) = (2, true);
        rules.SpawnedItems =
        [
            new() { SetIDLevel = "62_1" },
            new()
            {
                SetIDLevel = "5003_1",
                Reward = new() { Boosters = [new() { Id = 2, Quantity = 1 }] },
            },
        ];
        game.Lay(("61_2", 0, 3), ("5000_3", 1, 3), ("5001_3", 2, 3));
        game.CallCheat("AddDollPresent", "booster=2", "isInRoom=true");
        game.CallCheat("ClearDollBubble");
        Assert.Null(game.Popup!.RewardBubble.VisibleRewardNode);
        game.CallCheat("AddDollItem", "count=3");
        Assert.NotNull(game.Popup.RewardBubble.VisibleRewardNode);
        game.CallCheat("AddDollItem", "itemLevel=2");
        // So does what has found no room yet.
        game.Record.AddWaitingMergeReward(new(new(5000, 9)), new(new(62, 1)));
        game.RunFor(1);
        var (energy, coins, gems, wands) = (game.User.Energy, game.User.Coin, game.User.Gem, Wands());
        game.CallCheat("SetEventTime", "eventID=10", "moment=End");
        game.RunFor(2);
        game.PressKey(Key.Escape);
        game.RunFor(2);
        Assert.Equal(nameof(RecurringEventGrantedRewardsPopup), game.PopupName);
        var explained = PopupManager.FindActivePopup<RecurringEventGrantedRewardsPopup>()!.ExplanationText.Text;
        Assert.All(["key_unclaimed_popup_info", "key_currency_conversion_text"], key =>
            Assert.Contains(game.House.GetText(key), explained)
        );
        if (isCrashed)
            game.CrashAndStart();
        for (var i = 0; i < 10 && game.PopupName != "none"; i++, game.RunFor(2))
            game.PressKey(Key.Escape);
        game.RunFor(2);
        Assert.Equal((energy + 6, coins + 3, gems + 2, wands + 2), (game.User.Energy, game.User.Coin, game.User.Gem, Wands()));
        Assert.Empty(game.Saved);

        int Wands() => game.User.Boosters.Find(booster => booster.ID == 2)!.BoosterCount;
    }

    [Fact]
    [TakesLong]
    public void AHastyHandComesThroughAllRoomsAndIsNeverHeldUp()
    {
        using var game = new DollsHouse().Enter();
        var chance = new Random(5);
        var free = Time.RealSeconds;
        for (var end = free + 1200; Time.RealSeconds < end; game.RunFor(chance.Next(1, 8) * 0.05f))
        {
            free = Pointer.IsBlocked ? free : Time.RealSeconds;
            Assert.True(Time.RealSeconds - free < 10, $"Held up at {game.PopupName}");
            if (game.PopupName == "none" && game.AcceptsInput)
            {
                game.Enter();
                free = Time.RealSeconds;
            }
            if (chance.Next(12) == 0)
                game.AddToBubble($"5000_{chance.Next(1, 8)}");
            if (game.Popup != null && chance.Next(3) > 0 && !game.Room.AreMovesBlocked)
            {
                var items = game.Room.Items.ToList();
                var from = items[chance.Next(items.Count)];
                var to = items.Find(item => item != from && item.Entity.ToItemInfo() == from.Entity.ToItemInfo());
                game.Drag(Camera.WorldToScreen(from.Node.WorldPosition), Camera.WorldToScreen((to ?? items[0]).Node.WorldPosition), 0.05f);
            }
            else
                game.Tap($"px:{chance.Next(20, 1100)},{chance.Next(700, 2300)}");
        }
        Assert.Equal(5, game.RoomNumber);
    }

    [Fact]
    public void ARoomThatLacksCellsIsBuiltAnew()
    {
        using var game = new DollsHouse().Enter();
        game.Lay(("5000_3", 0, 3), ("63_3", 1, 3));
        game.Record.MiniBoardAreaEntity.Positions.RemoveAt(24);
        game.User.SaveBoard();
        game.RunFor(1);
        game.CrashAndEnter();
        Assert.Equal(25, game.Room.Positions.Count);
        Assert.Equal(["5000_3", "63_3"], game.Waiting.Skip(4));
    }
}
