namespace Workbench;

/// <summary>Measures whether the game slows down with more items on the board, or while events run.</summary>
internal static class BoardBenchmark
{
    private static readonly int[] MeasuredItemCounts = [10, 30, 56];

    // The spawners on the measured boards. Customers ask for their items.
    private static readonly string[] SpawnersOnBoard = ["10_4", "20_4", "30_4", "40_4", "50_4", "80_4", "90_4"];

    public static void MeasureBoards(GameWindow window)
    {
        var withoutEvents = MeasureBoards(window, hasEvents: false);
        var withEvents = MeasureBoards(window, hasEvents: true);
        Console.WriteLine(
            $"ten events at once to none: an idle frame {withEvents.IdleFrame / withoutEvents.IdleFrame:0.00}, "
                + $"a merge {withEvents.Merge / withoutEvents.Merge:0.00}, "
                + $"a new customer {withEvents.NewCustomer / withoutEvents.NewCustomer:0.00}"
        );
    }

    /// <summary>Returns the CPU time of an idle frame, a merge and a new task, each summed over all board sizes.</summary>
    private static (double IdleFrame, double Merge, double NewCustomer) MeasureBoards(GameWindow window, bool hasEvents)
    {
        using var game = new HeadlessGame();
        game.ShowInWindow(window);
        game.PlayScript("start; equip 16 3; cheat SkipIntroductions; step 5; key Escape; step 5");
        if (hasEvents)
            StartAllEvents(game);
        // The first run includes the time for compilation, so it is ignored.
        MeasureBoard(game, MeasuredItemCounts[0]);
        var (idleFrame, merge, newCustomer) = (0.0, 0.0, 0.0);
        foreach (var count in MeasuredItemCounts)
        {
            var cost = MeasureBoard(game, count);
            idleFrame += cost.IdleFrame;
            merge += cost.Merge;
            newCustomer += cost.NewCustomer;
            if (!hasEvents)
                Console.WriteLine(
                    $"{count} items: {cost.IdleFrame:0.0} ms of a processor for an idle frame, {cost.Merge:0} ms for a merge and the second after it"
                        + (cost.NewCustomer > 0 ? $", {cost.NewCustomer:0} ms for the 4 s in which a new customer comes" : "")
                );
        }
        return (idleFrame, merge, newCustomer);
    }

    private static void StartAllEvents(HeadlessGame game)
    {
        for (var id = FeatureIDs.PinataParty; id <= FeatureIDs.MiniBoardProgression; id++)
        {
            RecurringEventCheats.SetEventTime(id, EventPhase.Start);
            CurrentGame.Features!.FindRecurringEvent<RecurringEventHandlerBase>(id)!.Invitation.Accept();
            game.RunFor(1);
        }
    }

    /// <summary>Returns the CPU time in milliseconds of an idle frame, a merge and a new task.</summary>
    private static (double IdleFrame, double Merge, double NewCustomer) MeasureBoard(HeadlessGame game, int itemCount)
    {
        game.PlayScript("cheat ClearBoard; step 1");
        FillBoard(game, itemCount);
        var idleFrame = CpuTime.MeasureIdleMsPerFrame(game);
        var merge = CpuTime.MeasureMs(() => game.PlayScript("drag 0,0 1,0; step 1"));
        // A full board has no space for the items that a task needs, so new tasks are not measured there.
        var isBoardFull = itemCount == MeasuredItemCounts[^1];
        return (idleFrame, merge, NewCustomer: isBoardFull ? 0 : MeasureCpuMsOfNewCustomer(game));
    }

    /// <summary>Puts the spawners into the bottom row, and other items into the rows above.</summary>
    private static void FillBoard(HeadlessGame game, int itemCount)
    {
        const int BottomRow = 7;
        var columns = SpawnersOnBoard.Length;
        for (var i = 0; i < columns; i++)
            game.PutItem(SpawnersOnBoard[i], i, BottomRow);
        for (var i = 0; i < itemCount - columns; i++)
        {
            var isInMeasuredMerge = i < 2;
            game.PutItem(isInMeasuredMerge ? "11_1" : $"11_{i % 5 + 2}", i % columns, i / columns);
        }
    }

    private static double MeasureCpuMsOfNewCustomer(HeadlessGame game)
    {
        if (HeadlessEngine.FindVisibleNode("DoneButton") is null)
            game.PutItemsForNextTaskOnBoard();
        game.RunFor(1.5f);
        return CpuTime.MeasureMs(() => game.PlayScript("tap DoneButton; step 4"));
    }

    /// <summary>Uses a save after a week of play, because many events run in it at the same time.</summary>
    public static void MeasureGameAfterWeekOfPlay(GameWindow window)
    {
        using var game = SimulatedPlayerSave
            .Read(SimulatedPlayerSave.VersionsWithStoredSave.Last())
            .StartGameWithSave(game => game.ShowInWindow(window));
        var screens = BoardSceneController.Instance!.ScreenNavigator;
        screens.OpenGameplayScreen();
        CloseAllPopups();
        var events = PlayerSummary
            .DescribePlayer(game)
            .Keys.Count(line => line.Split(' ')[0] is "season" or "event" or "party" or "week" or "album");
        Console.WriteLine($"{events} events: {CpuTime.MeasureIdleMsPerFrame(game):0.0} ms of a processor for an idle frame of the board");
        MeasureSaving(game);
        screens.GoHome();
        CloseAllPopups();
        Console.WriteLine($"  at home {CpuTime.MeasureIdleMsPerFrame(game):0.0} ms");
        OpenBoardWeek();
        CloseAllPopups();
        Console.WriteLine($"  on the event's board {CpuTime.MeasureIdleMsPerFrame(game):0.0} ms");

        void OpenBoardWeek()
        {
            game.Tap("BoardWeekHomeIcon/Button");
            game.RunFor(2);
            game.Tap("BoardWeekPopup/PlayButton");
            game.RunUntil(() => CurrentGame.ShownBoard is { IsEventBoard: true, IsInitialized: true });
        }

        void CloseAllPopups()
        {
            game.RunFor(3);
            for (var tries = 0; tries < 8; tries++)
            {
                var popup = PopupManager.FindActivePopup();
                if (popup == null)
                    return;
                popup.OnCloseClicked();
                game.RunFor(3);
            }
        }
    }

    private static void MeasureSaving(HeadlessGame game)
    {
        const int SaveCount = 20;
        var millisecondsOfAllSaves = CpuTime.MeasureMs(() =>
        {
            for (var i = 0; i < SaveCount; i++)
            {
                KeyValueStore.SetInt("Benchmark", i);
                CurrentGame.ShownBoard!.SavePlayerData();
                QueuedSaveWriter.Instance!.SaveAllNow();
            }
        });
        var size = new FileInfo(Path.Combine(game.DataFolder, KeyValueStore.FileName)).Length >> 10;
        Console.WriteLine(
            $"  a save: {size} kB, {millisecondsOfAllSaves / SaveCount:0.0} ms of a processor; there are at most 20 in a minute"
        );
    }
}
