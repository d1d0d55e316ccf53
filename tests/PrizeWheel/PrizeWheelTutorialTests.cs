/*
 * Plays the prize wheel's tutorial in a headless game and checks what the player meets afterwards:
 * the price of the next spin, the tutorial steps still pending, and the popups that may open.
 * xUnit creates a new instance of the class for each test, so the tests share no game, and Dispose
 * ends the one that was used. StartGameWithPendingWheelTutorial sets up the player, and
 * OpenWheelInTutorial builds on it to reach the open wheel. The handler and the tutorial state are
 * static, so the tests read them after the last restart.
 */
using Tests.StartupTests;

namespace Tests.PrizeWheelTests;

public sealed class PrizeWheelTutorialTests : IDisposable
{
    private const int SecondsPerDay = 24 * 3600,
        LevelWithoutDiscoveryBox = 9;

    private readonly HeadlessGame _game = new(isDeveloper: true, hasTutorials: true);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void APlayerWhoLeftTheTutorialBeforeStoppingTheWheelHasAFreeSpinTheNextDay()
    {
        OpenWheelInTutorial();
        _game.Restart(SecondsPerDay);
        Assert.Equal(new(SpinIndex: 0, SpinPaymentKind.Nothing, IsGolden: false), PrizeWheelHandler.Current!.GetNextSpin());
    }

    [Fact]
    public void TheFirstSpinOnTheDayAfterTheTutorialNeedsAnAd()
    {
        OpenWheelInTutorial();
        // This tap is the one difference from the test above, and it turns the expected payment
        // from Nothing to Ad.
        _game.Tap("StopButton");
        _game.Restart(SecondsPerDay);
        Assert.Equal(new(SpinIndex: 0, SpinPaymentKind.Ad, IsGolden: false), PrizeWheelHandler.Current!.GetNextSpin());
    }

    [Fact]
    public void APlayerWhoKnowsTheWheelFromAnOlderVersionGetsNoTutorial()
    {
        StartGameWithPendingWheelTutorial();
        _game.User.SeenDailyJackpotBefore = true;
        // Saved before the restart, so that the new session loads the flag.
        _game.User.SavePlayerData();
        _game.Restart();
        _game.GoHomeAndCloseAllPopups();
        Assert.Equal(TutorialStepId.None, Tutorials.NextTutorialStepOnHomeScreen);
        Assert.Equal(TutorialStepId.None, Tutorials.ActiveStepId);
        // The step was set up as uncompleted, so this shows that it has been dropped and not
        // merely postponed.
        Assert.False(Tutorials.IsStepPending(TutorialStepId.PrizeWheelStop));
    }

    [Fact]
    public void AnOfferOpensIfTheTutorialMustWaitForTheNextCustomer()
    {
        StartGameWithPendingWheelTutorial(LevelWithoutDiscoveryBox, isStarterPackOffered: true);
        _game.DelayNewTutorialTopics();
        _game.Restart();
        Assert.True(_game.GoHomeAndClosePopupsUntil<StarterPackPopup>());
    }

    [Fact]
    public void AnOfferOpensAfterThePlayerHasSkippedTheTutorial()
    {
        StartGameWithPendingWheelTutorial(LevelWithoutDiscoveryBox, isStarterPackOffered: true);
        // Escape must be pressed while the icon step is active, or it would not skip the tutorial.
        _game.GoHomeAndClosePopupsUntil(() => Tutorials.ActiveStepId == TutorialStepId.PrizeWheelIcon);
        _game.PressKey(Key.Escape);
        _game.RunFor(2);
        Assert.Equal(nameof(StarterPackPopup), _game.PopupName);
    }

    [Fact]
    public void APlayerBelowTheWheelsLevelCanOpenTheShopWhileRewardsFly()
    {
        StartGameWithPendingWheelTutorial(playerLevel: 3);
        _game.GoHomeAndCloseAllPopups();
        List<RewardEntry> rewards = [RewardEntry.CreateForCurrency((int)CollectableType.Coin, 8)];
        rewards.GrantReward("test").FlyToCounters();
        // The shop must be tapped while a reward is still in flight, or the test would prove
        // nothing.
        _game.RunUntil(() => FlyingObject.FlyingObjectCount > 0);
        _game.Tap("ShopButton");
        _game.RunFor(0.2f);
        Assert.Equal(nameof(ShopPopup), _game.PopupName);
    }

    private void OpenWheelInTutorial()
    {
        StartGameWithPendingWheelTutorial();
        _game.GoHomeAndClosePopupsUntil(() => Tutorials.ActiveStepId == TutorialStepId.PrizeWheelIcon);
        _game.Tap("PrizeWheelIcon/Button");
        _game.RunFor(2);
        Assert.Null(HeadlessEngine.FindVisibleNode("PrizeWheelPopup/CloseButton"));
    }

    private void StartGameWithPendingWheelTutorial(int playerLevel = 6, bool isStarterPackOffered = false) =>
        _game.StartAtLevel(
            playerLevel,
            isStarterPackOffered: isStarterPackOffered,
            uncompletedTutorialSteps: [(int)TutorialStepId.PrizeWheelIcon, (int)TutorialStepId.PrizeWheelStop]
        );
}
