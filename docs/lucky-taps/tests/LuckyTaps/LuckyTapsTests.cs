namespace Tests.LuckyTapsTests;

public sealed class LuckyTapsTests
{
    [Fact]
    public void TheLastMissingTapOnASpawnerGrantsAGem()
    {
        using var game = new HeadlessGame();
        HeadlessGame.EnableGameFeatures("LuckyTaps");
        game.StartAtLevel(9);
        LuckyTapsCheats.SetLuckyTaps(missingTaps: 2);
        int gems = game.User.Gem;
        game.PutItem("10_4", 3, 3); // a spawner: the first tap only selects it
        for (int tap = 0; tap < 3; tap++)
            game.Tap("3,3");
        Assert.Equal(gems + 1, game.User.Gem);

        game.GoHomeAndClosePopups();
        game.Tap("LuckyTapsIcon");
        game.RunFor(1); // until the popup is open
        Assert.Equal("Taps until the next gem: 10", PopupManager.FindActivePopup<LuckyTapsPopup>()?.MissingTapsText.Text);
    }
}
