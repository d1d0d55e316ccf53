using static Tests.BoardTests.BoardTestGame;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public class BoardRuleTests
{
    /// <summary>
    /// The task needs a Makeup6, and the merge creates a Makeup4. A copy of it from a bubble gives a Makeup5, which needs another Makeup5
    /// on the board.
    /// </summary>
    [Theory]
    [InlineData(null, false)]
    [InlineData(MakeupLevel4, false)]
    [InlineData(MakeupLevel5, true)]
    [InlineData($"{MakeupLevel5} jelly", false)]
    public void AMergeAddsABubbleIfOneMoreCopyWouldCompleteATask(string? otherItem, bool isBubbleExpected)
    {
        using var table = StartWithEmptyBoard(playerLevel: 5);
        // Only the task can now cause a bubble.
        BalanceConfig.GetActiveBalanceValues().BubblesConfigOfMainBoard.ProbabilityLogicActive = false;
        table.Board.SavedBoard.Tasks.ActiveTasks[0].Goals![0].ItemLevel = 6;
        if (otherItem != null)
            table.PutItem(otherItem, 6, 6);
        table.PutItem(MakeupLevel3, 1, 5);
        table.PutItem(MakeupLevel3, 2, 5);
        table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));

        var hasBubble = table.Board.Items.Any(item => item.Entity is { IsBubbled: true, Level: 4, BubbleSpawnTrigger: "task" });
        Assert.Equal(isBubbleExpected, hasBubble);
    }

    /// <summary>Jelly would hide a frame.</summary>
    [Theory]
    [InlineData(HairLevel2, false)]
    [InlineData($"{HairLevel2} jelly", true)]
    public void TheSelectionFrameIsDrawnBelowItemsButAboveJelly(string itemKind, bool isFrameAbove)
    {
        using var table = BoardTestGame.StartWithEmptyBoard();
        var item = table.PutItem(itemKind, 3, 4);
        table.RunFor(0.5f);
        table.Tap("3,4");
        table.RunFor(0.5f);

        var drawnParts = VisibleElement.FindVisibleElements();
        var frameIndex = drawnParts.FindIndex(part => part.DrawnComponent == item.GetCell().SelectionFrame);
        var itemIndex = drawnParts.FindIndex(part =>
            part.DrawnComponent.Node.IsSelfOrDescendantOf(item.Node) && part.Contents.StartsWith("items/")
        );
        Assert.True(frameIndex >= 0, "The frame is not drawn");
        Assert.True(itemIndex >= 0, "The item is not drawn");
        Assert.Equal(isFrameAbove, frameIndex > itemIndex);
    }

    [Fact]
    public void RemovingTheJellyOfASelectedItemDiscoversTheItem()
    {
        using var table = BoardTestGame.StartWithEmptyBoard();
        var item = table.PutItem($"{HairLevel2} jelly", 3, 4);
        table.RunFor(0.5f);
        table.Tap("3,4");
        table.RunFor(0.5f);
        item.Jelly.RemoveFromSave(staysSelected: true)!();
        Assert.False(table.Board.Session.ItemCollection!.IsUndiscovered(item.Entity.ToItemInfo()));
    }

    [Fact]
    public void ABubbleThatExpiresDuringADragLeavesACurrencyItemOnItsOriginalCell()
    {
        const int BubbleSeconds = 60;
        using var table = StartWithEmptyBoard();
        table.PutItem($"{MakeupLevel4} bubbled", 3, 5);
        table.PressPointer(GetScreenPositionOfCell(3, 5));
        table.MovePointerTo(GetScreenPositionOfCell(5, 5));
        Device.AdvanceVirtualTime(BubbleSeconds + 1);
        table.RunFor(0.3f);
        table.ReleasePointer();
        table.RunFor(0.6f);

        Assert.IsType<CollectableBoardItem>(Assert.Single(table.Board.Items).Data);
        Assert.NotNull(table.FindItem(3, 5));
        table.AssertSaveMatchesBoard();
    }

    [Fact]
    public void ACloudOpensOnlyAtItsPlayerLevelAndStaysOpen()
    {
        using var table = new BoardTestGame();
        var cellUnderCloudOfLevel2 = new Coordinate(6, 2);
        table.Tap(GetScreenPositionOfCell(cellUnderCloudOfLevel2));
        table.RunFor(0.2f);
        Assert.True(table.Board.Grid.GetBoardPosition(cellUnderCloudOfLevel2)!.Cell.CellEntity.IsLocked);

        table.User.Level = 2;
        table.Tap(GetScreenPositionOfCell(cellUnderCloudOfLevel2));
        table.RunFor(1);
        table.AssertSaveMatchesBoard();
        table.Restart();
        const string ItemUnderCloud = PaperClip;
        Assert.Equal(ItemUnderCloud, table.GetItemCodeInCell(6, 2));
        var levelsOfClouds = table.Board.Node.GetComponentsInChildren<BoardCloud>().Select(cloud => cloud.MinPlayerLevelToOpen);
        Assert.Equal([3, 4, 5, 6, 7], levelsOfClouds.Order());
    }

    [Theory]
    [InlineData(HairLevel2, $"{HairLevel2} jelly")]
    [InlineData($"{HairLevel2} jelly", HairLevel2)]
    public void MergeHintsShowAPairWithJellyBeforeOtherPairs(string left, string right)
    {
        using var table = StartWithEmptyBoard();
        var itemOfOtherPair = table.PutItem(HairLevel1, 0, 5);
        table.PutItem(HairLevel1, 1, 5);
        var (first, second) = (table.PutItem(left, 0, 6), table.PutItem(right, 1, 6));
        var hints = table.Board.MergeHintController;

        table.RunUntil(() => hints.IsHintAnimationPlaying);
        Assert.True(hints.IsInCurrentHint(first) && hints.IsInCurrentHint(second));
        table.RunUntil(() => hints.IsInCurrentHint(itemOfOtherPair));
    }

    [Fact]
    public void MergeHintsNeverShowItemsThatATaskWants()
    {
        using var table = StartWithEmptyBoard();
        // The first task of a new game wants a Makeup4.
        ItemController[] wantedByTask = [table.PutItem(MakeupLevel4, 0, 4), table.PutItem(MakeupLevel4, 1, 4)];
        var jelly = table.PutItem($"{HairLevel2} jelly", 0, 6);
        table.PutItem(HairLevel2, 1, 6);
        var other = table.PutItem(HairLevel1, 0, 5);
        table.PutItem(HairLevel1, 1, 5);
        var hints = table.Board.MergeHintController;
        table.FrameCompleted = () => Assert.DoesNotContain(wantedByTask, hints.IsInCurrentHint);

        // The hints show both other pairs, but never the wanted items.
        table.RunUntil(() => hints.IsInCurrentHint(jelly));
        table.RunUntil(() => hints.IsInCurrentHint(other));
    }

    [Fact]
    public void DraggingAnItemStopsTheMergeHintAndPutsItsItemsBackInPlace()
    {
        using var table = StartWithEmptyBoard();
        var draggedItem = table.PutItem(HairLevel1, 0, 5);
        for (var column = 1; column < 5; column++)
            table.PutItem(HairLevel1, column, 5);
        var hints = table.Board.MergeHintController;
        table.RunUntil(() => hints.IsInCurrentHint(draggedItem));
        const float SecondsUntilItemsHaveMoved = 0.25f;
        table.RunFor(SecondsUntilItemsHaveMoved);
        table.DragAndDrop(GetScreenPositionOfCell(0, 5), GetScreenPositionOfCell(5, 5));

        Assert.False(hints.IsHintAnimationPlaying);
        Assert.All(table.Board.Items, item => Assert.Equal(Vector2.Zero, item.IconNode.Position));
    }

    [Fact]
    public void ASewingMachineMarksOnlyTheItemThatItWants()
    {
        using var table = StartWithEmptyBoard();
        var goal = table.PutItem(SewingMachineLevel1, 2, 5).ItemRuntimeData.ItemWantedByThisMachine!;
        var wanted = table.PutItem($"{goal.SetID}_{goal.Level}", 1, 5);
        var other = table.PutItem($"{goal.SetID}_{goal.Level + 1}", 3, 5);
        table.RunFor(0.2f);
        Assert.Equal("tick-blue", wanted.Parts.Find<ItemCheckMarkView>()!.Picture.Sprite!.Name);
        Assert.Null(other.Parts.Find<ItemCheckMarkView>());
    }

    [Fact]
    public void ASewingMachineGainsALevelForTheWantedItemAndThenWantsAnother()
    {
        using var table = StartWithEmptyBoard();
        var machine = table.PutItem(SewingMachineLevel1, 2, 5);
        var goal = machine.ItemRuntimeData.ItemWantedByThisMachine!;
        var goalIndex = machine.Entity.CurrentTaskIndex;
        table.PutItem($"{goal.SetID}_{goal.Level}", 1, 5);
        table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));
        Assert.Equal(SewingMachineLevel2, table.GetItemCodeInCell(2, 5));
        Assert.Equal(goalIndex + 1, table.FindItem(2, 5)!.Entity.CurrentTaskIndex);
    }

    [Fact]
    public void BothItemsStillExistWhenTheirMergeIsAnnounced()
    {
        using var table = StartWithEmptyBoard();
        MergeListener listener = new();
        EventBus.Register(listener);
        table.PutItem(MakeupLevel4, 1, 5);
        table.PutItem(MakeupLevel4, 2, 5);
        table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));
        EventBus.Unregister(listener);
        Assert.Equal([new(MakeupSetId, 4), new(MakeupSetId, 4)], listener.MergingItems);
    }

    private const int PlayerLevelWithBubbles = 30;

    /// <summary>Registered after the board, so that the board handles each event first.</summary>
    private sealed class MergeListener : IEventReceiver<BoardEvents.ItemsAboutToMerge>
    {
        public List<ItemInfo> MergingItems { get; } = [];

        public void OnEvent(BoardEvents.ItemsAboutToMerge e) =>
            MergingItems.AddRange([e.DraggedItem.Entity.ToItemInfo(), e.TargetItem.Entity.ToItemInfo()]);
    }

    [Fact]
    public void ADeliveredItemLeavesTheSaveBeforeItLeavesTheBoard()
    {
        using var table = StartWithEmptyBoard();
        // The first task of a new game wants one Makeup4.
        var (delivered, spare) = (table.PutItem(MakeupLevel4, 2, 5), table.PutItem(MakeupLevel4, 4, 5));
        table.RunFor(1);
        Assert.NotNull(delivered.Parts.Find<ItemCheckMarkView>());

        table.Tap("DoneButton");
        table.RunUntil(() => delivered.Locks.IsFlyingToTask);
        Assert.Single(table.Board.PlayerSave.Positions, saved => saved.Item != null);

        table.RunFor(5);
        Assert.Equal([spare], table.Board.Items);
    }

    [Fact]
    public void ASpareItemLosesItsCheckMarkIfTheNextTasksDoNotWantIt()
    {
        using var table = StartWithEmptyBoard();
        // The first task of a new game wants one Makeup4, and the next tasks none.
        table.PutItem(MakeupLevel4, 2, 5);
        var spare = table.PutItem(MakeupLevel4, 4, 5);
        table.RunFor(1);
        Assert.NotNull(spare.Parts.Find<ItemCheckMarkView>());

        var nextTasks = new RecordedBusEvents<CustomerTaskEvents.NextTasksShown>();
        table.Tap("DoneButton");
        table.RunFor(5);
        Assert.Equal([spare], table.Board.Items);
        Assert.Single(nextTasks);
        Assert.Null(spare.Parts.Find<ItemCheckMarkView>());
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void AMergeAddsABubbleWithTheConfiguredChance(int chance, bool isBubbleExpected)
    {
        using var table = BoardTestGame.StartWithEmptyBoard(PlayerLevelWithBubbles);
        var mergedItem = table.PutItem(MakeupLevel5, 3, 4).Entity;
        table.Board.BoardData.GetBubbleConfig(mergedItem.ToItemInfo()).BubbleChance = chance;
        // No task needs a make-up item, so only chance decides.
        table.Board.SavedBoard.Tasks.ActiveTasks.ForEach(task => task.SetGoals([new(HairSetId, 9, 1)]));

        var bubble = CreateBubbleAfterMerge(table, mergedItem);
        Assert.Equal(isBubbleExpected, bubble != null);
    }

    /// <summary>
    /// A bubble offers a copy of the merged item. A copy of a Makeup5 helps a task for a Makeup6, but not one for a Makeup8. A task for a
    /// Makeup5 is too low to cause a bubble.
    /// </summary>
    [Theory]
    [InlineData(MakeupLevel5, MakeupLevel6, true)]
    [InlineData(MakeupLevel5, MakeupLevel8, false)]
    [InlineData(MakeupLevel4, MakeupLevel5, false)]
    public void AMergedItemGetsABubbleIfACopyWouldMergeIntoAHighLevelTaskItem(string merged, string wanted, bool isBubbleExpected)
    {
        using var table = BoardTestGame.StartWithEmptyBoard(PlayerLevelWithBubbles);
        var wantedItem = ItemKeyConverter.ParseItemInfo(wanted);
        table.Board.SavedBoard.Tasks.ActiveTasks.ForEach(task => task.SetGoals([new(wantedItem.SetID, wantedItem.Level, 1)]));
        var mergedItem = ItemEntityFactory.Create(ItemKeyConverter.ParseItemInfo(merged).ToSavedItem(), "DP");
        // Only a task can now cause a bubble.
        table.Board.BoardData.GetBubbleConfig(mergedItem.ToItemInfo()).BubbleChance = 0;

        var bubble = CreateBubbleAfterMerge(table, mergedItem);
        Assert.Equal(isBubbleExpected, bubble != null);
    }

    private static ItemEntity? CreateBubbleAfterMerge(BoardTestGame table, ItemEntity mergedItem)
    {
        var save = table.Board.SavedBoard;
        BubbleRules rules = new(
            table.Board.BoardData,
            save.Tasks.ActiveTasks,
            save.Positions.FindAll(position => position.Item != mergedItem)
        );
        return rules.CreateBubbleAfterMerge(mergedItem, save.Level);
    }

    [Fact]
    public void ScissorsSplitAnItemIntoSeveralItemsOfTheLevelBelow()
    {
        using var table = StartWithEmptyBoard();
        table.Board.BoosterActions.SplitItemWithScissors(table.PutItem(MakeupLevel5, 3, 5))!();
        table.Restart();
        // The config decides between two and three pieces.
        Assert.InRange(table.Board.Items.Count(), 2, 3);
        Assert.All(table.Board.Items, piece => Assert.Equal(MakeupLevel4, $"{piece.Entity}"));
    }

    [Fact]
    public void ScissorsSplitNothingOnAFullBoard()
    {
        using var table = StartWithEmptyBoard();
        var item = table.PutItem(MakeupLevel4, 3, 5);
        foreach (var free in table.Board.Grid.GetFreePositionsNearestFirst(Coordinate.zero))
            table.PutItem(HairLevel1, free.Coordinate.x, free.Coordinate.y);
        Assert.Null(table.Board.BoosterActions.SplitItemWithScissors(item));
        Assert.Equal(MakeupLevel4, table.GetItemCodeInCell(3, 5));
    }

    [Fact]
    public void AnAdClipRefillsOnlyTheSpawnerForWhichItWasWatched()
    {
        using var table = StartWithEmptyBoard();
        var (refilledSpawner, otherSpawner) = (table.PutItem(MakeupBagLevel4, 1, 5), table.PutItem(MakeupBagLevel4, 4, 5));
        Empty(refilledSpawner);
        Empty(otherSpawner);
        new ItemAdReward(refilledSpawner).Grant();

        // An ad clip does not fill a spawner completely.
        Assert.Equal(SpawnerState.SMALL_CAPACITY, refilledSpawner.Entity.SpawnerState);
        Assert.Equal(SpawnerState.NO_CAPACITY, otherSpawner.Entity.SpawnerState);

        static void Empty(ItemController spawner) => spawner.Charging.ChangeSpawnerCapacity(-999, "");
    }

    [Fact]
    public void OrdinaryItemsAndHampersCanBeSold()
    {
        using var table = StartWithEmptyBoard(playerLevel: 2);
        Assert.True(table.PutItem(MakeupLevel2, 0, 5).IsSellable());
        Assert.True(table.PutItem(Hamper, 1, 5).IsSellable());
    }

    [Fact]
    public void CoveredItemsSpawnersChestsAndMachinesCannotBeSold()
    {
        string[] items = [$"{MakeupLevel2} jelly", $"{MakeupLevel2} bubbled", MakeupBagLevel4, WoodenChest, VendingMachineLevel1];
        using var table = StartWithEmptyBoard(playerLevel: 2);
        Assert.All(items, item => Assert.False(table.PutItem(item, 0, 5).IsSellable()));
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void ItemsCanBeSoldFromPlayerLevel2On(int playerLevel, bool isSellable)
    {
        using var table = StartWithEmptyBoard(playerLevel);
        Assert.Equal(isSellable, table.PutItem(MakeupLevel2, 0, 5).IsSellable());
    }

    /// <summary>The player gets the gift box only once.</summary>
    [Fact]
    public void APartOfTheGiftBoxCannotBeSoldBeforeThePlayerHasACompleteBox()
    {
        using var table = StartWithEmptyBoard(playerLevel: 9);
        var part = table.PutItem(GiftTag, 1, 5);
        Assert.False(part.IsSellable());

        table.Board.SavedBoard.Inventory.AddToInventory(ItemEntityFactory.Create(part.ToItemInfo(), "DP"));
        Assert.False(part.IsSellable());
    }

    [Fact]
    public void APartOfTheGiftBoxCanBeSoldIfACompleteBoxIsOnTheBoard()
    {
        using var table = StartWithEmptyBoard(playerLevel: 9);
        var part = table.PutItem(GiftTag, 1, 5);
        table.PutItem($"{GetGiftBoxWithAllParts(table)}", 2, 5);
        Assert.True(part.IsSellable());
    }

    [Fact]
    public void APartOfTheGiftBoxCanBeSoldIfACompleteBoxIsInTheInventory()
    {
        using var table = StartWithEmptyBoard(playerLevel: 9);
        var part = table.PutItem(GiftTag, 1, 5);
        table.Board.SavedBoard.Inventory.AddToInventory(ItemEntityFactory.Create(GetGiftBoxWithAllParts(table), "DP"));
        Assert.True(part.IsSellable());
    }

    [Fact]
    public void APartOfTheGiftBoxCanBeSoldIfThePlayerHadACompleteBoxBefore()
    {
        using var table = StartWithEmptyBoard(playerLevel: 9);
        var part = table.PutItem(GiftTag, 1, 5);
        table.CallCheat("SetDiscovered", $"ItemSet={GiftBoxSetId}", $"ItemLevel={GetGiftBoxWithAllParts(table).Level}");
        Assert.True(part.IsSellable());
    }

    private static ItemInfo GetGiftBoxWithAllParts(BoardTestGame game) =>
        game
            .Board.BoardData.GetItemSetInCurrentChainVersion(GiftBoxSetId)!
            .Items.First(item => item.IsRechargingOrPerishableSpawner())
            .ToItemInfo();

    /// <summary>A character's story needs a certain spawner, so a restart gives its missing parts.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("1")]
    [InlineData("1 1 2")]
    [InlineData("2 2")]
    [InlineData("3")]
    public void ARestartGivesTheMissingPartsOfTheSpawnerThatTheStoryNeeds(string levelsOnBoard)
    {
        using var table = StartWithEmptyBoard(playerLevel: 12);
        var story = table.Board.BoardData.StoryData!.SpecialTaskDataList[0];
        var completeSpawner = table
            .Board.BoardData.GetItemSetInCurrentChainVersion(story.SpawnerSet)!
            .Items.Find(item => item is TapSpawnerBoardItem)!;
        table.Board.SavedBoard.Tasks.ActiveTasks.Add(new(story));
        // Spawners under clouds would also count as parts.
        table.Board.PlayerSave.Positions.ForEach(saved => saved.Cell.LockedItemSetID = 0);
        var oldLevels = levelsOnBoard.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse).ToList();
        foreach (var (column, level) in oldLevels.Index())
            table.PutItem($"{story.SpawnerSet}_{level}", column, 5);
        table.User.RemoveAllWonItems();
        table.Board.SavePlayerData();
        table.Restart();

        var newLevels = table.User.ActiveRewards.Where(won => won.SetID == story.SpawnerSet).Select(won => won.Level);
        var worthOfAllParts = newLevels.Concat(oldLevels).Sum(MergeRules.CountLevelOneItems);
        Assert.Equal(MergeRules.CountLevelOneItems(completeSpawner.Level), worthOfAllParts);
    }

    [Fact]
    public void ARewardFliesInEqualPiecesAndTheLastPieceAlsoTakesTheRemainder()
    {
        const int Quantity = 23,
            Count = 10,
            AmountOfEach = 2,
            AmountOfLast = Quantity - (Count - 1) * AmountOfEach;
        var pieces = FlyingRewardPiece.SplitIntoPieces(Quantity, Count, firstDelaySeconds: 0.5f, intervalSeconds: 0.1f).ToList();
        Assert.Equal(Count, pieces.Count);
        Assert.All(pieces.SkipLast(1), piece => Assert.Equal(AmountOfEach, piece.Amount));
        Assert.Equal(AmountOfLast, pieces[^1].Amount);
    }

    [Fact]
    public void ThePiecesOfARewardStartOneAfterTheOther()
    {
        const int Count = 10;
        const float FirstDelay = 0.5f,
            Interval = 0.1f;
        var pieces = FlyingRewardPiece.SplitIntoPieces(totalAmount: 23, Count, FirstDelay, Interval).ToList();
        Assert.Equal(FirstDelay, pieces[0].DelaySeconds);
        Assert.Equal(FirstDelay + (Count - 1) * Interval, pieces[^1].DelaySeconds, 0.001f);
        Assert.Equal(pieces.OrderBy(piece => piece.DelaySeconds), pieces);
    }

    [Theory]
    [InlineData("booster")]
    [InlineData("item put into the inventory")]
    [InlineData("sale")]
    [InlineData("won item")]
    [InlineData("popup")]
    public void AnAutoSpawnerWorksAfterAnInterruption(string interruption)
    {
        using var table = StartWithEmptyBoard(8);
        table.SetPlayerLevelAndBoosters(8, 1);
        table.Restart();
        table.Board.Placer.RemoveItemsWhere(_ => true);
        table.PutItem(MakeupLevel5, 5, 5);
        table.RunFor(0.3f);
        Interrupt();
        table.RunFor(4);

        var spawner = table.PutItem(CoffeeMachineLevel6, 1, 5);
        spawner.Charging.SkipCharging();
        table.RunFor(2);
        Assert.True(table.Board.Items.Any(item => item.Entity.SetID == ItemSetIDs.Coffee), table.DescribeGameState());

        void Interrupt()
        {
            switch (interruption)
            {
                case "booster":
                    TapEach("Scissors/Button", "5,5");
                    break;
                case "item put into the inventory":
                    table.DragAndDrop(GetScreenPositionOfCell(5, 5), table.GetScreenPosition("InventoryButton"));
                    break;
                case "sale":
                    const string PlaceOutsideOfBoard = "px:800,400";
                    TapEach("5,5", "SellButtonController", PlaceOutsideOfBoard);
                    break;
                case "won item":
                    var wonItem = ItemEntityFactory.Create(new(MakeupSetId, 1), ItemOriginHistoryEntity.CreateEmpty());
                    BoardCheats.ThrowItemToFreeCell(wonItem);
                    break;
                default:
                    TapEach("InventoryButton", "InventoryPopup/CloseButton");
                    break;
            }
        }

        void TapEach(params string[] places)
        {
            foreach (var place in places)
            {
                table.Tap(place);
                table.RunFor(0.6f);
            }
        }
    }

    [Fact]
    public void BoardActionsAreReportedOnlyUpToTheConfiguredPlayerLevel()
    {
        const int LastReportedLevel = 2;
        using var table = StartWithEmptyBoard(LastReportedLevel);
        // All tests share the config.
        var config = RemoteFeatures.CollectedItemReports.Value;
        var original = (config.Disable, config.Level);
        (config.Disable, config.Level) = (false, LastReportedLevel);
        try
        {
            AssertActionsAreReportedUpToThisLevel();
        }
        finally
        {
            (config.Disable, config.Level) = original;
        }

        void AssertActionsAreReportedUpToThisLevel()
        {
            var reports = new RecordedBusEvents<AnalyticsEvents.BoardActionDone>();
            table.PutItem(MakeupLevel1, 1, 5);
            table.PutItem(MakeupLevel1, 2, 5);
            table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));
            table.DragAndDrop(GetScreenPositionOfCell(2, 5), GetScreenPositionOfCell(3, 5));
            table.PutItem(HairLevel1, 4, 5);
            table.DragAndDrop(GetScreenPositionOfCell(3, 5), GetScreenPositionOfCell(4, 5));
            table.PutItem(MakeupBagLevel4, 5, 5);
            table.PutItem(GemLevel1, 1, 4);
            TapEach("5,5", "5,5", "1,4", "1,4");
            table.DragAndDrop(GetScreenPositionOfCell(4, 5), table.GetScreenPosition("InventoryButton"));
            TapEach("InventoryButton", "Slot0", "InventoryPopup/CloseButton", HairLevel1, "SellButtonController", "UndoButton");
            table.PutItemsForNextTaskOnBoard();
            TapEach("DoneButton");
            table.RunFor(4);
            Assert.Equal(
                [
                    // "Dezov" is the reports' word for a merge.
                    $"Dezov [1,5]>[2,5] {MakeupLevel1}",
                    $"Drag [2,5]>[3,5] {MakeupLevel2}",
                    $"Swap [3,5]>[4,5] {MakeupLevel2}",
                    $"AutoSwap [4,5]>[3,5] {HairLevel1}",
                    $"Spawn [5,5]>[5,4] {MakeupBagLevel4}",
                    $"Claim [1,4]>Gem {GemLevel1}",
                    $"Drag [4,5]>inventory {MakeupLevel2}",
                    $"Drag inventory>[4,3] {MakeupLevel2}",
                    $"Drag [3,5]>trash {HairLevel1}",
                    $"Drag trash>[3,5] {HairLevel1}",
                    $"Task [0,4]>task {MakeupLevel4}",
                ],
                reports.Select(e => $"{e.BoardActionType} {e.StartCoordinateText}>{e.EndCoordinateText} {e.Spawner ?? e.Item}")
            );

            reports.Clear();
            table.User.Level = LastReportedLevel + 1;
            table.DragAndDrop(GetScreenPositionOfCell(5, 5), GetScreenPositionOfCell(6, 5));
            Assert.Empty(reports);
        }

        void TapEach(params string[] places)
        {
            foreach (var place in places)
            {
                table.Tap(place);
                table.RunFor(0.7f);
            }
        }
    }
}
