/*
 * Samples one spline through four knots at evenly spaced progress values and checks the shape from
 * those points: it meets the knots, stops at the last one, moves at a nearly steady pace and
 * reports directions that fit the path.
 */
namespace Tests.EngineTests;

public sealed class SplineTests
{
    private static readonly Vector2[] Knots = [new(0, 0), new(100, 40), new(110, 60), new(-300, 200)];

    private readonly Spline _spline = new(Knots);

    /// <summary>
    /// Dividing by 1000 covers progress 0 to 1 with both ends, so the 1001 positions enclose 1000
    /// steps.
    /// </summary>
    private List<Vector2> SampledPositions => [.. Enumerable.Range(0, 1001).Select(i => _spline.GetPositionAtProgress(i / 1000f))];

    [Fact]
    public void ASplinePassesThroughItsKnots()
    {
        var positions = SampledPositions;
        // The straight lines between the knots add up to about 563, so steps are over half a unit
        // long and a sample can miss a knot slightly.
        Assert.All(Knots, knot => Assert.True(positions.Min(position => Vector2.Distance(position, knot)) < 1));
    }

    [Fact]
    public void APositionBeyondTheEndOfASplineIsItsLastKnot()
    {
        const float ProgressAtEnd = 1;
        Assert.Equal(Knots[^1], _spline.GetPositionAtProgress(ProgressAtEnd + 1));
    }

    [Fact]
    public void EqualStepsOnASplineHaveNearlyEqualLengths()
    {
        var positions = SampledPositions;
        var stepLengths = positions.Zip(positions.Skip(1), Vector2.Distance).ToList();
        var averageLength = _spline.Length / 1000;
        Assert.InRange(stepLengths.Min(), averageLength * 0.8f, averageLength * 1.01f);
    }

    [Fact]
    public void TheDirectionOfASplinePointsFromThePreviousToTheNextPosition()
    {
        var positions = SampledPositions;
        for (var i = 1; i < 1000; i++)
        {
            var expectedDirection = Vector2.Normalize(positions[i + 1] - positions[i - 1]);
            // The dot product of two equal directions is 1.
            Assert.InRange(Vector2.Dot(_spline.GetDirectionAtProgress(i / 1000f), expectedDirection), 0.98f, 1.001f);
        }
    }
}
