using static Tests.BoardTests.Table;

namespace Tests.BoardTests;

public class BoardRuleTests
{
    [Theory]
    [InlineData(null, false)]
    [InlineData("11_4", false)]
    [InlineData("11_5", true)]
    [InlineData("11_5 jelly", false)]
    public void ABubbleComesWhenOneMoreCopyWouldReachATasksGoal(string? owned, bool expected)
    {
        using var table = Empty(level: 5);
        BalanceConfig.GetActiveBalanceValues().BalanceBubbleConfig.ProbabilityLogicActive = false;
        table.Board.BoardTask.ActiveTasks[0].Goals![0].ItemLevel = 6;
        if (owned != null)
            table.PutItem(owned, 6, 6);
        table.PutItem("11_3", 1, 5);
        table.PutItem("11_3", 2, 5);
        table.Drop(At(1, 5), At(2, 5));

        Assert.Equal(expected, table.Board.Items.Any(item => item.Entity is { IsBubbled: true, Level: 4, BubbleSpawnTrigger: "task" }));
    }

    /// <summary>It frames the cell under an item, but jelly fills the whole cell.</summary>
    [Theory]
    [InlineData("12_2", false)]
    [InlineData("12_2 jelly", true)]
    public void TheFrameOfWhatIsChosenIsInSight(string kind, bool isAbove)
    {
        using var table = Table.Empty();
        var item = table.PutItem(kind, 3, 4);
        table.RunFor(0.5f);
        table.Tap("3,4");
        table.RunFor(0.5f);
        var seen = Seen.All();
        var frame = seen.FindIndex(part => part.Visual == item.GetCell().SelectionFrame);
        var picture = seen.FindIndex(part => part.Visual.Node.IsSelfOrDescendantOf(item.Node) && part.Shows.StartsWith("items/"));
        Assert.Equal((true, true, isAbove), (frame >= 0, picture >= 0, frame > picture));

        // Out of its jelly it is hers, and the album knows.
        item.RemoveJelly(isSelected: true);
        Assert.False(isAbove && table.Board.ItemCollection!.IsUndiscovered(item.Entity.ToItemInfo()));
    }

    [Fact]
    public void ABubbleThatRunsOutInTheHandLeavesItsLeftoverOnItsCell()
    {
        using var table = Empty();
        table.PutItem("11_4 bubbled", 3, 5);
        table.Press(At(3, 5));
        table.MoveTo(At(5, 5));
        Device.AdvanceVirtualTime(61);
        table.RunFor(0.3f);
        table.Release();
        table.RunFor(0.6f);

        Assert.IsType<BoardItemCollectable>(Assert.Single(table.Board.Items).Data);
        Assert.NotNull(table.FindItem(3, 5));
        table.AssertRecordMatchesBoard();
    }

    [Fact]
    public void ACloudPartsOnlyAtItsLevelAndNeverComesBack()
    {
        using var table = new Table();
        var cell = new Coordinate(6, 2);
        table.Tap(At(cell));
        table.RunFor(0.2f);
        Assert.True(table.Board.GetPosition(cell)!.Cell.CellEntity.IsLocked);

        table.User.Level = 2;
        table.Tap(At(cell));
        table.RunFor(1);
        table.AssertRecordMatchesBoard();
        table.Return();
        Assert.Equal("2010_1", table.KindAt(cell.x, cell.y));
        Assert.Equal([3, 4, 5, 6, 7], table.Board.Node.GetComponentsInChildren<BoardCloud>().Select(cloud => cloud.UnlockLevel).Order());
    }

    [Theory]
    [InlineData("12_2", "12_2 jelly")]
    [InlineData("12_2 jelly", "12_2")]
    public void HintsShowJellyFirstSkipWantedItemsAndGiveWayToTheHand(string left, string right)
    {
        using var table = Empty();
        var wanted = new[] { table.PutItem("11_4", 0, 4), table.PutItem("11_4", 1, 4) };
        var plain = table.PutItem("12_1", 0, 5);
        for (var x = 1; x < 5; x++)
            table.PutItem("12_1", x, 5);
        var (first, second) = (table.PutItem(left, 0, 6), table.PutItem(right, 1, 6));
        var hints = table.Board.MergeHintController;
        table.FrameCompleted = () => Assert.DoesNotContain(wanted, hints.IsInCurrentHint);

        table.RunUntil(() => hints.IsAnimating);
        Assert.True(hints.IsInCurrentHint(first) && hints.IsInCurrentHint(second));
        table.RunUntil(() => hints.IsInCurrentHint(plain));
        table.RunFor(0.25f);
        table.Drop(At(0, 5), At(5, 5));
        Assert.False(hints.IsAnimating);
        Assert.All(table.Board.Items, item => Assert.Equal(Vector2.Zero, item.IconNode.Position));
    }

    [Fact]
    public void AProgressiveItemMarksAndTakesOnlyItsGoal()
    {
        using var table = Empty();
        var machine = table.PutItem("85_1", 2, 5);
        var goal = machine.ItemRuntimeData.CurrentGoal!;
        var (wanted, other) = (table.PutItem($"{goal.SetID}_{goal.Level}", 1, 5), table.PutItem($"{goal.SetID}_{goal.Level + 1}", 3, 5));
        table.RunFor(0.2f);
        Assert.Equal("tick-blue", wanted.CheckMarkView!.Picture.Sprite!.Name);
        Assert.Null(other.CheckMarkView);

        var index = machine.Entity.CurrentTaskIndex;
        table.Drop(At(1, 5), At(2, 5));
        Assert.Equal(("85_2", index + 1), (table.KindAt(2, 5), table.FindItem(2, 5)!.Entity.CurrentTaskIndex));
    }

    [Fact]
    public void WhoHearsOfAMergeFindsBothItems()
    {
        using var table = Empty();
        Witness witness = new();
        EventBus.Register(witness);
        table.PutItem("11_4", 1, 5);
        table.PutItem("11_4", 2, 5);
        table.Drop(At(1, 5), At(2, 5));
        EventBus.UnRegister(witness);
        Assert.Equal([new(11, 4), new(11, 4)], witness.Found);
    }

    /// <summary>It has begun to listen after the board.</summary>
    private sealed class Witness : IEventReceiver<BoardEvents.ItemsAboutToMerge>
    {
        public List<ItemInfo> Found { get; } = [];

        public void OnEvent(BoardEvents.ItemsAboutToMerge e) =>
            Found.AddRange([e.DraggedItem.Entity.ToItemInfo(), e.TargetItem.Entity.ToItemInfo()]);
    }

    [Fact]
    public void ATasksItemLeavesTheRecordAtTakeOffAndTheBoardOnArrival()
    {
        using var table = Empty();
        var (wanted, spare) = (table.PutItem("11_4", 2, 5), table.PutItem("11_4", 4, 5));
        table.RunFor(1);
        Assert.NotNull(wanted.CheckMarkView);

        var finished = new Heard<TaskEvents.NextTasksShown>();
        table.Tap("DoneButton");
        table.RunUntil(() => wanted.ItemRuntimeData.IsFlyingToTask);
        Assert.Single(table.Board.BoardEntity.Positions, saved => saved.Item != null);

        table.RunFor(5);
        Assert.Equal([spare], table.Board.Items);
        Assert.Null(spare.CheckMarkView);
        Assert.Single(finished);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void AMergeLeavesABubbleAsOftenAsItsChanceSays(int chance, bool isLeft)
    {
        using var table = Table.Empty(1);
        table.User.Level = 30;
        var item = table.PutItem("11_5", 3, 4).Entity;
        table.Board.BoardData.GetBubbleConditions(item, out var odds);
        odds.BubbleChance = chance;
        table.Board.BoardTask.ActiveTasks.ForEach(task => task.SetGoals([new(12, 9, 1)]));
        Assert.Equal(isLeft, table.Board.TryCreateBubble(item, item.BoardIndex) != null);
    }

    /// <summary>Where one more would do, and the order is not for something small.</summary>
    [Theory]
    [InlineData(5, 6, true)]
    [InlineData(5, 8, false)]
    [InlineData(4, 5, false)]
    public void AMergeLeavesABubbleWithWhatAnOrderStillLacks(int merged, int asked, bool isLeft)
    {
        using var table = Table.Empty(1);
        table.User.Level = 30;
        table.Board.BoardTask.ActiveTasks.ForEach(task => task.SetGoals([new(11, asked, 1)]));
        var item = ItemEntityFactory.Create(new ItemInfo(11, merged).ToSavedItemInfo(), "DP");
        table.Board.BoardData.GetBubbleConditions(item, out var odds);
        odds.BubbleChance = 0;
        Assert.Equal(isLeft, table.Board.TryCreateBubble(item, new(3, 4)) != null);
    }

    [Fact]
    public void ASplitIsSavedWholeAndNeedsRoom()
    {
        using var table = Empty();
        table.Board.SplitItemWithScissors(table.PutItem("11_5", 3, 5));
        table.Return();
        Assert.InRange(table.Board.Items.Count(), 2, 3);
        Assert.All(table.Board.Items, piece => Assert.Equal(4, piece.Entity.Level));

        foreach (var cell in table.Board.GetFreeCoordinatesByDistance(Coordinate.zero))
            table.PutItem("12_1", cell.x, cell.y);
        table.Board.SplitItemWithScissors(table.FindItem(3, 5)!);
        Assert.Equal("11_4", table.KindAt(3, 5));
    }

    [Fact]
    public void AClipRefillsOnlyItsOwnSpawner()
    {
        using var table = Empty();
        ItemController[] spawners = [table.PutItem("10_4", 1, 5), table.PutItem("10_4", 4, 5)];
        foreach (var spawner in spawners)
            spawner.ChangeCurrentCapacity(-999, "");
        spawners[0].ApplyAdClipReward();

        Assert.Equal([SpawnerState.SMALL_CAPACITY, SpawnerState.NO_CAPACITY], spawners.Select(spawner => spawner.Entity.SpawnerState));
    }

    [Fact]
    public void WhatMayBeSold()
    {
        (string Item, bool Sellable)[] cases =
        [
            ("11_2", true),
            ("11_2 jelly", false),
            ("11_2 bubbled", false),
            ("10_4", false),
            ("111_1", false),
            ("220_1", true),
            ("95_1", false),
        ];
        using var table = Empty(level: 2);
        Assert.Equal(cases, cases.Select((item, x) => (item.Item, table.PutItem(item.Item, x, 5).IsSellable())));

        table.User.Level = 1;
        Assert.False(table.FindItem(0, 5)!.IsSellable());
    }

    /// <summary>Its parts go for good, so the player must have had a whole one.</summary>
    [Theory]
    [InlineData("nowhere", false)]
    [InlineData("on the board", true)]
    [InlineData("in the bag", true)]
    [InlineData("in parts in the bag", false)]
    [InlineData("in the album", true)]
    public void APartOfTheGiftBoxMayBeSoldOnceThereIsAWholeOne(string whole, bool isSellable)
    {
        using var table = Empty(level: 9);
        var part = table.PutItem("41_1", 1, 5);
        var box = table.Board.BoardData.GetBoardItemSet(41)!.Items.First(item => item.IsNormalAutoOrPerishableSpawner());
        if (whole == "on the board")
            table.PutItem($"{box}", 2, 5);
        else if (whole == "in the bag")
            table.Board.GetInventoryEntity().AddToInventory(ItemEntityFactory.Create(box.ToItemInfo(), "DP"));
        else if (whole == "in parts in the bag")
            table.Board.GetInventoryEntity().AddToInventory(ItemEntityFactory.Create(part.ToItemInfo(), "DP"));
        else if (whole == "in the album")
            table.CallCheat("SetDiscovered", "ItemSet=41", $"ItemLevel={box.Level}");
        Assert.Equal(isSellable, part.IsSellable());
    }

    /// <summary>A customer's story hangs on its spawner, so what is missing of it comes back, and nothing more.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("1")]
    [InlineData("1 1 2")]
    [InlineData("2 2")]
    [InlineData("3")]
    public void WhatIsLeftOfTheStorysSpawnerMergesUpToAWholeOneAfterARestart(string left)
    {
        using var table = Empty(level: 12);
        var story = table.Board.BoardData.StoryData!.SpecialTaskDataList[0];
        var whole = table.Board.BoardData.GetBoardItemSet(story.SpawnerSet)!.Items.Find(item => item is BoardItemTapSpawner)!;
        table.Board.BoardTask.ActiveTasks.Add(new(story));
        table.Board.BoardEntity.Positions.ForEach(saved => saved.Cell.LockedItemSetID = 0);
        foreach (var (x, level) in left.Split(' ', StringSplitOptions.RemoveEmptyEntries).Index())
            table.PutItem($"{story.SpawnerSet}_{level}", x, 5);
        table.User.RemoveAllWonItems();
        table.Board.Save();
        table.Return();

        var pieces = table
            .User.ActiveRewards.Where(won => won.SetID == story.SpawnerSet)
            .Select(won => won.Level)
            .Concat(left.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse));
        Assert.Equal(BoardController.GetMergePoints(whole.Level), pieces.Sum(BoardController.GetMergePoints));
    }

    [Fact]
    public void RewardPiecesFollowEachOtherAndTheLastTakesTheRest()
    {
        var pieces = RewardPiece.SplitAmount(23, 10, 0.5f, 0.1f).ToList();
        Assert.Equal([2, 2, 2, 2, 2, 2, 2, 2, 2, 5], pieces.Select(piece => piece.Amount));
        Assert.Equal((0.5f, 1.4f), (pieces[0].DelaySeconds, MathF.Round(pieces[^1].DelaySeconds, 3)));
        Assert.Equal(pieces.OrderBy(piece => piece.DelaySeconds), pieces);
    }

    [Theory]
    [InlineData("a tool")]
    [InlineData("the bag")]
    [InlineData("a sale")]
    [InlineData("a won item")]
    [InlineData("a popup")]
    public void AMachineThatWorksByItselfGoesOnAfter(string pause)
    {
        using var table = Empty(8);
        table.SetLevelAndBoosters(8, 1);
        table.Return();
        table.Board.DestroyItems(_ => true);
        table.PutItem("11_5", 5, 5);
        table.RunFor(0.3f);
        Action play = pause switch
        {
            "a tool" => () => Play("Scissors/Button", "5,5"),
            "the bag" => () => table.Drop(At(5, 5), table.GetScreenPosition("InventoryButton")),
            "a sale" => () => Play("5,5", "SellButtonController", "px:800,400"),
            "a won item" => () =>
                EventBus<BoardEvents.RemoveFromRewardsArea>.Raise(
                    new(ItemEntityFactory.Create(new(11, 1), RewardHistoryEntity.CreateEmpty()), table.Board.FindItemData(11, 1)!)
                ),
            _ => () => Play("InventoryButton", "InventoryPopup/CloseButton"),
        };
        play();
        table.RunFor(4);
        var machine = table.PutItem("50_6", 1, 5);
        machine.SkipCharging();
        table.RunFor(2);
        Assert.True(table.Board.Items.Count() > 4, table.DescribeState());

        void Play(params string[] taps)
        {
            foreach (var place in taps)
            {
                table.Tap(place);
                table.RunFor(0.6f);
            }
        }
    }

    [Fact]
    public void WhereEachTouchIsCollectedItIsReportedUpToTheLevelThatIsAskedFor()
    {
        using var table = Empty(2);
        // The record outlives the game.
        var record = RemoteFeatures.ItemCollectReports.Value;
        var usual = (record.Disable, record.Level);
        (record.Disable, record.Level) = (false, 2);
        try
        {
            Play();
        }
        finally
        {
            (record.Disable, record.Level) = usual;
        }

        void Play()
        {
            var told = new Heard<ReportEvents.BoardActionDone>();
            table.PutItem("11_1", 1, 5);
            table.PutItem("11_1", 2, 5);
            table.Drop(At(1, 5), At(2, 5));
            table.Drop(At(2, 5), At(3, 5));
            table.PutItem("12_1", 4, 5);
            table.Drop(At(3, 5), At(4, 5));
            table.PutItem("10_4", 5, 5);
            table.PutItem("62_1", 1, 4);
            Tap("5,5", "5,5", "1,4", "1,4");
            table.Drop(At(4, 5), table.GetScreenPosition("InventoryButton"));
            Tap("InventoryButton", "Slot0", "InventoryPopup/CloseButton", "12_1", "SellButtonController", "UndoButton");
            table.PutTaskItems();
            Tap("DoneButton");
            table.RunFor(4);
            Assert.Equal(
                [
                    "Dezov [1,5]>[2,5] 11_1",
                    "Drag [2,5]>[3,5] 11_2",
                    "Swap [3,5]>[4,5] 11_2",
                    "AutoSwap [4,5]>[3,5] 12_1",
                    "Spawn [5,5]>[5,4] 10_4",
                    "Claim [1,4]>Gem 62_1",
                    "Drag [4,5]>inventory 11_2",
                    "Drag inventory>[4,3] 11_2",
                    "Drag [3,5]>trash 12_1",
                    "Drag trash>[3,5] 12_1",
                    "Task [0,4]>task 11_4",
                ],
                told.Select(e => $"{e.BoardActionType} {e.FromCoordinate}>{e.ToCoordinate} {e.Spawner ?? e.Item}")
            );

            told.Clear();
            table.User.Level = 3;
            table.Drop(At(5, 5), At(6, 5));
            Assert.Empty(told);
        }

        void Tap(params string[] places)
        {
            foreach (var place in places)
            {
                table.Tap(place);
                table.RunFor(0.7f);
            }
        }
    }
}
