/*
 * Plays a merge event in which rooms of a house are finished by merging furniture, and checks its
 * rules from the first tutorial to the payout at the end. Every test creates its own
 * DollsHouseTestGame, sets up items, config or saved data, acts through taps, drags, keys or
 * direct calls, and lets game time run before it compares the saved house with what is on screen.
 * Config changes have to come before the action that reads them, and again after a crash, because
 * a restart loads the config anew. Crash tests save or wait first, then reopen the house and
 * expect the same items. Private helpers hold the setups and checks that several tests share.
 */
using Newtonsoft.Json.Linq;
using Tests.TasksTests;

namespace Tests.MiniBoardTests;

/// <summary>
/// Cells are given as (x, y) from 0, and the first room has 25 of them, 0 to 4 in both directions.
/// RoomNumber counts from 1 but SwitchToRoom from 0, so SwitchToRoom(4) leads to room 5. A new
/// house has four pieces of level 1 in its bubble, which is why 4 appears in many expected counts
/// and in Skip(4).
/// </summary>
public class DollsHousePlayTests
{
    /// <summary>
    /// Two pieces of furniture of one level are merged to one of the next level. The first room is finished with level 6, and each further
    /// room needs a higher level.
    /// </summary>
    private const string Furniture1Code = "5000_1",
        Furniture2Code = "5000_2",
        Furniture3Code = "5000_3",
        Furniture4Code = "5000_4",
        Furniture5Code = "5000_5",
        RoomFinishingFurnitureCode = "5000_6",
        Furniture8Code = "5000_8",
        Furniture9Code = "5000_9";

    /// <summary>Crates of level 3 and higher give furniture when they are tapped. The levels below are parts of a crate.</summary>
    private const string CratePart1Code = "5001_1",
        CratePart2Code = "5001_2",
        CrateCode = "5001_3";

    /// <summary>A present contains other rewards.</summary>
    private const string PresentCode = "5003_1";

    /// <summary>
    /// A code is the set and the level joined by an underscore, the same text that an ItemInfo is
    /// formatted to. Tests can therefore compare an item's formatted ToItemInfo() directly with
    /// these constants.
    /// </summary>
    private const string LipstickCode = "11_3",
        GreenCardPackCode = "1_1",
        Energy2Code = "61_2",
        Energy3Code = "61_3",
        Gem1Code = "62_1",
        Gem3Code = "62_3",
        Coin1Code = "63_1",
        Coin3Code = "63_3";

    /// <summary>
    /// These numbers must match the part before the underscore in the codes above. Doors serve as
    /// filler: tests put them on cells that have to be occupied.
    /// </summary>
    private const int FurnitureSetId = 5000,
        CrateSetId = 5001,
        DoorSetId = 5002,
        PresentSetId = 5003;

    /// <summary>
    /// With 0 the tutorial runs without a crash. The other cases crash the game as soon as the
    /// given step is reached.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData((int)TutorialStepId.FeaturePurpose)]
    [InlineData((int)TutorialStepId.FeatureInfoButton)]
    public void TheTutorialLeadsIntoTheHouseEvenAfterACrash(int crashInStep)
    {
        // Only this test asks for lessons, since the tutorial would get in the way of the others.
        using var game = new DollsHouseTestGame(lessons: true);
        Accept();
        if (crashInStep > 0)
        {
            // This follower is used only up to the crash. The one created below starts with an
            // empty list of seen steps, so the later comparison demands that the tutorial begins
            // again at FeatureIcon and does not resume in the middle.
            new TutorialFollower(game).PlayUntilStep(crashInStep);
            game.RunFor(1);
            game.CrashAndRestart();
            game.GoHome();
            // The start popup may or may not come up again after the restart, so it is accepted
            // only if it is there. Waiting for it unconditionally could hang the test.
            if (game.PopupState == EventState.StartTime)
                Accept();
        }
        // The callback runs for each opened step and makes sure that the guide has a text to show,
        // which the list of seen steps alone would not reveal.
        var follower = new TutorialFollower(game) { StepOpened = _ => Assert.NotNull(TutorialController.Instance.Guide.TextBox.Config) };
        follower.PlayUntil(() => game.HouseHandler.IsActive, timeoutSeconds: 120);
        TutorialStepId[] steps = [TutorialStepId.FeatureIcon, TutorialStepId.FeaturePurpose, TutorialStepId.FeatureInfoButton];
        Assert.Equal(steps.Select(step => (int)step), follower.SeenSteps);
        Assert.NotNull(game.HousePopup);
        // The four first pieces must be given exactly once, whether or not the game crashed on the
        // way.
        Assert.Equal(4, game.SavedHouse.ActiveRewards.Count);

        void Accept()
        {
            // The popup can be in the right state before it takes input, so both are awaited
            // before the button is pressed.
            game.RunUntil(() => game.PopupState == EventState.StartTime && game.AcceptsInput);
            game.RunFor(1);
            game.PressPlayButton();
        }
    }

    [Fact]
    public void TheMergeHintsForTwoPairsFollowEachOtherBeforeALongPause()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // One pair lies in the row y = 1 and the other in y = 3, so there are two separate merges
        // to hint at.
        game.PlaceItems((Furniture1Code, 1, 1), (Furniture1Code, 2, 1), (Furniture2Code, 1, 3), (Furniture2Code, 2, 3));
        var hints = game.RoomController.HintManager.MergeHintController;
        List<int> pauses = [];
        // Each round measures the time from the end of one hint to the start of the next. Rounding
        // to whole seconds makes the result independent of the exact frame in which an animation
        // starts.
        for (var hint = 0; hint < 5; hint++)
        {
            var hintEnd = game.PlayedSeconds;
            game.RunUntil(() => hints.IsHintAnimationPlaying);
            pauses.Add((int)Math.Round(game.PlayedSeconds - hintEnd));
            game.RunUntil(() => !hints.IsHintAnimationPlaying);
        }
        // A short pause between the two pairs, and a long one after both.
        const int ShortPause = 2,
            LongPause = 5;
        // The first pause is skipped because it is measured from the setup and not from the end of
        // a hint. The other four belong to hints two to five: 2 seconds to the second pair, 5
        // until the first pair comes again, and so on.
        Assert.Equal([ShortPause, LongPause, ShortPause, LongPause], pauses.Skip(1));
    }

    [Fact]
    public void FurnitureBoughtAtHomeFliesIntoTheIconOfTheEvent()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The badge flies to the icon on the home screen, so the house has to be closed first. The
        // popup name is "none" when no popup is open.
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.AddItemToBubble(Furniture2Code);
        game.AddItemToBubble(Furniture2Code);
        var contents = new PackageContents(Gems: 10)
        {
            EventID = FeatureIDs.MiniBoardProgression,
            Items =
            [
                new()
                {
                    SetID = FurnitureSetId,
                    LevelID = 2,
                    Amount = 2,
                },
            ],
        };
        ShopSpecialOfferPackage.GrantOrPostponeEventCurrency(contents, "test");
        game.RunUntil(() => Node.Root.GetComponentInChildren<FlyingHomeBadge>() != null);
        var badge = Node.Root.GetComponentInChildren<FlyingHomeBadge>()!;
        // The icon is at the edge of the screen, so the badge must start at the icon and not beyond the edge.
        Assert.Same(badge.Node, HeadlessEngine.FindVisibleNode("AnimatedEventCurrency"));
        Assert.Equal("x2", badge.CountText.Text);
        // Items is indexed from 0, so Items[1] is the piece of level 2 that the package contains.
        Assert.Equal(game.HouseHandler.GetItemSetsById()[FurnitureSetId].Items[1].Image, badge.Image!.Sprite);

        // Furniture from any other reward waits in the house, too.
        var waiting = game.SavedHouse.ActiveRewards.Count;
        // Each piece waits as an entry of its own, so a quantity of 2 adds two entries and not one
        // entry with an amount.
        new GameItemReward { SetIDLevel = Furniture2Code, Quantity = 2 }.GrantReward("test");
        Assert.Equal(waiting + 2, game.SavedHouse.ActiveRewards.Count);
    }

    /// <summary>No built-in room has a locked cell, so the test adds one.</summary>
    [Fact]
    public void AnItemThatIsDroppedOnALockedCellLandsBesideIt()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // This is the list the game itself reads, not a copy made for the test. The changed first
        // entry is therefore put back as soon as the room has been built from it.
        var layout = game.HouseHandler.InitialLayout.InitialPositionData;
        var original = layout[0];
        layout[0] = new()
        {
            IsCellLocked = true,
            UnlockLevel = 12,
            IsItemPresent = true,
            SetID = FurnitureSetId,
            LevelID = 3,
        };
        // Without saved cells BuildRoom has to take them from the layout, and so picks up the
        // locked cell.
        game.SavedHouse.MiniBoardAreaEntity.Positions.Clear();
        game.RoomController.BuildRoom();
        layout[0] = original;

        game.PlaceItems((Furniture2Code, 1, 1));
        var corner = game.RoomController.GetPosition(new(0, 0))!;
        // Nothing merges here in spite of the method's name: it drags the piece of level 2 onto
        // the locked corner, which holds level 3.
        game.MergeItems(1, 1, 0, 0);
        game.RunFor(1);
        Assert.Null(corner.Item);
        var cell = corner.SavedPosition.Cell;
        // The drop must leave the lock, the level that opens it and the item behind it as the
        // layout defined them.
        Assert.Equal((true, 12, FurnitureSetId, 3), (cell.IsLocked, cell.UnlockLevel, cell.LockedItemSetID, cell.LockedItemLevel));
        // The corner is (0, 0), so the piece comes to rest on the adjacent cell (0, 1). It neither
        // returns to (1, 1) nor disappears.
        Assert.Equal(new Coordinate(0, 1), game.SavedRoomItems.First(item => $"{item.ToItemInfo()}" == Furniture2Code).BoardIndex);
    }

    [Fact]
    public void ABoughtRemovalVanIsUnloadedIntoTheBubble()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        OpenHouseWithPaymentStore(game);
        // The offer is bought through the visible buttons here, from the house to the
        // confirmation. The tests below start the purchase directly, because they are about when
        // it is completed.
        game.Tap("MiniBoardProgressionMainPopup/OfferButton");
        game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
        game.Tap("PackageViews/PurchaseButton");
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        // The bubble holds four pieces from the start.
        Assert.Equal([CrateCode, CrateCode, Furniture5Code], game.WaitingBubbleItemCodes.Skip(4).OrderDescending());
    }

    [Fact]
    public void IfTheEventEndsDuringThePurchaseARemovalVanIsKeptForTheNextEventRun()
    {
        // The order of steps makes the case: the payment dialog is open before the event ends, and
        // the purchase is confirmed only afterwards. The contents then have no running event to go
        // to.
        using var game = new DollsHouseTestGame().OpenHouse();
        OpenHouseWithPaymentStore(game);
        // Counted after the restart in the helper, so the later comparison shows only what the
        // purchase did to the bubble.
        int itemsInBubble = game.WaitingBubbleItemCodes.Count();
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("dolls_van")!);
        game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
        game.CallCheat("SetEventTime", $"eventID={FeatureIDs.MiniBoardProgression}", "moment=End");
        game.RunFor(1);
        game.Tap("PaymentStoreDialog/TakeButton");
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(
            Localizer.GetText("key_purchase_later"),
            PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PostponedItemsText.Text
        );
        // Nothing may reach the bubble of the ended run. Otherwise the player would have the items
        // there and get them again from the kept package.
        Assert.Equal(itemsInBubble, game.WaitingBubbleItemCodes.Count());
        AssertVanIsKeptForNextEventRun(game);
    }

    /// <summary>
    /// The feature and the store are switched on before the restart so that the game starts with
    /// them. The restart also closes the house, so it is opened a second time.
    /// </summary>
    private static void OpenHouseWithPaymentStore(DollsHouseTestGame game)
    {
        HeadlessEngine.EnableFeatures("SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        game.Restart();
        game.OpenHouse();
    }

    private static void AssertVanIsKeptForNextEventRun(DollsHouseTestGame game)
    {
        // A van holds two crates and one piece of level 5. The amounts are added up because equal
        // items may share one entry, in which case the number of entries would be less than 3.
        const int ItemsInVan = 3;
        var keptPackage = Assert.Single(game.Master.BoardEntity.GetPopupOffersEntity().WaitingForEvents);
        Assert.Equal(ItemsInVan, keptPackage.Contents.Items.Sum(item => item.Amount));
    }

    [Fact]
    public void ARemovalVanBoughtLongAfterTheEventIsKeptForTheNextEventRun()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        HeadlessEngine.EnableFeatures("SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        // Marks the end of the event as already shown to the player, so the purchase below happens
        // when the event is over and dealt with.
        game.HouseHandler.OnEndPopupShown();
        // Ten days in seconds, 864,000, by which the clock is moved on during the restart.
        const int TenDays = 10 * 86_400;
        game.Restart(TenDays);
        game.RunFor(2);
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("dolls_van")!);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        AssertVanIsKeptForNextEventRun(game);
    }

    [Fact]
    public void ThePlayerGetsAPieceOfFurnitureForEveryTenEnergySpent()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // A probability of 1 takes chance out of the test: each full 10 energy must give a piece.
        game.HouseHandler.ExtraConfig.SpawnerItemProbabilityList = [new() { EnergyConsumeAmount = 10, Probability = 1 }];
        for (var tap = 0; tap < 3; tap++)
            game.HouseHandler.OnSpawnerTapped(
                new(null!, HasSpentEnergy: true, 4, new(ItemSetIDs.MakeUpBag, 4), SpawnerCoordinate: default)
            );
        // Three taps spend 12 energy. They give one piece besides the first four, and 2 energy count towards the next piece.
        Assert.Equal((4 + 1, 2), (game.SavedHouse.ActiveRewards.Count, game.SavedHouse.SpawnerEnergyConsumeAmount));
        // If this tap counted, 2 + 40 energy would give four more pieces. It was made without
        // spending energy, so the number of pieces has to stay the same.
        game.HouseHandler.OnSpawnerTapped(new(null!, HasSpentEnergy: false, 40, new(ItemSetIDs.MakeUpBag, 4), SpawnerCoordinate: default));
        Assert.Equal(4 + 1, game.SavedHouse.ActiveRewards.Count);
    }

    [Fact]
    public void TheCoinsOfATaskDetermineHowMuchFurnitureItGives()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // Both ends of a range belong to it: 5 and 10 coins give one piece, 11 and 20 give two.
        // Values outside the ranges, here 4 and 21, give none.
        game.HouseHandler.ExtraConfig.TaskRewardConfigList = [CreateReward(5, 10, pieces: 1), CreateReward(11, 20, pieces: 2)];
        Assert.Equal(0, game.HouseHandler.GetEventPointsOfTask(4));
        Assert.Equal(1, game.HouseHandler.GetEventPointsOfTask(5));
        Assert.Equal(1, game.HouseHandler.GetEventPointsOfTask(10));
        Assert.Equal(2, game.HouseHandler.GetEventPointsOfTask(11));
        Assert.Equal(2, game.HouseHandler.GetEventPointsOfTask(20));
        Assert.Equal(0, game.HouseHandler.GetEventPointsOfTask(21));

        static MiniBoardTaskRewardConfig CreateReward(int minCoins, int maxCoins, int pieces) =>
            new()
            {
                MinAmount = minCoins,
                MaxAmount = maxCoins,
                ItemRewardList = [new() { SetIDLevel = Furniture1Code, Quantity = pieces }],
            };
    }

    [Fact]
    public void TheHelpExplainsOnlyTheWaysToGetFurnitureThatTheConfigAllows()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // Has to be set before the popup is opened, since the popup decides then which
        // explanations it shows.
        game.HouseHandler.ExtraConfig.UseTasksForItemGet = false;
        game.Tap("MiniBoardProgressionMainPopup/InfoButton");
        game.RunFor(2);
        var help = PopupManager.FindTopLayerPopup<MiniBoardProgressionInfoPopup>()!;
        Assert.True(help.SpawnerInfo.Active);
        Assert.False(help.TasksInfo.Active);
        // With tasks switched off, the first text must be the one about spawners.
        Assert.Equal(game.HouseHandler.GetEventText("key_info_popup_0_spawner"), help.TutorialTexts[0].Text);
    }

    [Fact]
    public void ItemsFromAMergeWaitForFreeCellsEvenAfterACrash()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // SetIDLevel names the pieces that are merged, not the result: two pieces of level 1
        // become one of level 2 and bring three crate parts.
        game.HouseHandler.ExtraConfig.ItemMergeRewardList =
        [
            new()
            {
                SetIDLevel = Furniture1Code,
                Rewards = [.. Enumerable.Repeat(new MiniBoardItemReward { SetIDLevel = CratePart1Code }, 3)],
            },
        ];
        // The cell (2, 0) is left out because it is not available for items. That leaves 24 cells,
        // of which 23 are filled and only (4, 4) stays empty. The doors alternate between level 1
        // and 2 like a chessboard, for instance level 2 on (1, 0) and level 1 on (1, 1), so doors
        // that share an edge are never equal.
        var free = game.RoomController.Positions.Select(cell => cell.Coordinate).Where(cell => cell != new Coordinate(2, 0)).ToList();
        // Only two cells are free: one that was free before, and one that the merge frees.
        game.PlaceItems([
            (Furniture1Code, 0, 0),
            (Furniture1Code, 0, 1),
            .. free.Where(cell => cell.x > 0 && cell != new Coordinate(4, 4))
                .Select(cell => ($"{DoorSetId}_{1 + (cell.x + cell.y) % 2}", cell.x, cell.y)),
            (CratePart2Code, 0, 2),
            (CrateCode, 0, 3),
            (Furniture3Code, 0, 4),
        ]);
        // The result takes the target cell (0, 1), so (0, 0) becomes free besides (4, 4).
        game.MergeItems(0, 0, 0, 1);
        game.RunFor(2);
        // Three parts came from the merge and two cells were free, so two parts are in the room
        // and one waits in the queue.
        Assert.Equal(2, game.SavedRoomItems.Count(item => item.ToItemInfo() == new ItemInfo(CrateSetId, 1)));
        Assert.Single(game.SavedHouse.MergedRewardsQueue.Single().MergedRewards);
        // A crate cannot give anything either while the room is full.
        var crate = game.SavedRoomItems.Single(item => item.BoardIndex == new Coordinate(0, 3));
        // Remembered to show that a tap in a full room costs the crate nothing.
        var charges = crate.CurrentCapacity;
        game.Tap(game.GetRoomCellScreenPosition(0, 3));
        game.RunFor(0.5f);
        // The second tap on the crate must get a reaction with a quoted text, so the player is not
        // left without an answer.
        Assert.Contains("“", GameReactionRecorder.PerformActionAndGetReactions(game, () => game.Tap(game.GetRoomCellScreenPosition(0, 3))));
        Assert.Equal(charges, crate.CurrentCapacity);
        game.CrashAndReopenHouse();
        Assert.Single(game.SavedHouse.MergedRewardsQueue.Single().MergedRewards);
        // The parts may have landed on the two free cells in either order, so their places are
        // read from the saved items. The pattern requires exactly two of them.
        var (first, second) = game
            .SavedRoomItems.Where(item => item.ToItemInfo() == new ItemInfo(CrateSetId, 1))
            .Select(item => item.BoardIndex)
            .ToList()
            is [var a, var b]
            ? (a, b)
            : default;
        // If a later version has no item of this level, the highest level of its set takes its place.
        game.SavedHouse.MergedRewardsQueue.Single().MergedRewards.Peek().Level = 9;
        // Merging the two parts frees one cell, which the waiting item takes.
        game.MergeItems(first.x, first.y, second.x, second.y);
        game.RunFor(2);
        Assert.Empty(game.SavedHouse.MergedRewardsQueue);
        // One is the crate placed at the start on (0, 3). The other is the waiting part, whose
        // level 9 was lowered to 3, the highest of its set. The merge of the two parts gives only
        // level 2 and does not count here.
        Assert.Equal(2, game.SavedRoomItems.Count(item => item.ToItemInfo() == new ItemInfo(CrateSetId, 3)));
    }

    [Fact]
    public void ItemsThatAMergeCannotPlaceAppearWhenLaterMergesFreeCells()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.HouseHandler.ExtraConfig.ItemMergeRewardList =
        [
            new() { SetIDLevel = Furniture1Code, Rewards = [new() { SetIDLevel = CratePart1Code, Quantity = 4 }] },
        ];
        // Three pieces and the doors fill all 24 available cells, so each merge below frees
        // exactly one. The first merge makes a second piece of level 2, which the next merge
        // needs.
        game.PlaceItems([
            (Furniture1Code, 0, 0),
            (Furniture1Code, 0, 1),
            (Furniture2Code, 0, 2),
            .. game
                .RoomController.Positions.Select(cell => cell.Coordinate)
                .Where(cell => cell != new Coordinate(2, 0) && (cell.x > 0 || cell.y > 2))
                .Select(cell => ($"{DoorSetId}_{1 + (cell.x + cell.y) % 2}", cell.x, cell.y)),
        ]);
        game.AddItemToBubble(Furniture1Code);
        // The room is full, so the tap on the bubble can only be answered with a text.
        Assert.Contains("“", GameReactionRecorder.PerformActionAndGetReactions(game, game.TapItemBubble));
        game.MergeItems(0, 0, 0, 1);
        game.RunFor(2);
        // The first merge freed (0, 0) for one of the four crate parts. This one joins the two
        // pieces of level 2 on (0, 2) and frees (0, 1) for another.
        game.MergeItems(0, 1, 0, 2);
        game.RunFor(2);
        var waiting = game.SavedHouse.MergedRewardsQueue.Single();
        // Two of the four parts are still waiting. The entry refers to the furniture the merge
        // produced and follows it when it is merged further, so it now names level 3 and not level
        // 2.
        Assert.Equal((2, new ItemInfo(FurnitureSetId, 3)), (waiting.MergedRewards.Count, waiting.ItemEntity!.ToItemInfo()));
        game.CrashAndReopenHouse();
        // The crate parts on (0, 0) and (0, 1) become one of level 2, and the cell that this frees
        // takes the third part. After that only one is left in the queue.
        game.MergeItems(0, 0, 0, 1);
        game.RunFor(2);
        Assert.Single(game.SavedHouse.MergedRewardsQueue.Single().MergedRewards);
        Assert.Equal(
            [CratePart1Code, CratePart2Code],
            game.SavedRoomItems.Where(item => item.SetID == CrateSetId).Select(item => $"{item.ToItemInfo()}").Order()
        );
    }

    [Fact]
    public void ItemsThatAMergeCannotPlaceAppearInTheNextRoom()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // Merging level 5 gives level 6, which finishes the first room. Its three rewards
        // therefore arise at the moment when the room is about to be left.
        game.HouseHandler.ExtraConfig.ItemMergeRewardList =
        [
            new() { SetIDLevel = Furniture1Code, Rewards = [new() { SetIDLevel = Gem3Code, Quantity = 2 }] },
            new() { SetIDLevel = Furniture5Code, Rewards = [new() { SetIDLevel = Energy3Code, Quantity = 3 }] },
        ];
        // The four pieces and the doors occupy all available cells, so rewards can only go where a
        // merge has just freed a cell.
        game.PlaceItems([
            (Furniture1Code, 0, 0),
            (Furniture1Code, 0, 1),
            (Furniture5Code, 0, 2),
            (Furniture5Code, 0, 3),
            .. game
                .RoomController.Positions.Select(cell => cell.Coordinate)
                .Where(cell => cell != new Coordinate(2, 0) && (cell.x > 0 || cell.y > 3))
                .Select(cell => ($"{DoorSetId}_{1 + (cell.x + cell.y) % 2}", cell.x, cell.y)),
        ]);
        game.MergeItems(0, 0, 0, 1);
        game.RunFor(2);
        game.MergeItems(0, 2, 0, 3);
        game.OpenNextRoom(2);
        // Five rewards were given, and each of the two merges freed a cell for one of them: first
        // a gem, then an energy item. One gem and two energy items are left, and by now they are
        // in a single entry although they come from two merges.
        Assert.Equal(3, game.SavedHouse.MergedRewardsQueue.Single().MergedRewards.Count);
        // Opening the room does not place the waiting items yet. They appear once the player takes
        // something out of the bubble.
        Assert.DoesNotContain(game.SavedRoomItems, IsExtra);
        game.TapItemBubble();
        game.RunFor(2);
        Assert.Equal(
            [(int)CollectableType.Energy, (int)CollectableType.Energy, (int)CollectableType.Gem],
            game.SavedRoomItems.Where(IsExtra).Select(item => item.SetID).Order()
        );
        Assert.Empty(game.SavedHouse.MergedRewardsQueue);

        // Only level 3 counts, the level in the config above, so currency items of another level
        // would not disturb the counts.
        static bool IsExtra(MiniBoardItemEntity item) =>
            item is { SetID: (int)CollectableType.Energy or (int)CollectableType.Gem, Level: 3 };
    }

    /// <summary>The button leads to the customers, who pay with furniture.</summary>
    [Fact]
    public void ThePlayButtonAppearsWhenTheBubbleIsEmpty()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // Each tap takes out one item, so the loop ends when the bubble is empty. The button has
        // to stay hidden up to the last item.
        while (game.SavedHouse.ActiveRewards.Count > 0)
        {
            Assert.False(game.HousePopup!.PlayButton.Node.Active);
            game.TapItemBubble();
            game.RunFor(0.5f);
        }
        Assert.True(game.HousePopup!.PlayButton.Node.Active);
    }

    [Fact]
    public void AMergeFreesTheBoxedItemNextToItAndFillsTheFurnitureShelfFurther()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // Without rewards no other item can appear and occupy the cells that the drag below needs.
        game.HouseHandler.ExtraConfig.ItemMergeRewardList = [];
        game.PlaceItems((Furniture1Code, 0, 2), (Furniture1Code, 0, 3), (Furniture3Code, 1, 3));
        // The flag is set on the saved item, so the room has to be built again before the view
        // shows the box. The cell (1, 3) is next to (0, 3), where the merge takes place.
        game.RoomController.GetPosition(new(1, 3))!.SavedPosition.Item!.IsBoxed = true;
        game.RoomController.BuildRoom();
        game.RunFor(0.5f);
        var shelf = game.RoomController.FurnitureShelf;
        // The right anchor of the fill picture serves as the measure of progress: the further
        // right, the fuller the shelf.
        var filledBefore = shelf.ProgressFillPicture.Node.AnchorMax.X;
        game.MergeItems(0, 2, 0, 3);
        game.RunFor(1);
        var filledAfterMerge = shelf.ProgressFillPicture.Node.AnchorMax.X;
        Assert.True(filledAfterMerge > filledBefore);
        // When the room is opened again, the shelf shows the same.
        shelf.ShowFurnitureAndProgress();
        // The merge animates the shelf, while this call sets it from the saved progress. Both ways
        // must lead to the same value, with a small tolerance for float arithmetic.
        Assert.Equal(filledAfterMerge, shelf.ProgressFillPicture.Node.AnchorMax.X, 0.001f);

        // The item that was boxed can be moved now.
        game.Drag(game.GetRoomCellScreenPosition(1, 3), game.GetRoomCellScreenPosition(3, 3));
        game.RunFor(1);
        Assert.Equal(Furniture3Code, $"{game.RoomController.GetPosition(new(3, 3))!.Item?.Entity.ToItemInfo()}");
    }

    [Fact]
    public void TheIconOnTheBoardCountsWaitingItemsWhenTheyHaveArrived()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        while (game.SavedHouse.ActiveRewards.Count > 0)
        {
            game.TapItemBubble();
            game.RunFor(0.5f);
        }
        // With an empty bubble the play button is visible and leads to the board, where the icon
        // with the badge is.
        game.TapOn(game.HousePopup!.PlayButton.Node);
        game.RunUntil(() => SceneController.Instance!.ScreenNavigator.CurrentScreen == ScreenType.Gameplay && game.AcceptsInput);
        game.AddItemToBubble(Furniture1Code);
        game.AddItemToBubble(Furniture1Code);
        game.RunFor(0.05f);
        Assert.Equal("2", GetBadgeText());
        // One of the items is still flying, so it counts later.
        game.HouseHandler.NotifyOfWaitingRewards(flyingCount: 1);
        // Two items are waiting and one of them counts as flying, so the badge shows 2 - 1 = 1.
        // After the flight it must correct itself to 2 without another notification.
        game.RunFor(0.05f);
        Assert.Equal("1", GetBadgeText());
        game.RunFor(6);
        Assert.Equal("2", GetBadgeText());

        string GetBadgeText() => ((MiniBoardIcon)game.HouseHandler.TaskStripIcon!).WaitingItemsBadge.NotificationText.Text;
    }

    [Fact]
    public void AMergeGivesAllConfiguredItems()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        MiniBoardItemReward[] threeCoinsAndALipstick =
        [
            new() { SetIDLevel = Coin3Code, Quantity = 3 },
            new() { SetIDLevel = LipstickCode },
        ];
        // The helper returns only coins and presents, so the two pieces of furniture and their
        // result are not in the list. The ordinal sort below compares character by character,
        // which puts 5003_1 before 63_3 under any culture.
        var items = MergeAndGetRewardItems(game, threeCoinsAndALipstick);
        // The lipstick belongs to another board, so it comes in a present.
        Assert.Equal(
            [PresentCode, Coin3Code, Coin3Code, Coin3Code],
            items.Select(item => $"{item.ToItemInfo()}").Order(StringComparer.Ordinal)
        );
    }

    [Fact]
    public void AMergePutsAnItemOfAnotherBoardIntoAPresent()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        var present = Assert.Single(MergeAndGetRewardItems(game, new MiniBoardItemReward { SetIDLevel = LipstickCode }));
        Assert.Equal(PresentCode, $"{present.ToItemInfo()}");
        // The present holds what the config named, one item of level 3 of the make-up set.
        Assert.Equal([RewardEntry.CreateItem(ItemSetIDs.MakeUp, 3, 1)], new[] { present.GameMainReward }.GetValidRewards());
    }

    [Fact]
    public void AMergeNeverGivesAnEmptyPresent()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // A present can be empty in two ways: without a reward, or with a reward that contains
        // nothing. Neither may reach the room.
        MiniBoardItemReward[] emptyPresents = [new() { SetIDLevel = PresentCode }, new() { SetIDLevel = PresentCode, Reward = new() }];
        Assert.Empty(MergeAndGetRewardItems(game, emptyPresents));
    }

    [Fact]
    public void WithoutARunningCardAlbumAPresentContainsChestsInsteadOfCardPacks()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        var presentWithTwoPacks = new MiniBoardItemReward
        {
            SetIDLevel = PresentCode,
            Reward = new() { Items = [new() { SetIDLevel = GreenCardPackCode, Quantity = 2 }] },
        };
        var present = Assert.Single(MergeAndGetRewardItems(game, presentWithTwoPacks));
        const int ChestInsteadOfPack = 601;
        // The chests take over the quantity of the packs, so two packs become two chests.
        Assert.Equal([RewardEntry.CreateItem(ChestInsteadOfPack, 1, 2)], new[] { present.GameMainReward }.GetValidRewards());
    }

    [Fact]
    public void ABoosterStaysInAPresentWhenTheCardPackBesideItIsReplaced()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // Items and boosters are separate lists of one reward. Replacing the pack changes the
        // items, and the boosters must not be dropped on the way.
        var presentWithPackAndBooster = new MiniBoardItemReward
        {
            SetIDLevel = PresentCode,
            Reward = new()
            {
                Items = [new() { SetIDLevel = GreenCardPackCode }],
                Boosters = [new() { Id = (int)BoosterType.Wand, Quantity = 1 }],
            },
        };
        var present = Assert.Single(MergeAndGetRewardItems(game, presentWithPackAndBooster));
        Assert.Single(present.GameMainReward!.Boosters!);
    }

    /// <summary>
    /// Replaces the whole list of merge rewards, merges two pieces of level 1 and gives the rewards
    /// 2 seconds to appear. The result is limited to coins and presents, so a test that configures
    /// other kinds of items would not find them here.
    /// </summary>
    private static List<MiniBoardItemEntity> MergeAndGetRewardItems(DollsHouseTestGame game, params MiniBoardItemReward[] configuredRewards)
    {
        game.HouseHandler.ExtraConfig.ItemMergeRewardList = [new() { SetIDLevel = Furniture1Code, Rewards = [.. configuredRewards] }];
        game.PlaceItems([(Furniture1Code, 0, 0), (Furniture1Code, 0, 1)]);
        game.MergeItems(0, 0, 0, 1);
        game.RunFor(2);
        return [.. game.SavedRoomItems.Where(item => item.SetID is (int)CollectableType.Coin or PresentSetId)];
    }

    [Fact]
    public void CollectedCurrencyIsCountedPieceByPieceEvenIfThePlayerClosesTheHouse()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.PlaceItems((Energy3Code, 1, 2), (Gem3Code, 1, 3), (Coin3Code, 3, 3));
        var counters = CurrentGame.CurrencyCounters!;
        // The three cells hold energy, gems and coins, so each counter is tested once.
        foreach (var (x, y) in new[] { (1, 2), (1, 3), (3, 3) })
        {
            var before = Shown();
            game.Tap(game.GetRoomCellScreenPosition(x, y));
            game.Tap(game.GetRoomCellScreenPosition(x, y));
            // The taps collect the item, but the counters may only move when the flying pieces
            // arrive.
            Assert.Equal(before, Shown());
            HashSet<(int, int, int)> steps = [before];
            // The popup closes only after the last piece has landed.
            game.PressKey(Key.Escape);
            // The shown values are recorded in each check until nothing flies any more. The set
            // keeps each combination once, so its size is the number of different states the
            // player saw.
            game.RunUntil(() =>
            {
                steps.Add(Shown());
                return FlyingObject.FlyingObjectCount == 0;
            });
            Assert.Equal((game.User.Energy, game.User.Gem, game.User.Coin), Shown());
            // A counter that jumped to its final value would leave two entries, before and after.
            // More than three prove that there were steps between them.
            Assert.True(steps.Count > 3, $"{before} became {Shown()} at a stroke");
        }

        (int, int, int) Shown() => (counters.DisplayedEnergy, counters.DisplayedGems, counters.DisplayedCoins);
    }

    [Fact]
    public void ThePlayerCanLeaveTheHouseWhileTheRewardOfATaskStillFlies()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.PutItemsForTasks();
        game.RunFor(2);
        game.Tap("DoneButton");
        // The house has to be opened while the reward is in the air, so the test waits for flying
        // objects and not for the end of the task.
        game.RunUntil(() => FlyingObject.FlyingObjectCount > 0 && game.AcceptsInput);
        game.Tap("VisibleContent/PopupButton");
        game.RunUntil(() => game.HousePopup != null && game.AcceptsInput);
        // If everything had landed already, leaving the house below would prove nothing.
        Assert.True(FlyingObject.FlyingObjectCount > 0);
        game.PressKey(Key.Escape);
        game.RunFor(0.5f);
        Assert.Null(game.HousePopup);
    }

    [Fact]
    public void AnEmptyCrateTurnsIntoTheConfiguredItem()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The saved event run began before the game had crates.
        game.SavedHouse.PerishableSpawnerEntityList.Clear();
        game.User.SavePlayerData();
        game.RunFor(1);
        game.CrashAndReopenHouse();
        // Set after the restart, because a change made before would be lost with the reloaded
        // config.
        game.HouseHandler.ExtraConfig.PerishableSpawnerList[0].PerishedSpawn = Coin1Code;
        // A later version no longer has one of the items in the crate.
        const string RemovedItem = "5009_1";
        game.SavedHouse.PerishableSpawnerEntityList.Find(crate => crate.SetID == CrateSetId)!
            .SpawnedItems.Insert(0, new() { SetIDLevel = RemovedItem, Probability = 1 });
        game.PlaceItems((CrateCode, 1, 3));
        // Two charges are left, and the taps below are enough to use them up.
        game.SavedRoomItems.Single(item => item.SetID == CrateSetId).CurrentCapacity = 2;
        for (var tap = 0; tap < 3; tap++, game.RunFor(1))
            game.Tap(game.GetRoomCellScreenPosition(1, 3));
        Assert.Equal(
            new ItemInfo((int)CollectableType.Coin, 1),
            game.SavedRoomItems.Single(item => item.BoardIndex == new Coordinate(1, 3)).ToItemInfo()
        );
        // Both charges gave furniture, so the unknown item was passed over and did not use up a
        // charge. The crate itself has become the coin on its own cell.
        Assert.Equal(2, game.SavedRoomItems.Count(item => item.SetID == FurnitureSetId));
    }

    [Fact]
    public void TheHintPointsToACrateOnlyIfTheRoomHasAFreeCell()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        var places = game.RoomController.Positions.Select(cell => cell.Coordinate).Where(cell => cell != new Coordinate(2, 0)).ToList();
        // The crate and the doors occupy all available cells, so the crate could not put anything
        // down.
        game.PlaceItems([(CrateCode, places[0].x, places[0].y), .. places.Skip(1).Select(cell => ($"{DoorSetId}_1", cell.x, cell.y))]);
        game.RunFor(4);
        Assert.False(game.RoomController.HintManager.HintHand.Node.Active);
        // Only the saved item is removed, so the room is built again to make the cell free in the
        // view as well.
        game.RoomController.GetPosition(places[1])!.SavedPosition.Item = null;
        game.RoomController.BuildRoom();
        game.RunFor(4);
        Assert.True(game.RoomController.HintManager.HintHand.Node.Active);
    }

    [Fact]
    public void WhenTwoItemsSwapTheirCellsTheDraggedOneStaysSelected()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.PlaceItems((Furniture4Code, 1, 3), (Furniture3Code, 2, 3));
        // The two pieces have different levels, so the drop cannot merge them and they change
        // places.
        game.Drag(game.GetRoomCellScreenPosition(1, 3), game.GetRoomCellScreenPosition(2, 3));
        game.RunFor(1);
        // The selection follows the dragged piece to its new cell and does not stay on the old
        // one, where the other piece now lies.
        Assert.Equal(new Coordinate(2, 3), game.RoomController.SelectedPosition!.Coordinate);
        Assert.Equal(Furniture4Code, $"{game.RoomController.SelectedPosition.Item!.Entity.ToItemInfo()}");
    }

    [Fact]
    public void FurnitureThatIsLeftInAFinishedRoomIsExchangedForCoins()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.PlaceItems((Furniture5Code, 1, 2), (Furniture5Code, 3, 2), (Furniture4Code, 1, 3), (Furniture3Code, 2, 3));
        var coins = game.User.Coin;
        // Two pieces of level 5 make level 6 and finish the room, while the pieces of level 4 and
        // 3 are left behind.
        game.MergeItems(1, 2, 3, 2);
        game.OpenNextRoom(2);
        const int CoinsForLevel4 = 4,
            CoinsForLevel3 = 2;
        // The levels are paid separately, 4 + 2 = 6 coins. The next check makes sure that a piece
        // that was paid for does not reach the bubble, too.
        Assert.Equal(coins + CoinsForLevel4 + CoinsForLevel3, game.User.Coin);
        Assert.DoesNotContain(Furniture4Code, game.WaitingBubbleItemCodes);
        // The glow around the door must not appear in the next room.
        Assert.DoesNotContain(game.RoomController.Node.GetSelfAndDescendants(), part => part.Name == "TopLevelShine");
    }

    [Fact]
    public void ACrateMovesToTheNextRoomAndKeepsItsContents()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.PlaceItems((Furniture5Code, 1, 2), (Furniture5Code, 3, 2));
        // A crate with one charge left can be told from a new one, so the test notices if the move
        // to the next room refills it.
        game.RoomController.TrySpawnItemAtRandomPosition(new(new(CrateSetId, 3)) { CurrentCapacity = 1 }, game.RoomController.Node);
        game.RunFor(1);
        game.MergeItems(1, 2, 3, 2);
        game.OpenNextRoom(2);
        // The number of charges must survive both conversions: from the item in the room to a
        // waiting reward and back.
        Assert.Equal(1, game.SavedHouse.ActiveRewards.Single(waiting => waiting.SetID == CrateSetId).ToItemEntity().CurrentCapacity);

        // Each kind of item is reported once in each room.
        var reports = new RecordedBusEvents<AnalyticsEvents.BoardItemSpawn>();
        for (; game.SavedHouse.ActiveRewards.Count > 0; game.RunFor(0.5f))
            game.TapItemBubble();
        Assert.Single(reports, seen => seen.BoardItemData.SetID == CrateSetId);
    }

    [Fact]
    public void APieceOfAHigherLevelThanNeededFinishesSeveralRooms()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The bubble gives out the item that was added last, so this piece comes before the four
        // it had from the start.
        game.AddItemToBubble(Furniture8Code);
        for (var room = 2; room <= 4; room++)
        {
            game.TapItemBubble();
            game.OpenNextRoom(room);
            // After each room the piece goes back into the bubble as the last item, and the next
            // tap takes it out again.
            Assert.Equal(Furniture8Code, game.WaitingBubbleItemCodes.Last());
        }
        game.TapItemBubble();
        game.RunFor(2);
        // Level 8 is enough for rooms 1 to 3 but not for room 4. There the piece stays in the room
        // and no further popup opens.
        Assert.Equal(4, game.RoomNumber);
        Assert.Equal(nameof(MiniBoardProgressionMainPopup), game.PopupName);
        Assert.Contains(game.SavedRoomItems, item => item.Level == 8);
    }

    /// <summary>
    /// The times spread the crash over the whole sequence after the merge, from its first moment to
    /// long after it.
    /// </summary>
    [Theory]
    [InlineData(0.3f)]
    [InlineData(1)]
    [InlineData(2.5f)]
    [InlineData(30)]
    public void ACrashAfterARoomWasFinishedLosesNoItem(float secondsUntilCrash)
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        FinishFirstRoom(game);
        game.RunFor(secondsUntilCrash);
        game.CrashAndReopenHouse();
        AssertAllItemsAreInTheNextRoom(game);
    }

    [Theory]
    [InlineData(0.3f)]
    [InlineData(1.5f)]
    [InlineData(3)]
    public void ACrashWhileTheNextRoomOpensLosesNoItem(float secondsUntilCrash)
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        FinishFirstRoom(game);
        // The crash must come after the player confirmed the next room, so the popup is awaited
        // first. The test above covers the time before.
        game.RunUntil(() => game.PopupName == nameof(MiniBoardProgressionNextRoomPopup) && game.AcceptsInput);
        game.RunFor(0.5f);
        // The popup counts the four pieces in the bubble and the crate, but not the coins.
        Assert.Equal($"{4 + 1}", PopupManager.FindActivePopup<MiniBoardProgressionNextRoomPopup>()!.RewardCountText.Text);
        game.Tap("MiniBoardProgressionNextRoomPopup/ContinueButton");
        game.RunFor(secondsUntilCrash);
        game.CrashAndReopenHouse();
        AssertAllItemsAreInTheNextRoom(game);
    }

    /// <summary>
    /// The merge gives level 6 and finishes the room. A coin item and a crate are left, so that the
    /// checks cover items besides furniture.
    /// </summary>
    private static void FinishFirstRoom(DollsHouseTestGame game)
    {
        game.PlaceItems((Furniture5Code, 0, 3), (Furniture5Code, 1, 3), (Coin3Code, 3, 3), (CrateCode, 4, 3));
        game.MergeItems(0, 3, 1, 3);
    }

    private static void AssertAllItemsAreInTheNextRoom(DollsHouseTestGame game)
    {
        // The second room is larger than the first with its 25 cells, so the count shows that the
        // right room was built.
        const int CellsOfSecondRoom = 30;
        Assert.Equal(2, game.RoomNumber);
        Assert.Equal(CellsOfSecondRoom, game.RoomController.Positions.Count);
        Assert.False(game.RoomController.AreItemMovesBlocked);
        // The sort only separates the two kinds: false comes before true, so other items precede
        // furniture. OrderBy is stable and keeps the bubble's own order within each group, which
        // means that the finishing piece has to be the last of the furniture.
        Assert.Equal(
            [Coin3Code, CrateCode, Furniture1Code, Furniture1Code, Furniture1Code, Furniture1Code, RoomFinishingFurnitureCode],
            game.WaitingBubbleItemCodes.OrderBy(kind => kind.StartsWith($"{FurnitureSetId}"))
        );
        // The finishing piece was added last, so this tap must bring it out first.
        game.TapItemBubble();
        game.RunFor(1);
        Assert.Contains(game.SavedRoomItems, item => $"{item.ToItemInfo()}" == RoomFinishingFurnitureCode);
    }

    [Fact]
    public void AfterTheLastRoomThePlayerIsCongratulatedAndCanPlayOn()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.SavedHouse.SwitchToRoom(4);
        // The state has to be saved before the crash, as the restart would otherwise load the
        // first room.
        game.User.SavePlayerData();
        game.RunFor(1);
        game.CrashAndReopenHouse();
        Assert.NotNull(HeadlessEngine.FindVisibleNode("MiniBoardFurnitureShelf/KeyBubble"));
        // Two pieces of level 9 make level 10, the goal of room 5.
        game.PlaceItems((Furniture9Code, 0, 3), (Furniture9Code, 1, 3));
        game.MergeItems(0, 3, 1, 3);
        game.RunUntil(() => game.PopupName == nameof(MiniBoardProgressionCompletedPopup) && game.AcceptsInput);
        game.PressKey(Key.Escape);
        game.RunFor(3.5f);
        // Escape must not dismiss the congratulation: moves stay blocked until the player presses
        // the button.
        Assert.True(Node.Root.GetComponentInChildren<MiniBoardProgressionController>()!.AreItemMovesBlocked);
        game.Tap("MiniBoardProgressionCompletedPopup/ContinueButton");
        game.RunFor(2);
        Assert.Equal(nameof(MiniBoardProgressionMainPopup), game.PopupName);
        // The player remains in the last room, but it has no goal any more, so the bubble with the
        // key disappears and moves are allowed again.
        Assert.True(game.SavedHouse.IsLastBoardCompleted);
        Assert.Null(HeadlessEngine.FindVisibleNode("MiniBoardFurnitureShelf/KeyBubble"));
        Assert.False(game.RoomController.AreItemMovesBlocked);
        // The hint still appears when the player pauses.
        game.RunFor(3);
        Assert.True(game.RoomController.HintManager.HintHand.Node.Active);
        var count = game.SavedHouse.ActiveRewards.Count;
        game.TapItemBubble();
        game.RunFor(1);
        Assert.Equal(count - 1, game.SavedHouse.ActiveRewards.Count);
        // Taking an item out counts as activity, so the hint has to vanish.
        Assert.False(game.RoomController.HintManager.HintHand.Node.Active);
    }

    [Fact]
    public void APlayerInTheLastRoomContinuesInThePreviousRoomIfTheConfigRemovesTheLastOne()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.SavedHouse.SwitchToRoom(4);
        game.RoomController.BuildRoom();
        game.User.SavePlayerData();
        game.RunFor(1);
        // Remembered before the config changes, to be compared with the room after the restart.
        var items = game.SavedRoomItems.Select(item => $"{item.ToItemInfo()}").ToList();
        // The config has to be published as a remote feature, since a change to the loaded one
        // would not outlast the restart.
        var house = RemoteFeatures.AllFeatures.OfType<RemoteFeature<MiniBoardProgressionConfigItem>>().Single();
        var plan = SaveSnapshot.CreateSnapshot(house.Value);
        plan.MiniBoardProgression.InitialBoardDataList.RemoveAt(4);
        // Both lists need one entry for each room. Dropping the first goal moves the others
        // forward, so room 4 now has the goal of the removed room, level 10.
        plan.MiniBoardProgression.TargetItemLevels.RemoveAt(0);
        game.StartFakeServices().PublishFeature(house.Key, JObject.FromObject(plan));
        game.CrashAndReopenHouse();
        // The saved index 4 no longer exists, so the player is put into the last remaining room,
        // index 3.
        Assert.Equal("Room 4 of 4", game.HousePopup!.RoomNumberText.Text);
        // The room keeps its items. If it got those of another room, the player would be paid for them a second time.
        Assert.Equal(items, game.SavedRoomItems.Select(item => $"{item.ToItemInfo()}"));
        game.TapItemBubble();
        game.RunFor(1);
        Assert.False(game.SavedHouse.IsLastBoardCompleted);
        // Two pieces of level 9 reach the moved goal, so this room must now behave as the last
        // one.
        game.PlaceItems((Furniture9Code, 0, 3), (Furniture9Code, 3, 3));
        game.MergeItems(0, 3, 3, 3);
        game.RunUntil(() => game.PopupName == nameof(MiniBoardProgressionCompletedPopup));
    }

    [Fact]
    public void APlayerWhoHadFinishedAllRoomsContinuesWhenARoomIsAdded()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // Index 3 is room 4. Together with the flag this is the saved state of a player for whom
        // room 4 was the last, while the config has five rooms.
        game.SavedHouse.SwitchToRoom(3);
        game.SavedHouse.IsLastBoardCompleted = true;
        game.User.SavePlayerData();
        game.RunFor(1);
        game.CrashAndReopenHouse();
        // The merge gives level 9, the goal of room 4. It must open room 5 although the house was
        // already marked as completed.
        game.PlaceItems((Furniture8Code, 0, 3), (Furniture8Code, 1, 3));
        game.MergeItems(0, 3, 1, 3);
        game.OpenNextRoom(room: 5);
    }

    /// <summary>The player makes a thousand random moves, and the game crashes after every hundredth.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void RandomMovesAndCrashesNeitherLoseNorDuplicateFurniture(int seed)
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // With a fixed seed a failing run can be repeated move by move.
        var random = new Random(seed);
        DisableRewardsAndGoals();
        // The value does not change in a merge: a piece of level 1 counts as 1, and each level is
        // worth two of the level below, so level 3 counts as 4. Only the pieces added below may
        // raise it.
        var (total, merges) = (game.TotalFurnitureValue, 0);
        for (var move = 1; move <= 1000; move++)
        {
            if (move % 10 == 0)
            {
                game.AddItemToBubble(Furniture1Code);
                total++;
            }
            if (random.Next(4) == 0)
                game.TapItemBubble();
            else
            {
                var pieces = game.RoomController.Items.Select(item => item.Entity).Where(item => !item.IsBoxed).ToList();
                var (from, to) = (pieces[random.Next(pieces.Count)], pieces[random.Next(pieces.Count)]);
                var twin = pieces.Find(item => item != from && item.ToItemInfo() == from.ToItemInfo());
                // Counts the moves for which a partner existed. The check after the loop makes
                // sure that there were enough of them for the run to mean something.
                merges += twin == null ? 0 : 1;
                // Without a partner the piece is dragged to another one picked at random, which
                // usually makes them swap.
                var place = (twin ?? to).BoardIndex;
                // One drag in three goes to a random cell instead, so drops on free, unsuitable
                // and identical cells occur as well.
                game.Drag(
                    game.GetRoomCellScreenPosition(from.BoardIndex.x, from.BoardIndex.y),
                    random.Next(3) == 0
                        ? game.GetRoomCellScreenPosition(random.Next(5), random.Next(5))
                        : game.GetRoomCellScreenPosition(place.x, place.y),
                    0.05f
                );
            }
            // One to eleven frames are too few for most animations, so the next move often begins
            // while the last one is still running.
            game.RunFrames(random.Next(1, 12));
            if (move % 100 == 0)
            {
                game.CrashAndReopenHouse();
                // The restart has loaded the config again, and with it the rewards and goals.
                DisableRewardsAndGoals();
            }
            Assert.Equal(total, game.TotalFurnitureValue);
        }
        Assert.True(merges > 50);
        // The total comes from saved data, so this compares the saved items with those shown in
        // the room.
        Assert.Equal(game.SavedRoomItems.Count(), game.RoomController.Items.Count());

        // Otherwise merges would add items, and rooms would be finished.
        void DisableRewardsAndGoals()
        {
            game.HouseHandler.ExtraConfig.ItemMergeRewardList = [];
            // No piece reaches level 99, so none of the five rooms can be finished.
            game.HouseHandler.ExtraConfig.TargetItemLevels = [99, 99, 99, 99, 99];
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AllRemainingItemsAreExchangedForRewardsOnceWhenTheEventEnds(bool isCrashed)
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The contents of a crate are exchanged, too.
        var rules = game.SavedHouse.PerishableSpawnerEntityList.Find(crate => crate.SetID == CrateSetId)!;
        (rules.Capacity, rules.NonProbabilistic) = (2, true);
        // The crate has two charges and gives its contents without chance, so they are known in
        // advance: one gem, and a present with one booster.
        rules.SpawnedItems =
        [
            new() { SetIDLevel = Gem1Code },
            new()
            {
                SetIDLevel = PresentCode,
                Reward = new() { Boosters = [new() { Id = 2, Quantity = 1 }] },
            },
        ];
        game.PlaceItems((Energy2Code, 0, 3), (Furniture3Code, 1, 3), (CrateCode, 2, 3));
        game.CallCheat("AddDollPresent", "booster=2", "isInRoom=true");
        game.CallCheat("ClearDollBubble");
        // The bubble shows an item only while something waits in it. It is emptied here so that
        // the exchange includes just the items added below.
        Assert.Null(game.HousePopup!.RewardBubble.VisibleRewardNode);
        game.CallCheat("AddDollItem", "count=3");
        Assert.NotNull(game.HousePopup.RewardBubble.VisibleRewardNode);
        game.CallCheat("AddDollItem", "itemLevel=2");
        // Items that wait for room are exchanged, too.
        game.SavedHouse.AddWaitingMergeReward(new(new(FurnitureSetId, 9)), new(new((int)CollectableType.Gem, 1)));
        game.RunFor(1);
        // Read right before the event ends, so the differences below come from the exchange alone.
        var (energy, coins, gems, wands) = (game.User.Energy, game.User.Coin, game.User.Gem, Wands());
        game.CallCheat("SetEventTime", $"eventID={FeatureIDs.MiniBoardProgression}", "moment=End");
        game.RunFor(2);
        game.PressKey(Key.Escape);
        game.RunFor(2);
        Assert.Equal(nameof(RecurringEventGrantedRewardsPopup), game.PopupName);
        var explained = PopupManager.FindActivePopup<RecurringEventGrantedRewardsPopup>()!.ExplanationText.Text;
        Assert.All(["key_unclaimed_popup_info", "key_currency_conversion_text"], key =>
            Assert.Contains(game.HouseHandler.GetEventText(key), explained)
        );
        // The crash happens while the popup is open. The rewards must then be neither lost nor
        // granted a second time.
        if (isCrashed)
            game.CrashAndRestart();
        // Several popups may follow each other, so Escape is pressed until none is left, with a
        // limit that keeps the loop from running forever.
        for (var i = 0; i < 10 && game.PopupName != "none"; i++, game.RunFor(2))
            game.PressKey(Key.Escape);
        game.RunFor(2);
        // The energy comes from the item in the room. One gem was in the crate and one was waiting
        // for room; one booster was in the crate's present and one in the present added by the
        // cheat. The furniture of level 9 that the waiting gem belongs to is not paid itself: all
        // coins together are 3, less than one piece of level 4 brings.
        Assert.Equal((energy + 6, coins + 3, gems + 2, wands + 2), (game.User.Energy, game.User.Coin, game.User.Gem, Wands()));
        Assert.Empty(game.SavedRoomItems);

        int Wands() => game.User.Boosters.Find(booster => booster.ID == 2)!.BoosterCount;
    }

    [Fact]
    [TakesLong]
    public void APlayerWhoTapsAndDragsAtRandomFinishesAllRoomsAndIsNeverBlocked()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        var random = new Random(5);
        // Holds the last time at which input was possible. It stands still while the pointer is
        // blocked, and a block of 10 seconds fails the test with the name of the open popup.
        var free = Time.RealSeconds;
        for (var end = free + 1200; Time.RealSeconds < end; game.RunFor(random.Next(1, 8) * 0.05f))
        {
            free = Pointer.IsBlocked ? free : Time.RealSeconds;
            Assert.True(Time.RealSeconds - free < 10, $"Held up at {game.PopupName}");
            // Random taps can close the house. It is opened again, and the time this takes must
            // not count as a block.
            if (game.PopupName == "none" && game.AcceptsInput)
            {
                game.OpenHouse();
                free = Time.RealSeconds;
            }
            // The upper bound is exclusive, so the levels are 1 to 7. These extra pieces bring the
            // goals within reach in the given time.
            if (random.Next(12) == 0)
                game.AddItemToBubble($"{FurnitureSetId}_{random.Next(1, 8)}");
            // While moves are allowed, about two steps in three are drags. The other steps tap
            // anywhere, which also presses the buttons of popups and the bubble.
            if (game.HousePopup != null && random.Next(3) > 0 && !game.RoomController.AreItemMovesBlocked)
            {
                var items = game.RoomController.Items.ToList();
                var from = items[random.Next(items.Count)];
                // An equal piece is preferred as the target, so the drags lead to merges and the
                // player gets ahead.
                var to = items.Find(item => item != from && item.Entity.ToItemInfo() == from.Entity.ToItemInfo());
                game.Drag(Camera.WorldToScreen(from.Node.WorldPosition), Camera.WorldToScreen((to ?? items[0]).Node.WorldPosition), 0.05f);
            }
            else
                game.Tap($"px:{random.Next(20, 1100)},{random.Next(700, 2300)}");
        }
        Assert.Equal(5, game.RoomNumber);
    }

    [Fact]
    public void ASavedRoomWithAMissingCellIsBuiltAgainAndItsItemsGoIntoTheBubble()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.PlaceItems((Furniture3Code, 0, 3), (Coin3Code, 1, 3));
        // The last of the 25 saved cells is removed, so the saved room no longer fits its layout.
        game.SavedHouse.MiniBoardAreaEntity.Positions.RemoveAt(24);
        game.User.SavePlayerData();
        game.RunFor(1);
        game.CrashAndReopenHouse();
        Assert.Equal(25, game.RoomController.Positions.Count);
        // The rebuilt room starts anew, so the two items that lay in the old one follow the four
        // first pieces in the bubble.
        Assert.Equal([Furniture3Code, Coin3Code], game.WaitingBubbleItemCodes.Skip(4));
    }
}
