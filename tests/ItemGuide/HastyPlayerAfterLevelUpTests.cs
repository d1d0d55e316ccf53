using Tests.ScreensTests;

namespace Tests.ItemGuideTests;

/// <summary>Customers of a new level ask for items that only the level's discovery box brings.</summary>
public sealed class HastyPlayerAfterLevelUpTests : ScreenTestBase
{
    private const int FirstLevelWithBox = 4,
        LastLevelWithBox = 8;

    /// <param name="secondsAfterLevelUp">The time between the tap that closes the level-up chest and the first command.</param>
    /// <param name="commands">What happens before the player taps everything that leads back to the board.</param>
    [Theory]
    [InlineData(0, "")]
    [InlineData(1.5, "")]
    [InlineData(3, "")]
    [InlineData(0.1, "minimize 20000")]
    [InlineData(0.4, "sleep 20000")]
    [InlineData(2, "sleep 20000")]
    [InlineData(0.4, "close; launch")]
    [InlineData(2, "kill; launch")]
    [InlineData(4, "kill; launch")]
    public void TheBoardOfANewLevelHasItsDiscoveryBox(float secondsAfterLevelUp, string commands)
    {
        // Otherwise, the game always starts on the board.
        Game.GameRoot.PlayerSave.CompleteTutorialStep(TutorialStepId.GoHome);
        RestartWithChangedSave(user => user.Level = FirstLevelWithBox - 1);
        for (var level = FirstLevelWithBox; level <= LastLevelWithBox; level++)
        {
            CompletePlayerLevel(extraXp: 0);
            TapUntilPlayerLevelRises();
            Game.RunFor(secondsAfterLevelUp);
            new GameScriptRunner(Game, TextWriter.Null).RunCommands(commands);
            TapUntilBoardIsShown(level);
            AssertHasBoxOfLevel(level);
        }
    }

    /// <summary>The popup was opened on the board, and is still open on the home screen after the level-up.</summary>
    [Fact]
    public void APopupWithAPlayButtonDoesNotLeadPastTheDiscoveryBox()
    {
        RestartWithChangedSave(user => user.Level = FirstLevelWithBox - 1);
        EarnCoinsPopup.Open();
        CompletePlayerLevel(extraXp: 0);
        TapUntilPlayerLevelRises();
        Game.RunUntil(() => Game.ScreenName == "home" && HeadlessEngine.FindVisibleNode("EarnCoinsPopup/PlayButton") != null);
        TapUntilBoardIsShown(FirstLevelWithBox);
        AssertHasBoxOfLevel(FirstLevelWithBox);
    }

    private void AssertHasBoxOfLevel(int level)
    {
        var box = Balance.LevelRewardsConfig.DiscoveryBoxConfig.BoxConfigsAvailableToPlayer.Find(box => box.RewardLevel == level)!;
        Assert.Contains(User.ActiveRewards, reward => reward.SetID == box.ItemSetID);
    }

    private void TapUntilBoardIsShown(int level)
    {
        const float SecondsBetweenTaps = 0.05f;
        Game.RunUntil(() =>
        {
            if (CurrentGame.Player?.User.Level == level && CurrentGame.IsBoardShown && Game.AcceptsInput)
                return true;
            var button = HeadlessEngine.GetReachableButtons().FirstOrDefault(button => button.Name is "PlayButton" or "ContinueButton");
            if (button != null)
                Game.Tap(Camera.WorldToScreen(button.WorldRect.Center));
            Game.RunFor(SecondsBetweenTaps);
            return false;
        });
    }
}
