/*
 * Saves a still picture of a single view, chosen on the command line. Run loads the local packs,
 * sets the language, checks the view, places it, lets the game advance and then takes the
 * screenshot. The language is set before the view is created, so that its texts can use it.
 */
namespace Workbench;

internal static class ViewScreenshot
{
    [Command(
        "shot VIEW [-o FILE] [--scale 0.6] [--after SECONDS] [--language en] [--awake] [--world]",
        "Draws a view from content/views.",
        "VIEW  The name of the view",
        "-o FILE  The picture to write; otherwise shots/VIEW.png",
        "--scale 0.6  The size of the picture, relative to the screen",
        "--after SECONDS  Lets animations run for this time first",
        "--language en  The language of the texts",
        "--awake  Also runs the code of the view",
        "--world  For views of the board, which are measured in cells"
    )]
    public static int Run(CommandArguments arguments)
    {
        using var game = new HeadlessGame();
        ContentPacks.ActivateLocalPackFolders(ContentPackWriter.PackFolders);
        var view = arguments.PositionalArguments[0];
        if (!ViewFactory.Exists(view))
            throw new FileNotFoundException($"There is no view '{view}' in content/views");
        LocalizedTexts.CurrentLanguage = arguments.FindOptionValue("--language") ?? LocalizedTexts.EnglishLanguageCode;
        var errors = ViewFactory.FindErrors(view);
        // Errors do not prevent the picture. They go to the error stream, apart from the path on
        // standard output, and make the exit code 1.
        errors.ForEach(Console.Error.WriteLine);

        var screen = CreateScreen();
        ShowView(view, parent: arguments.HasOption("--world") ? null : screen, runsViewCode: arguments.HasOption("--awake"));
        // Time passes even without the option, 0.4 seconds, so a view gets frames to settle before
        // it is captured.
        game.RunFor(arguments.GetOptionNumber("--after", 0.4f));
        Console.WriteLine(
            HeadlessEngine.SaveScreenshot(
                arguments.FindOptionValue("-o") ?? $"shots/{view}.png",
                arguments.GetOptionNumber("--scale", 0.6f)
            )
        );
        return errors.Count == 0 ? 0 : 1;
    }

    private static Node CreateScreen()
    {
        var screen = new Node("Screen");
        screen.AddComponent<ScreenSpaceRoot>();
        screen.AddComponent<Picture>(backdrop =>
        {
            backdrop.Solid = true;
            backdrop.Color = Color.Parse("#8A5A78");
        });
        return screen;
    }

    /// <summary>
    /// A null parent leaves the view outside the screen and its backdrop, as views measured in
    /// cells need.
    /// </summary>
    private static void ShowView(string view, Node? parent, bool runsViewCode)
    {
        var node = runsViewCode ? ViewFactory.Create(view, parent) : ViewFactory.CreatePreview(view, parent);
        node.Active = true;
        // Read after activation and before any time has passed. An opening animation that starts
        // at zero would otherwise leave nothing to see, above all in a preview.
        var isHiddenUntilAnimated = node.Scale == Vector2.Zero;
        if (isHiddenUntilAnimated)
            node.SetScale(1);
    }
}
