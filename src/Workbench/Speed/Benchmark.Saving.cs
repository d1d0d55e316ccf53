/*
 * Measures frame times while a save of at least 2,000,000 characters is stored up to 20 times a
 * second. EnlargeSave first pads the player's save with item history, which stays there for
 * whatever runs later in this game. Then the shared frame measurement calls a function that saves
 * when it is time and runs a frame.
 */
namespace Workbench;

internal sealed partial class Benchmark
{
    private void MeasureFramesWhileSaving()
    {
        var flushes = KeyValueStore.FlushCount;
        EnlargeSave();
        MeasureMedianMsPerFrame("while saving 2 MB 20 times a second", CreateFrameRunnerWithFrequentGameSaves(), seconds: 6);
        Console.WriteLine($"  flushes: {KeyValueStore.FlushCount - flushes}");
    }

    private static void EnlargeSave()
    {
        const int MinJsonLength = 2_000_000;
        var save = GameRoot.Instance!.PlayerSave;
        var history = ItemOriginHistoryEntity.CreateEmpty();
        Board.Items.First().Entity.RewardHistoryEntity = history;
        // Each check serializes the whole save, so 2000 records are added between two checks.
        while (JsonConvert.SerializeObject(save).Length < MinJsonLength)
            for (var i = 0; i < 2000; i++)
                history.Add(ItemOriginRecord.CreateForOneItem(new ItemInfo(11, 1), "spawner"));
    }

    private Action CreateFrameRunnerWithFrequentGameSaves()
    {
        const double SecondsBetweenSaves = 0.05;
        var nextSaveTime = 0.0;
        return () =>
        {
            if (Time.RealSeconds >= nextSaveTime)
            {
                // The next save is timed from now, so missed ones are not made up: with frames of
                // 80 ms there is one save in each, about 12 a second.
                nextSaveTime = Time.RealSeconds + SecondsBetweenSaves;
                Board.SavePlayerData();
            }
            RunFrame();
        };
    }
}
