using static Tests.BoardTests.Table;

namespace Tests.BoardTests;

public class MachineTests
{
    [Fact]
    public void AnEmptySpawnerClimbsStepByStepAndGetsCheaperToSkip()
    {
        using var table = Empty();
        table.Board.CompleteStep(TutorialIndex.EmptySpawner);
        var spawner = EmptySpawner(table);
        var data = (BoardItemSpawnerData)spawner.Data;
        var config = data.Config;
        var firstPrice = spawner.SkipPrice;
        Assert.Equal(config.GemSkipAmount, firstPrice);

        for (var step = 1; step < config.SmallCapacity; step++)
        {
            table.MoveClock(data.GetUpdateStepMs() / 1000.0 - 0.1);
            table.StepUntil(() => spawner.Entity.CurrentCapacity == step, 0.5f);
            Assert.Equal(SpawnerState.NO_CAPACITY, spawner.Entity.SpawnerState);
        }
        Assert.InRange(spawner.SkipPrice, config.GemDecreaseCount, firstPrice - 1);
        // The last moment still costs something.
        spawner.Entity.ChargingFinishAtTick = DateUtils.CurrentMillisecond() + 500;
        table.Frames(2);
        Assert.Equal(config.GemDecreaseCount, spawner.SkipPrice);

        table.MoveClock(data.GetUpdateStepMs() / 1000.0);
        table.Step(0.8f);
        Assert.NotEqual(SpawnerState.NO_CAPACITY, spawner.Entity.SpawnerState);
        Assert.Null(spawner.SpawnerClockController);
    }

    [Fact]
    public void AnOpenedChestShinesAlsoAfterARestartAndItsSuccessorDoesNot()
    {
        using var table = Empty();
        table.Put("111_1 charged", 3, 5);
        table.Return();
        var chest = table.ItemAt(3, 5)!;
        Assert.NotNull(chest.ItemControllerTreasureBoxOpened);

        var next = table.Put("11_1", 3, 5);
        Assert.Null(next.ItemControllerTreasureBoxOpened);
        Assert.True(next.ItemIcon.Picture.Enabled);
    }

    [Fact]
    public void AnOpenedChestStaysInSightWhileAToolIsInHandAndAfterwards()
    {
        using var table = Empty(8);
        table.Equip(8, 1);
        table.Return();
        var chest = table.Put("111_1 charged", 3, 5);
        table.Put("11_4", 1, 5);
        table.Tap("Scissors/Button");
        table.Step(0.5f);
        Assert.NotNull(HeadlessEngine.Visible(nameof(ItemControllerTreasureBoxOpenSprite)));
        table.PressKey(Key.Escape);
        table.Step(1);
        Assert.True(chest.ItemControllerTreasureBoxOpened!.Node.IsActiveInTree);
        Assert.Null(HeadlessEngine.Visible(nameof(ItemControllerTreasureBoxOpenSprite)));
    }

    [Fact]
    public void AMachinesWishGoesAtTheNextTouchWhichStillDoesWhatItWasMeantFor()
    {
        using var table = Empty(9);
        table.Put("85_1", 3, 5);
        table.Put("11_4", 1, 5);
        table.Tap(At(3, 5));
        table.Step(0.5f);
        Assert.NotNull(HeadlessEngine.Visible(nameof(ItemControllerDialogue)));
        table.Drop(At(1, 5), At(3, 4));
        Assert.Null(HeadlessEngine.Visible(nameof(ItemControllerDialogue)));
        Assert.Equal("11_4", table.KindAt(3, 4));

        table.Tap(At(3, 5));
        table.Step(0.5f);
        table.Tap(nameof(ItemControllerDialogue) + "/Button");
        table.Step(0.5f);
        Assert.Equal(nameof(ItemTreePopup), table.PopupName);
        Assert.Null(HeadlessEngine.Visible(nameof(ItemControllerDialogue)));
    }

    [Fact]
    public void AVendingMachineRunsOnItsTokensAndFallsAsleepAgain()
    {
        using var table = Empty();
        table.Put("95_1", 3, 5);
        var tokens = MergeRules.ChargeOf(table.Put("91_1", 2, 5));
        table.Drop(At(2, 5), At(3, 5));
        for (var tap = 0; tap < tokens; tap++)
            table.Tap(At(3, 5));
        table.Return();

        Assert.Equal("95_1", table.KindAt(3, 5));
        Assert.Equal(tokens + 1, table.Board.Items.Count());
    }

    [Fact]
    public void AMachineMayNeedSeveralTokensBeforeItRuns()
    {
        using var table = Empty();
        var machine = (BoardItemChargeable)table.Put("95_1", 3, 5).Data;
        var charge = MergeRules.ChargeOf(table.Put("91_1", 2, 5));
        (machine.ChargeCountToCovertPerishable, machine.HasProgressText) = (2 * charge, true);
        table.Put("95_1", 3, 5);
        table.Drop(At(2, 5), At(3, 5));
        Assert.Equal(("95_1", $"{charge}/{2 * charge}"), (table.KindAt(3, 5), table.ItemAt(3, 5)!.ItemControllerProgressText!.Text.Text));

        table.Put("91_1", 2, 5);
        table.Drop(At(2, 5), At(3, 5));
        Assert.Equal("95_2", table.KindAt(3, 5));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheBalanceSaysWhetherAMachineTellsItsCharge(bool told)
    {
        using var table = Empty();
        BalanceConfig
            .GetBalanceConfig()
            .BalanceSpawnerConfig.PerishableConfigs.Find(record => record.SetIDLevel == "95_2")!
            .HasProgressText = told;
        SpawnerManager.Instance.Rebuild();
        Assert.Equal(told, table.Put("95_2", 3, 5).ItemControllerProgressText != null);
    }

    [Fact]
    public void APickBoxBecomesTheChosenItem()
    {
        using var table = Empty();
        table.Put("510_1", 3, 5);
        table.Tap(At(3, 5));
        table.Tap(At(3, 5));
        table.Step(1);
        var option = PopupManager.GetLastActivePopup<ItemPickBoxSelectionPopup>()!.Node.GetAllInChildren<PickBoxOption>()[1];
        var offered = option.ItemImage.Sprite;
        table.Tap(Camera.ToScreen(option.Node.WorldPosition));
        table.Tap("PickButton");
        table.Step(1);
        table.Return();

        Assert.Same(offered, Assert.Single(table.Board.Items).Data.Image);
    }

    [Fact]
    public void AChargingChestThatIsSoldMakesWayForTheNext()
    {
        using var table = Empty(level: 2);
        var chest = table.Put("123_1 charging", 3, 5);
        Assert.Equal(1, table.Board.ChargingChestCount);
        chest.Sell();
        table.Step(0.6f);

        Assert.Equal(0, table.Board.ChargingChestCount);
    }

    /// <summary>
    /// Bags that have run dry just now, hold 5, hold 59 and ran dry long ago, and a machine that works by itself: what each holds after
    /// a while, and whether that counts as none, small or big.
    /// </summary>
    [Theory]
    [InlineData(
        "",
        "2N 7B 60B 60B 4S | 36S 41S 60B 60B 4S | 46S 51S 60B 60B 4S | 52S 57S 60B 60B 3S | 60B 60B 60B 60B 3S | 60B 60B 60B 60B 6B"
    )]
    [InlineData(
        nameof(BalanceSpawnerConfigModel.PreventRecharge),
        "2N 5B 59S 10S 4S | 10S 5B 59S 10S 4S | 10S 5B 59S 10S 4S | 10S 5B 59S 10S 3S | 10S 5B 59S 10S 3S | 10S 5B 59S 10S 3S"
    )]
    [InlineData(
        nameof(BalanceItemSetConfigModel.AutoSpawnersUseAltLogic),
        "2N 7B 60B 60B 4S | 36S 41S 60B 60B 4S | 46S 51S 60B 60B 4S | 52S 57S 60B 60B 4S | 60B 60B 60B 60B 4S | 60B 60B 60B 60B 6B"
    )]
    [InlineData(
        nameof(BalanceItemSetConfigModel.SpawnersUseBigCapacity),
        "2N 7B 60B 60B 4B | 36N 41B 60B 60B 4B | 46N 51B 60B 60B 4B | 52N 57B 60B 60B 3B | 60B 60B 60B 60B 3B | 60B 60B 60B 60B 6B"
    )]
    public void TheBalanceSaysHowMachinesFillUp(string rule, string outcome)
    {
        using var table = Empty(8);
        var balance = BalanceConfig.GetBalanceConfig();
        balance.BalanceSpawnerConfig.PreventRecharge = rule == nameof(balance.BalanceSpawnerConfig.PreventRecharge);
        balance.BalanceItemSetConfig.AutoSpawnersUseAltLogic = rule == nameof(balance.BalanceItemSetConfig.AutoSpawnersUseAltLogic);
        balance.BalanceItemSetConfig.SpawnersUseBigCapacity = rule == nameof(balance.BalanceItemSetConfig.SpawnersUseBigCapacity);
        foreach (var (kind, small, big, seconds) in new[] { ("10_4", 10, 60, 180), ("50_6", 2, 6, 900) })
        {
            var record = balance.BalanceSpawnerConfig.SpawnerConfigs.Find(record => record.SetIDLevel == kind)!;
            (record.SmallCapacity, record.BigCapacity, record.ChargeTime) = (small, big, seconds);
        }
        SpawnerManager.Instance.Rebuild();
        foreach (var (x, left) in new[] { 0, 5, 59, 0 }.Index())
        {
            var bag = table.Put("10_4", x, 4);
            bag.ChangeCurrentCapacity(left - bag.Entity.CurrentCapacity, "");
        }
        table.ItemAt(3, 4)!.Entity.ChargingFinishAtTick -= 200_000;
        var machine = table.Put("50_6", 6, 6);
        machine.SkipChargingState();
        var neighbour = table.Put("11_5", 5, 6);
        List<string> seen = [];
        Action[] waits =
        [
            () => table.Step(7),
            () => table.MoveClock(100),
            () => table.Minimise(30),
            () =>
            {
                table.Board.DestroyItem(neighbour);
                table.Step(1);
                table.MoveClock(15);
            },
            () => table.MoveClock(100),
            () => table.Minimise(600),
        ];
        foreach (var wait in waits)
        {
            wait();
            table.Step(1);
            seen.Add(
                string.Join(
                    ' ',
                    table
                        .Board.Items.Where(item => item.IsSpawner())
                        .Select(item => $"{item.Entity.CurrentCapacity:0}{$"{item.Entity.SpawnerState}"[0]}")
                )
            );
        }
        Assert.Equal(outcome, string.Join(" | ", seen));
    }

    private static ItemController EmptySpawner(Table table)
    {
        var spawner = table.Put("10_4", 3, 5);
        table.Tap(At(3, 5));
        table.Tap(At(3, 5));
        spawner.Entity.CurrentCapacity = 1;
        table.Tap(At(3, 5));
        table.Step(0.15f);
        return spawner;
    }
}
