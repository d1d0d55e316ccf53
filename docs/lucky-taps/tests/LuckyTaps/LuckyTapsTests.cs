/*
 * Plays the feature in a headless game: the countdown pays a gem and the home icon appears from
 * the minimum level on, and the icon opens a popup with the count.
 */
namespace Tests.LuckyTapsTests;

public sealed class LuckyTapsTests
{
    [Theory]
    [InlineData(16, false)]
    [InlineData(17, true)]
    public void FromTheMinimumLevelOnTheLastTapOfTheCountdownGrantsAGem(int playerLevel, bool isUnlocked)
    {
        using var game = new HeadlessGame();
        HeadlessGame.EnableGameFeatures("LuckyTaps");
        game.StartAtLevel(playerLevel);
        game.GoToBoardAndClosePopups();
        LuckyTapsCheats.SetLuckyTaps(tapsUntilGem: 2);
        int gems = game.User.Gem;
        game.PutItem("10_4", 3, 3); // a spawner: the first tap only selects it
        // Three taps: one selects the spawner, the next lowers the count from 2 to 1, and the last
        // grants the gem.
        for (int tap = 0; tap < 3; tap++)
            game.Tap("3,3");
        Assert.Equal(isUnlocked ? gems + 1 : gems, game.User.Gem);

        game.GoHomeAndClosePopups();
        Assert.Equal(isUnlocked, HeadlessEngine.FindVisibleNode("LuckyTapsIcon") != null);
    }

    [Fact]
    public void TheIconOpensThePopup()
    {
        using var game = new HeadlessGame();
        HeadlessGame.EnableGameFeatures("LuckyTaps");
        game.StartAtLevel(17);
        game.GoHomeAndClosePopups();
        game.Tap("LuckyTapsIcon");
        game.RunFor(1); // until the popup is open
        // No countdown has begun, so the popup shows the config's TapsPerGem.
        Assert.Equal("Taps until the next gem: 10", PopupManager.FindActivePopup<LuckyTapsPopup>()?.TapsUntilGemText.Text);
    }
}
