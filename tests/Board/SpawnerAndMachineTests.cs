/*
 * Checks how spawners, chests and machines charge, open, run empty and show their state. Tests put
 * items on an empty board, tap or drag them, and move the clock instead of waiting for long charge
 * times. ShiftClock only changes the time, so some frames must run afterwards before a result can
 * be read. Config values are changed before the items that use them are created, followed by a
 * reload where the registry has to take them over. Helpers at the end bring a spawner to zero and
 * recharge it up to its last step.
 */
using static Tests.BoardTests.BoardTestGame;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public class SpawnerAndMachineTests
{
    [Fact]
    public void AnEmptySpawnerCanBeUsedOnlyAfterItsLastRechargeStep()
    {
        using var table = StartWithEmptyBoard();
        var spawner = PutEmptySpawnerAndRechargeAllButLastStep(table);
        // All steps but one are done and the spawner already holds items, yet it still counts as
        // empty.
        Assert.Equal(SpawnerState.NO_CAPACITY, spawner.Entity.SpawnerState);

        // GetMsToRechargeOneItem gives milliseconds, while ShiftClock takes seconds.
        var secondsOfLastStep = ((RechargingSpawnerBoardItem)spawner.Data).GetMsToRechargeOneItem() / 1000.0;
        table.ShiftClock(secondsOfLastStep);
        table.RunFor(0.8f);
        Assert.NotEqual(SpawnerState.NO_CAPACITY, spawner.Entity.SpawnerState);
        Assert.Null(spawner.Parts.Find<ItemCountdownView>());
    }

    [Fact]
    public void SkippingTheWaitOfASpawnerGetsCheaperWhileItRecharges()
    {
        using var table = StartWithEmptyBoard();
        var spawner = PutEmptySpawnerAndRechargeAllButLastStep(table);
        var config = ((RechargingSpawnerBoardItem)spawner.Data).Config;
        var (lowestPrice, highestPrice) = (config.GemDecreaseCount, config.GemSkipAmount);
        // The full price holds only for a spawner that has just run empty, so after some steps it
        // must be at least 1 lower.
        Assert.InRange(spawner.Charging.GemPriceToSkipCharging, lowestPrice, highestPrice - 1);

        // With half a second left, the price must stop at the lowest value and not go on to zero.
        spawner.Entity.ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + 500;
        table.RunFrames(2);
        Assert.Equal(lowestPrice, spawner.Charging.GemPriceToSkipCharging);
    }

    [Fact]
    public void AnOpenedChestShinesAfterARestartButTheNextItemOnItsCellDoesNot()
    {
        using var table = StartWithEmptyBoard();
        // A charged chest is open.
        table.PutItem($"{WoodenChest} charged", 3, 5);
        // The rays have to come from the saved state, as the restart builds the chest again.
        table.Restart();
        var chest = table.FindItem(3, 5)!;
        Assert.NotNull(chest.Parts.Find<ItemOpenedChestRaysView>());

        // The new item takes the chest's place in the cell, so anything the chest left behind
        // would show on it.
        var nextItem = table.PutItem(MakeupLevel1, 3, 5);
        Assert.Null(nextItem.Parts.Find<ItemOpenedChestRaysView>());
        // An open chest hides its normal picture.
        Assert.True(nextItem.ItemIcon.Picture.Enabled);
    }

    [Fact]
    public void AnOpenChestLosesItsRaysOnlyWhileABoosterIsSelected()
    {
        using var table = StartWithEmptyBoard();
        table.SetPlayerLevelAndBoosters(8, 1);
        table.Restart();
        var chest = table.PutItem($"{WoodenChest} charged", 3, 5);
        // The scissors can only be selected if they can split an item.
        table.PutItem(MakeupLevel4, 1, 5);
        table.Tap("Scissors/Button");
        table.RunFor(0.5f);
        // A selected booster replaces the rays around the chest with this image.
        Assert.NotNull(HeadlessEngine.FindVisibleNode(nameof(ItemOpenedChestImageView)));
        // The image stands in for the rays only during the selection. Once the booster is let go,
        // both must be back as before, not just one of them.
        DeselectBooster();
        table.RunFor(1);
        Assert.True(chest.Parts.Find<ItemOpenedChestRaysView>()!.Node.IsActiveInTree);
        Assert.Null(HeadlessEngine.FindVisibleNode(nameof(ItemOpenedChestImageView)));

        void DeselectBooster() => table.PressKey(Key.Escape);
    }

    [Fact]
    public void DraggingAnItemClosesTheSpeechBubbleOfASewingMachineAndStillMovesTheItem()
    {
        using var table = StartWithEmptyBoard(9);
        table.PutItem(MakeupLevel4, 1, 5);
        PutSewingMachineAndOpenItsSpeechBubble(table);
        // One gesture has to do both: close the bubble and carry the item. If closing used up the
        // press, the item would stay at 1,5.
        table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(3, 4));
        Assert.Null(HeadlessEngine.FindVisibleNode(nameof(ItemSpeechBubbleView)));
        Assert.Equal(MakeupLevel4, table.GetItemCodeInCell(3, 4));
    }

    [Fact]
    public void AFastTapThatBeginsAndEndsWithinOneFrameOpensTheSpeechBubbleOfASewingMachine()
    {
        using var table = StartWithEmptyBoard(9);
        table.PutItem(SewingMachineLevel1, 3, 5);
        // The second tap hits the machine while its bubble is open, and must not close the bubble for good.
        for (var tap = 0; tap < 2; tap++)
        {
            // Both actions are queued before any frame runs, so the game meets press and release
            // in the same frame.
            Pointer.QueueAction(PointerAction.Press, GetScreenPositionOfCell(3, 5));
            Pointer.QueueAction(PointerAction.Release, GetScreenPositionOfCell(3, 5));
            table.RunFor(0.5f);
            Assert.NotNull(HeadlessEngine.FindVisibleNode(nameof(ItemSpeechBubbleView)));
        }
    }

    [Fact]
    public void ATapOnTheSpeechBubbleOfASewingMachineOpensTheTreeOfTheWantedItem()
    {
        using var table = StartWithEmptyBoard(9);
        PutSewingMachineAndOpenItsSpeechBubble(table);
        table.Tap(nameof(ItemSpeechBubbleView) + "/WantedItemButton");
        table.RunFor(0.5f);
        Assert.Equal(nameof(ItemTreePopup), table.PopupName);
        // The popup takes over from the bubble, which must not stay open behind it.
        Assert.Null(HeadlessEngine.FindVisibleNode(nameof(ItemSpeechBubbleView)));
    }

    [Fact]
    public void AVendingMachineGivesOneItemPerChargeAndThenBecomesInactive()
    {
        using var table = StartWithEmptyBoard();
        table.PutItem(VendingMachineLevel1, 3, 5);
        // One token can give several charges.
        var charges = MergeRules.GetMachineChargeOfItem(table.PutItem(TokenLevel1, 2, 5).Data);
        // The token is used up by the drop, so afterwards the machine is the only item left.
        table.DragAndDrop(GetScreenPositionOfCell(2, 5), GetScreenPositionOfCell(3, 5));
        for (var tap = 0; tap < charges; tap++)
            table.Tap(GetScreenPositionOfCell(3, 5));
        // The counts below are read from the rebuilt board, so the used charges must have been
        // saved too.
        table.Restart();

        const string InactiveMachine = VendingMachineLevel1;
        Assert.Equal(InactiveMachine, table.GetItemCodeInCell(3, 5));
        const int Machine = 1;
        // If a token gives 3 charges, for example, 3 taps leave 3 items and the machine, which
        // makes 4.
        Assert.Equal(Machine + charges, table.Board.Items.Count());
    }

    [Fact]
    public void AVendingMachineCanNeedSeveralTokensToBecomeActive()
    {
        using var table = StartWithEmptyBoard();
        var config = (ChargeableBoardItem)table.PutItem(VendingMachineLevel1, 3, 5).Data;
        var chargeOfToken = MergeRules.GetMachineChargeOfItem(table.PutItem(TokenLevel1, 2, 5).Data);
        // Twice the charge of one token, so the first leaves the machine half full and the second
        // fills it. With 5 per token the text reads 5/10 in between.
        var neededCharge = 2 * chargeOfToken;
        config.ChargeCountToCovertPerishable = neededCharge;
        config.HasProgressText = true;
        // A machine reads its config when it is created.
        table.PutItem(VendingMachineLevel1, 3, 5);

        table.DragAndDrop(GetScreenPositionOfCell(2, 5), GetScreenPositionOfCell(3, 5));
        // After one token the machine must still be at level 1, with its progress kept.
        Assert.Equal(VendingMachineLevel1, table.GetItemCodeInCell(3, 5));
        Assert.Equal($"{chargeOfToken}/{neededCharge}", table.FindItem(3, 5)!.Parts.Find<ItemProgressTextView>()!.Text.Text);

        table.PutItem(TokenLevel1, 2, 5);
        table.DragAndDrop(GetScreenPositionOfCell(2, 5), GetScreenPositionOfCell(3, 5));
        const string ActiveMachine = VendingMachineLevel2;
        Assert.Equal(ActiveMachine, table.GetItemCodeInCell(3, 5));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheConfigDecidesWhetherAVendingMachineShowsItsCharge(bool hasProgressText)
    {
        using var table = StartWithEmptyBoard();
        // The setting is changed in the balance values, and the reload carries it into the item
        // configs before the machine is created.
        var config = BalanceConfig.GetActiveBalanceValues().SpawnersConfig;
        config.PerishableConfigs.Find(item => item.SetIDLevel == VendingMachineLevel2)!.HasProgressText = hasProgressText;
        ItemConfigRegistry.Instance.ReloadConfigs();
        Assert.Equal(hasProgressText, table.PutItem(VendingMachineLevel2, 3, 5).Parts.Find<ItemProgressTextView>() != null);
    }

    [Fact]
    public void AWishBoxBecomesTheItemThatThePlayerPicks()
    {
        using var table = StartWithEmptyBoard();
        table.PutItem(WishBox, 3, 5);
        table.Tap(GetScreenPositionOfCell(3, 5));
        table.Tap(GetScreenPositionOfCell(3, 5));
        table.RunFor(1);
        var pickedOption = PopupManager.FindPopupInTopLayer<PickBoxSelectionPopup>()!.Node.GetComponentsInChildren<PickBoxOption>()[1];
        // Kept before the choice is made, because the popup with its options is gone afterwards.
        var pickedImage = pickedOption.ItemImage.Sprite;
        // The option is a node in the world, so its position is turned into a screen position for
        // the tap.
        table.Tap(Camera.WorldToScreen(pickedOption.Node.WorldPosition));
        table.Tap("PickButton");
        table.RunFor(1);
        table.Restart();

        // Same compares the reference, so it must be the very image that was shown. Single proves
        // that the item has replaced the box and does not lie beside it.
        Assert.Same(pickedImage, Assert.Single(table.Board.Items).Data.Image);
    }

    [Fact]
    public void AChargingChestThatIsSoldNoLongerCountsAsCharging()
    {
        using var table = StartWithEmptyBoard(playerLevel: 2);
        var chest = table.PutItem($"{OldChest} charging", 3, 5);
        // Checked before the sale as well, since a count of 0 afterwards would prove nothing if
        // the chest had never counted.
        Assert.Equal(1, ChestLock.CountChargingChests(table.Board.SavedBoard));
        table.Board.Sales.SellItem(chest);
        table.RunFor(0.6f);

        Assert.Equal(0, ChestLock.CountChargingChests(table.Board.SavedBoard));
    }

    /// <summary>
    /// Each text lists how many items five spawners hold, and whether this counts as none (N), small (S) or big (B). Four are make-up bags:
    /// just empty, with 5 items, with 59, and empty for a while. The last is an auto spawner.
    /// </summary>
    [Theory]
    [InlineData(
        "",
        "2N 7B 60B 60B 4S",
        "36S 41S 60B 60B 4S",
        "46S 51S 60B 60B 4S",
        "52S 57S 60B 60B 3S",
        "60B 60B 60B 60B 3S",
        "60B 60B 60B 60B 6B"
    )]
    [InlineData(
        nameof(SpawnersConfig.PreventRecharge),
        "2N 5B 59S 10S 4S",
        "10S 5B 59S 10S 4S",
        "10S 5B 59S 10S 4S",
        "10S 5B 59S 10S 3S",
        "10S 5B 59S 10S 3S",
        "10S 5B 59S 10S 3S"
    )]
    [InlineData(
        nameof(ItemSetsConfig.AutoSpawnersUseAltLogic),
        "2N 7B 60B 60B 4S",
        "36S 41S 60B 60B 4S",
        "46S 51S 60B 60B 4S",
        "52S 57S 60B 60B 4S",
        "60B 60B 60B 60B 4S",
        "60B 60B 60B 60B 6B"
    )]
    [InlineData(
        nameof(ItemSetsConfig.SpawnersUseBigCapacity),
        "2N 7B 60B 60B 4B",
        "36N 41B 60B 60B 4B",
        "46N 51B 60B 60B 4B",
        "52N 57B 60B 60B 3B",
        "60B 60B 60B 60B 3B",
        "60B 60B 60B 60B 6B"
    )]
    public void TheConfigDecidesHowSpawnersRecharge(
        string rechargeRule,
        string after7Seconds,
        string after100MoreSeconds,
        string afterMinimizingFor30Seconds,
        string afterAutoSpawnerGetsRoom,
        string afterAnother100Seconds,
        string afterMinimizingFor10Minutes
    )
    {
        using var table = StartWithEmptyBoard(8);
        var balance = BalanceConfig.GetActiveBalanceValues();
        // All three switches are written in each case, so only the named one is on. The empty name
        // turns all of them off.
        balance.SpawnersConfig.PreventRecharge = rechargeRule == nameof(balance.SpawnersConfig.PreventRecharge);
        balance.ItemSetsConfigOfMainBoard.AutoSpawnersUseAltLogic =
            rechargeRule == nameof(balance.ItemSetsConfigOfMainBoard.AutoSpawnersUseAltLogic);
        balance.ItemSetsConfigOfMainBoard.SpawnersUseBigCapacity =
            rechargeRule == nameof(balance.ItemSetsConfigOfMainBoard.SpawnersUseBigCapacity);
        // A big capacity of 60 in 180 seconds makes one item every 3 seconds. In the first case
        // the empty bag has 2 items after 8 seconds and 36 after 109.
        SetCapacities(MakeupBagLevel4, small: 10, big: 60, chargeSeconds: 180);
        SetCapacities(CoffeeMachineLevel6, small: 2, big: 6, chargeSeconds: 900);
        ItemConfigRegistry.Instance.ReloadConfigs();

        // The difference is added, so each bag ends at exactly 0, 5, 59 or 0, whatever it held
        // when it was created.
        foreach (var (column, capacity) in new[] { 0, 5, 59, 0 }.Index())
        {
            var bag = table.PutItem(MakeupBagLevel4, column, 4);
            bag.Charging.ChangeSpawnerCapacity(capacity - bag.Entity.CurrentCapacity, "");
        }
        // The fourth bag has already been empty for 200 seconds.
        table.FindItem(3, 4)!.Entity.ChargingFinishAtTick -= 200_000;
        table.PutItem(CoffeeMachineLevel6, 6, 6).Charging.SkipCharging();
        // Takes up room next to the auto spawner until GiveAutoSpawnerRoomForOneItem removes it.
        var neighborOfAutoSpawner = table.PutItem(MakeupLevel5, 5, 6);

        table.RunFor(7);
        // The second that AssertCapacities runs counts too, so 8 seconds have passed here, not 7.
        AssertCapacities(after7Seconds);
        table.ShiftClock(100);
        AssertCapacities(after100MoreSeconds);
        // Time spent minimized must count like time played: 31 more seconds make 140, and 140 / 3
        // gives the expected 46.
        table.MinimizeWindowFor(30);
        AssertCapacities(afterMinimizingFor30Seconds);
        GiveAutoSpawnerRoomForOneItem();
        AssertCapacities(afterAutoSpawnerGetsRoom);
        table.ShiftClock(100);
        AssertCapacities(afterAnother100Seconds);
        // Ten minutes are enough to fill the auto spawner to 6, except when recharging is
        // prevented: then it stays at 3.
        table.MinimizeWindowFor(600);
        AssertCapacities(afterMinimizingFor10Minutes);

        // Passes 16 seconds, and 17 with the check that follows. The auto spawner falls from 4 to
        // 3 when it uses the room; with AutoSpawnersUseAltLogic it still shows 4.
        void GiveAutoSpawnerRoomForOneItem()
        {
            table.Board.Placer.RemoveItem(neighborOfAutoSpawner);
            table.RunFor(1);
            table.ShiftClock(15);
        }

        void AssertCapacities(string expected)
        {
            // Lets the spawners take in the new time before their capacities are read.
            table.RunFor(1);
            var spawners = table.Board.Items.Where(item => item.IsSpawner()).Select(item => item.Entity);
            // Writes the rounded capacity and the first letter of the state's name, so NO_CAPACITY
            // with 2 items becomes 2N. The expected texts rely on the board listing the four bags
            // by column and the auto spawner last.
            var capacities = spawners.Select(spawner => $"{spawner.CurrentCapacity:0}{$"{spawner.SpawnerState}"[0]}");
            Assert.Equal(expected, string.Join(' ', capacities));
        }

        void SetCapacities(string item, int small, int big, int chargeSeconds)
        {
            // Changes the config entry itself. Items see the new numbers only after ReloadConfigs,
            // so this has to be called before it.
            var config = balance.SpawnersConfig.SpawnerConfigs.Find(config => config.SetIDLevel == item)!;
            (config.SmallCapacity, config.BigCapacity, config.ChargeTime) = (small, big, chargeSeconds);
        }
    }

    private static void PutSewingMachineAndOpenItsSpeechBubble(BoardTestGame game)
    {
        game.PutItem(SewingMachineLevel1, 3, 5);
        game.Tap(GetScreenPositionOfCell(3, 5));
        game.RunFor(0.5f);
        // Makes sure that the bubble is open, as a later check that it is gone would otherwise
        // pass without reason.
        Assert.NotNull(HeadlessEngine.FindVisibleNode(nameof(ItemSpeechBubbleView)));
    }

    private static ItemController PutEmptySpawner(BoardTestGame game)
    {
        var spawner = game.PutItem(MakeupBagLevel4, 3, 5);
        game.Tap(GetScreenPositionOfCell(3, 5));
        game.Tap(GetScreenPositionOfCell(3, 5));
        // Leaves one item for the last tap, so the spawner runs empty in play and starts its
        // recharge the normal way.
        spawner.Entity.CurrentCapacity = 1;
        game.Tap(GetScreenPositionOfCell(3, 5));
        game.RunFor(0.15f);
        return spawner;
    }

    /// <summary>Asserts that the charge grows step by step, and that the spawner cannot be used meanwhile.</summary>
    private static ItemController PutEmptySpawnerAndRechargeAllButLastStep(BoardTestGame game)
    {
        // Done before the spawner runs empty, so that this tutorial step is no longer due when it
        // happens.
        game.Board.Tutorial.MarkStepCompleted(TutorialStepId.EmptySpawner);
        var spawner = PutEmptySpawner(game);
        var data = (RechargingSpawnerBoardItem)spawner.Data;
        // Right after running empty, skipping costs the full price. The test of falling prices
        // builds on this.
        Assert.Equal(data.Config.GemSkipAmount, spawner.Charging.GemPriceToSkipCharging);
        // Stops one step short of the small capacity. With a capacity of 10, steps 1 to 9 are
        // played and the tenth is left to the caller.
        for (var step = 1; step < data.Config.SmallCapacity; step++)
        {
            // Jumps to 0.1 seconds before the step is due and lets the rest pass in frames, so a
            // step is seen as it happens and none is skipped.
            game.ShiftClock(data.GetMsToRechargeOneItem() / 1000.0 - 0.1);
            game.RunUntil(() => spawner.Entity.CurrentCapacity == step, 0.5f);
            Assert.Equal(SpawnerState.NO_CAPACITY, spawner.Entity.SpawnerState);
        }
        return spawner;
    }
}
