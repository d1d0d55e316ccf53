/*
 * Checks a spline through four knots by sampling it at 1001 evenly spaced values of progress from
 * 0 to 1. The tests compare these samples with the knots, with each other and with the length and
 * direction that the spline reports.
 */
namespace Tests.EngineTests;

public sealed class SplineTests
{
    /// <summary>
    /// The path turns back sharply after the third knot, which makes equal steps and smooth
    /// directions harder to keep.
    /// </summary>
    private static readonly Vector2[] Knots = [new(0, 0), new(100, 40), new(110, 60), new(-300, 200)];

    private const int StepCount = 1000;

    private readonly Spline _spline = new(Knots);

    /// <summary>All steps have the same length along the path.</summary>
    private List<Vector2> PositionsAfterSteps =>
        [.. Enumerable.Range(0, StepCount + 1).Select(i => _spline.GetPositionAtProgress((float)i / StepCount))];

    [Fact]
    public void ASplinePassesThroughItsKnots()
    {
        var positions = PositionsAfterSteps;
        // The straight lines between the knots add up to about 563 units, so a step is at least
        // about 0.56 long. A knot usually falls between two samples, hence the tolerance.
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
        var positions = PositionsAfterSteps;
        // Each position is paired with the next one, which gives 1000 lengths for 1001 positions.
        var stepLengths = positions.Zip(positions.Skip(1), Vector2.Distance).ToList();
        var averageLength = _spline.Length / StepCount;
        // Around a sharp bend, the straight distance is shorter.
        Assert.InRange(stepLengths.Min(), averageLength * 0.8f, averageLength * 1.01f);
    }

    [Fact]
    public void TheDirectionOfASplinePointsFromThePreviousToTheNextPosition()
    {
        var positions = PositionsAfterSteps;
        // The first and the last position are left out because they lack a neighbor on one side.
        for (var i = 1; i < StepCount; i++)
        {
            // Both vectors need a length of 1 for the dot product to be the cosine of their angle.
            // The lower limit of 0.98 allows about 11 degrees.
            var expectedDirection = Vector2.Normalize(positions[i + 1] - positions[i - 1]);
            // The dot product of two equal directions is 1.
            Assert.InRange(Vector2.Dot(_spline.GetDirectionAtProgress((float)i / StepCount), expectedDirection), 0.98f, 1.001f);
        }
    }
}
