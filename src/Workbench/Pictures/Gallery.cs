namespace Workbench;

/// <summary>Opens the popups of the running game one after the other, takes their pictures and names texts that had to grow tiny.</summary>
internal sealed partial class Gallery(string folder, string[] names, float scale, string language, bool films)
{
    // The day on which the challenge gives boxes with a popup of their own.
    internal const double WeekAndSunday = 11 * 86400;

    private const float SmallestFont = 30;

    // How long the slowest popup comes and goes, at the interval that shows a jump.
    private const int FilmPictures = 20;
    private const float FilmInterval = 0.03f;

    private readonly HeadlessGame _game = new(developer: true);
    private Film? _film;

    [Command(
        "gallery [NAME...] [-o DIR] [--language en] [--scale 0.3] [--events 1,2] [--films]",
        "Takes a picture of every popup, or of those whose names begin so; with --events of those of these events, with --films also of how they come and go. Names tiny texts."
    )]
    public static int Run(Arguments arguments)
    {
        var gallery = new Gallery(
            arguments.Text("-o") ?? "gallery",
            arguments.Plain,
            arguments.Number("--scale", 0.3f),
            arguments.Text("--language") ?? LocalizedTexts.English,
            arguments.Has("--films")
        );
        using (gallery._game)
            gallery.Visit(arguments.Text("--events")?.Split(',').Select(int.Parse).ToList());
        return 0;
    }

    private void Visit(List<int>? events)
    {
        Device.Language = language;
        _game.AfterFrame += () => _film?.OnFrame();
        _game.Start().Equip(16, 3);
        _game.Reopen(WeekAndSunday);
        Settle();
        CloseAll();
        GoTo("home", "HomeButton");
        if (events != null)
        {
            events.ForEach(OfEvent);
            return;
        }
        foreach (var (name, open) in PopupTour.AtHome(_game))
            Show(name, open);
        GoTo("board", "PlayButton");
        foreach (var (name, open) in PopupTour.AtBoard(_game))
            Show(name, open);
    }

    private void GoTo(string screen, string button)
    {
        // A popup's own button may lead back.
        for (var tries = 0; tries < 4 && _game.ScreenName != screen; tries++)
        {
            _game.Tap(button);
            Settle();
            CloseAll();
        }
        Take(screen);
    }

    private void Show(string name, Action open)
    {
        if (names.Length > 0 && !names.Any(name.StartsWith))
            return;
        Record($"{name}-in");
        Try(name, open);
        Settle();
        // The last parts still grow when the input is free.
        _game.Step(0.5f);
        if (_game.PopupName == "none")
            Console.WriteLine($"{name}: nothing opens");
        else
        {
            Take(name);
            Read(name);
            Record($"{name}-out");
        }
        CloseAll();
    }

    private void Record(string name)
    {
        if (films)
            _film = new(PathOf(name), FilmPictures, FilmInterval);
    }

    private void Try(string name, Action action)
    {
        try
        {
            action();
        }
        catch (Exception fault)
        {
            Console.WriteLine($"{name}: {fault.GetType().Name} {fault.Message}");
        }
    }

    /// <summary>Texts that had to shrink below what can be read, or are still too long for their place.</summary>
    private void Read(string name)
    {
        var popup = PopupManager.GetLastActivePopup<BasePopup>();
        foreach (var text in popup?.Node.GetAllInChildren<Label>(activeOnly: true) ?? [])
        {
            if (text.Text.Trim().Length > 1 && (text.Overflows || text.ShownFontSize < SmallestFont))
                Console.WriteLine(
                    $"{language} {name} {text.Node.Name}: {text.ShownFontSize:0} of {text.FontSize:0}{(text.Overflows ? " too long" : "")}: {text.Text}"
                );
        }
    }

    private void Take(string name) => HeadlessEngine.Shot(PathOf(name), scale);

    private string PathOf(string name) => Path.Combine(folder, $"{name}.{language}.png");

    private void Settle()
    {
        for (int free = 0, frames = 0; free < 30 && frames < 900; frames++)
        {
            Try("play", () => _game.Frames());
            free = _game.TakesInput && !_game.Master.IsAnimating() ? free + 1 : 0;
        }
    }

    private void CloseAll()
    {
        for (var tries = 0; _game.PopupName != "none" && tries < 12; tries++)
        {
            // The end of a season goes on to its next step, and a question back to what it is about.
            if (PopupManager.GetLastActivePopup<BasePopup>() is var popup and (SeasonPassPopup or CommonLastChancePopup))
                popup.Close();
            else if (tries < 4)
                _game.PressKey(Key.Escape);
            else
                PopupManager.Service.TapBeside();
            Settle();
            if (_game.PopupName == nameof(RewardsShowAreaPopup))
                _game.Tap("px:560,2000");
            Settle();
        }
    }
}
