namespace Tests.EngineTests;

public sealed class SplineTests
{
    [Fact]
    public void ItPassesItsKnotsAndEqualSharesAreEquallyLong()
    {
        Vector2[] knots = [new(0, 0), new(100, 40), new(110, 60), new(-300, 200)];
        var way = new Spline(knots);
        var places = Enumerable.Range(0, 1001).Select(i => way.GetPosition(i / 1000f)).ToList();
        Assert.All(knots, knot => Assert.True(places.Min(place => Vector2.Distance(place, knot)) < 1));
        var steps = places.Zip(places.Skip(1), Vector2.Distance).ToList();
        Assert.InRange(steps.Min(), way.Length / 1000 * 0.8f, way.Length / 1000 * 1.01f);
        Assert.Equal(knots[^1], way.GetPosition(2));
        // Whoever follows it looks ahead.
        for (var i = 1; i < 1000; i++)
            Assert.InRange(Vector2.Dot(way.GetDirection(i / 1000f), Vector2.Normalize(places[i + 1] - places[i - 1])), 0.98f, 1.001f);
    }
}
