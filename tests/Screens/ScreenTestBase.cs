using static Tests.ItemCodes;

namespace Tests.ScreensTests;

public abstract class ScreenTestBase(bool developer = false) : IDisposable
{
    /// <summary>This cell is open from the start.</summary>
    protected const string MiddleCell = "3,4";

    internal const string EmptyScreenPosition = "px:560,2000";

    /// <summary>Tests start at 10:00.</summary>
    protected const double SecondsUntilNextDay = 15 * 3600;

    protected HeadlessGame Game { get; } = new HeadlessGame(isDeveloper: developer).Start();
    protected UserEntity User => Game.User;
    protected static TopBarController TopBar => TopBarController.CurrentTopBar!;
    protected static BalanceValues Balance => BalanceConfig.GetActiveBalanceValues();

    protected ItemEntity? SavedItemInMiddleCell =>
        Game.GameRoot.PlayerSave.Positions.Find(position => position.Index == new Coordinate(3, 4))!.Item;

    /// <summary>An empty spawner that is recharged in a minute.</summary>
    protected static ItemEntity EmptySpawner =>
        new()
        {
            SetID = 10,
            Level = 4,
            SpawnerState = SpawnerState.NO_CAPACITY,
            ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + 60_000,
        };

    public virtual void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static bool IsVisible(string path) => HeadlessEngine.FindVisibleNode(path) != null;

    /// <param name="code">An item's set and level, such as 11_2.</param>
    protected static ItemEntity CreateItem(string code)
    {
        var item = ItemKeyConverter.ParseItemInfo(code);
        return new() { SetID = item.SetID, Level = item.Level };
    }

    /// <summary>A make-up item in a bubble that expires in a minute.</summary>
    protected static ItemEntity CreateBubble(int itemLevel) =>
        new()
        {
            SetID = MakeupSetId,
            Level = itemLevel,
            IsBubbled = true,
            BubbleFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + 60_000,
        };

    protected static string GetText(string path) => HeadlessEngine.FindVisibleNode(path)!.GetComponentInChildren<Label>()!.Text;

    /// <summary>Changes the save and restarts the game on the board screen.</summary>
    /// <param name="itemInMiddleCell">An item for the cell <see cref="MiddleCell"/>.</param>
    protected void RestartWithChangedSave(Action<UserEntity>? changePlayer = null, ItemEntity? itemInMiddleCell = null)
    {
        changePlayer?.Invoke(User);
        Game.SkipIntroductionPopups();
        if (itemInMiddleCell != null)
        {
            itemInMiddleCell.BoardIndex = new(3, 4);
            Game.GameRoot.PlayerSave.Positions.Find(position => position.Index == itemInMiddleCell.BoardIndex)!.Item = itemInMiddleCell;
        }

        User.SavePlayerData();
        Game.Restart();
        WaitUntilIdle();
        if (Game.ScreenName == "home")
            Tap("PlayButton");
    }

    /// <summary>Taps, and waits until the game accepts input again.</summary>
    protected void Tap(string target)
    {
        Game.Tap(target);
        WaitUntilIdle();
    }

    /// <summary>Waits until the game has accepted input for 40 frames without flying rewards.</summary>
    protected void WaitUntilIdle()
    {
        var freeFrames = 0;
        Game.RunUntil(() => (freeFrames = Game.AcceptsInput && !Game.GameRoot.RewardFlights.AreRewardsFlying ? freeFrames + 1 : 0) > 40);
    }

    /// <param name="extraXp">Experience beyond what the level needs.</param>
    protected void CompletePlayerLevel(int extraXp)
    {
        User.ChangeXP(XpBars.GetCurrentLevelRow(User)!.TotalXP - User.LevelXP + extraXp);
        CurrentGame.LevelUpController!.OpenLevelUpPopup();
        Game.RunUntil(() => PopupManager.IsAnyPopupActive());
    }

    protected void CloseNextRewardPresentation()
    {
        Game.RunUntil(() => PopupManager.IsPopupActive<RewardPresentationPopup>());
        var show = PopupManager.FindActivePopup<RewardPresentationPopup>();
        for (int taps = 0; show.IsAlive(); taps++)
        {
            Assert.InRange(taps, 0, 3);
            Game.RunUntil(() => Game.AcceptsInput && Game.GameRoot.RewardFlights.WereRewardsDisplayedLongEnough);
            Game.Tap("ContinueButton");
            Game.RunFor(0.1f);
        }
    }

    protected void TapUntilPlayerLevelRises()
    {
        var level = User.Level;
        for (var taps = 0; User.Level == level; taps++)
        {
            Assert.True(taps < 20, "The chest does not close");
            Game.RunFor(0.7f);
            Game.Tap(EmptyScreenPosition);
        }
    }
}
