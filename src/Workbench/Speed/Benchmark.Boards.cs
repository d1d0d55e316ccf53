namespace Workbench;

// Whether the game grows slower as the board fills.
internal sealed partial class Benchmark
{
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
            for (var i = 0; i < count; i++)
                game.Put(i < 2 ? "11_1" : $"11_{i % 5 + 2}", i % Columns, i / Columns);
            var idle = CpuAtRest(game);
            var merge = CpuOfFrames(() => Play(game, "drag 0,0 1,0; step 1"), frames: 1);
            Console.WriteLine(
                $"{count} items: {idle:0.0} ms of a processor for an idle frame, {merge:0} ms for a merge and the second after it"
            );
        }
    }
}
