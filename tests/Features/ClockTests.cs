namespace Tests.FeaturesTests;

public sealed class ClockTests
{
    /// <summary>At home and over the board, on a day with all that has an end.</summary>
    [Fact]
    public void NoCountdownStandsStill()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.ArriveForTour("home");
        // Its clock begins when she first sees it.
        game.Master.BoardEntity.GetShopEntity().DisableStarterPack();
        game.RunFor(0.1f);
        Watch(atLeast: 5);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.ListenFor(() => false);
        Watch(atLeast: 2);

        void Watch(int atLeast)
        {
            var clocks = Node
                .Root.GetComponentsInChildren<Label>(activeOnly: true)
                .Where(label => Sight.IsClock(label.Text))
                .Select(label => (Label: label, Before: label.Text))
                .ToList();
            Assert.True(clocks.Count >= atLeast, $"{clocks.Count} clocks");
            // Those that show days change with the hour.
            Device.AdvanceVirtualTime(3700);
            game.RunFor(1.5f);
            Assert.All(clocks.Where(clock => !clock.Label.IsDestroyed), clock =>
                Assert.True(clock.Label.Text != clock.Before, $"{clock.Label.Node.Path} still says {clock.Before}")
            );
        }
    }
}
