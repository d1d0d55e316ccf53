/*
 * Starts a headless game for each test and offers the steps that tests on its screens have in
 * common. A test usually calls Arrange, which changes the player's data, saves it and restarts,
 * and then acts through Tap. Both end in Settle, so that assertions see a game at rest. The
 * remaining helpers drive level-ups and reward shows, which need several taps with waits between
 * them.
 */
namespace Tests.ScreensTests;

/// <summary>A started game, and the short cuts that the screens' tests share.</summary>
public abstract class ScreenTest(bool developer = false) : IDisposable
{
    /// <summary>A cell that no cloud covers.</summary>
    protected const string Middle = "3,4";

    internal const string Anywhere = "px:560,2000";

    protected HeadlessGame Game { get; } = new HeadlessGame(isDeveloper: developer).Start();
    protected UserEntity User => Game.User;
    protected static TopBarController TopBar => TopBarController.CurrentTopBar!;
    protected static BalanceValues Balance => BalanceConfig.GetActiveBalanceValues();
    /// <summary>
    /// Null if the cell is empty. It is read from the current board data at each access, so it
    /// stays valid after a restart.
    /// </summary>
    protected ItemEntity? SavedMiddle => Game.Master.BoardEntity.Positions.Find(position => position.Index == new Coordinate(3, 4))!.Item;

    /// <summary>
    /// Each access creates a new item, whose minute of 60,000 milliseconds starts at that moment.
    /// </summary>
    protected static ItemEntity ChargingSpawner =>
        new()
        {
            SetID = 10,
            Level = 4,
            SpawnerState = SpawnerState.NO_CAPACITY,
            ChargingFinishAtTick = DateUtils.GetCurrentMilliseconds() + 60_000,
        };

    public virtual void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static bool Sees(string path) => HeadlessEngine.FindVisibleNode(path) != null;

    protected static ItemEntity Bubble(int level) =>
        new()
        {
            SetID = 11,
            Level = level,
            IsBubbled = true,
            BubbleFinishAtTick = DateUtils.GetCurrentMilliseconds() + 60_000,
        };

    /// <summary>
    /// Fails with an exception if the node is not visible, so it also asserts that the text shows.
    /// </summary>
    protected static string TextOf(string path) => HeadlessEngine.FindVisibleNode(path)!.GetComponentInChildren<Label>()!.Text;

    /// <summary>Changes the record and starts the game anew on it.</summary>
    protected void Arrange(Action<UserEntity>? player = null, ItemEntity? middle = null)
    {
        player?.Invoke(User);
        Game.SkipIntroductions();
        if (middle != null)
        {
            middle.BoardIndex = new(3, 4);
            // The item has to be in the board data before the save below, because the restart
            // loads the game from there.
            Game.Master.BoardEntity.Positions.Find(position => position.Index == middle.BoardIndex)!.Item = middle;
        }

        User.SaveBoard();
        Game.Restart();
        Settle();
        // Tests of the board can rely on starting there, even if the game opens on the home
        // screen.
        if (Game.ScreenName == "home")
            Tap("PlayButton");
    }

    /// <summary>Taps, and waits until all that follows has given the input back.</summary>
    protected void Tap(string place)
    {
        Game.Tap(place);
        Settle();
    }

    protected void Settle()
    {
        var freeFrames = 0;
        // One busy frame sets the count back to 0, so only 41 free frames in a row end the wait. A
        // short gap between two animations is not enough.
        Game.RunUntil(() => (freeFrames = Game.AcceptsInput && !Game.Master.AreRewardsFlying() ? freeFrames + 1 : 0) > 40);
    }

    protected void FillBar(int extra)
    {
        // With 100 points needed, 30 reached and an extra of 5, this adds 75, which is 5 more than
        // the level takes.
        User.ChangeXP(XpBars.GetCurrentLevel(User)!.TotalXP - User.LevelXP + extra);
        Game.Master.UserXPController.OpenLevelUpPopup();
        Game.RunUntil(() => PopupManager.IsAnyPopupActive());
    }

    /// <summary>Waits for the next rewards show and taps through it.</summary>
    protected void TapThroughShow()
    {
        Game.RunUntil(() => PopupManager.IsPopupActive<RewardsShowPopup>());
        var show = PopupManager.FindActivePopup<RewardsShowPopup>();
        for (int taps = 0; show.IsAlive(); taps++)
        {
            // Allows four taps; a show that is still alive after them fails the test instead of
            // looping on.
            Assert.InRange(taps, 0, 3);
            Game.RunUntil(() => Game.AcceptsInput && Game.Master.RewardFlights.WereRewardsDisplayedLongEnough);
            Game.Tap("ContinueButton");
            Game.RunFor(0.1f);
        }
    }

    protected void TapUntilLevelRises()
    {
        // The level is compared with its starting value, as the number of taps needed is not
        // fixed.
        var level = User.Level;
        for (var taps = 0; User.Level == level; taps++)
        {
            Assert.True(taps < 20, "The chest does not close");
            Game.RunFor(0.7f);
            Game.Tap(Anywhere);
        }
    }
}
