using SkiaSharp;
using Tests.EngineTests;

namespace Tests.DiariesTests;

/// <summary>What is drawn looks as it did when somebody last saw it. Kept are small pictures, so that a designer is free to change a little.</summary>
public sealed class PictureTests
{
    /// <summary>A picture has one pixel for so many points, and nobody sees a difference below that.</summary>
    private const int Points = 5,
        Visible = 8;

    private static string Folder => Path.Combine(AppContext.BaseDirectory, "Diaries");

    [Theory]
    [NeedsFonts]
    [InlineData("EngineExample")]
    [InlineData("PictureExample")]
    [InlineData("TextExample")]
    [InlineData("WidgetsExample")]
    [InlineData("PagerExample")]
    public void AView(string name)
    {
        using var bench = new Bench();
        Views.Create(name, Probe.NewScreen());
        bench.Step(1);
        Compare(name);
    }

    [Theory]
    [NeedsFonts]
    [InlineData("board-picture", "start; equip 9 3; cheat SkipIntroductions; step 3; tap 3,4; step 1")]
    [InlineData("home-picture", "start; makeover 2 8; step 2; tap HomeButton; step 4")]
    public void AScreen(string name, string play)
    {
        using var game = new PlayedGame();
        new Script(game, TextWriter.Null).Play(play);
        Compare(name);
    }

    private static void Compare(string name)
    {
        using var now = Small();
        var file = Path.Combine(Folder, $"{name}.png");
        using var before = File.Exists(file) ? SKBitmap.Decode(file) : new SKBitmap(now.Width, now.Height);
        var others = now.Pixels.Zip(before.Pixels, Difference).Index().Where(pixel => pixel.Item > Visible).ToList();
        var written = Path.Combine(Directory.CreateDirectory(Path.Combine(Folder, "now")).FullName, $"{name}.png");
        if (others.Count == 0)
        {
            File.Delete(written);
            return;
        }
        File.WriteAllBytes(written, now.Encode(SKEncodedImageFormat.Png, 100).ToArray());
        var (y, x) = Math.DivRem(others[0].Index, now.Width);
        Assert.Fail(
            $"{name} looks different in {others.Count} places, first {x * Points},{y * Points} points from the top left, by {others.Max(o => o.Item)}. "
                + $"If it is meant so, {written} belongs into tests/Diaries."
        );
    }

    private static int Difference(SKColor one, SKColor other) =>
        Math.Abs(one.Red - other.Red) + Math.Abs(one.Green - other.Green) + Math.Abs(one.Blue - other.Blue);

    private static SKBitmap Small()
    {
        // Another test may have made them finer, and that is seen.
        Sprite.LetGo(_ => true);
        using var screen = Renderer.Capture(1 / Screen.UnitsPerPoint);
        using var pixels = screen.PeekPixels();
        var small = new SKBitmap(screen.Width / Points, screen.Height / Points);
        for (var x = 0; x < small.Width; x++)
        for (var y = 0; y < small.Height; y++)
        {
            var (red, green, blue) = (0, 0, 0);
            for (var i = 0; i < Points * Points; i++)
            {
                var color = pixels.GetPixelColor(x * Points + i % Points, y * Points + i / Points);
                (red, green, blue) = (red + color.Red, green + color.Green, blue + color.Blue);
            }
            small.SetPixel(x, y, new((byte)(red / Points / Points), (byte)(green / Points / Points), (byte)(blue / Points / Points)));
        }
        return small;
    }
}
