/*
 * Plays a text script in a headless game, one command after the other. Run builds the game from
 * the command line and gives the script to RunCommands, which passes each line through RunLine to
 * RunCommand; what that does not match goes on to RunSetupCommand. Commands that let time pass run
 * frames, and after a frame FrameCompleted feeds the film strips and the window, if there is one.
 * Commands share the text that "expect" searches and the list of strips. A failing command ends
 * the script.
 */
namespace Workbench;

/// <summary>Runs the commands of a script in a game; docs/WORKBENCH.md lists them.</summary>
public sealed partial class GameScriptRunner(HeadlessGame game, TextWriter output)
{
    private readonly List<ScreenshotStrip> _screenshotStrips = [];
    /// <summary>
    /// What "expect" searches. Commands such as "tap" and "buttons" write to the output without
    /// changing it.
    /// </summary>
    private string _lastCommandOutput = "";

    /// <exception cref="HeadlessGameException">A command failed. The message contains its line.</exception>
    public void RunCommands(string script)
    {
        // Added before the first line runs, so a strip gets the frames from the moment its "film"
        // command adds it.
        game.FrameCompleted += () => _screenshotStrips.ForEach(strip => strip.OnFrame());
        foreach (var (index, line) in script.Split('\n').Index())
        {
            try
            {
                RunLine(line);
            }
            catch (Exception failure)
            {
                // These kinds stem from mistakes in a script, such as "step abc", where the
                // message is enough. Others, such as an overflowing number, keep their stack
                // trace.
                var needsStackTrace =
                    failure is not (HeadlessGameException or FormatException or ArgumentException or CheatRefusedException);
                var description = needsStackTrace ? failure.ToString() : failure.Message;
                throw new HeadlessGameException($"line {index + 1}: {line.Trim()}\n{description}");
            }
        }
        // Lets the game run on for strips that the script did not fill. Without strips the
        // condition holds at once and no frame runs. A timeout here carries no line number.
        game.RunUntil(() => _screenshotStrips.TrueForAll(strip => strip.HasAllPictures), 60);
    }

    private void RunLine(string line)
    {
        game.OpensFirstDailyGift = true;
        // The space before '#' matters: "a#b" stays whole. A command that itself starts with '#'
        // is skipped below, up to the next ';'.
        var lineWithoutComment = line.Split(" #")[0];
        foreach (var command in lineWithoutComment.Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
            if (!command.StartsWith('#'))
                RunCommand(command.Split(' ', StringSplitOptions.RemoveEmptyEntries));
    }

    [Command(
        "play SCRIPT [--data DIR] [--seed N] [--developer] [--log] [--window]",
        "Runs a script in the real game. docs/WORKBENCH.md lists its commands.",
        "SCRIPT  The script file; \"-\" reads the standard input",
        "--data DIR  Continues the save in this data folder, and saves there",
        "--seed N  The seed for random numbers; otherwise 1",
        "--developer  Switches on the debug panel",
        "--log  Prints the log of the game",
        "--window  Shows the game in a window"
    )]
    internal static int Run(CommandArguments arguments)
    {
        // Standard input is read to its end before the game is created, so commands cannot be
        // typed while it plays.
        var script = arguments.PositionalArguments[0] == "-" ? Console.In.ReadToEnd() : File.ReadAllText(arguments.PositionalArguments[0]);
        using var game = new HeadlessGame(
            arguments.FindOptionValue("--data"),
            (int)arguments.GetOptionNumber("--seed", 1),
            arguments.HasOption("--developer")
        );
        var lastPlayedTimeOrNow = LastSessionTimes.GetLastKnownGameTime();
        // Must come after the game is created, because the constructor of HeadlessEngine sets the
        // clock to a fixed time. The value counts milliseconds since the Unix epoch.
        Device.VirtualUtcNow = DateTime.UnixEpoch.AddMilliseconds(lastPlayedTimeOrNow);
        using var window = arguments.HasOption("--window") ? new GameWindow(App.Name, GameBoot.WindowIconName) : null;
        game.PrintsLog = arguments.HasOption("--log");
        game.StartAnalyticsReportJournal();
        if (window is not null)
            game.FrameCompleted += () => PollEventsAndDrawWindow(window);
        new GameScriptRunner(game, Console.Out).RunCommands(script);
        return 0;
    }

    private static void PollEventsAndDrawWindow(GameWindow window)
    {
        // The exception leaves through the frame that is running, so it stops the current command
        // and is reported with that line.
        if (!window.PollEvents())
            throw new HeadlessGameException("The window was closed, so the script stopped");
        window.DrawFrame();
        // Holds the play to at most 125 frames a second (1000 / 8), so that it can be watched.
        Thread.Sleep(8);
    }

    /// <summary>
    /// Patterns are tried from top to bottom. A known word with the wrong number of arguments
    /// matches none and ends in the error of RunSetupCommand.
    /// </summary>
    private void RunCommand(string[] words)
    {
        switch (words)
        {
            case ["start"]:
                game.Start();
                break;
            case ["launch"]:
                GameBoot.StartGame();
                break;
            case ["close"]:
                game.Close();
                break;
            case ["kill"]:
                game.SimulateCrash();
                break;
            case ["home"]:
                game.GoHomeAndClosePopups();
                break;
            case ["board"]:
                game.GoToBoardAndClosePopups();
                break;
            // RunFor rounds to whole frames of 1/60 s and runs at least one: "step 0.5" is 30
            // frames, "step 0" is one.
            case ["step", var seconds]:
                game.RunFor(float.Parse(seconds));
                break;
            case ["minimize", var seconds]:
                game.MinimizeWindowFor(double.Parse(seconds));
                break;
            case ["sleep", var seconds]:
                game.SimulateComputerSleep(double.Parse(seconds));
                break;
            case ["clock", var seconds]:
                game.ShiftClock(double.Parse(seconds));
                break;
            // A covered button ends the script, but one that ignores the tap only prints a line,
            // and the script goes on.
            case ["tap", var place]:
                ThrowIfButtonCovered(place);
                if (!game.Tap(place))
                    output.WriteLine($"'{place}' did not react to the tap yet");
                break;
            // Only the start must be free; the end may be covered.
            case ["drag", var from, var to]:
                game.Drag(GetPositionOrThrowIfCovered(from), game.GetScreenPosition(to));
                break;
            // "put 3,4 ITEM" means column 3, row 4. A cell without exactly one comma fails the
            // guard and is reported as an unknown command.
            case ["put", var cell, .. var item] when cell.Split(',') is [var column, var row]:
                game.PutItem(string.Join(' ', item), int.Parse(column), int.Parse(row));
                break;
            case ["press", var place]:
                game.PressPointer(GetPositionOrThrowIfCovered(place));
                break;
            case ["move", var place]:
                game.MovePointerTo(game.GetScreenPosition(place));
                break;
            case ["release"]:
                game.ReleasePointer();
                break;
            case ["wheel", var place, var notches]:
                game.ScrollWheel(place, float.Parse(notches));
                break;
            case ["key", var key]:
                game.PressKey(Enum.Parse<Key>(key));
                break;
            // Only queues the text; a later command has to run frames before the game can read it.
            case ["type", .. var text]:
                Keyboard.QueueInput(string.Join(' ', text));
                break;
            // Waits for all that a following "tap" needs. A node without a button never counts as
            // covered, so plain nodes work too.
            case ["wait", var path]:
                game.RunUntil(
                    () =>
                        HeadlessEngine.FindVisibleNode(path) is not null
                        && HeadlessEngine.FindNodeCoveringButton(path) is null
                        && !Pointer.IsBlocked,
                    30,
                    $"{path} is visible and can be tapped"
                );
                break;
            // Only exactly one further word is taken as the scale; otherwise it is 0.6.
            case ["shot", var file, .. var scale]:
                HeadlessEngine.SaveScreenshot(file, scale is [var given] ? float.Parse(given) : 0.6f);
                break;
            case ["draw", var path, var file, .. var scale]:
                HeadlessEngine.SaveNodePicture(path, file, scale is [var size] ? float.Parse(size) : 0.4f);
                break;
            case ["film", var file, var count, var interval, .. var crop]:
                _screenshotStrips.Add(new ScreenshotStrip(file, int.Parse(count), float.Parse(interval), ParseCropArea(crop)));
                break;
            case ["compare"]:
                _ = new RenderingComparison(game);
                break;
            case ["show"]:
                _lastCommandOutput = game.DescribeGameState();
                output.Write(_lastCommandOutput);
                break;
            // Prints two lines joined into one, but keeps the whole description for "expect".
            case ["status"]:
                _lastCommandOutput = game.DescribeGameState();
                output.WriteLine(string.Join(' ', _lastCommandOutput.Split('\n').Take(2)));
                break;
            case ["sounds"]:
                // The full stop marks the end of the list, so "expect sounds: ." checks that there
                // was no sound.
                _lastCommandOutput = $"sounds: {string.Join(' ', game.GetSoundsSinceLastCall())}.";
                output.WriteLine(_lastCommandOutput);
                break;
            // Must stand before the shorter form, which would take "full" for a name.
            case ["reports", "full", .. var name]:
                PrintAnalyticsReports(name, entry => entry.ToString());
                break;
            case ["reports", .. var name]:
                PrintAnalyticsReports(name, entry => entry.ToShortString());
                break;
            case ["reminders"]:
                _lastCommandOutput = string.Concat(
                    game.ScheduleAndGetNotifications()
                        .Select(reminder => $"{reminder.DueTime:ddd yyyy-MM-dd HH:mm}  {reminder.Title} | {reminder.Text}\n")
                );
                output.Write(_lastCommandOutput);
                break;
            case ["buttons"]:
                PrintButtons();
                break;
            // Looks for a part of the text, with upper and lower case distinct. Words are joined
            // with single spaces, so a double space in the output cannot be matched.
            case ["expect", .. var text]:
                if (!_lastCommandOutput.Contains(string.Join(' ', text)))
                    throw new HeadlessGameException(
                        $"Expected '{string.Join(' ', text)}' in the last output, which was:\n{_lastCommandOutput}"
                    );
                break;
            default:
                RunSetupCommand(words);
                break;
        }
    }

    /// <summary>
    /// Four numbers give an area, any other count gives null. The words are parsed first, so one
    /// that is not a number throws whatever the count.
    /// </summary>
    private static Rect? ParseCropArea(string[] numbers) =>
        Array.ConvertAll(numbers, float.Parse) is [var x, var y, var width, var height] ? new Rect(x, y, width, height) : null;

    /// <summary>
    /// Passes for "px:" positions and for nodes that are not visible, as no button is found for
    /// them. A missing node is reported later by GetScreenPosition.
    /// </summary>
    private static void ThrowIfButtonCovered(string target)
    {
        var cover = HeadlessEngine.FindNodeCoveringButton(target);
        if (cover != null)
            throw new HeadlessGameException($"'{target}' cannot be touched, because {cover.Path} covers it");
    }

    private Vector2 GetPositionOrThrowIfCovered(string target)
    {
        ThrowIfButtonCovered(target);
        return game.GetScreenPosition(target);
    }

    private void PrintAnalyticsReports(string[] names, Func<AnalyticsReportJournal.RecordedReport, string> formatReport)
    {
        // Reports are fetched since the last call, so a second "reports" does not repeat them, and
        // "expect" sees only the newest batch.
        _lastCommandOutput = string.Concat(
            game.StartAnalyticsReportJournal().GetReportsSinceLastCall(names).Select(entry => formatReport(entry) + "\n")
        );
        output.Write(_lastCommandOutput);
    }

    private void PrintButtons()
    {
        foreach (var button in HeadlessEngine.GetReachableButtons())
        {
            // Screen positions count from the bottom, "px:" from the top. With a height of 2000, a
            // Y of 800 prints as 1200, which GetScreenPosition turns back into 800, so the printed
            // place can be used in "tap".
            var at = Camera.WorldToScreen(button.WorldRect.Center);
            output.WriteLine($"{button.Parent!.Name}/{button.Name} px:{at.X:0},{Screen.Height - at.Y:0}");
        }
    }
}
