/*
 * Plays the doll's house event in a headless game and checks tutorials, hints, purchases, merges,
 * crates, finished rooms, crashes and the end of the event. Each test starts its own game, sets up
 * config values, items or the save, acts, lets game time pass, and then compares the save with
 * what is shown. The order matters: config values are set before the merge or tap that reads them,
 * and time has to run before the result is checked. A test that edits the save directly has to
 * save it before a simulated crash, so that the reopened house shows the change. Helpers below the
 * tests that use them hold the shared steps, such as filling a room or finishing it.
 */
using Newtonsoft.Json.Linq;
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.MiniBoardTests;

/// <summary>
/// Item codes consist of a set ID and a level, so 5000_6 is level 6 of set 5000. Cells are given as
/// x and y, both counted from zero.
/// </summary>
public class DollsHouseGameplayTests
{
    /// <summary>A piece of furniture of level 6 completes the first room, and each further room needs a higher level.</summary>
    private const string FurnitureLevel1Code = "5000_1",
        FurnitureLevel2Code = "5000_2",
        FurnitureLevel3Code = "5000_3",
        FurnitureLevel4Code = "5000_4",
        FurnitureLevel5Code = "5000_5",
        FurnitureLevel6Code = "5000_6",
        FurnitureLevel8Code = "5000_8",
        FurnitureLevel9Code = "5000_9";

    /// <summary>Crates give furniture from level 3 on. The levels below are parts of a crate.</summary>
    private const string CratePartLevel1Code = "5001_1",
        CratePartLevel2Code = "5001_2",
        CrateCode = "5001_3";

    private const string PresentCode = "5003_1";

    private const int FurnitureSetId = 5000,
        CrateSetId = 5001,
        DoorSetId = 5002,
        PresentSetId = 5003;

    /// <summary>
    /// These items wait in the bubble when the house is opened for the first time. Items that
    /// arrive later are appended, so tests skip this many entries to see just the new ones.
    /// </summary>
    private const int InitialItemCountInRewardBubble = 4;

    private const string RemovalVanProductId = "dolls_van";

    /// <summary>
    /// Rooms are numbered from 1 here, but SwitchToRoom and the lists in the config count from 0.
    /// The last room therefore has index 4.
    /// </summary>
    private const int LastRoomNumber = 5;

    [Fact]
    public void TheTutorialLeadsIntoTheHouse()
    {
        using var game = new DollsHouseTestGame(hasTutorials: true);
        AcceptInvitation(game);
        AssertTutorialLeadsIntoTheHouse(game);
    }

    /// <summary>
    /// The check after the crash uses a new follower, so it has to see all three steps again, not
    /// just those after the step of the crash. A crash at FeatureInfoButton means that FeatureIcon
    /// and FeaturePurpose are played twice.
    /// </summary>
    [Theory]
    [InlineData(TutorialStepId.FeaturePurpose)]
    [InlineData(TutorialStepId.FeatureInfoButton)]
    public void AfterACrashTheTutorialStartsAgainAndLeadsIntoTheHouse(TutorialStepId stepOfCrash)
    {
        using var game = new DollsHouseTestGame(hasTutorials: true);
        AcceptInvitation(game);
        new TutorialAutoPlayer(game).PlayUntilStep((int)stepOfCrash);
        game.RunFor(1);
        game.SaveThenCrashAndWaitForTaskStrip();
        game.GoHome();
        AssertTutorialLeadsIntoTheHouse(game);
    }

    /// <summary>
    /// Stops right after the button is pressed. The house is not open yet, because the tutorial is
    /// expected to lead the player there.
    /// </summary>
    private static void AcceptInvitation(DollsHouseTestGame game)
    {
        game.RunUntil(() => game.ShownEventState == RecurringEventState.StartTime && game.AcceptsInput);
        game.RunFor(1);
        game.PressPlayButton();
    }

    private static void AssertTutorialLeadsIntoTheHouse(DollsHouseTestGame game)
    {
        // The callback runs for each step as it opens, so a step without a text fails at once and
        // not after the whole tutorial.
        var follower = new TutorialAutoPlayer(game)
        {
            StepOpened = _ => Assert.NotNull(TutorialController.Instance.Overlay.TextBox.Config),
        };
        follower.PlayUntil(() => game.HouseHandler.IsActive, timeoutSeconds: 120);
        TutorialStepId[] steps = [TutorialStepId.FeatureIcon, TutorialStepId.FeaturePurpose, TutorialStepId.FeatureInfoButton];
        // The whole list is compared, so a missing, repeated or additional step fails as well as a
        // wrong order.
        Assert.Equal(steps, follower.SeenSteps);
        Assert.NotNull(game.HousePopup);
        Assert.Equal(InitialItemCountInRewardBubble, game.HouseSave.ActiveRewards.Count);
    }

    [Fact]
    public void TheMergeHintsShowTwoPairsInSuccessionBeforeALongPause()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // Just these two pairs can be merged, one of level 1 and one of level 2, so the hints have
        // nothing else to show.
        game.PlaceItems((FurnitureLevel1Code, 1, 1), (FurnitureLevel1Code, 2, 1), (FurnitureLevel2Code, 1, 3), (FurnitureLevel2Code, 2, 3));
        var hints = game.RoomController.HintManager.MergeHintController;
        List<int> pauses = [];
        for (var hint = 0; hint < 5; hint++)
        {
            var hintEnd = game.PlayedSeconds;
            game.RunUntil(() => hints.IsHintAnimationPlaying);
            // Measures the time from the end of the previous animation to the start of this one.
            // Rounding to whole seconds absorbs the length of single frames, so 2.03 seconds count
            // as 2.
            pauses.Add((int)Math.Round(game.PlayedSeconds - hintEnd));
            game.RunUntil(() => !hints.IsHintAnimationPlaying);
        }
        // The hints show two pairs of items, with a short pause between the pairs and a long one after both.
        const int ShortPause = 2,
            LongPause = 5;
        // Five hints give five pauses. The first is skipped because it began when the items were
        // placed and not at the end of a hint. The second lies between the two pairs, the third
        // comes after both, and then the pattern repeats.
        Assert.Equal([ShortPause, LongPause, ShortPause, LongPause], pauses.Skip(1));
    }

    [Fact]
    public void FurnitureBoughtAtHomeFliesIntoTheIconOfTheEvent()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The badge flies on the home screen, so the house has to be closed first. The popup name
        // is "none" when no popup is open.
        game.PressKey(Key.Escape);
        game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
        // A purchase saves the bought items before the player sees them fly to the reward bubble.
        game.AddItemToRewardBubble(FurnitureLevel2Code);
        game.AddItemToRewardBubble(FurnitureLevel2Code);
        // The package describes the same two pieces that were just added to the bubble. Its amount
        // of 2 leads to the text "x2", and its level 2 to the picture that is compared below.
        var boughtPackage = new PackageContents(Gems: 10)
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
        ShopSpecialOfferPackage.GrantEventCurrencyAndSaveContentsForNextEventRun(boughtPackage, "test");
        game.RunUntil(() => Node.Root.GetComponentInChildren<BadgeFlyingToHomeIcon>() != null);
        var badge = Node.Root.GetComponentInChildren<BadgeFlyingToHomeIcon>()!;
        // The badge is visible although the icon is at the edge of the screen.
        Assert.Same(badge.Node, HeadlessEngine.FindVisibleNode("AnimatedEventCurrency"));
        Assert.Equal("x2", badge.CountText.Text);
        // Levels count from 1 and the list from 0, so index 1 holds the picture of level 2.
        Assert.Equal(game.HouseHandler.GetItemSetsById()[FurnitureSetId].Items[1].Image, badge.Image!.Sprite);
    }

    [Fact]
    public void FurnitureFromARewardOutsideTheHouseWaitsInTheBubble()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // A quantity of 2 becomes two separate entries in the bubble, because each entry stands
        // for one item.
        new ConfiguredItemReward { SetIDLevel = FurnitureLevel2Code, Quantity = 2 }.GrantReward("test");
        Assert.Equal([FurnitureLevel2Code, FurnitureLevel2Code], game.ItemCodesInRewardBubble.Skip(InitialItemCountInRewardBubble));
    }

    /// <summary>No built-in room has a locked cell.</summary>
    [Fact]
    public void AnItemThatIsDroppedOnALockedCellLandsBesideIt()
    {
        const int UnlockLevel = 12,
            LevelOfLockedFurniture = 3;
        using var game = new DollsHouseTestGame().OpenHouse();
        // The room is rebuilt before the furniture is placed, because rebuilding discards the
        // saved cells together with their items.
        BuildRoomWithLockedCorner();
        Coordinate corner = new(0, 0),
            cellBesideCorner = new(0, 1);
        // The piece has level 2 and the locked one level 3, so the two are no pair and the drop
        // cannot be a merge.
        game.PlaceItems((FurnitureLevel2Code, 1, 1));
        game.Drag(game.GetScreenPositionOfCell(1, 1), game.GetScreenPositionOfCell(corner.x, corner.y));
        game.RunFor(1);
        AssertCornerIsStillLocked();
        Assert.Equal(cellBesideCorner, game.SavedRoomItems.First(item => $"{item.ToItemInfo()}" == FurnitureLevel2Code).BoardIndex);

        void BuildRoomWithLockedCorner()
        {
            // The room takes its cells from this layout when the save has none. That is why the
            // first entry, which is the corner, is replaced before the saved positions are cleared
            // and the room is shown again.
            var layout = game.HouseHandler.InitialLayout.InitialPositionData;
            var original = layout[0];
            layout[0] = new()
            {
                IsCellLocked = true,
                UnlockLevel = UnlockLevel,
                IsItemPresent = true,
                SetID = FurnitureSetId,
                LevelID = LevelOfLockedFurniture,
            };
            game.HouseSave.MiniBoardAreaEntity.Positions.Clear();
            game.RoomController.ShowSavedRoom();
            // The layout belongs to the config and not to this room. Once the room is built, the
            // locked cell is in the save, so the original entry can be put back.
            layout[0] = original;
        }

        void AssertCornerIsStillLocked()
        {
            // The locked furniture is stored in the data of the cell and not as an item. The
            // position therefore has no item, while the cell still knows its set, level and unlock
            // level. A drop must change none of these.
            var position = game.RoomController.Grid.GetPosition(corner)!;
            Assert.Null(position.Item);
            var cell = position.SavedPosition.Cell;
            Assert.True(cell.IsLocked);
            Assert.Equal(UnlockLevel, cell.UnlockLevel);
            Assert.Equal(FurnitureSetId, cell.LockedItemSetID);
            Assert.Equal(LevelOfLockedFurniture, cell.LockedItemLevel);
        }
    }

    [Fact]
    public void TheItemsOfABoughtRemovalVanGoIntoTheRewardBubble()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        EnablePurchasesAndOpenHouse(game);
        game.Tap("MiniBoardProgressionMainPopup/SpecialOfferButton");
        game.RunUntil(() => game.PopupName == nameof(SpecialOfferPopup) && game.AcceptsInput);
        game.Tap("PackageViews/PurchaseButton");
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        var itemsFromVan = game.ItemCodesInRewardBubble.Skip(InitialItemCountInRewardBubble);
        // The van holds two crates and one piece of level 5. Sorting makes the comparison
        // independent of the order in which they are delivered, and puts 5001_3 before 5000_5.
        Assert.Equal([CrateCode, CrateCode, FurnitureLevel5Code], itemsFromVan.OrderDescending());
    }

    [Fact]
    public void IfTheEventEndsDuringThePurchaseARemovalVanIsKeptForTheNextEventRun()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        EnablePurchasesAndOpenHouse(game);
        int itemsInBubble = game.ItemCodesInRewardBubble.Count();
        // The purchase is started directly and not through the offer button. The test then stops
        // at the payment dialog, so that the event can end while the purchase is still open.
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(RemovalVanProductId)!);
        game.RunUntil(() => HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null);
        // The event has to end between the start of the purchase and the tap on the button of the
        // payment dialog. Earlier or later, the purchase would not span the end of the event.
        game.CallCheat("SetEventTime", $"eventID={FeatureIDs.MiniBoardProgression}", "moment=End");
        game.RunFor(1);
        game.Tap("PaymentStoreDialog/TakeButton");
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(
            Localizer.GetText("key_purchase_later"),
            PopupManager.FindActivePopup<PurchaseCompletePopup>()!.PostponedItemsText.Text
        );
        // The number from before the purchase shows that no item of the van reached the bubble of
        // the ended event.
        Assert.Equal(itemsInBubble, game.ItemCodesInRewardBubble.Count());
        AssertVanIsKeptForNextEventRun(game);
    }

    /// <summary>
    /// Both settings are made before the restart, so that the game starts with them. The house has
    /// to be opened again afterwards.
    /// </summary>
    private static void EnablePurchasesAndOpenHouse(DollsHouseTestGame game)
    {
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        HeadlessGame.SetPaymentStoreEnabled(true);
        game.Restart();
        game.OpenHouse();
    }

    private static void AssertVanIsKeptForNextEventRun(DollsHouseTestGame game)
    {
        // Two crates and one piece of furniture make three items. The amounts are added up because
        // equal items can share one entry, so the number of entries could be lower.
        const int ItemsInVan = 3;
        // Exactly one package may wait. A second one would mean that the player gets the van
        // twice.
        var keptPackage = Assert.Single(game.GameRoot.PlayerSave.GetPopupOffersEntity().WaitingForEvents);
        Assert.Equal(ItemsInVan, keptPackage.Contents.Items.Sum(item => item.Amount));
    }

    [Fact]
    public void ARemovalVanBoughtLongAfterTheEventIsKeptForTheNextEventRun()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        HeadlessGame.EnableGameFeatures("SpecialOffers");
        HeadlessGame.SetPaymentStoreEnabled(true);
        // The handler is told directly that the end popup was shown, which closes the run without
        // playing to its end. This comes before the restart, so that the game wakes up ten days
        // later with a closed event.
        CloseEventRun();
        const int TenDays = 10 * 86_400;
        game.Restart(TenDays);
        game.RunFor(2);
        // The event no longer shows a button for its offer.
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(RemovalVanProductId)!);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        AssertVanIsKeptForNextEventRun(game);

        void CloseEventRun() => game.HouseHandler.OnEndPopupShown();
    }

    [Fact]
    public void ThePlayerGetsAPieceOfFurnitureForEveryTenEnergySpent()
    {
        // Three taps of 4 energy spend 12. After two taps the sum is 8 and gives nothing, the
        // third passes 10 and gives one piece, and 12 - 10 = 2 energy stays for the next piece. As
        // 4 does not divide 10, a handler that drops the remainder fails.
        const int Taps = 3,
            EnergyPerTap = 4,
            EnergyLeftForNextPiece = Taps * EnergyPerTap - 10;
        using var game = new DollsHouseTestGame().OpenHouse();
        for (var tap = 0; tap < Taps; tap++)
            TapMakeupBag(game, energyCost: EnergyPerTap, spendsEnergy: true);
        Assert.Equal(InitialItemCountInRewardBubble + 1, game.HouseSave.ActiveRewards.Count);
        Assert.Equal(EnergyLeftForNextPiece, game.HouseSave.SpawnerEnergyConsumeAmount);
    }

    [Fact]
    public void ATapThatSpendsNoEnergyGivesNoFurniture()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // 40 energy would be enough for several pieces, so an unchanged bubble shows that the flag
        // decides and not the cost.
        TapMakeupBag(game, energyCost: 40, spendsEnergy: false);
        Assert.Equal(InitialItemCountInRewardBubble, game.HouseSave.ActiveRewards.Count);
    }

    /// <summary>The spawner gives a piece of furniture for every 10 energy.</summary>
    private static void TapMakeupBag(DollsHouseTestGame game, int energyCost, bool spendsEnergy)
    {
        // The list has a single entry with probability 1, so chance plays no part. The tap goes
        // straight to the handler, and the main board need not be open.
        game.HouseHandler.RoomsAndItemsConfig.SpawnerItemProbabilityList = [new() { EnergyConsumeAmount = 10, Probability = 1 }];
        game.HouseHandler.OnSpawnerTapped(new(spendsEnergy, energyCost, new(ItemSetIDs.MakeUpBag, 4), SpawnerCoordinate: default));
    }

    [Fact]
    public void TheCoinsOfATaskDetermineHowMuchFurnitureItGives()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.HouseHandler.RoomsAndItemsConfig.TaskRewardConfigList =
        [
            CreateReward(minCoins: 5, maxCoins: 10, pieces: 1),
            CreateReward(minCoins: 11, maxCoins: 20, pieces: 2),
        ];
        // Both limits belong to their range: 5 and 10 coins give one piece, 11 and 20 give two.
        // The values 4 and 21 lie just outside and give 0, not the nearest reward.
        Assert.Equal(0, GetPiecesForTask(coins: 4));
        Assert.Equal(1, GetPiecesForTask(coins: 5));
        Assert.Equal(1, GetPiecesForTask(coins: 10));
        Assert.Equal(2, GetPiecesForTask(coins: 11));
        Assert.Equal(2, GetPiecesForTask(coins: 20));
        Assert.Equal(0, GetPiecesForTask(coins: 21));

        int GetPiecesForTask(int coins) => game.HouseHandler.GetEventPointsOfTask(coins);

        static MiniBoardTaskRewardConfig CreateReward(int minCoins, int maxCoins, int pieces) =>
            new()
            {
                MinAmount = minCoins,
                MaxAmount = maxCoins,
                ItemRewardList = [new() { SetIDLevel = FurnitureLevel1Code, Quantity = pieces }],
            };
    }

    [Fact]
    public void TheHelpExplainsOnlyTheWaysToGetFurnitureThatTheConfigAllows()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The config is changed before the help is opened, because the popup chooses its
        // explanations from it.
        game.HouseHandler.RoomsAndItemsConfig.UseTasksForItemGet = false;
        game.Tap("MiniBoardProgressionMainPopup/InfoButton");
        game.RunFor(2);
        var help = PopupManager.FindPopupInTopLayer<MiniBoardProgressionInfoPopup>()!;
        Assert.True(help.SpawnerExplanation.Active);
        Assert.False(help.TasksExplanation.Active);
        // Hiding the explanation of the tasks is not enough. The first text has to be the variant
        // that speaks of the spawner alone.
        Assert.Equal(game.HouseHandler.GetEventText("key_info_popup_0_spawner"), help.TutorialTexts[0].Text);
    }

    [Fact]
    public void ItemsFromAMergeWaitForFreeCellsEvenAfterACrash()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.HouseHandler.RoomsAndItemsConfig.ItemMergeRewardList =
        [
            new()
            {
                // This is the item that is merged and not the result, so two pieces of level 1
                // trigger the reward.
                SetIDLevel = FurnitureLevel1Code,
                Rewards = [.. Enumerable.Repeat(new MiniBoardItemReward { SetIDLevel = CratePartLevel1Code }, 3)],
            },
        ];
        // The merge frees a second cell, so two of the three crate parts have room.
        PlaceItemsAndFillOtherCells(
            game,
            freeCell: new(4, 4),
            (FurnitureLevel1Code, 0, 0),
            (FurnitureLevel1Code, 0, 1),
            (CratePartLevel2Code, 0, 2),
            (CrateCode, 0, 3),
            (FurnitureLevel3Code, 0, 4)
        );
        // The piece moves from (0, 0) onto (0, 1), which leaves (0, 0) empty. Together with (4, 4)
        // that makes two free cells for three parts, so one part stays in the queue.
        game.MergeItems(0, 0, 0, 1);
        game.RunFor(2);
        Assert.Equal(2, FindItems(CratePartLevel1Code).Count);
        Assert.Single(game.HouseSave.MergedRewardsQueue.Single().MergedRewards);
        AssertCrateGivesNothingInFullRoom();

        game.SimulateCrashAndReopenHouse();
        Assert.Single(game.HouseSave.MergedRewardsQueue.Single().MergedRewards);
        // An unknown level is replaced by the highest level of the set.
        const int UnknownLevel = 9;
        // The change is made in the queue after the reopening, so the level is corrected only when
        // the part is placed.
        game.HouseSave.MergedRewardsQueue.Single().MergedRewards.Peek().Level = UnknownLevel;
        var crateParts = FindItems(CratePartLevel1Code);
        // The two parts become one of level 2 in the second cell, and the first cell becomes free
        // for the waiting item.
        game.MergeItems(crateParts[0].x, crateParts[0].y, crateParts[1].x, crateParts[1].y);
        game.RunFor(2);
        Assert.Empty(game.HouseSave.MergedRewardsQueue);
        // One crate was placed at (0, 3) from the start. The other is the waiting part, whose
        // level 9 became 3, the highest level of the crate set.
        Assert.Equal(2, FindItems(CrateCode).Count);

        List<Coordinate> FindItems(string code) =>
            [.. game.SavedRoomItems.Where(item => $"{item.ToItemInfo()}" == code).Select(item => item.BoardIndex)];

        void AssertCrateGivesNothingInFullRoom()
        {
            var crate = game.SavedRoomItems.Single(item => item.BoardIndex == new Coordinate(0, 3));
            var charges = crate.CurrentCapacity;
            // The first tap only selects the crate. The second one tries to take something out,
            // and must show a message and use up no charge.
            game.Tap(game.GetScreenPositionOfCell(0, 3));
            game.RunFor(0.5f);
            AssertActionShowsMessage(game, () => game.Tap(game.GetScreenPositionOfCell(0, 3)));
            Assert.Equal(charges, crate.CurrentCapacity);
        }
    }

    /// <summary>The items in the other cells cannot be merged.</summary>
    private static void PlaceItemsAndFillOtherCells(
        DollsHouseTestGame game,
        Coordinate? freeCell,
        params (string Item, int X, int Y)[] items
    )
    {
        // The door keeps its place when items are placed, so its cell must not be filled.
        var doorCell = new Coordinate(2, 0);
        var cellsToFill = game
            .RoomController.Grid.Positions.Select(position => position.Coordinate)
            .Except(items.Select(item => new Coordinate(item.X, item.Y)))
            .Where(cell => cell != doorCell && cell != freeCell);
        // The fillers are items of the door set. Their level follows x + y, so direct neighbours
        // always differ: (1, 1) gets level 1 and (1, 2) level 2. If freeCell is null, no cell is
        // left out for it and the room is full.
        game.PlaceItems([.. items, .. cellsToFill.Select(cell => ($"{DoorSetId}_{1 + (cell.x + cell.y) % 2}", cell.x, cell.y))]);
    }

    private static void AssertActionShowsMessage(DollsHouseTestGame game, Action action)
    {
        // The recorded reactions put shown texts in quotation marks, so the opening mark is enough
        // to recognise a message. Its wording is not checked.
        const string StartOfMessage = "“";
        Assert.Contains(StartOfMessage, GameReactionRecorder.PerformActionAndGetReactions(game, action));
    }

    [Fact]
    public void ItemsThatAMergeCannotPlaceAppearWhenLaterMergesFreeCells()
    {
        // The room starts without a free cell, so each merge frees exactly one. Two merges place
        // two of the four parts, and 4 - 2 = 2 keep waiting.
        const int CratePartsFromMerge = 4,
            CellsFreedByFirstTwoMerges = 2;
        using var game = new DollsHouseTestGame().OpenHouse();
        game.HouseHandler.RoomsAndItemsConfig.ItemMergeRewardList =
        [
            new()
            {
                SetIDLevel = FurnitureLevel1Code,
                Rewards = [new() { SetIDLevel = CratePartLevel1Code, Quantity = CratePartsFromMerge }],
            },
        ];
        PlaceItemsAndFillOtherCells(
            game,
            freeCell: null,
            (FurnitureLevel1Code, 0, 0),
            (FurnitureLevel1Code, 0, 1),
            (FurnitureLevel2Code, 0, 2)
        );
        // This has to be checked before the first merge. With a free cell somewhere, more parts
        // would be placed and the numbers below would not hold.
        AssertRoomIsFull();

        game.MergeItems(0, 0, 0, 1);
        game.RunFor(2);
        // The result of the first merge lies at (0, 1). It moves onto the other piece of level 2
        // at (0, 2), so (0, 1) becomes free for the second part.
        game.MergeItems(0, 1, 0, 2);
        game.RunFor(2);
        var waiting = game.HouseSave.MergedRewardsQueue.Single();
        Assert.Equal(CratePartsFromMerge - CellsFreedByFirstTwoMerges, waiting.MergedRewards.Count);
        // The waiting parts belong to the furniture from the merge, and the entry follows it when
        // it is merged again. After the second merge it names level 3 and no longer level 2.
        Assert.Equal(FurnitureLevel3Code, $"{waiting.ItemEntity!.ToItemInfo()}");

        game.SimulateCrashAndReopenHouse();
        // The merge frees a cell for the third part.
        game.MergeItems(0, 0, 0, 1);
        game.RunFor(2);
        Assert.Single(game.HouseSave.MergedRewardsQueue.Single().MergedRewards);
        // The first two parts became one of level 2, and the third one took the freed cell. The
        // fourth still waits, so the room holds one part of each level.
        Assert.Equal(
            [CratePartLevel1Code, CratePartLevel2Code],
            game.SavedRoomItems.Where(item => item.SetID == CrateSetId).Select(item => $"{item.ToItemInfo()}").Order()
        );

        void AssertRoomIsFull()
        {
            game.AddItemToRewardBubble(FurnitureLevel1Code);
            AssertActionShowsMessage(game, game.TapRewardBubble);
        }
    }

    [Fact]
    public void ItemsThatAMergeCannotPlaceAppearInTheNextRoom()
    {
        // The two merges give 2 + 3 = 5 rewards but free just two cells, one each. One gem and one
        // energy item are placed, and the other three go with the player to the next room.
        const int GemsFromFirstMerge = 2,
            EnergyFromSecondMerge = 3,
            PlacedRewards = 2,
            WaitingRewards = GemsFromFirstMerge + EnergyFromSecondMerge - PlacedRewards;
        using var game = new DollsHouseTestGame().OpenHouse();
        game.HouseHandler.RoomsAndItemsConfig.ItemMergeRewardList =
        [
            new() { SetIDLevel = FurnitureLevel1Code, Rewards = [new() { SetIDLevel = GemLevel3, Quantity = GemsFromFirstMerge }] },
            new() { SetIDLevel = FurnitureLevel5Code, Rewards = [new() { SetIDLevel = EnergyLevel3, Quantity = EnergyFromSecondMerge }] },
        ];
        PlaceItemsAndFillOtherCells(
            game,
            freeCell: null,
            (FurnitureLevel1Code, 0, 0),
            (FurnitureLevel1Code, 0, 1),
            (FurnitureLevel5Code, 0, 2),
            (FurnitureLevel5Code, 0, 3)
        );
        game.MergeItems(0, 0, 0, 1);
        game.RunFor(2);
        FinishRoom();
        game.OpenNextRoom(2);
        // The rewards of both merges wait in one common entry, so Single holds although two merges
        // added to the queue.
        Assert.Equal(WaitingRewards, game.HouseSave.MergedRewardsQueue.Single().MergedRewards.Count);
        Assert.DoesNotContain(game.SavedRoomItems, IsCurrencyFromMerge);
        // The waiting rewards do not appear on their own in the new room. Taking an item from the
        // bubble makes the game look for free cells again.
        game.TapRewardBubble();
        game.RunFor(2);
        Assert.Equal(
            [(int)CollectableType.Energy, (int)CollectableType.Energy, (int)CollectableType.Gem],
            game.SavedRoomItems.Where(IsCurrencyFromMerge).Select(item => item.SetID).Order()
        );
        Assert.Empty(game.HouseSave.MergedRewardsQueue);

        // Furniture of level 6 finishes the first room.
        void FinishRoom() => game.MergeItems(0, 2, 0, 3);

        // The level is compared as well, so that gems or energy of another level from elsewhere
        // are not taken for these rewards.
        static bool IsCurrencyFromMerge(MiniBoardItemEntity item) =>
            item is { SetID: (int)CollectableType.Energy or (int)CollectableType.Gem, Level: 3 };
    }

    /// <summary>The button leads to the customers, who pay with furniture.</summary>
    [Fact]
    public void ThePlayButtonAppearsWhenTheRewardBubbleIsEmpty()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The button is checked before each tap, so it must stay hidden down to the last item and
        // appear only when the list is empty.
        while (game.HouseSave.ActiveRewards.Count > 0)
        {
            Assert.False(game.HousePopup!.PlayButton.Node.Active);
            game.TapRewardBubble();
            game.RunFor(0.5f);
        }
        Assert.True(game.HousePopup!.PlayButton.Node.Active);
    }

    [Fact]
    public void AMergeFreesTheBoxedItemNextToIt()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // Additional items from merges could change the room.
        game.HouseHandler.RoomsAndItemsConfig.ItemMergeRewardList = [];
        game.PlaceItems((FurnitureLevel1Code, 0, 2), (FurnitureLevel1Code, 0, 3), (FurnitureLevel3Code, 1, 3));
        PutIntoBox(1, 3);
        // The merge ends in (0, 3), and the boxed item lies directly beside it in (1, 3).
        game.MergeItems(0, 2, 0, 3);
        game.RunFor(1);
        AssertItemCanBeMoved(1, 3);

        void PutIntoBox(int x, int y)
        {
            // The flag is set in the save after the item was placed. The room has to be shown
            // again, or the item on the screen would still be without its box.
            game.RoomController.Grid.GetPosition(new(x, y))!.SavedPosition.Item!.IsBoxed = true;
            game.RoomController.ShowSavedRoom();
            game.RunFor(0.5f);
        }

        void AssertItemCanBeMoved(int x, int y)
        {
            // A boxed item would stay where it is. Finding the piece at (3, 3) therefore proves
            // that the merge opened the box.
            game.Drag(game.GetScreenPositionOfCell(x, y), game.GetScreenPositionOfCell(3, 3));
            game.RunFor(1);
            Assert.Equal(FurnitureLevel3Code, $"{game.RoomController.Grid.GetPosition(new(3, 3))!.Item?.Entity.ToItemInfo()}");
        }
    }

    [Fact]
    public void AMergeFillsTheFurnitureShelfFurther()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.HouseHandler.RoomsAndItemsConfig.ItemMergeRewardList = [];
        game.PlaceItems((FurnitureLevel1Code, 0, 2), (FurnitureLevel1Code, 0, 3));
        var shelf = game.RoomController.FurnitureShelf;
        // The right anchor of the fill picture moves with the progress, so it can be compared
        // without knowing the size of the shelf.
        var filledBefore = shelf.ProgressFillPicture.Node.AnchorMax.X;
        game.MergeItems(0, 2, 0, 3);
        game.RunFor(1);
        var filledAfterMerge = shelf.ProgressFillPicture.Node.AnchorMax.X;
        Assert.True(filledAfterMerge > filledBefore);
        // The merge moves the bar from its old value to the new one, and this call sets it from
        // the current state. Both have to end at the same width, apart from rounding.
        shelf.ShowFurnitureAndProgress();
        Assert.Equal(filledAfterMerge, shelf.ProgressFillPicture.Node.AnchorMax.X, 0.001f);
    }

    /// <summary>
    /// The room needs a free cell for each item. In a full room a tap just shows a message, the
    /// list does not shrink, and the loop would not end.
    /// </summary>
    private static void TakeAllItemsFromRewardBubble(DollsHouseTestGame game)
    {
        while (game.HouseSave.ActiveRewards.Count > 0)
        {
            game.TapRewardBubble();
            game.RunFor(0.5f);
        }
    }

    [Fact]
    public void TheBadgeOfTheBoardIconCountsItemsOnlyAfterTheyHaveFlownToTheIcon()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The bubble is emptied first, so the two pieces that are added below give a badge of
        // exactly 2.
        TakeAllItemsFromRewardBubble(game);
        game.TapNode(game.HousePopup!.PlayButton.Node);
        game.RunUntil(() => BoardSceneController.Instance!.ScreenNavigator.CurrentScreen == ScreenType.Gameplay && game.AcceptsInput);
        game.AddItemToRewardBubble(FurnitureLevel1Code);
        game.AddItemToRewardBubble(FurnitureLevel1Code);
        game.RunFor(0.05f);
        Assert.Equal("2", GetBadgeText());
        // No item is added here. The handler is just told that one of the two is still flying, so
        // the badge shows 2 - 1 = 1 until it arrives.
        game.HouseHandler.NotifyRewardBubbleItemsChanged(flyingItemCount: 1);
        game.RunFor(0.05f);
        Assert.Equal("1", GetBadgeText());
        const int SecondsUntilItemHasArrived = 6;
        game.RunFor(SecondsUntilItemHasArrived);
        Assert.Equal("2", GetBadgeText());

        // The icon belongs to the task strip of the main board, so the text can be read only after
        // the game has gone there.
        string GetBadgeText() => ((MiniBoardIcon)game.HouseHandler.TaskStripIcon!).RewardBubbleItemCountBadge.NotificationText.Text;
    }

    [Fact]
    public void AMergeGivesAllConfiguredItems()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The quantity of 3 gives three coin items, and the makeup without a quantity gives one,
        // so four items are expected.
        MiniBoardItemReward[] threeCoinsAndMakeup = [new() { SetIDLevel = CoinLevel3, Quantity = 3 }, new() { SetIDLevel = MakeupLevel3 }];
        var items = MergeFurnitureAndGetRewardItems(game, threeCoinsAndMakeup);
        // The makeup belongs to the main board, so it is delivered inside a present.
        Assert.Equal(
            [PresentCode, CoinLevel3, CoinLevel3, CoinLevel3],
            items.Select(item => $"{item.ToItemInfo()}").Order(StringComparer.Ordinal)
        );
    }

    [Fact]
    public void AMergePutsAnItemOfAnotherBoardIntoAPresent()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        var present = Assert.Single(MergeFurnitureAndGetRewardItems(game, new MiniBoardItemReward { SetIDLevel = MakeupLevel3 }));
        Assert.Equal(PresentCode, $"{present.ToItemInfo()}");
        // The present has to hold the makeup itself, once and with its level 3, and not merely be
        // a present.
        Assert.Equal([RewardEntry.CreateForItem(ItemSetIDs.MakeUp, 3, 1)], new[] { present.GameMainReward }.GetValidRewards());
    }

    [Fact]
    public void AMergeNeverGivesAnEmptyPresent()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // A present can be empty in two ways: without a reward, or with a reward that contains
        // nothing. Both have to be left out, or the player would open a present for nothing.
        MiniBoardItemReward[] emptyPresents = [new() { SetIDLevel = PresentCode }, new() { SetIDLevel = PresentCode, Reward = new() }];
        Assert.Empty(MergeFurnitureAndGetRewardItems(game, emptyPresents));
    }

    [Fact]
    public void WithoutARunningCardAlbumAPresentContainsChestsInsteadOfCardPacks()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        var presentWithTwoPacks = new MiniBoardItemReward
        {
            SetIDLevel = PresentCode,
            Reward = new() { Items = [new() { SetIDLevel = GreenCardPack, Quantity = 2 }] },
        };
        var present = Assert.Single(MergeFurnitureAndGetRewardItems(game, presentWithTwoPacks));
        const int ChestInsteadOfPack = 601;
        // The number of packs is carried over, so two packs become two chests in one entry.
        Assert.Equal([RewardEntry.CreateForItem(ChestInsteadOfPack, 1, 2)], new[] { present.GameMainReward }.GetValidRewards());
    }

    [Fact]
    public void ABoosterStaysInAPresentWhenTheCardPackBesideItIsReplaced()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // No card album runs in this game, so the pack is replaced. The replacement changes the
        // items of the reward and must leave its list of boosters alone.
        var presentWithPackAndBooster = new MiniBoardItemReward
        {
            SetIDLevel = PresentCode,
            Reward = new()
            {
                Items = [new() { SetIDLevel = GreenCardPack }],
                Boosters = [new() { Id = (int)BoosterType.Wand, Quantity = 1 }],
            },
        };
        var present = Assert.Single(MergeFurnitureAndGetRewardItems(game, presentWithPackAndBooster));
        Assert.Single(present.GameMainReward!.Boosters!);
    }

    /// <summary>
    /// Returns only coins and presents, which separates the rewards from the merged furniture. A
    /// reward from any other set would be placed but would be missing from the result, so such a
    /// test has to extend the filter.
    /// </summary>
    private static List<MiniBoardItemEntity> MergeFurnitureAndGetRewardItems(
        DollsHouseTestGame game,
        params MiniBoardItemReward[] configuredRewards
    )
    {
        // The list is replaced as a whole, so rewards from the built-in config cannot mix with
        // those of the test.
        game.HouseHandler.RoomsAndItemsConfig.ItemMergeRewardList =
        [
            new() { SetIDLevel = FurnitureLevel1Code, Rewards = [.. configuredRewards] },
        ];
        game.PlaceItems([(FurnitureLevel1Code, 0, 0), (FurnitureLevel1Code, 0, 1)]);
        game.MergeItems(0, 0, 0, 1);
        game.RunFor(2);
        return [.. game.SavedRoomItems.Where(item => item.SetID is (int)CollectableType.Coin or PresentSetId)];
    }

    [Fact]
    public void CollectedCurrencyIsCountedPieceByPieceEvenIfThePlayerPressesEscape()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.PlaceItems((EnergyLevel3, 1, 2), (GemLevel3, 1, 3), (CoinLevel3, 3, 3));
        var counters = CurrentGame.CurrencyCounters!;
        foreach (var (x, y) in new[] { (1, 2), (1, 3), (3, 3) })
        {
            var textBefore = DescribeCounters();
            SelectAndCollectItem(x, y);
            // The currency belongs to the player at once, but the counters must not move before
            // the first piece has arrived.
            Assert.Equal(textBefore, DescribeCounters());

            // A set keeps each text once, so its size is the number of different values that the
            // counters have shown.
            HashSet<string> shownTexts = [textBefore];
            // The house cannot be closed while currency is flying.
            game.PressKey(Key.Escape);
            // The condition also works as an observer: each time it is checked, it records the
            // counters before it tells whether the last piece has landed.
            game.RunUntil(() =>
            {
                shownTexts.Add(DescribeCounters());
                return FlyingObject.FlyingObjectCount == 0;
            });
            // When nothing flies any more, the shown numbers have to match the real amounts. A
            // piece that was lost or counted twice would show here.
            Assert.Equal(DescribeCurrencies(game.User.Energy, game.User.Gem, game.User.Coin), DescribeCounters());
            const int FirstAndLastText = 2,
                TextsInBetween = 2;
            // The first and the last text alone would mean a single jump. With two more in
            // between, at least four different texts are needed.
            Assert.True(
                shownTexts.Count >= FirstAndLastText + TextsInBetween,
                $"The counters did not change piece by piece: {string.Join("; ", shownTexts)}"
            );
        }

        void SelectAndCollectItem(int x, int y)
        {
            // The first tap selects the item, and the second collects it.
            game.Tap(game.GetScreenPositionOfCell(x, y));
            game.Tap(game.GetScreenPositionOfCell(x, y));
        }

        // All three counters go into one text, so a change of the wrong currency is noticed, too.
        string DescribeCounters() => DescribeCurrencies(counters.DisplayedEnergy, counters.DisplayedGems, counters.DisplayedCoins);

        static string DescribeCurrencies(int energy, int gems, int coins) => $"{energy} energy, {gems} gems, {coins} coins";
    }

    [Fact]
    public void ThePlayerCanLeaveTheHouseAfterCollectedCurrencyCouldNotFly()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.PlaceItems((CoinLevel3, 1, 2), (CoinLevel3, 1, 3));
        // This item is collected while the view still exists, so its pieces fly normally. The one
        // after it fails.
        CollectItem(1, 2);
        game.ExpectedErrorText = nameof(FlyingCurrencyPiece);
        // The view is deleted from a copy of the content folder, and the copy is in use only
        // inside this block. Later steps find the view again.
        using (var content = new ContentFolderCopy())
        {
            File.Delete(Path.Combine(content.FolderPath, "views", "rewards", "FlyingCurrencyPiece.xml"));
            CollectItem(1, 3);
        }
        Assert.NotEmpty(game.LoggedExpectedErrors);
        // The failed collection must not leave this flag set for good. It is still true here, and
        // once no object is flying, Escape has to close the house again.
        Assert.True(game.RoomController.AreRewardsFlying);
        game.RunUntil(() => FlyingObject.FlyingObjectCount == 0);
        game.PressKey(Key.Escape);
        game.RunFor(0.5f);
        Assert.Null(game.HousePopup);

        void CollectItem(int x, int y)
        {
            game.Tap(game.GetScreenPositionOfCell(x, y));
            game.Tap(game.GetScreenPositionOfCell(x, y));
        }
    }

    [Fact]
    public void ThePlayerCanLeaveTheHouseWhileATaskRewardIsFlying()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        GoToBoard();
        CompleteTaskAndWaitUntilRewardFlies();
        OpenHouseFromBoard();
        // Checks the precondition. If the reward had already landed, closing the house would prove
        // nothing.
        Assert.True(FlyingObject.FlyingObjectCount > 0);
        // Only flying rewards that were collected inside the house keep it open.
        game.PressKey(Key.Escape);
        game.RunFor(0.5f);
        Assert.Null(game.HousePopup);

        void GoToBoard()
        {
            game.PressKey(Key.Escape);
            game.RunUntil(() => game.PopupName == "none" && game.AcceptsInput);
            game.Tap("PlayButtonView/PlayButton");
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        }

        void CompleteTaskAndWaitUntilRewardFlies()
        {
            // The items for a task are put on the board so that its button can be tapped at once.
            // The method returns while the reward is in the air, and the house must be opened
            // before it lands.
            game.PutItemsForNextTaskOnBoard();
            game.RunFor(2);
            game.Tap("DoneButton");
            game.RunUntil(() => FlyingObject.FlyingObjectCount > 0 && game.AcceptsInput);
        }

        void OpenHouseFromBoard()
        {
            game.Tap("VisibleContent/PopupButton");
            game.RunUntil(() => game.HousePopup != null && game.AcceptsInput);
        }
    }

    [Fact]
    public void AnEmptyCrateTurnsIntoTheConfiguredItem()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        AssertCrateGivesFurnitureAndTurnsIntoConfiguredItem(game);
    }

    [Fact]
    public void CratesWorkInASaveFromBeforeTheyExisted()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // Saves from before the crates existed have no list of perishable spawners.
        game.HouseSave.PerishableSpawnerEntityList.Clear();
        // The cleared list has to reach the save before the crash. Otherwise the game would load
        // the older save, which still has it.
        game.User.SavePlayerData();
        game.RunFor(1);
        game.SimulateCrashAndReopenHouse();
        AssertCrateGivesFurnitureAndTurnsIntoConfiguredItem(game);
    }

    [Fact]
    public void ACrateGivesFurnitureInsteadOfAnItemThatWasRemovedFromTheGame()
    {
        const string RemovedItem = "5009_1";
        using var game = new DollsHouseTestGame().OpenHouse();
        // The removed item stands first in the list with probability 1, so the crate would give it
        // if unknown items were not skipped.
        game.HouseSave.PerishableSpawnerEntityList.Find(crate => crate.SetID == CrateSetId)!
            .SpawnedItems.Insert(0, new() { SetIDLevel = RemovedItem, Probability = 1 });
        AssertCrateGivesFurnitureAndTurnsIntoConfiguredItem(game);
    }

    private static void AssertCrateGivesFurnitureAndTurnsIntoConfiguredItem(DollsHouseTestGame game)
    {
        const int FurnitureInCrate = 2,
            TapToSelectCrate = 1;
        // This is set before the crate is emptied, because the crate reads it when it gives its
        // last item.
        game.HouseHandler.RoomsAndItemsConfig.PerishableSpawnerList[0].PerishedSpawn = CoinLevel1;
        game.PlaceItems((CrateCode, 1, 3));
        // The capacity is set on the saved item itself, so this crate holds two items whatever the
        // config gives to new ones.
        game.SavedRoomItems.Single(item => item.SetID == CrateSetId).CurrentCapacity = FurnitureInCrate;
        // Three taps are needed, one to select the crate and two to empty it. The wait sits in the
        // loop header, so each tap is followed by a second for the item to land.
        for (var tap = 0; tap < TapToSelectCrate + FurnitureInCrate; tap++, game.RunFor(1))
            game.Tap(game.GetScreenPositionOfCell(1, 3));

        // The new item has to lie in the cell of the crate, and both pieces of furniture have to
        // be in other cells.
        var itemInPlaceOfCrate = game.SavedRoomItems.Single(item => item.BoardIndex == new Coordinate(1, 3));
        Assert.Equal(CoinLevel1, $"{itemInPlaceOfCrate.ToItemInfo()}");
        Assert.Equal(FurnitureInCrate, game.SavedRoomItems.Count(item => item.SetID == FurnitureSetId));
    }

    [Fact]
    public void TheHintPointsToACrateOnlyIfTheRoomHasAFreeCell()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        const int SecondsUntilHint = 4;
        // The fillers cannot be merged, so a crate is the one thing the hand could point to. In a
        // full room it could give nothing, so no hint may appear.
        PlaceItemsAndFillOtherCells(game, freeCell: null, (CrateCode, 0, 0));
        game.RunFor(SecondsUntilHint);
        Assert.False(game.RoomController.HintManager.HintHand.Node.Active);
        // One free cell is the only change. The same waiting time now has to bring up the hand.
        RemoveItem(1, 0);
        game.RunFor(SecondsUntilHint);
        Assert.True(game.RoomController.HintManager.HintHand.Node.Active);

        void RemoveItem(int x, int y)
        {
            game.RoomController.Grid.GetPosition(new(x, y))!.SavedPosition.Item = null;
            game.RoomController.ShowSavedRoom();
        }
    }

    [Fact]
    public void TheDraggedItemStaysSelectedWhenItSwapsCellsWithAnother()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The levels differ, so the drop cannot be a merge and the two pieces change places.
        game.PlaceItems((FurnitureLevel4Code, 1, 3), (FurnitureLevel3Code, 2, 3));
        game.Drag(game.GetScreenPositionOfCell(1, 3), game.GetScreenPositionOfCell(2, 3));
        game.RunFor(1);
        // The selection has to follow the dragged piece to its new cell, and not stay on (1, 3),
        // where the other piece lies now.
        Assert.Equal(new Coordinate(2, 3), game.RoomController.SelectedPosition!.Coordinate);
        Assert.Equal(FurnitureLevel4Code, $"{game.RoomController.SelectedPosition.Item!.Entity.ToItemInfo()}");
    }

    [Fact]
    public void FurnitureAndClosedCratesThatAreLeftInAFinishedRoomAreExchangedForCoins()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.PlaceItems((FurnitureLevel5Code, 1, 2), (FurnitureLevel5Code, 3, 2), (FurnitureLevel4Code, 1, 3), (FurnitureLevel3Code, 2, 3));
        // The amount is read before the merge, because the exchange happens when the room is
        // finished.
        var coins = game.User.Coin;
        // This merge finishes the room, and leaves a closed crate in it.
        game.MergeItems(1, 2, 3, 2);
        game.OpenNextRoom(2);
        const int CoinsForLevel4 = 4,
            CoinsForLevel3 = 2,
            CoinsForClosedCrate = 2;
        // The pieces of level 4 and 3 and the closed crate give 4 + 2 + 2 = 8 coins. The new piece
        // of level 6 that finished the room is not exchanged.
        Assert.Equal(coins + CoinsForLevel4 + CoinsForLevel3 + CoinsForClosedCrate, game.User.Coin);
        // Furniture that was paid for must not wait in the next room as well, or it would count
        // twice.
        Assert.DoesNotContain(FurnitureLevel4Code, game.ItemCodesInRewardBubble);
    }

    [Fact]
    public void TheGlowAroundTheDoorOfAFinishedRoomIsGoneInTheNextRoom()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        FinishFirstRoom(game);
        // The glow has to be seen first. Without this step the test would also pass if it never
        // appeared.
        game.RunUntil(HasGlow, 10);
        game.OpenNextRoom(2);
        Assert.False(HasGlow());

        bool HasGlow() => game.RoomController.Node.GetSelfAndDescendants().Any(part => part.Name == "TopLevelShine");
    }

    [Fact]
    public void ACrateMovesToTheNextRoomWithItsContents()
    {
        const int ItemsInCrate = 1;
        using var game = new DollsHouseTestGame().OpenHouse();
        // The crate gets a capacity of 1 that differs from a full one, so a crate that is created
        // anew in the next room would be noticed.
        PlaceCrateAndOpenSecondRoom(game, ItemsInCrate);
        Assert.Equal(
            ItemsInCrate,
            game.HouseSave.ActiveRewards.Single(waiting => waiting.SetID == CrateSetId).ToItemEntity().CurrentCapacity
        );
    }

    /// <summary>Each kind of item is reported once in each room.</summary>
    [Fact]
    public void ACrateIsReportedAgainWhenItIsPlacedInTheNextRoom()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        PlaceCrateAndOpenSecondRoom(game, itemsInCrate: 1);
        // The recorder starts after the second room has opened, so it does not count the report
        // from the first. Emptying the bubble then places the crate again.
        var reports = new RecordedBusEvents<AnalyticsEvents.BoardItemSpawn>();
        TakeAllItemsFromRewardBubble(game);
        Assert.Single(reports, seen => seen.BoardItemData.SetID == CrateSetId);
    }

    private static void PlaceCrateAndOpenSecondRoom(DollsHouseTestGame game, int itemsInCrate)
    {
        game.PlaceItems((FurnitureLevel5Code, 1, 2), (FurnitureLevel5Code, 3, 2));
        // The crate is created with its own capacity and passed along as an item. PlaceItems takes
        // only a code and could not carry that number. It also has to run first, because it
        // replaces everything in the room.
        var crate = new MiniBoardItemEntity(new(CrateSetId, 3)) { CurrentCapacity = itemsInCrate };
        game.RoomController.PlaceItemFromRewardBubble(new(crate.ToItemInfo(), item: crate), game.RoomController.Node);
        game.RunFor(1);
        // This merge finishes the room.
        game.MergeItems(1, 2, 3, 2);
        game.OpenNextRoom(2);
    }

    [Fact]
    public void FurnitureOfAHigherLevelThanNeededCanFinishSeveralRooms()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The bubble gives its newest item first, so a single tap takes this piece although four
        // others were there before.
        game.AddItemToRewardBubble(FurnitureLevel8Code);
        // The first three rooms need furniture of levels 6, 7 and 8.
        const int RoomThatNeedsLevelNine = 4;
        for (var room = 2; room <= RoomThatNeedsLevelNine; room++)
        {
            // The furniture from the bubble finishes the room at once, and then moves on to the next room.
            game.TapRewardBubble();
            game.OpenNextRoom(room);
            // The piece has to be the newest item again, because the next pass takes it with one
            // tap. The passes open rooms 2, 3 and 4.
            Assert.Equal(FurnitureLevel8Code, game.ItemCodesInRewardBubble.Last());
        }
        game.TapRewardBubble();
        game.RunFor(2);
        // The fourth room needs level 9, so the piece now stays in the room and no further popup
        // opens.
        Assert.Equal(RoomThatNeedsLevelNine, game.RoomNumber);
        Assert.Equal(nameof(MiniBoardProgressionMainPopup), game.PopupName);
        Assert.Contains(game.SavedRoomItems, item => item.Level == 8);
    }

    [Fact]
    public void IfARoomCannotBeCompletedTheMergeIsUndoneAndCanBeRepeated()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.ExpectedErrorText = nameof(NullReferenceException);
        // The piece of level 3 is left over when the two others merge. It forces the exchange that
        // fails without the values.
        game.PlaceItems((FurnitureLevel5Code, 0, 3), (FurnitureLevel5Code, 1, 3), (FurnitureLevel3Code, 3, 3));
        // The furniture that is left in the room cannot be exchanged for coins without these values.
        var exchangeValues = game.HouseHandler.RoomsAndItemsConfig.ConversionDataList;
        game.HouseHandler.RoomsAndItemsConfig.ConversionDataList = null!;
        game.MergeItems(0, 3, 1, 3);
        game.RunFor(3);
        Assert.NotEmpty(game.LoggedExpectedErrors);
        // Both pieces have to be back in the save. One missing piece would make the room
        // impossible to finish with the items the player had.
        Assert.Equal(2, game.SavedRoomItems.Count(item => $"{item.ToItemInfo()}" == FurnitureLevel5Code));

        game.HouseHandler.RoomsAndItemsConfig.ConversionDataList = exchangeValues;
        // The same drag works only if the pieces are back in their cells and the room accepts
        // moves again.
        game.MergeItems(0, 3, 1, 3);
        game.OpenNextRoom(2);
    }

    [Fact]
    public void IfTheMergeThatFinishesARoomCannotBeShownTheNextRoomAppearsAtOnce()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        game.ExpectedErrorText = nameof(NullReferenceException);
        // The merge itself succeeds, and only showing its result fails. The switch to the next
        // room must therefore not depend on the animation.
        game.RoomController.MergedItemAppearAnimation = null!;
        FinishFirstRoom(game);
        game.RunFor(1);
        Assert.NotEmpty(game.LoggedExpectedErrors);
        AssertAllItemsAreInTheNextRoom(game);
    }

    /// <summary>
    /// The moments range from shortly after the merge to long after it. All of them expect the same
    /// result, so the finished room has to be in the save within 0.3 seconds of the merge.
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
        game.SimulateCrashAndReopenHouse();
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
        WaitForNextRoomPopup(game);
        // From here on the next room is being opened. The crash times fall into this transition
        // and, unlike in the test above, after the player has confirmed it.
        game.Tap("MiniBoardProgressionNextRoomPopup/ContinueButton");
        game.RunFor(secondsUntilCrash);
        game.SimulateCrashAndReopenHouse();
        AssertAllItemsAreInTheNextRoom(game);
    }

    [Fact]
    public void ThePopupBeforeTheNextRoomCountsTheItemsThatThePlayerKeeps()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        FinishFirstRoom(game);
        WaitForNextRoomPopup(game);
        // The text has to say 4 + 1 = 5. The coin item and the new piece of level 6 also move on
        // to the next room, but this number does not include them.
        const int CrateInRoom = 1;
        Assert.Equal(
            $"{InitialItemCountInRewardBubble + CrateInRoom}",
            PopupManager.FindActivePopup<MiniBoardProgressionNextRoomPopup>()!.KeptRewardCountText.Text
        );
    }

    private static void WaitForNextRoomPopup(DollsHouseTestGame game)
    {
        game.RunUntil(() => game.PopupName == nameof(MiniBoardProgressionNextRoomPopup) && game.AcceptsInput);
        game.RunFor(0.5f);
    }

    /// <summary>
    /// Changes just the save, so the screen still shows the old room. Callers crash and reopen the
    /// house to see the new one.
    /// </summary>
    private static void SwitchToRoomAndSave(DollsHouseTestGame game, int roomNumber)
    {
        game.HouseSave.SwitchToRoom(roomNumber - 1);
        game.User.SavePlayerData();
        game.RunFor(1);
    }

    /// <summary>
    /// The two pieces of level 5 become level 6 and finish the room. The coin and the crate are
    /// there to show what happens to other items. The method returns right after the drag, so that
    /// each caller decides how long to wait or when to crash.
    /// </summary>
    private static void FinishFirstRoom(DollsHouseTestGame game)
    {
        game.PlaceItems((FurnitureLevel5Code, 0, 3), (FurnitureLevel5Code, 1, 3), (CoinLevel3, 3, 3), (CrateCode, 4, 3));
        game.MergeItems(0, 3, 1, 3);
    }

    private static void AssertAllItemsAreInTheNextRoom(DollsHouseTestGame game)
    {
        // The first room has 25 cells, so this number also shows that the grid was really
        // replaced.
        const int CellsOfSecondRoom = 30;
        Assert.Equal(2, game.RoomNumber);
        Assert.Equal(CellsOfSecondRoom, game.RoomController.Grid.Positions.Count);
        Assert.False(game.RoomController.AreItemMovesBlocked);
        // The sort key is false for other items and true for furniture, so the furniture comes
        // last. OrderBy keeps the order of equal keys, which means that the coin still has to
        // stand before the crate and the newest piece at the end.
        Assert.Equal(
            [
                CoinLevel3,
                CrateCode,
                FurnitureLevel1Code,
                FurnitureLevel1Code,
                FurnitureLevel1Code,
                FurnitureLevel1Code,
                FurnitureLevel6Code,
            ],
            game.ItemCodesInRewardBubble.OrderBy(kind => kind.StartsWith($"{FurnitureSetId}"))
        );
        // The newest item is the piece of level 6. The second room needs level 7, so the piece
        // stays there and can be found in the room.
        game.TapRewardBubble();
        game.RunFor(1);
        Assert.Contains(game.SavedRoomItems, item => $"{item.ToItemInfo()}" == FurnitureLevel6Code);
    }

    [Fact]
    public void AfterTheLastRoomThePlayerIsCongratulatedAndCanPlayOn()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        SwitchToRoomAndSave(game, LastRoomNumber);
        // The house has to be opened anew, because the switch changed only the save.
        game.SimulateCrashAndReopenHouse();
        FinishLastRoom(game);
        AssertRoomIsBlockedUntilPopupCloses();
        CloseCongratulations(game);
        Assert.Equal(nameof(MiniBoardProgressionMainPopup), game.PopupName);
        Assert.True(game.HouseSave.IsLastBoardCompleted);
        Assert.False(game.RoomController.AreItemMovesBlocked);
        AssertBubbleCanStillBeEmptied();

        void AssertRoomIsBlockedUntilPopupCloses()
        {
            // Only the button closes the popup.
            game.PressKey(Key.Escape);
            // Waits as long as the popup needs before it can be closed. It has to be still open
            // then, although Escape was pressed.
            game.RunFor(SecondsUntilCongratulationsCanBeClosed);
            // The controller is searched from the root, because the congratulations are now in
            // front of the house.
            Assert.True(Node.Root.GetComponentInChildren<MiniBoardProgressionController>()!.AreItemMovesBlocked);
        }

        void AssertBubbleCanStillBeEmptied()
        {
            game.RunFor(3);
            // The hand appears when the player does nothing for a while, and has to go away as
            // soon as an item is taken from the bubble.
            Assert.True(game.RoomController.HintManager.HintHand.Node.Active);
            var itemsInBubble = game.HouseSave.ActiveRewards.Count;
            game.TapRewardBubble();
            game.RunFor(1);
            Assert.Equal(itemsInBubble - 1, game.HouseSave.ActiveRewards.Count);
            Assert.False(game.RoomController.HintManager.HintHand.Node.Active);
        }
    }

    [Fact]
    public void TheShelfShowsAKeyUntilTheLastRoomIsFinished()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        SwitchToRoomAndSave(game, LastRoomNumber);
        game.SimulateCrashAndReopenHouse();
        // The key has to be visible first, or its absence at the end would say nothing about the
        // finished room.
        Assert.NotNull(HeadlessEngine.FindVisibleNode("MiniBoardFurnitureShelf/DoorKeyBubble"));
        FinishLastRoom(game);
        game.RunFor(SecondsUntilCongratulationsCanBeClosed);
        CloseCongratulations(game);
        Assert.Null(HeadlessEngine.FindVisibleNode("MiniBoardFurnitureShelf/DoorKeyBubble"));
    }

    /// <summary>
    /// CloseCongratulations does not wait on its own, so callers let this time pass after the popup
    /// has opened.
    /// </summary>
    private const float SecondsUntilCongratulationsCanBeClosed = 3.5f;

    /// <summary>
    /// Two pieces of level 9 become level 10, which the last room needs. The game has to be in that
    /// room, because the popup that is awaited here appears only at its end.
    /// </summary>
    private static void FinishLastRoom(DollsHouseTestGame game)
    {
        game.PlaceItems((FurnitureLevel9Code, 0, 3), (FurnitureLevel9Code, 1, 3));
        game.MergeItems(0, 3, 1, 3);
        game.RunUntil(() => game.PopupName == nameof(MiniBoardProgressionCompletedPopup) && game.AcceptsInput);
    }

    private static void CloseCongratulations(DollsHouseTestGame game)
    {
        game.Tap("MiniBoardProgressionCompletedPopup/ContinueButton");
        game.RunFor(2);
    }

    [Fact]
    public void APlayerInTheLastRoomKeepsItsItemsIfTheConfigRemovesThisRoom()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        GoToLastRoom(game);
        // The codes are read before the config changes, and later compared in the same order.
        var items = game.SavedRoomItems.Select(item => $"{item.ToItemInfo()}").ToList();
        PublishConfigWithoutLastRoom(game);
        game.SimulateCrashAndReopenHouse();
        // The player was in room 5 and has to end up in room 4, the last one that is left.
        Assert.Equal("Room 4 of 4", game.HousePopup!.RoomNumberText.Text);
        // With the items of another room, the player would be paid for them twice.
        Assert.Equal(items, game.SavedRoomItems.Select(item => $"{item.ToItemInfo()}"));
    }

    [Fact]
    public void AfterTheConfigRemovesTheLastRoomThePreviousRoomNeedsTheHighestFurniture()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        GoToLastRoom(game);
        PublishConfigWithoutLastRoom(game);
        game.SimulateCrashAndReopenHouse();
        game.TapRewardBubble();
        game.RunFor(1);
        // Being moved to the last room does not mean having finished it. With this flag set, the
        // merge below could not bring the congratulations.
        Assert.False(game.HouseSave.IsLastBoardCompleted);
        // These pieces merge into level 10. That was the target of the fifth room and is now the
        // target of the fourth.
        game.PlaceItems((FurnitureLevel9Code, 0, 3), (FurnitureLevel9Code, 3, 3));
        game.MergeItems(0, 3, 3, 3);
        game.RunUntil(() => game.PopupName == nameof(MiniBoardProgressionCompletedPopup));
    }

    /// <summary>
    /// In contrast to SwitchToRoomAndSave, the room is also shown before saving. This fills the
    /// save with the cells and items of the last room, which the tests compare later.
    /// </summary>
    private static void GoToLastRoom(DollsHouseTestGame game)
    {
        game.HouseSave.SwitchToRoom(LastRoomNumber - 1);
        game.RoomController.ShowSavedRoom();
        game.User.SavePlayerData();
        game.RunFor(1);
    }

    private static void PublishConfigWithoutLastRoom(DollsHouseTestGame game)
    {
        var house = AllRemoteFeatures.List.OfType<RemoteFeature<MiniBoardProgressionConfig>>().Single();
        // The config is changed in a copy, so the running game keeps its five rooms until it loads
        // the published one. Callers therefore reopen the game afterwards.
        var config = InMemorySaveCopier.CreateCopy(house.Value);
        // Both lists lose one entry, which keeps one target level for each room: five of each
        // become four.
        config.MiniBoardProgression.InitialBoardDataList.RemoveAt(LastRoomNumber - 1);
        // Each room has a target level. Without the lowest one, the new last room still needs the highest.
        config.MiniBoardProgression.TargetItemLevels.RemoveAt(0);
        game.StartFakeOnlineServices().PublishRemoteFeature(house.Key, JObject.FromObject(config));
    }

    [Fact]
    public void APlayerWhoHadFinishedAllRoomsContinuesWhenARoomIsAdded()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The house had no fifth room then.
        game.HouseSave.IsLastBoardCompleted = true;
        // The save now describes a player who had finished a house of four rooms, while the config
        // already has five.
        SwitchToRoomAndSave(game, roomNumber: 4);
        game.SimulateCrashAndReopenHouse();
        // Only finishing the fourth room again opens the door to the fifth.
        game.PlaceItems((FurnitureLevel8Code, 0, 3), (FurnitureLevel8Code, 1, 3));
        // The pieces become level 9, which the fourth room needs. The old flag must neither show
        // the congratulations again nor keep the door shut.
        game.MergeItems(0, 3, 1, 3);
        game.OpenNextRoom(expectedRoomNumber: 5);
    }

    /// <summary>The game crashes after every hundredth of a thousand random moves.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void RandomMovesAndCrashesNeitherLoseNorDuplicateFurniture(int seed)
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The seed is fixed for each run, so a failure can be repeated with the same moves.
        var random = new Random(seed);
        // The rewards are turned off before the total is read, because from then on nothing but
        // the pieces added below may change it.
        DisableRewardsAndGoals();
        var (total, merges) = (game.FurnitureValueInLevel1Pieces, 0);
        for (var move = 1; move <= 1000; move++)
        {
            // Every tenth move adds one piece of level 1, so the room does not run out of
            // furniture and the expected total grows by exactly 1.
            if (move % 10 == 0)
            {
                game.AddItemToRewardBubble(FurnitureLevel1Code);
                total++;
            }
            if (random.Next(4) == 0)
                game.TapRewardBubble();
            else
            {
                // Boxed items are left out, because they cannot be dragged.
                var pieces = game.RoomController.Grid.Items.Select(item => item.Entity).Where(item => !item.IsBoxed).ToList();
                var (from, to) = (pieces[random.Next(pieces.Count)], pieces[random.Next(pieces.Count)]);
                // Looks for another item of the same set and level, so that many drags are real
                // merges and not just changes of place.
                var twin = pieces.Find(item => item != from && item.ToItemInfo() == from.ToItemInfo());
                // Counts the moves for which a pair existed, even if the drag then goes elsewhere.
                // It is an upper estimate that only has to show that the run was not idle.
                merges += twin == null ? 0 : 1;
                var place = (twin ?? to).BoardIndex;
                // One drag in three goes to any of the 25 cells, including empty ones and the
                // door. The others go to the twin or, without one, to some other item, which may
                // even be the same.
                game.Drag(
                    game.GetScreenPositionOfCell(from.BoardIndex.x, from.BoardIndex.y),
                    random.Next(3) == 0
                        ? game.GetScreenPositionOfCell(random.Next(5), random.Next(5))
                        : game.GetScreenPositionOfCell(place.x, place.y),
                    0.05f
                );
            }
            // Between 1 and 11 frames pass, so the next move often begins while the last one is
            // still being animated.
            game.RunFrames(random.Next(1, 12));
            if (move % 100 == 0)
            {
                game.SimulateCrashAndReopenHouse();
                DisableRewardsAndGoals();
            }
            // The value is compared after each move and after each crash, so a failure points to
            // the move that caused it.
            Assert.Equal(total, game.FurnitureValueInLevel1Pieces);
        }
        Assert.True(merges > 50);
        // The total comes from the save alone. This last check makes sure that the room shows as
        // many items as the save holds.
        Assert.Equal(game.SavedRoomItems.Count(), game.RoomController.Grid.Items.Count());

        // Has to be called again after each crash, because the game loads its config anew. No
        // piece reaches level 99, so no room is finished and no furniture is exchanged for coins.
        void DisableRewardsAndGoals()
        {
            game.HouseHandler.RoomsAndItemsConfig.ItemMergeRewardList = [];
            game.HouseHandler.RoomsAndItemsConfig.TargetItemLevels = [99, 99, 99, 99, 99];
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AllRemainingItemsAreExchangedForRewardsOnceWhenTheEventEnds(bool isCrashed)
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        // The contents of a crate are exchanged for rewards, too.
        var rules = game.HouseSave.PerishableSpawnerEntityList.Find(crate => crate.SetID == CrateSetId)!;
        (rules.Capacity, rules.NonProbabilistic) = (2, true);
        // With a capacity of 2 and no chance involved, the crate holds exactly one gem and one
        // present with a booster.
        rules.SpawnedItems =
        [
            new() { SetIDLevel = GemLevel1 },
            new()
            {
                SetIDLevel = PresentCode,
                Reward = new() { Boosters = [new() { Id = 2, Quantity = 1 }] },
            },
        ];
        game.PlaceItems((EnergyLevel2, 0, 3), (FurnitureLevel3Code, 1, 3), (CrateCode, 2, 3));
        // The present is put into the room, so clearing the bubble in the next step does not
        // remove it.
        game.CallCheat("AddDollPresent", "booster=2", "isInRoom=true");
        game.CallCheat("ClearDollBubble");
        Assert.Null(game.HousePopup!.RewardBubble.VisibleRewardNode);
        game.CallCheat("AddDollItem", "count=3");
        Assert.NotNull(game.HousePopup.RewardBubble.VisibleRewardNode);
        game.CallCheat("AddDollItem", "itemLevel=2");
        // Items can wait in three places: in the room, in the bubble and in the queue behind a
        // merge. This gem covers the queue.
        game.HouseSave.AddMergeRewardWaitingForCell(new(new(FurnitureSetId, 9)), new(new((int)CollectableType.Gem, 1)));
        game.RunFor(1);
        // All amounts are read after the setup and before the event ends, so the differences below
        // come from the exchange alone.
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
        // The crash comes while the popup with the rewards is open. Afterwards they must be
        // neither lost nor granted a second time, so both cases expect the same amounts.
        if (isCrashed)
            game.SaveThenCrashAndWaitForTaskStrip();
        // Other popups can follow. The loop closes them one after the other, and the limit of ten
        // keeps the test from running on if one does not close.
        for (var i = 0; i < 10 && game.PopupName != "none"; i++, game.RunFor(2))
            game.PressKey(Key.Escape);
        game.RunFor(2);
        // One gem comes from the crate and one from the queue. One wand comes from the present in
        // the room and one from the present in the crate.
        Assert.Equal((energy + 6, coins + 3, gems + 2, wands + 2), (game.User.Energy, game.User.Coin, game.User.Gem, Wands()));
        Assert.Empty(game.SavedRoomItems);

        int Wands() => game.User.Boosters.Find(booster => booster.ID == 2)!.BoosterCount;
    }

    [Fact]
    [SlowTest]
    public void APlayerWhoTapsAndDragsAtRandomFinishesAllRoomsAndIsNeverBlocked()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        var random = new Random(5);
        const int TwentyMinutes = 1200,
            LongestBlockSeconds = 10;
        var timeOfLastInput = Time.RealSeconds;
        // Between two actions the game runs for 0.05 to 0.35 seconds, so many inputs fall into
        // animations and transitions.
        for (var end = timeOfLastInput + TwentyMinutes; Time.RealSeconds < end; game.RunFor(random.Next(1, 8) * 0.05f))
        {
            // The time moves on as long as input is possible. The check below then fails only if
            // input was blocked for ten seconds without a break.
            if (!Pointer.IsBlocked)
                timeOfLastInput = Time.RealSeconds;
            Assert.True(Time.RealSeconds - timeOfLastInput < LongestBlockSeconds, $"Held up at {game.PopupName}");
            if (game.PopupName == "none" && game.AcceptsInput)
            {
                // A random tap can close the house. Opening it again takes game time, so the clock
                // of the last input is set anew to keep that time out of the measurement.
                game.OpenHouse();
                timeOfLastInput = Time.RealSeconds;
            }
            // The upper limit is excluded, so the added furniture has levels 1 to 7. Without this
            // supply the player could run out of items to merge.
            if (random.Next(12) == 0)
                game.AddItemToRewardBubble($"{FurnitureSetId}_{random.Next(1, 8)}");
            // Two of three moves are drags as long as the room accepts them. Otherwise a random
            // point is tapped, which also hits the bubble and the buttons of the popups between
            // rooms.
            if (game.HousePopup != null && random.Next(3) > 0 && !game.RoomController.AreItemMovesBlocked)
                DragRandomItemOntoEqualItem();
            else
                game.Tap($"px:{random.Next(20, 1100)},{random.Next(700, 2300)}");
        }
        Assert.Equal(LastRoomNumber, game.RoomNumber);

        void DragRandomItemOntoEqualItem()
        {
            var items = game.RoomController.Grid.Items.ToList();
            var from = items[random.Next(items.Count)];
            var to = items.Find(item => item != from && item.Entity.ToItemInfo() == from.Entity.ToItemInfo());
            // If no equal item exists, the piece is dropped on the first item of the grid, so
            // something is moved in any case.
            game.Drag(Camera.WorldToScreen(from.Node.WorldPosition), Camera.WorldToScreen((to ?? items[0]).Node.WorldPosition), 0.05f);
        }
    }

    [Fact]
    public void ASavedRoomWithAMissingCellIsBuiltAgainAndItsItemsGoIntoTheRewardBubble()
    {
        using var game = new DollsHouseTestGame().OpenHouse();
        const int CellsOfFirstRoom = 25;
        game.PlaceItems((FurnitureLevel3Code, 0, 3), (CoinLevel3, 1, 3));
        // Removes the last of the 25 cells, which has index 24. The save then no longer fits the
        // layout of the first room.
        game.HouseSave.MiniBoardAreaEntity.Positions.RemoveAt(CellsOfFirstRoom - 1);
        game.User.SavePlayerData();
        game.RunFor(1);
        game.SimulateCrashAndReopenHouse();
        Assert.Equal(CellsOfFirstRoom, game.RoomController.Grid.Positions.Count);
        // Rebuilding the room empties it, so the placed items have to be added to the bubble
        // behind the first four.
        Assert.Equal([FurnitureLevel3Code, CoinLevel3], game.ItemCodesInRewardBubble.Skip(InitialItemCountInRewardBubble));
    }
}
