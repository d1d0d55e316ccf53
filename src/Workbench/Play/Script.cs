/*
 * Reads a script line by line, splits each line into commands and carries them out on a headless
 * game. Run prepares the game, the clock and an optional window, then calls Play; Play cuts up the
 * text and passes the words of each command to Do, which sends unknown ones on to Arrange.
 * Commands share two fields: the films still being recorded, which get every frame through the
 * game's AfterFrame event, and the last shown text, which "expect" searches. The first failure
 * ends the script as a PlayException with its line.
 */
namespace Workbench;

/// <summary>Plays lines of commands on a game; docs/WORKBENCH.md lists them.</summary>
public sealed partial class Script(HeadlessGame game, TextWriter output)
{
    private readonly List<Film> _films = [];
    /// <summary>
    /// The text last produced by "show", "status", "sounds", "reports" or "reminders". "expect"
    /// searches this text and not the present state of the game, so one of them has to run again
    /// after a change.
    /// </summary>
    private string _shown = "";

    /// <exception cref="PlayException">Names the first line that did not hold.</exception>
    public void Play(string script)
    {
        // Subscribed before the first command, so a film that a later line adds gets its frames
        // from then on without a handler of its own.
        game.AfterFrame += () => _films.ForEach(film => film.OnFrame());
        foreach (var (index, line) in script.Split('\n').Index())
        {
            try
            {
                // A comment starts at a "#" with a space before it, so a "#" inside a word stays.
                // "tap Shop; step 2 # wait" gives the commands "tap Shop" and "step 2". A command
                // that itself begins with "#" is skipped.
                foreach (
                    var command in line.Split(" #")[0].Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
                )
                    if (!command.StartsWith('#'))
                        Do(command.Split(' ', StringSplitOptions.RemoveEmptyEntries));
            }
            catch (Exception failure)
            {
                // What nobody expected is looked for by its trace.
                var isRefusal = failure is PlayException or FormatException or ArgumentException or CheatRefusedException;
                // Refusals and badly written values need only their message, while other
                // exceptions are written out with type and trace. Index counts from 0, hence the 1
                // added for the reader.
                throw new PlayException($"line {index + 1}: {line.Trim()}\n{(isRefusal ? failure.Message : failure)}");
            }
        }
        // Films are recorded only while frames pass, so the game goes on after the last command
        // until each is done. Without films the condition holds at once.
        game.StepUntil(() => _films.TrueForAll(film => film.IsDone), 60);
    }

    [Command(
        "play SCRIPT [--data DIR] [--seed N] [--developer] [--log] [--window]",
        "Plays a script on the real game; \"-\" reads it from the input."
    )]
    internal static int Run(Arguments arguments)
    {
        var script = arguments.Plain[0] == "-" ? Console.In.ReadToEnd() : File.ReadAllText(arguments.Plain[0]);
        using var game = new HeadlessGame(arguments.Text("--data"), (int)arguments.Number("--seed", 1), arguments.Has("--developer"));
        // Whoever has played on this data goes on where she left.
        Device.VirtualClock = DateTime.UnixEpoch.AddMilliseconds(AbsenceTimes.GetLastKnownGameTime());
        // A using variable may be null, so running without a window needs no separate path.
        using var window = arguments.Has("--window") ? new GameWindow(GameBoot.Title, GameBoot.Icon) : null;
        game.EchoLog = arguments.Has("--log");
        game.KeepJournal();
        if (window is not null)
            game.AfterFrame += () => Watch(window);
        new Script(game, Console.Out).Play(script);
        return 0;
    }

    /// <summary>
    /// Runs after each frame when a window is wanted. The sleep of 8 milliseconds keeps the game to
    /// about 125 frames a second at most, so that a person can follow it.
    /// </summary>
    private static void Watch(GameWindow window)
    {
        if (!window.PollEvents())
            throw new PlayException("The window was closed");
        window.Show();
        Thread.Sleep(8);
    }

    /// <summary>
    /// The patterns also check the number of words: "step" without its seconds matches nothing
    /// here, falls through to Arrange and is refused there as an unknown command.
    /// </summary>
    private void Do(string[] words)
    {
        switch (words)
        {
            case ["start"]:
                game.Start();
                break;
            case ["launch"]:
                GameBoot.Start();
                break;
            case ["close"]:
                game.Close();
                break;
            case ["kill"]:
                game.Kill();
                break;
            case ["step", var seconds]:
                game.Step(float.Parse(seconds));
                break;
            case ["minimise", var seconds]:
                game.Minimise(double.Parse(seconds));
                break;
            case ["sleep", var seconds]:
                game.Sleep(double.Parse(seconds));
                break;
            case ["clock", var seconds]:
                game.MoveClock(double.Parse(seconds));
                break;
            // Reach is called only for its check, which throws if something covers the place. A
            // tap that the game does not take is reported in the output but does not fail the
            // script.
            case ["tap", var place]:
                Reach(place);
                if (!game.Tap(place))
                    output.WriteLine($"'{place}' took no tap yet");
                break;
            // Only the start must be uncovered; the destination is just located.
            case ["drag", var from, var to]:
                game.Drag(Reach(from), game.Locate(to));
                break;
            // The cell is written as column,row without a space: "put 3,5 Name" puts the item at
            // column 3, row 5. A cell without exactly two parts does not match and ends as an
            // unknown command.
            case ["put", var cell, .. var item] when cell.Split(',') is [var column, var row]:
                game.Put(string.Join(' ', item), int.Parse(column), int.Parse(row));
                break;
            case ["press", var place]:
                game.Press(Reach(place));
                break;
            case ["move", var place]:
                game.MoveTo(game.Locate(place));
                break;
            case ["release"]:
                game.Release();
                break;
            case ["wheel", var place, var notches]:
                game.Wheel(place, float.Parse(notches));
                break;
            case ["key", var key]:
                game.PressKey(Enum.Parse<Key>(key));
                break;
            // The words are joined again with single spaces, so longer gaps shrink to one. A
            // semicolon cannot be typed, because Play has already split the line there.
            case ["type", .. var text]:
                Keyboard.Queue(string.Join(' ', text));
                break;
            // Being visible is not enough: the node must also have no cover, and the pointer must
            // not be blocked, or a tap straight afterwards could be lost.
            case ["wait", var path]:
                game.StepUntil(
                    () => HeadlessEngine.Visible(path) is not null && HeadlessEngine.GetCover(path) is null && !Pointer.Blocked,
                    30,
                    $"{path} can be used"
                );
                break;
            case ["shot", var file, .. var scale]:
                HeadlessEngine.Shot(file, scale is [var given] ? float.Parse(given) : 0.6f);
                break;
            case ["draw", var path, var file, .. var scale]:
                HeadlessEngine.DrawWhole(path, file, scale is [var size] ? float.Parse(size) : 0.4f);
                break;
            // The command only registers the film, and its pictures are taken while later commands
            // let frames pass. The crop needs exactly four numbers: x, y, width and height; with
            // any other count the film gets null.
            case ["film", var file, var count, var interval, .. var crop]:
                _films.Add(
                    new Film(
                        file,
                        int.Parse(count),
                        float.Parse(interval),
                        Array.ConvertAll(crop, float.Parse) is [var x, var y, var width, var height] ? new Rect(x, y, width, height) : null
                    )
                );
                break;
            case ["compare"]:
                _ = new Comparison(game);
                break;
            case ["show"]:
                output.Write(_shown = game.Show());
                break;
            // Prints just the first two lines, joined by a space, but keeps the whole text, so
            // "expect" can also find what was not printed.
            case ["status"]:
                output.WriteLine(string.Join(' ', (_shown = game.Show()).Split('\n').Take(2)));
                break;
            case ["sounds"]:
                // The full stop marks the end of the list: without any sound the text is "sounds:
                // .", which "expect sounds: ." can check.
                output.WriteLine(_shown = $"sounds: {string.Join(' ', game.TakeSounds())}.");
                break;
            // Must stay above the next case, which would take "full" for a name.
            case ["reports", "full", .. var name]:
                ListReports(name, entry => entry.ToString());
                break;
            case ["reports", .. var name]:
                ListReports(name, entry => entry.ToShortString());
                break;
            case ["reminders"]:
                _shown = string.Concat(
                    game.PlanReminders()
                        .Select(reminder => $"{reminder.FireTime:ddd yyyy-MM-dd HH:mm}  {reminder.Title} | {reminder.Text}\n")
                );
                output.Write(_shown);
                break;
            case ["buttons"]:
                ListButtons();
                break;
            // The comparison is case-sensitive, and the expected words are joined by single
            // spaces. Text with wider gaps, such as the line of a reminder, has to be checked in
            // pieces.
            case ["expect", .. var text]:
                if (!_shown.Contains(string.Join(' ', text)))
                    throw new PlayException($"The game showed:\n{_shown}");
                break;
            default:
                Arrange(words);
                break;
        }
    }

    /// <summary>
    /// Locates a place that is about to be touched. The cover is looked up first, so a covered
    /// place fails with the path of what lies over it instead of the touch landing there.
    /// </summary>
    private Vector2 Reach(string place) =>
        HeadlessEngine.GetCover(place) is { } cover ? throw new PlayException($"'{place}' is covered by {cover.Path}") : game.Locate(place);

    private void ListReports(string[] names, Func<ReportJournal.Entry, string> write)
    {
        _shown = string.Concat(game.KeepJournal().Take(names).Select(entry => write(entry) + "\n"));
        output.Write(_shown);
    }

    private void ListButtons()
    {
        foreach (var button in HeadlessEngine.ReachableButtons())
        {
            // The vertical position is turned round to count from the opposite edge: with a screen
            // height of 1000, a Y of 200 is printed as 800.
            var at = Camera.ToScreen(button.WorldRect.Center);
            output.WriteLine($"{button.Parent!.Name}/{button.Name} px:{at.X:0},{Screen.Height - at.Y:0}");
        }
    }
}
