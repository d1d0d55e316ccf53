/*
 * Renders one view to a picture file without a visible game window. The view is checked first,
 * then placed below a screen with a plain backdrop or without a parent, advanced for a short time
 * and saved. Faults are printed but do not stop the drawing; they only turn the exit code into 1.
 */
namespace Workbench;

internal static class Shot
{
    [Command(
        "shot VIEW [-o FILE] [--scale 0.6] [--after SECONDS] [--language en] [--awake] [--world]",
        "Draws a view as authored; --awake also runs its classes, --world is for pieces measured in cells."
    )]
    public static int Run(Arguments arguments)
    {
        using var bench = new HeadlessEngine();
        Packs.Try(PackFolder.All);
        var view = arguments.Plain[0];
        if (!Views.Exists(view))
            throw new FileNotFoundException($"There is no view '{view}'");
        LocalizedTexts.Language = arguments.Text("--language") ?? LocalizedTexts.English;
        var faults = Views.Check(view);
        faults.ForEach(Console.Error.WriteLine);

        var screen = new Node("Screen");
        screen.Add<ScreenSpace>();
        screen.Add<Picture>(backdrop => (backdrop.Solid, backdrop.Color) = (true, Color.Parse("#8A5A78")));
        var parent = arguments.Has("--world") ? null : screen;
        var node = arguments.Has("--awake") ? Views.Create(view, parent) : Views.Preview(view, parent);
        node.Active = true;
        // Nothing would be visible at a scale of zero, which a view can have before an animation
        // enlarges it.
        if (node.Scale == Vector2.Zero)
            node.SetScale(1);

        bench.Step(arguments.Number("--after", 0.4f));
        Console.WriteLine(HeadlessEngine.Shot(arguments.Text("-o") ?? $"shots/{view}.png", arguments.Number("--scale", 0.6f)));
        return faults.Count == 0 ? 0 : 1;
    }
}
