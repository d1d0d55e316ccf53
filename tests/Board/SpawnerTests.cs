using Newtonsoft.Json.Linq;
using static Tests.BoardTests.Table;

namespace Tests.BoardTests;

public class SpawnerTests
{
    [Fact]
    public void ASpawnerTappedEmptyShowsItsClockAndIsFullAfterTimeAway()
    {
        using var table = Empty();
        var spawner = table.PutItem("10_4", 3, 3);
        var (energy, full) = (table.User.Energy, spawner.Entity.CurrentCapacity);
        spawner.Entity.CurrentCapacity = 3;

        // The first tap only selects, the last finds it empty; no tap waits for the item before it to land.
        for (var tap = 0; tap < 5; tap++)
            table.Tap(At(3, 3));
        table.RunFor(1);
        Assert.Equal(4, table.Board.Items.Count());
        Assert.Equal(energy - 3, table.User.Energy);
        Assert.Equal(SpawnerState.NO_CAPACITY, spawner.Entity.SpawnerState);
        Assert.NotNull(spawner.CountdownView);
        Assert.Null(spawner.SpawnerEnergyView);

        table.Return(secondsLater: 3600);
        spawner = table.FindItem(3, 3)!;
        Assert.Equal(full, spawner.Entity.CurrentCapacity);
        Assert.Null(spawner.CountdownView);
    }

    [Fact]
    public void ANewThingCanBeTakenAsSoonAsItTouchesDown()
    {
        using var table = Empty();
        var spawner = table.PutItem("10_4", 3, 4);
        table.Tap(At(3, 4));
        table.Tap(At(3, 4));
        table.RunFor(0.45f);
        var thing = table.Board.Items.Single(item => item != spawner);
        table.Drop(At(thing.Entity.BoardIndex), At(6, 6));
        Assert.Same(thing, table.FindItem(6, 6));
        table.AssertRecordMatchesBoard();
    }

    [Fact]
    public void TheWaitForEnergyBeginsAsAFullPurseIsBrokenAndNoTapDelaysIt()
    {
        using var table = Empty();
        table.PutItem("10_4", 3, 3);
        table.User.ChangeEnergy(CurrentGame.MainBoardData!.GetMaxEnergy() - table.User.Energy);
        table.Tap(At(3, 3));
        table.ShiftClock(300);
        table.Tap(At(3, 3));
        table.RunFor(0.5f);
        table.ShiftClock(60);
        for (var tap = 0; tap < 3; tap++)
        {
            table.Tap(At(3, 3));
            table.RunFor(0.5f);
        }
        var wait = CurrentGame.MainBoardData.GetEnergyRefillIntervalMs();
        Assert.Equal(CurrentGame.MainBoardData.GetMaxEnergy() - 4, table.User.Energy);
        Assert.InRange(table.User.NextEnergyUpdatesAt - DateUtils.GetCurrentMilliseconds(), wait - 68_000, wait - 60_000);
    }

    /// <summary>It pulses, and so tells that a tap brings something.</summary>
    [Fact]
    public void OnlyASpawnerThatHasSomethingToGiveInvitesATap()
    {
        // No two of them can be merged.
        string[] kinds =
        [
            "10_4 held",
            "10_5",
            "10_6 empty",
            "10_7 jelly",
            "10_8 bubbled",
            "111_1",
            "170_1 charging",
            "112_1 charged",
            "11_2",
        ];
        using var table = Empty();
        var cells = table
            .Board.Positions.Where(position => !position.Cell.CellEntity.IsLocked)
            .Select(position => position.Coordinate)
            .ToList();
        var items = kinds.Zip(cells, (kind, cell) => table.PutItem(kind.Replace(" held", ""), cell.x, cell.y)).ToList();
        table.Press(At(cells[0]));
        table.MoveTo(At(3.5f, 5.5f));
        table.RunFor(1);
        var sizes = items.ConvertAll(_ => new HashSet<Vector2>());
        for (var frame = 0; frame < 240; frame++, table.RunFrames())
            foreach (var (seen, item) in sizes.Zip(items))
                seen.Add(item.IconNode.Scale);
        Assert.Equal(["10_5", "112_1 charged"], kinds.Where((_, i) => sizes[i].Count > 1));
    }

    [Fact]
    public void WithoutEnergyOrRoomNothingIsSpent()
    {
        using var table = Empty();
        var spawner = table.PutItem("10_4", 3, 3).Entity;
        foreach (var cell in table.Board.GetFreeCoordinatesByDistance(spawner.BoardIndex))
            table.PutItem("11_9", cell.x, cell.y);
        var before = (spawner.CurrentCapacity, table.User.Energy);
        table.Tap(At(3, 3));
        table.Tap(At(3, 3));
        Assert.Equal(before, (spawner.CurrentCapacity, table.User.Energy));

        // A chest needs no room to begin with.
        var chest = table.PutItem("111_1", 3, 5).Entity;
        table.Tap(At(3, 5));
        table.Tap(At(3, 5));
        Assert.Equal(ChestState.CHARGING, chest.ChestState);

        table.Board.DestroyItemAt(new Coordinate(3, 4));
        table.User.ChangeEnergy(-table.User.Energy);
        table.User.NextEnergyUpdatesAt = DateUtils.GetCurrentMilliseconds() + 60_000;
        table.Tap(At(3, 3));
        Assert.Null(table.FindItem(3, 4));
        Assert.Equal(before.CurrentCapacity, spawner.CurrentCapacity);
    }

    [Fact]
    public void ASpawnerGivesNothingUntilItsBubbleIsGone()
    {
        using var table = Empty();
        var spawner = table.PutItem("10_5 bubbled", 3, 3);
        var before = (spawner.Entity.CurrentCapacity, table.User.Energy);
        table.Tap(At(3, 3));
        table.Tap(At(3, 3));
        Assert.Single(table.Board.Items);
        Assert.Equal(before, (spawner.Entity.CurrentCapacity, table.User.Energy));

        spawner.RemoveBubble("test");
        table.Tap(At(3, 3));
        Assert.Equal(2, table.Board.Items.Count());
    }

    [Fact]
    public void AChestOpensByTimeAndOnceEmptiedStaysGone()
    {
        using var table = Empty();
        var (chest, other) = (table.PutItem("111_1", 3, 5), table.PutItem("111_1", 0, 6));
        chest.SetChestState(ChestState.CHARGING);
        table.Board.UpdateUnopenedChestMarks();
        Assert.Null(other.UnopenedChestView);

        table.ShiftClock(chest.Data.GetChargeTimeMs() / 1000.0);
        table.RunFor(0.3f);
        Assert.Equal((ChestState.CHARGED, 0), (chest.Entity.ChestState, table.Board.ChargingChestCount));
        Assert.NotNull(other.UnopenedChestView);

        var contents = (int)chest.Entity.CurrentCapacity;
        for (var tap = 0; tap <= contents; tap++)
            table.Tap(At(3, 5));
        table.Return();
        Assert.Null(table.FindItem(3, 5));
        Assert.Equal(contents + 1, table.Board.Items.Count());
    }

    [Theory]
    [InlineData(-60, ChestState.CHARGING)]
    [InlineData(1, ChestState.CHARGED)]
    public void AChestOpensAlsoWhileTheGameIsShut(int secondsBeyond, ChestState expected)
    {
        using var table = Empty();
        var chest = table.PutItem("111_1", 3, 5);
        chest.SetChestState(ChestState.CHARGING);
        table.Return(chest.Data.GetChargeTimeMs() / 1000.0 + secondsBeyond);
        Assert.Equal(expected, table.FindItem(3, 5)!.Entity.ChestState);
        Assert.Equal(expected == ChestState.CHARGED, table.FindItem(3, 5)!.OpenChestRaysView != null);
    }

    [Theory]
    [InlineData("3000_1")]
    [InlineData("104_1")]
    [InlineData("500_1 charged")]
    public void WhatIsUsedUpGoesWithABurst(string box)
    {
        using var table = Empty(level: 12);
        var item = table.PutItem(box, 3, 5);
        table.Tap(At(3, 5));
        while (item.Entity.CurrentCapacity > 1)
            table.Tap(At(3, 5));
        table.TakePlayedSounds();
        table.Tap(At(3, 5));

        Assert.Null(table.FindItem(3, 5));
        Assert.Contains("PerishableSpawnerDestroy", table.TakePlayedSounds());
    }

    /// <summary>Some of it comes from nowhere else.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void ABoxGivesAllThatItCameWithThoughTheNextHoldsOtherThings(int taken)
    {
        using var table = Empty();
        table.PutItem("206_1", 3, 5);
        table.Tap(At(3, 5));
        for (var tap = 0; tap < taken; tap++)
            table.Tap(At(3, 5));

        var chests = (JObject)RemoteFeatures.Chests.BuiltInJson.DeepClone();
        var box = chests.SelectToken("PerishableConfigs[?(@.SetIDLevel == '206_1')]")!;
        box["Capacity"] = 3;
        box["SpawnedItems"] = new JArray(((string[])["95_1", "90_1", "61_3"]).Select(item => new JObject { ["SetIDLevel"] = item }));
        table.StartFakeServices().PublishFeature(RemoteFeatures.Chests.Key, chests);
        table.Return();
        for (var tap = 0; tap < 4; tap++)
            table.Tap(At(3, 5));
        Assert.Equal(["90_1", "95_1"], table.Board.Items.Select(item => $"{item.Entity}").Order());
    }

    [Fact]
    public void ClearingSomeItemsKeepsTheCountOfChargingChests()
    {
        using var table = Empty();
        var chest = table.PutItem("111_1", 3, 5);
        chest.SetChestState(ChestState.CHARGING);
        table.PutItem("11_1", 0, 5);
        table.Board.DestroyItems(item => item.Entity.SetID == 11);

        Assert.Equal([chest], table.Board.Items);
        Assert.Equal(1, table.Board.ChargingChestCount);
    }

    [Fact]
    public void AnAutoSpawnerFillsOnlyItsNeighbours()
    {
        using var table = Empty();
        var spawner = table.PutItem("50_6", 0, 6);
        spawner.SkipCharging();
        var (capacity, energy) = (spawner.Entity.CurrentCapacity, table.User.Energy);
        table.RunFor(2);

        Assert.Equal([new(0, 5), new(0, 6), new(1, 5), new Coordinate(1, 6)], table.Board.Items.Select(item => item.Entity.BoardIndex));
        Assert.Equal((capacity - 3, energy), (spawner.Entity.CurrentCapacity, table.User.Energy));
    }

    [Fact]
    public void ASecondTapCollectsACurrencyOnce()
    {
        using var table = Empty();
        var worth = ((BoardItemCollectable)table.PutItem("62_3", 3, 5).Data).GetRewardAmount();
        var gems = table.User.Gem;
        for (var tap = 0; tap < 3; tap++)
            table.Tap(At(3, 5));

        Assert.Null(table.FindItem(3, 5));
        Assert.Equal(gems + worth, table.User.Gem);
    }
}
