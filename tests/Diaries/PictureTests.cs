using SkiaSharp;
using Tests.EngineTests;

namespace Tests.DiariesTests;

/// <summary>What is drawn looks as it did when somebody last saw it. Kept are small pictures, so that a designer is free to change a little.</summary>
public sealed class PictureTests
{
    /// <summary>A picture has one pixel for so many points.</summary>
    private const int Points = 5;

    /// <summary>
    /// Nobody sees a difference below that. The pictures were kept on Linux, and other systems smooth letters in their own ways: over a patch
    /// of some pixels that evens out.
    /// </summary>
    private static readonly (int Pixels, int Visible) s_patch = OperatingSystem.IsLinux() ? (1, 8) : (4, 24);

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
        using var bench = new HeadlessEngine();
        Views.Create(name, Probe.NewScreen());
        bench.RunFor(1);
        Compare(name);
    }

    [Theory]
    [NeedsFonts]
    [InlineData("board-picture", "start; equip 9 3; cheat SkipIntroductions; step 3; tap 3,4; step 1")]
    [InlineData("home-picture", "start; makeover 2 8; step 2; tap HomeButton; step 4")]
    public void AScreen(string name, string play)
    {
        using var game = new HeadlessGame();
        new GameScript(game, TextWriter.Null).Play(play);
        Compare(name);
    }

    private static void Compare(string name)
    {
        using var now = Small();
        var file = Path.Combine(Folder, $"{name}.png");
        using var before = File.Exists(file) ? SKBitmap.Decode(file) : new SKBitmap(now.Width, now.Height);
        using SKBitmap seen = Shrink(now.PeekPixels(), s_patch.Pixels),
            known = Shrink(before.PeekPixels(), s_patch.Pixels);
        var others = seen.Pixels.Zip(known.Pixels, Difference).Index().Where(patch => patch.Item > s_patch.Visible).ToList();
        var written = Path.Combine(Directory.CreateDirectory(Path.Combine(Folder, "now")).FullName, $"{name}.png");
        if (others.Count == 0)
        {
            File.Delete(written);
            return;
        }
        File.WriteAllBytes(written, now.Encode(SKEncodedImageFormat.Png, 100).ToArray());
        var (y, x) = Math.DivRem(others[0].Index, seen.Width);
        var size = s_patch.Pixels * Points;
        Assert.Fail(
            $"{name} differs from the expected picture in {others.Count} places, the first of them {x * size},{y * size} points from the top left. The largest difference is {others.Max(o => o.Item)}. "
                + $"If the change is intended, copy {written} to tests/Diaries."
        );
    }

    private static int Difference(SKColor one, SKColor other) =>
        Math.Abs(one.Red - other.Red) + Math.Abs(one.Green - other.Green) + Math.Abs(one.Blue - other.Blue);

    private static SKBitmap Small()
    {
        // Another test may have made them finer, and that is seen.
        Sprite.FreeMemory(_ => true);
        using var screen = Renderer.CaptureImage(1 / Screen.UnitsPerPoint);
        return Shrink(screen.PeekPixels(), Points);
    }

    private static SKBitmap Shrink(SKPixmap pixels, int by)
    {
        var small = new SKBitmap(pixels.Width / by, pixels.Height / by);
        for (var x = 0; x < small.Width; x++)
        for (var y = 0; y < small.Height; y++)
        {
            var (red, green, blue) = (0, 0, 0);
            for (var i = 0; i < by * by; i++)
            {
                var color = pixels.GetPixelColor(x * by + i % by, y * by + i / by);
                (red, green, blue) = (red + color.Red, green + color.Green, blue + color.Blue);
            }
            small.SetPixel(x, y, new((byte)(red / by / by), (byte)(green / by / by), (byte)(blue / by / by)));
        }
        return small;
    }
}
