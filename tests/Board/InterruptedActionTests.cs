/*
 * Makes one part of an action fail by setting an animation, a figure or a config entry to null,
 * then checks that items, boosters and energy are still right. ExpectedErrorText names the error
 * that the test provokes, and LoggedExpectedErrors shows that it really occurred. The null is set
 * only after the board is prepared, so the preparation itself is not disturbed.
 */
using static Tests.BoardTests.BoardTestGame;
using static Tests.ItemCodes;

namespace Tests.BoardTests;

/// <summary>An error in an animation must cost the player nothing, because the save has already changed.</summary>
public class InterruptedActionTests
{
    [Fact]
    public void AMergeWhoseAnimationFailsLeavesTheMergedItem()
    {
        using var table = StartWithEmptyBoard();
        table.PutItem(MakeupLevel1, 1, 5);
        table.PutItem(MakeupLevel1, 2, 5);
        table.Board.MergedItemAppearAnimation = null!;
        table.ExpectedErrorText = nameof(NullReferenceException);

        table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));

        // Assert.Single also fails if both originals are left or if nothing is.
        Assert.Equal(MakeupLevel2, $"{Assert.Single(table.Board.Items).Entity.ToItemInfo()}");
        table.AssertSaveMatchesBoard();
    }

    [Fact]
    public void AnItemThatCannotBeLoweredAfterADragStillMerges()
    {
        using var table = StartWithEmptyBoard();
        table.PutItem(MakeupLevel1, 1, 5).DragScaleDownAnimation = null!;
        table.PutItem(MakeupLevel1, 2, 5);
        table.ExpectedErrorText = nameof(NullReferenceException);

        table.DragAndDrop(GetScreenPositionOfCell(1, 5), GetScreenPositionOfCell(2, 5));

        // Without this check the test would also pass if the broken animation were never played.
        Assert.NotEmpty(table.LoggedExpectedErrors);
        Assert.Equal(MakeupLevel2, $"{Assert.Single(table.Board.Items).Entity.ToItemInfo()}");
    }

    [Fact]
    public void ABoosterWhoseFlightFailsIsNotSpentAndCanBeUsedAgain()
    {
        const int Wands = 1;
        using var table = StartWithEmptyBoard(8);
        table.SetPlayerLevelAndBoosters(8, Wands);
        table.Restart();
        // The restarted board has items of its own, and the checks below expect exactly one.
        table.Board.Placer.RemoveItemsWhere(_ => true);
        table.PutItem(MakeupLevel5, 1, 5);
        table.RunFor(1);
        var script = new GameScriptRunner(table, TextWriter.Null);
        const string UseWand = "tap Wand/Button; step 1; tap 1,5; step 3";
        var tool = Node
            .Root.GetComponentsInChildren<BoosterButton>()
            .Find(button => button.BoosterData is RaiseLevelBoosterData)!
            .BoosterTool;
        // Kept so that the second run can use the same tool with its figure back in place.
        var figure = tool.Figure;
        tool.Figure = null!;
        table.ExpectedErrorText = nameof(NullReferenceException);
        script.RunCommands(UseWand);
        Assert.NotEmpty(table.LoggedExpectedErrors);
        // Still level 5, so the failed flight did not raise the item.
        Assert.Equal(5, Assert.Single(table.Board.Items).Entity.Level);

        tool.Figure = figure;
        script.RunCommands(UseWand);
        // There was only one wand. Reaching level 6 now proves that the failed attempt did not use
        // it up.
        Assert.Equal(6, Assert.Single(table.Board.Items).Entity.Level);
    }

    /// <summary>In each of these actions, items fly to their cells. The flights fail.</summary>
    [Theory]
    [InlineData("won item", 2, "tap RewardsAreaController/Button; step 2")]
    [InlineData("undone sale", 1, "tap 1,5; step 1; tap SellButtonController; step 1; tap UndoButton; step 1")]
    [InlineData(
        "item out of the inventory",
        1,
        "drag 1,5 InventoryButton; step 2; tap InventoryButton; step 1; tap Slot0; key Escape; step 1"
    )]
    [InlineData("scissors", 2, "tap Scissors/Button; step 1; tap 1,5; step 3")]
    [InlineData("wand", 1, "tap Wand/Button; step 1; tap 1,5; step 3")]
    public void AnItemWhoseFlightFailsIsOnItsCell(string action, int expectedItemCount, string script)
    {
        using var table = StartWithEmptyBoard(8);
        table.SetPlayerLevelAndBoosters(8, 2);
        table.Restart();
        table.Board.Placer.RemoveItemsWhere(_ => true);
        // Rewards that the player already has would be tapped instead of the one under test, or
        // would remain in ActiveRewards at the end.
        table.User.RemoveAllWonItems();
        table.PutItem(MakeupLevel5, 1, 5);
        // This case adds a second item to the one on 1,5, hence its expected count of 2.
        if (action == "won item")
            table.User.AddWonItem(HairSetId, 2, "test");
        EventRaiser.RequestRewardsAreaUpdate();
        table.RunFor(1);
        // Set just before the script runs, so that only the flights of the tested action fail.
        table.Board.SpawnFlightAnimation = null!;
        table.ExpectedErrorText = nameof(NullReferenceException);

        new GameScriptRunner(table, TextWriter.Null).RunCommands(script);

        Assert.NotEmpty(table.LoggedExpectedErrors);
        // The config decides between two and three pieces of a split item.
        Assert.InRange(table.Board.Items.Count(), expectedItemCount, action == "scissors" ? 3 : expectedItemCount);
        // The item must be on the board only. If it were still among the rewards or in the
        // inventory, the player would have it twice.
        Assert.Empty(table.User.ActiveRewards);
        Assert.Empty(table.Board.SavedBoard.Inventory.InventoryItems);
        table.AssertSaveMatchesBoard();
    }

    [Fact]
    public void ASpawnerThatCannotPickAnItemCostsNoEnergy()
    {
        using var table = StartWithEmptyBoard(8);
        var spawner = table.PutItem(MakeupBagLevel5, 3, 5);
        // Energy and capacity are read after this tap, so whatever it changes does not count.
        table.Tap("3,5");
        var (energy, capacity) = (table.User.Energy, spawner.Entity.CurrentCapacity);
        // All tests share the config.
        var config = ((RechargingSpawnerBoardItem)spawner.Data).Config;
        var spawnedItems = config.SpawnedItems;
        // The only entry to pick from is null, so the next tap cannot produce an item.
        config.SpawnedItems = [null!];
        table.ExpectedErrorText = "Exception";
        try
        {
            table.Tap("3,5");
            table.RunFor(1);
        }
        finally
        {
            // Runs even if the tap throws. Otherwise later tests would get the null entry from the
            // shared config.
            config.SpawnedItems = spawnedItems;
        }

        // The one item left is the spawner itself.
        Assert.Single(table.Board.Items);
        Assert.Equal((energy, capacity), (table.User.Energy, spawner.Entity.CurrentCapacity));
    }
}
