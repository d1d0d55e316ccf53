/*
 * Checks the arithmetic, indexer and saved form of `Coordinate`, mostly with different values for
 * x and y so that swapped axes are noticed.
 */
namespace RulesTests;

public sealed class CoordinateTests
{
    [Fact]
    public void MinAndMaxOfCoordinatesCompareEachAxis()
    {
        // Neither coordinate is smaller on both axes, so each result has to take one axis from
        // each of them.
        var (first, second) = (new Coordinate(2, 5), new Coordinate(4, 3));
        Assert.Equal(new Coordinate(2, 3), Coordinate.Min(first, second));
        Assert.Equal(new Coordinate(4, 5), Coordinate.Max(first, second));
    }

    [Fact]
    public void TheIndexes0And1OfACoordinateAreXAndY()
    {
        var cell = new Coordinate(2, 5);
        cell[0] = 7;
        cell[1] = 6;
        Assert.Equal(new Coordinate(7, 6), cell);
        Assert.Equal(7, cell[0]);
        Assert.Equal(6, cell[1]);
    }

    [Fact]
    public void ScalingACoordinateMultipliesEachAxis()
    {
        var cell = new Coordinate(7, 6);
        cell.Scale(new Coordinate(4, 3));
        Assert.Equal(new Coordinate(7 * 4, 6 * 3), cell);
    }

    [Fact]
    public void SettingACoordinateReplacesBothAxes()
    {
        var cell = new Coordinate(2, 5);
        cell.Set(1, 9);
        Assert.Equal(new Coordinate(1, 9), cell);
    }

    /// <summary>
    /// 7 / 2 gives 3 and -7 / 2 gives -3, whereas rounding down would give -4.
    /// </summary>
    [Fact]
    public void DividingACoordinateRoundsTowardsZero() => Assert.Equal(new Coordinate(3, -3), new Coordinate(7, -7) / 2);

    /// <summary>
    /// Dividing integers by zero would normally throw, so callers can rely on getting (0, 0)
    /// instead.
    /// </summary>
    [Fact]
    public void DividingACoordinateByZeroGivesZero() => Assert.Equal(Coordinate.zero, new Coordinate(5, 5) / 0);

    [Fact]
    public void CoordinatesAreReadAsTheyWereSaved()
    {
        Assert.Equal(new Coordinate(2, 3), JsonUtils.Deserialize<Coordinate>(JsonUtils.SerializeWithRetries(new Coordinate(2, 3))));
    }
}
