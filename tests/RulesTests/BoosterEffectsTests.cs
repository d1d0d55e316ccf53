/*
 * Checks the boosters that raise an item by a level or split it into pieces one level lower.
 * Effects act directly on board positions, so the tests compare both the return value and the item
 * left in the cell. The last test covers the step before a split, the search for items that can be
 * chosen.
 */
namespace RulesTests;

public sealed class BoosterEffectsTests : RulesTestBase
{
    private static BoosterEffects Effects => new(Board);

    [Theory]
    [InlineData("11_1", "11_2")]
    [InlineData("10_3", "10_4")]
    [InlineData("11_9", "11_9")] // The highest level.
    public void TheWandRaisesAnItemByOneLevel(string item, string raisedItem)
    {
        var position = PutItemOnBoard(item);
        // The result must be false exactly when the item stays the same.
        Assert.Equal(item != raisedItem, Effects.TryRaiseLevel(position));
        Assert.Equal(raisedItem, $"{position.Item}");
    }

    [Theory]
    [InlineData("11_5", 2, 5, 2)]
    [InlineData("11_5", 3, 5, 3)]
    [InlineData("11_5", 3, 2, 3)]
    [InlineData("11_5", 3, 1, 0)]
    [InlineData("11_1", 3, 5, 0)]
    public void TheScissorsSplitAnItemIfThereIsRoomForAllPieces(string item, int configuredPieces, int freeCells, int expectedPieces)
    {
        CurrentGame.Balance.BoostersConfig.AxeSplitCount = configuredPieces;
        var position = PutItemOnBoard(item);
        var free = Player.Positions.FindAll(saved => saved.Item == null).Take(freeCells).ToList();
        // Null means that no split took place and counts as zero pieces here. One piece stays in
        // the item's own cell, so three pieces need two free cells, and with one free cell nothing
        // is split.
        var pieces = Effects.Split(position, free) ?? [];
        Assert.Equal(expectedPieces, pieces.Count);
        Assert.All(pieces, piece => Assert.Equal("11_4", $"{piece.Item}"));
        Assert.Equal(expectedPieces == 0 ? item : "11_4", $"{position.Item}");
    }

    [Theory]
    [InlineData(2, 1, true)]
    [InlineData(2, 0, false)]
    [InlineData(3, 1, false)]
    [InlineData(4, 2, true)] // The scissors make at most three pieces,
    [InlineData(1, 0, false)] // and at least two.
    public void TheScissorsOfferItemsIfThereIsRoomForAllPieces(int configuredPieces, int freeCells, bool areItemsOffered)
    {
        CurrentGame.Balance.BoostersConfig.AxeSplitCount = configuredPieces;
        // A locked cell could distort the number of usable cells, so all are opened before the
        // board is filled up to `freeCells`.
        foreach (var position in Player.Positions)
            position.Cell.IsLocked = false;
        PutItemsOnBoard(Enumerable.Repeat("11_5", Player.Positions.Count - freeCells));
        Assert.Equal(areItemsOffered, new SplitItemBoosterData().FindTargetPositions(Player, Board, out _) != null);
    }
}
