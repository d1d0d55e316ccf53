/*
 * Checks the items that make or become other items: spawners that recharge, chests, machines that
 * run on tokens or voice a wish, and pick boxes. Each test sets up its own `Table`, puts items on
 * it by kind, and then taps, drops or lets time pass. Tests of the balance change its values
 * first, then reload `ItemConfigRegistry`, and only then put the items whose behaviour they check.
 */
using static Tests.BoardTests.Table;

namespace Tests.BoardTests;

public class MachineTests
{
    [Fact]
    public void AnEmptySpawnerClimbsStepByStepAndGetsCheaperToSkip()
    {
        using var table = Empty();
        table.Board.MarkTutorialStepCompleted(TutorialStepId.EmptySpawner);
        var spawner = EmptySpawner(table);
        var data = (BoardItemSpawnerData)spawner.Data;
        var config = data.Config;
        var firstPrice = spawner.SkipWaitGemPrice;
        Assert.Equal(config.GemSkipAmount, firstPrice);

        // Each interval adds one unit, and the spawner counts as having no capacity until the
        // small capacity is reached. With a small capacity of 10 the loop checks the steps 1 to 9.
        for (var step = 1; step < config.SmallCapacity; step++)
        {
            // The clock stops 0.1 seconds short of the step, so the step happens while the game
            // runs, within the half second allowed.
            table.ShiftClock(data.GetRechargeIntervalMs() / 1000.0 - 0.1);
            table.RunUntil(() => spawner.Entity.CurrentCapacity == step, 0.5f);
            Assert.Equal(SpawnerState.NO_CAPACITY, spawner.Entity.SpawnerState);
        }
        // Cheaper than at the start, but not below `GemDecreaseCount`, the lowest price.
        Assert.InRange(spawner.SkipWaitGemPrice, config.GemDecreaseCount, firstPrice - 1);
        // The last moment still costs something.
        spawner.Entity.ChargingFinishAtTick = DateUtils.GetCurrentMilliseconds() + 500;
        table.RunFrames(2);
        Assert.Equal(config.GemDecreaseCount, spawner.SkipWaitGemPrice);

        table.ShiftClock(data.GetRechargeIntervalMs() / 1000.0);
        table.RunFor(0.8f);
        Assert.NotEqual(SpawnerState.NO_CAPACITY, spawner.Entity.SpawnerState);
        Assert.Null(spawner.CountdownView);
    }

    [Fact]
    public void AnOpenedChestShinesAlsoAfterARestartAndItsSuccessorDoesNot()
    {
        using var table = Empty();
        table.PutItem("111_1 charged", 3, 5);
        table.Return();
        var chest = table.FindItem(3, 5)!;
        Assert.NotNull(chest.OpenChestRaysView);

        // Takes the place of the chest in the same cell. Neither the rays nor a hidden icon may
        // pass on to it.
        var next = table.PutItem("11_1", 3, 5);
        Assert.Null(next.OpenChestRaysView);
        Assert.True(next.ItemIcon.Picture.Enabled);
    }

    [Fact]
    public void AnOpenedChestStaysInSightWhileAToolIsInHandAndAfterwards()
    {
        using var table = Empty(8);
        table.SetLevelAndBoosters(8, 1);
        table.Return();
        var chest = table.PutItem("111_1 charged", 3, 5);
        table.PutItem("11_4", 1, 5);
        table.Tap("Scissors/Button");
        table.RunFor(0.5f);
        // While the tool is in hand the chest is shown by another view, which has to go once
        // Escape puts the tool away.
        Assert.NotNull(HeadlessEngine.FindVisibleNode(nameof(ItemOpenChestImageView)));
        table.PressKey(Key.Escape);
        table.RunFor(1);
        Assert.True(chest.OpenChestRaysView!.Node.IsActiveInTree);
        Assert.Null(HeadlessEngine.FindVisibleNode(nameof(ItemOpenChestImageView)));
    }

    [Fact]
    public void AMachinesWishGoesAtTheNextTouchWhichStillDoesWhatItWasMeantFor()
    {
        using var table = Empty(9);
        table.PutItem("85_1", 3, 5);
        table.PutItem("11_4", 1, 5);
        table.Tap(At(3, 5));
        table.RunFor(0.5f);
        Assert.NotNull(HeadlessEngine.FindVisibleNode(nameof(ItemDialogueView)));
        // The dialogue closes at this touch, but the drag must still carry the item to its cell.
        table.Drop(At(1, 5), At(3, 4));
        Assert.Null(HeadlessEngine.FindVisibleNode(nameof(ItemDialogueView)));
        Assert.Equal("11_4", table.KindAt(3, 4));

        table.Tap(At(3, 5));
        table.RunFor(0.5f);
        table.Tap(nameof(ItemDialogueView) + "/Button");
        table.RunFor(0.5f);
        Assert.Equal(nameof(ItemTreePopup), table.PopupName);
        Assert.Null(HeadlessEngine.FindVisibleNode(nameof(ItemDialogueView)));
    }

    [Fact]
    public void AVendingMachineRunsOnItsTokensAndFallsAsleepAgain()
    {
        using var table = Empty();
        table.PutItem("95_1", 3, 5);
        var tokens = MergeRules.GetChargeAmount(table.PutItem("91_1", 2, 5));
        table.Drop(At(2, 5), At(3, 5));
        // Each tap uses up one charge and yields one item. A charge of 3, for example, would leave
        // three items and the machine, which is asleep again as `95_1`.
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
        // The data is changed after this first machine exists, so a second one is put in its place
        // to start with the new values.
        var machine = (BoardItemChargeable)table.PutItem("95_1", 3, 5).Data;
        var charge = MergeRules.GetChargeAmount(table.PutItem("91_1", 2, 5));
        (machine.ChargeCountToCovertPerishable, machine.HasProgressText) = (2 * charge, true);
        table.PutItem("95_1", 3, 5);
        table.Drop(At(2, 5), At(3, 5));
        // One token is half of what is needed, so the machine shows its progress and stays `95_1`.
        // The second token turns it into `95_2`.
        Assert.Equal(("95_1", $"{charge}/{2 * charge}"), (table.KindAt(3, 5), table.FindItem(3, 5)!.ProgressTextView!.Text.Text));

        table.PutItem("91_1", 2, 5);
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
            .GetActiveBalanceValues()
            .BalanceSpawnerConfig.PerishableConfigs.Find(record => record.SetIDLevel == "95_2")!
            .HasProgressText = told;
        ItemConfigRegistry.Instance.ReloadConfigs();
        Assert.Equal(told, table.PutItem("95_2", 3, 5).ProgressTextView != null);
    }

    [Fact]
    public void APickBoxBecomesTheChosenItem()
    {
        using var table = Empty();
        table.PutItem("510_1", 3, 5);
        table.Tap(At(3, 5));
        table.Tap(At(3, 5));
        table.RunFor(1);
        // Takes the second option, so a box that just gave its first one would fail.
        var option = PopupManager.FindTopLayerPopup<PickBoxSelectionPopup>()!.Node.GetComponentsInChildren<PickBoxOption>()[1];
        var offered = option.ItemImage.Sprite;
        table.Tap(Camera.WorldToScreen(option.Node.WorldPosition));
        table.Tap("PickButton");
        table.RunFor(1);
        table.Return();

        Assert.Same(offered, Assert.Single(table.Board.Items).Data.Image);
    }

    [Fact]
    public void AChargingChestThatIsSoldMakesWayForTheNext()
    {
        using var table = Empty(level: 2);
        var chest = table.PutItem("123_1 charging", 3, 5);
        Assert.Equal(1, table.Board.ChargingChestCount);
        chest.Sell();
        table.RunFor(0.6f);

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
        // `outcome` has six groups, one per wait. A group lists the four bags by column and then
        // the machine, each with its capacity and the first letter of its state: N for none, S for
        // small, B for big. Without a rule an empty bag gains one unit every 3 seconds, so the
        // second group shows 36 after 7 + 1 + 100 + 1 = 109 seconds.
        using var table = Empty(8);
        var balance = BalanceConfig.GetActiveBalanceValues();
        // An empty rule leaves all three switches off. Otherwise only the one with the matching
        // name is on.
        balance.BalanceSpawnerConfig.PreventRecharge = rule == nameof(balance.BalanceSpawnerConfig.PreventRecharge);
        balance.BalanceItemSetConfig.AutoSpawnersUseAltLogic = rule == nameof(balance.BalanceItemSetConfig.AutoSpawnersUseAltLogic);
        balance.BalanceItemSetConfig.SpawnersUseBigCapacity = rule == nameof(balance.BalanceItemSetConfig.SpawnersUseBigCapacity);
        // Fixed numbers keep the expected texts independent of the balance: 60 units in 180
        // seconds for the bags, 6 in 900 for the machine.
        foreach (var (kind, small, big, seconds) in new[] { ("10_4", 10, 60, 180), ("50_6", 2, 6, 900) })
        {
            var record = balance.BalanceSpawnerConfig.SpawnerConfigs.Find(record => record.SetIDLevel == kind)!;
            (record.SmallCapacity, record.BigCapacity, record.ChargeTime) = (small, big, seconds);
        }
        ItemConfigRegistry.Instance.ReloadConfigs();
        foreach (var (x, left) in new[] { 0, 5, 59, 0 }.Index())
        {
            var bag = table.PutItem("10_4", x, 4);
            bag.ChangeCurrentCapacity(left - bag.Entity.CurrentCapacity, "");
        }
        // Moves the finish back by 200 seconds, more than the whole charge time of 180, so this
        // bag is full at the first look. With `PreventRecharge` it stops at the small capacity of
        // 10.
        table.FindItem(3, 4)!.Entity.ChargingFinishAtTick -= 200_000;
        var machine = table.PutItem("50_6", 6, 6);
        machine.SkipCharging();
        // Occupies a cell beside the machine until the fourth wait removes it. The machine then
        // goes from 4 to 3, except with `AutoSpawnersUseAltLogic`, where it stays at 4.
        var neighbour = table.PutItem("11_5", 5, 6);
        List<string> seen = [];
        Action[] waits =
        [
            () => table.RunFor(7),
            () => table.ShiftClock(100),
            () => table.MinimizeFor(30),
            () =>
            {
                table.Board.DestroyItem(neighbour);
                table.RunFor(1);
                table.ShiftClock(15);
            },
            () => table.ShiftClock(100),
            () => table.MinimizeFor(600),
        ];
        foreach (var wait in waits)
        {
            wait();
            // This extra second lets the board catch up with the new time, and it counts in the
            // expected values.
            table.RunFor(1);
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
        var spawner = table.PutItem("10_4", 3, 5);
        table.Tap(At(3, 5));
        table.Tap(At(3, 5));
        // Leaves one unit, so that the next tap empties the spawner in the ordinary way and starts
        // its recharge.
        spawner.Entity.CurrentCapacity = 1;
        table.Tap(At(3, 5));
        table.RunFor(0.15f);
        return spawner;
    }
}
