namespace Tests.EngineTests;

public sealed class SplineTests
{
    [Fact]
    public void ASplinePassesItsKnotsAtConstantSpeedAndItsDirectionFollowsIt()
    {
        Vector2[] knots = [new(0, 0), new(100, 40), new(110, 60), new(-300, 200)];
        var spline = new Spline(knots);
        var positions = Enumerable.Range(0, 1001).Select(i => spline.GetPosition(i / 1000f)).ToList();
        Assert.All(knots, knot => Assert.True(positions.Min(position => Vector2.Distance(position, knot)) < 1));
        var steps = positions.Zip(positions.Skip(1), Vector2.Distance).ToList();
        Assert.InRange(steps.Min(), spline.Length / 1000 * 0.8f, spline.Length / 1000 * 1.01f);
        Assert.Equal(knots[^1], spline.GetPosition(2));

        for (var i = 1; i < 1000; i++)
            Assert.InRange(
                Vector2.Dot(spline.GetDirection(i / 1000f), Vector2.Normalize(positions[i + 1] - positions[i - 1])),
                0.98f,
                1.001f
            );
    }
}
