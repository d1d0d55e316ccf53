using Tests.ScreensTests;

namespace Tests.MetaTests;

/// <summary>A player at home with coins to spend, and the short cuts that the makeover's tests share.</summary>
public abstract class MakeoverTest : ScreenTest
{
    protected const int Purse = 1000;

    protected MetaEntity Meta => Game.Master.BoardEntity.Meta;
    protected static HomeUIController Home => SceneController.Instance!.MetaContextService!.HomeUIController;
    protected static Figure Heroine => Home.CharacterStageController.CurrentCharacterItem!.SkeletonGraphic;

    /// <summary>The room of her story, or the sunny one.</summary>
    protected static string? RoomAtHome =>
        Home.SceneBackgroundAnimation.Node.Active ? Home.SceneBackgroundAnimation.Data?.Name : Home.SceneBackground.Sprite?.Name;

    protected int PriceOf(int level, int taskNo) => Game.Master.MainBoardData.MetaData.GetMetaTaskItem(level, taskNo)!.CoinAmount;

    protected void Arrange(int level, int tasksDone, int coins = Purse)
    {
        User.ChangeCoin(coins - User.Coin);
        Game.SkipMakeoverTo(level, tasksDone);
        GoHome();
    }

    protected void GoHome()
    {
        Settle();
        if (Game.ScreenName != "home")
            Back();
    }

    protected void Crash()
    {
        Game.CrashWhenSaved();
        GoHome();
    }

    protected void Back()
    {
        Game.PressKey(Key.Escape);
        Settle();
    }

    /// <summary>Taps each place, and waits until all that follows has given the input back.</summary>
    protected void Tap(params string[] places)
    {
        foreach (var place in places)
            base.Tap(place);
    }
}
