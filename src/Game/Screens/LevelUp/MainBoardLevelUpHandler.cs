/*
 * Grants the chest of a completed level, starts the next level and passes control on to whatever
 * shows the rewards. The order in OnLevelUpPopupClosed matters: the save changes first, then the
 * bars read it, then the finished event goes out.
 */
namespace RibbonRoom;

/// <summary>Starts the player's next level when the level-up popup closes, and shows the XP in it.</summary>
public class MainBoardLevelUpHandler(CancellationToken destroyToken) : LevelUpHandlerBase(destroyToken)
{
    private const float XPBarFillSeconds = 0.3f;

    public override void Initialize(LevelTableRow levelRow, BoardData boardData, BoardWeekEntity? boardWeekEntity) =>
        XpBars.ShowXP(levelRow, User);

    public override void OnLevelIncreased(PlayerDataEvents.PlayerOrEventLevelIncreased e)
    {
        if (e.ItemRewardOfCompletedTask != null)
            RefreshRewardsAreaWhenXPBarIsFull().FireAndForget();
    }

    public override void OnLevelUpPopupClosed(LevelUpChest chest)
    {
        new NextLevelStart(PlayerSave, CurrentGame.ItemChains, CurrentGame.GeneratedTasks).GrantChestAndStartLevel(chest.ChestContents);
        // NewLevelRow can be null, and then the bars stay as they are.
        if (chest.NewLevelRow is { } newLevel)
            Log.RunAndLogErrors(() => ShowXPInNewLevel(newLevel));
        EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(User, IsOnEventBoard: false));
        // ScreenNavigator answers the event above by going home if the board is shown. Away from
        // the board it would leave a main board's chest waiting, so the rewards are sent off here.
        if (!CurrentGame.IsBoardShown)
            BoardSceneController.Instance!.ScreenNavigator.FlyPendingLevelUpRewardsThenAnimateIcons();
    }

    private static void ShowXPInNewLevel(LevelTableRow newLevel)
    {
        LogManager.Log($"LevelUpdated: {User.LevelXP}/{newLevel.TotalXP}.");
        XpBars.ShowXP(newLevel, User);
    }

    private async Task RefreshRewardsAreaWhenXPBarIsFull()
    {
        var delay = CurrentGame.GameConfig.BoardTaskXPUpdateDelay;
        if (delay > 0)
            await Async.Delay(delay, DestroyToken);
        // Waits until the fill time before the bar's end: a Duration of 1 second gives 0.7
        // seconds. With no visible bar there is nothing to wait for.
        if (XpBars.VisibleBars.FirstOrDefault() is { } bar)
            await Async.Delay(bar.Duration - XPBarFillSeconds, DestroyToken);
        await RefreshRewardsArea();
    }
}
