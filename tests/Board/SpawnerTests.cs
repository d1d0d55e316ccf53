/*
 * Plays short scenes on a headless board to check the items that give other items: bag spawners
 * that cost energy, chests that need time to open, boxes that vanish once empty and a machine that
 * fills the cells beside it. Each test opens its own game, puts items on cells by code, acts
 * through taps or directly on the item's charging state, and then compares the board, energy and
 * capacity. The first tap on an item only selects it, so tap counts include one extra tap.
 * ShiftClock covers long waits, while RunFor and RunFrames let the game play on; several tests
 * need both, in that order.
 */
using Newtonsoft.Json.Linq;
using static Tests.BoardTests.BoardTestGame;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

public class SpawnerTests
{
    [Fact]
    public void ASpawnerGivesAnItemForEachEnergyPointAndThenShowsACountdown()
    {
        // The helper makes 3 + 2 = 5 taps: one selects, three give items and the last one meets an
        // empty spawner. That last tap must cost nothing, so exactly three energy points may be
        // gone.
        const int Capacity = 3;
        using var table = StartWithEmptyBoard();
        var energy = table.User.Energy;
        var spawner = table.PutItem(MakeupBagLevel4, 3, 3);
        SetCapacityAndTapUntilSpawnerIsEmpty(table, spawner, Capacity);
        const int Spawner = 1;
        Assert.Equal(Spawner + Capacity, table.Board.Items.Count());
        Assert.Equal(energy - Capacity, table.User.Energy);
        Assert.Equal(SpawnerState.NO_CAPACITY, spawner.Entity.SpawnerState);
        // The countdown takes the place of the energy view, so both are checked: one must be there
        // and the other must be gone.
        Assert.NotNull(spawner.Parts.Find<ItemCountdownView>());
        Assert.Null(spawner.Parts.Find<ItemSpawnerEnergyView>());
    }

    [Fact]
    public void AnEmptySpawnerIsFullAnHourLater()
    {
        const int OneHour = 3600;
        using var table = StartWithEmptyBoard();
        var spawner = table.PutItem(MakeupBagLevel4, 3, 3);
        // Read before the helper overwrites the capacity with 3, so the expected value comes from
        // the item and not from a number in the test.
        var fullCapacity = spawner.Entity.CurrentCapacity;
        SetCapacityAndTapUntilSpawnerIsEmpty(table, spawner, capacity: 3);
        table.Restart(secondsLater: OneHour);
        // The spawner is looked up again by its cell, because the controller from before the
        // restart belongs to the earlier run of the board.
        spawner = table.FindItem(3, 3)!;
        Assert.Equal(fullCapacity, spawner.Entity.CurrentCapacity);
        Assert.Null(spawner.Parts.Find<ItemCountdownView>());
    }

    [Fact]
    public void ASpawnedItemCanBeDraggedAsSoonAsItHasLanded()
    {
        using var table = StartWithEmptyBoard();
        var spawner = table.PutItem(MakeupBagLevel4, 3, 4);
        TapItemTwice(table, 3, 4);
        // The drag follows right after this time. A longer wait would no longer notice an item
        // that stays locked after it has landed.
        const float SecondsOfFlight = 0.45f;
        table.RunFor(SecondsOfFlight);
        // Single throws unless there is exactly one other item, so this also checks that the
        // second tap gave one item and no more.
        var spawnedItem = table.Board.Items.Single(item => item != spawner);
        table.DragAndDrop(GetScreenPositionOfCell(spawnedItem.Entity.BoardIndex), GetScreenPositionOfCell(6, 6));
        Assert.Same(spawnedItem, table.FindItem(6, 6));
        table.AssertSaveMatchesBoard();
    }

    [Fact]
    public void TheWaitForNewEnergyStartsWithTheFirstTapThatSpendsEnergy()
    {
        // Four pauses of half a second add 2 seconds to the 60, and MaxSecondsOfTaps leaves room
        // for the time that the taps themselves take.
        const int SecondsAfterFirstTap = 60,
            MaxSecondsOfTaps = 8,
            LaterTaps = 3;
        using var table = StartWithEmptyBoard();
        var maxEnergy = CurrentGame.MainBoardData!.GetMaxEnergy();
        table.PutItem(MakeupBagLevel4, 3, 3);
        // Adds just the missing points, so that the energy is exactly at its maximum and the next
        // point spent is the first one below it.
        table.User.ChangeEnergy(maxEnergy - table.User.Energy);
        // This tap only selects the spawner.
        table.Tap(GetScreenPositionOfCell(3, 3));
        const int FiveMinutes = 300;
        // Five minutes pass at full energy after the selecting tap. If the wait counted from that
        // tap, it would come to more than 360 seconds, far above the upper limit of 68.
        table.ShiftClock(FiveMinutes);

        table.Tap(GetScreenPositionOfCell(3, 3));
        table.RunFor(0.5f);
        table.ShiftClock(SecondsAfterFirstTap);
        for (var tap = 0; tap < LaterTaps; tap++)
        {
            table.Tap(GetScreenPositionOfCell(3, 3));
            table.RunFor(0.5f);
        }
        // One point for the first spending tap and three for the later ones. The exact value also
        // shows that no point was refilled in the meantime.
        Assert.Equal(maxEnergy - 1 - LaterTaps, table.User.Energy);

        // The wait starts at the first tap that spent energy.
        var remainingMs = table.User.NextEnergyUpdatesAt - DateUtils.GetCurrentUnixMilliseconds();
        // The time already waited is the interval minus the time that is left. If the interval
        // were 120,000 ms with 58,000 ms left, 62 seconds would have passed, which lies in the
        // range from 60 to 68.
        var waitedSeconds = (CurrentGame.MainBoardData.GetEnergyRefillIntervalMs() - remainingMs) / 1000.0;
        Assert.InRange(waitedSeconds, SecondsAfterFirstTap, SecondsAfterFirstTap + MaxSecondsOfTaps);
    }

    [Fact]
    public void SpawnersPulseOnlyWhenTheyAreReady()
    {
        // A spawner is ready if a tap would now give an item. All items differ, so that no merge hint moves them.
        string[] items =
        [
            $"{MakeupBagLevel4} dragged",
            MakeupBagLevel5,
            $"{MakeupBagLevel6} empty",
            $"{MakeupBagLevel7} jelly",
            $"{MakeupBagLevel8} bubbled",
            WoodenChest,
            $"{PinkChest} charging",
            $"{WelcomeChest} charged",
            MakeupLevel2,
        ];
        using var table = StartWithEmptyBoard();
        // Locked cells are left out. Zip stops at the shorter list, so there must be at least as
        // many unlocked cells as items; otherwise the lookup by index further down would throw.
        var cells = table
            .Board.Grid.Positions.Where(position => !position.Cell.CellEntity.IsLocked)
            .Select(position => position.Coordinate)
            .ToList();
        // " dragged" is a label for this test only and is cut off, while the other suffixes go on
        // to PutItem. ToList makes Zip run just once; without it, each pass over the controllers
        // would put the items on the board again.
        var controllers = items.Zip(cells, (item, cell) => table.PutItem(item.Replace(" dragged", ""), cell.x, cell.y)).ToList();
        // The pointer is pressed and moved but not released, so the first item stays in the hand
        // during the whole measurement.
        table.PressPointer(GetScreenPositionOfCell(cells[0]));
        table.MovePointerTo(GetScreenPositionOfCell(3.5f, 5.5f));
        // Scale changes within this second, such as those from lifting the item, are not recorded.
        table.RunFor(1);

        // One set of different scales for each item. An item at rest keeps adding the same value
        // and ends with one entry, while a pulsing item collects several.
        var scales = controllers.ConvertAll(_ => new HashSet<Vector2>());
        for (var frame = 0; frame < 240; frame++, table.RunFrames())
            foreach (var (scalesOfItem, controller) in scales.Zip(controllers))
                scalesOfItem.Add(controller.IconNode.Scale);
        var pulsingItems = items.Where((_, index) => scales[index].Count > 1);
        // The plain WoodenChest is not expected here, since a tap would start its charging and not
        // give an item. The order is that of the items array.
        Assert.Equal([MakeupBagLevel5, $"{WelcomeChest} charged"], pulsingItems);
    }

    [Fact]
    public void ASpawnerOnAFullBoardSpendsNeitherEnergyNorCapacity()
    {
        using var table = StartWithEmptyBoard();
        var spawner = table.PutItem(MakeupBagLevel4, 3, 3).Entity;
        FillBoard(table);
        // Both values are read after the board has been filled and before the taps, so that only
        // the taps can make a difference.
        var (capacity, energy) = (spawner.CurrentCapacity, table.User.Energy);
        TapItemTwice(table, 3, 3);
        Assert.Equal(capacity, spawner.CurrentCapacity);
        Assert.Equal(energy, table.User.Energy);
    }

    [Fact]
    public void AChestCanStartToOpenOnAFullBoard()
    {
        using var table = StartWithEmptyBoard();
        FillBoard(table);
        // The board stays full.
        var chest = table.PutItem(WoodenChest, 3, 5).Entity;
        TapItemTwice(table, 3, 5);
        // The state changes although no cell is free: starting to charge puts no new item on the
        // board, unlike a tap on a spawner.
        Assert.Equal(ChestState.CHARGING, chest.ChestState);
    }

    [Fact]
    public void ASpawnerGivesNothingToAPlayerWithoutEnergy()
    {
        using var table = StartWithEmptyBoard();
        var spawner = table.PutItem(MakeupBagLevel4, 3, 3).Entity;
        var capacity = spawner.CurrentCapacity;
        // Taking away the whole current amount leaves exactly zero, whatever energy the player
        // began with.
        table.User.ChangeEnergy(-table.User.Energy);
        // Prevents an energy refill during the test.
        table.User.NextEnergyUpdatesAt = DateUtils.GetCurrentUnixMilliseconds() + 60_000;
        TapItemTwice(table, 3, 3);
        Assert.Single(table.Board.Items);
        Assert.Equal(capacity, spawner.CurrentCapacity);
    }

    /// <summary>The first tap only selects the item.</summary>
    private static void TapItemTwice(BoardTestGame game, int column, int row)
    {
        game.Tap(GetScreenPositionOfCell(column, row));
        game.Tap(GetScreenPositionOfCell(column, row));
    }

    /// <summary>
    /// Uses only cells that the grid reports as free, so an item that a test has put down before
    /// keeps its place. The starting cell (3, 3) affects the order of filling but not the result.
    /// </summary>
    private static void FillBoard(BoardTestGame game)
    {
        foreach (var free in game.Board.Grid.GetFreePositionsNearestFirst(new(3, 3)))
            game.PutItem(MakeupLevel9, free.Coordinate.x, free.Coordinate.y);
    }

    /// <param name="capacity">The number of items that the spawner has before the first tap.</param>
    private static void SetCapacityAndTapUntilSpawnerIsEmpty(BoardTestGame game, ItemController spawner, int capacity)
    {
        // Set directly on the entity, so that the number of taps needed is known. A capacity of 3
        // leads to 1 + 3 + 1 = 5 taps.
        spawner.Entity.CurrentCapacity = capacity;
        const int TapThatSelects = 1,
            TapOnEmptySpawner = 1;
        // Taps without waiting until the previous item has landed.
        for (var tap = 0; tap < TapThatSelects + capacity + TapOnEmptySpawner; tap++)
            game.Tap(GetScreenPositionOfCell(spawner.Entity.BoardIndex));
        // Gives items in flight time to land and the views time to change before the caller looks
        // at them.
        game.RunFor(1);
    }

    [Fact]
    public void ASpawnerGivesNothingUntilItsBubbleIsRemoved()
    {
        using var table = StartWithEmptyBoard();
        var spawner = table.PutItem($"{MakeupBagLevel5} bubbled", 3, 3);
        var (capacity, energy) = (spawner.Entity.CurrentCapacity, table.User.Energy);
        TapItemTwice(table, 3, 3);
        Assert.Single(table.Board.Items);
        Assert.Equal(capacity, spawner.Entity.CurrentCapacity);
        Assert.Equal(energy, table.User.Energy);

        // RemoveFromSave returns an action, which is called at once to complete the removal.
        spawner.Bubble.RemoveFromSave("test")!();
        // One tap is enough here, because the taps on the bubble have already selected the item.
        table.Tap(GetScreenPositionOfCell(3, 3));
        const int SpawnerAndNewItem = 2;
        Assert.Equal(SpawnerAndNewItem, table.Board.Items.Count());
    }

    [Fact]
    public void AnUnopenedChestIsMarkedWhenAnotherChestHasOpened()
    {
        using var table = StartWithEmptyBoard();
        var (chest, nextChest) = (table.PutItem(WoodenChest, 3, 5), table.PutItem(WoodenChest, 0, 6));
        // Sets the state directly instead of tapping, so selection plays no part. One frame then
        // lets the views react.
        chest.Charging.SetChestState(ChestState.CHARGING);
        table.RunFrames(1);
        // A chest that is only charging must not bring up the mark on the other one; the mark is
        // due once that chest is open.
        Assert.Null(nextChest.Parts.Find<ItemUnopenedChestMarkView>());

        WaitUntilChestIsOpen(table, chest);
        Assert.Equal(ChestState.CHARGED, chest.Entity.ChestState);
        Assert.NotNull(nextChest.Parts.Find<ItemUnopenedChestMarkView>());
    }

    [Fact]
    public void AChestThatHasOpenedNoLongerCountsAsCharging()
    {
        using var table = StartWithEmptyBoard();
        var chest = table.PutItem(WoodenChest, 3, 5);
        chest.Charging.SetChestState(ChestState.CHARGING);
        // The count is taken from the saved board, so the saved state has to follow the chest and
        // not only the picture on the screen.
        Assert.Equal(1, ChestLock.CountChargingChests(table.Board.SavedBoard));

        WaitUntilChestIsOpen(table, chest);
        Assert.Equal(0, ChestLock.CountChargingChests(table.Board.SavedBoard));
    }

    [Fact]
    public void AnEmptiedChestVanishesButItsItemsStay()
    {
        using var table = StartWithEmptyBoard();
        var chest = table.PutItem(WoodenChest, 3, 5);
        chest.Charging.SetChestState(ChestState.CHARGING);
        WaitUntilChestIsOpen(table, chest);

        // Read after the chest has opened and before the first tap, since each item taken lowers
        // the capacity.
        var contents = (int)chest.Entity.CurrentCapacity;
        const int TapThatSelects = 1;
        for (var tap = 0; tap < TapThatSelects + contents; tap++)
            table.Tap(GetScreenPositionOfCell(3, 5));
        // After the restart, the checks see what was saved: the chest must be gone from the save
        // and its items must be in it.
        table.Restart();
        Assert.Null(table.FindItem(3, 5));
        Assert.Equal(contents, table.Board.Items.Count());
    }

    /// <summary>
    /// The chest must already be charging. The clock moves by the full charge time from now, and
    /// the short run lets the game notice it. Dividing by 1000.0 keeps fractions: 90,500 ms become
    /// 90.5 seconds, where whole numbers would stop half a second too early.
    /// </summary>
    private static void WaitUntilChestIsOpen(BoardTestGame game, ItemController chest)
    {
        game.ShiftClock(chest.Data.GetChargeTimeMs() / 1000.0);
        game.RunFor(0.3f);
    }

    /// <summary>
    /// A negative value restarts the game before the chest is due. For a chest that needs 1,800
    /// seconds, -60 gives a restart 1,740 seconds later. The chest returned is the one found after
    /// the restart.
    /// </summary>
    private static ItemController RestartNearChestOpeningTime(BoardTestGame game, int secondsAfterOpeningTime)
    {
        var chest = game.PutItem(WoodenChest, 3, 5);
        chest.Charging.SetChestState(ChestState.CHARGING);
        game.Restart(chest.Data.GetChargeTimeMs() / 1000.0 + secondsAfterOpeningTime);
        return game.FindItem(3, 5)!;
    }

    [Fact]
    public void AChestOpensEvenWhileTheGameIsClosed()
    {
        using var table = StartWithEmptyBoard();
        var chest = RestartNearChestOpeningTime(table, secondsAfterOpeningTime: 1);
        Assert.Equal(ChestState.CHARGED, chest.Entity.ChestState);
        Assert.NotNull(chest.Parts.Find<ItemOpenedChestRaysView>());
    }

    [Fact]
    public void AChestIsStillClosedAfterARestartBeforeItsOpeningTime()
    {
        using var table = StartWithEmptyBoard();
        var chest = RestartNearChestOpeningTime(table, secondsAfterOpeningTime: -60);
        Assert.Equal(ChestState.CHARGING, chest.Entity.ChestState);
        Assert.Null(chest.Parts.Find<ItemOpenedChestRaysView>());
    }

    [Theory]
    [InlineData(PartyBag)]
    [InlineData(ToyParcel)]
    [InlineData($"{TaskSupportChest} charged")]
    public void ABoxVanishesWithASoundWhenItsLastItemIsTaken(string box)
    {
        using var table = StartWithEmptyBoard(playerLevel: 12);
        var item = table.PutItem(box, 3, 5);
        // This tap only selects the box.
        table.Tap(GetScreenPositionOfCell(3, 5));
        // Stops with one item left, so that the last tap can be watched on its own. Each tap must
        // give an item, or the loop would not end.
        while (item.Entity.CurrentCapacity > 1)
            table.Tap(GetScreenPositionOfCell(3, 5));
        // The result is dropped on purpose: the call clears the sounds of the earlier taps, so the
        // check below hears only the last one.
        table.GetSoundsSinceLastCall();
        table.Tap(GetScreenPositionOfCell(3, 5));

        Assert.Null(table.FindItem(3, 5));
        Assert.Contains("PerishableSpawnerDestroy", table.GetSoundsSinceLastCall());
    }

    /// <summary>Some items in a box can't be obtained in any other way.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void ABoxOnTheBoardKeepsItsItemsWhenTheConfigChanges(int itemsTakenBefore)
    {
        using var table = StartWithEmptyBoard();
        // Listed in sorted order, because the items on the board are sorted before the comparison.
        string[] itemsOfBuiltInConfig = [TokenPouchLevel1, VendingMachineLevel1];
        table.PutItem(SnackDiscoveryBox, 3, 5);
        // This tap only selects the box.
        table.Tap(GetScreenPositionOfCell(3, 5));
        for (var tap = 0; tap < itemsTakenBefore; tap++)
            table.Tap(GetScreenPositionOfCell(3, 5));

        // The new config has another order and one more item.
        PublishItemsOfNewBoxes(VendingMachineLevel1, TokenPouchLevel1, EnergyLevel3);
        table.Restart();
        // One tap to select and three to take items would empty even the new box with its three
        // items, so a wrongly added third item would show up.
        const int MoreTapsThanItems = 4;
        for (var tap = 0; tap < MoreTapsThanItems; tap++)
            table.Tap(GetScreenPositionOfCell(3, 5));

        // The whole board is compared, so the box itself must be gone too, and each of its items
        // must be there exactly once.
        Assert.Equal(itemsOfBuiltInConfig, table.Board.Items.Select(item => $"{item.Entity}").Order());

        void PublishItemsOfNewBoxes(params string[] newItems)
        {
            // Changes a copy, so that the built-in config stays as it is for other code that reads
            // it.
            var chests = (JObject)RemoteFeatures.Chests.BuiltInJson.DeepClone();
            var box = chests.SelectToken($"PerishableConfigs[?(@.SetIDLevel == '{SnackDiscoveryBox}')]")!;
            // Capacity and SpawnedItems have to agree: three new items give a capacity of 3.
            box["Capacity"] = newItems.Length;
            box["SpawnedItems"] = new JArray(newItems.Select(item => new JObject { ["SetIDLevel"] = item }));
            table.StartFakeOnlineServices().PublishRemoteFeature(RemoteFeatures.Chests.Key, chests);
        }
    }

    [Fact]
    public void RemovingOtherItemsDoesNotChangeTheCountOfChargingChests()
    {
        using var table = StartWithEmptyBoard();
        var chest = table.PutItem(WoodenChest, 3, 5);
        chest.Charging.SetChestState(ChestState.CHARGING);
        var otherItem = table.PutItem(MakeupLevel1, 0, 5);
        table.Board.Placer.RemoveItemsWhere(item => item == otherItem);

        Assert.Equal([chest], table.Board.Items);
        Assert.Equal(1, ChestLock.CountChargingChests(table.Board.SavedBoard));
    }

    [Fact]
    public void AnAutoSpawnerFillsOnlyTheCellsBesideItAndCostsNoEnergy()
    {
        using var table = StartWithEmptyBoard();
        // In this corner, the spawner has only three neighboring cells.
        Coordinate corner = new(0, 6);
        // The order counts, as the comparison below expects the items in the sequence in which the
        // board lists them.
        Coordinate[] cellsBeside = [new(0, 5), new(1, 5), new(1, 6)];
        var spawner = table.PutItem(CoffeeMachineLevel6, corner.x, corner.y);
        spawner.Charging.SkipCharging();
        // Read once the spawner is ready but before any frame is played, so that all three spawned
        // items are counted.
        var (capacity, energy) = (spawner.Entity.CurrentCapacity, table.User.Energy);
        table.RunFor(2);

        Assert.Equal(cellsBeside, table.Board.Items.Where(item => item != spawner).Select(item => item.Entity.BoardIndex));
        Assert.Same(spawner, table.FindItem(corner.x, corner.y));
        Assert.Equal(capacity - cellsBeside.Length, spawner.Entity.CurrentCapacity);
        Assert.Equal(energy, table.User.Energy);
    }

    [Fact]
    public void ACurrencyItemIsCollectedOnlyOnceEvenIfItIsTappedAgain()
    {
        using var table = StartWithEmptyBoard();
        var value = ((CollectableBoardItem)table.PutItem(GemLevel3, 3, 5).Data).GetRewardAmount();
        var gems = table.User.Gem;
        // The third tap hits the cell right after the item was collected. With 10 gems and an item
        // worth 5, the result must be 15 and not 20.
        const int TapThatSelects = 1,
            TapThatCollects = 1,
            FurtherTaps = 1;
        for (var tap = 0; tap < TapThatSelects + TapThatCollects + FurtherTaps; tap++)
            table.Tap(GetScreenPositionOfCell(3, 5));

        Assert.Null(table.FindItem(3, 5));
        Assert.Equal(gems + value, table.User.Gem);
    }
}
