/*
 * Measures the processor time of idle frames, merges, new customers and saves in a game that is
 * advanced by script. MeasureBoards refills the board of one game with growing numbers of items
 * and prints the costs for each. MeasureLife opens a stored record and visits the gameplay screen,
 * the home screen and an event's board in turn, letting each settle before it is measured. It
 * calls MeasureSaving while the gameplay screen is open.
 */
namespace Workbench;

// Whether the game grows slower as the board fills.
internal sealed partial class Benchmark
{
    /// <summary>
    /// The last count fills 7 columns of 8 rows, and Customer relies on the full board being the
    /// last entry.
    /// </summary>
    private static readonly int[] ItemCounts = [10, 30, 56];

    private static void MeasureBoards(GameWindow window)
    {
        const int Columns = 7;
        using var game = new PlayedGame();
        Watch(game, window);
        Play(game, "start; equip 16 3; cheat SkipIntroductions; step 5; key Escape; step 5");
        foreach (var count in ItemCounts)
        {
            Play(game, "cheat ClearBoard; step 1");
            // Only items 0 and 1 are 11_1, since the others get 11_2 to 11_6 (item 2 is 11_4). So
            // the drag from 0,0 to 1,0 below joins two equal neighbours at each count.
            for (var i = 0; i < count; i++)
                game.Put(i < 2 ? "11_1" : $"11_{i % 5 + 2}", i % Columns, i / Columns);
            var idle = CpuAtRest(game);
            var merge = CpuOfFrames(() => Play(game, "drag 0,0 1,0; step 1"), frames: 1);
            Console.WriteLine(
                $"{count} items: {idle:0.0} ms of a processor for an idle frame, {merge:0} ms for a merge and the second after it{Customer()}"
            );

            // On a full board there is no room for what one asks for.
            string Customer()
            {
                if (count == ItemCounts[^1])
                    return "";
                game.Stock();
                game.Step(1.5f);
                return $", {CpuOfFrames(() => Play(game, "tap DoneButton; step 4"), frames: 1):0} ms for the 4 s in which a new customer comes";
            }
        }
    }

    /// <summary>Somebody who has played for a week: all that runs for her runs at once.</summary>
    private static void MeasureLife(GameWindow window)
    {
        using var game = LivedRecord.Read(LivedRecord.Versions.Last()).Open();
        Watch(game, window);
        var screens = SceneController.Instance!.ScreenNavigator;
        screens.OpenGameplayScreen();
        Rest();
        var events = Standing.Of(game).Keys.Count(line => line.Split(' ')[0] is "season" or "event" or "party" or "week" or "album");
        Console.WriteLine($"{events} events: {CpuAtRest(game):0.0} ms of a processor for an idle frame of the board");
        MeasureSaving(game);
        screens.OpenMetaScreen(true);
        Rest();
        Console.WriteLine($"  at home {CpuAtRest(game):0.0} ms");
        game.Tap("BoardEventMetaButtonController/ButtonComponent");
        game.Step(2);
        game.Tap("BoardEventPopup/PlayButton");
        // Board is looked up anew at each check, so this waits until the event's board has taken
        // the place of the former one and is ready.
        game.StepUntil(() => Board is { IsEventBoard: true, IsInitialized: true });
        Rest();
        Console.WriteLine($"  on the event's board {CpuAtRest(game):0.0} ms");

        // Lets the screen settle for 3 s, then closes popups one by one with 3 s after each, as
        // another may follow. It stops after 8 popups, so it steps the game by 27 s at most.
        void Rest()
        {
            game.Step(3);
            for (var tries = 0; tries < 8 && PopupManager.GetActivePopup() is { } popup; tries++)
            {
                popup.ClosePopupClick();
                game.Step(3);
            }
        }
    }

    private static void MeasureSaving(PlayedGame game)
    {
        const int Saves = 20;
        var each = CpuOfFrames(
            () =>
            {
                for (var i = 0; i < Saves; i++)
                {
                    // The value differs in each round, so no save finds the store just as the
                    // round before left it.
                    Store.SetInt("Benchmark", i);
                    Board.Save();
                    SaveWorker.Instance!.Finish();
                }
            },
            Saves
        );
        var size = new FileInfo(Path.Combine(game.DataFolder, Store.FileName)).Length >> 10;
        Console.WriteLine($"  a save: {size} kB, {each:0.0} ms of a processor; there are at most 20 in a minute");
    }
}
