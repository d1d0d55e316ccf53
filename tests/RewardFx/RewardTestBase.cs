/*
 * Gives reward tests a started headless game, shortcuts to its state and helpers that play through
 * common steps. The wait helpers run the game until a condition holds, so a test calls them before
 * it taps or compares values. The game is disposed together with the test.
 */
namespace Tests.RewardFxTests;

public abstract class RewardTestBase : IDisposable
{
    protected const int EnergyCurrencyId = 61,
        GemCurrencyId = 62,
        CoinCurrencyId = 63,
        ExperienceCurrencyId = 64;

    /// <summary>
    /// xUnit creates a new instance of the class for each test, so tests do not share a game.
    /// </summary>
    protected HeadlessGame Game { get; } = new HeadlessGame().Start();

    protected UserEntity User => Game.User;

    protected RewardFlights RewardFlights => Game.GameRoot.RewardFlights;

    protected CurrencyCounters CurrencyCounters => Game.GameRoot.CurrencyCounters;

    /// <summary>
    /// Searches the node tree on each access, so the list may change between two reads if the game
    /// runs on.
    /// </summary>
    protected static List<PopOutReward> DisplayedRewards => Node.Root.GetComponentsInChildren<PopOutReward>();

    public void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    protected void GoHome()
    {
        BoardSceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        Game.RunUntil(() => Game.ScreenName == "home" && Game.AcceptsInput);
        Game.RunFor(1);
    }

    /// <summary>
    /// Level 1 is at index 0, so the level must be at least 1.
    /// </summary>
    protected static LevelTableRow GetPlayerLevelTableRow(int playerLevel) =>
        BalanceConfig.GetActiveBalanceValues().LevelRewardsConfig.LevelData.LevelItems[playerLevel - 1];

    /// <summary>Completes the player's level by serving the first customer.</summary>
    protected void ServeLastCustomerOfPlayerLevel()
    {
        // Leaves the player one point short of the next level, so the 3 points of the customer set
        // below complete it.
        User.ChangeXP(GetPlayerLevelTableRow(1).TotalXP - 1, reason: "test");
        var card = CurrentGame.TaskStrip!.CustomerTaskController.TaskCards[0];
        card.CustomerTask.XP = 3;
        // These merges create the item that the customer wants.
        foreach (var (from, to) in new[] { ("2,4", "3,4"), ("2,5", "3,5"), ("3,4", "3,5"), ("3,5", "3,2") })
        {
            // The order matters: the first two merges fill 3,4 and 3,5, the third joins these two,
            // and the last merges the result into 3,2.
            Game.Drag(from, to);
            Game.RunFor(0.8f);
        }

        Game.Tap("DoneButton");
    }

    protected void WaitForRewardPresentation() =>
        Game.RunUntil(() =>
            PopupManager.FindActivePopup<RewardPresentationPopup>() is { ContinueButton.Interactable: true } && Game.AcceptsInput
        );

    protected void TapRewardPresentation() => Game.Tap("ContinueButton");

    protected void WaitUntilRewardsHaveLanded() =>
        Game.RunUntil(() => Game.AcceptsInput && !RewardFlights.AreRewardsFlying && FlyingObject.FlyingObjectCount == 0, 12);

    protected void AssertCurrencyCountersMatchSave() =>
        Assert.Equal(
            (User.Energy, User.Gem, User.Coin, User.LevelXP),
            (
                CurrencyCounters.DisplayedEnergy,
                CurrencyCounters.DisplayedGems,
                CurrencyCounters.DisplayedCoins,
                CurrencyCounters.DisplayedXP
            )
        );
}
