namespace Tests.FeaturesTests;

public sealed class CountdownTests
{
    /// <summary>On a Sunday, many features show a countdown.</summary>
    [Fact]
    public void EveryVisibleCountdownCountsDown()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartWithAllFeaturesAndGetPopups("home");
        // The countdown of the starter pack starts when the player first sees the offer.
        game.GameRoot.PlayerSave.GetShopEntity().DisableStarterPack();
        game.RunFor(0.1f);
        AssertEveryCountdownChanges(minCountdowns: 5);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        game.ClosePopupsUntil(() => game.PopupName == "none");
        AssertEveryCountdownChanges(minCountdowns: 2);

        void AssertEveryCountdownChanges(int minCountdowns)
        {
            var countdowns = Node
                .Root.GetComponentsInChildren<Label>(activeOnly: true)
                .Where(label => VisualDescriber.IsCountdown(label.Text))
                .Select(label => (Label: label, Before: label.Text))
                .ToList();
            // Without this minimum, the test would also pass if it found no countdown.
            Assert.True(countdowns.Count >= minCountdowns, $"{countdowns.Count} countdowns");
            // A countdown that shows days and hours changes only once an hour.
            const int HourAndABit = 3700;
            Device.AdvanceVirtualTime(HourAndABit);
            game.RunFor(1.5f);
            Assert.All(countdowns.Where(countdown => !countdown.Label.IsDestroyed), countdown =>
                Assert.True(countdown.Label.Text != countdown.Before, $"{countdown.Label.Node.Path} still says {countdown.Before}")
            );
        }
    }
}
