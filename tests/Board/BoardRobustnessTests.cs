/*
 * Tests that progress survives bad moments and bad data: saves and crashes in the middle of a
 * move, features and items that throw, invalid or cut saves, and long random play. Many tests
 * damage the saved data directly, save, restart and then check what the game has made of it. Two
 * tests inject faults through the private classes at the end. Tests with random moments or moves
 * use fixed seeds, so that a failure can be repeated.
 */
using static Tests.BoardTests.BoardTestGame;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public class BoardRobustnessTests
{
    /// <summary>
    /// Neither value belongs to a real item: the highest make-up level is 9 and the highest hair
    /// level is 8, as tests below expect.
    /// </summary>
    private const int UnknownItemSetId = 777_777,
        TooHighItemLevel = 99;

    [Fact]
    public void ASaveDuringAMergeContainsBothOriginalItemsOrOnlyTheMergedItem()
    {
        using var table = StartWithEmptyBoard();
        var random = new Random(5);
        for (var round = 0; round < 25; round++)
        {
            // Clears what the previous round left, merged or not, so that the sum below counts
            // just the two new items.
            table.Board.Placer.RemoveItemsWhere(_ => true);
            table.PutItem(MakeupLevel1, 1, 5);
            table.PutItem(MakeupLevel1, 2, 5);
            table.Drag(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5), 0.05f);
            // Waits 0 to 15 frames, so saves fall directly after the drop, during the merge or
            // after it.
            table.RunFrames(random.Next(16));

            // Rounds 0, 5, 10, 15 and 20 also crash, so the check covers what a restart makes of
            // such a save.
            var savedItems = SaveBoardAndReadSavedItems(table, crashesAfterSaving: round % 5 == 0);
            // The worth doesn't depend on whether the merge is done: two items of level 1 are
            // worth 2, and so is one of level 2. A lost item would give 1, and a merged item saved
            // beside an original one would give 3.
            var worthOfBothItems = 2 * MergeRules.CountLevelOneItems(itemLevel: 1);
            var worthOfSavedItems = savedItems
                .Where(item => item.SetID == MakeupSetId)
                .Sum(item => MergeRules.CountLevelOneItems(item.Level));
            Assert.Equal(worthOfBothItems, worthOfSavedItems);
            // Lets a merge that is still running end before the next round clears the board.
            table.RunFor(0.4f);
        }
    }

    [Fact]
    public void ATokenThatChargesAMachineIsNeitherLostNorDuplicatedInTheSave()
    {
        using var table = StartWithEmptyBoard();
        var random = new Random(5);
        table.PutItem(VendingMachineLevel2, 2, 6);
        for (var round = 0; round < 25; round++)
        {
            // The machine stays for all rounds, while a token that was not used up is removed.
            table.Board.Placer.RemoveItemsWhere(item => item.Entity.SetID != ItemSetIDs.VendingMachine);
            const int ChargeBefore = 1;
            // The machine is looked up in each round, because a crash replaces the items by newly
            // loaded ones. Resetting its charge keeps the expected sum the same.
            table.FindItem(2, 6)!.Entity.CurrentCapacity = ChargeBefore;
            var chargeOfToken = MergeRules.GetMachineChargeOfItem(table.PutItem(TokenLevel1, 1, 6).Data);
            table.Drag(GetScreenPositionOfCell(1, 6), GetScreenPositionOfCell(2, 6), 0.05f);
            // The game is saved at a random moment after the drop.
            table.RunFrames(random.Next(16));

            var savedItems = SaveBoardAndReadSavedItems(table, crashesAfterSaving: round % 5 == 0);
            var savedTokens = savedItems.Count(item => item.SetID == ItemSetIDs.Tokens);
            var chargeOfMachine = savedItems.Single(item => item.SetID == ItemSetIDs.VendingMachine).CurrentCapacity;
            // The save holds either the token and a machine with charge 1, or no token and a
            // machine whose charge has grown by that of the token. Both give the same sum. A lost
            // token makes it too small, a duplicated one too large. Single also fails if the
            // machine itself is missing or doubled.
            Assert.Equal(ChargeBefore + chargeOfToken, savedTokens * chargeOfToken + chargeOfMachine);
            table.RunFor(0.4f);
        }
    }

    [Fact]
    public void TasksAndMergesWorkAlthoughAFeatureThrows()
    {
        using var table = StartWithEmptyBoard();
        // The exceptions have no message of their own, so the name of the class is used to
        // recognize their logged errors as expected.
        table.ExpectedErrorText = nameof(FailingFeature);
        table.GameRoot.FeatureManager.StartHandler(new FailingFeature());
        CompleteTask();
        MergeTwoItems();
        // Without this check, the test would also pass if the feature had never been called.
        Assert.NotEmpty(table.LoggedExpectedErrors);

        // A crash leaves no chance for an orderly exit, so the assertions below show that the task
        // and the merge had already been saved.
        table.CrashAndRestart();
        Assert.Equal(1, table.Board.SavedBoard.Tasks.GetCompletedTaskCountOfAllTypes());
        Assert.Equal(MakeupLevel2, table.GetItemCodeInCell(2, 5));

        void CompleteTask()
        {
            table.PutItemsForNextTaskOnBoard();
            table.RunFor(1.5f);
            table.Tap("DoneButton");
            table.RunFor(4);
            // The merge comes next and needs a game that takes input again.
            table.RunUntil(() => table.AcceptsInput);
        }

        void MergeTwoItems()
        {
            table.PutItem(MakeupLevel1, 1, 5);
            table.PutItem(MakeupLevel1, 2, 5);
            table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));
            table.RunFor(4);
        }
    }

    [Fact]
    public void AnItemThatCannotBeCreatedIsShownAsAPlaceholderAndKeepsItsProgress()
    {
        const int SewingMachineSet = ItemSetIDs.SewingMachine,
            Progress = 4;
        using var table = StartWithEmptyBoard();
        var sewingMachines = table.Board.BoardData.FindItems(SewingMachineSet)!;
        var workingConfig = sewingMachines[1];
        // The list starts at level 1, so index 1 is level 2. The working entry is kept, as it is
        // needed again below.
        sewingMachines[1] = new FailingAutoSpawner { SetID = SewingMachineSet, Level = 2 };
        try
        {
            // The progress is the index of the item that the sewing machine wants next.
            table.PutItem(SewingMachineLevel2, 3, 5).Entity.CurrentTaskIndex = Progress;
            // The first assertion proves that creating the item did fail, and the second that
            // nothing else went wrong. The list is then emptied, as these errors have been dealt
            // with.
            Assert.NotEmpty(table.LoggedErrors);
            Assert.All(table.LoggedErrors, error => Assert.Contains(FailingAutoSpawner.ErrorMessage, error));
            table.LoggedErrors.Clear();
            // The placeholder must still be movable and must keep its set and level.
            table.DragAndDrop(GetScreenPositionOfCell(3, 5), GetScreenPositionOfCell(2, 5));
            Assert.Equal(SewingMachineLevel2, table.GetItemCodeInCell(2, 5));
        }
        finally
        {
            // Runs even if an assertion fails, so that the broken entry doesn't stay in the item
            // data. It must also come before the restart, which has to create the real machine
            // from the save.
            sewingMachines[1] = workingConfig;
        }
        table.Restart();
        // The index comes from the CurrentTaskIndex set on the placeholder, so it shows that the
        // progress went through the save.
        Assert.Equal(Progress, table.FindItem(2, 5)!.ItemRuntimeData.ItemWantedByThisMachine!.Index);
        table.AssertSaveMatchesBoard();
    }

    [Fact]
    public void InvalidItemsOnTheBoardAreRepairedWhenTheGameStarts()
    {
        // Each column gets a different defect in row 5, where a new game has items. One restart
        // then has to repair the four of them together.
        const int ColumnOfUnknownItem = 1,
            ColumnOfTooHighLevel = 2,
            ColumnOfEmptyItem = 3,
            ColumnOfLostCell = 4;
        using var table = new BoardTestGame();
        FindSavedPosition(ColumnOfUnknownItem).Item!.SetID = UnknownItemSetId;
        FindSavedPosition(ColumnOfTooHighLevel).Item!.Level = TooHighItemLevel;
        var emptyItem = FindSavedPosition(ColumnOfEmptyItem).Item!;
        (emptyItem.SetID, emptyItem.Level) = (0, 0);
        FindSavedPosition(ColumnOfLostCell).Cell = null!;
        table.Board.SavePlayerData();
        table.Restart();

        // A gem replaces the unknown item.
        Assert.Equal(GemLevel1, table.GetItemCodeInCell(ColumnOfUnknownItem, 5));
        // A level that is too high is lowered to the highest of its set: 99 becomes 9. The item
        // keeps its set, unlike the one of an unknown set.
        const string HighestMakeup = MakeupLevel9;
        Assert.Equal(HighestMakeup, table.GetItemCodeInCell(ColumnOfTooHighLevel, 5));
        Assert.Equal("", table.GetItemCodeInCell(ColumnOfEmptyItem, 5));
        Assert.Equal(MakeupLevel1, table.GetItemCodeInCell(ColumnOfLostCell, 5));
        table.AssertSaveMatchesBoard();

        // Positions are stored column by column with 8 per column, so row 5 of column 2 has index
        // 2 * 8 + 5 = 21.
        BoardPositionEntity FindSavedPosition(int column) => table.Board.PlayerSave.Positions[column * 8 + 5];
    }

    [Fact]
    public void AWonItemWhoseLevelIsTooHighGetsTheHighestLevelWhenTheGameStarts()
    {
        using var table = new BoardTestGame();
        table.User.AddWonItem(HairSetId, 1, "test");
        // The reward is added with a valid level and changed afterwards, so that the invalid level
        // is in the saved data. Index 0 relies on a new game having no other rewards.
        table.User.ActiveRewards[0].Level = TooHighItemLevel;
        table.Board.SavePlayerData();
        table.Restart();
        const int HighestHairLevel = 8;
        Assert.Equal(HighestHairLevel, table.User.ActiveRewards.Single(reward => reward.SetID == HairSetId).Level);
    }

    [Fact]
    public void AnUnknownItemInTheInventoryIsReplacedByAGemEvenIfTheInventoryIsIncomplete()
    {
        using var table = new BoardTestGame();
        table.Board.SavedBoard.Inventory.InventoryItems.Add(ItemEntityFactory.Create(new ItemInfo(UnknownItemSetId, 3), "DP"));
        // The list of archived spawners is missing.
        table.Board.SavedBoard.Inventory.SpawnerItems = null!;
        table.Board.SavePlayerData();
        table.Restart();
        // Single also proves that the gem takes the place of the unknown item instead of being
        // added to it.
        Assert.Equal(GemLevel1, table.Board.SavedBoard.Inventory.InventoryItems.Single().ToItemInfo().ToString());
    }

    /// <summary>An update may add makeover steps before the last one, which the player has already done.</summary>
    [Fact]
    public void TheLastMakeoverStepOfACharacterCompletesAllStepsBeforeIt()
    {
        using var table = new BoardTestGame();
        // Kept for the whole test, so that steps are counted for the same character after the last
        // one is done.
        var level = table.GameRoot.PlayerSave.Meta.MetaLevel;
        var steps = table.Board.BoardData.MakeoverData.GetTasksOfCharacter(level);

        var (stepBeforeLast, lastStep) = (steps[^2], steps[^1]);
        CompleteStepAndRestart(stepBeforeLast);
        Assert.False(table.GameRoot.PlayerSave.Meta.WaitingNewCharacter);
        // The step before the last one is recorded alone: it doesn't complete the steps before it.
        Assert.Equal(1, CountCompletedSteps());

        CompleteStepAndRestart(lastStep);
        Assert.True(table.GameRoot.PlayerSave.Meta.WaitingNewCharacter);
        // Just two steps were recorded by the test, so a full count means that the game has added
        // the others.
        Assert.Equal(steps.Count, CountCompletedSteps());

        void CompleteStepAndRestart(MakeoverTask step)
        {
            table.GameRoot.PlayerSave.Meta.AddCompletedTaskWithFirstOption(step);
            table.Board.SavePlayerData();
            table.Restart();
        }

        int CountCompletedSteps() =>
            steps.Count(step => table.GameRoot.PlayerSave.Meta.FindCompletedTaskByNumber(level, step.TaskNo) != null);
    }

    [Fact]
    public void TheGameStartsWithABoardEvenIfTheSaveIsCutInHalf()
    {
        using var table = new BoardTestGame();
        // The save is cut while the game is closed, so that the running game can't overwrite it
        // before the restart reads it.
        table.Restart(doWhileClosed: () =>
        {
            // The save has the second key if it is compressed.
            foreach (var key in new[] { "BoardController", "enc_BoardController" })
            {
                var text = KeyValueStore.GetString(key, "");
                KeyValueStoreWriter.SaveString(key, text[..(text.Length / 2)]);
            }
        });
        // Each new game starts with this item.
        Assert.Equal(MakeupBagLevel4, table.GetItemCodeInCell(3, 3));
    }

    [Fact]
    public void ALostSpawnerIsReplacedByExactlyItsMissingParts()
    {
        // Each new game starts with a make-up bag of level 4, which is lost here.
        using var table = StartWithEmptyBoard();
        // This bag counts as 2 of level 1 and the next one as 1, which gives the 3 parts that the
        // calculation below starts from.
        table.PutItem(MakeupBagLevel2, 0, 5);
        table.PutItem(MakeupBagLevel1, 1, 5);
        // Spawners under clouds would also count as parts of the lost spawner.
        foreach (var saved in table.Board.PlayerSave.Positions)
            saved.Cell.LockedItemSetID = 0;
        table.Restart();

        // A bag of level 4 is worth 8 of level 1, and the parts on the board are worth 3. The missing 5 are bags of levels 1 and 3.
        Assert.Equal(
            [1, 3],
            table.User.ActiveRewards.Where(reward => reward.SetID == MakeupBagSetId).Select(reward => reward.Level).Order()
        );
    }

    [Fact]
    public void RandomMovesNeitherBreakTheSaveNorLeakNodes()
    {
        using var table = new BoardTestGame();
        var random = new Random(11);
        var nodeCounts = new List<int>();
        const int LevelWithoutClouds = 8;
        table.User.Level = LevelWithoutClouds;
        table.Board.SavePlayerData();
        for (var session = 0; session < 4; session++)
        {
            // Each session continues from the save of the previous one, 600 seconds later, so
            // errors can add up over restarts.
            table.Restart(secondsLater: 600);
            for (var move = 1; move <= 500; move++)
            {
                PlayRandomMove(table, random);
                table.RunFrames(random.Next(1, 8));
                // Checks after moves 100 to 500, which gives 5 node counts per session and 20 in
                // total.
                if (move % 100 == 0)
                    WaitUntilIdleAndCheckSave();
            }
        }
        AssertNoNodesLeak();

        void WaitUntilIdleAndCheckSave()
        {
            // Auto spawners could put new items on the board during the wait. The block ends with
            // this method, so they work again in the following moves.
            using var autoSpawnerBlock = table.Board.SpawnerControl.BlockAutoSpawners();
            table.RunFor(2.5f);
            table.RunUntil(() => !table.Board.Grid.IsAnyItemMoving());
            // A move that blocks input and doesn't release it would be noticed here, once the
            // board is at rest.
            Assert.False(Pointer.IsBlocked);
            table.AssertSaveMatchesBoard();
            nodeCounts.Add(Node.AliveNodeCount);
        }

        // Counts are taken at rest but differ with the items on the board, so the highest may be
        // up to 30% above the lowest: with a lowest count of 1000, up to 1300 pass.
        void AssertNoNodesLeak() => Assert.InRange(nodeCounts.Max(), 0, nodeCounts.Min() * 1.3);
    }

    /// <summary>
    /// Picks a movable item and rolls 0 to 9: 0 to 2 use a spawner or make room, 3 to 6 merge or
    /// charge, 7 and 8 drop the item at a random place, and 9 taps it. A roll of 3 to 6 without a
    /// partner falls through to the random drop. At least one movable item must be on the board.
    /// </summary>
    private static void PlayRandomMove(BoardTestGame game, Random random)
    {
        var board = game.Board;
        // Refills energy, so that spawners don't stop working during the 500 moves of a session.
        if (game.User.Energy < 5)
            game.User.ChangeEnergy(50);
        var items = board.Items.Where(item => item.Entity.IsMovable() && !item.IsMergingPrevented()).ToList();
        var item = items[random.Next(items.Count)];
        var from = GetScreenPositionOfCell(item.Entity.BoardIndex);
        switch (random.Next(10))
        {
            // On a full board a spawner has no room for new items, so the picked item is removed
            // unless it is a spawner itself.
            case < 3 when board.Grid.IsFull() && !item.IsSpawner():
                board.Placer.RemoveItem(item);
                break;
            case < 3:
                // Prefers a spawner to the picked item. It is tapped twice because the first tap
                // may do no more than select it.
                var spawner = GetScreenPositionOfCell((items.Find(other => other.IsSpawner()) ?? item).Entity.BoardIndex);
                game.Tap(spawner);
                game.Tap(spawner);
                break;
            case < 7 when board.Items.FirstOrDefault(item.Drag.CanMergeIntoOrCharge) is { } partner:
                game.Drag(from, GetScreenPositionOfCell(partner.Entity.BoardIndex), 0.03f);
                break;
            case < 9:
                // The target lies between -0.6 and 6.6 across and between -1 and 8 down, so drops
                // also land between cells and beyond the first column and row.
                game.Drag(from, GetScreenPositionOfCell(random.NextSingle() * 7.2f - 0.6f, random.NextSingle() * 9 - 1), 0.03f);
                break;
            default:
                game.Tap(from);
                break;
        }
    }

    /// <summary>
    /// Returns the items that are in the stored save, not those in memory. With a crash, the save
    /// is read after the restart and so includes what loading did to it. Positions without an item
    /// are null, and OfType leaves them out.
    /// </summary>
    private static List<ItemEntity> SaveBoardAndReadSavedItems(BoardTestGame game, bool crashesAfterSaving)
    {
        game.Board.SavePlayerData();
        GameRoot.Instance!.SaveStore.SaveToDiskNow();
        if (crashesAfterSaving)
            game.CrashAndRestart();
        return [.. StoredSaves.LoadSave<PlayerSave>(SaveKeys.Player)!.Positions.Select(position => position.Item).OfType<ItemEntity>()];
    }

    private sealed class FailingAutoSpawner : AutoSpawnerBoardItem
    {
        public const string ErrorMessage = "The machine is broken";

        /// <summary>
        /// Creating the item asks for this time, so the exception strikes while the item is being
        /// put on the board.
        /// </summary>
        public override int GetChargeTimeMs() => throw new InvalidOperationException(ErrorMessage);
    }

    /// <summary>
    /// Throws from its update, from the event of a finished merge and from the handlers of player
    /// actions, so that a task or merge meets the failure on several paths.
    /// </summary>
    private sealed class FailingFeature : FeatureHandlerBase, IPlayerActionHandler, IEventReceiver<BoardEvents.MergeCompleted>
    {
        public override void UpdateFeature() => throw new InvalidOperationException();

        public void OnEvent(BoardEvents.MergeCompleted e) => throw new InvalidOperationException();

        public void OnItemMerged() => throw new InvalidOperationException();

        public void OnTaskCompleted(CompletedTask completed) => throw new InvalidOperationException();

        public void OnEnergySpent(int amount) => throw new InvalidOperationException();

        public void OnGemsSpent(int amount) => throw new InvalidOperationException();

        public void OnCoinsCollected(int amount, string reason) => throw new InvalidOperationException();

        public void OnBoosterUsed(int useCount) => throw new InvalidOperationException();
    }
}
