using Tests.ScreensTests;

namespace Tests.MetaTests;

/// <summary>A player at home with coins to spend, and the steps that several makeover tests need.</summary>
public abstract class MakeoverTestBase : ScreenTestBase
{
    protected const int StartCoins = 1000;

    protected MetaEntity Meta => Game.Master.BoardEntity.Meta;
    protected static HomeUIController Home => SceneController.Instance!.HomeScreenService!.HomeUIController;
    protected static Figure Heroine => Home.CharacterStage.CharacterFigure!.Figure;

    /// <summary>The room of the current character's story, or the usual sunny studio.</summary>
    protected static string? ShownRoomName =>
        Home.CharacterRoom.Node.Active ? Home.CharacterRoom.Data?.Name : Home.StudioBackground.Sprite?.Name;

    protected int GetTaskPrice(int level, int taskNo) => Game.Master.MainBoardData.MetaData.FindTask(level, taskNo)!.CoinAmount;

    protected void StartMakeoverAt(int level, int tasksDone, int coins = StartCoins)
    {
        User.ChangeCoins(coins - User.Coin);
        Game.SkipMakeoverTo(level, tasksDone);
        GoHome();
    }

    protected void GoHome()
    {
        WaitUntilIdle();
        if (Game.ScreenName != "home")
            PressEscape();
    }

    protected void Crash()
    {
        Game.CrashAfterSaving();
        GoHome();
    }

    protected void PressEscape()
    {
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
    }

    /// <summary>Taps each place, and waits until the game accepts input again.</summary>
    protected void Tap(params string[] places)
    {
        foreach (var place in places)
            base.Tap(place);
    }
}
