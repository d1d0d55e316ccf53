/*
 * Renders the game without a window and compares a shrunken screenshot with a recorded PNG, so
 * that unintended changes of the design fail a test. Both tests first bring a HeadlessGame into a
 * known state, one by creating an example view and the other by running a script, and then call
 * CompareWithRecordedScreenshot. That method captures the screen, shrinks both pictures to areas
 * of the tolerated size and compares their colors. On a failure it leaves the new picture in the
 * subfolder "now", from where it can be copied as the new expectation.
 */
using SkiaSharp;

namespace Tests.DiariesTests;

/// <summary>Small screenshots still match after a little change of the design.</summary>
public sealed class ScreenshotTests
{
    /// <summary>The size of the area, in units of the game's screen, that becomes one pixel.</summary>
    private const int GameUnitsPerPixel = 5;

    /// <summary>
    /// The size of the compared areas in pixels, and the smallest visible difference. Systems other than Linux draw the edges of text
    /// differently, so larger areas are compared there.
    /// </summary>
    private static readonly (int AreaSize, int VisibleDifference) s_comparisonTolerance = OperatingSystem.IsLinux() ? (1, 8) : (4, 24);

    /// <summary>
    /// Lies below the directory of the running tests, not in the source tree.
    /// </summary>
    private static string ScreenshotFolder => Path.Combine(AppContext.BaseDirectory, "Diaries");

    [TheoryWithGameFonts]
    [InlineData("EngineExample")]
    [InlineData("PictureExample")]
    [InlineData("TextExample")]
    [InlineData("WidgetsExample")]
    [InlineData("PagerExample")]
    public void EachExampleViewLooksAsRecorded(string name)
    {
        using var game = new HeadlessGame();
        ViewFactory.Create(name, new Node("Screen").AddComponent<ScreenSpaceRoot>().Node);
        game.RunFor(1);
        CompareWithRecordedScreenshot(name);
    }

    [TheoryWithGameFonts]
    // "equip" sets the player's level and the number of each booster.
    [InlineData("board-picture", "start; equip 9 3; cheat SkipIntroductions; step 3; tap 3,4; step 1")]
    [InlineData("home-picture", "start; makeover 2 8; step 2; tap HomeButton; step 4")]
    public void EachScreenLooksAsRecorded(string name, string script)
    {
        using var game = new HeadlessGame();
        // The commands are separated by semicolons, and their output is discarded because the
        // final picture is what counts.
        new GameScriptRunner(game, TextWriter.Null).RunCommands(script);
        CompareWithRecordedScreenshot(name);
    }

    private static void CompareWithRecordedScreenshot(string name)
    {
        using var now = CaptureSmallScreenshot();
        var file = Path.Combine(ScreenshotFolder, $"{name}.png");
        // Without a recorded file, an empty bitmap of the same size takes its place, so the
        // comparison still runs and can write the first picture.
        using var before = File.Exists(file) ? SKBitmap.Decode(file) : new SKBitmap(now.Width, now.Height);
        using SKBitmap seen = Shrink(now.PeekPixels(), s_comparisonTolerance.AreaSize),
            known = Shrink(before.PeekPixels(), s_comparisonTolerance.AreaSize);
        var differences = seen
            .Pixels.Zip(known.Pixels, GetColorDifference)
            .Index()
            .Where(patch => patch.Item > s_comparisonTolerance.VisibleDifference)
            .ToList();
        // The folder is created even if nothing differs, because File.Delete throws if the
        // directory is missing.
        var written = Path.Combine(Directory.CreateDirectory(Path.Combine(ScreenshotFolder, "now")).FullName, $"{name}.png");
        if (differences.Count == 0)
        {
            // Removes the picture of an earlier failed run, so "now" keeps no outdated file for
            // this name.
            File.Delete(written);
            return;
        }
        File.WriteAllBytes(written, now.Encode(SKEncodedImageFormat.Png, 100).ToArray());
        // Pixels are listed row by row: with a width of 100, index 205 is x 5, y 2. With areas of
        // 1 pixel, this is reported as 25,10.
        var (y, x) = Math.DivRem(differences[0].Index, seen.Width);
        var size = s_comparisonTolerance.AreaSize * GameUnitsPerPixel;
        Assert.Fail(
            $"{name} differs from the expected picture in {differences.Count} places, the first of them {x * size},{y * size} points from the top left. The largest difference is {differences.Max(o => o.Item)}. "
                + $"If the change is intended, copy {written} to tests/Diaries."
        );
    }

    /// <summary>
    /// Adds up the differences of the channels, from 0 to 765, and ignores opacity. (10,20,30) and
    /// (14,20,25) give 9, which is visible with a limit of 8 but not with 24.
    /// </summary>
    private static int GetColorDifference(SKColor firstColor, SKColor secondColor) =>
        Math.Abs(firstColor.Red - secondColor.Red)
        + Math.Abs(firstColor.Green - secondColor.Green)
        + Math.Abs(firstColor.Blue - secondColor.Blue);

    private static SKBitmap CaptureSmallScreenshot()
    {
        // Another test may have loaded the sprites in a higher resolution.
        Sprite.FreeCachedPixels(_ => true);
        using var screen = Renderer.CaptureImage(1 / Screen.ScreenUnitsPerPoint);
        return Shrink(screen.PeekPixels(), GameUnitsPerPixel);
    }

    /// <summary>
    /// Averages squares of factor x factor pixels. Integer division drops an incomplete square at
    /// the right or bottom edge: 1083 pixels become 216 with factor 5. The caller must dispose the
    /// result.
    /// </summary>
    private static SKBitmap Shrink(SKPixmap pixels, int factor)
    {
        var small = new SKBitmap(pixels.Width / factor, pixels.Height / factor);
        for (var x = 0; x < small.Width; x++)
        for (var y = 0; y < small.Height; y++)
        {
            var (red, green, blue) = (0, 0, 0);
            for (var i = 0; i < factor * factor; i++)
            {
                // The index runs through the square row by row: with factor 5, i = 7 is column 2,
                // row 1.
                var color = pixels.GetPixelColor(x * factor + i % factor, y * factor + i / factor);
                (red, green, blue) = (red + color.Red, green + color.Green, blue + color.Blue);
            }
            small.SetPixel(x, y, new((byte)(red / factor / factor), (byte)(green / factor / factor), (byte)(blue / factor / factor)));
        }
        return small;
    }
}
