/*
 * Breaks saves, item data and features on purpose and checks that the player loses nothing that
 * can be kept. Most tests prepare a Table, do the damage, then leave and come back through Return
 * or KillAndReopen, and compare the new board with what was there. The damage is done to the live
 * entities, which Save then writes, or to the stored text while the game is away. The last test
 * plays at random over several sessions and watches for drift between board and record and for
 * nodes that pile up.
 */
using static Tests.BoardTests.Table;

namespace Tests.BoardTests;

public class RobustnessTests
{
    [Fact]
    public void AKillAtAnyMomentOfAMergeOrChargeNeitherLosesNorDoubles()
    {
        using var table = Empty();
        var chance = new Random(5);
        // This machine takes the charge. It stays on the board through all moves, while everything
        // else is laid out anew.
        table.PutItem("95_2", 2, 6).Entity.CurrentCapacity = 1;
        for (var move = 0; move < 50; move++)
        {
            foreach (var item in table.Board.Items.Where(item => item.Entity.SetID != 95).ToList())
                table.Board.DestroyItem(item);
            table.FindItem(2, 6)!.Entity.CurrentCapacity = 1;
            // Even moves drag the 91_1 onto the machine and odd moves drag one 11_1 onto the
            // other. Both kinds see a kill, since every fifth move is by turns even and odd.
            var charging = move % 2 == 0;
            var charge = MergeRules.GetChargeAmount(table.PutItem("91_1", 1, 6));
            table.PutItem("11_1", 1, 5);
            table.PutItem("11_1", 2, 5);
            table.Drag(At(1, charging ? 6 : 5), At(2, charging ? 6 : 5), 0.05f);
            // Stops 0 to 15 frames after the drag, so the record is taken at many points of the
            // animation.
            table.RunFrames(chance.Next(16));

            // The worst case: something else has the record written in just this frame.
            table.Board.Save();
            MasterController.Instance!.SaveToDiskNow();
            if (move % 5 == 0)
                table.KillAndReopen();
            var saved = JsonUtils
                .Load<BoardEntity>(MasterController.MainBoardLabel)!
                .Positions.Select(p => p.Item)
                .OfType<ItemEntity>()
                .ToList();
            // Two items of level 1 and one of level 2 are both worth 2 points. A half-finished
            // merge would give 1, 3 or 4.
            Assert.Equal(2, saved.Where(item => item.SetID == 11).Sum(item => BoardController.GetMergePoints(item.Level)));
            // The charge must be in one place only. Either the 91_1 is still saved and the machine
            // holds 1, or it is gone and the machine holds 1 + charge. On merge moves the first
            // always applies.
            Assert.Equal(
                1 + charge,
                saved.Count(item => item.SetID == 91) * charge + saved.Single(item => item.SetID == 95).CurrentCapacity
            );
            table.RunFor(0.4f);
        }
    }

    [Fact]
    public void AFeatureThatFailsCostsThePlayerNeitherACustomerNorAMerge()
    {
        using var table = Empty();
        // Set before the handler starts, so that its very first error already counts as expected.
        table.ExpectedErrorText = nameof(BrokenFeature);
        table.Master.MasterFeatureHandler.StartHandler(new BrokenFeature());
        table.PutTaskItems();
        table.RunFor(1.5f);
        table.Tap("DoneButton");
        table.RunFor(4);
        // The merge can be tried only once the board takes input again after the served customer.
        table.RunUntil(() => table.AcceptsInput);
        table.PutItem("11_1", 1, 5);
        table.PutItem("11_1", 2, 5);
        table.Drop(At(1, 5), At(2, 5));
        table.RunFor(4);
        // The player goes on, and her log names the feature.
        Assert.NotEmpty(table.ExpectedErrors);

        table.KillAndReopen();
        // Both results are read after a kill, so they must have reached the record although the
        // feature threw along the way.
        Assert.Equal((1, "11_2"), (table.Board.BoardTask.GetTotalCompletedTaskCount(), table.KindAt(2, 5)));
    }

    [Fact]
    public void AnItemThatCannotBeMadeStandsAsAPictureUntilItCan()
    {
        using var table = Empty();
        var levels = table.Board.BoardData.FindItems(85)!;
        var sound = levels[1];
        // Index 1 holds level 2. The replacement throws when its charge time is asked for, which
        // makes creating an 85_2 fail.
        levels[1] = new BrokenMachine { SetID = 85, Level = 2 };
        try
        {
            table.PutItem("85_2", 3, 5).Entity.CurrentTaskIndex = 4;
            Assert.Contains("a gap", Assert.Single(table.Errors));
            // The one expected error is cleared, so that it does not count against the rest of the
            // test.
            table.Errors.Clear();
            table.Drop(At(3, 5), At(2, 5));
            Assert.Equal("85_2", table.KindAt(2, 5));
        }
        finally
        {
            // The item data must be whole again before Return, because only then can the saved
            // item be made properly. It is put back even if an assertion fails.
            levels[1] = sound;
        }
        table.Return();
        Assert.Equal(4, table.FindItem(2, 5)!.ItemRuntimeData.CurrentGoal!.Index);
        table.AssertRecordMatchesBoard();
    }

    [Fact]
    public void ADamagedRecordStartsWithReplacements()
    {
        using var table = new Table();
        // The list runs column by column with 8 entries each, so 13, 21, 29 and 37 are the cells
        // of row 5 in columns 1 to 4.
        var positions = table.Board.BoardEntity.Positions;
        (positions[13].Item!.SetID, positions[21].Item!.Level) = (777_777, 99);
        (positions[29].Item!.SetID, positions[29].Item!.Level) = (0, 0);
        // Only the cell is lost here; the item beside it in the same entry must survive.
        positions[37].Cell = null!;
        table.User.AddWonItem(12, 1, "test");
        table.User.ActiveRewards[0].Level = 99;
        table.Board.GetInventoryEntity().InventoryItems.Add(ItemEntityFactory.Create(new ItemInfo(777_777, 3), "DP"));
        table.Board.GetInventoryEntity().SpawnerItems = null!;
        table.Board.Save();
        table.Return();

        // An unknown set becomes 62_1, a level that is too high comes down to 9, zeros leave the
        // cell empty, and the item with the lost cell stays as 11_1.
        Assert.Equal(["62_1", "11_9", "", "11_1"], Enumerable.Range(1, 4).Select(x => table.KindAt(x, 5)));
        // Won items and the inventory follow the same rules: level 99 of set 12 comes down to 8,
        // and the unknown set turns into 62_1.
        Assert.Equal(8, table.User.ActiveRewards.Single(reward => reward.SetID == 12).Level);
        Assert.Equal("62_1", table.Board.GetInventoryEntity().InventoryItems.Single().ToItemInfo().ToString());
        table.AssertRecordMatchesBoard();
    }

    /// <summary>A new table may have put some before the last one.</summary>
    [Fact]
    public void WhoHasDoneAFriendsLastMakeoverHasDoneThemAll()
    {
        using var table = new Table();
        var level = table.Master.BoardEntity.Meta.MetaLevel;
        var tasks = table.Board.BoardData.MetaData.GetTasksOfCharacter(level);
        // The order matters, as both steps work on one record. After the last but one task just
        // that task is done; after the last one, all earlier tasks must count as done too.
        foreach (var (done, isOver) in new[] { (tasks[^2], false), (tasks[^1], true) })
        {
            table.Master.BoardEntity.Meta.AddCompletedTaskWithFirstOption(done);
            table.Board.Save();
            table.Return();
            var meta = table.Master.BoardEntity.Meta;
            Assert.Equal(isOver, meta.WaitingNewCharacter);
            Assert.Equal(isOver ? tasks.Count : 1, tasks.Count(task => meta.FindCompletedTaskByNo(level, task.TaskNo) != null));
        }
    }

    [Fact]
    public void ARecordCutShortStillGivesABoard()
    {
        using var table = new Table();
        table.Return(meanwhile: () =>
        {
            // Both keys are halved, so that neither still holds a whole record.
            foreach (var key in new[] { "BoardController", "enc_BoardController" })
            {
                var text = Store.GetString(key, "");
                DataSaveWrapper.SaveString(key, text[..(text.Length / 2)]);
            }
        });
        Assert.Equal("10_4", table.KindAt(3, 3));
    }

    [Fact]
    public void ALostSpawnerComesBackAsExactlyTheMissingPoints()
    {
        using var table = Empty();
        table.PutItem("10_2", 0, 5);
        table.PutItem("10_1", 1, 5);
        // No cell may name a locked item, so that only the two items placed above make up what the
        // board still has of set 10.
        foreach (var saved in table.Board.BoardEntity.Positions)
            saved.Cell.LockedItemSetID = 0;
        table.Return();

        // With two equal items making one of the next level, 10_2 and 10_1 are worth 2 + 1 = 3
        // points. The rewards of levels 1 and 3 add 1 + 4 = 5, which makes 8, the worth of one
        // 10_4.
        Assert.Equal([1, 3], table.User.ActiveRewards.Where(reward => reward.SetID == 10).Select(reward => reward.Level).Order());
    }

    [Fact]
    public void ARandomPlayerNeverPartsTheBoardFromItsRecord()
    {
        using var table = new Table();
        var chance = new Random(11);
        var nodes = new List<int>();
        table.User.Level = 8;
        table.Board.Save();
        for (var session = 0; session < 4; session++)
        {
            table.Return(secondsLater: 600);
            for (var move = 1; move <= 500; move++)
            {
                Play(table, chance);
                table.RunFrames(chance.Next(1, 8));
                if (move % 100 != 0)
                    continue;
                // Board and record are compared at rest, so spawning is held back and moving items
                // may arrive first.
                table.Board.BlockAutoSpawners();
                table.RunFor(2.5f);
                table.RunUntil(() => !table.Board.IsAnyItemMoving());
                Assert.False(Pointer.IsBlocked);
                table.AssertRecordMatchesBoard();
                nodes.Add(Node.AliveCount);
            }
        }
        // Four sessions with five samples each give 20 counts. If the lowest is 1000 nodes, the
        // highest may be 1300; nodes that are never freed would push later samples beyond that.
        Assert.InRange(nodes.Max(), 0, nodes.Min() * 1.3);
    }

    private static void Play(Table table, Random chance)
    {
        var board = table.Board;
        if (table.User.Energy < 5)
            table.User.ChangeEnergy(50);
        // Only items that can be dragged and merged are chosen. There must be at least one, since
        // with an empty list the index 0 would throw.
        var items = board.Items.Where(item => item.Entity.IsMovable() && !item.IsMergePrevented()).ToList();
        var item = items[chance.Next(items.Count)];
        var from = At(item.Entity.BoardIndex);
        switch (chance.Next(10))
        {
            // Makes room on a full board but spares spawners, so that new items can keep coming.
            // If the guard fails, the same numbers tap a spawner instead.
            case < 3 when board.IsFull() && !item.IsSpawner():
                board.DestroyItem(item);
                break;
            case < 3:
                // Takes the first movable spawner, or the chosen item itself if there is none.
                var spawner = At((items.Find(other => other.IsSpawner()) ?? item).Entity.BoardIndex);
                table.Tap(spawner);
                table.Tap(spawner);
                break;
            case < 7 when board.TryFindMergePartners(item, out var partners):
                table.Drag(from, At(partners[0].Entity.BoardIndex), 0.03f);
                break;
            case < 9:
                // Reaches from -0.6 to just under 6.6 across and from -1 to just under 8 down, so
                // some drops miss the cells.
                table.Drag(from, At(chance.NextSingle() * 7.2f - 0.6f, chance.NextSingle() * 9 - 1), 0.03f);
                break;
            default:
                table.Tap(from);
                break;
        }
    }

    private sealed class BrokenMachine : BoardItemAutoSpawner
    {
        public override int GetChargeTimeMs() => throw new InvalidOperationException("a gap");
    }

    /// <summary>
    /// Throws from its update and from every callback it implements, so each place that calls a
    /// feature during the test has to survive a failure.
    /// </summary>
    private sealed class BrokenFeature : FeatureHandlerBase, IPlayerActionHandler, IEventReceiver<BoardEvents.MergeCompleted>
    {
        public override void UpdateFeature() => throw new InvalidOperationException();

        public void OnEvent(BoardEvents.MergeCompleted e) => throw new InvalidOperationException();

        public void OnItemMerged() => throw new InvalidOperationException();

        public void OnTaskCompleted(CompletedTaskData taskProgressData) => throw new InvalidOperationException();

        public void OnEnergySpent(int amountChange) => throw new InvalidOperationException();

        public void OnGemsSpent(int amountChange) => throw new InvalidOperationException();

        public void OnCoinsCollected(int amountChange) => throw new InvalidOperationException();

        public void OnBoosterUsed(int useCount) => throw new InvalidOperationException();
    }
}
