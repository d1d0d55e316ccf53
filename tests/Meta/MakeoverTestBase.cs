/*
 * Puts a player at a chosen point of the makeover, with a known number of coins, and steers the
 * game from there by taps and the Escape key. StartMakeoverAtTask and SimulateCrashAndGoHome both
 * end in GoHome, so a test goes on from the home screen. Taps and PressEscape wait for the game to
 * settle, which lets a test check the result right after them.
 */
using Tests.ScreensTests;

namespace Tests.MetaTests;

/// <summary>A player on the home screen with coins to spend.</summary>
public abstract class MakeoverTestBase : ScreenTestBase
{
    protected const int InitialCoinCount = 1000;

    protected MetaEntity MakeoverSave => Game.GameRoot.PlayerSave.Meta;
    protected static HomeScreenService HomeScreen => BoardSceneController.Instance!.HomeScreenService!;
    protected static Figure CurrentCharacterFigure => HomeScreen.CharacterScene.CharacterMakeoverController.AnimatedCharacter!.Figure;

    /// <summary>The room of the current character's story, or the usual studio.</summary>
    protected static string? ShownRoomName =>
        HomeScreen.CharacterScene.CharacterRoom.Node.Active
            ? HomeScreen.CharacterScene.CharacterRoom.Data?.Name
            : HomeScreen.CharacterScene.MakeoverStudioBackground.Sprite?.Name;

    protected int GetTaskPrice(int characterLevel, int taskNumber) =>
        CurrentGame.MainBoardData.MakeoverData.FindTask(characterLevel, taskNumber)!.CoinAmount;

    protected void StartMakeoverAtTask(int characterLevel, int completedTaskCount, int coins = InitialCoinCount)
    {
        // ChangeCoins takes a difference: a player with 300 coins who should have 1000 gets 700,
        // and a surplus gives a negative amount.
        User.ChangeCoins(coins - User.Coin);
        Game.SetMakeoverProgress(characterLevel, completedTaskCount);
        GoHome();
    }

    protected void GoHome()
    {
        // The screen name is read only once the game is idle. Escape is pressed at most once, so
        // home must be one step away.
        WaitUntilIdle();
        if (Game.ScreenName != "home")
            PressEscape();
    }

    protected void SimulateCrashAndGoHome()
    {
        Game.SaveThenCrashAndRestart();
        GoHome();
    }

    protected void PressEscape()
    {
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
    }

    /// <summary>
    /// Starts from the home screen and leaves the edit screen to the caller.
    /// </summary>
    protected void VisitFirstCharacterAndChangeHerOutfit() =>
        Tap("CharacterCollectionButton", "Card1/VisitButton", "CharacterEditScreen/Task3", "Option1", "ApplyOptionButton");

    /// <summary>Waits after each tap until the game accepts input again.</summary>
    protected void Tap(params string[] targets)
    {
        foreach (var place in targets)
            base.Tap(place);
    }
}
